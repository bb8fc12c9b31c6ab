// Offers, purchases and chests. The server decides what comes of them; the client changes nothing before the answer.
// Members that the field lists leave out stay on the device, for the analytics of the answer.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "model/messages/message.h"
#include "model/store/drop_chances.h"
#include "model/store/store_offer.h"

namespace Vantrell::Game {

// What one chest or pack held.
struct UnpackOperation {
    // A plain enum inside the struct, so its values turn into int without a cast. StatusCode
    // itself is an int and can hold numbers that have no name here, such as 1; a switch over it
    // needs a default.
    enum StatusCodes : int { Normal = 0, OwnsEverythingInPool = 2 };
    int UnpackedProductId = 0;
    int StatusCode = Normal;
    ItemCounts Rewards;
    static constexpr auto Fields() {
        // No keys are spelled out here, so the member itself is all that Field has to go by.
        // Renaming a member may therefore change what is read, which isn't so where the key is
        // given as text.
        return FieldList(Field<&UnpackOperation::UnpackedProductId>(), Field<&UnpackOperation::StatusCode>(),
                         Field<&UnpackOperation::Rewards>());
    }
};

struct PurchaseItemRequest {
    static constexpr auto RequestType = RequestTypes::Normal::PurchaseItem;
    int ProductId = 0;
    // One unless set, so a request that fills in nothing but ProductId asks for a single item.
    int Amount = 1;
    std::optional<std::string> TargetPlayerId;
    std::optional<int> BattlePassId;  // for what belongs to a season, so that no other one is sold
    std::optional<std::string> AnalyticsSourceName;
    std::optional<std::string> AnalyticsSourceCategory;
    // The letters don't follow the order of the members: Amount goes as "c" and TargetPlayerId as
    // "b". Members may be renamed or moved freely, but the letters have to stay.
    static constexpr auto Fields() {
        return FieldList(Field("a", &PurchaseItemRequest::ProductId), Field("c", &PurchaseItemRequest::Amount),
                         Field("b", &PurchaseItemRequest::TargetPlayerId),
                         Field("p", &PurchaseItemRequest::BattlePassId));
    }
};
// Has no answer of its own: the table in request_maps.cpp reads PurchaseItemResponse for it, so a
// change to that record touches both ways of buying.
struct PurchaseStoreOfferRequest {
    static constexpr auto RequestType = RequestTypes::Normal::PurchaseStoreOfferMessage;
    std::string OfferId;
    std::optional<std::string> AnalyticsCategory;
    static constexpr auto Fields() { return FieldList(Field("offerId", &PurchaseStoreOfferRequest::OfferId)); }
};
struct PurchaseItemResponse {
    // A bare constant and no field: it is never read from the answer, and compares directly with
    // an int.
    enum : int { CanNotReceiveProduct = 405 };
    ItemCounts RewardMap;
    std::vector<UnpackOperation> UnpackOperations;
    static constexpr auto Fields() {
        return FieldList(Field("rewards", &PurchaseItemResponse::RewardMap),
                         Field("unpackOperations", &PurchaseItemResponse::UnpackOperations));
    }
};

// Opens something that the player holds already.
struct ApplyProductRequest {
    static constexpr auto RequestType = RequestTypes::Normal::ApplyProductMessage;
    int ProductId = 0;
    std::optional<std::string> AnalyticsCategory;
    std::optional<std::string> AnalyticsItem;
    static constexpr auto Fields() { return FieldList(Field("a", &ApplyProductRequest::ProductId)); }
};
// Holds the same two members as PurchaseItemResponse, but under "a" and "b" instead of the long
// keys, so neither record can be read in place of the other.
struct ApplyProductResponse {
    ItemCounts RewardMap;
    std::vector<UnpackOperation> UnpackOperations;
    static constexpr auto Fields() {
        return FieldList(Field("a", &ApplyProductResponse::RewardMap),
                         Field("b", &ApplyProductResponse::UnpackOperations));
    }
};

struct GetLootChestLikelihoodsRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetLootChestLikelihoods;
    int LootChestProductId = 0;
    static constexpr auto Fields() {
        return FieldList(Field("a", &GetLootChestLikelihoodsRequest::LootChestProductId));
    }
};
struct GetLootChestLikelihoodsResponse {
    GachaBoxUserFacingDescription LikelihoodDescriptor;
    int Pulls = 0;  // random items besides those that are certain
    static constexpr auto Fields() {
        return FieldList(Field("a", &GetLootChestLikelihoodsResponse::LikelihoodDescriptor),
                         Field("b", &GetLootChestLikelihoodsResponse::Pulls));
    }
};

struct GetCurrencyAmountRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetCurrencyAmount;
    int CurrencyId = 0;
    static constexpr auto Fields() { return FieldList(Field("a", &GetCurrencyAmountRequest::CurrencyId)); }
};
// Doesn't say which currency the amount is of. Whoever handles the answer has to take CurrencyId
// from the request.
struct GetCurrencyAmountResponse {
    int CurrencyAmount = 0;
    static constexpr auto Fields() { return FieldList(Field("a", &GetCurrencyAmountResponse::CurrencyAmount)); }
};

// Offers

struct GetStoreOffersRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetStoreOffersMessage;
};
struct GetStoreOffersResponse {
    std::vector<StoreOffer> Offers;  // all of them
    static constexpr auto Fields() { return FieldList(Field("offers", &GetStoreOffersResponse::Offers)); }
};

struct GetStoreOffersUpdateRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetStoreOffersUpdateMessage;
};
// Has the same shape and key as GetStoreOffersResponse, so only the type tells additions from a
// whole list. Handling this one like the other would drop the offers that were known before.
struct GetStoreOffersUpdateResponse {
    std::vector<StoreOffer> Offers;  // the new ones
    static constexpr auto Fields() { return FieldList(Field("offers", &GetStoreOffersUpdateResponse::Offers)); }
};

struct GetStoreOfferByTagsMessage {
    static constexpr auto RequestType = RequestTypes::Normal::GetStoreOfferByTagsMessage;
    std::string category;
    std::string slot;
    static constexpr auto Fields() {
        return FieldList(Field<&GetStoreOfferByTagsMessage::category>(), Field<&GetStoreOfferByTagsMessage::slot>());
    }
};
struct GetStoreOfferByTagsMessageResponse {
    // Empty is a regular outcome and has to be checked for before use; it isn't the same as a
    // StoreOffer with default members.
    std::optional<StoreOffer> Offer;
    static constexpr auto Fields() { return FieldList(Field("offer", &GetStoreOfferByTagsMessageResponse::Offer)); }
};

}  // namespace Vantrell::Game
