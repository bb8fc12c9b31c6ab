/*
 * Offers a pack of the currency that the player is short of, over the screen in front, and buys
 * it. OnInsufficientFunds picks the pack and finds or makes the one top-off, and Show puts up
 * either the offer or the ways to earn. OnClick sends the purchase; after a success a routine
 * waits for the reward screen to go and closes the window. OnClosed then removes the object and
 * reports the purchase. The static functions share the reference in TheTopOff, which is null while
 * none is up.
 */
#include "ui/buying/currency_top_off.h"

#include <climits>

#include "app/screens/base_scene.h"
#include "app/screens/scene_manager.h"
#include "model/items/inventory.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"
#include "simulation/player_data/item_terms.h"
#include "ui/buying/cost_currency.h"
#include "ui/shop/item_element.h"
#include "ui/shop/shop.h"
#include "widgets/button/qelm_button.h"
#include "widgets/popups/popup_window.h"

namespace Vantrell::Game {

namespace {

Ref<CurrencyTopOff>& TheTopOff() { return InWorld<Ref<CurrencyTopOff>>(); }

// Prompts, messages and the reward screen come and go over the screen on which the player buys.
BaseScene* FindScreenInFront() {
    BaseScene* front = nullptr;
    for (BaseScene* screen : BaseScene::Scenes()) {
        if (!screen->IsVisible() || screen->DrawOrderPriority() >= DrawPriority::OnboardingPrompt) continue;
        if (screen->GetScene() == Scene::ItemReward) continue;
        // At equal sorting orders the later screen in the list wins.
        if (!front || screen->GetCanvasSortingOrder() >= front->GetCanvasSortingOrder()) front = screen;
    }
    return front;
}

// Whether the player can pay for it now, or after buying one pack of its currency. Coins are sold for gems and gems for
// coins, so without an end to it one pack would lead to the next for ever.
bool IsWithinReach(const Product& pack, int missingCurrency) {
    // The shortage of what the pack itself costs. For a coin pack at 50 gems and a purse of 20 it
    // is 30, so a gem pack with at least 30 is looked for, which must not cost coins and must be
    // affordable now.
    const int missing = pack.Price - Storage::Inventory->GetItemCount(pack.Currency);
    if (missing <= 0) return true;
    const Product* first = CurrencyTopOff::TryGetTopOffCurrencyProduct(pack.Currency, missing);
    // The contents are checked again because the search falls back to a pack that may be too
    // small.
    return first && first->Currency != missingCurrency && first->Contents.at(pack.Currency) >= missing &&
           CanAfford(first->Currency, first->Price);
}

void ReturnToMainMenu() { SceneManager::UnloadAllExcept({Scene::MainMenu}); }

}  // namespace

const ObjectType<CurrencyTopOff> CurrencyTopOff::Type{
    "CurrencyTopOff",
    Required<&CurrencyTopOff::_window>(),
    Required<&CurrencyTopOff::_itemElement>(),
    Required<&CurrencyTopOff::_offer>(),
    Required<&CurrencyTopOff::_waysToEarn>(),
    Field<&CurrencyTopOff::_shortfall>(),
    Required<&CurrencyTopOff::_advice>(),
    Required<&CurrencyTopOff::_button>(),
    Required<&CurrencyTopOff::_price>(),
    Operation<&CurrencyTopOff::OnClick>(),
    Operation<&CurrencyTopOff::Hide>(),
    Operation<&CurrencyTopOff::OnClosed>(),
    Operation<&CurrencyTopOff::GoToGifts>(),
    Operation<&CurrencyTopOff::GoToRaces>(),
    Operation<&CurrencyTopOff::GoToRoad>(),
};

// Takes the first pack that covers the amount, or else the last one. With packs listed as 100, 500
// and 1200, a need of 300 gives 500 and a need of 2000 gives 1200, so callers can't count on the
// amount being covered. Null means that there are no packs at all.
const Product* CurrencyTopOff::TryGetTopOffCurrencyProduct(int currencyType, int requiredAmount) {
    const auto packs = StoreConfiguration::GetCurrencyPacks(currencyType, 0, INT_MAX);
    for (const Product* pack : packs) {
        if (pack->Contents.at(currencyType) >= requiredAmount) return pack;
    }
    return packs.empty() ? nullptr : packs.back();
}

// Coming and going

Subscription ConnectTopOffToModel() {
    return Inventory::OnInsufficientFunds.Subscribe(&CurrencyTopOff::OnInsufficientFunds);
}

void CurrencyTopOff::OnInsufficientFunds(int currency, int price) {
    const int missing = price - Storage::Inventory->GetItemCount(currency);
    const Product* pack = missing > 0 ? TryGetTopOffCurrencyProduct(currency, missing) : nullptr;
    BaseScene* screen = FindScreenInFront();
    if (!pack || !screen) return;

    Ref<CurrencyTopOff>& topOff = TheTopOff();
    // One that lies under another screen can't be reused here. ForceHide empties the shared
    // reference, which topOff refers to, so the next line makes a new one under this screen.
    if (topOff && !topOff->GetObject()->IsInside(screen->GetObject())) topOff->ForceHide();
    if (!topOff) topOff = FindTemplate("Buying/TopOff")->Clone(screen->GetObject())->GetComponent<CurrencyTopOff>();
    // While a purchase is under way the pack stays as it is, since Show would change the product
    // that the purchase was sent for.
    if (!topOff->_purchase.IsPending()) topOff->Show(*pack, currency, missing);
}

void CurrencyTopOff::Show(const Product& pack, int currency, int missing) {
    // An earlier success may still be waiting for the reward screen, and would then close this new
    // offer.
    StopAllRoutines();
    _productId = pack.ProductId;
    _active = true;
    _isCompleted = false;
    _window->GetObject()->SetActive(false);  // so that it pops in for each new pack
    _window->Open();
    for (LocalizedText* label : _shortfall)
        label->SetParameters({{"AMOUNT", std::to_string(missing)}, {"CURRENCY", NameTermOf(currency)}});
    const bool isWithinReach = IsWithinReach(pack, currency);
    _offer->SetActive(isWithinReach);
    _waysToEarn->SetActive(!isWithinReach);
    if (isWithinReach) ShowPack(pack);
}

void CurrencyTopOff::ShowPack(const Product& pack) {
    _itemElement->Refresh();
    _itemElement->SetProduct(pack);
    ShowPrice();
}

// Also called when a purchase starts and when it ends without success, to put the button to sleep
// and wake it again.
void CurrencyTopOff::ShowPrice() {
    const Product& pack = *StoreConfiguration::GetProduct(_productId);
    const bool canAfford = CanAfford(pack.Currency, pack.Price);
    _price->SetCost(pack.Price, canAfford, pack.Currency);
    _advice->SetTerm(canAfford ? "SHOP/TOP_OFF_OFFER" : "SHOP/TOP_OFF_EARN");
    // It stays awake without the funds, as OnClick hands a shortage to EnsureFunds.
    _button->SetIsInteractable(!_purchase.IsPending());
}

bool CurrencyTopOff::IsTopOffActive() { return TheTopOff() != nullptr; }

void CurrencyTopOff::Hide() {
    // The player can't dismiss it before the purchase has ended.
    if (_purchase.IsPending()) return;
    _active = false;
    _window->Close();
}

void CurrencyTopOff::ForceHide() {
    // Emptied before the object goes, so that IsTopOffActive is false at once and a late answer in
    // OnClick finds that this one is gone.
    TheTopOff() = nullptr;
    GetObject()->SetActive(false);
    GetObject()->Destroy();
}

void CurrencyTopOff::ForceHideAll() {
    if (TheTopOff()) TheTopOff()->ForceHide();
}

// Earning instead

void CurrencyTopOff::GoToGifts() {
    // The old screens go first: unloading after the load would spare only the main menu, and not
    // the shop.
    ReturnToMainMenu();
    Shop::Load(ShopScrollTarget::DailyDeal);
}

void CurrencyTopOff::GoToRaces() { ReturnToMainMenu(); }

void CurrencyTopOff::GoToRoad() {
    ReturnToMainMenu();
    SceneManager::Load(Scene::RunnersRoad);
}

// Buying the pack

void CurrencyTopOff::OnClick() {
    const Product* pack = StoreConfiguration::GetProduct(_productId);
    // After a success _active is false while the window still waits to close, so another tap in
    // that time buys nothing.
    if (!_active || _purchase.IsPending() || !EnsureFunds(pack->Currency, pack->Price)) return;
    Shop::PurchaseNormalProduct(_productId, _purchase, [this](PurchaseOutcome outcome) {
        if (TheTopOff() != this) return;  // it was hidden in this frame
        if (outcome == PurchaseOutcome::Bought) return void(StartRoutine(PlayPurchaseSuccessful()));
        ShowPrice();
    });
    // The purchase may be pending by now, which this shows by putting the button to sleep.
    ShowPrice();
}

Routine CurrencyTopOff::PlayPurchaseSuccessful() {
    _active = false;
    _isCompleted = true;
    // Keeps the window from closing under the reward screen; if that isn't loaded, there is
    // nothing to wait for.
    co_await Until([] { return !SceneManager::IsSceneLoaded(Scene::ItemReward); });
    _window->Close();
}

void CurrencyTopOff::OnClosed() {
    ForceHide();
    // Raised after the removal, so a listener that asks IsTopOffActive gets false. After a plain
    // Hide _isCompleted is still false, and nothing is raised.
    if (_isCompleted) OnCurrencyTopOffPurchaseCompleted.Raise();
}

}  // namespace Vantrell::Game
