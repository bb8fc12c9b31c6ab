/*
 * Tests the leaderboards in two ways. The cache and the sorting of prizes are called directly with
 * small tables of cases, while the screen is opened in a simulated game whose server answers late,
 * refuses or goes offline. The tests of the screen count requests to tell whether a board came
 * from the cache or was asked for again.
 */
#include <gmock/gmock.h>

#include "model/messages/profiles.h"
#include "model/social/clans.h"
#include "ui/leaderboards/boards.h"
#include "ui/leaderboards/elites_rewards.h"
#include "ui/leaderboards/leaderboard_list.h"

namespace Vantrell::Game {
namespace {

using Qelm::GameMode;
using testing::HasSubstr;

TEST(LeaderboardCache, AListIsGoodForAMinuteAndForItsOwnBoard) {
    const LeaderboardTuple stored{GameMode::QuickPlay, LeaderboardContext::Global, LeaderboardTime::Current};
    // A list that is exactly 60 seconds old still counts as fresh. In the last three cases one
    // part of the key differs, and that is enough to find nothing even at once.
    const std::tuple<LeaderboardTuple, double, bool> cases[] = {
        {stored, 0, true},
        {stored, 60, true},
        {stored, 60.01, false},
        {{GameMode::Elites, stored.Context, stored.Time}, 0, false},
        {{stored.GameMode, LeaderboardContext::Friends, stored.Time}, 0, false},
        {{stored.GameMode, stored.Context, LeaderboardTime::Previous}, 0, false},
    };
    for (const auto& [asked, seconds, isFresh] : cases) {
        // Each case has its own clock and cache, so no time passes over from one to the next.
        TestClock clock;
        LeaderboardCache cache;
        cache.Store(stored, BoardOf(3, -1));
        clock.Advance(TimeSpan::FromSeconds(seconds));
        EXPECT_EQ(cache.FindFresh(asked) != nullptr, isFresh) << seconds;
    }
}

TEST(LeaderboardCache, APlayerHasTheRatingOfTheBoardThatIsShown) {
    // The same player p0 leads both boards, with 2960 on one and 310 on the other, so mixing up
    // the keys would show in the rating.
    const LeaderboardTuple trophies, points{GameMode::Elites};
    LeaderboardCache cache;
    cache.Store(trophies, BoardOf(3, -1, 2960));
    cache.Store(points, BoardOf(3, -1, 310));
    EXPECT_EQ(cache.FindPlayer(trophies, "p0")->Shown.Outfit.trophies, 2960);
    EXPECT_EQ(cache.FindPlayer(points, "p0")->Shown.Outfit.trophies, 310);
    // p1 has a row on this board, but BoardOf gives details for p0 only.
    EXPECT_FALSE(cache.FindPlayer(points, "p1"));
}

TEST(ElitesRewards, EachKindOfPrizeHasItsSlot) {
    using enum ElitesRewardSlot;
    // The quantity matters as well as the product: 50 of 104 go to the currency slot, and 0 of it
    // to none.
    const std::tuple<int, int, std::optional<ElitesRewardSlot>> cases[] = {
        {34001, 1, Cosmetic}, {3003, 1, Cosmetic}, {11002, 1, PlayerIcon}, {13003, 2, Chest},
        {104, 50, Currency},  {104, 0, {}},        {7001, 1, {}},
    };
    for (const auto& [productId, quantity, slot] : cases) EXPECT_EQ(GetElitesRewardSlot(productId, quantity), slot);
}

TEST(Leaderboards, LateAnswersOnlyFillTheCache) {
    TestGame game;
    FakeServers& server = OpenBoards(game);
    game.Tap("FriendsTab");
    // The answer for the global board comes when the friends' board is shown, so the list must
    // stay empty.
    server.Answer<GetGlobalLeaderboardRequest>(BoardOf(20, 57));
    game.RunFrames(1);
    EXPECT_EQ(game.TextOf("Board/List"), "");

    game.Tap("GlobalTab");
    // Still the one request from the opening: the late answer was kept and now fills the board.
    EXPECT_EQ(server.Count(GetGlobalLeaderboardRequest::RequestType), 1);
    EXPECT_THAT(game.TextOf("Board/Own"), HasSubstr("#57"));
    EXPECT_EQ(game.TextOf("Selected/Player/Name"), "OldThunder");

    const auto tapRow = [&](int index) {
        // Tap finds objects by name, so the row is given a name of its own first. Its view must
        // exist at that moment.
        FindComponent<LeaderboardScrollList>()->FindView(index)->Root->Name = Format("Row{0}", index);
        game.Tap(Format("List/Row{0}", index));
    };
    tapRow(1);
    tapRow(2);
    const LeaderboardDetailsResponse details{LeaderboardPlayerDetails()};
    server.Answer<GetLeaderboardDetailsMessage>(details);
    // This answer belongs to row 1, but row 2 has been selected since, so the old name stays until
    // the second answer brings Flint.
    EXPECT_EQ(game.TextOf("Selected/Player/Name"), "OldThunder");
    server.Answer<GetLeaderboardDetailsMessage>(details);
    EXPECT_EQ(game.TextOf("Selected/Player/Name"), "Flint");
    tapRow(1);
    EXPECT_EQ(game.TextOf("Selected/Player/Name"), "Whirlwind");
    // Going back to row 1 needed no third request, as its details had been kept although they came
    // too late to be shown.
    EXPECT_EQ(server.Count(GetLeaderboardDetailsMessage::RequestType), 2);
}

TEST(Leaderboards, FollowClansFriendsAndTheElitesWeeks) {
    TestGame game;
    FakeServers& server = OpenBoards(game);
    server.Answer<GetGlobalLeaderboardRequest>(BoardOf(20, 57));
    Clans::OnLeaveClan.Raise();
    // Leaving a clan asks for the board again, even though the list has only just arrived.
    EXPECT_EQ(server.Count(GetGlobalLeaderboardRequest::RequestType), 2);
    EXPECT_NE(game.TextOf("Board/List"), "") << "until the answer comes";
    GameModeStorage::OnEliteNewCycle.Raise();
    EXPECT_EQ(server.Count(GetGlobalLeaderboardRequest::RequestType), 3);
}

TEST(Leaderboards, DivisionAndFriendsStandInForEachOther) {
    TestGame game;
    // Has to come before the screen is opened, since it decides which board is shown first.
    Leaderboards::SetLeaderboardStartDisplayValues(GameMode::Elites, LeaderboardTime::Current,
                                                   LeaderboardContext::Division);
    FakeServers& server = OpenBoards(game);
    EXPECT_FALSE(game.CanTouch("FriendsTab"));
    LeaderboardPlayerResponse withoutPoints = BoardOf(3, 3);
    // Only the highlighted row loses its points; the same row in the list keeps them.
    withoutPoints.Highlight->row->rating = 0;
    server.Answer<GetDivisionElitesLeaderboardRequest>(withoutPoints);
    game.RunFrames(1);
    EXPECT_THAT(game.TextOf("Board/Own"), HasSubstr("Elite rank"));

    game.Tap("DuosTab");
    EXPECT_FALSE(game.CanTouch("DivisionTab"));
    // The duos have no division, so the screen has turned to the friends' board, and that is the
    // request to answer.
    server.Answer<GetFriendsDuosLeaderboard>(BoardOfTeams());
    game.RunFrames(1);
    game.Tap("SecondProfile");
    game.RunFrames(1);
    EXPECT_EQ(server.Last<GetPlayerProfileRequest>().PlayerId, "ricochet");
    // The start that was chosen above is not kept: the arguments are back at the default board.
    EXPECT_EQ(ArgumentsOf<LeaderboardsArguments>().Start, LeaderboardTuple());
}

TEST(Leaderboards, WithoutAnAnswerNoOtherBoardStandsInItsPlace) {
    TestGame game;
    FakeServers& server = OpenBoards(game);
    server.Answer<GetGlobalLeaderboardRequest>(BoardOf(3, 1));
    game.Tap("FriendsTab");
    server.Refuse<GetFriendsLeaderboardRequest>(1);
    // The global board was answered a moment ago, but the notice must appear and not that list.
    EXPECT_THAT(game.TextOf("Board/Notice"), HasSubstr("can't fetch"));
    server.GoOffline();
    // Changes the mode while offline, where this board can't be fetched either.
    BaseScene::TryGetScene<Leaderboards>()->SetGameModeTab(GameMode::TwoVsTwo);
    game.RunFrames(1);
    EXPECT_EQ(game.TextOf("Board/List"), "");
    EXPECT_THAT(game.TextOf("Board/Notice"), HasSubstr("can't fetch"));
}

}  // namespace
}  // namespace Vantrell::Game
