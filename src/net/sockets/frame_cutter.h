// Cuts the bytes of a stream into frames, each a length and so many bytes, however the stream delivers them.
// The length is checked before its bytes are waited for, so a peer can't make the buffer grow beyond one frame.
#pragma once

#include <optional>
#include <stdexcept>

#include "net/sockets/sockets.h"

namespace Vantrell::Socket {

// After it nobody can tell where the next frame begins.
class FramingError : public std::runtime_error {
    using runtime_error::runtime_error;
};

struct FrameHeader {
    size_t Size;      // of the header itself
    uint64_t Length;  // of what follows it
};

// The header at the start of the bytes; nothing while it is incomplete.
using HeaderReader = std::optional<FrameHeader> (*)(ByteView bytes);
std::optional<FrameHeader> ReadVarintHeader(ByteView bytes);     // as protocol buffers write numbers
std::optional<FrameHeader> ReadBigEndianHeader(ByteView bytes);  // four bytes

Bytes WithVarintHeader(ByteView payload);

class FrameCutter {
public:
    FrameCutter(HeaderReader readHeader, size_t maxLength) : _readHeader(readHeader), _maxLength(maxLength) {}

    // Hands over the frames that these bytes complete, without their headers. Throws FramingError.
    void Add(ByteView bytes, const std::function<void(ByteView frame)>& onFrame);

private:
    HeaderReader _readHeader;
    size_t _maxLength;
    Bytes _received;
};

}  // namespace Vantrell::Socket
