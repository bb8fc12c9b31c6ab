// A new player's way along the reward road.
#include <gmock/gmock.h>

#include "app/screens/scene_manager.h"
#include "devtools/menu/cheating_utils.h"
#include "journeys/journey.h"
#include "model/account/player_account.h"
#include "model/config/award_configuration.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"

namespace Vantrell::Game {
namespace {

// Instead of the races that it takes.
void GrowToLevel(Journey& game, int level) {
    CheatingUtils::SetAccountLevel(level);
    // The account model may show the new level some frames later, so what depends on it has to
    // wait for this.
    game.WaitUntil("the new level", [level] { return Storage::Account->Level() == level; });
}

// Gives all that was to be read on the reward screen.
std::string ClaimStep(Journey& game, const std::string& stepId) {
    game.TapWhenThere(stepId + "/Card");
    // The claim has to be through before the loop asks for the reward screen. A step that opens
    // none skips the loop, and nothing is read.
    game.WaitUntil("the claim", [&] { return Storage::Account->HasClaimedRunnersRoadStep(stepId); });
    std::string read;
    for (int taps = 0; SceneManager::IsSceneLoaded(Scene::ItemReward); ++taps) {
        // Guards against a screen that never closes: after 41 taps the test fails instead of
        // running on.
        if (taps > 40) throw std::runtime_error("The reward screen doesn't end");
        game->RunFrames(10);
        read += game->TextOf("ItemReward");
        // The buttons go before the stage: a tap on the stage is for the moments when neither of
        // them is to be seen.
        game->Tap(game.Sees("ItemReward/Next")   ? "ItemReward/Next"
                  : game.Sees("ItemReward/Done") ? "ItemReward/Done"
                                                 : "ItemReward/Stage");
        game->RunFrames(3);
    }
    game->RunFor(1.2);
    return read;
}

TEST(Journey, RewardRoad) {
    using testing::HasSubstr;
    Journey game;
    game.IsTester = true;
    game.StartAgain();
    game.BeginAsNewPlayer();
    CheatingUtils::IncrementGamesPlayed();
    GrowToLevel(game, 2);
    game.StartAgain();

    // The first reward can't be missed.
    game.WaitFor("MainMenu/Top/Road");
    game->RunFor(3);
    EXPECT_FALSE(game.Sees("MainMenu/PlayButton"));
    game.TapWhenThere("MainMenu/Top/Road");
    game->RunFor(1);
    // The slam card comes into sight only once the first step is claimed. At level 2 a tap on it
    // then opens an explanation and claims nothing.
    EXPECT_FALSE(game.Sees("slam/Card"));
    EXPECT_EQ(ClaimStep(game, "warm-up"), "");
    game.WaitUntil("the sparks", [&] { return game->TextOf("RunnersRoad/Sparks") == "80"; });
    game->Tap("slam/Card");
    game.WaitFor("InfoPopup/CloseButton");
    EXPECT_THAT(game->TextOf("InfoPopup"), HasSubstr("slam button"));
    game->Press(Key::Escape);
    game.TapWhenThere("RunnersRoad/BackButton");
    game.WaitFor("MainMenu/PlayButton");

    GrowToLevel(game, 13);
    game.TapWhenThere("MainMenu/Top/Road");
    game->RunFor(1.5);
    const std::pair<const char*, const char*> steps[] = {
        {"slam", "You can slam now!"},
        {"duos", "Duos are open!"},
        {"season-pass", "Season Pass"},
        {"rabbit", "A new animal!"},
        {"animals-on-loan", "Animals on loan!"},
        {"first-basket", "All yours!"},
        {"second-spark", ""},
        {"party-cone", "Party Cone"},
        {"clans", "Join a clan"},
        {"savings", ""},
        {"special-slot", "A slot for a special!"},
    };
    // Level 13 is enough for all eleven steps, so they are claimed one after the other without
    // growing in between.
    for (const auto& [id, words] : steps) EXPECT_THAT(ClaimStep(game, id), HasSubstr(words));

    // Taken after the last claim, so that the comparison after the restart covers everything the
    // steps gave.
    const ItemCounts owned = Storage::Inventory->GetCopy();
    game.StartAgain();
    game.WaitForMainMenu();
    const PlayerAccount& account = *Storage::Account;
    // Read after the restart, so these unlocks come from what was kept and not from the claims
    // just made.
    EXPECT_TRUE(account.HasUnlockedSlamAbility && account.HasUnlocked2v2 && account.HasUnlockedSpecial);
    for (const int id : {101, 105, 1001, 3000}) EXPECT_EQ(Storage::Inventory->GetItemCount(id), owned.at(id)) << id;
    game.StartRace();
    game.WaitFor("InGame/Slam");
}

}  // namespace
}  // namespace Vantrell::Game
