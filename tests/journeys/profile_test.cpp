// A player makes a name, and looks at who else races.
#include <gmock/gmock.h>

#include "journeys/journey.h"
#include "model/account/player_account.h"
#include "model/storage.h"

namespace Vantrell::Game {
namespace {

TEST(Journey, APlayerPicksAPictureAndMeetsTheBest) {
    using testing::HasSubstr;
    Journey game;
    game.BeginAsNewPlayer();
    // Changes the account on the server; the fresh start below is what brings the 25 trophies to
    // the client's screens.
    game.EditAccount([](Backend::Player& player) {
        player.Animals.at(player.SelectedAnimal).trophies = 25;
        player.GamesPlayed[Qelm::GameMode::QuickPlay] = 1;
    });
    game.StartAgain();
    game.WaitForMainMenu();

    game.TapAlong("Top/Profile");
    EXPECT_THAT(game->TextOf("Records/Trophies"), HasSubstr("25"));
    game.TapAlong("ChangeIcon", "Icons/10003", "Done", "PlayerProfile/CloseButton");
    // Asks the server's account, not the screen: the picture must have been saved.
    EXPECT_EQ(game.Account().Icon, 10003);

    game.TapAlong("Left/Leaderboards");
    EXPECT_THAT(game->TextOf("Board/Own"), HasSubstr(Storage::Account->Username()));
    // Kept from the board, to see that the profile which opens belongs to the player selected
    // there.
    const std::string best = game->TextOf("Selected/Player/Name");
    game.TapAlong("Selected/Player/Profile");
    EXPECT_EQ(game->TextOf("Stage/Username"), best);
    game.TapAlong("Corners/Report", "BadName/Switch", "Send", "AcceptButton", "PlayerProfile/CloseButton");
    // The report is counted on the account of the one who sent it.
    EXPECT_EQ(game.Account().Reports, 1);
    // A "#5" in the text shows that the list is filled beyond its first places. The tab's name
    // goes into the failure, since both share one check.
    for (const char* tab : {"DuosTab", "ElitesTab"}) {
        game.TapAlong(tab);
        EXPECT_THAT(game->TextOf("Board/List"), HasSubstr("#5")) << tab;
    }

    game.TapAlong("Leaderboards/BackButton", "Top/Settings", "Region", "Regions/America");
    EXPECT_EQ(game->TextOf("Region"), "America");
}

}  // namespace
}  // namespace Vantrell::Game
