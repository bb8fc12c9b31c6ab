/*
 * Tells whether an offer can still be had, which shop section shows it and how it sorts among
 * others. Time is measured against the current Clock, and sections and items are looked up in the
 * store configuration at each call, so the answers can change while the offer stays the same.
 */
#include "model/store/store_offer.h"

#include <algorithm>

#include "foundation/json/read_json.h"
#include "foundation/log.h"
#include "foundation/time/clock.h"
#include "model/store/store_configuration.h"

namespace Vantrell::Game {

namespace {

template <class T>
int Compare(const T& a, const T& b) {
    return a < b ? -1 : b < a ? 1 : 0;
}

TimeSpan TimeUntil(int64_t unixMilliseconds) {
    return DateTime::FromUnixMilliseconds(unixMilliseconds) - Current<Clock>().UtcNow();
}

}  // namespace

void StoreOffer::DecrementCharges() {
    if (Purchased()) {
        Core::Log::Loggers::System.Error("Trying to decrement offer chargesLeft when it is <= 0, offerId: {0}", Id);
    } else if (ChargesLeft) {
        // From 1 this leaves 0, at which Purchased turns true; an offer without a count never runs
        // out.
        --*ChargesLeft;
    }
}

bool StoreOffer::HasExpired() const { return ValidTo != 0 && TimeUntil(ValidTo) < TimeSpan(); }

int64_t StoreOffer::GetSecondsRemaining() const {
    // The cast drops the fraction, so 0 can mean less than a second on either side of the end, as
    // well as no end at all.
    return ValidTo == 0 ? 0 : static_cast<int64_t>(TimeUntil(ValidTo).TotalSeconds());
}

bool StoreOffer::IsOffer(std::string_view category) const {
    const auto* section = Config::Store().ShopCategoryConfig.TryGetOfferCategoryConfig(category);
    return section && IsType(section->TypesToShow);
}

bool StoreOffer::IsType(std::span<const std::string> types) const {
    return !Category.empty() && std::any_of(types.begin(), types.end(), [&](const std::string& type) {
        return Json::EqualInAnyCase(type, Category);
    });
}

const Product* StoreOffer::FirstContent() const {
    const auto id = FirstContentId();
    return id ? StoreConfiguration::GetProduct(*id) : nullptr;
}

int StoreOffer::CompareTo(const StoreOffer& other) const {
    if (Category != other.Category) return Compare(Category, other.Category);
    if (IsFree() != other.IsFree()) return IsFree() ? -1 : 1;
    if (IsFree() && BehindAd != other.BehindAd) return BehindAd ? 1 : -1;
    if (!FirstContentId() || !other.FirstContentId()) return 0;
    // Both are free and behind a video by now, so the item id alone decides.
    if (IsFree() && BehindAd) return Compare(FirstContentId(), other.FirstContentId());

    const Game::Product *mine = FirstContent(), *theirs = other.FirstContent();
    if (!mine || !theirs) return 0;
    // Rarity goes first and price only breaks ties: rarity 1 at 900 comes before rarity 2 at 100.
    // Both figures are those of the catalogue's item, not the offer's own.
    return Compare(std::pair(mine->Rarity, mine->Price), std::pair(theirs->Rarity, theirs->Price));
}

std::string StoreOffer::ToString() const {
    if (Category.empty() && Slot.empty()) return "StoreOffer has no Category or Slot.\n" + Id;
    return Category + " [" + Slot + "]";
}

}  // namespace Vantrell::Game
