/*
 * Names states of the shop and gives for each a function that brings a fresh game there. Most of
 * them go through AtStall, which signs in, opens the shop at a stall and taps its way on. Some
 * names are also used in ways_test.cpp, so renaming one here breaks its case there.
 */
#include "shoppers.h"
#include "support/screens/previews.h"

namespace Vantrell::Game {

namespace {

// The closure is called after this function has returned, so it copies the stall, the taps and the
// coins. The paths themselves are plain pointers and have to be string literals.
auto AtStall(ShopScrollTarget stall, std::vector<const char*> taps = {}, int coins = 1840) {
    return [=](TestGame& game) {
        SignInShopper(game, coins);
        OpenShop(game, stall);
        // Each tap settles before the next, because a later path such as Preview/Buy belongs to
        // what the earlier tap has opened.
        for (const char* path : taps) game.TapAndSettle(path);
    };
}

// With 180 coins, the hat at 400 is 220 short, which is why buying it leads to the top-off.
const Previews shopPreviews{
    {"Shop/Today",
     [](TestGame& game) {
         SignInShopper(game);
         Storage::Account->SetIsOnboardingStepCompleted(OnboardingSetting::ClaimFreeOfferInShop, false);
         OpenMenu(game);
         OpenShop(game);
     }},
    {"Shop/SoldOut",
     [](TestGame& game) {
         SignInShopper(game, 9'999'999, 99'999);
         std::vector<StoreOffer> offers = UsualOffers();
         // Has to happen before Stock, which stores copies of the offers.
         for (StoreOffer& offer : offers) offer.ChargesLeft = 0;
         Stock(offers);
         Storage::Progression->DailyGemBankState->Claimed = true;
         OpenShop(game);
     }},
    {"Shop/Animals", AtStall(ShopScrollTarget::Skins)},
    {"Shop/Baskets", AtStall(ShopScrollTarget::PawTokenDoubler)},
    {"Shop/Gems", AtStall(ShopScrollTarget::Gems)},
    {"Shop/TryingOn", AtStall(ShopScrollTarget::Accessories, {"accessories-1"})},
    {"Shop/Basket", AtStall(ShopScrollTarget::Offers, {"baskets2"})},
    {"Shop/Pack", AtStall(ShopScrollTarget::Coins, {"coins3"})},
    {"Shop/TopOff", AtStall(ShopScrollTarget::Accessories, {"accessories-1", "Preview/Buy"}, 180)},
    {"Shop/WaysToEarn", AtStall(ShopScrollTarget::Skins, {"skins-1", "Preview/Buy"}, 180)},
};

}  // namespace

}  // namespace Vantrell::Game
