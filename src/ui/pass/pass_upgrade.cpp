// The upgrade that opens the golden side of a pass: its screen with one button for each offer, the question before the
// purchase, and what leads there from the pass screen.
#include "app/online/purchase_guard.h"
#include "app/online/social_server.h"
#include "app/screens/base_scene.h"
#include "app/screens/scene_manager.h"
#include "model/items/inventory.h"
#include "model/messages/purchases.h"
#include "model/messages/rewards.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/objects/object_fields.h"
#include "ui/buying/cost_currency.h"
#include "ui/buying/currency_top_off.h"
#include "ui/pass/reward_cell.h"
#include "ui/pass/reward_track.h"
#include "widgets/button/qelm_button.h"
#include "widgets/popups/popup_window.h"

namespace Vantrell::Game {

class PassUpgrade final : public BaseScene {
public:
    static const ObjectType<PassUpgrade> Type;

    Scene GetScene() const override { return Scene::PassUpgrade; }
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }

private:
    // The shop leads here too, whatever the day.
    void OnStart() override {
        const std::optional<ShownPass> pass = ShownPass::Active();
        // ShowEndIfOver returning true means the pass has run out, so the scene leaves as soon as
        // it starts. Without an active pass the scene stays loaded, and the offer buttons hide
        // themselves in their own OnCreate.
        if (pass && pass->ShowEndIfOver()) SceneManager::Unload(GetScene());
    }
};

const ObjectType<PassUpgrade> PassUpgrade::Type{"PassUpgrade", BaseScene::Type};

// Knows nothing of passes or products: the question, the amount and the action arrive with
// SetPopup, so one popup can serve several offers. A later SetPopup replaces the action of an
// earlier one that was never confirmed.
class RunnerPassConfirmUpgradePopup final : public Component {
public:
    static const ObjectType<RunnerPassConfirmUpgradePopup> Type;

    void SetPopup(const TermName& question, int cost, std::function<void()> onConfirm) {
        _onConfirm = std::move(onConfirm);
        _window->Open();
        _confirmText->SetParameter("AMOUNT", cost);
        _confirmText->SetTerm(question);
    }

    void OnConfirmClick() {
        // The action is taken out of the field before it runs, so a second press while the window
        // closes finds nothing and cannot buy twice. It also leaves the running function unharmed
        // if the field is set again meanwhile.
        if (const auto onConfirm = std::exchange(_onConfirm, {})) onConfirm();
        _window->Close();
    }

private:
    Ref<PopupWindow> _window;
    Ref<LocalizedText> _confirmText;

    std::function<void()> _onConfirm;
};

const ObjectType<RunnerPassConfirmUpgradePopup> RunnerPassConfirmUpgradePopup::Type{
    "RunnerPassConfirmUpgradePopup",
    Required<&RunnerPassConfirmUpgradePopup::_window>(),
    Required<&RunnerPassConfirmUpgradePopup::_confirmText>(),
    Operation<&RunnerPassConfirmUpgradePopup::OnConfirmClick>(),
};

// Lies on the card of one offer: the plain upgrade, or the one that comes with tiers.
class RunnerPassUpgradeButton final : public Component {
public:
    static const ObjectType<RunnerPassUpgradeButton> Type;

    // Nothing is bought here. A press ends either in the insufficient-funds event or in the
    // question, and only the popup's confirmation leads on to OnConfirmPurchaseClicked. The
    // question differs for the offer with tiers.
    void OnClick() {
        if (!_upgradeProduct) return;
        const auto [currency, price] = GetFirstCost();
        if (!IsAffordable()) return Inventory::TriggerInsufficientFunds(currency, price);
        _confirmPurchasePopup->SetPopup(_includeTiers ? "PASS/PASSUPGRADE_BUNDLE_CONFIRM" : "PASS/PASSUPGRADE_CONFIRM",
                                        price, [this] { OnConfirmPurchaseClicked(); });
    }

private:
    // Ends in one of three ways: without a pass or product the object is hidden; with too few
    // tiers left the scene file is told through _cannotPurchase; otherwise the offer goes live.
    // Only the last way sets _upgradeProduct, which is why OnClick tests that pointer first.
    void OnCreate() override {
        _pass = ShownPass::Active();
        const Product* product =
            _pass ? StoreConfiguration::TryGetBattlePassUpgradeProduct(_pass->Config->id, _includeTiers) : nullptr;
        // A product is looked up only when there is a pass, so past this line _pass is known to
        // hold a value and the later methods use it unchecked.
        if (!product) return GetObject()->SetActive(false);
        if (_tiersLabel) _tiersLabel->SetParameter("TIERS", product->IncludedTiers);
        // An offer of 10 tiers with 7 still uncompleted stops here, while one with exactly 10 left
        // goes through. An offer that brings 0 tiers can't fail this test.
        if (std::ssize(_pass->Config->GetAllUncompletedTiers(_pass->Progress())) < product->IncludedTiers)
            return _cannotPurchase.Raise();

        _upgradeProduct = product;
        // Buying currency can turn an unaffordable price into an affordable one while the screen
        // is open, so the price is drawn again after a top-off.
        _topOffs = CurrencyTopOff::OnCurrencyTopOffPurchaseCompleted.Subscribe([this] { ShowPrice(); });
        ShowPrice();
    }

    bool IsAffordable() const { return Storage::Inventory->HasItems(_upgradeProduct->Costs.value_or(ItemCounts())); }

    std::pair<int, int> GetFirstCost() const {
        const auto& costs = _upgradeProduct->Costs;
        if (!costs || costs->empty()) return {_upgradeProduct->Currency, _upgradeProduct->Price};
        return *costs->begin();
    }

    void ShowPrice() { _cost->SetCost(_upgradeProduct->Price, IsAffordable(), GetFirstCost().first); }

    // Starts from the parent to reach the neighbouring offers as well as this one. They are locked
    // together because a purchase under way on one card must keep the others from starting a
    // second.
    void SetAllUpgradesButtonsInteractable(bool interactable) const {
        for (const auto* offer : GetObject()->GetParent()->GetComponentsInChildren<RunnerPassUpgradeButton>())
            offer->_button->SetIsInteractable(interactable);
    }

    void OnConfirmPurchaseClicked() {
        // Asked again because time passes between the first press and the answer to the question:
        // the connection may drop, the pass may already be golden, or it may end. ShowEndIfOver
        // comes last, so it is reached only when the other two checks found no obstacle.
        if (!SocialServer::Instance().IsConnected() || _pass->HasPremium() || _pass->ShowEndIfOver()) return;
        const auto onEnd = [this](PurchaseOutcome outcome) { OnPurchaseEnded(outcome); };
        const PurchaseItemRequest request{.ProductId = _upgradeProduct->ProductId, .BattlePassId = _pass->Config->id};
        // False means that no purchase was started, so the buttons must stay usable: onEnd is what
        // unlocks them after a failure.
        if (!_purchase.Send(request, onEnd)) return;
        SetAllUpgradesButtonsInteractable(false);
        // A wish left for the track, which takes it at its next refresh and glides to the new
        // tier. The plain upgrade brings 0 tiers, so the track stays where it is.
        RunnerPassRewardListAdapter::AutoScrollOnRefreshActiveElements() = _upgradeProduct->IncludedTiers > 0;
    }

    void OnPurchaseEnded(PurchaseOutcome outcome) {
        // Cleared whatever the outcome. A wish left over from a failed purchase would make the
        // track glide at some later, unrelated refresh.
        RunnerPassRewardListAdapter::AutoScrollOnRefreshActiveElements() = false;
        if (outcome != PurchaseOutcome::Bought) {
            // The pass may have ended while the purchase was on its way. The result is not needed
            // here, since the buttons are unlocked either way.
            _pass->ShowEndIfOver();
            return SetAllUpgradesButtonsInteractable(true);
        }
        SocialServer::Instance().SendRequest(GetBattlePassQuestsRequest{_pass->Config->id});  // some days are golden
        // Leaves the time of the upgrade behind for the reward cells, so cells that are enabled
        // shortly after this screen has gone still play their unlocking.
        RunnerPassRewardItem::OnUpgradePass();
        SceneManager::Unload(Scene::PassUpgrade);
    }

    bool _includeTiers = false;
    Ref<QelmButton> _button;
    Ref<CostCurrency> _cost;
    Ref<LocalizedText> _tiersLabel;
    Ref<RunnerPassConfirmUpgradePopup> _confirmPurchasePopup;
    AuthoredEvent<> _cannotPurchase;  // fewer tiers are left than it would bring

    std::optional<ShownPass> _pass;
    // Null unless the offer can be bought. Every method past OnClick and OnCreate relies on it
    // being set, so call none of them before that.
    const Product* _upgradeProduct = nullptr;
    PurchaseGuard _purchase;
    Subscription _topOffs;
};

const ObjectType<RunnerPassUpgradeButton> RunnerPassUpgradeButton::Type{
    "RunnerPassUpgradeButton",
    Field<&RunnerPassUpgradeButton::_includeTiers>(),
    Required<&RunnerPassUpgradeButton::_button>(),
    Required<&RunnerPassUpgradeButton::_cost>(),
    Field<&RunnerPassUpgradeButton::_tiersLabel>(),
    Field<&RunnerPassUpgradeButton::_confirmPurchasePopup>(),
    Field<&RunnerPassUpgradeButton::_cannotPurchase>(),
    Operation<&RunnerPassUpgradeButton::OnClick>(),
};

// Its object is there until the pass is upgraded.
class RunnerPassUnlockButton final : public Component {
public:
    static const ObjectType<RunnerPassUnlockButton> Type;

    void OpenUpgrade() {
        // _pass is used unchecked because Refresh keeps the object inactive when there is no pass,
        // and so there is no button to press.
        if (!_pass->ShowEndIfOver()) SceneManager::Load(Scene::PassUpgrade);
    }

private:
    void OnCreate() override {
        _pass = ShownPass::Active();
        // Kept while the object is inactive, not ended in an OnDisable: Refresh itself hides the
        // object, and a later refresh must still be able to show it.
        _refreshes = RunnerPassRewardListAdapter::RefreshActiveElements.Subscribe([this] { Refresh(); });
        Refresh();
    }

    void Refresh() { GetObject()->SetActive(_pass && !_pass->HasPremium()); }

    std::optional<ShownPass> _pass;
    Subscription _refreshes;
};

const ObjectType<RunnerPassUnlockButton> RunnerPassUnlockButton::Type{
    "RunnerPassUnlockButton", Operation<&RunnerPassUnlockButton::OpenUpgrade>()};

// Lets a scene file react to the reward that the preview shows.
class RunnerPassPreviewListener final : public Component {
public:
    static const ObjectType<RunnerPassPreviewListener> Type;

private:
    void OnEnable() override {
        // Read anew at each enabling, so the listener follows the pass that is active then.
        // Without one it stays silent, and OnPreview can count on _pass.
        _pass = ShownPass::Active();
        if (!_pass) return;
        _previews = PassPreview::OnShowPreviewRunnerPass.Subscribe(
            [this](PreviewType, const PassPreview::Request& shown) { OnPreview(shown); });
    }
    void OnDisable() override { _previews.End(); }

    // A free reward raises the free event, a premium one either the locked or the unlocked event,
    // and a repeating one none of the three. Rarity follows only for a product that the store
    // configuration knows. The product id is raised in every case, and last.
    void OnPreview(const PassPreview::Request& shown) {
        if (shown.RewardType == PassRewardType::Free) OnPreviewFreeItem.Raise();
        if (shown.RewardType == PassRewardType::Premium)
            (_pass->HasPremium() ? OnPreviewPremiumItemUnlocked : OnPreviewPremiumItemLocked).Raise();
        if (const Product* product = StoreConfiguration::GetProduct(shown.ProductId))
            OnPreviewItemRarity.Raise(product->Rarity);
        OnPreviewProductId.Raise(shown.ProductId);
    }

    AuthoredEvent<> OnPreviewFreeItem, OnPreviewPremiumItemLocked, OnPreviewPremiumItemUnlocked;
    AuthoredEvent<int> OnPreviewItemRarity, OnPreviewProductId;

    std::optional<ShownPass> _pass;
    Subscription _previews;
};

const ObjectType<RunnerPassPreviewListener> RunnerPassPreviewListener::Type{
    "RunnerPassPreviewListener",
    Field<&RunnerPassPreviewListener::OnPreviewFreeItem>(),
    Field<&RunnerPassPreviewListener::OnPreviewPremiumItemLocked>(),
    Field<&RunnerPassPreviewListener::OnPreviewPremiumItemUnlocked>(),
    Field<&RunnerPassPreviewListener::OnPreviewItemRarity>(),
    Field<&RunnerPassPreviewListener::OnPreviewProductId>(),
};

}  // namespace Vantrell::Game
