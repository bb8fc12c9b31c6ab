/*
 * Counts, prices and sells tiers of the season pass. ShowCostOfTiers and BuyTiers both ask
 * QuoteTiers, so the cost shown and the purchase sent follow from the same product and number. The
 * popup is opened by Setup, which settles how many tiers are meant; a click then runs BuyTiers,
 * and its outcome closes the popup and raises onPuchaseTierCompleted, or leaves it open for
 * another try.
 */
#include "ui/pass/advance_tiers.h"

#include "app/audio/ui_sounds.h"
#include "avatars/players/rewards/pass_preview.h"
#include "model/messages/purchases.h"
#include "model/store/product.h"
#include "platform/objects/object_fields.h"
#include "ui/buying/buy_buttons.h"
#include "ui/buying/cost_currency.h"
#include "ui/buying/currency_top_off.h"
#include "ui/buying/quote.h"
#include "widgets/popups/popup_window.h"

namespace Vantrell::Game {

namespace {

// Empty when the pass has no product for a tier; the callers then show no new cost and buy
// nothing.
std::optional<Quote> QuoteTiers(const ShownPass& pass, int tiers) {
    const Product* tier = pass.TierProduct();
    return tier ? Quote::For(tier->ProductId, tiers) : std::nullopt;
}

}  // namespace

int CountTiersForSale(const ShownPass& pass) {
    // With 100 slots and active step 10 this gives 100 - 10 - 2 = 88, which leads to step 98. Zero
    // or less means that there is nothing to sell.
    return pass.Config->GetTotalNumberOfSlots() - pass.ActiveSlot().StepId - 2;
}

int CountTiersToPreviewed(const ShownPass& pass) {
    return PassPreview::LastPreviewed().StepId - pass.ActiveSlot().StepId;
}

void ShowCostOfTiers(CostCurrency& cost, const ShownPass& pass, int tiers) {
    if (const auto quote = QuoteTiers(pass, tiers))
        cost.SetCost(quote->Price, CanAfford(quote->Currency, quote->Price), quote->Currency);
}

bool BuyTiers(PurchaseGuard& guard, const ShownPass& pass, int tiers, PurchaseGuard::OnEnd onEnd) {
    if (pass.ShowEndIfOver()) return false;
    const std::optional<Quote> quote = QuoteTiers(pass, tiers);
    // Stands before EnsureFunds, so that no top-off is offered for a purchase that couldn't be
    // sent anyway.
    if (tiers < 1 || !quote || guard.IsPending()) return false;
    if (!EnsureFunds(quote->Currency, quote->Price)) return false;
    Request purchase = quote->Purchase;
    // The quote was made from product and number alone, so the pass is named here.
    if (auto* request = purchase.As<PurchaseItemRequest>()) request->BattlePassId = pass.Config->id;
    // The callback owns onEnd, as the outcome may come after this function has returned.
    return guard.Send(std::move(purchase), [onEnd = std::move(onEnd)](PurchaseOutcome outcome) {
        PlayUiSound(outcome == PurchaseOutcome::Bought ? "ClaimMajor" : "Denied");
        onEnd(outcome);
    });
}

const ObjectType<PassAdvanceTiersButton> PassAdvanceTiersButton::Type{
    "PassAdvanceTiersButton", Operation<&PassAdvanceTiersButton::OnAdvanceTiersClick>()};

const ObjectType<PassAdvanceTiers> PassAdvanceTiers::Type{
    "PassAdvanceTiers",
    Required<&PassAdvanceTiers::_advanceTiersOverlay>(),
    Required<&PassAdvanceTiers::_advanceTiersInfoLocalize>(),
    Required<&PassAdvanceTiers::_buttonBuyWithCurrency>(),
    Required<&PassAdvanceTiers::_loadingSawblade>(),
    Operation<&PassAdvanceTiers::OnPurchaseTiersClick>(),
};

void PassAdvanceTiers::OnCreate() {
    _pass = ShownPass::ActiveOrLog("RunnerPassAdvanceTiersButton Could not find active Pass");
    _topOffs = CurrencyTopOff::OnCurrencyTopOffPurchaseCompleted.Subscribe([this] {
        // Setup opens the overlay after it has found the pass and its tier product, which
        // RefreshButton uses unchecked.
        if (_advanceTiersOverlay->IsOpen()) RefreshButton();
    });
}

void PassAdvanceTiers::Setup(bool clickedFromRewardItem) {
    // Must be set first, since CountTiers depends on it below.
    _clickedFromRewardItem = clickedFromRewardItem;
    if (!_pass || !_pass->TierProduct()) return;
    _advanceTiersOverlay->Open();
    _advanceTiersInfoLocalize->SetParameter("TIERS", CountTiers());
    _advanceTiersInfoLocalize->SetTerm(CountTiers() == 1 ? "PASS/ADVANCE_TIERS_ONE" : "PASS/ADVANCE_TIERS_MULTI");
    RefreshButton();
}

void PassAdvanceTiers::RefreshButton() {
    _buttonBuyWithCurrency->SetStateInformation(_pass->TierProduct()->ProductId, CountTiers());
}

void PassAdvanceTiers::OnPurchaseTiersClick() {
    if (!_advanceTiersOverlay->IsOpen()) return;  // it is paid, and on its way out
    const bool isSent = BuyTiers(_purchase, *_pass, CountTiers(), [this](PurchaseOutcome outcome) {
        // Stops for a failed purchase too, as the overlay then stays open.
        _loadingSawblade->SetActive(false);
        if (outcome != PurchaseOutcome::Bought) return;
        _advanceTiersOverlay->Close();
        onPuchaseTierCompleted.Raise();
    });
    // A refused purchase calls nothing back, so nothing would stop the sawblade again.
    if (isSent) _loadingSawblade->SetActive(true);
}

}  // namespace Vantrell::Game
