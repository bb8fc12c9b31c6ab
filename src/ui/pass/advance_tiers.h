// Who has upgraded the pass may buy tiers, at one price each. Here is the question that the pass screen asks: for the
// next tier, or for all up to the one in the preview. Any other number is bought on a screen of its own
// (tier_purchase.cpp).
#pragma once

#include "app/online/purchase_guard.h"
#include "foundation/event.h"
#include "platform/text/localized_text.h"
#include "ui/pass/shown_pass.h"

namespace Vantrell::Game {

class ButtonBuyWithCurrency;
class CostCurrency;
class PopupWindow;

int CountTiersForSale(const ShownPass& pass);      // up to the last one before the repeating tier
int CountTiersToPreviewed(const ShownPass& pass);  // 0 or less for one that is reached
void ShowCostOfTiers(CostCurrency& cost, const ShownPass& pass, int tiers);

// False, and nothing is sent, for less than one, while the guard waits, and when the player is offered a top-off.
bool BuyTiers(PurchaseGuard& guard, const ShownPass& pass, int tiers, PurchaseGuard::OnEnd onEnd);

class PassAdvanceTiersButton final : public Component {
public:
    static const ObjectType<PassAdvanceTiersButton> Type;

    void OnAdvanceTiersClick(bool clickedFromRewardItem) { advanceTiersClick.Raise(clickedFromRewardItem); }

    static inline Event<bool> advanceTiersClick;
};

class PassAdvanceTiers final : public Component {
public:
    static const ObjectType<PassAdvanceTiers> Type;

    void Setup(bool clickedFromRewardItem);  // opens it
    void OnPurchaseTiersClick();

    static inline Event<> onPuchaseTierCompleted;

private:
    void OnCreate() override;
    int CountTiers() const { return _clickedFromRewardItem ? 1 : CountTiersToPreviewed(*_pass); }
    void RefreshButton();

    Ref<PopupWindow> _advanceTiersOverlay;
    Ref<LocalizedText> _advanceTiersInfoLocalize;
    Ref<ButtonBuyWithCurrency> _buttonBuyWithCurrency;
    Ref<SceneObject> _loadingSawblade;

    std::optional<ShownPass> _pass;
    bool _clickedFromRewardItem = false;
    PurchaseGuard _purchase;
    Subscription _topOffs;
};

}  // namespace Vantrell::Game
