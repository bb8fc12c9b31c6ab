/*
 * Builds a table of named pictures of the season pass, its quests, its intro and its end, each
 * paired with a function that brings a TestGame into the wanted state. Those functions set up a
 * SeasonPlayer, open a screen or load a scene, and then tap on to the spot to be shown. What a
 * screen reads when it opens, such as quests or owned items, is put into the model before that
 * screen is loaded.
 */
#include "model/items/inventory.h"
#include "model/items/item_kinds.h"
#include "model/storage.h"
#include "open_quests.h"
#include "season_player.h"
#include "support/screens/previews.h"
#include "ui/pass/shown_pass.h"

namespace Vantrell::Game {

namespace {

// Puts the quest days into the model before the screen opens, so the tab comes up with cards and
// not with its waiting text. Each entry pairs a day with the progress of that day's objectives.
void OpenQuestTab(TestGame& game) {
    SeasonPlayer().SignIn(game);
    OpenQuestDays({{0, {3}}, {1, {2, 1}}, {2, {2, 0}}, {3, {1}}, {4, {0, 3}}});
    OpenScreen(PassArguments{.AutoOpenQuests = true});
    game.RunFor(0.5);
}

// The returned function runs long after this call has ended, so it captures the name by value.
auto OpenSeason(std::string name) {
    return [=](TestGame& game) { SeasonPlayer{.Progress = 340, .ClaimedUpTo = 4, .Season = name}.OpenPass(game); };
}

auto IntroduceSeason(std::string name) {
    return [=](TestGame& game) {
        SeasonPlayer{.Season = name}.SignIn(game);
        SceneManager::Load(Scene::PassIntro);
    };
}

// As in a season's second year.
void OwnAllThatItGives() {
    // Needs a signed-in player, since the active pass is dereferenced without a check.
    for (const int item : ShownPass::Active()->Config->GetAllItemRewardIDs()) {
        if (ItemKinds::CheckRunnerPassRewardInInventory(item)) Storage::Inventory->AddItem(item, 1, true);
    }
}

const Previews passPreviews{
    {"Pass/Typical", [](TestGame& game) { SeasonPlayer{.Progress = 340, .ClaimedUpTo = 5}.OpenPass(game); }},
    {"Pass/Start", [](TestGame& game) { SeasonPlayer{.Progress = 20}.OpenPass(game); }},
    {"Pass/Golden",
     [](TestGame& game) {
         SeasonPlayer{.Progress = 300, .IsPremium = true, .ClaimedUpTo = 6}.OpenPass(game);
         game.Tap("JumpRight");
     }},
    {"Pass/Finished",
     [](TestGame& game) { SeasonPlayer{.Progress = 5900, .IsPremium = true, .ClaimedUpTo = 34}.OpenPass(game); }},
    {"Pass/OneTier",
     [](TestGame& game) {
         SeasonPlayer{.IsPremium = true, .ClaimedUpTo = 4}.OpenPass(game);
         game.Tap("Track/Advance");
     }},
    {"Pass/ManyTiers",
     [](TestGame& game) {
         SeasonPlayer{.IsPremium = true}.OpenPass(game);
         game.TapAndSettle("Pass/BuyTiers");
         // One press adds one tier, and the counter stops at the last tier that doesn't repeat.
         for (int more = 0; more < 4; ++more) game.Tap("PassPurchaseTier/Plus");
     }},
    {"Pass/Upgrade",
     [](TestGame& game) {
         SeasonPlayer().OpenPass(game);
         game.Tap("Pass/Unlock");
     }},
    {"Pass/Quests", OpenQuestTab},
    {"Pass/QuestsToCome",
     [](TestGame& game) {
         OpenQuestTab(game);
         game.TurnWheel("Weeks", -7);
     }},
    {"Pass/Seasons/Lanterns", OpenSeason("lanternFair")},
    {"Pass/Seasons/Regatta", OpenSeason("highTideRegatta")},
    {"Pass/Seasons/Kites", OpenSeason("kiteFestival")},
    {"Pass/Intro/Orchard", IntroduceSeason("greatOrchardRun"), 4},
    {"Pass/Intro/Lanterns", IntroduceSeason("lanternFair"), 4},
    {"Pass/Intro/Regatta", IntroduceSeason("highTideRegatta"), 4},
    {"Pass/Intro/Kites", IntroduceSeason("kiteFestival"), 4},
    {"Pass/Intro/ForACollector",
     [](TestGame& game) {
         SeasonPlayer().SignIn(game);
         // Has to come between sign-in, which provides the pass, and the load of the intro that is
         // to find the items owned.
         OwnAllThatItGives();
         SceneManager::Load(Scene::PassIntro);
     },
     4},
    {"Pass/Ended",
     [](TestGame& game) {
         SeasonPlayer().SignIn(game);
         OpenMenu(game);
         SceneManager::Load(Scene::SoftRestartRequest);
     }},
    {"Pass/EndedAndRefused",
     [](TestGame& game) {
         SeasonPlayer().SignIn(game);
         OpenMenu(game);
         SceneManager::Load(Scene::SoftRestartRequest);
         // Lets the scene finish loading, so that the button below can be found.
         game.Settle();
         game.Find("SoftRestartRequest/Later")->SetActive(true);  // as after a claim that failed
     }},
    {"Pass/UpgradeForACollector",
     [](TestGame& game) {
         // OpenPass would open the screen at once. Its steps are written out here so that the
         // items are owned before the screen is built.
         SeasonPlayer player{.Progress = 300, .ClaimedUpTo = 6};
         player.SignIn(game);
         OwnAllThatItGives();
         OpenScreen(PassArguments());
         game.RunFor(0.5);
         game.Tap("Pass/Unlock");
     }},
};

}  // namespace

}  // namespace Vantrell::Game
