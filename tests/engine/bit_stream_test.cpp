/*
 * Writes fields into NOXBitStream and compares bits, bytes, positions and warnings with values
 * worked out by hand or by a slow reference stream. Reading and writing share one position, so a
 * test writes, rewinds with Reset and reads the same bits back. The later tests give the stream
 * bytes that no writer made and expect BitStreamError where an access would leave them. The random
 * tests seed their generator with 1, so a failure comes back in the next run.
 */
#include "engine/bit_stream.h"

#include <functional>
#include <gmock/gmock.h>
#include <random>

#include "support/log_capture.h"

namespace Vantrell::NOX {

namespace {

using testing::ElementsAre;

// The bits before the position.
std::string Bits(const NOXBitStream& stream) {
    std::string bits;
    // Looking at a bit by its index must leave the position alone, because the position is also
    // the end of this loop.
    for (int i = 0; i < stream.GetBitIndex(); ++i) bits += stream.GetBitAtBitIndex(i) ? '1' : '0';
    return bits;
}

TEST(NOXBitStream, WritesTheSharedBits) {
    const std::string zeros(31, '0');
    const std::vector<int> list{2, 1};
    // WriteByte, WriteUInt16 and WriteInt32 send the lowest bit first, the Int fields the highest.
    // WriteInt sends a sign bit if asked, the count of bits, then the number: -5 with a header of
    // 4 is 1, 0011, 101. The timer 8 against 7 is 1 for changed, 0 for not zero, then the
    // difference as a signed WriteInt: 0, 001, 1. The list is its length as WriteInt, 10 and 10,
    // then its items in 3 bits each, 010 and 001.
    const struct {
        std::string bits;
        std::function<void(NOXBitStream&)> write;
    } cases[] = {
        {"101", [](auto& s) { s.WriteBits(s.IntToBits(5, 3)); }},
        {"00000001", [](auto& s) { s.WriteByte(0x80); }},
        {"0000000110000000", [](auto& s) { s.WriteUInt16(0x0180); }},
        {"11" + zeros, [](auto& s) { s.WriteBit(true), s.WriteInt32(1); }},
        {"0110", [](auto& s) { s.WriteIntBits(6, 4); }},
        {"01100" + zeros.substr(3) + "110", [](auto& s) { s.WriteIntBits(6, 36); }},
        {"0010", [](auto& s) { s.WriteInt(0, 3, false); }},
        {"10011101", [](auto& s) { s.WriteInt(-5, 4, true); }},
        {"11000001" + zeros, [](auto& s) { s.WriteInt(INT32_MIN, 6, true); }},
        {"10101", [](auto& s) { s.WriteIntFixedBits(-5, 4, true); }},
        {"1", [](auto& s) { s.WriteIntFixedBitsWithZeroHeader(0, 4, true); }},
        {"00101", [](auto& s) { s.WriteIntFixedBitsWithZeroHeader(5, 4, false); }},
        {"11", [](auto& s) { s.WriteTimerWithDelta(0, 7, 4); }},
        {"1000011", [](auto& s) { s.WriteTimerWithDelta(8, 7, 3); }},
        {"1010010001", [&](auto& s) { s.WriteIntList(list, 2, 3, false); }},
    };
    for (const auto& c : cases) {
        NOXBitStream stream;
        c.write(stream);
        EXPECT_EQ(Bits(stream), c.bits);
    }
}

// The stream's two orders, one bit at a time.
struct PlainStream {
    std::vector<uint8_t> bytes;
    int index = 0;

    void Bit(bool bit) {
        // A byte is added only when the index stands right at the end. That is enough, since the
        // index moves by one or jumps back into what was written.
        if (index / 8 == std::ssize(bytes)) bytes.push_back(0);
        // Clears the bit before setting it, so that writing over old data can turn a 1 into a 0,
        // and leaves the other seven bits of the byte as they were.
        bytes[index / 8] = (bytes[index / 8] & ~(1 << index % 8)) | bit << index % 8;
        ++index;
    }
    void LowestFirst(uint32_t number, int bits) {
        for (int i = 0; i < bits; ++i) Bit(number >> i & 1);
    }
    void HighestFirst(uint32_t number, int bits) {
        // Bit numbers count modulo 32, since a uint32_t must not be shifted by 32 or more. With 36
        // bits, bits 3 to 0 come first and then the whole number.
        for (int i = bits; i-- > 0;) Bit(number >> i % 32 & 1);
    }
};

// The same random steps go to the real stream and to PlainStream, which has no shortcuts for whole
// bytes. Widths run from 0 to 69, so fields start at changing places within a byte and some are
// wider than an int.
TEST(NOXBitStream, HandlesManyBitsAsIfOneByOne) {
    std::mt19937 random(1);
    NOXBitStream stream, inner;
    PlainStream plain;
    for (int step = 0; step < 20000; ++step) {
        const uint32_t number = random();
        const int bits = random() % 70;
        switch (random() % 8) {
            case 0:
                stream.WriteBit(number & 1), plain.Bit(number & 1);
                break;
            case 1:
                stream.WriteByte(number), plain.LowestFirst(number, 8);
                break;
            case 2:
                stream.WriteUInt16(number), plain.LowestFirst(number, 16);
                break;
            case 3:
                stream.WriteInt32(number), plain.LowestFirst(number, 32);
                break;
            case 4:
                // Reset puts the position of inner back to 0, so that WriteStream appends only the
                // bits of this step and none from earlier ones.
                inner.Reset();
                inner.WriteIntBits(number, bits);
                stream.WriteStream(inner);
                plain.HighestFirst(number, bits);
                break;
            default:
                stream.WriteIntBits(number, bits), plain.HighestFirst(number, bits);
                break;
        }
        // About one step in 50 jumps back. The writes after it must change their own bits only and
        // keep the old ones behind them.
        if (random() % 50 == 0) {  // write over what is there
            plain.index = random() % plain.index;
            stream.SetBitIndex(plain.index);
        }
    }
    EXPECT_EQ(stream.GetBitIndex(), plain.index);
    // Compares the bytes behind the position too, which are there if the last jump back was not
    // yet made up for.
    EXPECT_EQ(stream.ToByteArray(), plain.bytes);

    for (int bits = 0; bits < 70; ++bits) {
        stream.SetBitIndex(bits * 101);
        const int number = stream.ReadIntBits(bits);
        // Seek counts from the position, so this returns to the start of the field, and ReadBits
        // gets the same bits that ReadIntBits had. Above 32 bits both ways must still agree on the
        // number.
        stream.Seek(-bits);
        EXPECT_EQ(number, NOXBitStream::BitsToInt(stream.ReadBits(bits)));
    }
}

TEST(NOXBitStream, ReadsBackWhatItWroteInAsManyBitsAsItSaid) {
    using S = NOXBitStream;
    // Each row has a writer, its reader and the length the field should have. The headers are 6
    // bits wide because INT32_MIN needs 32 bits for its size, and 5 bits count only to 31. The
    // fixed fields take 33 bits with their sign, and one more if a zero flag leads.
    const struct {
        const char* what;
        std::function<void(S&, int a, int b)> write;
        std::function<int(S&, int b)> read;
        std::function<int(int a, int b)> bits;
    } fields[] = {
        {"int", [](S& s, int a, int) { s.WriteInt(a, 6, true); }, [](S& s, int) { return s.ReadInt(6, true); },
         [](int a, int) { return S::GetBitsRequiredForIntWithHeader(a, 6, true); }},
        {"fixed bits", [](S& s, int a, int) { s.WriteIntFixedBits(a, 32, true); },
         [](S& s, int) { return s.ReadIntFixedBits(32, true); }, [](int, int) { return 33; }},
        {"fixed bits or zero", [](S& s, int a, int) { s.WriteIntFixedBitsWithZeroHeader(a, 32, true); },
         [](S& s, int) { return s.ReadIntFixedBitsWithZeroHeader(32, true); },
         [](int a, int) { return a == 0 ? 1 : 34; }},
        {"delta of 32 bits", [](S& s, int a, int b) { s.WriteEncodedDeltaFieldInt32(a, b); },
         [](S& s, int b) { return s.ReadEncodedDeltaFieldInt32(b); }, S::GetBitsRequiredEncodedInt32},
        {"delta int", [](S& s, int a, int b) { s.WriteEncodedDeltaFieldInt(a, b, 6); },
         [](S& s, int b) { return s.ReadEncodedDeltaFieldInt(b, 6); },
         [](int a, int b) { return S::GetBitsRequiredEncodedIntHeader(a, b, 6); }},
        {"delta of fixed bits", [](S& s, int a, int b) { s.WriteEncodedDeltaFieldIntFixedBits(a, b, 32); },
         [](S& s, int b) { return s.ReadEncodedDeltaFieldIntFixedBits(b, 32); },
         [](int a, int b) { return S::GetBitsRequiredEncodedIntFixed(a, b, 32); }},
        {"timer", [](S& s, int a, int b) { s.WriteTimerWithDelta(a, b, 6); },
         [](S& s, int b) { return s.ReadTimerWithDelta(b, 6); },
         [](int a, int b) { return S::GetBitsRequiredTimer(a, b, 6); }},
    };
    LogCapture log;
    S stream;
    for (const auto& field : fields) {
        for (int a : {0, 1, -1, 127, 128, -65536, INT32_MAX, INT32_MIN}) {
            // The difference between INT32_MAX and INT32_MIN does not fit an int, yet the field
            // must still read back as exactly a.
            for (int b : {0, 1, -1, 127, INT32_MAX, INT32_MIN}) {
                SCOPED_TRACE(Format("{0} {1} against {2}", field.what, a, b));
                stream.Reset();
                field.write(stream, a, b);
                EXPECT_EQ(stream.GetBitIndex(), field.bits(a, b));
                const int end = stream.GetBitIndex();
                // Reset keeps the bytes, so the read sees what was just written. Longer fields
                // from earlier rounds may lie behind it, and the comparison of end positions
                // catches a read that runs into them.
                stream.Reset();
                EXPECT_EQ(field.read(stream, b), a);
                EXPECT_EQ(stream.GetBitIndex(), end);
            }
        }
    }
    // These numbers fit their fields, so a single warning here is a failure.
    EXPECT_THAT(log.Lines(), ElementsAre());
}

TEST(NOXBitStream, SendsAListOnlyWhenItChanged) {
    const std::vector<int> before{1, 2}, after{-3, 4, 5};
    // The list is once the same as before, once longer and changed, and once empty.
    for (const auto& list : {before, after, {}}) {
        NOXBitStream stream;
        stream.WriteDeltaIntList(list, before, 3, 13, true);
        EXPECT_EQ(stream.GetBitIndex(), NOXBitStream::GetBitsRequiredEncodedIntList(list, before, 3, 13, true));
        stream.Reset();
        // Starts with other items, so the test fails if decoding appends to the list or leaves it
        // alone when nothing changed.
        std::vector<int> read{7, 8, 9, 10};
        stream.DecodeIntListDelta(read, before, 3, 13, true);
        EXPECT_EQ(read, list);
    }
}

TEST(NOXBitStream, StoresOneByteForEachUtf16Unit) {
    NOXBitStream stream;
    stream.WriteString("Zoë ł😀");  // U+0142 and the units D83D DE00
    EXPECT_EQ(stream.GetBitIndex(), 32 + 7 * 8);
    stream.Reset();
    // Only the low byte of each unit survives: 0x0142 becomes 0x42 or B, 0xD83D becomes 0x3D or =,
    // and 0xDE00 becomes 0. The seven stored bytes read back as eight, because ë takes two in
    // UTF-8. The length is given since the text ends in a zero byte.
    EXPECT_EQ(stream.ReadString(), std::string("Zoë B=\0", 8));
}

TEST(NOXBitStream, KeepsOldBytesWhenReused) {
    NOXBitStream stream;
    stream.WriteUInt16(0xFFFF);
    stream.Reset();
    stream.WriteIntBits(0, 3);
    // Three zeros clear the lowest bits of the first 0xFF, which gives 0xF8. ToByteArray returns
    // the second byte as well, although the position is at 3.
    EXPECT_THAT(stream.ToByteArray(), ElementsAre(0xF8, 0xFF));
    uint8_t sent[1];
    // Unlike ToByteArray, this stops at the position: 3 bits need one byte.
    EXPECT_EQ(stream.CopyToByteArray(sent), 1);
    EXPECT_EQ(sent[0], 0xF8);
    stream.WriteInt32AtStart(0x04030201);
    // The four new bytes push the old ones back, and the position moves along by 32 bits.
    EXPECT_EQ(stream.GetBitIndex(), 35);
    EXPECT_THAT(stream.ToByteArray(), ElementsAre(1, 2, 3, 4, 0xF8, 0xFF));
    stream.ResetWith(std::vector<uint8_t>{5, 128});
    EXPECT_EQ(stream.ReadUInt16(), 0x8005);
    EXPECT_EQ(stream.ToString(), "BitStream [bytes 2] 1 0 1 0 0 0 0 0|0 0 0 0 0 0 0 1");
}

TEST(NOXBitStream, WarnsOfNumbersThatDontFitAndWritesThemCutOff) {
    LogCapture log;
    NOXBitStream stream;
    stream.WriteInt(200, 3, false);
    // 200 needs 8 bits, and 8 is 1000, of which a header of 3 bits keeps 000. The number itself
    // follows in full as 11001000, so a reader finds a width of 0 and stops after 3 bits.
    EXPECT_EQ(Bits(stream), "00011001000");
    stream.Reset();
    EXPECT_EQ(stream.ReadInt(3, false), 0);
    EXPECT_EQ(stream.GetBitIndex(), 3);
    stream.Reset();
    stream.WriteIntFixedBits(-98304, 4, false);
    EXPECT_EQ(Bits(stream), "0000");
    // A header of 2 bits can announce 3 bits at most, so the size is counted with 3 and not with
    // the 8 that 200 needs.
    EXPECT_EQ(NOXBitStream::GetBitsRequiredForIntWithHeader(200, 2, false), 2 + 3);
    EXPECT_THAT(
        log.Lines(),
        ElementsAre("warning Engine:WARNING! Set header size 3, number 200 requires header size 4",
                    "warning Engine:WARNING! Writing number -98304 without signed support",
                    "warning Engine:WARNING! number 98304 requires bit size 17, it is 4 (number as float 1.5)",
                    "warning Engine:Warning, bits required higher than capacity 8 vs 3, num 200 header size 2"));
}

TEST(NOXBitStream, KnowsTheRangeOfItsWidths) {
    using S = NOXBitStream;
    EXPECT_EQ(S::MaxNumberForBits(27), 134217727);
    EXPECT_EQ(S::MaxNumberForBits(32), 0);
    EXPECT_EQ(S::MaxNumberForBits(-1), 0);
    // A header of 3 bits announces up to 7 bits, so the largest number is 127. From 5 on the
    // result stays at INT32_MAX, and 32 gives 0.
    for (auto [header, max] : {std::pair{0, 0}, {3, 127}, {4, 32767}, {5, INT32_MAX}, {6, INT32_MAX}, {32, 0}}) {
        EXPECT_EQ(S::MaxNumberForBitHeader(header), max);
    }
    EXPECT_EQ(S::BitsRequiredForNumber(INT64_MIN), 64);
    EXPECT_EQ(S::BitsToInt(S::IntToBits(-7, 32)), -7);
    // Position 33 counts as 1, so 5 gains a 2 and becomes 7.
    EXPECT_EQ(S::SetBit(uint8_t{5}, 33, true), 7);
}

TEST(NOXBitStream, RefusesWhatLiesOutside) {
    std::vector<int> list{1};
    uint8_t tooSmall[3];
    // The stream holds 40 bits, all ones, so its last index is 39. A byte read at 33 would need
    // index 40, and a position of 25 needs four bytes where tooSmall has three. Items of zero bits
    // use up no input, so running out of bits could not end that list.
    const std::function<void(NOXBitStream&)> cases[] = {
        [](auto& s) { s.SetBitIndex(33), s.ReadByte(); },
        [](auto& s) { s.Seek(-1), s.ReadBit(); },
        [](auto& s) { s.Seek(-1), s.WriteBit(true); },
        [](auto& s) { s.SetBitIndex(INT32_MAX), s.Seek(INT32_MAX), s.ReadInt32(); },
        [](auto& s) { s.GetBitAtBitIndex(40); },
        [](auto& s) { s.ReadIntBits(INT32_MAX); },
        [](auto& s) { s.ReadBits(-1); },
        [](auto& s) { s.ReadString(); },  // length -1
        [](auto& s) { s.WriteInt32(INT32_MAX), s.Reset(), s.ReadString(); },
        [&](auto& s) { s.DecodeIntList(list, 5, 0, false); },  // 2^31 - 1 items without bits
        [&](auto& s) { s.SetBitIndex(25), s.CopyToByteArray(tooSmall); },
    };
    for (const auto& access : cases) {
        NOXBitStream stream = NOXBitStream::FromByteArray(std::vector<uint8_t>(5, 0xFF));
        EXPECT_THROW(access(stream), BitStreamError) << "case " << &access - cases;
    }
    // The refused DecodeIntList must leave the caller's list as it was.
    EXPECT_THAT(list, ElementsAre(1));
}

TEST(NOXBitStream, SurvivesAnyBytes) {
    std::mt19937 random(1);
    for (int round = 0; round < 20000; ++round) {
        std::vector<int> list;
        std::vector<uint8_t> bytes(random() % 40);
        // One byte in four or more is 0xFF, which makes huge lengths and widths more frequent than
        // chance alone would.
        for (uint8_t& byte : bytes) byte = random() % 4 == 0 ? 0xFF : random();
        NOXBitStream stream = NOXBitStream::FromByteArray(bytes);
        try {
            // Only BitStreamError ends the loop, once a read asks for more than is left. Another
            // exception would escape and fail the test.
            for (;;) {
                const int width = random() % 40;
                const bool isSigned = random() % 2;
                switch (random() % 7) {
                    case 0:
                        stream.ReadInt(width, isSigned);
                        break;
                    case 1:
                        stream.ReadIntFixedBitsWithZeroHeader(width, isSigned);
                        break;
                    case 2:
                        stream.ReadTimerWithDelta(INT32_MIN, width);
                        break;
                    case 3:
                        stream.ReadEncodedDeltaFieldInt32(INT32_MAX);
                        break;
                    case 4:
                        stream.DecodeIntListDelta(list, {1, 2}, width, width / 2, isSigned);
                        break;
                    case 5:
                        // One stored byte is a unit of at most 0xFF, which takes at most two bytes
                        // in UTF-8.
                        EXPECT_LE(stream.ReadString().size(), 2 * bytes.size());
                        break;
                    default:
                        stream.ReadBit();
                        break;
                }
                // At one bit for each item a byte holds 8 items, and a vector that doubles its
                // room may have space for 16. The 2 is for the base list. A length taken on trust
                // to reserve room would break this limit.
                EXPECT_LE(list.capacity(), 16 * bytes.size() + 2);
            }
        } catch (const BitStreamError&) {
        }
    }
}

}  // namespace

}  // namespace Vantrell::NOX
