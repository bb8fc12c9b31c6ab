/*
 * Checks a message list kept by date with unique ids. TryInsert finds the place for one message
 * and reports its index through OnInsert, while Set takes a whole load, raises OnSet and marks the
 * list as set.
 */
#include "foundation/collections/object_id_sorted_list.h"

#include <gmock/gmock.h>
#include <string>

namespace Vantrell::Utils {

namespace {

struct Message {
    std::string id;
    int minute;
    const std::string& ObjectId() const { return id; }
    int Date() const { return minute; }
};

std::string Ids(const std::vector<Message>& messages) {
    std::string ids;
    for (const Message& message : messages) ids += message.id;
    return ids;
}

TEST(ObjectIdSortedList, InsertsByDateBehindEqualDatesAndEachIdOnce) {
    // Date 5 goes behind b and c, to index 3. A known id is refused even with another date, and
    // ids differ by case.
    const struct {
        Message message;
        int index;  // -1: refused
        const char* after;
    } cases[] = {
        {{"x", 5}, 3, "abcxd"}, {{"x", 20}, 4, "abcdx"}, {{"x", -60}, 0, "xabcd"},
        {{"c", 7}, -1, "abcd"}, {{"C", 10}, 4, "abcdC"},
    };
    for (const auto& example : cases) {
        SCOPED_TRACE(example.after);
        ObjectIdSortedList<Message> list;
        list.Set({{"a", 0}, {"b", 5}, {"c", 5}, {"d", 10}});
        // Stays -1 if OnInsert is not raised, which is what a refusal must look like.
        int insertedAt = -1;
        list.OnInsert.Add([&](int index, const Message& message) {
            insertedAt = index;
            EXPECT_EQ(message.id, example.message.id);
        });
        EXPECT_EQ(list.TryInsert(example.message), example.index >= 0);
        EXPECT_EQ(insertedAt, example.index);
        EXPECT_EQ(Ids(list), example.after);
    }
}

TEST(ObjectIdSortedList, IsSetByTheFirstFullLoadEvenAnEmptyOne) {
    ObjectIdSortedList<Message> list;
    int loads = 0;
    list.OnSet.Add([&] { ++loads; });
    EXPECT_TRUE(list.TryInsert({"a", 3}));
    EXPECT_FALSE(list.IsSet);
    list.Set({});
    EXPECT_TRUE(list.IsSet);
    list.Set({{"c", 2}, {"b", 1}});
    EXPECT_EQ(loads, 2);
    // Set keeps the message already there and doesn't sort: the dates now run 3, 2, 1.
    EXPECT_EQ(Ids(list), "acb");
}

}  // namespace

}  // namespace Vantrell::Utils
