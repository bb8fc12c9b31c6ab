// The bits under every binary format of the race: a growing list of bytes with one position for writing and reading.
// Stream bit i is bit i % 8 of byte i / 8. Bytes, WriteInt32, WriteUInt16 and texts go lowest bit first, all other
// integers highest bit first; the server and stored replays rely on both.
// Reading trusts nothing: whatever the bytes say, a read succeeds or throws BitStreamError, and the memory that it
// takes is in proportion to the bytes.
#pragma once

#include <algorithm>
#include <bit>
#include <concepts>
#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace Vantrell::NOX {

// An access outside the stream. The position is then somewhere in the field that failed.
class BitStreamError : public std::out_of_range {
    using out_of_range::out_of_range;
};

class NOXBitStream {
public:
    NOXBitStream() = default;
    static NOXBitStream FromByteArray(std::span<const uint8_t> array);
    void ResetWith(std::span<const uint8_t> array);  // reads these bytes from their first bit

    // The position alone moves; the bytes stay, also those beyond what is written next.
    void Reset() { _bitIndex = 0; }
    void ResetBitIndex() { _bitIndex = 0; }
    void SetBitIndex(int newIndex) { _bitIndex = newIndex; }
    int GetBitIndex() const { return _bitIndex; }
    void Seek(int indexShift) { _bitIndex = static_cast<int>(int64_t{_bitIndex} + indexShift); }
    void EnsureSpace(int bitsRequired);

    std::vector<uint8_t> ToByteArray() const { return _bytes; }  // all bytes, whatever the position
    int CopyToByteArray(std::span<uint8_t> array) const;         // the bytes before the position; gives their count

    void WriteBit(bool bit) { Write(bit, 1); }
    bool ReadBit() { return Read(1) != 0; }
    bool GetBitAtBitIndex(int index) const { return BitsAt(index, 1) != 0; }

    void WriteByte(uint8_t b) { Write(b, 8); }
    uint8_t ReadByte() { return static_cast<uint8_t>(Read(8)); }
    void WriteUInt16(uint16_t number) { Write(number, 16); }
    uint16_t ReadUInt16() { return static_cast<uint16_t>(Read(16)); }
    void WriteInt32(int number) { Write(static_cast<uint32_t>(number), 32); }
    int ReadInt32() { return static_cast<int>(Read(32)); }
    void WriteInt32AtStart(int number);

    // A character is one byte, the low one of its UTF-16 unit: only those up to 255 come back.
    void WriteString(std::string_view txt);
    std::string ReadString();

    void WriteStream(const NOXBitStream& otherStream);  // its bits before its position

    // A number that doesn't fit the width given for it is cut off; all but WriteIntBits then log a warning.
    void WriteIntBits(int number, int numberOfBits);
    int ReadIntBits(int numberOfBits);
    // A number with its own width: [sign] [n in headerSize bits] [n bits].
    void WriteInt(int number, int headerSize, bool isSigned);
    int ReadInt(int headerSize, bool isSigned);
    // [sign] [fixedBits bits]
    void WriteIntFixedBits(int number, int fixedBits, bool isSigned);
    int ReadIntFixedBits(int fixedBits, bool isSigned);
    void WriteIntFixedBitsWithZeroHeader(int number, int fixedBits, bool isSigned);
    int ReadIntFixedBitsWithZeroHeader(int fixedBits, bool isSigned);

    // Delta fields: a against b, which the reader already holds and passes as deltaValue. An equal one costs one bit.
    void WriteEncodedDeltaFieldInt32(int a, int b);
    int ReadEncodedDeltaFieldInt32(int deltaValue);
    void WriteEncodedDeltaFieldInt(int a, int b, int bitsHeader);
    int ReadEncodedDeltaFieldInt(int deltaValue, int bitsHeader);
    void WriteEncodedDeltaFieldIntFixedBits(int a, int b, int fixedBits);
    int ReadEncodedDeltaFieldIntFixedBits(int deltaValue, int fixedBits);
    void WriteTimerWithDelta(int a, int b, int headerSize);  // 0 costs two bits
    int ReadTimerWithDelta(int deltaValue, int headerSize);

    void WriteIntList(std::span<const int> list, int headerSize, int fixedBits, bool isSigned);
    void DecodeIntList(std::vector<int>& list, int headerSize, int fixedBits, bool isSigned);
    void WriteDeltaIntList(std::span<const int> list, std::span<const int> deltaList, int headerSize, int fixedBits,
                           bool isSigned);
    void DecodeIntListDelta(std::vector<int>& list, const std::vector<int>& deltaList, int headerSize, int fixedBits,
                            bool isSigned);

    // The bits that the writer of the same kind needs.
    static int GetBitsRequiredForIntWithHeader(int number, int headerSize, bool isSigned);
    static int GetBitsRequiredEncodedInt32(int a, int b) { return a == b ? 1 : 33; }
    static int GetBitsRequiredEncodedIntHeader(int a, int b, int bitsHeader);
    static int GetBitsRequiredEncodedIntFixed(int a, int b, int fixedBits) { return a == b ? 1 : fixedBits + 2; }
    static int GetBitsRequiredTimer(int a, int b, int bitsHeader);
    static int GetBitsRequiredEncodedIntList(std::span<const int> list, std::span<const int> deltaList, int headerSize,
                                             int fixedBits, bool isSigned);

    // The binary digits of the number without its sign, at least 1.
    static constexpr int BitsRequiredForNumber(int64_t number) {
        const uint64_t magnitude = number < 0 ? 0 - static_cast<uint64_t>(number) : static_cast<uint64_t>(number);
        return std::max(1, static_cast<int>(std::bit_width(magnitude)));
    }
    // The largest number of so many bits, which count modulo 32: 32 bits give 0.
    static constexpr int64_t MaxNumberForBits(int bits) { return bits < 1 ? 0 : (int64_t{1} << bits % 32) - 1; }
    // The largest number that WriteInt can describe with such a header.
    static constexpr int64_t MaxNumberForBitHeader(int headerBits) {
        return MaxNumberForBits(static_cast<int>(MaxNumberForBits(headerBits)));
    }
    static constexpr int PosIntCeilDiv(int x, int y) { return (x - 1) / y + 1; }

    // Single bits of a byte or int; the index counts modulo 32.
    template <std::integral T>
    static constexpr bool GetBit(T b, int index) {
        return (static_cast<uint32_t>(b) >> (index & 31) & 1) != 0;
    }
    template <std::integral T>
    static constexpr T SetBit(T b, int index, bool on) {
        return GetBit(b, index) == on ? b : ToggleBit(b, index);
    }
    template <std::integral T>
    static constexpr T ToggleBit(T b, int index) {
        return static_cast<T>(static_cast<uint32_t>(b) ^ 1u << (index & 31));
    }

    // Lists of bits, highest first.
    static std::vector<bool> IntToBits(int number, int bits);
    static int BitsToInt(const std::vector<bool>& bits);
    static uint8_t BitsToByte(const std::vector<bool>& bits) { return static_cast<uint8_t>(BitsToInt(bits)); }
    void WriteBits(const std::vector<bool>& bits);
    std::vector<bool> ReadBits(int count);

    // For messages. The bits of a byte come lowest first, as they lie in the stream.
    std::string ToString() const;
    static std::string ByteToBitString(uint8_t b);
    static std::string BitsToBitString(const std::vector<bool>& bits);
    static std::string IntListToString(std::span<const int> list);

private:
    // Up to 32 bits, the lowest first.
    void Write(uint32_t bits, int count);
    uint32_t Read(int count);
    uint32_t BitsAt(int index, int count) const;

    // For a received count: throws unless the stream still holds so many items.
    void RequireItems(int count, int bitsEach) const;
    [[noreturn]] void ThrowOutside(int64_t bits, int index) const;

    std::vector<uint8_t> _bytes;
    int _bitIndex = 0;
};

inline void NOXBitStream::EnsureSpace(int bitsRequired) {
    const int64_t end = int64_t{_bitIndex} + bitsRequired;
    if (std::ssize(_bytes) * 8 < end) _bytes.resize((end + 7) / 8);
}

inline void NOXBitStream::Write(uint32_t bits, int count) {
    if (_bitIndex < 0) ThrowOutside(count, _bitIndex);
    EnsureSpace(count);
    const int shift = _bitIndex % 8;
    uint64_t mask = ((uint64_t{1} << count) - 1) << shift;
    uint64_t value = uint64_t{bits} << shift;
    for (uint8_t* byte = &_bytes[_bitIndex / 8]; mask != 0; ++byte, mask >>= 8, value >>= 8) {
        *byte = static_cast<uint8_t>((*byte & ~mask) | (value & mask));
    }
    Seek(count);
}

inline uint32_t NOXBitStream::Read(int count) {
    const uint32_t bits = BitsAt(_bitIndex, count);
    Seek(count);
    return bits;
}

inline uint32_t NOXBitStream::BitsAt(int index, int count) const {
    const int64_t end = int64_t{index} + count;
    if (index < 0 || end > std::ssize(_bytes) * 8) ThrowOutside(count, index);
    uint64_t value = 0;
    for (int64_t byte = (end + 7) / 8; byte-- > index / 8;) value = value << 8 | _bytes[byte];
    return static_cast<uint32_t>(value >> index % 8 & ((uint64_t{1} << count) - 1));
}

}  // namespace Vantrell::NOX
