/*
 * Exercises a ring buffer of fixed capacity: order from both ends, behaviour when full or empty,
 * and reuse of owned objects. PeekHead counts from the oldest element and PeekTail from the
 * newest, while GetArrayString shows the raw slots. A full buffer refuses a new element with an
 * error unless overflow is on, in which case the oldest gives way.
 */
#include "engine/ring_buffer.h"

#include <gmock/gmock.h>
#include <memory>

#include "support/log_capture.h"

namespace Vantrell::NOX {

namespace {

using testing::Each;
using testing::ElementsAre;

RingBuffer<char> Abc() {
    RingBuffer<char> buffer(3);
    for (char letter : {'a', 'b', 'c'}) buffer.Put(letter);
    return buffer;
}

// From the oldest to the newest, seen from both ends.
std::string Elements(const RingBuffer<char>& buffer) {
    std::string fromHead, fromTail;
    for (int i = 0; i < buffer.GetSize(); ++i) {
        fromHead += buffer.PeekHead(i);
        // Prepending, because PeekTail goes from newest to oldest; both strings agree only while
        // the two ends are in step.
        fromTail = buffer.PeekTail(i) + fromTail;
    }
    EXPECT_EQ(fromHead, fromTail);
    return fromHead;
}

TEST(RingBuffer, TurnsByPopAndPut) {
    RingBuffer<char> buffer = Abc();
    EXPECT_EQ(Elements(buffer), "abc");
    EXPECT_EQ(buffer.Pop(), 'a');
    EXPECT_EQ(Elements(buffer), "bc");
    EXPECT_EQ(buffer.PeekTail(2), 'a');  // still in its slot
    buffer.Put('d');
    EXPECT_EQ(Elements(buffer), "bcd");
    // Head indexes wrap round the capacity: 3001 % 3 = 1, the second oldest. A tail index equal to
    // the capacity throws instead.
    EXPECT_EQ(buffer.PeekHead(3 * 1000 + 1), 'c');
    EXPECT_THROW(buffer.PeekTail(3), std::out_of_range);
    // The new element took the slot that the popped one had left, so slot order differs from age
    // order.
    EXPECT_EQ(buffer.GetArrayString(true), "[d,b,c]");
    buffer.Clear();
    EXPECT_EQ(buffer.GetSize(), 0);
}

TEST(RingBuffer, DropsTheNewestOrTheOldestWhenFull) {
    LogCapture log;
    RingBuffer<char> buffer = Abc();
    buffer.Put('d');
    EXPECT_EQ(Elements(buffer), "abc");
    EXPECT_THAT(log.Lines(), ElementsAre("error Engine:[ERROR] RingBuffer is full"));
    buffer.SetOverflow(true);
    buffer.Put('d');
    EXPECT_EQ(Elements(buffer), "bcd");
}

TEST(RingBuffer, GivesDefaultsWhileEmpty) {
    LogCapture log;
    for (int capacity : {0, 2}) {
        RingBuffer<float> buffer(capacity);
        // Peeking returns a reference even when there is no element. What is written to it must
        // not show up in later reads.
        buffer.PeekTail(0) = 5;
        EXPECT_EQ(buffer.PeekTail(0), 0);
        EXPECT_EQ(buffer.PeekHead(7), 0);
        EXPECT_EQ(buffer.Pop(), 0);
        EXPECT_EQ(buffer.GetSize(), 0);
    }
    EXPECT_THAT(log.Lines(), Each("error Engine:[ERROR] Ringbuffer size is 0"));

    RingBuffer<float> buffer(2);
    buffer.Put(1.5f);
    EXPECT_EQ(buffer.PeekTail(0), 1.5f);
    EXPECT_EQ(buffer.PeekTail(1), 0);

    RingBuffer<float> nothing(0);
    nothing.SetOverflow(true);
    // Overflow can't help without capacity, as there is no oldest element to drop.
    nothing.Put(1);
    EXPECT_EQ(log.Lines().back(), "error Engine:[ERROR] RingBuffer is full");
}

TEST(RingBuffer, ReusesTheObjectsThatItOwns) {
    RingBuffer<std::unique_ptr<int>> buffer(2);
    EXPECT_EQ(buffer.GetArrayString(true), "[null,null]");
    buffer.Put(std::make_unique<int>(1));
    buffer.Put(std::make_unique<int>(2));
    const int* first = buffer.PeekHead(0).get();

    // Popping hands over ownership, and putting the same object back avoids an allocation. It
    // becomes 2 + 1 = 3 and lands in slot 0 again, hence [3,2] although 2 is now the oldest.
    std::unique_ptr<int> oldest = buffer.Pop();
    *oldest = *buffer.PeekTail(0) + 1;
    buffer.Put(std::move(oldest));

    EXPECT_EQ(buffer.PeekTail(0).get(), first);
    EXPECT_EQ(buffer.GetArrayString(false), "[3,2]");

    LogCapture log;
    buffer.DebugPrintStateBuffer();
    EXPECT_THAT(log.Lines(),
                ElementsAre("info Engine:Ringbuffer has 2 elements", "info Engine:Head 2, Tail: 3 at step: 0",
                            "info Engine:Head 3, Tail: 2 at step: 1"));
}

}  // namespace

}  // namespace Vantrell::NOX
