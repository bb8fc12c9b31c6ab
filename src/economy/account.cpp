/*
 * Carries out the changes to a player's record: opening it, granting, paying, levelling up and
 * recording bests. Grant is the centre, where the kind of product decides whether something lands
 * in the inventory, in a pass or in an animal's state. Pay and LevelUp make their checks before
 * they write, so a refusal leaves the record as it was. LevelUp takes the costs itself but only
 * reports the rewards, which the caller has yet to grant.
 */
#include "economy/account.h"

#include "economy/calendar.h"
#include "foundation/time/clock.h"
#include "model/config/config.h"
#include "model/config/game_configuration.h"
#include "model/items/loadout.h"
#include "model/season/battle_pass_configuration.h"
#include "model/store/store_configuration.h"
#include "simulation/config/progression/progression_tables.h"
#include "simulation/config/qelm_config.h"

namespace Vantrell::Game::Economy {

namespace {

// Tiers are turned into progress starting from the present progress, so the same number of tiers
// may add different amounts. An unknown pass returns before the map access, which would otherwise
// create a standing for it.
void ClimbTiers(Account& account, int passId, int tiers) {
    const BattlePass* pass = Config::BattlePassConfig().GetBattlePass(passId);
    if (!pass) return;
    int& progress = account.Passes[passId].Progress;
    AddTo(progress, pass->GetProgressionForTiers(progress, tiers));
}

}  // namespace

Account Account::Open(std::string id) {
    Account account{std::move(id)};
    for (const auto& [itemId, product] : Config::Store().All) {
        // Powerups in the inventory count towards unlocking others, and end the lessons about the first ones.
        if (product.PreOwned && product.Kind != ProductKind::Powerup) account.Grant(itemId, 1);
    }
    // Animal() looks up SelectedAnimal with at(), so that state has to exist from the start. If a
    // grant above has already made it, it is kept.
    account.AddAnimalState(account.SelectedAnimal);
    account.Grant(Items::NameChange, 1);
    account.PawTokenBuffer = Config::Game().PawTokensBufferCap;
    account.PawTokensRefilledAt = UnixNow();
    // Dated yesterday, as if the bank had last been emptied on the day before the account was
    // opened.
    account.GemBankDay = Today() - 1;
    return account;
}

// The catalogue is asked too, because Open leaves preowned powerups out of the inventory: for
// these Count gives 0 and Has still gives true.
bool Account::Has(int itemId) const { return Count(itemId) > 0 || StoreConfiguration::IsProductPreowned(itemId); }

int Account::SumTrophies() const {
    int sum = 0;
    for (const auto& [id, animal] : Animals) AddTo(sum, animal.trophies);
    return sum;
}

void Account::Grant(int itemId, int count) {
    const Product* product = StoreConfiguration::GetProduct(itemId);
    if (!product) return;
    // Cases that return leave the inventory alone; only the default case counts the item there and
    // goes on to the steps below the switch.
    switch (product->Kind) {
        case ProductKind::Pawtoken:
            // With no active pass the tokens are dropped.
            if (const BattlePass* pass = ActivePass()) AddTo(Passes[pass->id].Progress, count);
            return;
        case ProductKind::BattlePassTier:
            return ClimbTiers(*this, product->GetBattlePassId(), count);
        case ProductKind::BattlePassUpgrade:
            Passes[product->GetBattlePassId()].IsPremium = true;
            // The tiers come from the product, so count plays no part for an upgrade.
            return ClimbTiers(*this, product->GetBattlePassId(), product->IncludedTiers);
        case ProductKind::AnimalUpgrade:
            // Sets the level instead of adding to it, and passes over an animal that has no state
            // here.
            if (Animals.contains(product->AnimalId)) Animals.at(product->AnimalId).level = product->TargetLevel;
            return;
        case ProductKind::CurrencyPack:
        case ProductKind::AnimalBuyWithCoinsOrGems:
        case ProductKind::PowerupBuyWithCoinsOrGems:
            return;  // their contents are granted instead
        default:
            AddTo(Inventory[itemId], count);
    }
    if (product->Kind == ProductKind::Animal) AddAnimalState(itemId);
    if (product->Kind == ProductKind::Powerup) {
        for (auto& [id, animal] : Animals) FillEmptyPlace(animal.powerupLoadout, *product);
    }
}

void Account::Grant(const ItemCounts& items) {
    for (const auto& [id, count] : items) Grant(id, count);
}

void Account::Pay(const ItemCounts& costs) {
    // All prices are checked before any is taken. If the coins suffice but the experience does
    // not, the coins must still be there after the refusal.
    for (const auto& [id, price] : costs) {
        Require(Count(id) >= price, id == Items::Gems ? Codes::PurchaseItemInsufficientHardCurrency
                                                      : Codes::PurchaseItemInsufficientSoftCurrency);
    }
    for (const auto& [id, price] : costs) Inventory[id] -= price;
}

void Account::AddAnimalState(int animalId) {
    // Creates the state if there is none; an existing one keeps its level and trophies, so
    // granting an animal again does not reset them.
    Qelm::AnimalState& animal = Animals[animalId];
    animal.id = animalId;
    ResetPowerupsNotOwned(animal.powerupLoadout, Inventory);
}

LevelUpAnimalResponse Account::LevelUp(int animalId, int targetLevel, int currency) {
    // Both are needed: an animal on loan has a state without being owned, and LevelUp needs a
    // state to change.
    Require(Has(animalId) && Animals.contains(animalId), Codes::PlayerDoNotOwnAnimal);
    Require(currency == Items::Coins || currency == Items::Gems, Codes::InvalidMessage);
    Qelm::AnimalState& animal = Animals.at(animalId);
    const int experience = ItemKinds::GetAnimalExperienceProductId(animalId);
    // Levels go up one at a time: from level 4 only a target of 5 is accepted.
    Require(targetLevel == animal.level + 1 &&
                StoreConfiguration::CanLevelUpAnimal(animalId, animal.level, Count(experience)),
            Codes::PurchaseItemNotUnlocked);

    LevelUpAnimalResponse change;
    // Costs are read at the old level, so this has to stay ahead of the line that raises it.
    change.Costs = {{currency, StoreConfiguration::GetCostToLevelUp(animal.level, currency)},
                    {experience, StoreConfiguration::GetAnimalExperienceRequiredToLevel(animal.level)}};
    Pay(change.Costs);
    animal.level = targetLevel;
    if (const auto* reward = StoreConfiguration::TryGetRewardAtLevel(animalId, targetLevel)) change.Rewards = *reward;
    return change;
}

// The animal should be one of this account's own, as SumTrophies adds up the stored states and
// must already find the new value there. Falling from 500 to 480 leaves the best at 500.
void Account::SetTrophies(Qelm::AnimalState& animal, int trophies) {
    animal.trophies = std::max(0, trophies);
    Bests.AnimalTrophies = std::max(Bests.AnimalTrophies, animal.trophies);
    Bests.TrophySum = std::max(Bests.TrophySum, SumTrophies());
}

void TeamStanding::SetMedals(int medals) {
    Medals = std::max(0, medals);
    BestMedals = std::max(BestMedals, Medals);
    // The rank only rises: losing medals lowers Medals but never Rank.
    Rank = std::max(Rank, Config::QelmConfig().GameConfig->GetRankFromMedals(Medals));
}

}  // namespace Vantrell::Game::Economy
