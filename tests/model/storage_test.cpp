/*
 * Checks what survives when the stored model is cleared, deleted or renewed in part. Clearing
 * builds new objects from what the device has saved, deleting erases the saved data too, and a
 * match can be replaced on its own. The tests hold on to old objects with Keep to tell a replaced
 * object from one that was merely reset.
 */
#include "model/storage.h"

#include <gmock/gmock.h>

#include "model/account/player_account.h"
#include "model/match/game_session_data.h"
#include "model/season/game_mode_storage.h"
#include "support/fresh_model.h"

namespace Vantrell::Game {

namespace {

TEST(Storage, ForgetsWhatTheDeviceDoesNotRemember) {
    FreshModel model;
    Storage::Account->SetUsername("Hare");
    Storage::Account->RemainingReports = 3;
    Storage::FeatureFlags = Storage::FeatureFlag::ElitesGameMode;
    // Shares ownership of the account, so the old object outlives the clearing and can still be
    // examined.
    const auto kept = Storage::Account.Keep();
    int levels = 0, cycles = 0;
    const auto followed = kept->OnLevelChangedEvent.Subscribe([&](int) { ++levels; });
    const auto cycle = GameModeStorage::OnEliteNewCycle.Subscribe([&] { ++cycles; });

    Storage::Clear();
    EXPECT_EQ(Storage::Account->Username(), "Hare");
    // The name is read back from the device, while the remaining reports were never saved and
    // start at 0.
    EXPECT_EQ(Storage::Account->RemainingReports, 0);
    EXPECT_EQ(Storage::FeatureFlags, Storage::FeatureFlag::None);
    EXPECT_EQ(kept->RemainingReports, 3);
    Storage::Account->SetLevel(2);
    GameModeStorage::OnEliteNewCycle.Raise();
    // The level was set on the new account, so the subscriber of the old one hears nothing. The
    // event of a new cycle is static and keeps its subscribers.
    EXPECT_EQ(levels, 0);
    EXPECT_EQ(cycles, 1);
}

TEST(Storage, LeavesNothingOfADeletedPlayer) {
    FreshModel model;
    Storage::Account->SetPlayerId("65f0c0de0000");
    Storage::Account->SetAuthToken("secret");
    EXPECT_EQ(model.Secrets.Read("token"), "secret");
    // The token belongs in the secret store and must not also end up among the ordinary
    // preferences.
    EXPECT_FALSE(model.Preferences.HasKey("token"));

    Storage::Delete();
    EXPECT_FALSE(Storage::Account->HasPlayerId());
    EXPECT_EQ(Storage::Account->AuthToken(), "");
    // With the saved name gone, the account falls back to its default.
    EXPECT_EQ(Storage::Account->Username(), "Runner");
    EXPECT_TRUE(model.Secrets.Secrets.empty());
}

TEST(Storage, RenewsTheMatchAlone) {
    FreshModel model;
    // Holding the old match keeps its address in use, so the new one cannot land there and pass
    // for the same object.
    const auto match = Storage::GameSessionData.Keep();
    const auto account = Storage::Account.Keep();
    Storage::ClearGameSessionData();
    EXPECT_NE(&*Storage::GameSessionData, match.get());
    EXPECT_EQ(&*Storage::Account, account.get());
}

}  // namespace

}  // namespace Vantrell::Game
