// A regular player with some money, and a day's offers like those of the local server.
#pragma once

#include "app/services/videos/ad_interface.h"
#include "model/messages/purchases.h"
#include "model/store/store_configuration.h"
#include "platform/frame/world_state.h"
#include "ui/account/house_video.h"
#include "ui/buying/currency_top_off.h"
#include "ui/menu/menu_players.h"
#include "ui/shop/shop.h"

namespace Vantrell::Game {

// Its id is its slot, and its category the slot up to the dash.
inline StoreOffer OfferOf(const std::string& slot, ItemCounts contents, ItemCounts costs = {}) {
    // For ad-1 the category starts as "ad", and the next step turns it into dailyDeals. A slot
    // without a dash becomes its own category as a whole.
    StoreOffer offer{.Id = slot, .Category = slot.substr(0, slot.find('-')), .Slot = slot};
    if (offer.Category == "free" || offer.Category == "ad" || offer.Category == "xp") offer.Category = "dailyDeals";
    offer.BehindAd = slot.starts_with("ad-");
    // Follows the current clock, so a game has to exist before offers are made.
    offer.ValidTo = (Current<Clock>().UtcNow() + TimeSpan::FromMinutes(444)).UnixMilliseconds();
    offer.ChargesLeft = offer.ChargesMax = 1;
    StoreOfferProduct& product = offer.Product.emplace();
    // Needs at least one item in contents, and has to read it before contents is moved away below.
    product.ProductId = contents.begin()->first;
    // Takes the first cost alone as currency and price, while Costs keeps them all. Without costs,
    // both fields stay at their defaults.
    if (!costs.empty()) std::tie(product.Currency, product.Price) = *costs.begin();
    product.Contents = std::move(contents);
    product.Costs = std::move(costs);
    return offer;
}

inline std::vector<StoreOffer> UsualOffers() {
    StoreOffer baskets = OfferOf("chest-1", {{13002, 1}}, {{Items::Gems, 30}});
    baskets.Category = "dailyDeals";
    baskets.ChargesLeft = 2;
    baskets.ChargesMax = 3;
    // Prices the item as the store does, so these offers carry no reduction. The id has to be
    // known to the store, as the result is dereferenced unchecked.
    const auto look = [](const std::string& slot, int id) {
        return OfferOf(slot, {{id, 1}}, {{Items::Coins, StoreConfiguration::GetProduct(id)->Price}});
    };
    return {OfferOf("free-1", {{Items::Coins, 60}}),
            OfferOf("ad-1", {{13001, 1}}),
            OfferOf("ad-2", {{202, 30}}),
            OfferOf("xp-1", {{8000, 30}}, {{Items::Coins, 150}}),
            baskets,
            OfferOf("accessories-1", {{3002, 1}}, {{Items::Coins, 400}}),
            OfferOf("accessories-2", {{4005, 1}}, {{Items::Coins, 300}}),
            look("accessories-3", 5004),
            look("accessories-4", 6004),
            look("skins-1", 2002),
            look("skins-2", 2008),
            OfferOf("animals-1", {{1002, 1}}, {{Items::Coins, 3000}})};
}

// Stores copies. Changing the vector afterwards has no effect, so a test that alters a stocked
// offer goes through Storage::Store.
inline void Stock(const std::vector<StoreOffer>& offers) {
    std::vector<Store::Offer> shared;
    for (const StoreOffer& offer : offers) shared.push_back(std::make_shared<StoreOffer>(offer));
    Storage::Store->SetOffers(shared);
}

inline FakeServers& SignInShopper(TestGame& game, int coins = 1840, int gems = 30) {
    FakeServers& server = SignInRegular(game);
    Storage::Inventory->SetItem(Items::Coins, coins);
    Storage::Inventory->SetItem(Items::Gems, gems);
    // Replaces the whole state, so that Claimed also returns to its default. Tests set it after
    // this call.
    Storage::Progression->DailyGemBankState = {.AccumulatedValue = 9};
    Storage::Progression->DailyRewards = {.RemainingDailyGemVideos = 1};
    InWorld<std::optional<HouseVideos>>().emplace();
    AdInterface::Instance().InitAds();
    // Kept in the world state, so the connection outlasts this function.
    InWorld<std::optional<Subscription>>() = ConnectTopOffToModel();
    Stock(UsualOffers());
    return server;
}

inline void OpenShop(TestGame& game, ShopScrollTarget stall = ShopScrollTarget::None) {
    Shop::Load(stall);
    game.RunFor(1);
}

}  // namespace Vantrell::Game
