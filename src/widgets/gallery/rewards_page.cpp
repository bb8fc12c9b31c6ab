// The little code behind the gallery's page of rewards: samples of how coins fly, a bar fills and a number counts.
#include "model/items/inventory.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "widgets/bars/bar_flash.h"
#include "widgets/bars/lag_progress_bar.h"
#include "widgets/currency/floating_text.h"
#include "widgets/currency/flying_reward.h"
#include "widgets/labels/counting_text.h"
#include "widgets/labels/time_labels.h"

namespace Vantrell::Game {

namespace {

// Three operations for the page's buttons, each showing one effect with fixed amounts.
class GalleryRewards final : public Component {
public:
    static const ObjectType<GalleryRewards> Type;

    void Earn() {
        // The coins go in first, because FlyReward counts back from the inventory: with 1000
        // before, it finds 1250 and lets the counter climb from 1000.
        Storage::Inventory->AddItem(Items::Coins, prize, false);
        FlyReward(_earn->GetTransform(), {.ProductId = Items::Coins, .Amount = prize});
    }

    void Spend() {
        // No more than the player has: 60 coins pay 60 of the 100. With none the amount is 0, and
        // no text appears.
        const int amount = std::min(price, Storage::Inventory->GetItemCount(Items::Coins));
        Storage::Inventory->RemoveItem(Items::Coins, amount);
        FloatingText::TrySpawn(*_spend, Items::Coins, -amount);
    }

    void Progress() {
        // The remainder starts a full bar anew: 40, 80, 120, then from 0 to 40 again. The goal is
        // a whole number of laps, so the bar meets it exactly, which the test for the flash needs.
        const int from = _bar->Complete(false).Value % goal, to = from + lap;
        // From 40 the two shares are 2/3, where the bar is going, and 1/3, where it stands.
        _bar->Initialize(0, goal, from, ShareOfRange(to, 0, goal), ShareOfRange(from, 0, goal));
        _bar->QueueWait(0.3f).QueueFill(ShareOfRange(to, 0, goal), to).SetDuration(0.6f).SetEase(Ease::OutCubic);
        // Queued behind the fill, so that the flash waits for the full bar.
        if (to == goal) _bar->QueueAction([this] { _bar->GetComponent<BarFlash>()->QuickFlash(); });
        _bar->Begin();
        // 0.9 seconds is the bar's wait of 0.3 and its fill of 0.6, so both finish together.
        _score->CountTo(_score->GetShown() + lap, 0.9f);
    }

private:
    static constexpr int prize = 250, price = 100, lap = 40, goal = 120;

    void OnStart() override {
        _bar->Initialize(0, goal, lap, 0, ShareOfRange(lap, 0, goal));
        _score->Set(lap);
        // 754 seconds are 12 minutes and 34 seconds.
        _time->SetSecondsRemaining(754);
    }

    Ref<SceneObject> _earn, _spend;
    Ref<LagProgressBar> _bar;
    Ref<CountingText> _score;
    Ref<LocalizationTimeManager> _time;
};

const ObjectType<GalleryRewards> GalleryRewards::Type{
    "GalleryRewards",
    Required<&GalleryRewards::_earn>(),
    Required<&GalleryRewards::_spend>(),
    Required<&GalleryRewards::_bar>(),
    Required<&GalleryRewards::_score>(),
    Required<&GalleryRewards::_time>(),
    Operation<&GalleryRewards::Earn>(),
    Operation<&GalleryRewards::Spend>(),
    Operation<&GalleryRewards::Progress>(),
};

}  // namespace

}  // namespace Vantrell::Game
