// Something that the server offers this player for a while: items of the catalogue at a price of their own, for
// nothing, or for watching a video. Two offers with the same id are equal.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "model/store/product.h"
#include "model/store/shop_categories.h"

namespace Vantrell::Game {

struct StoreOfferProduct : Product {
    StoreOfferProduct() { Kind = ProductKind::StoreOffer; }
};

struct StoreOffer {
    bool Purchased() const { return ChargesLeft && *ChargesLeft < 1; }
    void DecrementCharges();

    bool HasExpired() const;
    int64_t GetSecondsRemaining() const;  // 0 for one without an end, negative after it

    bool IsFree() const { return Product && (!Product->Costs || Product->Costs->empty()); }
    bool ToShowInShop() const { return !IsMainMenuDeal() && FirstContentId() && !Product->Hidden; }

    bool IsOffer(std::string_view category) const;          // whether that section of the shop shows it
    bool IsType(std::span<const std::string> types) const;  // whether its category is among them, in any letter case
    bool IsAccessory() const { return IsOffer(CategoryNames::Accessories); }
    bool IsDailyDeal() const { return IsOffer(CategoryNames::DailyDeals); }
    bool IsSkin() const { return Category == CategoryNames::Skins; }
    bool IsAnimal() const { return Category == CategoryNames::Animals; }
    bool IsMainMenuDeal() const { return Category == "main-menu"; }

    // The item that stands for the offer; nothing when it holds none, or the catalogue doesn't know it.
    std::optional<int> FirstContentId() const { return Product ? Product->FirstContentId() : std::nullopt; }
    const Game::Product* FirstContent() const;

    // A currency alone needs no screen that reveals it, and neither does a reward that is absent.
    static bool AvoidShowItemReward(int rewardId) { return rewardId >= 101 && rewardId <= 105; }
    static bool AvoidShowItemReward(const ItemCounts* rewards) {
        return !rewards || (rewards->size() == 1 && AvoidShowItemReward(rewards->begin()->first));
    }

    // By category; then free ones, those for a video, and the rest by rarity and price. Not for the standard sorts: an
    // offer of which nothing is known equals all others.
    int CompareTo(const StoreOffer& other) const;
    bool operator==(const StoreOffer& other) const { return Id == other.Id; }
    std::string ToString() const;

    std::string Id;
    std::string PlayerId;
    std::optional<StoreOfferProduct> Product;
    std::string Category;
    std::string Slot;
    std::string Annotation;
    int64_t ValidFrom = 0;  // Unix milliseconds, as the next two
    int64_t ValidTo = 0;    // 0 for no end
    int64_t ExpirationTime = 0;
    std::optional<int> ChargesLeft;  // purchases; absent for any number
    std::optional<int> ChargesMax;
    bool BehindAd = false;
    bool ArchivedIfPurchased = false;
    int Discount = 0;

    static constexpr auto Fields() {
        return FieldList(Field("_id", &StoreOffer::Id), Field<&StoreOffer::PlayerId>(), Field<&StoreOffer::Product>(),
                         Field<&StoreOffer::Category>(), Field<&StoreOffer::Slot>(), Field<&StoreOffer::Annotation>(),
                         Field<&StoreOffer::ValidFrom>(), Field<&StoreOffer::ValidTo>(),
                         Field<&StoreOffer::ExpirationTime>(), Field<&StoreOffer::ChargesLeft>(),
                         Field<&StoreOffer::ChargesMax>(), Field<&StoreOffer::BehindAd>(),
                         Field<&StoreOffer::ArchivedIfPurchased>(), Field<&StoreOffer::Discount>());
    }
};

}  // namespace Vantrell::Game
