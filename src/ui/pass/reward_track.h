// The track of a season pass: a recycling list with a row for each tier. Its rows are equally wide, so it knows where
// each of them lies without having shown it.
#pragma once

#include <vector>

#include "foundation/event.h"
#include "platform/frame/routine.h"
#include "platform/lists/row_models.h"
#include "ui/pass/track_rules.h"

namespace Vantrell::Game {

void PreviewPassReward(const BattlePass::Reward& reward, const BattlePassSlot& slot);

class RunnerPassRewardListAdapter final : public RecyclingList {
public:
    static const ObjectType<RunnerPassRewardListAdapter> Type;

    // Every widget of the pass redraws on this: after a claim, a purchase or the choice of another reward.
    static inline Event<> RefreshActiveElements;
    static void InvokeRefreshActiveElements() { RefreshActiveElements.Raise(); }
    static bool& AutoScrollOnRefreshActiveElements();  // the next refresh glides to the tier that is then the next

    enum class Showing { MostValuable, FirstClaimable };  // which reward the preview gets
    void ScrollToTier(int itemIndex, Showing showing);    // glides
    void GlideToRow(int row, float seconds, std::function<void()> onDone = {});
    const std::vector<double>& GetCachedNormalizedPositions() const { return _cachedNormalizedPositions; }

private:
    void OnCreate() override;
    void OnStart() override;
    void OnResize() override;
    void OnDestroy() override { _subscriptions.clear(); }

    std::unique_ptr<RowView> CreateViewsHolder(int itemIndex) override;
    void UpdateViewsHolder(RowView& view) override;
    bool IsRecyclable(const RowView& view, int itemIndex) const override;

    void CacheItemNormalizedPositions();
    void SnapToRow(int row) { ScrollTo(row, 0.5f, 0.5f); }
    void PreviewTier(int tier, Showing showing) const;
    void OnRefreshActiveElements();
    Routine ShowPurchasedTiers();

    Ref<SceneObject> _first, _default, _bonus, _repeatable;  // the templates of the rows
    float SmoothScrollTime = 0.5f;

    std::optional<ShownPass> _pass;
    RowModels<TierRow> _data{*this};
    std::vector<double> _cachedNormalizedPositions;
    int _currentTier = 0;
    std::vector<Subscription> _subscriptions;
};

}  // namespace Vantrell::Game
