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
    const auto press = [&](std::initializer_list<const char*> paths) {
        for (const char* path : paths) {
            game.TapWhenThere(path);
            game->RunFrames(15);
        }
    };
    game.BeginAsNewPlayer();
    const std::string id = Storage::Account->PlayerId();
    game.Server->GetWorld().Transact([&] {
        Backend::Player& player = game.Server->GetWorld().Players.Edit(id);
        player.Animals.at(player.SelectedAnimal).trophies = 25;
        player.GamesPlayed[Qelm::GameMode::QuickPlay] = 1;
    });
    game.StartAgain();
    game.WaitForMainMenu();
    const auto account = [&] { return game.Server->GetWorld().Players.At(id); };

    press({"Top/Profile"});
    EXPECT_THAT(game->TextOf("Records/Trophies"), HasSubstr("25"));
    press({"ChangeIcon", "Icons/10003", "Done", "PlayerProfile/CloseButton"});
    EXPECT_EQ(account().Icon, 10003);

    press({"Left/Leaderboards"});
    EXPECT_THAT(game->TextOf("Board/Own"), HasSubstr(Storage::Account->Username()));
    const std::string best = game->TextOf("Selected/Player/Name");
    press({"Selected/Player/Profile"});
    EXPECT_EQ(game->TextOf("Stage/Username"), best);
    press({"Corners/Report", "BadName/Switch", "Send", "AcceptButton", "PlayerProfile/CloseButton"});
    EXPECT_EQ(account().Reports, 1);
    for (const char* tab : {"DuosTab", "ElitesTab"}) {
        press({tab});
        EXPECT_THAT(game->TextOf("Board/List"), HasSubstr("#5")) << tab;
    }

    press({"Leaderboards/BackButton", "Top/Settings", "Region", "Regions/America"});
    EXPECT_EQ(game->TextOf("Region"), "America");
}

}  // namespace
}  // namespace Vantrell::Game
