// A fuzz target: something that takes bytes from outside, and valid samples of them that the code itself makes.
// Whatever the bytes are, running must neither crash, hang, leak nor throw anything that its caller doesn't expect.
#pragma once

#include <map>

#include "net/sockets/frame_cutter.h"
#include "net/sockets/serialize.h"

namespace Vantrell::Fuzz {

using Socket::Bytes;
using Socket::ByteView;

struct Target {
    std::vector<Bytes> (*Samples)();
    void (*Run)(ByteView input);
    bool IsJson = false;  // then its numbers are changed as numbers, too
};

inline std::map<std::string, Target>& Targets() {
    static std::map<std::string, Target> targets;
    return targets;
}

inline bool Register(const std::string& name, Target target) { return Targets().emplace(name, target).second; }

// Several messages in one input, each behind its length.
inline void AddPiece(Bytes& input, ByteView piece) {
    Socket::Serialize::AddBytesToList(input, Socket::WithVarintHeader(piece));
}

inline std::vector<Bytes> Pieces(ByteView input) {
    std::vector<Bytes> pieces;
    try {
        Socket::FrameCutter(Socket::ReadVarintHeader, input.size()).Add(input, [&](ByteView piece) {
            pieces.emplace_back(piece.begin(), piece.end());
        });
    } catch (const Socket::FramingError&) {
        // Those before it count.
    }
    return pieces;
}

inline Bytes BytesOf(std::string_view text) { return Socket::Serialize::StringToByteArray(text); }
inline std::string TextOf(ByteView bytes) { return Socket::Serialize::ParseString(bytes); }

}  // namespace Vantrell::Fuzz
