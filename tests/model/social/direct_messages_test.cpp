/*
 * Checks the inbox, which mixes messages from the server with reminders it makes itself for
 * unopened chests, and the popups it queues for Elites rewards. Each delivery replaces the
 * server's messages but leaves the reminders, which follow the inventory instead. Popups go
 * through hooks that the test replaces with a map, so it can open them at a moment of its choice.
 */
#include "model/social/direct_messages.h"

#include <gmock/gmock.h>

#include "model/items/inventory.h"
#include "model/season/elites_reward.h"
#include "support/fresh_model.h"

namespace Vantrell::Game {

namespace {

void ReceiveMessages(std::string_view messages) {
    Storage::DirectMessages->Set(ReadJson<std::vector<DirectMessages::Message>>(messages, "test"));
}

TEST(Inbox, RemindsOfEachChestWhateverTheServerSends) {
    FreshModel model;
    DirectMessages& inbox = *Storage::DirectMessages;
    // Two chests of 13001 bring two reminders; 13002 is owned zero times and 101 is no chest.
    Storage::Inventory->SetItemsOwned({{13001, 2}, {13002, 0}, {101, 5}}, false);
    inbox.HandleUnclaimedLootChests();
    const auto reminder = inbox.Messages[0];
    inbox.HandleUnclaimedLootChests();
    // The pointers are compared, so a second pass must keep the existing reminder object and not
    // build an equal one.
    EXPECT_EQ(inbox.Messages[0], reminder) << "it may be open";
    ReceiveMessages(R"([{"_id": "read", "a": true}, null, {"_id": "reward", "a": true, "f": {"101": 5}}])");
    // The null entry is dropped, which leaves two messages from the server followed by two
    // reminders.
    EXPECT_EQ(inbox.Count(), 4);
    // "reward" is marked as read but still counts because its reward waits, together with the two
    // reminders.
    EXPECT_EQ(inbox.GetUnreadMessageCount(), 3);
    EXPECT_TRUE(inbox.Messages[3]->IsFake());

    EXPECT_TRUE(inbox.Delete(*inbox.Messages[3]));
    const auto read = inbox.TryFind("read");
    ReceiveMessages("[]");
    // The pointer keeps the message alive, but the empty delivery took it out of the inbox, so
    // there is nothing left to delete.
    EXPECT_FALSE(inbox.Delete(*read));
    ASSERT_EQ(inbox.Count(), 1);
    EXPECT_EQ(inbox.Messages[0]->Reward, (ItemCounts{{13001, 1}}));

    // The two amounts together exceed an int32, and one message for each chest would be endless,
    // so the inbox stops at 100.
    Storage::Inventory->SetItemsOwned({{13001, INT32_MAX}, {13002, INT32_MAX}}, false);
    inbox.HandleUnclaimedLootChests();
    EXPECT_EQ(inbox.Count(), 100);
}

TEST(Inbox, QueuesOnePopupForEachLeagueWhoseRewardWaits) {
    FreshModel model;
    std::map<int, std::function<void()>> popups;
    std::string shown;
    model.Hooks.IsPopupWaiting = [&](int priority) { return popups.contains(priority); };
    model.Hooks.QueuePopup = [&](int priority, std::function<void()> open) { popups[priority] = open; };
    model.Hooks.ShowElitesEndOfSeason = [&](const ElitesRewardActionData& reward, const DirectMessage& message) {
        shown = Format("{0} {1}", message.Id, reward.Position);
    };
    ReceiveMessages(R"([
        {"_id": "old", "h": {"actionType": "ElitesRewardPopup", "actionData": {"elitesLeagueType": 3}}},
        {"_id": "new", "h": {"actionType": "ElitesRewardPopup", "actionData": {"elitesLeagueType": 3, "position": 7}}},
        {"g": true, "h": {"actionType": "ElitesRewardPopup", "actionData": {"elitesLeagueType": 2}}},
        {"h": {"actionType": "ElitesRewardPopup", "actionData": {"position": []}}},
        {"h": {"actionType": "ElitesRewardPopup"}}, {"h": {"actionType": "None", "actionData": {}}}])");

    // Both messages of league 3 share one popup. The message with "g" set, the unreadable
    // position, the missing actionData and the type None queue nothing.
    ASSERT_THAT(popups, testing::ElementsAre(testing::Key(820)));
    popups[820]();
    // The later message wins; the exchange also empties the text, so the next check sees only what
    // the second opening shows.
    EXPECT_EQ(std::exchange(shown, ""), "new 7");
    ReceiveMessages("[]");
    // A queued popup can outlive its message, so it has to look for the message when it opens, not
    // when it is queued.
    popups[820]();
    EXPECT_EQ(shown, "") << "it was claimed meanwhile";
    // Only the position that is a list is logged; absent data is passed over in silence.
    EXPECT_THAT(model.Log.Lines(),
                testing::ElementsAre(testing::HasSubstr("Failed to parse ElitesRewardActionData: ")));
}

}  // namespace

}  // namespace Vantrell::Game
