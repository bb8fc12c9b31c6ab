#include "ui/buying/quote.h"

#include "model/messages/purchases.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"

namespace Vantrell::Game {

namespace {

bool LowersPrice(const StoreOffer& offer, const Product& product) {
    return offer.Product->ProductId == product.ProductId && !offer.BehindAd && !offer.Purchased() &&
           !offer.HasExpired() && offer.Product->Currency == product.Currency && offer.Product->Price < product.Price;
}

}  // namespace

Store::Offer FindSaleOf(const Product& product) {
    return Storage::Store->TryGetOffer([&](const StoreOffer& offer) { return LowersPrice(offer, product); });
}

std::optional<Quote> Quote::For(int productId, int amount) {
    const Product* product = StoreConfiguration::GetProduct(productId);
    if (!product) return {};

    // An offer's price only holds for who buys the offer, and that can't be had several times in one request.
    const Store::Offer sale = FindSaleOf(*product);
    if (sale && amount == 1)
        return Quote{product->Currency, sale->Product->Price, product->Price, PurchaseStoreOfferRequest{sale->Id}};
    const int price = product->Price * amount;
    return Quote{product->Currency, price, price, PurchaseItemRequest{productId, amount}};
}

}  // namespace Vantrell::Game
