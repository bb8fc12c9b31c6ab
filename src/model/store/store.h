// The offers that the server makes this player, sorted into the shop's sections. The device remembers which of them the
// player has seen. The lists share their offers, so a purchase shows in all of them.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/collections/callback_list.h"
#include "model/preference.h"
#include "model/store/store_offer.h"

namespace Vantrell::Game {

class Store {
public:
    using Offer = std::shared_ptr<StoreOffer>;
    using OfferIds = Utils::CallbackList<std::string>;

    static inline Event<Offer> OnOfferUpdate;  // was bought

    // All offers. Those without a product, or with something that the catalogue doesn't know, are dropped.
    void SetOffers(std::vector<Offer> offers);
    // Further ones, for the sections alone: no question below finds them.
    void AddOffer(const Offer& offer);
    void AddOffers(const std::vector<Offer>& offers);

    // The first that fits; null when there is none.
    Offer TryGetOffer(std::predicate<const StoreOffer&> auto&& fits) const {
        for (const Offer& offer : Offers) {
            if (fits(*offer)) return offer;
        }
        return nullptr;
    }
    Offer TryGetOffer(std::string_view offerId) const;
    Offer TryGetOfferFromProductId(int productId) const;
    Offer TryGetOfferInSlot(std::string_view slot) const;
    std::vector<Offer> TryGetOffersInCategory(std::span<const std::string> categories) const;

    bool HasAnyOfferExpired() const;
    bool HasAnyAvailableAdOffers() const;
    static bool HasEveryPowerup();  // of those that are for sale
    static bool IsFreeClaimableOffer(const StoreOffer& offer);
    OfferIds& GetClaimableFreeOffers() { return _claimableFreeOffers; }

    // Deals of the main menu are neither seen nor unseen.
    OfferIds& GetSeenOffers();
    OfferIds& GetUnseenOffers() { return _unseenOffers; }
    void MarkOffersAsSeen();
    void UpdateSeenOffers();  // forgets those that are gone
    void UpdateUnseenOffers();
    void SaveSeenOffers() { _storedSeenOffers.SetAndSave(GetSeenOffers().ToArray()); }

    static void OnPurchaseOffer(const Offer& offer);  // after its charge is used
    void TryRemoveFreeOfferFromClaimable(const StoreOffer& offer);
    void SetOfferPurchased(std::string_view offerId);  // uses a charge

    std::vector<Offer> Offers;               // as StoreOffer::CompareTo orders them
    Utils::CallbackList<Offer> Accessories;  // the rarest first, then the dearest
    Utils::CallbackList<Offer> DailyDeals;   // those with a fixed place first
    Utils::CallbackList<Offer> MainMenuDeals;
    Utils::CallbackList<Offer> Skins;
    Utils::CallbackList<Offer> Animals;

private:
    std::vector<Offer> InTheShop() const;

    Preference<std::vector<std::string>> _storedSeenOffers{"SeenOfferIds"};
    std::optional<OfferIds> _seenOffers;
    OfferIds _unseenOffers;
    OfferIds _claimableFreeOffers;
};

}  // namespace Vantrell::Game
