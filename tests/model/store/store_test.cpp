/*
 * Feeds offers written as JSON into the shared Store and checks how it sorts them, which it drops,
 * what it remembers between sessions and how charges and expiry are counted. Offers go in through
 * SetOffers or AddOffers, after which they are read back by section, by id or as lists of
 * claimable and unseen ids. Each test starts from a new SmallEconomy, which also holds the
 * preferences, log and clock that the later tests steer.
 */
#include "model/store/store.h"

#include <gmock/gmock.h>

#include "foundation/time/clock.h"
#include "support/small_economy.h"

namespace Vantrell::Game {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

std::vector<Store::Offer> ReadOffers(std::string_view json) {
    return ReadJson<std::vector<Store::Offer>>(json, "test");
}

// Dereferences each offer, so the section must hold no null. An offer without an id gives an empty
// piece, which shows as a stray space in the result.
std::string Ids(const auto& offers) {
    return Utils::Extensions::ToSv(offers, " ", [](const Store::Offer& offer) { return offer->Id; });
}

TEST(Store, SortsOffersIntoItsSections) {
    SmallEconomy model;
    Store& store = *Storage::Store;
    store.SetOffers(ReadOffers(R"([
        {"_id": "epic", "category": "skins", "product": {"contents": {"2002": 1}, "costs": {"101": 1}}},
        {"_id": "rare", "category": "skins", "product": {"contents": {"2001": 1}, "costs": {"101": 9}}},
        {"_id": "video", "category": "skins", "behindAd": true, "product": {"contents": {"2001": 1}}},
        {"_id": "gift", "category": "skins", "product": {"contents": {"2002": 1}}},
        {"_id": "plain", "category": "accessories", "product": {"contents": {"3002": 1}, "costs": {"101": 0}}},
        {"_id": "boots", "category": "accessories", "product": {"contents": {"6001": 1}, "costs": {"101": 5}}},
        {"_id": "hat", "category": "accessories", "product": {"contents": {"3001": 1}, "costs": {"101": 5}}},
        {"_id": "other", "category": "dailyDeals", "slot": "x", "chargesLeft": 0, "product": {}},
        {"_id": "ad", "category": "dailyDeals", "slot": "ad-1b", "behindAd": true, "product": {}},
        {"_id": "free", "category": "dailyDeals", "slot": "free-1", "product": {"costs": {"102": 1}}},
        {"_id": "banner", "category": "main-menu", "product": {"productId": 77, "costs": {"102": 1}}}])"));

    // The input order is deliberately different. Among the skins the free one leads, then the one
    // behind an ad, then the paid ones, where rare at 9 comes before epic at 1.
    EXPECT_EQ(Ids(store.Skins), "gift video rare epic");
    EXPECT_EQ(Ids(store.Accessories), "hat boots plain");
    EXPECT_EQ(Ids(store.DailyDeals), "free ad other");
    EXPECT_EQ(store.TryGetOfferFromProductId(77), store.MainMenuDeals[0]);
    // A cost of 0 counts as free, so plain is claimable. The offers behind ads are not, nor is the
    // one with no charges left, nor the deal whose slot says free but which costs 1.
    EXPECT_THAT(store.GetClaimableFreeOffers().GetItems(), ElementsAre("plain", "gift"));
}

TEST(Store, SurvivesOffersOfWhichLittleIsKnown) {
    SmallEconomy model;
    std::vector<Store::Offer> offers;
    for (int round = 0; round < 10; ++round) {
        const auto more = ReadOffers(R"([null, {"category": "accessories"},
            {"category": "accessories", "product": {"contents": {"3001": 1, "3999": 1}}},
            {"_id": "empty", "category": "accessories", "product": {"costs": {"101": 1}}},
            {"_id": "hat", "category": "accessories", "product": {"contents": {"3001": 1}, "costs": {"101": 1}}},
            {"_id": "video", "category": "accessories", "behindAd": true, "product": {}},
            {"_id": "plain", "category": "accessories", "product": {"contents": {"3002": 1}, "costs": {"101": 1}}}])");
        offers.insert(offers.end(), more.begin(), more.end());
    }
    Store& store = *Storage::Store;
    store.SetOffers(offers);
    // Each round holds six accessories and a null, so 60 accessories go in and SetOffers keeps 40
    // of them.
    EXPECT_EQ(store.Accessories.Count(), 40);
    EXPECT_EQ(store.Accessories[9]->Id, "hat");
    EXPECT_EQ(store.Accessories[19]->Id, "plain");
    EXPECT_FALSE(store.TryGetOffer("empty")->ToShowInShop());

    store.SetOffers({});
    store.AddOffers(offers);
    // AddOffers takes an id only once, so ten rounds shrink to five offers. The two without an id
    // share the empty one, hence the leading space.
    EXPECT_EQ(Ids(store.Accessories), " empty hat video plain");
}

TEST(Store, RemembersSeenOffersForAsLongAsTheyLast) {
    SmallEconomy model;
    // A stored list that can't be parsed must count as empty and leave a line in the log, not stop
    // the login.
    model.Preferences.SetString("SeenOfferIds", "[broken");
    const auto logIn = [&](std::string_view first) {
        model.Restart();
        auto offers =
            ReadOffers(R"([{"category": "skins", "product": {}}, {"_id": "b", "category": "animals", "product": {}}])");
        // The first offer has no id in the JSON because each login chooses it here.
        offers[0]->Id = first;
        Storage::Store->SetOffers(offers);
        Storage::Store->UpdateSeenOffers();
        return Storage::Store->GetUnseenOffers().ToArray();
    };
    EXPECT_THAT(logIn("a"), ElementsAre("a", "b"));
    EXPECT_THAT(model.Log.Lines().back(), HasSubstr("SeenOfferIds"));
    Storage::Store->MarkOffersAsSeen();
    EXPECT_THAT(logIn("a"), IsEmpty());
    EXPECT_THAT(logIn("c"), ElementsAre("c"));
    // The login with c dropped a from the remembered ids, as it was no longer on offer, so a is
    // new again. The id b was on offer throughout and stays seen.
    EXPECT_THAT(logIn("a"), ElementsAre("a"));
}

TEST(Store, APurchaseUsesOneChargeThoughTwoSectionsShowTheOffer) {
    SmallEconomy model;
    model.Log.Allow({"chargesLeft"});
    Store& store = *Storage::Store;
    store.SetOffers(ReadOffers(R"([{"_id": "a", "category": "both", "chargesLeft": 2, "product": {}}])"));
    const Store::Offer offer = store.TryGetOffer("a");
    // Were a charge taken for each section, both would be gone and the offer would already count
    // as purchased.
    store.SetOfferPurchased("a");
    EXPECT_FALSE(offer->Purchased());

    // One charge is left, so the second decrement and the purchase after it find none. The count
    // has to stop at 0 and not go negative.
    offer->DecrementCharges();
    offer->DecrementCharges();
    Store::OnPurchaseOffer(offer);
    EXPECT_EQ(offer->ChargesLeft, 0);
    EXPECT_THAT(store.GetClaimableFreeOffers().GetItems(), IsEmpty());

    // ValidTo is in milliseconds: 1500 ms leave 1 whole second, the fraction being cut off.
    offer->ValidTo = UnixNow() + 1500;
    EXPECT_EQ(offer->GetSecondsRemaining(), 1);
    model.Clock.Advance(TimeSpan::FromSeconds(2));
    EXPECT_TRUE(store.HasAnyOfferExpired());
}

}  // namespace

}  // namespace Vantrell::Game
