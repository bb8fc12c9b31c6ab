/*
 * Sells products at their list price and keeps a daily set of offers for each account.
 * TodaysOffers draws that set on its first call of a day and stores it in the account, where
 * BuyOffer later finds an offer by its id and counts the purchase, so offers must have been drawn
 * before one can be bought. Buy works from the product list instead and doesn't touch the offers.
 * Both run their checks first, then Pay, then Receive. The draw is seeded with account and day,
 * and every draw shifts the ones after it, so their order matters.
 */
#include "economy/shop.h"

#include "economy/calendar.h"
#include "economy/seeded_chance.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/store/store_configuration.h"

namespace Vantrell::Game::Economy {

namespace {

// Applies to consumables; Buy lets other products through one at a time.
constexpr int mostAtOnce = 100;

// Adds the missing multiples to what is there: 5 of an item times 3 adds 10 and gives 15. An
// amount of 1 adds nothing. The product is formed in 64 bits, so it can't overflow an int.
ItemCounts Times(ItemCounts items, int amount) {
    for (auto& [id, count] : items) AddTo(count, int64_t{count} * (amount - 1));
    return items;
}

bool IsUnlocked(const Account& account, const Product& item, int count) {
    if (item.Kind == ProductKind::Powerup) {
        const auto isPowerup = [](const auto& owned) { return ItemKinds::IsPowerup(owned.first); };
        const bool hasPlace = item.Category != Qelm::PowerupCategory::Special ||
                              Config::Awards().RunnersRoad.HasUnlockedSpecialStep(account.ClaimedRoadSteps);
        // Counts the different powerups in the inventory, not how many there are of each.
        return hasPlace && std::count_if(account.Inventory.begin(), account.Inventory.end(), isPowerup) >=
                               item.RequiredPowerupOwnedUnlockCount;
    }
    // Kinds other than powerups and the two for the pass have no lock here.
    if (item.Kind != ProductKind::BattlePassTier && item.Kind != ProductKind::BattlePassUpgrade) return true;
    const BattlePass* pass = ActivePass();
    if (!pass || pass->id != item.GetBattlePassId()) return false;
    const int progress = account.Passes.contains(pass->id) ? account.Passes.at(pass->id).Progress : 0;
    // Tiers can't be bought beyond the end of the pass: with 3 uncompleted, a count of 3 is let
    // through and 4 is not. The count plays no part in the upgrade.
    return item.Kind == ProductKind::BattlePassUpgrade || std::ssize(pass->GetAllUncompletedTiers(progress)) >= count;
}

bool IsOwnedAlready(const Account& account, const Product& item) {
    // The upgrade isn't looked up as an item: owning it shows as IsPremium in the standing of its
    // pass.
    if (item.Kind != ProductKind::BattlePassUpgrade) return account.HasForGood(item.ProductId);
    const auto pass = account.Passes.find(item.GetBattlePassId());
    return pass != account.Passes.end() && pass->second.IsPremium;
}

// The client takes the level from the product, so that is among the rewards.
Haul BuyLevel(Account& account, const Product& upgrade, const Rules& rules) {
    const auto change = account.LevelUp(upgrade.AnimalId, upgrade.TargetLevel, Items::Coins);
    Haul haul = Receive(account, change.Rewards, rules);
    // Set after Receive, so the product is reported to the client without being handed to the
    // account as goods.
    haul.Rewards[upgrade.ProductId] = 1;
    return haul;
}

// The client strikes the list price through, so that has to be what the thing costs on other days.
void MakeBargain(Offer& offer, const Rules& rules, Chance& chance) {
    if (rules.Discounts.empty()) return;
    const int percent = DrawOne(rules.Discounts, chance);
    // The division drops the fraction of the discount, so the price ends up rounded upwards: 25
    // percent off 99 takes away 24 and leaves 75.
    for (auto& [currency, price] : offer.Costs) price -= price * percent / 100;
}

// The own animals' skins come before those for others, and there is none for an animal that can't be had.
std::vector<int> DrawSkins(const Account& account, int count, Chance& chance) {
    std::vector<int> own, others;
    for (const int id : WorthBuying(account, [](int id) { return ItemKinds::IsSkin(id); })) {
        const int animal = StoreConfiguration::GetAnimalIdFromSkinProduct(id);
        if (account.Has(animal)) {
            own.push_back(id);
        } else if (StoreConfiguration::GetProduct(animal)->IsForSale()) {
            others.push_back(id);
        }
    }
    std::vector<int> drawn = Draw(own, count, chance);
    // Others only fill the places left: for a count of 3 with 2 own skins, both are drawn and one
    // other joins them.
    for (const int id : Draw(others, count - static_cast<int>(drawn.size()), chance)) drawn.push_back(id);
    return drawn;
}

// An own animal's experience. The season pass goes on paying sparks when there is no powerup left for them, so they buy
// it then, too.
void OfferTraining(std::vector<Offer>& offers, const Account& account, const Rules& rules, Chance& chance) {
    const int amount = rules.AnimalExperienceOnOffer;
    const auto [currency, price] = Config::Store().AnimalUpgradeConfig.GetAnimalExperienceCost();
    std::vector<ItemCounts> prices{{{currency, price * amount}}};
    // The rate is tested first because it divides below. That division rounds down: at a price of
    // 2, an amount of 100 and a rate of 30, the sparks price is 200 / 30 = 6.
    if (rules.CoinsForASpark > 0 && !IsOfUse(account, Items::Sparks)) {
        prices.push_back({{Items::Sparks, price * amount / rules.CoinsForASpark}});
    }
    int number = 0;
    for (ItemCounts& costs : prices) {
        // Drawn anew for each price, so the two offers can be for different animals.
        const auto animal = DrawAnimalToTrain(account, chance);
        if (amount <= 0 || !animal) return;
        const int experience = ItemKinds::GetAnimalExperienceProductId(*animal);
        offers.push_back({std::string(CategoryNames::DailyDeals),
                          Format("animalExperience-{0}", ++number),
                          {{experience, amount}},
                          std::move(costs),
                          false,
                          rules.TrainingsADay});
    }
}

std::vector<Offer> DrawOffers(const Account& account, const Rules& rules) {
    // The same account on the same day starts from the same seed, but the result also depends on
    // the rules and on what the account owns at the time.
    SeededChance chance(Format("{0} {1}", account.Id, Today()));
    const StoreConfiguration& store = Config::Store();
    const std::string deals(CategoryNames::DailyDeals);

    std::vector<Offer> offers;
    const auto isOfUse = [&](const ItemCounts& items) {
        return std::ranges::all_of(items, [&](const auto& item) { return IsOfUse(account, item.first); });
    };
    int videosLeft = rules.VideosOnOffer;
    for (const auto& [name, video] : Config::Awards().AdPlacements) {
        // The countdown comes last in the condition, so only videos that fit use it up: with 2 on
        // offer the first two that fit see 2 and 1 and pass, the third sees 0.
        if (video.type != deals || !isOfUse(video.reward) || videosLeft-- <= 0) continue;
        offers.push_back({deals, video.offerSlot, video.reward, {}, true});
    }
    std::vector<ItemCounts> gifts = rules.FreeGifts;
    // Has to run while the list holds nothing but videos, so that a gift is dropped only when a
    // video already offers its first item. A gift therefore needs at least one item.
    std::erase_if(gifts, [&](const ItemCounts& gift) {
        const auto isLikeGift = [&](const Offer& video) { return video.Contents.contains(gift.begin()->first); };
        return !isOfUse(gift) || std::ranges::any_of(offers, isLikeGift);
    });
    if (!gifts.empty()) offers.push_back({deals, "free-1", DrawOne(gifts, chance)});
    OfferTraining(offers, account, rules, chance);
    if (!rules.ChestsOnOffer.empty()) {
        // Each entry pairs a chest with its number of charges: a count of 3 means one chest per
        // purchase, three times. The pair is copied, since the drawn map is a temporary.
        const auto [chest, charges] = *DrawOne(rules.ChestsOnOffer, chance).begin();
        offers.push_back({deals, "chest-1", {{chest, 1}}, *store.All.at(chest).Costs, false, charges});
        MakeBargain(offers.back(), rules, chance);
    }

    const auto draw = [&](bool (*isOfKind)(int), int count) {
        return Draw(WorthBuying(account, isOfKind), count, chance);
    };
    // The braces evaluate their entries from first to last, so accessories are drawn before skins
    // and skins before animals. Reordering the shelves changes what everybody is offered.
    const struct {
        std::string_view category;
        std::vector<int> items;
        bool hasBargain;
    } shelves[] = {
        {CategoryNames::Accessories, draw([](int id) { return ItemKinds::IsAccessory(id); }, rules.AccessoriesOnOffer),
         true},
        {CategoryNames::Skins, DrawSkins(account, rules.SkinsOnOffer, chance), true},
        {CategoryNames::Animals, draw([](int id) { return ItemKinds::IsAnimal(id); }, rules.AnimalsOnOffer), false}};
    for (const auto& [category, items, hasBargain] : shelves) {
        int place = 0;
        for (const int id : items) {
            const ItemCounts costs{{Items::Coins, store.Prices.GetPrice(id)}};
            offers.push_back({std::string(category), Format("{0}-{1}", category, ++place), {{id, 1}}, costs});
            // Only the first item of a shelf gets a discount, and animals get none.
            if (hasBargain && place == 1) MakeBargain(offers.back(), rules, chance);
        }
    }
    return offers;
}

// Day 20000 and slot free-1 give 20000-free-1. The day tells apart equal slots of two days, and
// within one day a slot must be unique, as FindOffer takes the first match.
std::string IdOf(const Offer& offer, int day) { return Format("{0}-{1}", day, offer.Slot); }

StoreOffer ToStoreOffer(const Offer& offer, const Account& account) {
    StoreOfferProduct product;
    product.Contents = offer.Contents;
    product.ProductId = product.FirstContentId().value_or(0);
    product.Title = StoreConfiguration::GetProductConfigNameEnglish(product.ProductId);
    product.Costs = offer.Costs;
    product.Purchasable = true;
    // The single currency and price show the first cost only; Costs carries them all. A free offer
    // leaves both at their defaults.
    if (!offer.Costs.empty()) std::tie(product.Currency, product.Price) = *offer.Costs.begin();

    const int64_t midnight = StartOf(Today() + 1);
    return {.Id = IdOf(offer, Today()),
            .PlayerId = account.Id,
            .Product = product,
            .Category = offer.Category,
            .Slot = offer.Slot,
            .ValidFrom = StartOf(Today()),
            .ValidTo = midnight,
            .ExpirationTime = midnight,
            .ChargesLeft = offer.Charges - offer.Bought,
            .ChargesMax = offer.Charges,
            .BehindAd = offer.BehindAd};
}

// One of today, or a video that began before midnight.
Offer* FindOffer(Account& account, std::string_view id) {
    const auto find = [&](std::vector<Offer>& offers, int day) -> Offer* {
        const auto offer = std::ranges::find_if(offers, [&](const Offer& one) {
            return IdOf(one, day) == id && (day == Today() || (day == Today() - 1 && one.BehindAd));
        });
        return offer == offers.end() ? nullptr : &*offer;
    };
    // Offers may still be yesterday's if TodaysOffers hasn't run since midnight, and then only its
    // videos match. Once it has run, they are in YesterdaysVideos. The pointer leads into the
    // account's own lists, so BuyOffer can count on it directly.
    Offer* offer = find(account.Offers, account.OffersDay);
    return offer ? offer : find(account.YesterdaysVideos, account.OffersDay - 1);
}

}  // namespace

Haul Buy(Account& account, int productId, int amount, const Rules& rules) {
    const Product* product = StoreConfiguration::GetProduct(productId);
    Require(product && product->Purchasable && !product->Hidden, Codes::PurchaseItemNotUnlocked);
    Require(amount >= 1 && amount <= (product->Consumable ? mostAtOnce : 1), Codes::InvalidMessage);
    // Levels leave here, since their price and conditions are left to LevelUp rather than to the
    // checks below.
    if (product->Kind == ProductKind::AnimalUpgrade) return BuyLevel(account, *product, rules);

    // A product with contents is replaced by them, but a chest goes to Receive as itself. Buying 3
    // of a pack that holds 5 makes 15 goods.
    const bool isWrapping = !product->Contents.empty() && product->Kind != ProductKind::LootChest;
    const ItemCounts goods = Times(isWrapping ? product->Contents : ItemCounts{{productId, 1}}, amount);
    // Every item is checked before anything is paid, so one refused item stops the whole purchase
    // with nothing taken.
    for (const auto& [id, count] : goods) {
        const Product* item = StoreConfiguration::GetProduct(id);
        Require(item && IsUnlocked(account, *item, count), Codes::PurchaseItemNotUnlocked);
        Require(!IsOwnedAlready(account, *item), Codes::PurchaseItemAlreadyOwned);
        Require(!FindComingGift(id, ProspectsOf(account)), Codes::PurchaseItemNotUnlocked);
    }
    // The price is that of the product asked for, not the sum of its contents.
    account.Pay(Times(*product->Costs, amount));
    return Receive(account, goods, rules);
}

std::vector<StoreOffer> TodaysOffers(Account& account, const Rules& rules) {
    // The exchange stamps the new day and yields the old one, so later calls on the same day skip
    // the draw and keep the purchases counted so far.
    if (const int before = std::exchange(account.OffersDay, Today()); before != Today()) {
        // Must come before the new draw overwrites Offers. After a gap of more than one day there
        // is nothing to keep, and the list is emptied.
        account.YesterdaysVideos = before == Today() - 1 ? std::exchange(account.Offers, {}) : std::vector<Offer>();
        std::erase_if(account.YesterdaysVideos, [](const Offer& offer) { return !offer.BehindAd; });
        account.Offers = DrawOffers(account, rules);
    }
    std::vector<StoreOffer> offers;
    for (const Offer& offer : account.Offers) offers.push_back(ToStoreOffer(offer, account));
    return offers;
}

Haul BuyOffer(Account& account, std::string_view offerId, const Rules& rules) {
    constexpr int refused = PurchaseItemResponse::CanNotReceiveProduct;
    Offer* offer = FindOffer(account, offerId);
    Require(offer && offer->Bought < offer->Charges, refused);
    // The offers stay as drawn all day, so something in them may have been obtained elsewhere
    // since.
    for (const auto& [id, count] : offer->Contents) Require(!account.HasForGood(id), refused);
    // Paying comes first: if Pay throws, neither the count nor the goods have changed.
    account.Pay(offer->Costs);
    ++offer->Bought;
    return Receive(account, offer->Contents, rules);
}

}  // namespace Vantrell::Game::Economy
