/*
 * Draws one reward of a pass tier and carries a tap on it through to the server's answer. Setup
 * binds a cell to its pass and slot, and from then on SetState derives the whole look from the
 * pass data, so a change is shown by raising a refresh rather than by editing the cell. A tap
 * previews and may send a claim; the matching answer comes back through the network event and
 * starts the effect. Refreshes and effects wait until the reveal scene is closed. The claim-all
 * button shares the pending check, so the two kinds of claim don't overlap.
 */
#include "ui/pass/reward_cell.h"

#include "app/audio/ui_sounds.h"
#include "app/online/social_server.h"
#include "app/screens/scene_manager.h"
#include "avatars/render/product_picture.h"
#include "foundation/text/local_numbers.h"
#include "model/messages/rewards.h"
#include "platform/canvas/safe_setters.h"
#include "platform/frame/frame_time.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "ui/pass/reward_track.h"
#include "ui/rewards/item_reward.h"
#include "widgets/currency/flying_reward.h"
#include "widgets/screens/network_warning.h"
#include "widgets/sprites/rarity_background.h"

namespace Vantrell::Game {

namespace {

using Utils::Extensions::SafeSetActive;

// Shared by the cells through InWorld. The event reaches those that are enabled at the moment of
// the upgrade, the time those that are enabled just after it.
struct LastPassUpgrade {
    std::optional<double> time;
    Event<> onUpgrade;
};

// With an upgrade at second 20.0, a cell enabled at 20.9 still plays the unlocking and one enabled
// at 21.0 doesn't. Without any upgrade the answer is false.
bool WasPassJustUpgraded() {
    const std::optional<double> time = InWorld<LastPassUpgrade>().time;
    return time && FrameTime::Now().SinceLaunch - *time < 1;
}

bool IsRevealClosed() { return !SceneManager::IsSceneLoaded(Scene::ItemReward); }

// The predicate accepts every request of this type, so a pending claim of everything counts
// whichever pass it names.
bool IsClaimOfAllPending() {
    return SocialServer::Instance().HasPendingRequestWhere<ClaimAllBattlePassRewardsRequest>(
        [](const ClaimAllBattlePassRewardsRequest&) { return true; });
}

// The product id is part of the comparison because one side of a slot can hold several rewards,
// which differ in nothing else here.
bool IsSameClaim(const ClaimBattlePassRewardRequest& a, const ClaimBattlePassRewardRequest& b) {
    return a.BattlePassId == b.BattlePassId && a.SlotToClaim == b.SlotToClaim && a.IsPremium == b.IsPremium &&
           a.RewardProductId == b.RewardProductId;
}

}  // namespace

const ObjectType<RunnerPassRewardItem> RunnerPassRewardItem::Type{
    "RunnerPassRewardItem",
    Required<&RunnerPassRewardItem::_icon>(),
    Required<&RunnerPassRewardItem::_amountLabel>(),
    Required<&RunnerPassRewardItem::_buttonImage>(),
    Required<&RunnerPassRewardItem::_buttonImageAtlas>(),
    Field<&RunnerPassRewardItem::_freeLabelContainer>(),
    Field<&RunnerPassRewardItem::_premiumLockedContainer>(),
    Field<&RunnerPassRewardItem::_claimedContainer>(),
    Field<&RunnerPassRewardItem::_nextOverlay>(),
    Field<&RunnerPassRewardItem::_selectedOutline>(),
    Field<&RunnerPassRewardItem::_shineEffect>(),
    Field<&RunnerPassRewardItem::_claimEffect>(),
    Field<&RunnerPassRewardItem::_UIEffectUnlock>(),
    Field<&RunnerPassRewardItem::_lockDisableDelayAfterPassUpgrade>(),
    Operation<&RunnerPassRewardItem::OnClick>(),
};

// The repeating tier has a single template, so its size is never considered; the other two types
// pick by size. The clone belongs to the given parent, and the caller gets only a reference, valid
// until that object is destroyed.
RunnerPassRewardItem& RewardCellTemplates::Make(PassRewardType type, int productId, SceneObject& parent) const {
    const bool isBig = IsPassRewardBig(productId);
    const Ref<SceneObject>& cell = type == PassRewardType::Repeating ? Repeating
                                   : type == PassRewardType::Premium ? (isBig ? PremiumBig : Premium)
                                                                     : (isBig ? FreeBig : Free);
    return *cell->Clone(&parent)->GetComponent<RunnerPassRewardItem>();
}

// Showing

void RunnerPassRewardItem::Setup(PassRewardType type, int productId, int amount, const BattlePassSlot& slot,
                                 const ShownPass& pass) {
    _type = type;
    // Only the address is kept, so the slot has to outlive the cell.
    _slot = &slot;
    _pass = pass;
    ShowProduct(productId, amount);
    // When the clone was first enabled it had no pass and OnEnable returned at once, so it is run
    // again here. An inactive cell is left alone and catches up when it is enabled.
    if (IsWorking()) OnEnable();
}

// Leaves _pass and _slot empty, which is what makes OnEnable and OnClick return at once: such a
// cell neither listens nor claims.
void RunnerPassRewardItem::SetupForPurchase(int productId, int amount) { ShowProduct(productId, amount); }

void RunnerPassRewardItem::ShowProduct(int productId, int amount) {
    _productId = productId;
    _amount = amount;
    _icon->Show(PassPreview::IconOverride(productId));
    _amountLabel->SetText(std::to_string(amount));
    _amountLabel->GetObject()->SetActive(amount != 1);
    _buttonImage->SetSprite(
        _buttonImageAtlas->GetSprite(SetSpriteRarityBackground::GetBackgroundSpriteName(productId)));
}

void RunnerPassRewardItem::OnEnable() {
    if (!_pass) return;
    // This can run more than once without an OnDisable between, through enabling and through
    // Setup. Without the clearing each event would be handled twice, and a claim would play its
    // effects twice.
    _subscriptions.clear();
    _subscriptions.push_back(
        RunnerPassRewardListAdapter::RefreshActiveElements.Subscribe([this] { StartRoutine(Refresh()); }));
    _subscriptions.push_back(
        SocialServer::OnNetworkSuccessEvent.Subscribe<&RunnerPassRewardItem::NetworkSuccessCallback>(this));
    _subscriptions.push_back(PassPreview::OnShowPreviewRunnerPass.Subscribe(
        [this](PreviewType, const PassPreview::Request&) { SafeSetActive(_selectedOutline, IsPreviewed()); }));
    _subscriptions.push_back(
        InWorld<LastPassUpgrade>().onUpgrade.Subscribe([this] { StartRoutine(PlayUnlockEffect()); }));
    SetState();
    // For a cell that missed the event because it was not enabled when the pass was upgraded. It
    // follows SetState, which would otherwise take the lock away at once.
    if (WasPassJustUpgraded()) StartRoutine(PlayUnlockEffect());
}

// Its routines end here, and what they began must not come back with the cell.
void RunnerPassRewardItem::OnDisable() {
    _subscriptions.clear();
    _justUpgradedPass = false;
    SafeSetActive(_claimEffect, false);
    SafeSetActive(_UIEffectUnlock, false);
}

// The product alone wouldn't do, since the same one may be the reward of several tiers or of both
// sides.
bool RunnerPassRewardItem::IsPreviewed() const {
    const PassPreview::Request& last = PassPreview::LastPreviewed();
    return last.ProductId == _productId && last.StepId == _slot->StepId && last.RewardType == _type;
}

void RunnerPassRewardItem::SetState() {
    const RewardState state = GetRewardState(*_pass, *_slot, _productId, IsPremium());
    const int repeats = CountOpenRepeats(*_pass, *_slot);
    // With an amount of 50, three open repeats read "3 × 50", while one or none reads plain "50".
    _amountLabel->SetText(repeats >= 2 ? Format("{0} × {1}", repeats, LocalNumber(_amount)) : std::to_string(_amount));
    _buttonImage->SetSprite(_buttonImageAtlas->GetSprite(
        state.IsClaimable ? "ButPrimary_Flat" : SetSpriteRarityBackground::GetBackgroundSpriteName(_productId)));
    SafeSetActive(_shineEffect, state.IsClaimable);
    SafeSetActive(_claimedContainer, state.IsClaimed);
    SafeSetActive(_freeLabelContainer, state.IsMarkedFree);
    // After an upgrade the pass data no longer calls the reward locked, so the flag holds the lock
    // in place until its opening has been shown.
    SafeSetActive(_premiumLockedContainer, state.IsLocked || _justUpgradedPass);
    SafeSetActive(_nextOverlay, state.IsUpcoming);
    SafeSetActive(_selectedOutline, IsPreviewed());
}

// The state is read after the wait, not before, so it includes whatever changed while the reveal
// was open.
Routine RunnerPassRewardItem::Refresh() {
    co_await Until(IsRevealClosed);
    SetState();
}

void RunnerPassRewardItem::OnUpgradePass() {
    LastPassUpgrade& upgrade = InWorld<LastPassUpgrade>();
    upgrade.time = FrameTime::Now().SinceLaunch;
    upgrade.onUpgrade.Raise();
}

Routine RunnerPassRewardItem::PlayUnlockEffect() {
    // Leaves before the flag is raised: a cell without the effect loses its lock at an ordinary
    // refresh.
    if (!_UIEffectUnlock) co_return;
    _justUpgradedPass = true;
    SafeSetActive(_premiumLockedContainer, true);
    co_await Until(IsRevealClosed);
    _UIEffectUnlock->SetActive(true);
    co_await Seconds(_lockDisableDelayAfterPassUpgrade);
    // The flag has to fall before the refresh, because SetState would otherwise draw the lock
    // again.
    _justUpgradedPass = false;
    co_await Refresh();
}

// Claiming

void RunnerPassRewardItem::OnClick() {
    if (!_pass) return;
    if (!IsPreviewed()) PassPreview::PreviewRunnerPassReward(_productId, _amount, *_slot, _type);
    if (GetRewardState(*_pass, *_slot, _productId, IsPremium()).IsClaimable) Claim();
    RunnerPassRewardListAdapter::InvokeRefreshActiveElements();
}

void RunnerPassRewardItem::Claim() {
    SocialServer& server = SocialServer::Instance();
    const ClaimBattlePassRewardRequest claim{_pass->Config->id, _slot->StepId, IsPremium(), _productId};
    const auto isThisClaim = [&](const ClaimBattlePassRewardRequest& other) { return IsSameClaim(claim, other); };
    // A pending claim of everything would include this reward, and a pending claim of the same
    // reward is caught below, so quick taps send one request.
    if (!NetworkWarning::RequireConnection() || IsClaimOfAllPending()) return;
    if (server.HasPendingRequestWhere<ClaimBattlePassRewardRequest>(isThisClaim)) return;
    const Request request = claim;
    server.SendRequest(request);
    ItemReward::Prewarm(request);
}

void RunnerPassRewardItem::NetworkSuccessCallback(const Request* request, const Response& response) {
    // Every bound and enabled cell hears every successful answer, so the request, the kind of
    // answer and all four parts of the claim must fit before this cell reacts.
    const auto* claim = request ? request->As<ClaimBattlePassRewardRequest>() : nullptr;
    if (!claim || !response.As<ClaimBattlePassRewardResponse>()) return;
    if (!IsSameClaim(*claim, {_pass->Config->id, _slot->StepId, IsPremium(), _productId})) return;
    StartRoutine(PlayClaimEffect());
    FlyReward(GetTransform(), {.ProductId = _productId, .Amount = _amount});
}

Routine RunnerPassRewardItem::PlayClaimEffect() {
    // Switched off first, so that switching it on starts the effect afresh even if the last one
    // was still active.
    SafeSetActive(_claimEffect, false);
    co_await Until(IsRevealClosed);
    SafeSetActive(_claimEffect, true);
    PlayUiSound("ClaimMinor");
}

bool ClaimAllPassRewards(const ShownPass& pass) {
    // The order matters: a claim already on its way counts as success before the connection is
    // looked at, and the connection is only asked for when there is something to claim.
    if (IsClaimOfAllPending()) return true;
    if (pass.CountClaimable() == 0 || !NetworkWarning::RequireConnection()) return false;
    const Request request = ClaimAllBattlePassRewardsRequest{pass.Config->id};
    SocialServer::Instance().SendRequest(request);
    ItemReward::Prewarm(request);
    return true;
}

// The button that claims everything, once the track has glided to where the player stands. Who leaves the screen on the
// way gets it then.
class ClaimAllRunnerPassPrizes final : public Component {
public:
    static const ObjectType<ClaimAllRunnerPassPrizes> Type;

    // A second press on the way begins the glide anew, which drops the end of the first.
    void OnClickClaimAll() {
        if (!_pass || _pass->CountClaimable() == 0 || IsClaimOfAllPending()) return;
        _isGliding = true;
        _track->GlideToRow(_pass->ActiveSlot().StepId, _secondsSmoothScrollClaimAll, [this] { Claim(); });
    }

private:
    void OnStart() override { _pass = ShownPass::ActiveOrLog("ClaimAllRunnerPassPrizes could not find Pass Scene!"); }
    // Completes a claim whose glide was cut short by leaving the screen. Without a press
    // _isGliding is false and nothing is sent.
    void OnDestroy() override {
        if (SceneManager::IsSceneLoaded(Scene::MainMenu)) Claim();
    }

    void Claim() {
        // Taking the flag makes the claim happen once per press, whether the glide ends or the
        // object is destroyed first. The flag is only set when there is a pass, so _pass holds a
        // value here.
        if (std::exchange(_isGliding, false)) ClaimAllPassRewards(*_pass);
    }

    Ref<RunnerPassRewardListAdapter> _track;
    float _secondsSmoothScrollClaimAll = 0.75f;

    bool _isGliding = false;
    std::optional<ShownPass> _pass;
};

const ObjectType<ClaimAllRunnerPassPrizes> ClaimAllRunnerPassPrizes::Type{
    "ClaimAllRunnerPassPrizes",
    Required<&ClaimAllRunnerPassPrizes::_track>(),
    Field<&ClaimAllRunnerPassPrizes::_secondsSmoothScrollClaimAll>(),
    Operation<&ClaimAllRunnerPassPrizes::OnClickClaimAll>(),
};

}  // namespace Vantrell::Game
