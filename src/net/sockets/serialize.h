// Numbers and texts in lists of bytes. Numbers go lowest byte first, texts as UTF-8.
// Reading past the end throws std::out_of_range and leaves the offset as it was.
#pragma once

#include <algorithm>
#include <bit>
#include <cstring>
#include <stdexcept>
#include <string_view>

#include "net/sockets/sockets.h"

namespace Vantrell::Socket::Serialize {

static_assert(std::endian::native == std::endian::little);

inline void AddBytesToList(Bytes& list, ByteView bytes) { list.insert(list.end(), bytes.begin(), bytes.end()); }
inline Bytes StringToByteArray(std::string_view str) { return Bytes(str.begin(), str.end()); }
inline std::string ParseString(ByteView bytes) { return std::string(bytes.begin(), bytes.end()); }

template <class Number>
void Add(Bytes& list, Number number) {
    list.resize(list.size() + sizeof number);
    std::memcpy(&list[list.size() - sizeof number], &number, sizeof number);
}
inline constexpr auto AddByte = Add<uint8_t>;
inline constexpr auto AddShort = Add<int16_t>;
inline constexpr auto AddInt = Add<int32_t>;
inline constexpr auto AddLong = Add<int64_t>;
inline constexpr auto AddFloat = Add<float>;
inline constexpr auto AddDouble = Add<double>;

inline void AddString(Bytes& list, std::string_view str) {
    AddInt(list, static_cast<int32_t>(str.size()));
    AddBytesToList(list, StringToByteArray(str));
}

// Puts the list's size in front of it.
inline void AddByteHeader(Bytes& list) {
    AddInt(list, static_cast<int32_t>(list.size()));
    std::rotate(list.begin(), list.end() - sizeof(int32_t), list.end());
}

// A frame of a stream. Unlike all other numbers here, its length goes highest byte first.
inline Bytes StringToByteArrayWithLengthPrepend(std::string_view str) {
    Bytes frame;
    AddString(frame, str);
    std::reverse(frame.begin(), frame.begin() + sizeof(int32_t));
    return frame;
}

// These move the offset past what they read.
inline ByteView Take(ByteView bytes, size_t& bufferOffset, size_t count) {
    if (bufferOffset > bytes.size() || count > bytes.size() - bufferOffset) throw std::out_of_range("Too few bytes");
    bufferOffset += count;
    return bytes.subspan(bufferOffset - count, count);
}

template <class Number>
Number Parse(ByteView bytes, size_t& bufferOffset) {
    Number number;
    std::memcpy(&number, Take(bytes, bufferOffset, sizeof number).data(), sizeof number);
    return number;
}
inline constexpr auto ParseByte = Parse<uint8_t>;
inline constexpr auto ParseInt32 = Parse<int32_t>;
inline constexpr auto ParseLong = Parse<int64_t>;
inline constexpr auto ParseFloat = Parse<float>;

inline std::string ParseString(ByteView bytes, size_t& bufferOffset) {
    size_t offset = bufferOffset;
    const size_t length = ParseInt32(bytes, offset);  // a negative one becomes larger than any list
    std::string text = ParseString(Take(bytes, offset, length));
    bufferOffset = offset;
    return text;
}

}  // namespace Vantrell::Socket::Serialize
