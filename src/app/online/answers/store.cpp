// Purchases, chests and offers. Nothing was changed before the answer, so a refusal has nothing to undo.
#include "model/store/store.h"

#include "app/online/answer_events.h"
#include "app/online/answer_table.h"
#include "app/online/answers/granting.h"
#include "app/online/new_day.h"
#include "app/online/shared_records.h"
#include "app/online/social_server.h"
#include "app/services/kv_analytics.h"
#include "model/account/player_account.h"
#include "model/items/inventory.h"
#include "model/messages/purchases.h"
#include "model/social/direct_messages.h"
#include "model/storage.h"
#include "model/store/reward_map.h"
#include "model/store/store_configuration.h"

namespace Vantrell::Game {

namespace {

using Core::Log::Loggers;

// Analytics

std::string GetAnalyticsCategoryOverride(int productId, std::string category, const StoreOffer* offer = nullptr) {
    // The rows are read from the top and the first true one wins, so a product that fits several
    // kinds counts as the uppermost. Where none is true, the caller's category stays.
    const std::pair<bool, const char*> kinds[] = {
        {ItemKinds::IsHat(productId), "Hat"},
        {ItemKinds::IsChest(productId), "Torso"},
        {ItemKinds::IsEyewear(productId), "Facewear"},
        {ItemKinds::IsFeet(productId), "Feet"},
        {StoreConfiguration::IsCoinPack(productId), "Coins"},
        {ItemKinds::IsPawTokenDoubler(productId) || ItemKinds::IsPawTokenDoublerPack(productId), "Paw Token Doubler"},
        {ItemKinds::IsSkin(productId), "Skin"},
    };
    const auto kind = std::ranges::find(kinds, true, [](const auto& row) { return row.first; });
    if (kind != std::end(kinds)) category = kind->second;
    // An ad counts before a price of nothing: a hat behind an ad gives "Hat Ad" even if the offer
    // is free as well, and "Hat Free" needs a free offer without an ad.
    if (offer && offer->BehindAd) return category + " Ad";
    return offer && offer->IsFree() ? category + " Free" : category;
}

// What the analytics call the purchase. An ItemId of 0 means that nothing could be named, and
// LogPurchase then stays silent.
struct Bought {
    int ItemId = 0;
    std::string Name;
    ItemCounts Costs;
};

// Picks the one item that stands for the whole purchase, trying in turn what the server has
// unpacked, the product itself, and the first of its contents.
Bought WhatWasBought(const Product& product, const ItemCounts& costs, const PurchaseItemResponse& purchase) {
    // A product without contents that the server has unpacked is logged as the first product that
    // came out, with that one's own costs instead of those handed in. If the store doesn't know
    // it, nothing is logged.
    if (product.Contents.empty() && !purchase.UnpackOperations.empty()) {
        const Product* opened = StoreConfiguration::GetProduct(purchase.UnpackOperations.front().UnpackedProductId);
        return opened ? Bought{opened->ProductId, opened->Title, opened->Costs.value_or(ItemCounts())} : Bought();
    }
    if (product.ProductId > 0) return {product.ProductId, product.Title, costs};
    if (product.Contents.empty()) return {};
    // Only the first entry gives the name, even where there are more. An entry of 50 gems becomes
    // "50 Gems"; other items take their English name from the configuration, so that reports don't
    // vary with the player's language.
    const auto [id, quantity] = *product.Contents.begin();
    if (id == Items::Gems) return {id, Format("{0} Gems", quantity), costs};
    if (id == Items::Coins) return {id, Format("{0} Coins", quantity), costs};
    return {id, StoreConfiguration::GetProductConfigNameEnglish(id), costs};
}

// What is paid with another product counts as that product's price.
void LogCost(int id, int amount, std::string_view category, std::string_view itemName) {
    constexpr int longestChain = 8;  // prices that name each other must not hang the game
    // Follows the price until it is a currency or a name change. An item that costs a ticket,
    // which itself costs 20 gems, is logged as 20 gems. An unknown product on the way ends it with
    // nothing logged; after eight steps the spend is logged with whatever id was reached.
    for (int step = 0; step < longestChain && !ItemKinds::IsCurrency(id) && id != Items::NameChange; ++step) {
        const Product* product = StoreConfiguration::GetProduct(id);
        if (!product) return;
        id = product->Currency;
        amount = product->Price;
    }
    LogCurrencySpend(id, amount, category, itemName);
}

// Logs one spend for each entry of the costs. Empty costs mean a free claim, which has an event of
// its own.
void LogPurchase(const Bought& bought, bool behindAd, std::string_view category) {
    if (bought.ItemId == 0) return;
    for (const auto& [id, amount] : bought.Costs) LogCost(id, amount, category, bought.Name);
    if (!bought.Costs.empty()) return;
    constexpr std::string_view event = "claim_free_shop_offer";
    const std::string itemId = std::to_string(bought.ItemId);
    BaseAnalyticCall::LogEvent(event, {{"itemId", itemId}, {"itemName", bought.Name}, {"behindAd", behindAd}});
    // The item's number gets its quotes from the format, the name from WriteJson, which also
    // escapes what is inside it. Doubled braces come out as single ones.
    Loggers::Game.Info("Free offer analytics {0}: {1}", event,
                       Format(R"({{"itemId":"{0}","itemName":{1},"behindAd":{2}}})", itemId, WriteJson(bought.Name),
                              WriteJson(behindAd)));
}

// Purchases

void ReceiveProduct(const PurchaseItemRequest& request, const PurchaseItemResponse& purchase) {
    // Takes the costs from the inventory before the rewards go in. The category is worked out
    // once, so that the spend and the rewards are reported under the same one.
    const int id = request.ProductId;
    const std::string category = GetAnalyticsCategoryOverride(id, request.AnalyticsSourceCategory.value_or("Shop"));
    if (const Product* product = StoreConfiguration::GetProduct(id)) {
        ItemCounts costs = product->Costs.value_or(ItemCounts());
        // The price is for one piece: at 50 coins and an amount of 3, 150 are logged and removed.
        // The costs are a copy, so the store's own price stays as it is.
        for (auto& [currency, amount] : costs) amount *= request.Amount;
        LogPurchase(WhatWasBought(*product, costs, purchase), /*behindAd=*/false, category);
        Storage::Inventory->RemoveItems(costs);
    } else {
        // Only the costs and their analytics are skipped. The rewards below are still granted,
        // since they come from the server's answer and not from the store's entry.
        Loggers::System.Warn("Purchased product is not a store product! {0}", id);
    }
    ApplyRewardMap(purchase.RewardMap,
                   request.AnalyticsSourceName.value_or(StoreConfiguration::GetProductConfigNameEnglish(id)), category);

    if (StoreConfiguration::IsCoinPack(id)) KVAnalytics::BuyCoins(StoreConfiguration::GetCoinPackTier(id));
    // Written only while the step is open, so later powerups don't set it again.
    if (ItemKinds::IsPowerup(id) &&
        !Storage::Account->IsOnboardingStepCompleted(OnboardingSetting::PurchaseFirstPowerup)) {
        Storage::Account->SetIsOnboardingStepCompleted(OnboardingSetting::PurchaseFirstPowerup, true);
    }
}

// Like ReceiveProduct, but the price comes from the offer, which may have left the store since it
// was asked for. The rewards are then granted all the same, under the name "Offer" and the
// request's category.
void ReceiveOffer(const PurchaseStoreOfferRequest& request, const PurchaseItemResponse& purchase) {
    const Store::Offer offer = Storage::Store->TryGetOffer(request.OfferId);
    // 0 stands for an offer that is gone or has no content, as ItemId 0 does above.
    const int contentId = offer ? offer->FirstContentId().value_or(0) : 0;
    std::string category = request.AnalyticsCategory.value_or("Shop Offer");
    if (offer) {
        category = GetAnalyticsCategoryOverride(contentId, category, offer.get());
        offer->DecrementCharges();
        if (offer->BehindAd) KVAnalytics::CheckThenLogIfWatchedAllVideosRemaining();
        Store::OnPurchaseOffer(offer);
        // Taken as the offer lists them, without multiplying by an amount.
        const ItemCounts costs = offer->Product->Costs.value_or(ItemCounts());
        LogPurchase(WhatWasBought(*offer->Product, costs, purchase), offer->BehindAd, category);
        Storage::Inventory->RemoveItems(costs);
    } else {
        Loggers::System.Warn("Purchased offer is not an offer!. OfferId:{0}", request.OfferId);
    }
    ApplyRewardMap(purchase.RewardMap, offer ? StoreConfiguration::GetProductConfigNameEnglish(contentId) : "Offer",
                   category);
}

// Both kinds of purchase are answered by the same response type, so the request behind it decides.
// To gives null for a request of another type, and the prompts are refreshed in either case.
void ReceivePurchase(Answer<PurchaseItemResponse> purchase) {
    LogUnpacked("Received unpack: ", purchase->UnpackOperations);
    if (const auto* product = purchase.To<PurchaseItemRequest>()) ReceiveProduct(*product, *purchase);
    if (const auto* offer = purchase.To<PurchaseStoreOfferRequest>()) ReceiveOffer(*offer, *purchase);
    Current<Hooks>().RefreshOnboardingPrompts();
}

// Only the refusal to receive a product is worded here, as a warning that tells what was asked
// for. Every other error code goes to the table's usual log.
void LogRefusedPurchase(Answer<PurchaseItemResponse> refusal) {
    const Response& envelope = refusal.Envelope();
    if (envelope.ErrorCode != PurchaseItemResponse::CanNotReceiveProduct)
        return AnswerTable::LogFailedResponse(envelope);
    // Stays as it is when the request was for an offer that the store no longer has.
    std::string what = ", no offer found.";
    if (const auto* product = refusal.To<PurchaseItemRequest>()) {
        what = Format(": {0} x {1} ", product->ProductId, product->Amount);
    } else if (const auto* request = refusal.To<PurchaseStoreOfferRequest>()) {
        const Store::Offer offer = Storage::Store->TryGetOffer(request->OfferId);
        if (offer) what = ": " + WriteJson(offer->Product->Contents);
    }
    Loggers::NetworkSocial.Warn("T:{0}, M:{1} ErrorCode: {2} Player can not receive product{3}",
                                envelope.GetClassName(), envelope.RequestType, envelope.ErrorCode, what);
}

// Grants what was inside, then takes the one opened piece from the inventory. Without the request
// the product's number is unknown, so nothing is granted or removed.
void OpenOwnedProduct(Answer<ApplyProductResponse> opened) {
    LogUnpacked("Received unpack: ", opened->UnpackOperations);
    const auto* request = opened.To<ApplyProductRequest>();
    if (!request) return;
    const int id = request->ProductId;
    ApplyRewardMap(opened->RewardMap,
                   request->AnalyticsItem.value_or(StoreConfiguration::GetProductConfigNameEnglish(id)),
                   request->AnalyticsCategory.value_or(""));
    Storage::Inventory->RemoveItem(id, 1);
    Storage::DirectMessages->HandleUnclaimedLootChests();  // the inbox reminds of it no longer
}

// Offers

void RenewOffers(Answer<GetStoreOffersResponse> answer) {
    // This answer replaces the whole list and tells the screens, while the two handlers below only
    // add to it.
    ReplaceOffers(Shared(answer->Offers));
    AnswerEvents::OnOffersReplaced.Raise();
}

void AddOffers(Answer<GetStoreOffersUpdateResponse> answer) { Storage::Store->AddOffers(Shared(answer->Offers)); }

void AddOffer(Answer<GetStoreOfferByTagsMessageResponse> answer) {
    // The answer may come without an offer, and the store then stays unchanged.
    if (answer->Offer) Storage::Store->AddOffer(std::make_shared<StoreOffer>(*answer->Offer));
}

}  // namespace

// Must run before the first of these answers arrives. Purchases alone bring their own log for
// failures.
void AddStoreAnswers(AnswerTable& table) {
    table.On<PurchaseItemResponse>({.Execute = ReceivePurchase, .LogFailedResponse = LogRefusedPurchase});
    table.On<ApplyProductResponse>({OpenOwnedProduct});
    table.On<GetStoreOffersResponse>({RenewOffers});
    table.On<GetStoreOffersUpdateResponse>({AddOffers});
    table.On<GetStoreOfferByTagsMessageResponse>({AddOffer});
}

}  // namespace Vantrell::Game
