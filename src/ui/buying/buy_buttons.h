// Buttons with a price on them. One alone (Buying/Button) only shows the price, and its owner does the buying. The
// three for coins, gems and sparks (Buying/Buttons) buy an animal, a powerup or another product by themselves.
// A price in gems can always be tapped, and leads to the top-off when the player is short; others go to sleep, and tell
// what is missing at a tap.
#pragma once

#include "app/online/purchase_guard.h"
#include "platform/objects/authored_event.h"
#include "platform/objects/component.h"

namespace Vantrell::Game {

class CostCurrency;

class ButtonBuyWithCurrency final : public Component {
public:
    static const ObjectType<ButtonBuyWithCurrency> Type;

    void SetStateInformation(int productId, int amount);  // shows their Quote
    void SetStateInformation(int currencyType, int price, bool affordable, int amount);
    void SetButtonInteractivity();
    void SetupCurrencyButton();
    void SetNonInteractive();  // until the next of the above
    void TellShortfall();

private:
    Ref<CostCurrency> _costCurrency;

    int _currency = 0;
    int _price = 0, _priceBeforeSale = 0;
    bool _affordable = false, _onSale = false;
};

class ButtonsBuyGameplay final : public Component {
public:
    static const ObjectType<ButtonsBuyGameplay> Type;

    void Refresh(int productId);  // no button shows for what can't be bought

    void OnBuyGameplayWithCoins();
    void OnBuyGameplayWithGems();
    void OnBuyGameplayWithPPs();
    void SetAllButtonsNonInteractive();

    // The products that buy it; -1 where there is none.
    static int GetCoinProductId(int productId);
    static int GetGemProductId(int productId);
    static int GetPowerPointProductId(int productId);

private:
    void OnCreate() override;
    void Buy(int productId);

    Ref<ButtonBuyWithCurrency> _buyWithCoins, _buyWithGems, _buyWithPPs;
    AuthoredEvent<int> _onSuccessfullyPurchasedProduct;

    int _productId = 0;
    PurchaseGuard _purchase;
    std::vector<Subscription> _purse;
};

}  // namespace Vantrell::Game
