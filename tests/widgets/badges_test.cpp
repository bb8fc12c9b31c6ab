/*
 * Checks that notification badges follow the counts kept in the stored model. The tests change the
 * Storage collections directly, then look at badge objects made by NotificationFactory or by
 * spawner components written as JSON in a canvas scene. Changes stay in the model for the rest of
 * a test unless it clears them, so counts add up from step to step.
 */
#include <gmock/gmock.h>

#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/social/clans.h"
#include "model/social/direct_messages.h"
#include "model/social/friends_state.h"
#include "model/social/party_state.h"
#include "model/store/store.h"
#include "support/log_capture.h"
#include "support/screens/test_game.h"
#include "widgets/badges/notification_factory.h"
#include "widgets/canvas_scene.h"

namespace Vantrell::Game {

namespace {

using Flags = NotificationFlags;

void AddFriendRequest() { Storage::Friends->FriendRequests.Add(std::make_shared<Friend>()); }
// The returned closure holds its own copy of the id, so it can wait in a table and run after this
// call has returned.
auto AddNewItem(int itemId) {
    return [=] { Storage::Inventory->GetPendingItemNotifications().Add({itemId}); };
}

// The component text is pasted into a JSON array as it is, so it must be a complete object.
void OpenBadgeHolder(TestGame& game, const std::string& component) {
    OpenCanvasWith(game, R"({"name": "Holder", "rectangle": {}, "components": [)" + component + "]}");
}

TEST(Badges, EachFlagFollowsItsOwnPartOfTheModel) {
    // Building the table touches no model, since the changes sit in functions that run later. That
    // is why it may stand before the game is made.
    const std::pair<Flags, std::function<void()>> cases[] = {
        {Flags::DirectMessages, [] { Storage::DirectMessages->Add(std::make_shared<DirectMessage>()); }},
        {Flags::FriendRequests, AddFriendRequest},
        {Flags::FriendsOnline,
         [] { Storage::Friends->Friends.Add(std::make_shared<Friend>(Friend{.State = PlayerOnlineState::Shop})); }},
        {Flags::PartyChat, [] { Storage::Party->Chat.Add({}); }},
        {Flags::PartyInvites, [] { Storage::Party->Invites.Add({}); }},
        {Flags::AnimalsLevelUp, [] { Storage::Animals->UpgradableAnimals.Add(1000); }},
        {Flags::AnimalsNew, AddNewItem(1001)},
        {Flags::NewShopOffers, [] { Storage::Store->GetUnseenOffers().Add("hat"); }},
        {Flags::FreeOffers, [] { Storage::Store->GetClaimableFreeOffers().Add("gift"); }},
        {Flags::NewAccessory, AddNewItem(3001)},
        {Flags::NewPowerup, AddNewItem(7001)},
        {Flags::NewPodium, AddNewItem(37001)},
        {Flags::ClanChat, [] { Storage::Clan->SetUnseenChat(1); }},
        {Flags::ClanInvites, [] { Storage::Clan->ClanInvites.Add({}); }},
    };
    TestGame game;
    SceneObject& parent = *SceneObject::Create("Parent");
    int expected = 0;
    for (const auto& [flag, change] : cases) {
        SCOPED_TRACE(ToText(flag));
        // The badge is made while the changes of earlier rows are still in the model. It must
        // start hidden all the same, which shows that those changes don't count towards this flag.
        const Notification* badge = NotificationFactory::Create(NotificationType::Text, {}, flag, parent);
        EXPECT_FALSE(badge->GetObject()->IsActive());
        change();
        EXPECT_TRUE(badge->GetObject()->IsActive());
        // The mask covers the low sixteen bits, so this is the total over the flags in the table.
        // It must grow by exactly one per row, for example to 3 after the third, and a change that
        // counted under two flags would break that.
        EXPECT_EQ(NotificationFactory::GetNotificationCount(static_cast<Flags>(0xFFFF)), ++expected);
    }
}

TEST(Badges, ABadgeShowsTheSumOfItsFlagsAndHidesAtNone) {
    TestGame game;
    OpenBadgeHolder(game, R"({"component": "NotificationSpawner", "_flags": ["FriendRequests", "PartyInvites"]})");
    AddFriendRequest();
    Storage::Party->Invites.Add({});
    Storage::Animals->UpgradableAnimals.Add(1000);
    game.RunFor(0.5);
    // One request and one invite make 2. The upgradable animal is in the model too, but its flag
    // isn't listed on this spawner.
    EXPECT_EQ(game.TextOf("Holder"), "2");
    Storage::Party->Invites.Clear();
    Storage::Friends->FriendRequests.Clear();
    // No frame runs after the two calls to Clear, so the badge has to hide while the lists are
    // being changed.
    EXPECT_FALSE(game.Find("RedText")->IsActive());
}

TEST(Badges, OfSeveralOnlyTheFirstWithACountIsShown) {
    TestGame game;
    OpenBadgeHolder(game, R"({"component": "CompoundNotificationSpawner", "_notifications": [
        {"Flags": ["AnimalsLevelUp"], "Type": "LevelUp"}, {"Flags": ["FriendRequests"]}]})");
    AddFriendRequest();
    EXPECT_TRUE(game.Find("RedText")->IsActive());
    Storage::Animals->UpgradableAnimals.Add(1000);
    // Another request raises the count of the second entry, which must not bring its badge back
    // while the first entry has a count.
    AddFriendRequest();
    EXPECT_TRUE(game.Find("GreenLevelUp")->IsActive());
    EXPECT_FALSE(game.Find("RedText")->IsActive());
}

TEST(Badges, AKindWithoutATemplateIsReported) {
    TestGame game;
    // Capturing starts after the game is up, so lines logged during its start can't upset the
    // exact match below.
    const LogCapture log;
    EXPECT_FALSE(
        NotificationFactory::Create(NotificationType::None, {}, Flags::ClanChat, *SceneObject::Create("Parent")));
    EXPECT_THAT(log.Lines(), testing::ElementsAre(testing::HasSubstr("Could not create notification of type: None")));
}

}  // namespace

}  // namespace Vantrell::Game
