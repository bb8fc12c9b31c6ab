/*
 * Lists previews of the runners' road at different levels of the account. Each signs in, sets the
 * progress in storage and then opens the road, directly or from the menu, so that the screen is
 * built from finished data.
 */
#include "app/screens/open_screen.h"
#include "model/messages/rewards.h"
#include "support/screens/previews.h"
#include "ui/menu/menu_players.h"
#include "ui/road/runners_road.h"

namespace Vantrell::Game {
namespace {

void OpenRoad(TestGame& game) {
    OpenScreen(RunnersRoadArguments());
    game.RunFrames(2);
}

const Previews roadPreviews{
    {"Road/FirstReward",
     [](TestGame& game) {
         SignInNewcomer(game);
         Storage::Statistics->SetGamesPlayed(Qelm::GameMode::QuickPlay, 1, false);
         Storage::Account->SetLevel(2);
         Storage::Account->SetExperience(10);
         OpenMenu(game);
         game.Tap("Top/Road");
     }},
    {"Road/WithFriends",
     [](TestGame& game) {
         FakeServers& server = SignInRegular(game);
         // The names double as ids, by which the answer below refers to these friends.
         for (const char* name : {"Bramble", "Dot", "WWWWWWWWWWWWWWW"}) {
             auto record = std::make_shared<Friend>();
             record->PlayerId = record->Username = name;
             Storage::Friends->Friends.Add(record);
         }
         ReachLevel(7, 60);
         Storage::Account->SetLevel(8);
         OpenRoad(game);
         // Answered after opening, as the request has to be sent first. Dot and Pip both stand at
         // 9 and share a marker, which the road tests read as "+1"; they open this preview by its
         // name.
         server.Answer<GetRunnersRoadStatusRequest>(GetRunnersRoadStatusResponse{
             {}, {{"Bramble", 7, 11003}, {"Dot", 9, 10003}, {"Pip", 9, 10004}, {"WWWWWWWWWWWWWWW", 10, 11001}}});
     }},
    {"Road/Info",
     [](TestGame& game) {
         SignInRegular(game);
         ReachLevel(3, 20);
         OpenRoad(game);
         game.Tap("duos/Card");
     }},
    {"Road/End",
     [](TestGame& game) {
         SignInRegular(game);
         ReachLevel(50, 0);
         OpenRoad(game);
     }},
};

}  // namespace
}  // namespace Vantrell::Game
