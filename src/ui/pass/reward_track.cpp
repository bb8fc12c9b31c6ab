/*
 * Builds the scrolling track of tiers and keeps it in step with the pass. The list fills recycled
 * row views, each row fills itself with reward cells, and a shared refresh event, raised after
 * claims and changes in belongings, makes rows and cells read the pass again. Opening the screen
 * snaps to the first claimable tier or else to the next one. Later moves are glides, set off by
 * the quick jumps, by bought tiers or by a wish that the upgrade screen leaves behind.
 * _currentTier remembers where the player stood, so that a purchase can be shown from there.
 */
#include "ui/pass/reward_track.h"

#include "app/online/answer_events.h"
#include "app/online/social_server.h"
#include "avatars/players/rewards/pass_preview.h"
#include "foundation/log.h"
#include "model/messages/rewards.h"
#include "platform/canvas/safe_setters.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "ui/buying/cost_currency.h"
#include "ui/pass/advance_tiers.h"
#include "ui/pass/reward_cell.h"

namespace Vantrell::Game {

// One row: the tier's number, the stretch of road that leads to it, and its rewards. Each part is optional.
class RunnerPassElement final : public Component {
public:
    static const ObjectType<RunnerPassElement> Type;

    // Runs again whenever the view is reused for another tier, so it has to replace everything the
    // earlier tier left. The slot is kept by address and must outlive the row.
    void Setup(const ShownPass& pass, const BattlePassSlot& slot) {
        _pass = pass;
        _slot = &slot;
        if (_tierNumber) _tierNumber->SetText(std::to_string(slot.StepId));
        AddRewards(_freeRewards, PassRewardType::Free);
        AddRewards(_premiumRewards, slot.IsRepeatingTier() ? PassRewardType::Repeating : PassRewardType::Premium);
        Refresh();
    }

private:
    void OnEnable() override {
        _refreshes = RunnerPassRewardListAdapter::RefreshActiveElements.Subscribe([this] { Refresh(); });
        Refresh();
    }
    void OnDisable() override { _refreshes.End(); }

    void AddRewards(SceneObject* container, PassRewardType type) {
        if (!container) return;
        // A reused row still holds the cells of its former tier, which have to go before the new
        // ones are added.
        for (SceneObject* cell : container->GetChildren()) cell->DestroyNow();
        // Asks for the free side or the premium one; the rewards of the repeating tier come from
        // the premium side.
        for (const auto& [productId, amount] : _slot->GetRewards(type != PassRewardType::Free))
            _cells.Make(type, productId, *container).Setup(type, productId, amount, *_slot, *_pass);
    }

    void Refresh() {
        using Utils::Extensions::SafeSetActive;
        // The first enabling comes before Setup, when there is nothing to show yet.
        if (!_pass) return;
        const ElementProgressState state = GetRowProgressState(*_pass, *_slot);
        const bool isInProgress = state == ElementProgressState::InProgress;
        const bool isReached = !isInProgress && state != ElementProgressState::NotCompleted;
        const bool isNext = isInProgress && _slot == &_pass->NextSlot();
        // Rows already reached are full, the one the player is working towards shows its share,
        // such as 0.3, and the rest are empty. A row in progress that isn't the next slot also
        // stays empty.
        if (_fillBar) _fillBar->SetFillAmount(isReached ? 1 : isNext ? _pass->WayToNextTier().Share : 0);
        SafeSetActive(_completeIndicator, isReached);
        SafeSetActive(_activeIndicator, isInProgress);

        // Step ids are compared from 0: with 50 slots, the row with id 49 is the last and offers
        // no shortcut.
        const bool isLast = _slot->StepId + 1 >= _pass->Config->GetTotalNumberOfSlots();
        // Only the row right ahead of the player sells a tier, and only to an owner of the golden
        // side while the pass has a product for it.
        const bool isForSale = isNext && !isLast && _pass->HasPremium() && _pass->TierProduct();
        SafeSetActive(_advanceTiers, isForSale);
        if (!isForSale || !_advanceTiers) return;
        GetObject()->MoveToBack();  // the last child is drawn on top, and the shortcut reaches into the next row
        if (_advanceTiersCost) ShowCostOfTiers(*_advanceTiersCost, *_pass, 1);
    }

    Ref<Text> _tierNumber;
    Ref<SceneObject> _freeRewards, _premiumRewards;
    RewardCellTemplates _cells;
    Ref<FillableGraphic> _fillBar;
    Ref<SceneObject> _completeIndicator, _activeIndicator;
    Ref<SceneObject> _advanceTiers;
    Ref<CostCurrency> _advanceTiersCost;

    std::optional<ShownPass> _pass;
    const BattlePassSlot* _slot = nullptr;
    Subscription _refreshes;
};

const ObjectType<RunnerPassElement> RunnerPassElement::Type{
    "RunnerPassElement",
    Field<&RunnerPassElement::_tierNumber>(),
    Field<&RunnerPassElement::_freeRewards>(),
    Field<&RunnerPassElement::_premiumRewards>(),
    Field<&RunnerPassElement::_cells>(),
    Field<&RunnerPassElement::_fillBar>(),
    Field<&RunnerPassElement::_completeIndicator>(),
    Field<&RunnerPassElement::_activeIndicator>(),
    Field<&RunnerPassElement::_advanceTiers>(),
    Field<&RunnerPassElement::_advanceTiersCost>(),
};

// The track

namespace {

constexpr float SecondsToUpgradedTier = 1.5f, SecondsForEachBoughtTier = 0.2f;

struct TierRowView : RowView {
    explicit TierRowView(TierRowKind kind) : Kind(kind) {}
    TierRowKind Kind;
};

// Kept in the world rather than in the list, so the upgrade screen can leave its wish without
// knowing the list object.
struct TrackWish {
    bool glidesOnRefresh = false;
};

}  // namespace

void PreviewPassReward(const BattlePass::Reward& reward, const BattlePassSlot& slot) {
    using enum PassRewardType;
    // The free check comes first, so a free reward in the repeating tier still counts as free.
    const PassRewardType type = !reward.IsPremium ? Free : slot.IsRepeatingTier() ? Repeating : Premium;
    PassPreview::PreviewRunnerPassReward(reward.ProductId, reward.Amount, slot, type);
}

const ObjectType<RunnerPassRewardListAdapter> RunnerPassRewardListAdapter::Type{
    "RunnerPassRewardListAdapter",
    RecyclingList::Type,
    Required<&RunnerPassRewardListAdapter::_first>(),
    Required<&RunnerPassRewardListAdapter::_default>(),
    Required<&RunnerPassRewardListAdapter::_bonus>(),
    Required<&RunnerPassRewardListAdapter::_repeatable>(),
    Field<&RunnerPassRewardListAdapter::SmoothScrollTime>(),
};

bool& RunnerPassRewardListAdapter::AutoScrollOnRefreshActiveElements() { return InWorld<TrackWish>().glidesOnRefresh; }

void RunnerPassRewardListAdapter::OnCreate() {
    _pass = ShownPass::Active();
    if (!_pass) return Core::Log::Loggers::Game.Error("Current Battle Pass Null");
    // Answers to claims and answers that may change belongings both raise the refresh, so rows,
    // cells and the unlock button follow the server without each watching its messages.
    _subscriptions.push_back(SocialServer::OnNetworkSuccessEvent.Subscribe([](const Request*, const Response& answer) {
        if (answer.As<ClaimBattlePassRewardResponse>() || answer.As<ClaimAllBattlePassRewardsResponse>() ||
            MayChangeBelongings(answer))
            InvokeRefreshActiveElements();
    }));
    _subscriptions.push_back(RefreshActiveElements.Subscribe([this] { OnRefreshActiveElements(); }));
    _subscriptions.push_back(PassAdvanceTiers::onPuchaseTierCompleted.Subscribe([this] {
        if (IsWorking()) StartRoutine(ShowPurchasedTiers());
    }));
}

void RunnerPassRewardListAdapter::OnStart() {
    if (!_pass) return;
    _data.Reset(GetTierRows(*_pass->Config));
    // Needs the rows, so it comes after the data is set, and the quick jumps read these positions
    // every frame.
    CacheItemNormalizedPositions();
    _currentTier = _pass->NextSlot().StepId;
    const BattlePassSlot* claimable = _pass->CountClaimable() > 0 ? _pass->FirstClaimableSlot() : nullptr;
    // With the next tier at 12 and something to claim in 8, the track opens at 8. _currentTier
    // stays 12, since it tells where the player stands, not where the view is.
    const int focus = claimable ? claimable->StepId : _currentTier;
    SnapToRow(focus);
    PreviewTier(focus, claimable ? Showing::FirstClaimable : Showing::MostValuable);
}

void RunnerPassRewardListAdapter::OnResize() {
    RecyclingList::OnResize();
    CacheItemNormalizedPositions();
}

// Gives for each row the scroll position, as a share of the whole way, that puts it in the middle.
// An offset of 600 on a way of 2400 is 0.25. When there is no way to scroll, the length is 0 and
// the positions are 0 too, which avoids the division.
void RunnerPassRewardListAdapter::CacheItemNormalizedPositions() {
    _cachedNormalizedPositions.clear();
    const double length = GetLargestOffset();
    for (int row = 0; row < GetItemCount(); ++row)
        _cachedNormalizedPositions.push_back(length > 0 ? GetOffsetFor(row, 0.5f, 0.5f) / length : 0);
}

std::unique_ptr<RowView> RunnerPassRewardListAdapter::CreateViewsHolder(int itemIndex) {
    // The kind is used as an index, so a change to the enum's order has to be made here as well.
    const SceneObject* templates[] = {_first, _default, _bonus, _repeatable};  // in the order of TierRowKind
    const TierRowKind kind = _data[itemIndex].Kind;
    auto view = MakeView<TierRowView>(*templates[static_cast<int>(kind)], kind);
    view->Root->SetSiblingIndex(0);  // below the row whose shortcut may reach into it
    return view;
}

void RunnerPassRewardListAdapter::UpdateViewsHolder(RowView& view) {
    view.Root->GetComponent<RunnerPassElement>()->Setup(*_pass, *_data[view.ItemIndex].SlotConfig);
}

// The kinds are built from different templates, so a view can only be reused for a row of its own
// kind.
bool RunnerPassRewardListAdapter::IsRecyclable(const RowView& view, int itemIndex) const {
    return static_cast<const TierRowView&>(view).Kind == _data[itemIndex].Kind;
}

void RunnerPassRewardListAdapter::GlideToRow(int row, float seconds, std::function<void()> onDone) {
    SmoothScrollTo(row, seconds, 0.5f, 0.5f, std::move(onDone));
}

void RunnerPassRewardListAdapter::ScrollToTier(int itemIndex, Showing showing) {
    GlideToRow(itemIndex, SmoothScrollTime);
    PreviewTier(itemIndex, showing);
}

// With FirstClaimable the tier passed in is only the fallback: the reward comes from the pass's
// first claimable slot. If no unclaimed reward is found there, the most valuable one of the given
// tier is shown, and if that is missing too, the preview stays as it was.
void RunnerPassRewardListAdapter::PreviewTier(int tier, Showing showing) const {
    if (const BattlePassSlot* slot = showing == Showing::FirstClaimable ? _pass->FirstClaimableSlot() : nullptr) {
        if (const auto reward = _pass->Progression->GetFirstUnclaimedRewardInSlot(*slot))
            return PreviewPassReward(*reward, *slot);
    }
    if (const auto reward = _pass->Config->TryGetMostValuableItemInTier(tier))
        PreviewPassReward(*reward, *_pass->Config->GetSlotByKey(tier));
}

void RunnerPassRewardListAdapter::OnRefreshActiveElements() {
    // Takes the wish as it reads it, so one purchase leads to one glide and ordinary refreshes
    // leave the track where it is.
    if (!std::exchange(AutoScrollOnRefreshActiveElements(), false)) return;
    _currentTier = _pass->ActiveSlot().StepId + 1;
    GlideToRow(_currentTier, SecondsToUpgradedTier);
    PreviewTier(_currentTier, Showing::MostValuable);
}

// From where the player stood before, past all that is theirs now.
Routine RunnerPassRewardListAdapter::ShowPurchasedTiers() {
    const int previous = _currentTier, focus = _pass->ActiveSlot().StepId + 1;
    co_await NextFrame();
    SnapToRow(previous);
    co_await NextFrame();
    // From tier 10 to a focus of 15 the glide takes 5 × 0.2, so 1 second. _currentTier moves on
    // only at the end; if another glide replaces this one, the next purchase is still shown from
    // the old place.
    GlideToRow(focus, static_cast<float>(focus - previous) * SecondsForEachBoughtTier, [this, focus] {
        _currentTier = focus;
        PreviewTier(focus, Showing::MostValuable);
    });
}

}  // namespace Vantrell::Game
