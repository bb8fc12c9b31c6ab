/*
 * Registers the pictures of the elites hub, the league pages and the season's end under names such
 * as Elites/Hub/Division, by which elites_test.cpp opens some of them too. Each entry drives a
 * TestGame into one state, with the fake servers giving the answers that the state needs.
 */
#include "elites_players.h"
#include "support/screens/previews.h"
#include "ui/elites/league_info.h"

namespace Vantrell::Game {

namespace {

// The menu has to be open before the letter comes, and the letter before the answer, which settles
// a claim that is already out.
void EndElitesSeason(TestGame& game, ElitesLeagueType league, int position, ItemCounts prizes) {
    FakeServers& server = OpenElitesMenu(game);
    SendSeasonPrize(game, server, league, position);
    server.Answer<ClaimDirectMessageRewardRequest>(ClaimDirectMessageResponse{"prize", std::move(prizes)});
}

void ExplainLeague(TestGame& game, Qelm::GameMode mode) {
    OpenElitesMenu(game, {}, mode);
    LeagueInfo::Load(mode);
}

const Previews elitesPreviews{
    {"Elites/Hub/Before",
     [](TestGame& game) {
         // 8000 seconds are 2 hours 13 minutes until the window opens.
         OpenElitesMenu(game, {.OpensIn = 8000, .Standing = {0, 5, 0}});
         game.Tap("ElitesHub/Tickets");
     }},
    {"Elites/Hub/LastDay",
     [](TestGame& game) {
         // Six windows are closed, so the seventh and last is on. 23 tickets are the whole week's:
         // 5 on the first day and 3 on each of six more.
         OpenElitesMenu(game, {.WindowsClosed = 6, .Standing = {23, 23, 0}});
         game.Tap("ElitesHub/Tickets");
     }},
    {"Elites/Hub/Division", [](TestGame& game) { TellOfNeighbours(OpenElitesMenu(game)); }},
    {"Elites/Hub/Champion",
     [](TestGame& game) {
         OpenElitesMenu(game, {.Standing = {23, 23, 1240}})
             .Answer<GetElitesHUBPlayersRequest>(
                 GetElitesHUBPlayersResponse{{{1, NeighbourRow("Tansy", 1240, 10002)},
                                              {2, NeighbourRow("WWWWWWWWWWWWWWWW", 1198, 10005)},
                                              {3, NeighbourRow("Pumpernickel", 940, 10003)}},
                                             ElitesLeagueType::Global});
     }},
    {"Elites/Hub/After",
     [](TestGame& game) {
         OpenElitesMenu(game, {40'000, 7, {}});
     }},
    {"Elites/Modes",
     [](TestGame& game) {
         OpenElitesMenu(game, {}, Qelm::GameMode::QuickPlay);
         game.Tap("ModeButton");
     }},
    {"Elites/Info/Elites", [](TestGame& game) { ExplainLeague(game, Qelm::GameMode::Elites); }},
    {"Elites/Info/Trophies", [](TestGame& game) { ExplainLeague(game, Qelm::GameMode::QuickPlay); }},
    {"Elites/Info/Medals", [](TestGame& game) { ExplainLeague(game, Qelm::GameMode::TwoVsTwo); }},
    {"Elites/End/Division",
     [](TestGame& game) {
         // Positions count from zero, so 3 is shown as 4th place.
         EndElitesSeason(game, ElitesLeagueType::Division, 3, {{102, 15}, {101, 240}, {105, 12}, {8000, 45}});
     },
     4.6},
    {"Elites/End/Champion",
     [](TestGame& game) {
         EndElitesSeason(
             game, ElitesLeagueType::Global, 0,
             {{102, 200}, {101, 2400}, {104, 500}, {34006, 1}, {10020, 1}, {105, 90}, {8000, 360}, {3009, 1}});
     },
     4.6},
};

}  // namespace

}  // namespace Vantrell::Game
