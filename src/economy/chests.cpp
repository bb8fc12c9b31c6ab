/*
 * Gives items to an account, opens the chests among them and tells what a chest may hold. Receive
 * drives it: plain items are granted first, then each chest is unpacked against the account as it
 * stands by then, and what it held is granted as well. Unpack itself leaves the account alone.
 * What is missing, what comes free soon and which animals can still grow is asked through the same
 * helpers for drawing and for describing, so that the odds told follow the draw.
 */
#include "economy/chests.h"

#include "economy/calendar.h"
#include "economy/season_pass.h"
#include "economy/seeded_chance.h"
#include "model/config/config.h"
#include "model/config/game_configuration.h"
#include "model/store/coming_gifts.h"
#include "model/store/store_configuration.h"

namespace Vantrell::Game::Economy {

namespace {

std::vector<int> MissingAccessories(const Account& account) {
    return WorthBuying(account, [](int id) { return ItemKinds::IsAccessory(id); });
}

std::vector<int> GrowingAnimals(const Account& account) {
    std::vector<int> growing;
    for (const auto& [id, animal] : account.Animals) {
        // An entry among the animals is not enough, the account must also own the animal.
        if (account.Has(id) && !GameConfiguration::AnimalIsMaxLevel(animal.level)) growing.push_back(id);
    }
    return growing;
}

// Who has all that sparks buy gets coins.
void ChangeIdleSparks(ItemCounts& items, const Account& account, const Rules& rules) {
    // At a rate of 2, 30 idle sparks become 60 coins, added to coins that are already in the list.
    // A rate of 0 turns the exchange off.
    if (rules.CoinsForASpark == 0 || !items.contains(Items::Sparks) || IsOfUse(account, Items::Sparks)) return;
    AddTo(items[Items::Coins], int64_t{items.at(Items::Sparks)} * rules.CoinsForASpark);
    items.erase(Items::Sparks);
}

UnpackOperation Unpack(const Account& account, const Product& chest, const Rules& rules) {
    UnpackOperation opened{chest.ProductId, UnpackOperation::Normal, chest.Contents};
    ChangeIdleSparks(opened.Rewards, account, rules);
    const auto pull = rules.ChestPulls.find(chest.ProductId);
    // A chest without a configured pull holds its fixed contents and nothing else.
    if (pull == rules.ChestPulls.end()) return opened;

    Chance& chance = Current<Chance>();
    const std::vector<int> accessories = MissingAccessories(account);
    if (accessories.empty()) opened.StatusCode = UnpackOperation::OwnsEverythingInPool;
    // With no accessory left the check stops before a number is drawn, and the pull falls through
    // to animal experience, or to its price if no animal can grow.
    if (!accessories.empty() && chance.Next(100) < pull->second.AccessoryPercent) {
        opened.Rewards[DrawOne(accessories, chance)] = 1;
    } else if (const auto animal = DrawAnimalToTrain(account, chance)) {
        opened.Rewards[ItemKinds::GetAnimalExperienceProductId(*animal)] += pull->second.AnimalExperience;
    } else {  // its worth
        const auto [currency, price] = Config::Store().AnimalUpgradeConfig.GetAnimalExperienceCost();
        // 50 experience at a price of 2 come to 100 of the currency.
        opened.Rewards[currency] += pull->second.AnimalExperience * price;
    }
    return opened;
}

}  // namespace

Haul Receive(Account& account, const ItemCounts& items, const Rules& rules) {
    Haul haul;
    // Account and haul change together, so the haul lists what was really granted, including
    // prices paid instead of items.
    const auto grant = [&](int id, int count) {
        account.Grant(id, count);
        AddTo(haul.Rewards[id], count);
    };
    for (const auto& [id, count] : items) {
        if (ItemKinds::IsLootChest(id)) continue;
        ItemCounts price = account.HasForGood(id) ? PriceOfGift(id) : ItemCounts();
        ChangeIdleSparks(price, account, rules);
        for (const auto& [currency, amount] : price) grant(currency, amount);
        // The price is empty if the account lacks the item, but also if an owned one has no price.
        // In both cases the item itself is granted.
        if (price.empty()) grant(id, count);
    }
    // Last, so that no chest holds what has just come.
    for (const auto& [id, count] : items) {
        const Product* chest = StoreConfiguration::GetProduct(id, ProductKind::LootChest);
        for (int i = 0; chest && i < count; ++i) {
            // Unpacked one at a time, with the rewards granted in between. An accessory from the
            // first chest is thus no longer missing when the second is drawn.
            haul.Chests.push_back(Unpack(account, *chest, rules));
            for (const auto& [found, amount] : haul.Chests.back().Rewards) grant(found, amount);
        }
    }
    return haul;
}

Haul OpenOwnChest(Account& account, int chestId, const Rules& rules) {
    Require(ItemKinds::IsLootChest(chestId) && account.Has(chestId), Codes::UseConsumableNotOwned);
    // The chest has to be taken out here, because Receive opens chests without touching their
    // number in the inventory.
    account.Pay({{chestId, 1}});
    return Receive(account, {{chestId, 1}}, rules);
}

GetLootChestLikelihoodsResponse DescribeChest(const Account& account, int chestId, const Rules& rules) {
    using Category = GachaCategoryUserFacingType;
    const Product* chest = StoreConfiguration::GetProduct(chestId, ProductKind::LootChest);
    Require(chest, Codes::InvalidMessage);

    GetLootChestLikelihoodsResponse odds;
    auto& lines = odds.LikelihoodDescriptor;
    if (chest->Contents.contains(Items::Coins))
        lines.push_back({Category::Coins, GachaPoolPickerType::Guaranteed, 100});
    if (chest->Contents.contains(Items::Gems)) lines.push_back({Category::Gems, GachaPoolPickerType::Guaranteed, 100});
    if (const auto pull = rules.ChestPulls.find(chestId); pull != rules.ChestPulls.end()) {
        // Mirrors the branches of Unpack. With 20 percent and an accessory missing the lines say
        // 20 and 80; with none missing the accessory line drops out and the other says 100.
        const int percent = MissingAccessories(account).empty() ? 0 : pull->second.AccessoryPercent;
        // Just whether there is such an animal matters here, not which one is drawn.
        const bool hasPupil = DrawAnimalToTrain(account, Current<Chance>()).has_value();
        const auto add = [&](Category category, int chance) {
            if (chance > 0) lines.push_back({category, GachaPoolPickerType::Weighted, static_cast<float>(chance)});
        };
        add(Category::Accessory, percent);
        add(hasPupil ? Category::AnimalExperience : Category::Coins, 100 - percent);
        odds.Pulls = 1;
    }
    return odds;
}

std::vector<int> MissingAndForSale(const Account& account, bool (*isOfKind)(int)) {
    std::vector<int> ids;
    for (const auto& [id, product] : Config::Store().All) {
        if (isOfKind(id) && product.IsForSale() && !account.Has(id)) ids.push_back(id);
    }
    return ids;
}

Prospects ProspectsOf(const Account& account) {
    // The pass stays null until it is unlocked as well as between seasons, and progress keeps its
    // default while the account has no standing in it.
    Prospects prospects{account.Level, account.ClaimedRoadSteps, HasUnlockedPass(account) ? ActivePass() : nullptr};
    if (prospects.Pass && account.Passes.contains(prospects.Pass->id)) {
        const PassStanding& standing = account.Passes.at(prospects.Pass->id);
        prospects.PassProgress = standing.Progress;
        prospects.IsPremium = standing.IsPremium;
    }
    return prospects;
}

std::vector<int> WorthBuying(const Account& account, bool (*isOfKind)(int itemId)) {
    std::vector<int> ids = MissingAndForSale(account, isOfKind);
    std::erase_if(ids, [prospects = ProspectsOf(account)](int id) { return FindComingGift(id, prospects); });
    return ids;
}

std::optional<int> DrawAnimalToTrain(const Account& account, Chance& chance) {
    const std::vector<int> growing = GrowingAnimals(account);
    return growing.empty() ? std::nullopt : std::optional(DrawOne(growing, chance));
}

bool IsOfUse(const Account& account, int itemId) {
    if (itemId == Items::Sparks) {
        // Asks for missing powerups without leaving out coming gifts, so sparks stay useful even
        // if the last missing powerup will soon be free.
        return !MissingAndForSale(account, [](int id) { return ItemKinds::IsPowerup(id); }).empty();
    }
    if (itemId == Items::PawTokenDoubler) {
        // A full buffer can use one doubler for each token, so having as many as its cap is
        // enough.
        return HasUnlockedPass(account) && account.Count(itemId) < Config::Game().PawTokensBufferCap;
    }
    return itemId != Items::AnimalExperienceDoubler || !GrowingAnimals(account).empty();
}

}  // namespace Vantrell::Game::Economy
