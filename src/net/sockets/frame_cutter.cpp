/*
 * Reads and writes length headers, and cuts a byte stream into frames with them. Add appends to
 * _received, hands over each complete frame and keeps the unfinished rest for the next call.
 */
#include "net/sockets/frame_cutter.h"

#include "foundation/format.h"

namespace Vantrell::Socket {

std::optional<FrameHeader> ReadVarintHeader(ByteView bytes) {
    constexpr size_t longest = 5;  // enough for 32 bits
    uint64_t length = 0;
    for (size_t i = 0; i < bytes.size(); ++i) {
        // Seven bits a byte, lowest first: 0xAC 0x02 gives 0x2C + (2 << 7) = 300.
        length |= uint64_t{bytes[i] & 0x7Fu} << 7 * i;
        if (bytes[i] < 0x80) return FrameHeader{i + 1, length};
        if (i + 1 == longest) throw FramingError("The length of a frame doesn't end");
    }
    return std::nullopt;
}

std::optional<FrameHeader> ReadBigEndianHeader(ByteView bytes) {
    FrameHeader header{4, 0};
    if (bytes.size() < header.Size) return std::nullopt;
    for (const uint8_t byte : bytes.first(header.Size)) header.Length = header.Length << 8 | byte;
    return header;
}

Bytes WithVarintHeader(ByteView payload) {
    Bytes frame;
    size_t length = payload.size();
    // The cast keeps the low byte, so 300 is written as 0xAC, then 0x02.
    for (; length >= 0x80; length >>= 7) frame.push_back(static_cast<uint8_t>(length | 0x80));
    frame.push_back(static_cast<uint8_t>(length));
    frame.insert(frame.end(), payload.begin(), payload.end());
    return frame;
}

void FrameCutter::Add(ByteView bytes, const std::function<void(ByteView)>& onFrame) {
    _received.insert(_received.end(), bytes.begin(), bytes.end());
    ByteView rest = _received;
    while (const auto header = _readHeader(rest)) {
        if (header->Length > _maxLength) throw FramingError(Format("A frame of {0} bytes is too long", header->Length));
        // The subtraction can't wrap around, as both readers return a header only when all of it
        // is there.
        if (rest.size() - header->Size < header->Length) break;
        onFrame(rest.subspan(header->Size, header->Length));
        rest = rest.subspan(header->Size + header->Length);
    }
    // Erased after the loop, since the rest and the frames handed out are views into _received;
    // onFrame must not keep them or call Add.
    _received.erase(_received.begin(), _received.end() - rest.size());
}

}  // namespace Vantrell::Socket
