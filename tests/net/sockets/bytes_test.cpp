/*
 * Checks the byte-level helpers below the connections: the traffic meter, the serializer and the
 * cutter that finds frames in a stream. Each test feeds bytes in and compares text or values that
 * come out. Most of the inputs sit right at a boundary, such as a unit, the end of a buffer or the
 * largest frame.
 */
#include <gmock/gmock.h>

#include "net/sockets/data_transfer_meter.h"
#include "net/sockets/frame_cutter.h"
#include "net/sockets/serialize.h"

namespace Vantrell::Socket {
namespace {

using namespace Serialize;

TEST(DataTransferMeter, ClosesOneWindowASecond) {
    DataTransferMeter meter;
    // 131,000 + 72 = 131,072 bytes are 1,048,576 bits, exactly 1 mbit at 1024 to the step. The two
    // calls count as two messages.
    meter.AddBytes(131000);
    meter.AddBytes(72);
    for (const float seconds : {2.0f, 0.4f, 2.5f}) meter.Update(seconds);
    EXPECT_EQ(meter.GetBitsFormatted(), "0.0 kbit/s");
    meter.Update(0.2f);
    EXPECT_EQ(meter.GetBitsFormatted(), "1.00 mbit/s");
    EXPECT_EQ(meter.GetMessagesPerSecond(), 2);
    meter.AddBytes(1536);
    meter.Update(1.0f);
    EXPECT_EQ(meter.GetBytesFormatted(), "1.5 kb");
    // One byte short of a megabyte stays in kb, and rounding turns 1023.999 into 1024.0.
    EXPECT_EQ(DataTransferMeter::CreateBytesString(1048575), "1024.0 kb");
}

TEST(Serialize, ReadsWhatItWroteAndNoMore) {
    Bytes list;
    AddString(list, "grün");
    AddFloat(list, 0.5f);
    AddInt(list, -1);
    AddByteHeader(list);
    size_t offset = 0;
    // The header counts what follows it: 4 bytes of length and 5 of text, as ü takes two in UTF-8,
    // then 4 for the float and 4 for the int, 17 in all.
    EXPECT_EQ(ParseInt32(list, offset), 17);
    EXPECT_EQ(ParseString(list, offset), "grün");
    // The bytes of the float, taken as a length, reach beyond the end. A failed read must leave
    // offset alone, or ParseFloat would miss its value.
    EXPECT_THROW(ParseString(list, offset), std::out_of_range);
    EXPECT_EQ(ParseFloat(list, offset), 0.5f);
    // Now -1 stands where a length is expected, and a long would need 8 bytes where 4 are left.
    EXPECT_THROW(ParseString(list, offset), std::out_of_range);
    EXPECT_THROW(ParseLong(list, offset), std::out_of_range);
}

TEST(FrameCutter, FindsTheFramesHoweverTheBytesCome) {
    const std::vector<std::string> texts = {"a", "", std::string(300, 'b'), "c"};
    const struct {
        HeaderReader reader;
        Bytes (*frame)(std::string_view);
    } kinds[] = {{ReadBigEndianHeader, StringToByteArrayWithLengthPrepend},
                 {ReadVarintHeader, [](std::string_view text) { return WithVarintHeader(StringToByteArray(text)); }}};
    for (const auto& [reader, frame] : kinds) {
        Bytes stream;
        for (const std::string& text : texts) AddBytesToList(stream, frame(text));
        // Single bytes split even the headers, 7 falls across frames, and 1000 holds the whole
        // stream. The text of 300 bytes is just within the limit, and an empty frame must be
        // reported too.
        for (const size_t step : {1, 7, 1000}) {
            FrameCutter cutter(reader, 300);
            std::vector<std::string> found;
            for (size_t at = 0; at < stream.size(); at += step) {
                cutter.Add(ByteView(stream).subspan(at, std::min(step, stream.size() - at)),
                           [&](ByteView payload) { found.push_back(ParseString(payload)); });
            }
            EXPECT_EQ(found, texts);
        }
        // Read either way, five bytes of 0xFF give no usable length; the error comes before the
        // empty callback could be called.
        EXPECT_THROW(FrameCutter(reader, 300).Add(Bytes(5, 0xFF), {}), FramingError);
    }
}

}  // namespace
}  // namespace Vantrell::Socket
