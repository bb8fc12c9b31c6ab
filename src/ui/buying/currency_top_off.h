// Offers the pack that makes up for what the player lacks. No screen has to carry it: whoever finds the purse too light
// calls EnsureFunds (purchase_guard.h), and it opens over the screen in front (Buying/TopOff). There is one at a time.
// A pack that the player can't pay for either leads on to a pack of that currency; where that wouldn't help, the
// top-off shows the ways to earn instead.
#pragma once

#include <vector>

#include "app/online/purchase_guard.h"
#include "platform/frame/routine.h"
#include "platform/objects/component.h"

namespace Vantrell {
class LocalizedText;
}

namespace Vantrell::Game {

class CostCurrency;
class ItemElement;
class PopupWindow;
class QelmButton;
struct Product;

class CurrencyTopOff final : public Component {
public:
    static const ObjectType<CurrencyTopOff> Type;

    // A pack was bought, the reward screen has shown it, and the top-off is gone.
    static inline Event<> OnCurrencyTopOffPurchaseCompleted;

    static void OnInsufficientFunds(int currency, int price);  // the whole price
    // The cheapest that holds enough, or else the dearest; null for a currency without packs.
    static const Product* TryGetTopOffCurrencyProduct(int currencyType, int requiredAmount);
    static bool IsTopOffActive();
    static void ForceHideAll();

    void OnClick();
    void Hide();
    void ForceHide();
    void OnClosed();  // its window is out of sight

    // Each leaves the screens that lie over the main menu.
    void GoToGifts();
    void GoToRaces();
    void GoToRoad();

private:
    void Show(const Product& pack, int currency, int missing);
    void ShowPack(const Product& pack);
    void ShowPrice();
    Routine PlayPurchaseSuccessful();

    Ref<PopupWindow> _window;
    Ref<ItemElement> _itemElement;
    Ref<SceneObject> _offer, _waysToEarn;  // one of them shows
    std::vector<Ref<LocalizedText>> _shortfall;
    Ref<LocalizedText> _advice;
    Ref<QelmButton> _button;
    Ref<CostCurrency> _price;

    int _productId = 0;
    bool _active = false;  // its button works
    bool _isCompleted = false;
    PurchaseGuard _purchase;
};

// For the game's start: while this lasts, a lack of funds brings the top-off up.
[[nodiscard]] Subscription ConnectTopOffToModel();

}  // namespace Vantrell::Game
