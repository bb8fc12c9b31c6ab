/*
 * Checks when the game may ask for a rating or offer to protect the account, which states count as
 * a pause, and how races are counted. HavePlayed writes the mode, the counts and the last result
 * into the shared Storage, and the tests then ask AppState for its decision. The model has to be
 * made first, since Storage is filled from it. Restart shows what outlives the running game.
 */
#include "model/account/app_state.h"

#include <gmock/gmock.h>

#include "model/account/game_settings.h"
#include "model/account/player_account.h"
#include "model/account/statistics.h"
#include "model/match/game_session_data.h"
#include "support/small_economy.h"

namespace Vantrell::Game {

namespace {

using Qelm::GameMode;

// Sets up a player who has just finished a race at lastPlace. The player id has to match the one
// in the results, as that is how the own place is found. The games of the session are fixed at 3,
// so the cases differ by the total, the mode and the place.
void HavePlayed(GameMode mode, int games, int lastPlace) {
    Storage::Account->SetPlayerId("me");
    Storage::GameSettings->SetGameMode(mode);
    Storage::Statistics->SetGamesPlayed(mode, games, false);
    Storage::Statistics->SetGamesPlayed(mode, 3, true);
    Storage::GameSessionData->Results =
        std::make_shared<Results>(Results({}, Qelm::QelmTheme::Forest, {{{.PlayerId = "me"}, 900, lastPlace}}));
}

TEST(AppState, AsksForARatingAfterAGoodRace) {
    const struct {
        GameMode mode;
        int games, place;
        bool asks;
    } cases[] = {{GameMode::QuickPlay, 14, 1, false}, {GameMode::QuickPlay, 15, 1, true},
                 {GameMode::QuickPlay, 15, 3, true},  {GameMode::QuickPlay, 99, 4, false},
                 {GameMode::TwoVsTwo, 5, 1, true},    {GameMode::TwoVsTwo, 4, 1, false},
                 {GameMode::TwoVsTwo, 99, 2, false}};
    for (const auto& [mode, games, place, asks] : cases) {
        FreshModel model;
        model.Clock.RunAt(1);
        HavePlayed(mode, games, place);
        EXPECT_EQ(Storage::AppState->ShouldShowRateApp(), asks) << games << " games, place " << place;
    }
}

TEST(AppState, AsksForARatingAgainInANewVersionAfterSomeDays) {
    for (const bool neverAgain : {false, true}) {
        FreshModel model;
        Storage::AppState->RateAppDone(neverAgain);
        model.Restart();
        HavePlayed(GameMode::QuickPlay, 20, 1);
        // The new version alone isn't enough, the days have to pass as well. Back at 1.0.0 the
        // answer is no again, although the two days are over.
        model.Device.Version = "1.1.0";
        EXPECT_FALSE(Storage::AppState->ShouldShowRateApp());
        model.Clock.Advance(TimeSpan::FromDays(2));
        EXPECT_EQ(Storage::AppState->ShouldShowRateApp(), !neverAgain);
        model.Device.Version = "1.0.0";
        EXPECT_FALSE(Storage::AppState->ShouldShowRateApp());
    }
}

TEST(AppState, OffersToProtectTheAccountAtAnyInterval) {
    struct Operators : RemoteConfigSource {
        std::optional<int> GetInt(std::string_view key) override {
            return key.ends_with("interval-games") ? std::optional(interval) : std::nullopt;
        }
        int interval = 0;
    } operators;
    // Put in place before the model is made, so the model finds this source from its start.
    const Use<RemoteConfigSource> use(operators);
    FreshModel model;
    // An interval of 50 offers at 30 and again at 30 + 50 = 80. With 0 it is offered once, at 30,
    // and with -1 at all counts from 30 on. One model serves all three rows, so the answer has to
    // follow from the counts and not from earlier offers.
    const std::pair<int, std::vector<int>> cases[] = {{50, {30, 80}}, {0, {30}}, {-1, {30, 31, 80}}};
    for (const auto& [interval, expected] : cases) {
        operators.interval = interval;
        std::vector<int> offeredAt;
        for (const int games : {29, 30, 31, 80}) {
            HavePlayed(GameMode::QuickPlay, games, 1);
            if (Storage::AppState->ShouldShowProtectAccount()) offeredAt.push_back(games);
        }
        EXPECT_EQ(offeredAt, expected);
    }
}

TEST(AppState, AVideoIsNoReasonToThinkThatThePlayerLeft) {
    FreshModel model;
    AppState& app = *Storage::AppState;
    app.AddUserState(UserState::StartingFacebook | UserState::WatchingVideo);
    EXPECT_TRUE(app.UserTemporaryPaused());
    // Starting Facebook is still set here, so that state alone doesn't count as a pause.
    app.RemoveUserState(UserState::WatchingVideo);
    EXPECT_FALSE(app.UserTemporaryPaused());
}

TEST(Statistics, CountRacesButNotCustomOnesAndTellOfMilestones) {
    SmallEconomy model;
    model.Log.Allow({"CustomGame"});
    for (const GameMode mode :
         {GameMode::QuickPlay, GameMode::Elites, GameMode::TwoVsTwo, GameMode::CustomGame, GameMode::QuickPlay}) {
        Storage::Statistics->IncGamesPlayed(mode, false);
        Storage::Statistics->IncGamesPlayed(mode, true);
    }
    // QuickPlay twice and TwoVsTwo once make 3. The race in Elites is kept under its own mode but
    // isn't in this total, and each milestone is told once.
    EXPECT_THAT(model.Counted, testing::ElementsAre("played_3_games_total", "played_3_games_this_session"));
    Storage::Statistics->ClearSessionStatistics();
    EXPECT_EQ(Storage::Statistics->GetTotalGamesPlayedThisSession(), 0);
    model.Restart();
    EXPECT_EQ(Storage::Statistics->GetTotalGamesPlayed(), 3);
    Storage::Statistics->SetGamesPlayed(GameMode::TwoVsTwo, INT32_MAX, false);
    // The 2 races of QuickPlay are still to be added to INT32_MAX, so the sum has to stop at the
    // limit instead of wrapping to a negative number.
    EXPECT_EQ(Storage::Statistics->GetTotalGamesPlayed(), INT32_MAX);
    EXPECT_EQ(Storage::Statistics->GetGamesPlayed(GameMode::Elites, false), 1);
}

}  // namespace

}  // namespace Vantrell::Game
