/*
 * Builds a table of named pictures of the profile screen and the report screen, with made-up
 * players. An entry signs in, changes friends, clan or icons where needed, and opens a profile
 * whose request is answered on the spot. Two helpers cover what several entries share: a visit to
 * a stranger, and that visit with the teams tab opened. Two further entries start from another one
 * by its name.
 */
#include "model/items/inventory.h"
#include "support/screens/previews.h"
#include "ui/profile/profile_players.h"
#include "ui/profile/report_scene.h"

namespace Vantrell::Game {
namespace {

// Hands back the server, so that a caller can answer the requests that follow.
FakeServers& VisitBramble(TestGame& game) {
    FakeServers& server = SignIn();
    OpenProfile(game, server, "bramble", BramblesProfile());
    return server;
}

void ShowBramblesTeams(TestGame& game, std::vector<Team2v2LeaderBoardEntry> teams) {
    FakeServers& server = VisitBramble(game);
    game.Tap("TeamsTab");
    // The tap on the tab sends this request, so the answer has to come after it. An empty list
    // gives the picture without teams.
    server.Answer<GetPlayerProfileFor2v2TeamsRequest>(GetPlayerProfileFor2v2TeamsResponse{std::move(teams)});
}

const Previews profilePreviews{
    {"Profile/Own", [](TestGame& game) { OpenProfile(game, SignIn(), "", TansysProfile()); }},
    {"Profile/Stranger", VisitBramble},
    {"Profile/Asked",
     [](TestGame& game) {
         VisitBramble(game);
         // Added once the profile is open, so the screen has to pick up the change by itself.
         Storage::Friends->AskedPlayers.Add("bramble");
     }},
    {"Profile/Full",
     [](TestGame& game) {
         FakeServers& server = SignIn();
         BefriendBramble();
         Storage::Clan->JoinClan(puddleJumpers, ClanRank::Leader);
         GetPlayerProfileResponse profile = BramblesProfile();
         // Wide letters and large numbers show whether the layout holds. The clan in the profile
         // is a copy, so the player's own clan keeps its short name.
         profile.PlayerName = profile.ClanState->Name = "WWWWWWWWWWWWWWW";
         profile.AccountLevel = 100;
         profile.TotalSumTrophiesEarned = profile.TotalLegendaryTrophiesEarned = 999999;
         OpenProfile(game, server, "bramble", profile);
         game.Tap("Favorite");
     }},
    {"Profile/ClanMate",
     [](TestGame& game) {
         FakeServers& server = SignIn();
         Storage::Clan->JoinClan(puddleJumpers, ClanRank::Leader);
         ClanMember bramble{.PlayerId = "bramble", .Username = "Bramble", .State = PlayerOnlineState::Online};
         // The member is known before the profile opens, so that the two appear as clan mates from
         // the start.
         Storage::Clan->ClanMembers.Add(std::make_shared<ClanMember>(bramble));
         OpenProfile(game, server, "bramble", BramblesProfile());
     }},
    {"Profile/Animals",
     [](TestGame& game) {
         VisitBramble(game);
         game.Tap("AnimalsTab");
     }},
    {"Profile/Teams",
     [](TestGame& game) {
         const Team2v2PlayerEntry bramble{"bramble", "Bramble", 11003};
         // The visited player takes the first seat in one team and the second in the other.
         ShowBramblesTeams(game, {{"t0", "", bramble, {"dot", "Dot", 10005}, 5, 230, 7},
                                  {"t1", "", {"w", "WWWWWWWWWWWWWWW", 11001}, bramble, 1, 4, 0}});
     }},
    {"Profile/NoTeams", [](TestGame& game) { ShowBramblesTeams(game, {}); }},
    {"Profile/Pictures",
     [](TestGame& game) {
         // Builds on the entry with that name. It is looked up when the picture is shown, by which
         // time the table exists.
         ShowPreview("Profile/Own", game);
         for (int icon : {10007, 10011, 11001, 11004}) Storage::Inventory->Icons.UnlockIcon(icon);
         game.Tap("ChangeIcon");
     }},
    {"Profile/Name",
     [](TestGame& game) {
         ShowPreview("Profile/Own", game);
         game.Tap("ChangeName");
     }},
    {"Profile/Report",
     [](TestGame& game) {
         FakeServers& server = SignIn();
         ReportScene::LoadReportPlayer("bramble", "Bramble");
         game.RunFrames(12);
         // Answers how many reports are left, four here, before a reason is switched on.
         server.Answer(RequestTypes::Normal::GetRemainingReports, RequestRemainingReportsResponse{ReportStatus{4, {}}});
         game.Tap("BadName/Switch");
     }},
};

}  // namespace
}  // namespace Vantrell::Game
