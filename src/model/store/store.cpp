/*
 * Holds the player's offers and answers questions about them. SetOffers replaces the full list and
 * fills the sections from it; AddOffer later extends the sections only. The questions scan the
 * full list, while the seen and unseen ids come from the sections, so UpdateSeenOffers has to run
 * after the sections change. For a purchase, SetOfferPurchased uses up a charge and
 * OnPurchaseOffer tells the listeners.
 */
#include "model/store/store.h"

#include <algorithm>
#include <set>

#include "foundation/collections/compare_sort.h"
#include "foundation/collections/lists.h"
#include "model/items/inventory.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"

namespace Vantrell::Game {

namespace {

using Offer = Store::Offer;
using Utils::Extensions::Contains;

// An offer with no contents passes, as there is nothing unknown in it.
bool IsKnown(const Offer& offer) {
    if (!offer || !offer->Product) return false;
    const ItemCounts& contents = offer->Product->Contents;
    return std::all_of(contents.begin(), contents.end(),
                       [](const auto& content) { return StoreConfiguration::GetProduct(content.first); });
}

std::vector<Offer> Where(std::vector<Offer> offers, auto&& isWanted) {
    std::erase_if(offers, [&](const Offer& offer) { return !std::invoke(isWanted, *offer); });
    return offers;
}

std::vector<std::string> IdsOf(const std::vector<Offer>& offers) {
    std::vector<std::string> ids;
    for (const Offer& offer : offers) ids.push_back(offer->Id);
    return ids;
}

// Compares rarity first and price second, so rarity 3 at 100 comes before rarity 2 at 900. Offers
// without a first content compare below the others and go last; equals keep the order they came
// in.
std::vector<Offer> BestFirst(std::vector<Offer> offers) {
    const auto worth = [](const Offer& offer) {
        const Product* item = offer->FirstContent();
        return item ? std::optional(std::pair(item->Rarity, item->Price)) : std::nullopt;
    };
    std::stable_sort(offers.begin(), offers.end(), [&](const Offer& a, const Offer& b) { return worth(a) > worth(b); });
    return offers;
}

// Moves one deal per prefix to the front, in the order of the prefixes, and leaves the rest in
// their order. From x, ad-1, free-1 it first makes free-1, x, ad-1 and then free-1, ad-1, x. A
// prefix without a deal takes no place.
std::vector<Offer> FixedSlotsFirst(std::vector<Offer> deals) {
    auto next = deals.begin();
    for (const std::string_view prefix : {"free-1", "ad-1", "ad-2", "animalExperience-1"}) {
        const auto deal =
            std::find_if(next, deals.end(), [&](const Offer& deal) { return deal->Slot.starts_with(prefix); });
        if (deal != deals.end()) std::rotate(next++, deal, deal + 1);
    }
    return deals;
}

}  // namespace

void Store::SetOffers(std::vector<Offer> offers) {
    // Must come first, because the lines below dereference each offer, and
    // TryGetOfferFromProductId its product.
    std::erase_if(offers, std::not_fn(IsKnown));
    Utils::Extensions::SortByComparison(offers, [](const Offer& a, const Offer& b) { return a->CompareTo(*b); });
    Offers = std::move(offers);
    Accessories.ChangeTo(BestFirst(Where(Offers, &StoreOffer::IsAccessory)));
    DailyDeals.ChangeTo(FixedSlotsFirst(Where(Offers, &StoreOffer::IsDailyDeal)));
    MainMenuDeals.ChangeTo(Where(Offers, &StoreOffer::IsMainMenuDeal));
    Skins.ChangeTo(Where(Offers, &StoreOffer::IsSkin));
    Animals.ChangeTo(Where(Offers, &StoreOffer::IsAnimal));
    _claimableFreeOffers.ChangeTo(IdsOf(Where(Offers, IsFreeClaimableOffer)));
}

void Store::AddOffer(const Offer& offer) {
    if (!offer || !offer->Product) return;
    const auto addTo = [&](Utils::CallbackList<Offer>& section) {
        // Compares the offers themselves, not the pointers, so an equal copy isn't listed twice.
        if (!section.Contains([&](const Offer& other) { return *other == *offer; })) section.Add(offer);
    };
    if (offer->IsDailyDeal()) addTo(DailyDeals);
    if (offer->IsAccessory()) addTo(Accessories);
    if (offer->IsSkin()) addTo(Skins);
    if (offer->IsAnimal()) addTo(Animals);
}

void Store::AddOffers(const std::vector<Offer>& offers) {
    for (const Offer& offer : offers) AddOffer(offer);
}

Offer Store::TryGetOffer(std::string_view offerId) const {
    return TryGetOffer([&](const StoreOffer& offer) { return offer.Id == offerId; });
}

Offer Store::TryGetOfferFromProductId(int productId) const {
    return TryGetOffer([&](const StoreOffer& offer) { return offer.Product->ProductId == productId; });
}

Offer Store::TryGetOfferInSlot(std::string_view slot) const {
    return TryGetOffer([&](const StoreOffer& offer) { return offer.Slot == slot; });
}

std::vector<Offer> Store::TryGetOffersInCategory(std::span<const std::string> categories) const {
    return Where(Offers, [&](const StoreOffer& offer) { return Contains(categories, offer.Category); });
}

bool Store::HasAnyOfferExpired() const { return TryGetOffer(std::mem_fn(&StoreOffer::HasExpired)) != nullptr; }

bool Store::HasAnyAvailableAdOffers() const {
    return TryGetOffer([](const StoreOffer& offer) { return offer.BehindAd && !offer.Purchased(); }) != nullptr;
}

bool Store::HasEveryPowerup() {
    return std::ranges::all_of(StoreConfiguration::GetProducts(ProductKind::Powerup), [](const Product* powerup) {
        return !powerup->IsForSale() || Storage::Inventory->HasItem(powerup->ProductId);
    });
}

// Nothing to pay comes in two forms, IsFree or a first cost of 0. An offer that is bought or
// behind an ad isn't claimable in either.
bool Store::IsFreeClaimableOffer(const StoreOffer& offer) {
    if (!offer.Product || offer.Purchased() || offer.BehindAd) return false;
    return offer.IsFree() || offer.Product->Costs->begin()->second == 0;
}

// An offer that is in two sections comes twice.
std::vector<Offer> Store::InTheShop() const {
    std::vector<Offer> offers;
    for (const auto* section : {&Accessories, &DailyDeals, &Skins, &Animals})
        offers.insert(offers.end(), section->begin(), section->end());
    return offers;
}

// The stored ids are read on first use; from then on this list is the one that counts, and
// SaveSeenOffers writes it back.
Store::OfferIds& Store::GetSeenOffers() {
    if (!_seenOffers) _seenOffers.emplace(_storedSeenOffers.Value());
    return *_seenOffers;
}

void Store::MarkOffersAsSeen() {
    GetSeenOffers().ClearWith(IdsOf(InTheShop()));
    UpdateUnseenOffers();
    SaveSeenOffers();
}

// With A and B seen and B and C in the shop, B stays seen and C is unseen. A is forgotten, so it
// would count as new on its return.
void Store::UpdateSeenOffers() {
    const std::vector<std::string> offered = IdsOf(InTheShop());
    GetSeenOffers().RemoveAll([&](const std::string& id) { return !Contains(offered, id); });
    UpdateUnseenOffers();
    SaveSeenOffers();
}

void Store::UpdateUnseenOffers() {
    _unseenOffers.ChangeTo(
        IdsOf(Where(InTheShop(), [&](const StoreOffer& offer) { return !GetSeenOffers().Contains(offer.Id); })));
}

void Store::OnPurchaseOffer(const Offer& offer) {
    const Offer bought = offer;  // a handler may take it out of its list
    OnOfferUpdate.Raise(bought);
    Storage::Store->TryRemoveFreeOfferFromClaimable(*bought);
}

void Store::TryRemoveFreeOfferFromClaimable(const StoreOffer& offer) {
    _claimableFreeOffers.Remove([&](const std::string& id) { return id == offer.Id; });
}

void Store::SetOfferPurchased(std::string_view offerId) {
    std::set<Offer> charged;  // two sections may show the same one
    for (const Offer& offer : InTheShop()) {
        if (offer->Id == offerId && charged.insert(offer).second) offer->DecrementCharges();
    }
    // The seen ids haven't changed, but their listeners have to hear of the used charge.
    GetSeenOffers().ForceNotifyChanged();
}

}  // namespace Vantrell::Game
