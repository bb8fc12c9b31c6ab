/*
 * Tests the daily quests of the pass in three places: the list on the pass screen, the count of
 * new quests, and the summary after a race. Most of the input comes from OpenQuestDays, which
 * takes pairs of a day and the progress of each objective on it. The summary is tested first as a
 * plain function, from race message to cards, and then on the results screen of a finished race.
 */
#include <gmock/gmock.h>

#include "../results/finished_race.h"
#include "open_quests.h"
#include "season_player.h"
#include "support/log_capture.h"
#include "ui/quests/quest_summary.h"
#include "ui/quests/quests_list.h"

namespace Vantrell::Game {

namespace {

TEST(PassQuests, AWeekWithoutQuestsKeepsItsPlace) {
    QuestsList::Days days;
    // Days fall into weeks by sevens, whatever their order: 0, 6 and 3 into week 0, 14 into week
    // 2. Week 1 stays in the result as an empty list, so an index remains the number of its week.
    for (const int day : {0, 6, 14, 3}) days.push_back({nullptr, {.day = day}});
    using testing::SizeIs;
    EXPECT_THAT(QuestsList::GetQuestsByWeek(days), testing::ElementsAre(SizeIs(3), SizeIs(0), SizeIs(1)));
}

TEST(PassQuests, EachDayHasTheCardOfItsState) {
    TestGame game;
    // Moves the start back to May 6, and with today being May 17, eleven days are over.
    FakeServers& server = SeasonPlayer{.Changes = {{"2026-05-08", "2026-05-06"}}}.SignIn(game);  // on day 11
    OpenScreen(PassArguments{.AutoOpenQuests = true});
    game.RunFrames(15);
    EXPECT_EQ(server.Count(GetBattlePassQuestsRequest::RequestType), 1);
    EXPECT_THAT(game.TextOf("Pages/Quests"), testing::HasSubstr("Fetching"));

    OpenQuestDays({{1, {2, 1}}, {2, {1, 0}}});
    // The quests arrived while their list was open, so they count as seen straight away.
    EXPECT_EQ(Storage::BattlePass->NewQuestCount(), 0);
    const struct {
        int week, card;
        const char* words;
    } cases[] = {
        {0, 0, "on its way"},     {0, 1, "Hit 5 rivals with any powerup\n2 / 5\nor"},
        {0, 3, "Finish a quest"}, {1, 1, "Golden Pass"},
        {1, 2, "Still a secret"},
    };
    auto& list = *FindComponent<QuestsList>();
    for (const auto& each : cases) {
        list.ScrollTo(each.week);
        // The cards share their names, so each gets its own, such as "Card01", for its text to be
        // read alone. Its day is seven times the week plus the card.
        const std::string name = Format("Card{0}{1}", each.week, each.card);
        list.FindView(each.week)->Root->FindByName("Days")->GetChild(each.card)->Name = name;
        game.RunFrames(1);
        EXPECT_THAT(game.TextOf(name), testing::HasSubstr(each.words));
    }
    list.ScrollTo(2);
    game.RunFrames(2);
    // Week 2 starts on day 14, which is May 20. From just after noon on May 17 that is a little
    // under two days and twelve hours.
    EXPECT_THAT(game.TextOf("Weeks"), testing::HasSubstr("Week 2\nBegins in 2d 11h"));
}

TEST(PassQuests, AreNewInEachSeasonUntilTheirListIsLookedAt) {
    TestGame game;
    SeasonPlayer().SignIn(game);
    const BattlePassState& passes = *Storage::BattlePass;
    // A high count stored for the previous season must not hide the new quests of this one.
    Storage::BattlePass->SetLastSeenQuestCount(passes.TryGetActiveBattlePass()->Config.id - 1, 14);
    OpenQuestDays({{0, {0}}, {1, {0, 0}}});
    // Counts days, not quests: three quests are open here, on two days.
    EXPECT_EQ(passes.NewQuestCount(), 2);
    OpenScreen(PassArguments{.AutoOpenQuests = true});
    game.RunFrames(15);
    EXPECT_EQ(passes.NewQuestCount(), 0);

    game.Tap("Pass/RewardsTab");
    OpenQuestDays({{0, {0}}, {1, {0, 0}}, {2, {0, 0}}});
    // Two days were seen already, so only the third is new, and it stays new until the quests tab
    // is opened.
    EXPECT_EQ(passes.NewQuestCount(), 1);
    game.Tap("Pass/QuestsTab");
    EXPECT_EQ(passes.NewQuestCount(), 0);
}

TEST(PassQuests, TheSummaryShowsWhatARaceAdvancedAndFillsUp) {
    TestGame game;
    OpenQuestDays({{0, {3}}, {1, {1, 2}}, {2, {2, 0}}, {3, {3}}, {4, {0, 0}}, {6, {1}}});
    auto days = Storage::BattlePass->Quests.ToArray();
    // The array has a place for every day, so its index is the day. Day 4 is left without quests
    // and day 6 with a goal of zero, to test both edges.
    days[4].Entry->quests.clear();
    days[6].Entry->quests[0].quest.goal = 0;
    const auto patch = [](int day, int objective, int delta) {
        // Doubled braces come out of Format as single ones. The day is used as quest id and as
        // index alike.
        return Format(R"(questProgressionPatches {{questId: "{0}" activeQuestIndex: {0} objectiveIndex: {1}
                         progressionDelta: {2}}})",
                      day, objective, delta);
    };
    // Days that advanced get a card with one delta per objective, sorted by day. If there are
    // fewer than the minimum, unfinished days fill up, without deltas. Two patches for one
    // objective, 1 and then 2, give 2 and not 3. Patches for unknown or empty days are dropped,
    // and an unknown objective on day 3 leaves its delta at 0.
    const struct {
        std::string patches;
        int minimum;
        std::vector<QuestSummaryCard> cards;
    } cases[] = {
        {"", 3, {{1, {}}, {3, {}}}},
        {"", 0, {}},
        {patch(1, 1, 1) + patch(0, 0, 1), 3, {{0, {1}}, {1, {0, 1}}, {3, {}}}},
        {patch(3, 0, 1) + patch(3, 0, 2), 1, {{3, {2}}}},
        {patch(6, 0, 1) + patch(2, 0, 1), 0, {{2, {1, 0}}, {6, {1}}}},
        {patch(99, 0, 1) + patch(-1, 0, 1) + patch(5, 0, 1) + patch(4, 0, 1) + patch(3, 7, 1), 0, {{3, {0}}}},
    };
    for (const auto& each : cases) {
        Qelm::Network::GameServer::PostGamePlayerStatsMessage race;
        ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(each.patches, &race));
        EXPECT_EQ(SummarizeQuests(days, race, each.minimum), each.cards) << each.patches;
    }
}

TEST(PassQuests, ABarFillsAfterTheRaceAndTheResultsGoOn) {
    TestGame game;
    FinishedRace race;
    // The first patch leaves out its indices, which protobuf reads as 0, so it advances the first
    // objective of day 0. The second names a day that doesn't exist and must not disturb the
    // results.
    race.PlayerStats += R"(questProgressionPatches [{progressionDelta: 1}, {questId: "x" activeQuestIndex: 99}])";
    race.Prepare();
    OpenQuestDays({{0, {2}}});
    FinishedRace::Show(game);
    // Waits for the button but gives up after 300 frames, so that a failure ends the test instead
    // of hanging it.
    for (int frame = 0; frame < 300 && !game.CanTouch("PostGame/Continue"); ++frame) game.RunFrames(1);
    EXPECT_THAT(game.TextOf("Quests/Days"), testing::Eq("Run 3 races\n2/3"));
    game.RunFor(2);
    // The bar starts from the progress before the race and fills up to the one after it, here from
    // 2 to 3.
    EXPECT_THAT(game.TextOf("Quests/Days"), testing::Eq("Run 3 races\n3/3"));
    EXPECT_TRUE(game.Find("Quests/Days/Check")->IsActive());
}

TEST(PassQuests, WithoutThePlayersOwnResultTheSummaryStaysAway) {
    TestGame game;
    FinishedRace race = DuosRace({1, 2, 3, 4});
    race.PlayerStats.clear();
    race.TeamStats = "podiumPosition: 1";
    race.Prepare();
    OpenQuestDays({{0, {2}}});
    // Set up before the results are shown, so that it catches the line they write.
    LogCapture log;
    FinishedRace::Show(game);
    EXPECT_THAT(log.Lines(), testing::Contains(testing::HasSubstr("No results message!")));
    for (int frame = 0; frame < 300 && !game.CanTouch("PostGame/Continue"); ++frame) game.RunFrames(1);
    EXPECT_TRUE(game.CanTouch("PostGame/Continue"));
    EXPECT_EQ(game.TextOf("PostGame").find("Run 3 races"), std::string::npos);
}

}  // namespace

}  // namespace Vantrell::Game
