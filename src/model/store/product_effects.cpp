// What changes for the player when a product is given, by its kind.
#include "foundation/text/terms.h"
#include "foundation/time/clock.h"
#include "model/account/player_account.h"
#include "model/config/game_configuration.h"
#include "model/hooks.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/items/loadout.h"
#include "model/season/battle_pass_configuration.h"
#include "model/season/battle_pass_state.h"
#include "model/social/party.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "simulation/player_data/item_terms.h"

namespace Vantrell::Game {

namespace {

using Qelm::PowerupCategory;

void AddToInventory(const Product& product, int quantity) {
    const std::string name = Utils::Extensions::TryApplyTranslation(NameTermOf(product.ProductId));
    Core::Log::Loggers::Player.Info("Applying product, adding {0} ({1}) x{2} to your inventory.", product.ProductId,
                                    name, quantity);
    Storage::Inventory->AddItem(product.ProductId, quantity, true);
}

// An animal takes three records: the inventory item, a state of its own in Storage::Animals, and
// its icon, whose id is derived from the animal's.
void GiveAnimal(const Product& animal, int quantity) {
    AddToInventory(animal, quantity);
    Storage::Animals->AddAnimal(animal.ProductId);
    Storage::Inventory->Icons.UnlockIcon(ItemKinds::AnimalIdToIconId(animal.ProductId));
}

void GiveIcon(const Product& icon, int quantity) {
    AddToInventory(icon, quantity);
    Storage::Inventory->Icons.UnlockIcon(icon.ProductId);
}

// The powerup goes to the loadouts too: each animal that has a state gets it where a place is
// empty.
void GivePowerup(const Product& powerup, int quantity) {
    AddToInventory(powerup, quantity);
    for (const int animalId : Storage::Animals->GetAllAnimalIdsInAnimalStates()) {
        FillEmptyPlace(Storage::Animals->Get(animalId).powerupLoadout, powerup);
    }
}

// Paw tokens don't enter the inventory. Each is a point of progress on the pass in force now, so
// 50 tokens add 50; without an active pass, none is added.
void GivePawTokens(const Product&, int quantity) {
    const BattlePass* pass = Config::BattlePassConfig().GetActiveBattlePass(UnixNow());
    if (pass) Storage::BattlePass->GetBattlePassProgression(pass->id, true)->AddProgress(quantity);
}

// The caller passes the progress from before the purchase, since tierOnUpgrade tells where the
// player stood then; 0 means no slot. tiersName is the key for the number of tiers, which differs
// between the two events.
void LogPassPurchase(std::string_view event, const Product& product, const BattlePass& pass, std::string tiersName,
                     int tiers, int progressBefore) {
    const BattlePassSlot* tier = pass.GetActiveSlot(progressBefore);
    Current<Hooks>().LogEvent(event, {{"productId", int64_t{product.ProductId}},
                                      {"passId", int64_t{pass.id}},
                                      {std::move(tiersName), int64_t{tiers}},
                                      {"tierOnUpgrade", int64_t{tier ? tier->StepId : 0}}});
}

// Tiers are stored as progress, so GetProgressionForTiers converts the number bought, counting
// from where the player stands. That needs the value from before AddProgress, and so does the log.
void GiveTiers(const Product& product, int quantity) {
    const BattlePass* pass = Config::BattlePassConfig().GetBattlePass(product.GetBattlePassId());
    if (!pass) return;
    const auto progression = Storage::BattlePass->GetBattlePassProgression(pass->id, true);
    const int before = progression->GetTotalProgress();
    progression->AddProgress(pass->GetProgressionForTiers(before, quantity));
    Current<Hooks>().RefreshRunnerPassRewards();
    LogPassPurchase("buy_battlepass_tiers", product, *pass, "amount", quantity, before);
}

// Turns premium on, then adds the tiers that some upgrades include. Only the tiers and the log
// need the pass's configuration, so premium is set without it too.
void UpgradePass(const Product& product, int) {
    const BattlePass* pass = Config::BattlePassConfig().GetBattlePass(product.GetBattlePassId());
    const auto progression = Storage::BattlePass->GetBattlePassProgression(product.GetBattlePassId(), true);
    const int before = progression->GetTotalProgress();
    progression->SetPremium(true);
    if (pass && product.IncludedTiers > 0) {
        progression->AddProgress(pass->GetProgressionForTiers(progression->GetTotalProgress(), product.IncludedTiers));
    }
    Current<Hooks>().RefreshRunnerPassRewards();
    if (pass) LogPassPurchase("upgraded_battle_pass", product, *pass, "includedTiers", product.IncludedTiers, before);
}

void LevelUp(const Product& upgrade, int) {
    AnimalUpgradeProduct::ApplyAnimalLevel(upgrade.AnimalId, upgrade.TargetLevel);
}

// Each content goes through Product::Apply and so has the effect of its own kind: an icon in an
// offer is unlocked, a skin just enters the inventory. Ids that the catalogue lacks are passed
// over.
void GiveContents(const Product& offer, int) {
    for (const auto& [id, count] : offer.Contents) {
        if (const Product* content = StoreConfiguration::GetProduct(id)) content->Apply(count);
    }
}

// The server's answer to a purchase lists what came of it, and that is given instead.
void GiveNothing(const Product&, int) {}

// Other kinds go into the inventory.
constexpr struct {
    ProductKind kind;
    void (*apply)(const Product& product, int quantity);
} effects[] = {
    {ProductKind::Animal, GiveAnimal},
    {ProductKind::Icon, GiveIcon},
    {ProductKind::Powerup, GivePowerup},
    {ProductKind::Pawtoken, GivePawTokens},
    {ProductKind::BattlePassTier, GiveTiers},
    {ProductKind::BattlePassUpgrade, UpgradePass},
    {ProductKind::AnimalUpgrade, LevelUp},
    {ProductKind::StoreOffer, GiveContents},
    {ProductKind::CurrencyPack, GiveNothing},
    {ProductKind::AnimalBuyWithCoinsOrGems, GiveNothing},
    {ProductKind::PowerupBuyWithCoinsOrGems, GiveNothing},
};

// Selects the first special powerup found in the inventory and sends the changed loadout on.
// Without one, the animal keeps what it has.
void EquipFirstSpecialPowerup(int animalId) {
    const std::vector<int> specials = Storage::Inventory->GetKeysWhere(StoreConfiguration::IsSpecialPowerup);
    if (specials.empty()) return;
    Qelm::AnimalState& state = Storage::Animals->Get(animalId);
    state.powerupLoadout.SetSelectedPowerupForCategory(PowerupCategory::Special, specials.front());
    Current<Hooks>().SendAnimalPowerups(state);
}

// The card holds the level twice, for the player and inside the animal's state; the two have to
// change together to agree.
void ShowLevelToParty(int level) {
    const bool isInParty = ChangeOwnLobbyCard([&](Party::Player& card) {
        card.set_level(level);
        card.mutable_animalstate()->set_level(level);
    });
    if (isInParty) Current<Hooks>().RefreshLobbyCards();
}

// Goes by the highest level of any animal and checks each step by itself, so a jump completes
// several: with 3 reached, the steps for 2 and 3 are set and that for 4 waits.
void CheckOnboarding() {
    constexpr std::pair<int, OnboardingSetting> steps[] = {{2, OnboardingSetting::LevelUpToLvl2},
                                                           {3, OnboardingSetting::LevelUpToLvl3},
                                                           {4, OnboardingSetting::LevelUpToLvl4}};
    PlayerAccount& account = *Storage::Account;
    for (const auto& [level, step] : steps) {
        const bool isReached = Storage::Animals->GetHighestAnimalLevelReached() >= level;
        if (isReached && !account.IsOnboardingStepCompleted(step)) account.SetIsOnboardingStepCompleted(step, true);
    }
}

}  // namespace

// A product without a pass of its own belongs to the pass in force at the moment of asking, so the
// answer can change with time. 0 means that there is none.
int Product::GetBattlePassId() const {
    if (BattlePassId > 0) return BattlePassId;
    const BattlePass* inForce = Config::BattlePassConfig().GetActiveBattlePass(UnixNow());
    return inForce ? inForce->id : 0;
}

void Product::Apply(int quantity) const {
    for (const auto& effect : effects) {
        // Returning here keeps a kind that has its own effect from being added to the inventory
        // below.
        if (effect.kind == Kind) return effect.apply(*this, quantity);
    }
    AddToInventory(*this, quantity);
}

// The level is stored first, because the lobby card and the onboarding check read it back from
// Storage::Animals.
void AnimalUpgradeProduct::ApplyAnimalLevel(int animalId, int targetLevel) {
    Storage::Animals->SetAnimalLevel(animalId, targetLevel);
    Storage::Animals->PostUpgradedAnimalCheckNotificationStatus(animalId, targetLevel);
    // Equality, not at least: the powerup is equipped on reaching this level alone, so later
    // upgrades don't overwrite what the player has chosen since.
    if (targetLevel == GameConfiguration::GetAnimalLevelRequirementForSpecialPowerups() &&
        GameConfiguration::ShouldAutoEquipFirstSpecialPowerup()) {
        EquipFirstSpecialPowerup(animalId);
    }
    ShowLevelToParty(Storage::Animals->GetLevel(animalId));
    CheckOnboarding();
}

}  // namespace Vantrell::Game
