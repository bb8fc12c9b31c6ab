/*
 * Sends a reward's pieces to its counter and keeps the shown number in step with them. FlyReward
 * finds the target, sets the counter back by the amount and starts Launch, at once or after the
 * delay. Launch spawns the pieces, whose arrivals raise the number until it settles on the
 * inventory's count. The inventory must hold the amount before the call, since the numbers are
 * worked out backwards from it.
 */
#include "widgets/currency/flying_reward.h"

#include <algorithm>

#include "app/audio/audio_pool.h"
#include "model/items/inventory.h"
#include "model/storage.h"
#include "platform/canvas/canvas_group.h"
#include "platform/tweens/place_tweens.h"
#include "widgets/currency/currency_counter.h"
#include "widgets/currency/currency_juice.h"
#include "widgets/currency/rect_transform_tracker.h"
#include "widgets/labels/counting_text.h"

namespace Vantrell::Game {

namespace {

// A counter's picture takes the pieces, where it has one.
Transform& FindLandingPlace(Transform& to, int productId) {
    // The tracker knows icons by product alone, so one that lies in some other counter is refused
    // and the target itself is used.
    Transform* icon = RectTransformTracker::GetRectTransform(std::to_string(productId) + "_icon");
    return icon && icon->GetObject()->IsInside(to.GetObject()) ? *icon : to;
}

void Bump(Transform& landing) {
    // Pieces can arrive within the half second of the last punch. Finishing that one first keeps
    // the punches from piling up.
    CompleteTweens(landing);
    Punch(landing, PunchDimension::Scale, {0.5f, 0.5f, 0.5f}, 0.5f);
}

int CountShown(const FlyingReward& reward) {
    // With 500 in the inventory and 100 still to come this is 400.
    return std::max(0, Storage::Inventory->GetItemCount(reward.ProductId) - reward.StillToCome);
}

void Launch(Transform* from, Ref<Transform> landing, Ref<CurrencyCounter> counter, int owned,
            const FlyingReward& reward) {
    const auto arrive = [=](float share) {
        // With 400 owned and an amount of 250, half the pieces bring the counter from 150 to 275.
        if (counter) counter->OverrideValue(CountBetween(owned - reward.Amount, owned, share));
        QelmAudioPooler::PlayUiCurrencySound(reward.ProductId);
        if (landing) Bump(*landing);
        if (reward.OnArrival) reward.OnArrival(share);
    };
    const auto settle = [=] {
        // Counted anew instead of taking the owned number from the start, so that what changed
        // during the flight shows too.
        if (counter) counter->OverrideValue(CountShown(reward));
    };
    CurrencyJuice* juice =
        from ? CurrencyJuice::Spawn(*from, *landing, reward.Amount, reward.ProductId, arrive, reward.OnComplete)
             : nullptr;
    if (juice) return juice->OnGoneEvent.Add(settle);
    // Without a flight the counter would stay at the lowered number, so it settles here.
    settle();
    if (from && reward.OnComplete) reward.OnComplete();
}

}  // namespace

void FlyReward(Transform& from, FlyingReward reward) {
    Transform* to = reward.To ? reward.To : RectTransformTracker::GetRectTransform(reward.ProductId);
    if (!to || reward.Amount <= 0) {
        if (reward.OnComplete) reward.OnComplete();
        return;
    }
    if (auto* group = to->GetObject()->GetComponent<CanvasGroup>()) group->SetAlpha(1);
    const int owned = CountShown(reward);
    const Ref<CurrencyCounter> counter = to->GetObject()->GetComponentInChildren<CurrencyCounter>();
    if (counter) {
        counter->PreventDelayedLabelUpdate();
        // Set back before any delay, or the counter would give away the new number while it waits.
        counter->OverrideValue(owned - reward.Amount);
    }

    const Ref<Transform> landing = &FindLandingPlace(*to, reward.ProductId);
    // The source is held as a Ref, as it may be gone when the delay is over; Launch then only
    // settles the counter.
    const auto launch = [=, source = Ref(&from)] { Launch(source, landing, counter, owned, reward); };
    if (reward.Delay <= 0) return launch();
    CallAfter(*landing->GetObject(), reward.Delay, launch);
}

}  // namespace Vantrell::Game
