/*
 * Checks when onboarding steps prompt the player, wait or count as completed, and how the prompts
 * on screen follow that. The first tests bring Storage into a certain state and ask
 * OnboardingPrompter about a step through StateOf. Two more open whole menu previews, and the
 * Prompts fixture builds a small scene from JSON to watch single prompts appear, hide and lift
 * other objects. The steps in sequence depend on their order, so a test that is after a later step
 * first completes the earlier ones.
 */
#include <gmock/gmock.h>

#include "menu_players.h"
#include "model/account/game_settings.h"
#include "model/config/application_config.h"
#include "model/items/animals.h"
#include "model/social/friends_state.h"
#include "model/social/party_state.h"
#include "model/store/store_configuration.h"
#include "support/screens/previews.h"
#include "ui/menu/onboarding/forced_prompter.h"
#include "ui/menu/onboarding/step_followers.h"
#include "ui/outfits/outfit_commit.h"
#include "widgets/screens/screen_arguments.h"

namespace Vantrell::Game {

namespace {

using namespace testing;
using Step = OnboardingSetting;

// The order matters: CompleteStepsBefore walks this list and stops at the step under test.
constexpr Step sequence[] = {Step::TryFirstRace,  Step::ClaimFirstRunnersRoadReward, Step::KeepPlayingToLevelAnimal,
                             Step::LevelUpToLvl2, Step::PurchaseFirstPowerup,        Step::LevelUpToLvl3,
                             Step::LevelUpToLvl4, Step::PurchaseSecondPowerupMagnet};

// A newcomer in a game that has every screen which a prompt leads to.
struct LedPlayer : TestGame {
    // The screens are in place before sign-in, so a prompt or a test can load any of them without
    // the real scene file.
    LedPlayer() {
        for (const Scene scene : {Scene::RunnersRoad, Scene::AnimalDetails, Scene::AnimalDetails_Loadout,
                                  Scene::AnimalDetails_Outfit, Scene::Shop, Scene::ItemReward})
            AddBlankScreen(*this, scene);
        SignInNewcomer(*this);
    }
};

// For LevelUpToLvl2 this completes the three steps ahead of it. A step that is not in the
// sequence, such as SetUsername, is never met, so all eight are completed.
void CompleteStepsBefore(Step step) {
    for (const Step earlier : sequence) {
        if (earlier == step) return;
        Storage::Account->SetIsOnboardingStepCompleted(earlier, true);
    }
}

// Sets the total of games instead of adding to it: Race(6) means six games in all.
void Race(int games) { Storage::Statistics->SetGamesPlayed(Qelm::GameMode::QuickPlay, games, false); }
void Own(int itemId, int count = 1) { Storage::Inventory->SetItem(itemId, count); }

// Puts the fox one level below the wanted one, with experience to spare, so that coins decide the
// rest. ReadyFoxFor(4) leaves it at level 3, which is why LevelUpToLvl3 is then done and
// LevelUpToLvl4 prompts. With 0 coins the step waits.
void ReadyFoxFor(int level, int coins = 100'000) {
    Storage::Animals->SetAnimalLevel(1000, level - 1);
    Own(ItemKinds::GetAnimalExperienceProductId(1000), 100'000);
    Own(Items::Coins, coins);
}

// Gives exactly the price in the product's own currency, which tests the limit: just enough must
// already prompt. The product has to exist in the configuration, as the pointer is not checked.
void SaveFor(int productId) {
    const Product& product = *StoreConfiguration::GetProduct(productId);
    Own(product.Currency, product.Price);
}

// "prompted" wins over the completed flag, which is read only when the step does not qualify.
// "waits" therefore means neither prompted nor completed.
std::string StateOf(Step step) {
    if (OnboardingPrompter::QualifiesForPrompt(step)) return "prompted";
    return Storage::Account->IsOnboardingStepCompleted(step) ? "done" : "waits";
}

// Several rows sit on both sides of a limit: ten races still prompt KeepPlayingToLevelAnimal and
// eleven complete it, while SetUsername waits at five and is done at six. Others show what takes
// precedence: a ready fox does not prompt while the screen of animal 1001 is open, and a new
// accessory makes SetUsername wait.
TEST(OnboardingSteps, ArePromptedWaitOrCompleteThemselves) {
    const struct {
        Step step;
        const char* state;
        // A plain function pointer, so the lambdas can't capture anything. They work through
        // Storage, which is why they run only after LedPlayer has signed in.
        void (*prepare)();
    } cases[] = {
        {Step::ClaimPawChest, "waits", [] {}},
        {Step::TryFirstRace, "prompted", [] {}},
        {Step::TryFirstRace, "done", [] { Race(1); }},
        {Step::TryFirstRace, "waits", [] { Storage::GameSettings->SetGameMode(Qelm::GameMode::CustomGame); }},
        {Step::ClaimFirstRunnersRoadReward, "prompted", [] { Storage::Account->SetLevel(2); }},
        {Step::ClaimFirstRunnersRoadReward, "done", [] {}},
        {Step::ClaimFirstRunnersRoadReward, "done", [] { ReachLevel(2, 0); }},
        {Step::KeepPlayingToLevelAnimal, "prompted", [] { Race(10); }},
        {Step::KeepPlayingToLevelAnimal, "done", [] { Race(11); }},
        {Step::KeepPlayingToLevelAnimal, "done", [] { ReadyFoxFor(2, 0); }},
        {Step::LevelUpToLvl2, "waits", [] {}},
        {Step::LevelUpToLvl2, "waits", [] { ReadyFoxFor(2, 0); }},
        {Step::LevelUpToLvl2, "prompted", [] { ReadyFoxFor(2); }},
        {Step::LevelUpToLvl2, "prompted", [] { ReadyFoxFor(2), OpenScreen(AnimalDetailsArguments{1000}); }},
        {Step::LevelUpToLvl2, "waits", [] { ReadyFoxFor(2), OpenScreen(AnimalDetailsArguments{1001}); }},
        {Step::LevelUpToLvl3, "done", [] { ReadyFoxFor(4); }},
        {Step::LevelUpToLvl4, "prompted", [] { ReadyFoxFor(4); }},
        {Step::PurchaseFirstPowerup, "waits", [] { Own(Items::Coins, 0); }},
        {Step::PurchaseFirstPowerup, "prompted", [] { SaveFor(7100); }},
        {Step::PurchaseFirstPowerup, "done", [] { Own(7500); }},
        {Step::PurchaseSecondPowerupMagnet, "prompted", [] { Own(7100), SaveFor(7300); }},
        {Step::PurchaseSecondPowerupMagnet, "done", [] { Own(7100), Own(7500), SaveFor(7300); }},
        {Step::ClaimFreeOfferInShop, "waits", [] {}},
        {Step::PromptSpecialPowerupSlotUnlocked, "waits", [] {}},
        {Step::GotFirstCosmeticAccessory, "prompted", [] { Storage::Inventory->AddItem(3000, 1, true); }},
        {Step::SetUsername, "waits", [] { Race(5); }},
        {Step::SetUsername, "done", [] { Race(6); }},
        {Step::SetUsername, "prompted", [] { Race(6), Storage::Account->SetUsername("RUNNER"); }},
        {Step::SetUsername, "waits", [] { Race(6), Storage::Inventory->AddItem(3000, 1, true); }},
        {Step::PromptTryFARTAnimalDetails, "waits", [] { ReachLevel(7, 0); }},
        {Step::PromptTryFARTAnimalDetails, "done",
         [] { ReachLevel(7, 0), Storage::Animals->AddAnimal(1003), Storage::Animals->Get(1003).trophies = 1; }},
    };
    for (const auto& one : cases) {
        // A new game for each row, or the races, items and completed steps of one would leak into
        // the next.
        LedPlayer game;
        CompleteStepsBefore(one.step);
        one.prepare();
        // Several rows share a step, so the message gives the row's index too. The subtraction
        // works because one is a reference into the array.
        EXPECT_EQ(StateOf(one.step), one.state) << "case " << &one - cases << ": " << ToText(one.step);
    }
}

// Compared as text, "2.0.10" and "10.0.0" would both sort below "2.0.2". Compared number by number
// they are above it, and so they prompt.
TEST(OnboardingSteps, NeedAServerAboveTheOldVersionComparedAsNumbers) {
    const std::pair<const char*, const char*> cases[] = {
        {"", "waits"}, {"2.0.2", "waits"}, {"2.0.10", "prompted"}, {"10.0.0", "prompted"}};
    LedPlayer game;
    for (const auto& [version, state] : cases) {
        // Overrides the version that sign-in brought. One game serves all the rows, with only this
        // value changing between them.
        ApplicationConfig::Instance().ServerMinVersion = version;
        EXPECT_EQ(StateOf(Step::TryFirstRace), state) << version;
        // Where no step is ever done, the player's choice of a mode stands.
        Storage::GameSettings->SetGameMode(Qelm::GameMode::CustomGame);
        OnboardingPrompter::LeadToFirstRace();
        EXPECT_EQ(Storage::GameSettings->GameMode() == Qelm::GameMode::QuickPlay, state == std::string("prompted"));
        // A custom game makes TryFirstRace wait, so without this reset the next row would wait
        // whatever its version.
        Storage::GameSettings->SetGameMode(Qelm::GameMode::QuickPlay);
    }
}

// What the two later steps ask for is already owned, yet both wait because TryFirstRace, the first
// of the sequence, is still open.
TEST(OnboardingSteps, KeepTheirOrderAndComeBeforeIndependentOnes) {
    LedPlayer game;
    Own(7100);
    Storage::Inventory->AddItem(3000, 1, true);
    EXPECT_EQ(StateOf(Step::PurchaseFirstPowerup), "waits");
    EXPECT_EQ(StateOf(Step::GotFirstCosmeticAccessory), "waits");
    // The hook says yes where the prompter has just said to wait: it does not hold the step back
    // for the unfinished sequence.
    EXPECT_TRUE(game.Hooks.QualifiesForPrompt(Step::GotFirstCosmeticAccessory));
    EXPECT_FALSE(OnboardingPrompter::HasFinishedOnboarding());
}

TEST(OnboardingSteps, NobodyIsSentToWhatIsWornAlready) {
    // A bare TestGame, because the preview signs in its own player and adds the screen it needs.
    TestGame game;
    ShowPreview("Menu/Prompt", game);
    const auto& prompt = *game.Find("GotFirstCosmeticAccessory")->GetComponent<OnboardingPrompter>();
    EXPECT_TRUE(prompt.IsVisible());
    // Nothing refreshes the prompts here: putting the accessory on must hide the open prompt by
    // itself.
    EquipProduct(3000, OutfitRequest::OutfitOnly);
    EXPECT_FALSE(prompt.IsVisible());
}

TEST(OnboardingSteps, TheAnimalThatIsReadyForALevelIsNamed) {
    TestGame game;
    ShowPreview("Menu/LevelPrompt", game);
    // The chosen animal is still the fox, so the name in the text has to come from the animal that
    // can level up.
    EXPECT_EQ(Storage::Animals->AnimalId(), 1000);
    EXPECT_EQ(game.TextOf("LevelUpToLvl2"), "Your Squirrel is ready for its next level!");
}

class Prompts : public Test {
protected:
    // Takes JSON objects separated by commas and hangs them under one root, which holds the
    // manager that prompts refer to as "#root". The file must be stored before the scene opens,
    // and a few frames then let the prompts settle.
    void Open(const std::string& children) {
        game.Files["scenes/lesson.json"] = R"({"objects": [{"id": "root", "children": [)" + children + R"(],
            "components": [{"component": "Canvas"}, {"component": "OnboardingPrompterManager"}]}]})";
        game.Open("Lesson");
        game.RunFrames(3);
    }
    bool Shows(const char* name) { return game.Find(name)->GetComponent<OnboardingPrompter>()->IsVisible(); }
    // Among the objects written here only the root is given a Canvas, so one found on A, B or C
    // shows that a prompt has lifted it.
    bool IsLifted(const char* name) { return game.Find(name)->GetComponent<Canvas>(); }

    LedPlayer game;
};

// Both prompts belong to one step and differ only in _subStep, so the manager decides which is
// visible. A reward screen hides the current one, and closing it brings back the same one, not the
// first.
TEST_F(Prompts, FollowTheirManagerAndGiveWayToARewardsScreen) {
    Open(R"({"template": "Menu/Prompt", "name": "First", "step": "TryFirstRace",
             "components": [{"component": "OnboardingPrompter", "_manager": "#root"}]},
            {"template": "Menu/Prompt", "name": "Second", "step": "TryFirstRace",
             "components": [{"component": "OnboardingPrompter", "_manager": "#root", "_subStep": 1}]})");
    EXPECT_TRUE(Shows("First") && !Shows("Second"));
    OnboardingPrompterManager::NextStep(game.Find("First")->GetScene(), 1);
    EXPECT_TRUE(!Shows("First") && Shows("Second"));

    SceneManager::Load(Scene::ItemReward);
    EXPECT_FALSE(Shows("Second"));
    SceneManager::Unload(Scene::ItemReward);
    EXPECT_TRUE(Shows("Second"));
}

// TryFirstRace is not done, so the element starts hidden. A request, an invite and a friend must
// each be enough alone, hence each is taken away before the next is tried.
TEST_F(Prompts, LeaveTheWayToFriendsOpenForWhoIsAskedOrHasOne) {
    Open(R"({"name": "Way", "components": [{"component": "OnboardingHideElement", "_leadsToFriends": true,
                                             "_requiredCompletedToShow": ["TryFirstRace"]}]})");
    const auto isThere = [&] { return game.Find("Way")->GetComponent<OnboardingHideElement>()->IsVisible(); };
    EXPECT_FALSE(isThere());
    const auto ann = std::make_shared<Friend>(Friend{.PlayerId = "ann"});
    Storage::Friends->FriendRequests.Add(ann);
    EXPECT_TRUE(isThere());
    Storage::Friends->FriendRequests.Clear();
    EXPECT_FALSE(isThere());
    Storage::Party->AddInvite({"ann"});
    EXPECT_TRUE(isThere());
    Storage::Party->RemoveAllInvitesFrom("ann");
    Storage::Friends->Friends.Add(ann);
    EXPECT_TRUE(isThere());
}

TEST_F(Prompts, AForcedOneLiftsGroupAfterGroupAndPutsThemBack) {
    // Loaded before the lesson, so the prompt finds a reward screen in its way and must lift
    // nothing until that closes.
    SceneManager::Load(Scene::ItemReward);
    Open(R"({"name": "A", "id": "a"}, {"name": "B", "id": "b"}, {"name": "C", "id": "c"},
            {"template": "Menu/ForcedPrompt", "step": "TryFirstRace",
             "groups": [{"ToHighlight": ["#a"]}, {"ToHighlight": ["#b"]}, {"ToHighlight": ["#c"]}]})");
    EXPECT_FALSE(IsLifted("A"));
    SceneManager::Unload(Scene::ItemReward);
    game.RunFrames(2);
    // Stops the test on failure, as the next line uses the Canvas without checking it.
    ASSERT_TRUE(IsLifted("A"));
    EXPECT_EQ(game.Find("A")->GetComponent<Canvas>()->GetSortingOrder(), 21);

    OnboardingPrompterForced& prompt = *OnboardingPrompterForced::Get(Step::TryFirstRace);
    OnboardingPrompter::Refresh();
    game.RunFrames(2);
    prompt.NextSequenceIfLess(2);
    EXPECT_TRUE(!IsLifted("A") && IsLifted("B") && !IsLifted("C"));
    prompt.NextSequence();
    // One call more than there are groups: the first goes from B to C, and the second must leave C
    // lifted.
    prompt.NextSequence();
    EXPECT_TRUE(!IsLifted("B") && IsLifted("C"));

    // A race completes the step, and the refresh must then both hide the prompt and put down the
    // group still lifted.
    Race(1);
    OnboardingPrompter::Refresh();
    EXPECT_FALSE(IsLifted("C") || Shows("ForcedPrompt"));
}

}  // namespace

}  // namespace Vantrell::Game
