// The testers' menu against the local server.
#include <gmock/gmock.h>

#include "app/screens/scene_manager.h"
#include "devtools/controls/option_picker.h"
#include "devtools/menu/cheating_utils.h"
#include "journeys/journey.h"
#include "model/account/dev_settings.h"
#include "model/account/player_account.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/season/battle_pass_state.h"
#include "race/driver/game_controller.h"
#include "race/driver/replay_touches.h"

namespace Vantrell::Game {
namespace {

// What the model must have right without being told by a login.
auto TestersWorldlyGoods() {
    // Icons and items with a count of zero are left out, so an entry that one side keeps at 0 and
    // the other doesn't have at all makes no difference. The maps are ordered, so the tuples
    // compare entry by entry.
    std::map<int, int> items;
    for (const auto& [id, count] : Storage::Inventory->GetItems()) {
        if (count > 0 && !ItemKinds::IsPlayerIcon(id)) items[id] = count;
    }
    std::map<int, std::pair<int, int>> animals;
    for (const auto& [id, animal] : Storage::Animals->AnimalStates()) {
        // Animals that have a state but aren't in the inventory, such as those on loan, are
        // skipped, as they aren't owned goods. This is why the items have to be gathered first.
        if (items.contains(id)) animals[id] = {animal.level, animal.trophies};
    }
    const PlayerAccount& account = *Storage::Account;
    // All parts go into one tuple, so that two states can be compared with a single ==. A battle
    // pass has to be active when this is called.
    return std::tuple(items, animals, account.Level(), account.HasUnlockedClans, account.GetCurrentRunnersRoadId(),
                      Storage::BattlePass->TryGetActiveBattlePass()->Progression.GetTotalProgress());
}

// Taps the paths in the order given. The menu is opened from the main menu just when its scene
// isn't loaded, so a call can go on from the tab and page where the last one stopped. The frames
// between the taps let the screen follow before the next path is looked for.
void PressInTestersMenu(Journey& game, std::initializer_list<const char*> paths) {
    if (!SceneManager::IsSceneLoaded(Scene::DevMenu)) game.TapWhenThere("MainMenu/Testers");
    game->RunFrames(15);
    for (const char* path : paths) {
        game.TapWhenThere(path);
        game->RunFrames(5);
    }
}

// Takes the goods as the running game shows them, then starts anew and compares them with what the
// model holds after the login. A change that was made on the device alone would be lost in between
// and fail here.
void ExpectTheServerAgrees(Journey& game) {
    const auto shown = TestersWorldlyGoods();
    game.StartAgain();
    game.WaitForMainMenu();
    EXPECT_EQ(TestersWorldlyGoods(), shown);
}

TEST(Journey, Tester) {
    Journey game;
    game.BeginAsNewPlayer();
    EXPECT_FALSE(game.Sees("MainMenu/Testers"));
    // Set before the restart, so that the next start of the game finds it. Until then the button
    // must be absent, as checked above.
    game.IsTester = true;
    game.StartAgain();
    game.WaitForMainMenu();

    const int coins = Storage::Inventory->GetItemCount(Items::Coins);
    PressInTestersMenu(game, {"MaxAccount", "Pass/Give", "OneMore", "ThingsTab", "Product"});
    PressInTestersMenu(game, {"Options/[101]: Coins", "Hundred", "Offers", "Today/Rewards", "Quests/Wipe"});
    // The coins were counted before MaxAccount, so the exact sum also shows that the other buttons
    // pressed since then leave the number of coins as it was.
    EXPECT_EQ(Storage::Inventory->GetItemCount(Items::Coins), coins + 100);
    EXPECT_GT(Storage::Animals->CountAnimalsOwned(), 5);
    EXPECT_EQ(Storage::Animals->GetCurrent().level, 10);
    ExpectTheServerAgrees(game);

    // Looks the experiment up at each call, so no pointer to it is held across the restart in
    // ExpectTheServerAgrees.
    const auto groupOfExperiment = [] { return Storage::Abba->TryGetExperiment("network_settings")->Group.Index; };
    PressInTestersMenu(game, {"ScreensTab", "Server/Experiments", "network_settings/Group1"});
    game.WaitUntil("the other group", [&] { return groupOfExperiment() == 1; });
    game->Press(Key::Escape);
    PressInTestersMenu(
        game, {"AccountTab", "Road/Wipe", "Pass/Wipe", "ThingsTab", "Clothes/Wipe", "Powerups/Wipe", "Inventory/Wipe"});
    // Wiping leaves one animal in the inventory. The count below rises above 1 all the same, since
    // CountAnimalsOwned includes the animals on loan, which come a while later and have to be
    // waited for.
    EXPECT_EQ(Storage::Inventory->GetKeysWhere(ItemKinds::IsAnimal).size(), 1u);
    game.WaitUntil("the animals on loan", [] { return Storage::Animals->CountAnimalsOwned() > 1; });
    EXPECT_TRUE(game->Find("MainMenu/Road")->IsActive()) << "since there is something to claim again";
    ExpectTheServerAgrees(game);
    // The chosen group has outlived the restart, so it isn't kept in the running game alone.
    EXPECT_EQ(groupOfExperiment(), 1);
    PressInTestersMenu(game, {"ScreensTab", "Server/Experiments", "network_settings/Own"});
    game.WaitUntil("the own group", [&] { return groupOfExperiment() == 0; });
    game->Press(Key::Escape);

    for (const char* tool : {"AvatarStage", "Screenshots", "AimConstraints", "Physics"}) {
        // The temporary string lives until the end of the whole call, so the pointer from c_str()
        // stays valid while the paths are tapped.
        PressInTestersMenu(game, {"ScreensTab", (std::string("ScreensPage/") + tool).c_str()});
        EXPECT_FALSE(game.Sees("ScreensTab")) << tool;
        game->Press(Key::Escape);
    }
    // Names no tab first: the loop above has left the menu on the page of the screens. This tool
    // is left by its own button instead of Escape.
    PressInTestersMenu(game, {"ScreensPage/Trailer", "Panel/Leave"});
    game.WaitForMainMenu();

    // No button sends these. A refusal would be logged.
    bool isAgreed = false;
    // The second command is sent from the callback of the first, so isAgreed turns true just when
    // both have been answered, in this order.
    CheatingUtils::After(CheatingUtils::SetGemBank(3),
                         [&] { CheatingUtils::After(CheatingUtils::SetPreviousCycleKey(), [&] { isAgreed = true; }); });
    game.WaitUntil("both commands", [&] { return isAgreed; });

    PressInTestersMenu(game, {"RaceTab", "MapOverride/Switch", "SkipWait/Switch", "Map"});
    const auto* picker = game->Find("Map")->GetComponent<OptionPicker>();
    // Options are found by their text, so the path is built from what the picker offers at index
    // 2. The string has a name because its c_str() is used in a later statement.
    const std::string third = "Options/" + picker->GetOptions()[2].Text;
    PressInTestersMenu(game, {third.c_str(), "CloseButton"});
    EXPECT_NE(Storage::DevSettings->MapId, 1);
    game.StartRace();
    EXPECT_EQ(GameController::GetSession()->GetMapId(), Storage::DevSettings->MapId);

    game.TapWhenThere("InGame/Tools");
    game.TapWhenThere("LagTab");
    game.TapWhenThere("Lag/Delay");
    game.WaitUntil("the added lag", [] { return GameController::Instance()->GetHalfRTT() > 50; });
    game.TapWhenThere("Lag/Delay");  // a touch for the record
    game.TapWhenThere("PhysicsTab");
    game.TapWhenThere("InGame/FinishEarly");

    // A reference into the server's world, taken before the race is over, so the wait below sees
    // the replay as soon as it is added.
    const auto& replays = game.Server->GetWorld().Replays.All();
    game.RunRace();
    // The check for empty() has to come first, as begin() of an empty container can't be
    // dereferenced.
    game.WaitUntil("the record of the touches",
                   [&] { return !replays.empty() && !replays.begin()->second.Inputs.empty(); });
    // Writes the server's replay as JSON and reads it back in the way the game does, to show that
    // the touches of this player can be found in it.
    EXPECT_TRUE(ReplayScreenInputs::ExtractTouchInputFromReplay(WriteJson(replays.begin()->second),
                                                                Storage::Account->PlayerId()));
}

TEST(Journey, EveryScreenThatIsOfferedToTestersCanBeLeft) {
    Journey game;
    game.IsTester = true;
    game.StartAgain();
    game.BeginAsNewPlayer();
    game.EditAccount([](Backend::Player& player) { Journey::MakeRegular(player, 30); });
    game.StartAgain();
    game.WaitForMainMenu();
    // The number of scenes is known once the picker is on the screen, so count starts at 1 to let
    // the first pass in, and is then set from the options. With 12 options, index runs from 0 to
    // 11.
    for (int index = 0, count = 1; index < count; ++index) {
        PressInTestersMenu(game, {"ScreensTab"});
        auto* picker = game->Find("AnyScreen/Scene")->GetComponent<OptionPicker>();
        count = static_cast<int>(picker->GetOptions().size());
        // A copy, since the name is still needed for messages after the menu with its picker may
        // be gone.
        const std::string name = picker->GetOptions()[index].Text;
        if (name == "Onboarding001") continue;  // is played to its end
        // Sets the choice directly, without opening the list. Even indices are then opened by one
        // button and odd ones by the other, so both ways get tried over the loop.
        picker->SelectWithoutNotify(index);
        PressInTestersMenu(game, {index % 2 == 0 ? "Open/Now" : "Open/Push"});
        game->RunFor(1.5);
        EXPECT_GT(SceneManager::GetLoadedScenesCount(), 1) << name << " hasn't opened";
        // Some screens need more than one Escape, so up to four are pressed, and none once a
        // single scene is left. Pressing on would reach the main menu itself.
        for (int press = 0; press < 4 && SceneManager::GetLoadedScenesCount() > 1; ++press) {
            game->Press(Key::Escape);
            game->RunFor(1);
        }
        EXPECT_THAT(SceneManager::GetLoadedScenes(), testing::ElementsAre(Scene::MainMenu)) << name;
    }
}

TEST(Journey, ATesterSeesTheIntroductionAgain) {
    Journey game;
    game.IsTester = true;
    game.StartAgain();
    game.BeginAsNewPlayer();
    // Finish comes first, so that Reset has completed steps to take back. The tutorial after the
    // restart shows that it did.
    PressInTestersMenu(game, {"Introduction/Finish", "Introduction/Reset"});
    game->RunFor(1);
    game.StartAgain();
    game.WaitUntil("the tutorial", [] { return SceneManager::IsSceneLoaded(Scene::InGame_Onboarding); });
}

TEST(Journey, ATesterClearsTheDevice) {
    Journey game;
    game.IsTester = true;
    game.StartAgain();
    game.BeginAsNewPlayer();
    PressInTestersMenu(game, {"Introduction/Finish", "Introduction/Reset"});
    EXPECT_FALSE(Storage::Account->IsOnboardingStepCompleted(OnboardingSetting::TryFirstRace));
    // Copied before Forget, to compare with the token of the account that the game gets
    // afterwards.
    const std::string token = Storage::Account->AuthToken();
    PressInTestersMenu(game, {"RaceTab", "SkipWait/Switch", "AccountTab", "Forget"});
    game.WaitForMainMenu();
    // The switch was turned on just before Forget, so finding it off shows that the settings of
    // the device went too, and not just the account.
    EXPECT_FALSE(Storage::DevSettings->SkipMatchmakingWait);
    EXPECT_NE(Storage::Account->AuthToken(), token);
}

}  // namespace
}  // namespace Vantrell::Game
