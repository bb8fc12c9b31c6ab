// The screen on which any number of tiers is bought. The stepper owns the number; the list of rewards, the sentence
// and the price follow it.
#include "app/screens/scene_manager.h"
#include "platform/lists/scroll_view.h"
#include "platform/objects/object_fields.h"
#include "ui/buying/cost_currency.h"
#include "ui/buying/currency_top_off.h"
#include "ui/pass/advance_tiers.h"
#include "ui/pass/reward_cell.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

// Each change goes through SetCount, which updates the buttons and then raises the event with the
// pass and the number. Followers take the pass from the event, so the whole screen speaks of the
// same one.
class RunnerPassPurchaseTierCount final : public Component {
public:
    static const ObjectType<RunnerPassPurchaseTierCount> Type;

    // At a limit the click sets the same number again, which still raises the event.
    void OnMinusClick() { SetCount(TiersCount > 1 ? TiersCount - 1 : TiersCount); }
    void OnPluClick() { SetCount(TiersCount < GetMaxIntToPurchase() ? TiersCount + 1 : TiersCount); }
    void OnMaxClick() { SetCount(GetMaxIntToPurchase()); }
    int GetMaxIntToPurchase() const { return _pass ? CountTiersForSale(*_pass) : 0; }

    int TiersCount = 0;
    static inline Event<const ShownPass&, int> onTierCountChange;

private:
    void OnStart() override {
        _pass = ShownPass::ActiveOrLog("Runner Pass Reward element could not find active Pass!");
        if (!_pass) return void(SceneManager::Unload(Scene::PassPurchaseTier));
        // Near the end of the track fewer tiers may be left than the screen would start with.
        SetCount(std::min(_pass->Config->GetTotalNumberOfSlots() - _pass->ActiveSlot().StepId, startTiersCount));
    }

    void SetCount(int count) {
        // The buttons can be clicked before a pass is known, or while the screen closes for want
        // of one.
        if (!_pass) return;
        // Stored before the event goes out, so a follower that reads TiersCount sees the new
        // number.
        TiersCount = count;
        _costLabel->SetText(std::to_string(count));
        _minusButton->SetIsInteractable(count > 1);
        _plusButton->SetIsInteractable(count < GetMaxIntToPurchase());
        _maxButton->SetIsInteractable(count < GetMaxIntToPurchase());
        onTierCountChange.Raise(*_pass, count);
    }

    Ref<Text> _costLabel;
    Ref<QelmButton> _minusButton, _plusButton, _maxButton;
    int startTiersCount = 1;

    std::optional<ShownPass> _pass;
};

const ObjectType<RunnerPassPurchaseTierCount> RunnerPassPurchaseTierCount::Type{
    "RunnerPassPurchaseTierCount",
    Required<&RunnerPassPurchaseTierCount::_costLabel>(),
    Required<&RunnerPassPurchaseTierCount::_minusButton>(),
    Required<&RunnerPassPurchaseTierCount::_plusButton>(),
    Required<&RunnerPassPurchaseTierCount::_maxButton>(),
    Field<&RunnerPassPurchaseTierCount::startTiersCount>(),
    Operation<&RunnerPassPurchaseTierCount::OnMinusClick>(),
    Operation<&RunnerPassPurchaseTierCount::OnPluClick>(),
    Operation<&RunnerPassPurchaseTierCount::OnMaxClick>(),
};

// Base of the widgets that follow the stepper. A derived class that overrides OnCreate has to call
// this one, or it hears of no count.
class TierCountFollower : public Component {
protected:
    virtual void OnTierCountChange(const ShownPass& pass, int count) = 0;

    void OnCreate() override {
        // Subscribes on creation, because the stepper announces its first count in OnStart and a
        // later subscription could miss it. The callback holds this object, so the subscription is
        // kept as a member and ends with it.
        _counts = RunnerPassPurchaseTierCount::onTierCountChange.Subscribe(
            [this](const ShownPass& pass, int count) { OnTierCountChange(pass, count); });
    }

private:
    Subscription _counts;
};

// Buys the number that the stepper last announced. It keeps its own copy of pass and count, both
// set by the first event; until then a click does nothing.
class RunnerPassPurchaseTiersButton final : public TierCountFollower {
public:
    static const ObjectType<RunnerPassPurchaseTiersButton> Type;

    void OnClick() {
        if (!_pass || !_pass->HasPremium() || !SceneManager::IsSceneLoaded(Scene::PassPurchaseTier)) return;
        // Compares the count with the progress of this moment. If 5 tiers were chosen with 5 left,
        // and one more has been reached since, 4 are left and the click does nothing.
        if (_pass->Config->GetTotalNumberOfSlots() - _pass->ActiveSlot().StepId < _count) return;
        const bool isSent = BuyTiers(_purchase, *_pass, _count, [this](PurchaseOutcome outcome) {
            _loadingSawblade->SetActive(false);
            // After any other outcome the screen stays open with its count, ready for another try.
            if (outcome != PurchaseOutcome::Bought) return;
            SceneManager::Unload(Scene::PassPurchaseTier);
            PassAdvanceTiers::onPuchaseTierCompleted.Raise();
        });
        // Shown just for a purchase that was sent, because it is the callback that hides it again.
        if (isSent) _loadingSawblade->SetActive(true);
    }

private:
    void OnTierCountChange(const ShownPass& pass, int count) override {
        _pass = pass;
        _count = count;
        // Without a product for tiers there is nothing to buy, so the button goes away.
        GetObject()->SetActive(pass.TierProduct() != nullptr);
        ShowCostOfTiers(*_cost, pass, count);
        // Made here, not on creation, because the callback reads _pass, which is empty until the
        // first count. It shows the price anew once currency has been bought, with the same count.
        _topOffs = CurrencyTopOff::OnCurrencyTopOffPurchaseCompleted.Subscribe(
            [this] { ShowCostOfTiers(*_cost, *_pass, _count); });
    }

    Ref<CostCurrency> _cost;
    Ref<SceneObject> _loadingSawblade;

    std::optional<ShownPass> _pass;
    int _count = 0;
    PurchaseGuard _purchase;
    Subscription _topOffs;
};

const ObjectType<RunnerPassPurchaseTiersButton> RunnerPassPurchaseTiersButton::Type{
    "RunnerPassPurchaseTiersButton",
    Required<&RunnerPassPurchaseTiersButton::_cost>(),
    Required<&RunnerPassPurchaseTiersButton::_loadingSawblade>(),
    Operation<&RunnerPassPurchaseTiersButton::OnClick>(),
};

// All that the tiers bring. When more come than fit, it shows the newest.
class PurchaseTiersRewardElement final : public TierCountFollower {
public:
    static const ObjectType<PurchaseTiersRewardElement> Type;

private:
    void OnTierCountChange(const ShownPass& pass, int count) override {
        SceneObject& list = *_scrollRect->GetContent().GetObject();
        // Taken before the old cells go, to tell below whether the list has grown.
        const int before = list.GetChildCount();
        // Destroyed at once, since the child counts below must not include old cells.
        for (SceneObject* cell : list.GetChildren()) cell->DestroyNow();
        for (int ahead = 1; ahead <= count; ++ahead) {
            // Starts behind the active tier: at step 4 a count of 3 covers the steps 5, 6 and 7. A
            // step that the track doesn't have is skipped.
            const BattlePassSlot* slot = pass.Config->GetSlotByKey(pass.ActiveSlot().StepId + ahead);
            if (!slot) continue;
            // Within a tier the free rewards come before the premium ones, so the list ends with
            // the premium rewards of the last tier.
            for (const PassRewardType type : {PassRewardType::Free, PassRewardType::Premium}) {
                for (const auto& [productId, amount] : slot->GetRewards(type == PassRewardType::Premium))
                    _cells.Make(type, productId, list).SetupForPurchase(productId, amount);
            }
        }
        // A list with fewer cells than the limit stays rigid; with the default of 6 the sixth
        // makes it elastic.
        _scrollRect->IsElastic = list.GetChildCount() >= _numberOfRewardsBeforeViewIsScrollable;
        // Jumps to the newest just when cells were added. Going from 8 cells to 10 scrolls, going
        // back to 8 leaves the position alone.
        if (_scrollRect->IsElastic && list.GetChildCount() > before) _scrollRect->SetNormalizedPosition(1);
    }

    Ref<ScrollView> _scrollRect;
    RewardCellTemplates _cells;
    int _numberOfRewardsBeforeViewIsScrollable = 6;
};

const ObjectType<PurchaseTiersRewardElement> PurchaseTiersRewardElement::Type{
    "PurchaseTiersRewardElement",
    Required<&PurchaseTiersRewardElement::_scrollRect>(),
    Field<&PurchaseTiersRewardElement::_cells>(),
    Field<&PurchaseTiersRewardElement::_numberOfRewardsBeforeViewIsScrollable>(),
};

// Its TIER is the one that the purchase reaches, whose rewards are the last in the list.
class PurchaseTierInfoText final : public TierCountFollower {
public:
    static const ObjectType<PurchaseTierInfoText> Type;

private:
    void OnTierCountChange(const ShownPass& pass, int count) override {
        // At step 4 a count of 3 gives 7, the same step at which the list of rewards ends.
        _countTextLocalize->SetParameter("TIER", count + pass.ActiveSlot().StepId);
    }

    Ref<LocalizedText> _countTextLocalize;
};

const ObjectType<PurchaseTierInfoText> PurchaseTierInfoText::Type{
    "PurchaseTierInfoText", Required<&PurchaseTierInfoText::_countTextLocalize>()};

}  // namespace Vantrell::Game
