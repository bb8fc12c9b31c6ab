/*
 * Checks what the account tells others when it changes, what it keeps across a restart, and what
 * it derives from claimed steps and from its id. Hooks and subscriptions record what goes out, so
 * the tests compare calls as well as values. Storage::Account is fetched anew after a Restart,
 * which builds the model again from what was stored.
 */
#include "model/account/player_account.h"

#include <gmock/gmock.h>

#include "support/fresh_model.h"

namespace Vantrell::Game {

namespace {

using testing::ElementsAre;
using testing::Pair;

TEST(PlayerAccount, TellsOfARiseThatItHasSeen) {
    FreshModel model;
    int rises = 0, changes = 0;
    model.Hooks.LogEvent = [&](std::string_view name, const AnalyticsParameters&) { rises += name == "level_up"; };
    const auto followed = Storage::Account->OnLevelChangedEvent.Subscribe([&](int) { ++changes; });
    // The first 4 is merely learnt, the second changes nothing, and 5 is a rise, so "level_up" is
    // logged once. The event is raised for all three calls, even for the repeated level.
    for (const int level : {4, 4, 5}) Storage::Account->SetLevel(level);
    EXPECT_EQ(rises, 1);
    EXPECT_EQ(changes, 3);
}

TEST(PlayerAccount, KeepsASupportCodeForTwoWeeks) {
    FreshModel model;
    Storage::Account->SetSupportCode("ABC");
    model.Clock.Advance(TimeSpan::FromDays(13));
    model.Restart();
    EXPECT_EQ(Storage::Account->SupportCode(), "ABC");
    // 13 + 1 = 14 days, so the code is gone as soon as two weeks are full. The restarts make sure
    // that it is read from what was stored.
    model.Clock.Advance(TimeSpan::FromDays(1));
    model.Restart();
    EXPECT_EQ(Storage::Account->SupportCode(), "");
}

TEST(PlayerAccount, SendsAWholeSetOfSettings) {
    FreshModel model;
    std::vector<std::pair<SettingsType, int>> sent;
    model.Hooks.SendSettings = [&](SettingsType type, int bits) { sent.emplace_back(type, bits); };
    using enum NotificationSetting;
    Storage::Account->SetNotificationSetting(GameInviteOptOut, true);
    // A question about several flags is answered with true when all of them are set, and here one
    // is still missing.
    EXPECT_FALSE(Storage::Account->GetNotificationSetting(GameInviteOptOut | FriendRequestOptOut));
    Storage::Account->SetNotificationSetting(FriendRequestOptOut, true);
    EXPECT_TRUE(Storage::Account->GetNotificationSetting(GameInviteOptOut | FriendRequestOptOut));
    Storage::Account->SetNotificationSetting(GameInviteOptOut, false);
    Storage::Account->SetIsOnboardingStepCompleted(OnboardingSetting::SetUsername, true);
    // What is sent is the whole set and not the flag that changed: 1, then 1 + 2 = 3, then 3 - 1 =
    // 2. The onboarding steps are a set of their own, where SetUsername is 256, or 1 << 8.
    EXPECT_THAT(sent, ElementsAre(Pair(SettingsType::Notifications, 1), Pair(SettingsType::Notifications, 3),
                                  Pair(SettingsType::Notifications, 2), Pair(SettingsType::Onboarding, 256)));
    EXPECT_EQ(model.Log.Lines().front(), "info Config:Setting Notification setting GameInviteOptOut to True");
}

TEST(PlayerAccount, UnlocksWhatItsClaimedStepsUnlock) {
    FreshModel model;
    model.Configure("Dynamic/awards", R"({"runnersRoad": {"steps": [
        {"id": "a", "unlocksClans": true},
        {"id": "other players'", "unlocks2v2": true, "abVariant": {"RemoteConfigId": "onboarding", "Variant": 2}},
        {"id": "b", "unlocks2v2": true}]}})");
    PlayerAccount& account = *Storage::Account;
    int completed = 0;
    const auto followed = account.OnCompletedRunnersRoadEvent.Subscribe([&] { ++completed; });
    // The step in the middle belongs to a variant that this player isn't in, so it is passed over:
    // after "a" comes "b", and 2v2 stays locked until "b" is claimed.
    EXPECT_EQ(account.GetCurrentRunnersRoadId(), "a");

    account.SetClaimedRunnersRoadSteps({"a"});
    EXPECT_TRUE(account.HasUnlockedClans);
    EXPECT_FALSE(account.HasUnlocked2v2);
    EXPECT_FALSE(account.HasUnlockedSpecial);
    EXPECT_TRUE(account.HasUnlockedRunnerPass);
    EXPECT_EQ(account.CurrentRunnersRoadStep, "b");
    EXPECT_EQ(completed, 0);

    // The order of the claimed steps doesn't matter. When none is left, the current step stays at
    // the last one, and the event is raised this once.
    account.SetClaimedRunnersRoadSteps({"b", "a"});
    EXPECT_TRUE(account.HasUnlocked2v2);
    EXPECT_EQ(account.CurrentRunnersRoadStep, "b");
    EXPECT_EQ(completed, 1);
}

TEST(PlayerAccount, IsAsOldAsItsId) {
    FreshModel model;
    EXPECT_EQ(Storage::Account->TryGetAccountAge(), std::nullopt);
    Storage::Account->SetPlayerId("0000000aXYZ");
    // The first eight characters are the seconds since 1970 in hexadecimal: 0000000a is 10. What
    // follows them is ignored.
    EXPECT_EQ(Storage::Account->TryGetAccountAge(), model.Clock.UtcNow() - DateTime(1970, 1, 1, 0, 0, 10));
    // An x and a sign are things that common number parsers let pass or stop at, so each has to be
    // refused here. An id of fewer than eight characters, as below, gives the present time.
    for (const char* id : {"0000000x", "-0000001", "+0000001"}) {
        Storage::Account->SetPlayerId(id);
        EXPECT_EQ(Storage::Account->TryGetAccountAge(), std::nullopt) << id;
    }
    EXPECT_EQ(PlayerAccount::ObjectIdToDateTime("1234567"), model.Clock.UtcNow());
}

}  // namespace

}  // namespace Vantrell::Game
