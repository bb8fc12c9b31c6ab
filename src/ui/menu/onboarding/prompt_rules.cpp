// When each step of the introduction is due, once those before it are done.
#include <algorithm>
#include <optional>

#include "app/party/party_module.h"
#include "foundation/semantic_version_string.h"
#include "model/account/game_settings.h"
#include "model/account/onboarding_steps.h"
#include "model/account/player_account.h"
#include "model/account/statistics.h"
#include "model/config/application_config.h"
#include "model/config/award_configuration.h"
#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/season/events.h"
#include "model/storage.h"
#include "model/store/store.h"
#include "model/store/store_configuration.h"
#include "ui/menu/onboarding/onboarding_prompter.h"
#include "widgets/screens/screen_arguments.h"

namespace Vantrell::Game {

namespace {

constexpr std::string_view ServerMinVersionDisabler = "2.0.2";  // servers up to this one get no prompts
constexpr int FirstPowerupId = 7100, MagnetId = 7300;

// NotYet leaves the step open and it is judged again at the next call. AlreadyPast makes
// QualifiesForPrompt mark it completed in the account, though that call shows nothing.
enum class Verdict { NotYet, Prompt, AlreadyPast };

// The two helpers differ in what a false condition means: PromptIf goes on waiting, PromptOrSkip
// gives the step up. Swapping them changes what is stored in the account, not just what is shown.
Verdict PromptIf(bool isDue) { return isDue ? Verdict::Prompt : Verdict::NotYet; }
Verdict PromptOrSkip(bool isDue) { return isDue ? Verdict::Prompt : Verdict::AlreadyPast; }

int GamesPlayed() { return Storage::Statistics->GetTotalGamesPlayed(); }

std::optional<int> AnimalInDetails() {
    if (!SceneManager::IsSceneLoaded(Scene::AnimalDetails)) return {};
    return ArgumentsOf<AnimalDetailsArguments>().AnimalInFocus;
}

// The last of those with enough experience to reach this level.
std::optional<int> FindAnimalReadyFor(int level) {
    const Animals& animals = *Storage::Animals;
    std::optional<int> ready;
    for (const int id : animals.GetAllAnimalIdsInAnimalStates()) {
        // To reach level 2 an animal has to be at 1, and CanLevelUpAnimal is asked with 1, the
        // level it leaves. A later match overwrites an earlier one.
        if (animals.GetLevel(id) + 1 == level && animals.CanLevelUpAnimal(id, level - 1)) ready = id;
    }
    return ready;
}

bool CanPayFor(int productId) {
    const Product* product = StoreConfiguration::GetProduct(productId);
    // An unknown product counts as one that can't be paid for.
    return product && Storage::Inventory->HasItemCount(product->Currency, product->Price);
}

// A race for fun isn't it.
Verdict JudgeFirstRace() {
    if (GamesPlayed() > 0) return Verdict::AlreadyPast;
    return PromptIf(Storage::GameSettings->GameMode() != Qelm::GameMode::CustomGame);
}

Verdict JudgeFirstRoadReward() {
    const PlayerAccount& account = *Storage::Account;
    const RunnersRoadConfig& road = Config::Awards().RunnersRoad;
    // An empty road has to be ruled out here, as front() below needs at least one step.
    if (account.CompletedRunnersRoad || road.Steps.empty()) return Verdict::AlreadyPast;
    const std::string& first = road.Steps.front().Id;
    // Due only while the first step is unclaimed, the player is at index 0 or below, and its
    // progress is full. This rule never answers NotYet: a progress of 0.9 completes the step too.
    return PromptOrSkip(!account.HasClaimedRunnersRoadStep(first) &&
                        road.GetStepIndex(account.CurrentRunnersRoadStep) <= 0 &&
                        road.GetProgressionForStep(first) >= 1.0f);
}

Verdict JudgeKeepPlaying() {
    // Due while no animal has reached level 2 or is ready for it, and at most 10 games are played.
    // The 11th game completes the step, whatever the animals' levels.
    return PromptOrSkip(Storage::Animals->GetHighestAnimalLevelReached() < 2 && !FindAnimalReadyFor(2) &&
                        GamesPlayed() < 11);
}

template <int Level>
Verdict JudgeLevelUp() {
    // For Level 3, an animal that has reached 3 ends the step. Otherwise one at level 2 has to be
    // ready, and the coins have to cover the cost looked up for level 2.
    if (Storage::Animals->GetHighestAnimalLevelReached() >= Level) return Verdict::AlreadyPast;
    const std::optional<int> ready = FindAnimalReadyFor(Level);
    // With no details open, value_or falls back to the ready animal and the test passes. With
    // details open they have to show that very animal: if 5 is ready and 7 is shown, the prompt
    // waits.
    if (!ready || AnimalInDetails().value_or(*ready) != *ready) return Verdict::NotYet;
    const int cost = StoreConfiguration::GetCostToLevelUp(Level - 1, Items::Coins);
    return PromptIf(Storage::Inventory->GetItemCount(Items::Coins) >= cost);
}

Verdict JudgeFirstPowerup() {
    // Owning a powerup of whatever kind ends the step; being short of money only delays it.
    return Storage::Inventory->HasAnyItem(ItemKinds::IsPowerup) ? Verdict::AlreadyPast
                                                                : PromptIf(CanPayFor(FirstPowerupId));
}

Verdict JudgeMagnet() {
    const Inventory& inventory = *Storage::Inventory;
    // All three have to hold, or the step is completed. A player who can't pay when this is asked
    // is passed over, unlike at the first powerup, where the prompt waits for the money.
    return PromptOrSkip(inventory.GetKeysWhere(ItemKinds::IsPowerup).size() < 2 && !inventory.HasItem(MagnetId) &&
                        CanPayFor(MagnetId));
}

Verdict JudgeFreeOffer() { return PromptIf(Storage::Store->GetClaimableFreeOffers().Count() > 0); }

Verdict JudgeSpecialSlot() {
    // Neither the level nor the special powerup is enough alone, and lacking one keeps the step
    // open.
    return PromptIf(Storage::Animals->GetHighestAnimalLevelReached() >=
                        GameConfiguration::GetAnimalLevelRequirementForSpecialPowerups() &&
                    Storage::Inventory->HasAnyItem(StoreConfiguration::IsSpecialPowerup));
}

Verdict JudgeAccessory() { return PromptIf(Storage::Inventory->ContainsCosmeticNotification()); }

Verdict JudgeUsername() {
    // Up to five games the step stays open even if a name is chosen. From the sixth on, a chosen
    // name completes it.
    if (GamesPlayed() <= 5) return Verdict::NotYet;
    return PromptOrSkip(!HasChosenUsername());
}

Verdict JudgeAnimalOnLoan() {
    if (!RunnersRoadConfig::HasUnlockedFreeAnimalRotation()) return Verdict::NotYet;
    const auto isOwned = [](int animalId) { return Storage::Inventory->HasItem(animalId); };
    for (const auto& [id, state] : Storage::Animals->AnimalStates()) {
        // Trophies on an animal the player doesn't own are taken to mean that one on loan has been
        // tried, which ends the step.
        if (!isOwned(id) && state.trophies >= 1) return Verdict::AlreadyPast;
    }
    const std::optional<int> shown = AnimalInDetails();
    // Due only while the details show an animal that is on tryout and not owned; with no details
    // open it waits.
    return PromptIf(shown && Storage::Events->IsAnimalIdOnTryout(*shown) && !isOwned(*shown));
}

using Step = OnboardingSetting;

// Rows are looked up by step, so their order has no effect. A step without a row never qualifies
// and is never completed by a rule.
constexpr struct PromptRule {
    Step step;
    Verdict (*judge)();
} promptRules[] = {
    {Step::TryFirstRace, JudgeFirstRace},
    {Step::ClaimFirstRunnersRoadReward, JudgeFirstRoadReward},
    {Step::KeepPlayingToLevelAnimal, JudgeKeepPlaying},
    {Step::LevelUpToLvl2, JudgeLevelUp<2>},
    {Step::PurchaseFirstPowerup, JudgeFirstPowerup},
    {Step::LevelUpToLvl3, JudgeLevelUp<3>},
    {Step::LevelUpToLvl4, JudgeLevelUp<4>},
    {Step::PurchaseSecondPowerupMagnet, JudgeMagnet},
    {Step::ClaimFreeOfferInShop, JudgeFreeOffer},
    {Step::PromptSpecialPowerupSlotUnlocked, JudgeSpecialSlot},
    {Step::GotFirstCosmeticAccessory, JudgeAccessory},
    {Step::SetUsername, JudgeUsername},
    {Step::PromptTryFARTAnimalDetails, JudgeAnimalOnLoan},
};

bool HasPrompts() {
    using Util::SemanticVersionString;
    // The comparison is strict: a minimum of 2.0.2 gives no prompts, 2.0.3 does.
    return SemanticVersionString(ApplicationConfig::Instance().ServerMinVersion) >
           SemanticVersionString(ServerMinVersionDisabler);
}

bool IsStepDone(Step step) { return Storage::Account->IsOnboardingStepCompleted(step); }

void CompleteStepAndRefresh(Step step) {
    if (!IsStepDone(step)) Storage::Account->SetIsOnboardingStepCompleted(step, true);
    // The refresh comes after the write, so that steps which require this one can open at once. It
    // also runs when the step was done before.
    OnboardingPrompter::Refresh();
}

}  // namespace

// The order of the tests matters: a step is only completed by its rule once all that come before it have passed.
bool OnboardingPrompter::QualifiesForPrompt(OnboardingSetting step, bool checkOtherIndependentSteps) {
    const PromptRule* rule = std::ranges::find(promptRules, step, &PromptRule::step);
    // Without prompts the rules aren't run either, so no step is completed through them.
    if (rule == std::end(promptRules) || IsStepDone(step) || !HasPrompts()) return false;

    if (!std::ranges::all_of(OnboardingSettingUtils::GetRequiredSteps(step), IsStepDone)) return false;
    // Passing false for the flag lets an independent step be judged even when it doesn't have
    // priority.
    if (checkOtherIndependentSteps && OnboardingSettingUtils::IsIndependentStep(step) &&
        !OnboardingSettingUtils::IndependentStepHasPriority(step))
        return false;

    const Verdict verdict = rule->judge();
    // Even a caller that only wants an answer may cause this write. Later calls then stop at the
    // IsStepDone test above.
    if (verdict == Verdict::AlreadyPast) Storage::Account->SetIsOnboardingStepCompleted(step, true);
    return verdict == Verdict::Prompt;
}

// Without prompts the step would never be done, and no other mode could be chosen for good.
void OnboardingPrompter::LeadToFirstRace() {
    // In a party the mode stays as it is.
    if (IsStepDone(Step::TryFirstRace) || !HasPrompts() || PartyModule::InParty()) return;
    Storage::GameSettings->SetGameMode(Qelm::GameMode::QuickPlay);
}

bool OnboardingPrompter::HasFinishedOnboarding() { return IsStepDone(OnboardingSettingUtils::GetAll(true)); }

std::optional<int> OnboardingPrompter::FindAnimalReadyForNewLevel() {
    // Looks one above the best level so far: if that is 3, it wants an animal at 3 that can go to
    // 4.
    return FindAnimalReadyFor(Storage::Animals->GetHighestAnimalLevelReached() + 1);
}

void OnboardingPrompter::CheckAutoCompletedSteps() {
    // Called for the side effect, so the answers are dropped. A step completed here can already
    // open a later one in the same pass.
    for (const Step step : OnboardingSettingUtils::AllSteps()) QualifiesForPrompt(step);
}

void OnboardingPrompter::Refresh() {
    // Completing comes first, so that listeners judge their steps by the updated account.
    CheckAutoCompletedSteps();
    OnRefreshOnboardingPrompts.Raise();
}

void OnboardingPrompter::OnClaimRunnersRoadReward() { CompleteStepAndRefresh(Step::ClaimFirstRunnersRoadReward); }
void OnboardingPrompter::OnPurchaseOffer() { CompleteStepAndRefresh(Step::ClaimFreeOfferInShop); }

}  // namespace Vantrell::Game
