/*
 * Packs numbers, texts and lists into a bit stream and unpacks them, in pairs of writer and reader
 * with the same layout. The stream holds no field types or fixed widths, so a reader must make the
 * matching calls in the same order, with the same widths, sign flags and delta bases. Lists and
 * delta fields are built from the plain integer fields, and these end in Write and Read, which
 * move the one shared position. The GetBitsRequired functions work out sizes without a stream, so
 * a change to a writer's layout has to be made there, too.
 */
#include "engine/bit_stream.h"

#include "foundation/log.h"
#include "foundation/text/unicode.h"

namespace Vantrell::NOX {

using Core::Log::Loggers;

namespace {

// The lowest bits in the opposite order; count is 1 to 32.
constexpr uint32_t Reversed(uint32_t bits, int count) {
    // Swaps neighbouring bits, then pairs, then halves of bytes, and at last the bytes. The shift
    // brings the wanted bits back down and drops those above count: 6 (110) with count 3 becomes 3
    // (011). A count of 0 would shift by 32, which is undefined.
    bits = (bits >> 1 & 0x55555555) | (bits & 0x55555555) << 1;
    bits = (bits >> 2 & 0x33333333) | (bits & 0x33333333) << 2;
    bits = (bits >> 4 & 0x0F0F0F0F) | (bits & 0x0F0F0F0F) << 4;
    return __builtin_bswap32(bits) >> (32 - count);
}

// Fields wrap in 32 bits.
constexpr int Add(int a, int b) { return static_cast<int>(int64_t{a} + b); }
constexpr int Sub(int a, int b) { return static_cast<int>(int64_t{a} - b); }
// The lowest int has no positive counterpart and stays as it is. Its 32 bits read as unsigned are
// still the right magnitude, 2147483648, and negating it again in the reader gives the same int.
constexpr int Magnitude(int number) { return number < 0 ? Sub(0, number) : number; }

void WarnOfMissingSign(int number, bool isSigned) {
    if (number < 0 && !isSigned) Loggers::Engine.Warn("WARNING! Writing number {0} without signed support", number);
}

// Items are taken by value because a vector of bool hands out proxies, not references.
template <class Items, class ItemText>
std::string Joined(const Items& items, char separator, ItemText itemText) {
    std::string text;
    for (auto item : items) {
        if (!text.empty()) text += separator;
        text += itemText(item);
    }
    return text;
}

}  // namespace

NOXBitStream NOXBitStream::FromByteArray(std::span<const uint8_t> array) {
    NOXBitStream stream;
    stream.ResetWith(array);
    return stream;
}

void NOXBitStream::ResetWith(std::span<const uint8_t> array) {
    _bytes.assign(array.begin(), array.end());
    _bitIndex = 0;
}

int NOXBitStream::CopyToByteArray(std::span<uint8_t> array) const {
    // A byte that is begun counts as a whole one: 9 bits give (9 + 7) / 8 = 2 bytes. The position
    // can be set freely, so it may be negative or lie beyond the bytes; both throw.
    const int64_t count = (int64_t{_bitIndex} + 7) / 8;
    if (_bitIndex < 0 || count > std::ssize(_bytes) || count > std::ssize(array)) {
        throw BitStreamError(Format("Can't copy {0} of {1} bytes into {2}", count, _bytes.size(), array.size()));
    }
    std::copy_n(_bytes.begin(), count, array.begin());
    return static_cast<int>(count);
}

void NOXBitStream::RequireItems(int count, int bitsEach) const {
    // The product is taken in 64 bits, so a huge count can't wrap to a small one. Callers check
    // before they loop, which keeps a false count from filling memory first.
    const int64_t bits = int64_t{count} * bitsEach;
    if (count < 0 || bits > std::ssize(_bytes) * 8 - _bitIndex) ThrowOutside(bits, _bitIndex);
}

void NOXBitStream::ThrowOutside(int64_t bits, int index) const {
    throw BitStreamError(Format("{0} bits at bit {1} lie outside the stream of {2} bytes", bits, index, _bytes.size()));
}

void NOXBitStream::WriteInt32AtStart(int number) {
    const auto bits = static_cast<uint32_t>(number);
    _bytes.insert(_bytes.begin(), {static_cast<uint8_t>(bits), static_cast<uint8_t>(bits >> 8),
                                   static_cast<uint8_t>(bits >> 16), static_cast<uint8_t>(bits >> 24)});
    // The old content now lies 32 bits further on, and the position moves with it, so that writing
    // goes on where it was.
    Seek(32);
}

void NOXBitStream::WriteString(std::string_view txt) {
    // The length counts UTF-16 units, not UTF-8 bytes, because one byte is written for each unit.
    // A character outside the basic plane takes two units.
    const std::u16string units = ToUtf16(txt);
    WriteInt32(static_cast<int>(units.size()));
    for (char16_t unit : units) WriteByte(static_cast<uint8_t>(unit));
}

std::string NOXBitStream::ReadString() {
    const int length = ReadInt32();
    RequireItems(length, 8);
    std::string txt;
    for (int i = 0; i < length; ++i) {
        const uint8_t character = ReadByte();
        if (character < 0x80) {
            txt += static_cast<char>(character);
        } else {
            // Characters from 128 to 255 become two bytes of UTF-8: 0xE9 gives 0xC3 0xA9.
            txt += static_cast<char>(0xC0 | character >> 6);
            txt += static_cast<char>(0x80 | (character & 0x3F));
        }
    }
    return txt;
}

void NOXBitStream::WriteStream(const NOXBitStream& otherStream) {
    // Taken once, so that a stream can be appended to itself without chasing its own growing end.
    // 70 bits go over in pieces of 32, 32 and 6.
    const int end = otherStream._bitIndex;
    for (int index = 0, count; index < end; index += count) {
        count = std::min(32, end - index);
        Write(otherStream.BitsAt(index, count), count);
    }
}

// Bit i of a number is its bit i % 32, so a width beyond 32 repeats it; a reader keeps the last 32 bits.
void NOXBitStream::WriteIntBits(int number, int numberOfBits) {
    while (numberOfBits > 0) {
        // The odd piece comes first and the later ones are full: 40 bits go as 8 and 32. Write
        // puts the lowest bit first, so reversing each piece puts the highest first: 6 in 5 bits
        // lies in the stream as 0 0 1 1 0.
        const int count = (numberOfBits - 1) % 32 + 1;
        Write(Reversed(static_cast<uint32_t>(number), count), count);
        numberOfBits -= count;
    }
}

int NOXBitStream::ReadIntBits(int numberOfBits) {
    uint32_t number = 0;
    while (numberOfBits > 0) {
        const int count = (numberOfBits - 1) % 32 + 1;
        // Assigned, not appended: each piece replaces the one before, which leaves the last 32
        // bits. A width of 0 or less reads nothing and gives 0.
        number = Reversed(Read(count), count);
        numberOfBits -= count;
    }
    return static_cast<int>(number);
}

// A header too small for n keeps only its low bits, and all n bits of the number follow. Every reader then loses its
// place, but the bytes are those that the other side writes, too.
void NOXBitStream::WriteInt(int number, int headerSize, bool isSigned) {
    WarnOfMissingSign(number, isSigned);
    // The width is that of the magnitude, and 0 still takes one bit. With a header of 4 bits, a
    // signed -5 is written as 1, 0011, 101.
    const int bits = BitsRequiredForNumber(number);
    if (isSigned) WriteBit(number < 0);
    if (const int required = BitsRequiredForNumber(bits); required > headerSize) {
        Loggers::Engine.Warn("WARNING! Set header size {0}, number {1} requires header size {2}", headerSize, number,
                             required);
    }
    WriteIntBits(bits, headerSize);
    WriteIntBits(Magnitude(number), bits);
}

int NOXBitStream::ReadInt(int headerSize, bool isSigned) {
    // The sign comes first and is read only if the writer was told to write one. The inner call
    // then takes the width from the header, the outer one the number itself.
    const bool negative = isSigned && ReadBit();
    const int number = ReadIntBits(ReadIntBits(headerSize));
    return negative ? Sub(0, number) : number;
}

void NOXBitStream::WriteIntFixedBits(int number, int fixedBits, bool isSigned) {
    WarnOfMissingSign(number, isSigned);
    if (isSigned) WriteBit(number < 0);
    const int magnitude = Magnitude(number);
    // A magnitude that is too large is still written, without its high bits: 20 (10100) in 4 bits
    // comes back as 4. The float in the warning shows the value as a Fixed would count it, with
    // 65536 for 1.0.
    if (const int required = BitsRequiredForNumber(magnitude); required > fixedBits) {
        Loggers::Engine.Warn("WARNING! number {0} requires bit size {1}, it is {2} (number as float {3})", magnitude,
                             required, fixedBits, static_cast<float>(magnitude) / 65536);
    }
    WriteIntBits(magnitude, fixedBits);
}

int NOXBitStream::ReadIntFixedBits(int fixedBits, bool isSigned) {
    const bool negative = isSigned && ReadBit();
    const int number = ReadIntBits(fixedBits);
    return negative ? Sub(0, number) : number;
}

void NOXBitStream::WriteIntFixedBitsWithZeroHeader(int number, int fixedBits, bool isSigned) {
    // The flag is 1 for zero, the opposite of the delta fields, where 1 announces that more
    // follows.
    WriteBit(number == 0);
    if (number != 0) WriteIntFixedBits(number, fixedBits, isSigned);
}

int NOXBitStream::ReadIntFixedBitsWithZeroHeader(int fixedBits, bool isSigned) {
    return ReadBit() ? 0 : ReadIntFixedBits(fixedBits, isSigned);
}

void NOXBitStream::WriteEncodedDeltaFieldInt32(int a, int b) {
    WriteBit(a != b);
    // The difference may wrap, and Add in the reader wraps it back: 2147483647 against -1 is sent
    // as the lowest int, and adding that to -1 gives 2147483647 again.
    if (a != b) WriteInt32(Sub(a, b));
}

int NOXBitStream::ReadEncodedDeltaFieldInt32(int deltaValue) {
    return ReadBit() ? Add(deltaValue, ReadInt32()) : deltaValue;
}

void NOXBitStream::WriteEncodedDeltaFieldInt(int a, int b, int bitsHeader) {
    WriteBit(a != b);
    // The difference goes with a sign even if both values are positive, as a may be the smaller
    // one.
    if (a != b) WriteInt(Sub(a, b), bitsHeader, true);
}

int NOXBitStream::ReadEncodedDeltaFieldInt(int deltaValue, int bitsHeader) {
    return ReadBit() ? Add(deltaValue, ReadInt(bitsHeader, true)) : deltaValue;
}

void NOXBitStream::WriteEncodedDeltaFieldIntFixedBits(int a, int b, int fixedBits) {
    WriteBit(a != b);
    if (a != b) WriteIntFixedBits(Sub(a, b), fixedBits, true);
}

int NOXBitStream::ReadEncodedDeltaFieldIntFixedBits(int deltaValue, int fixedBits) {
    return ReadBit() ? Add(deltaValue, ReadIntFixedBits(fixedBits, true)) : deltaValue;
}

void NOXBitStream::WriteTimerWithDelta(int a, int b, int headerSize) {
    WriteBit(a != b);
    if (a == b) return;
    // Zero has a flag of its own, so a timer that runs out needs no difference, however large the
    // old value was. The layouts are 0 for unchanged, 1 1 for zero, and 1 0 with the difference
    // for the rest.
    WriteBit(a == 0);
    if (a != 0) WriteInt(Sub(a, b), headerSize, true);
}

int NOXBitStream::ReadTimerWithDelta(int deltaValue, int headerSize) {
    if (!ReadBit()) return deltaValue;
    return ReadBit() ? 0 : Add(deltaValue, ReadInt(headerSize, true));
}

void NOXBitStream::WriteIntList(std::span<const int> list, int headerSize, int fixedBits, bool isSigned) {
    WriteInt(static_cast<int>(list.size()), headerSize, false);
    for (int item : list) WriteIntFixedBits(item, fixedBits, isSigned);
}

void NOXBitStream::DecodeIntList(std::vector<int>& list, int headerSize, int fixedBits, bool isSigned) {
    const int count = ReadInt(headerSize, false);
    // Comes before the clearing, so a count that the stream can't hold leaves the caller's list as
    // it was.
    RequireItems(count, std::max(1, fixedBits + isSigned));  // items without bits could go on for ever
    list.clear();
    for (int i = 0; i < count; ++i) list.push_back(ReadIntFixedBits(fixedBits, isSigned));
}

void NOXBitStream::WriteDeltaIntList(std::span<const int> list, std::span<const int> deltaList, int headerSize,
                                     int fixedBits, bool isSigned) {
    // One changed item sends the whole list again; the old list serves only for the comparison and
    // as the reader's copy when nothing changed.
    const bool changed = !std::ranges::equal(list, deltaList);
    WriteBit(changed);
    if (changed) WriteIntList(list, headerSize, fixedBits, isSigned);
}

void NOXBitStream::DecodeIntListDelta(std::vector<int>& list, const std::vector<int>& deltaList, int headerSize,
                                      int fixedBits, bool isSigned) {
    if (ReadBit()) {
        DecodeIntList(list, headerSize, fixedBits, isSigned);
    } else {
        list = deltaList;
    }
}

int NOXBitStream::GetBitsRequiredForIntWithHeader(int number, int headerSize, bool isSigned) {
    int bits = BitsRequiredForNumber(number);
    const int capacity = static_cast<int>(MaxNumberForBits(headerSize));
    if (bits > capacity) {
        Loggers::Engine.Warn("Warning, bits required higher than capacity {0} vs {1}, num {2} header size {3}", bits,
                             capacity, number, headerSize);
        bits = capacity;
    }
    return headerSize + isSigned + bits;
}

int NOXBitStream::GetBitsRequiredEncodedIntHeader(int a, int b, int bitsHeader) {
    // The first bit is the changed flag. The rest counts the sign that WriteEncodedDeltaFieldInt
    // always writes.
    return a == b ? 1 : 1 + GetBitsRequiredForIntWithHeader(Sub(a, b), bitsHeader, true);
}

int NOXBitStream::GetBitsRequiredTimer(int a, int b, int bitsHeader) {
    if (a == b) return 1;
    return a == 0 ? 2 : 2 + GetBitsRequiredForIntWithHeader(Sub(a, b), bitsHeader, true);
}

int NOXBitStream::GetBitsRequiredEncodedIntList(std::span<const int> list, std::span<const int> deltaList,
                                                int headerSize, int fixedBits, bool isSigned) {
    if (std::ranges::equal(list, deltaList)) return 1;
    const int count = static_cast<int>(list.size());
    // Flag, header, the count's own digits, then the items: 3 signed items of 8 bits with a header
    // of 4 make 1 + 4 + 2 + 27 = 34.
    return 1 + headerSize + BitsRequiredForNumber(count) + count * (fixedBits + isSigned);
}

std::vector<bool> NOXBitStream::IntToBits(int number, int bits) {
    std::vector<bool> result;
    // 6 in 4 bits gives 0, 1, 1, 0, the order in which WriteIntBits lays it down. GetBit counts
    // modulo 32, so a greater width repeats the number here as well.
    for (int i = bits - 1; i >= 0; --i) result.push_back(GetBit(number, i));
    return result;
}

int NOXBitStream::BitsToInt(const std::vector<bool>& bits) {
    uint32_t number = 0;
    // Lists of more than 32 bits push the first ones out at the top, so the last 32 remain.
    for (bool bit : bits) number = number << 1 | bit;
    return static_cast<int>(number);
}

void NOXBitStream::WriteBits(const std::vector<bool>& bits) {
    for (bool bit : bits) WriteBit(bit);
}

std::vector<bool> NOXBitStream::ReadBits(int count) {
    // Also turns away a negative count, which the loop would take for an empty list.
    RequireItems(count, 1);
    std::vector<bool> bits;
    for (int i = 0; i < count; ++i) bits.push_back(ReadBit());
    return bits;
}

std::string NOXBitStream::ToString() const {
    return Format("BitStream [bytes {0}] ", _bytes.size()) + Joined(_bytes, '|', ByteToBitString);
}

std::string NOXBitStream::ByteToBitString(uint8_t b) {
    const std::vector<bool> bits = IntToBits(b, 8);
    // IntToBits gives the highest bit first, so the list is turned round: 1 shows as 1 0 0 0 0 0 0
    // 0.
    return BitsToBitString({bits.rbegin(), bits.rend()});
}

std::string NOXBitStream::BitsToBitString(const std::vector<bool>& bits) {
    return Joined(bits, ' ', [](bool bit) { return bit ? "1" : "0"; });
}

std::string NOXBitStream::IntListToString(std::span<const int> list) {
    return Format("[{0}]", Joined(list, ',', [](int item) { return ToText(item); }));
}

}  // namespace Vantrell::NOX
