/*
 * Shows what a product costs in coins, gems and sparks, and buys it. ButtonsBuyGameplay::Refresh
 * turns one product id into up to three ids of products that buy it, and each button shows the
 * quote of its own or is switched off. A tap works that id out again and goes through Buy, which
 * checks the funds, sends the purchase and puts the buttons to sleep until its end refreshes them.
 * ButtonBuyWithCurrency keeps the last price it was given, and makes its look and its shortfall
 * message from that.
 */
#include "ui/buying/buy_buttons.h"

#include "app/online/social_server.h"
#include "foundation/log.h"
#include "model/items/inventory.h"
#include "model/items/item_kinds.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/objects/object_fields.h"
#include "simulation/player_data/item_terms.h"
#include "ui/buying/cost_currency.h"
#include "ui/buying/quote.h"
#include "widgets/button/qelm_button.h"
#include "widgets/popups/popup_factory.h"

namespace Vantrell::Game {

namespace {

constexpr int noProduct = -1;

// Something consumable can be bought again however many the player has; other products only until
// they are owned.
bool IsStillToBuy(int productId) {
    const Product* product = StoreConfiguration::GetProduct(productId);
    return product && (product->Consumable || !Storage::Inventory->HasItem(productId)) && !product->PreOwned &&
           !product->ExcludeFromOffers;
}

// Lets an id through only if its product exists and is priced in this currency. A product priced
// in gems gives its id for gems and noProduct for coins, which is what switches its coin button
// off.
int IfPricedIn(int currency, int productId) {
    const Product* product = StoreConfiguration::GetProduct(productId);
    return product && product->Currency == currency ? productId : noProduct;
}

}  // namespace

const ObjectType<ButtonBuyWithCurrency> ButtonBuyWithCurrency::Type{
    "ButtonBuyWithCurrency",
    Required<&ButtonBuyWithCurrency::_costCurrency>(),
    Operation<&ButtonBuyWithCurrency::TellShortfall>(),
};
const ObjectType<ButtonsBuyGameplay> ButtonsBuyGameplay::Type{
    "ButtonsBuyGameplay",
    Required<&ButtonsBuyGameplay::_buyWithCoins>(),
    Required<&ButtonsBuyGameplay::_buyWithGems>(),
    Required<&ButtonsBuyGameplay::_buyWithPPs>(),
    Field<&ButtonsBuyGameplay::_onSuccessfullyPurchasedProduct>(),
    Operation<&ButtonsBuyGameplay::OnBuyGameplayWithCoins>(),
    Operation<&ButtonsBuyGameplay::OnBuyGameplayWithGems>(),
    Operation<&ButtonsBuyGameplay::OnBuyGameplayWithPPs>(),
};

// One button

void ButtonBuyWithCurrency::SetStateInformation(int productId, int amount) {
    const std::optional<Quote> quote = Quote::For(productId, amount);
    if (!quote) return Core::Log::Loggers::Scene.Warn("ButtonBuyWithCurrency uses a invalid productId. {0}", productId);
    // The overload called below doesn't take the sale, so it is stored first for
    // SetupCurrencyButton to read.
    _onSale = quote->IsOnSale();
    _priceBeforeSale = quote->PriceBeforeSale;
    SetStateInformation(quote->Currency, quote->Price, CanAfford(quote->Currency, quote->Price), amount);
}

void ButtonBuyWithCurrency::SetStateInformation(int currencyType, int price, bool affordable, int /*amount*/) {
    _currency = currencyType;
    _price = price;
    _affordable = affordable;
    // Has to come before the price is drawn: ShowAffordable asks the button whether it is awake to
    // choose the colour.
    SetButtonInteractivity();
    SetupCurrencyButton();
}

void ButtonBuyWithCurrency::SetButtonInteractivity() {
    if (auto* button = GetComponent<QelmButton>()) button->SetIsInteractable(_affordable || _currency == Items::Gems);
}

void ButtonBuyWithCurrency::SetupCurrencyButton() {
    _costCurrency->SetCost(_price, _affordable, _currency, _onSale, _priceBeforeSale);
}

void ButtonBuyWithCurrency::SetNonInteractive() {
    if (auto* button = GetComponent<QelmButton>()) button->SetIsInteractable(false);
}

void ButtonBuyWithCurrency::TellShortfall() {
    // Counted at the tap, from the balance of that moment: a price of 500 with 420 in the purse
    // leaves 80.
    const int missing = _price - Storage::Inventory->GetItemCount(_currency);
    if (missing <= 0) return;  // it sleeps while something is being bought
    PopupBubble* bubble = PopupFactory::CreateFor(*GetObject(), {.Description = "SHOP/TOP_OFF_SHORT"});
    if (!bubble) return;
    bubble->SetDescriptionParams({{"AMOUNT", std::to_string(missing)}, {"CURRENCY", NameTermOf(_currency)}});
    bubble->ShowAt(GetObject());
}

// The three

void ButtonsBuyGameplay::OnCreate() {
    for (const int currency : {Items::Coins, Items::Gems, Items::Sparks}) {
        _purse.push_back(Storage::Inventory->GetTrackedItem(currency).OnChangedEvent.Subscribe([this](int) {
            // The id is 0 until the first Refresh, and until then there is nothing to redraw.
            if (_productId > 0) Refresh(_productId);
        }));
    }
}

void ButtonsBuyGameplay::Refresh(int productId) {
    _productId = productId;
    const auto offer = [&](ButtonBuyWithCurrency& button, int wayToBuy) {
        // Ownership is asked of the product itself, the price of the product that buys it. For an
        // animal these are two ids, and owning the animal switches off all three buttons.
        const bool isOffered = IsStillToBuy(productId) && wayToBuy != noProduct;
        button.GetObject()->SetActive(isOffered);
        if (isOffered) button.SetStateInformation(wayToBuy, 1);
    };
    offer(*_buyWithCoins, GetCoinProductId(productId));
    offer(*_buyWithGems, GetGemProductId(productId));
    offer(*_buyWithPPs, GetPowerPointProductId(productId));
    // Setting the prices has just woken the buttons. A balance that changes during a purchase
    // leads here too, and mustn't let the player send a second one.
    if (_purchase.IsPending()) SetAllButtonsNonInteractive();
}

// Animals and powerups are bought through separate products with ids of their own; anything else
// is bought as itself.
int ButtonsBuyGameplay::GetCoinProductId(int productId) {
    return IfPricedIn(Items::Coins, ItemKinds::IsAnimal(productId)    ? ItemKinds::GetAnimalBuyWithCoinsId(productId)
                                    : ItemKinds::IsPowerup(productId) ? ItemKinds::GetPowerupBuyWithCoinsId(productId)
                                                                      : productId);
}

int ButtonsBuyGameplay::GetGemProductId(int productId) {
    return IfPricedIn(Items::Gems, ItemKinds::IsAnimal(productId)    ? ItemKinds::GetAnimalBuyWithGemsId(productId)
                                   : ItemKinds::IsPowerup(productId) ? ItemKinds::GetPowerupBuyWithGemsId(productId)
                                                                     : productId);
}

// Sparks have no such separate products: the product must be purchasable and priced in sparks
// itself.
int ButtonsBuyGameplay::GetPowerPointProductId(int productId) {
    return StoreConfiguration::IsPurchasable(productId) ? IfPricedIn(Items::Sparks, productId) : noProduct;
}

void ButtonsBuyGameplay::OnBuyGameplayWithCoins() { Buy(GetCoinProductId(_productId)); }

void ButtonsBuyGameplay::OnBuyGameplayWithGems() { Buy(GetGemProductId(_productId)); }

void ButtonsBuyGameplay::OnBuyGameplayWithPPs() { Buy(GetPowerPointProductId(_productId)); }

void ButtonsBuyGameplay::Buy(int productId) {
    const std::optional<Quote> quote = Quote::For(productId);
    if (!quote) return;
    // The gem button stays awake without the funds, so a tap on it goes through EnsureFunds, which
    // can lead to the top-off. The other currencies just stop here.
    const auto canPay = quote->Currency == Items::Gems ? EnsureFunds : CanAfford;
    if (!canPay(quote->Currency, quote->Price)) return;

    // The id is copied when the purchase is sent, since another product may be shown by the time
    // it ends. The buttons then refresh for the one on show, while the event names the one that
    // was bought.
    const auto onEnd = [this, wanted = _productId](PurchaseOutcome outcome) {
        Refresh(_productId);
        if (outcome == PurchaseOutcome::Bought) _onSuccessfullyPurchasedProduct.Raise(wanted);
    };
    if (_purchase.Send(quote->Purchase, onEnd)) SetAllButtonsNonInteractive();
}

void ButtonsBuyGameplay::SetAllButtonsNonInteractive() {
    for (const auto& button : {_buyWithCoins, _buyWithGems, _buyWithPPs}) button->SetNonInteractive();
}

}  // namespace Vantrell::Game
