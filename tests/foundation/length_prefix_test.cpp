/*
 * Checks the frame put around a serialized message: four bytes with the length, highest byte
 * first, then the content. A fake message sets the size and the outcome of writing without any
 * real content.
 */
#include "foundation/length_prefix.h"

#include <algorithm>
#include <gmock/gmock.h>

namespace Vantrell::Utils {

namespace {

using testing::ElementsAre;

struct FakeMessage {
    size_t size;
    bool canBeWritten = true;

    size_t ByteSizeLong() const { return size; }
    // Fills the buffer even when it reports failure, so the result alone must decide.
    bool SerializeToArray(void* data, int count) const {
        std::fill_n(static_cast<uint8_t*>(data), count, 7);
        return canBeWritten;
    }
};

TEST(LengthPrefix, CountsTheContentInFourBytes) {
    const auto bytes = Extensions::ToByteArrayWithLengthPrefix(FakeMessage{300});
    ASSERT_EQ(bytes.size(), 304u);
    // 300 is 0x012C, which gives 0, 0, 1, 0x2C. The four bytes themselves aren't counted.
    EXPECT_THAT(std::vector(bytes.begin(), bytes.begin() + 5), ElementsAre(0, 0, 1, 0x2C, 7));
    EXPECT_EQ(bytes.back(), 7);
    EXPECT_THAT(Extensions::ToByteArrayWithLengthPrefix(FakeMessage{0}), ElementsAre(0, 0, 0, 0));
}

TEST(LengthPrefix, RefusesWhatCannotBeSent) {
    // 0x7FFFFFFC + 4 is 0x80000000, one more than an int holds. The next size, cut to 32 bits,
    // would be 0 and pass for an empty message.
    EXPECT_THROW(Extensions::ToByteArrayWithLengthPrefix(FakeMessage{0x7FFFFFFC}), std::length_error);
    EXPECT_THROW(Extensions::ToByteArrayWithLengthPrefix(FakeMessage{0x100000000}), std::length_error);
    EXPECT_THROW(Extensions::ToByteArrayWithLengthPrefix(FakeMessage{1, false}), std::runtime_error);
}

}  // namespace

}  // namespace Vantrell::Utils
