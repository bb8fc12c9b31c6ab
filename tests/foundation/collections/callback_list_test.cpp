/*
 * Specifies which events CallbackList raises for its operations, in what order, and when it may be
 * changed from within a callback. Outcome runs one operation on a fresh list and writes down the
 * announcements, the remaining items and the returned value as one line of text, so a row shows
 * the full effect. The later tests cover the direction of searches, index checks and changes made
 * while the list is running foreign code.
 */
#include "foundation/collections/callback_list.h"

#include <functional>
#include <gmock/gmock.h>
#include <string>
#include <type_traits>

#include "foundation/format.h"

namespace Vantrell::Utils {

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

using List = CallbackList<int>;
using Items = std::vector<int>;

// What an operation on these items announces ("+1" added, "-1" removed, "*" changed), leaves and returns.
template <class Operation>
std::string Outcome(const Items& items, Operation operation) {
    // The starting items go in before the handlers are attached, so they don't appear in the text.
    List list(items);
    std::string text;
    list.OnItemAdded.Add([&](int item) { text += Format("+{0} ", item); });
    list.OnItemRemoved.Add([&](int item) { text += Format("-{0} ", item); });
    list.OnChangedEvent.Add([&] { text += "* "; });
    std::string result;
    // An operation without a result can't be passed to ToText, so the branch is chosen at compile
    // time.
    if constexpr (std::is_void_v<std::invoke_result_t<Operation, List&>>) {
        operation(list);
    } else {
        result = " " + ToText(operation(list));
    }
    text += "[";
    for (int item : list) text += ToText(item);
    return text + "]" + result;
}

const auto IsEven = [](int item) { return item % 2 == 0; };
const auto IsFive = [](int item) { return item == 5; };

TEST(CallbackList, AnnouncesWhatAnOperationDid) {
    EXPECT_EQ(Outcome({1}, [](List& list) { list.Add(1); }), "+1 * [11]");
    EXPECT_EQ(Outcome({1}, [](List& list) { return list.AddUnique(2); }), "+2 * [12] True");
    EXPECT_EQ(Outcome({1}, [](List& list) { return list.AddUnique(1); }), "[1] False");
    EXPECT_EQ(Outcome({1}, [](List& list) { list.AddRange({2, 3}); }), "+2 +3 * [123]");
    EXPECT_EQ(Outcome({1}, [](List& list) { list.AddRange({}); }), "[1]");
    // The argument is the list's own storage, which grows during the call; the items must still be
    // added just once.
    EXPECT_EQ(Outcome({1, 2}, [](List& list) { list.AddRange(list.GetItems()); }), "+1 +2 * [1212]");
    // Unlike AddRange, this announces a change even if there was nothing to add.
    EXPECT_EQ(Outcome({}, [](List& list) { list.AddRange_AlwaysNotifyChanged({}); }), "* []");
    // Repeats within the argument count too: the second 1 is dropped as well as the 2 already
    // there.
    EXPECT_EQ(Outcome({2}, [](List& list) { list.AddRangeUnique({1, 1, 2}); }), "+1 * [21]");
    EXPECT_EQ(Outcome({2}, [](List& list) { list.AddRangeUnique({2}); }), "[2]");

    // Removing by value takes the first match and leaves 7, 5; removing by predicate takes the
    // last and leaves 5, 7.
    EXPECT_EQ(Outcome({5, 7, 5}, [](List& list) { return list.Remove(5); }), "-5 * [75] True");
    EXPECT_EQ(Outcome({5, 7, 5}, [](List& list) { return list.Remove(IsFive); }), "-5 * [57] True");
    EXPECT_EQ(Outcome({7}, [](List& list) { return list.Remove(5); }), "[7] False");
    EXPECT_EQ(Outcome({7}, [](List& list) { return list.Remove(IsFive); }), "[7] False");
    // The walk goes from the end, so 4 is announced before 2, with a single change event after
    // both.
    EXPECT_EQ(Outcome({1, 2, 3, 4}, [](List& list) { return list.RemoveAll(IsEven); }), "-4 -2 * [13] 2");
    EXPECT_EQ(Outcome({1}, [](List& list) { return list.RemoveAll(IsEven); }), "[1] 0");

    EXPECT_EQ(Outcome({1, 2}, [](List& list) { list.Clear(); }), "-1 -2 * []");
    // Clearing announces a change on an empty list as well, whereas a removal that finds nothing
    // stays silent.
    EXPECT_EQ(Outcome({}, [](List& list) { list.Clear(); }), "* []");
    EXPECT_EQ(Outcome({1}, [](List& list) { list.ClearWith({2, 3}); }), "-1 +2 +3 * [23]");
    EXPECT_EQ(Outcome({1}, [](List& list) { list.ClearWith({}); }), "-1 * []");
    EXPECT_EQ(Outcome({1, 2}, [](List& list) { list.ClearWith(list.GetItems()); }), "-1 -2 +1 +2 * [12]");

    // Only the difference is announced item by item: 2 is in both lists, so it is neither removed
    // nor added.
    EXPECT_EQ(Outcome({1, 2}, [](List& list) { list.ChangeTo({3, 2}); }), "-1 +3 * [32]");
    EXPECT_EQ(Outcome({1, 2}, [](List& list) { list.ChangeTo(list.GetItems()); }), "* [12]");

    EXPECT_EQ(Outcome({3, 1, 2}, [](List& list) { list.Sort(); }), "* [123]");
    // The arguments are a start index and a count: the items at 1 and 2 are sorted, while 4 and 3
    // keep their places.
    EXPECT_EQ(Outcome({4, 1, 2, 3}, [](List& list) { list.Sort(1, 2, std::greater()); }), "* [4213]");
    EXPECT_EQ(Outcome({1, 2}, [](List& list) { list.ForEach([](int& item) { item *= 2; }); }), "* [24]");
}

TEST(CallbackList, FindsItemsFromTheStartAndIndexesFromTheEnd) {
    const CallbackList<std::pair<int, char>> list{{5, 'a'}, {7, 'b'}, {5, 'c'}};
    const auto isFive = [](const auto& item) { return item.first == 5; };
    const auto isSix = [](const auto& item) { return item.first == 6; };
    EXPECT_EQ(list.Find(isFive).second, 'a');
    // Without a match Find gives a default value, which can't be told from a stored one; TryFind
    // makes the difference visible.
    EXPECT_EQ(list.Find(isSix).first, 0);
    EXPECT_EQ(list.TryFind(isSix), std::nullopt);
    EXPECT_EQ(list.FindIndex(isFive), 2);
    EXPECT_EQ(list.FindIndex(isSix), -1);
    EXPECT_EQ(list.CountAll(isFive), 2);
    EXPECT_FALSE(list.TrueForAll(isFive));
}

TEST(CallbackList, RefusesAnIndexOutsideBeforeAnythingChanges) {
    List list{1, 2};
    list.OnChangedEvent.Add([] { FAIL(); });
    EXPECT_THROW(list[2], std::out_of_range);
    EXPECT_THROW(list.RemoveAt(-1), std::out_of_range);
    // Start 1 and count 2 would reach index 2, one past the last item.
    EXPECT_THROW(list.Sort(1, 2, std::less()), std::out_of_range);
    EXPECT_THAT(list.GetItems(), ElementsAre(1, 2));
}

TEST(CallbackList, CantBeChangedByAFunctionItRunsOnItsItems) {
    List list{1, 2};
    // Returning false keeps most searches going, but the Add in the callback already makes the
    // operation throw. The list is still 1, 2 afterwards, so that Add leaves nothing behind.
    const auto change = [&](int) {
        list.Add(3);
        return false;
    };
    EXPECT_THROW(list.Find(change), CollectionModifiedError);
    EXPECT_THROW(list.FindIndex(change), CollectionModifiedError);
    EXPECT_THROW(list.Contains(change), CollectionModifiedError);
    EXPECT_THROW(list.TrueForAll(change), CollectionModifiedError);
    EXPECT_THROW(list.CountAll(change), CollectionModifiedError);
    EXPECT_THROW(list.RemoveAll(change), CollectionModifiedError);
    EXPECT_THROW(list.ForEach(change), CollectionModifiedError);

    // Clearing again from a removal handler is refused, and the items survive the failed call.
    auto clearAgain = list.OnItemRemoved.Subscribe([&](int) { list.Clear(); });
    EXPECT_THROW(list.Clear(), CollectionModifiedError);
    EXPECT_THROW(list.ClearWith({4}), CollectionModifiedError);
    EXPECT_THAT(list.GetItems(), ElementsAre(1, 2));

    // With the handler gone the list clears normally, so the exceptions above have not left it
    // locked.
    clearAgain.End();
    list.Clear();
    EXPECT_THAT(list.GetItems(), IsEmpty());
}

TEST(CallbackList, LetsHandlersOfOtherOperationsChangeIt) {
    List list{2, 3, 4, 6};
    auto removeMore = list.OnItemRemoved.Subscribe([&](int item) {
        // 6 is the first to be removed, and the handler then replaces the rest by 8. RemoveAll
        // carries on with the new contents and removes 8 too, so it counts 2 and leaves nothing.
        if (item == 6) list.ClearWith({8});
    });
    EXPECT_EQ(list.RemoveAll(IsEven), 2);
    EXPECT_THAT(list.GetItems(), IsEmpty());
}

}  // namespace

}  // namespace Vantrell::Utils
