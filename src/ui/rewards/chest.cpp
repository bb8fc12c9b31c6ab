/*
 * Takes a loot chest from its entry to its exit, and puts its figure in place. ChestView is a
 * small state machine: OnFrame measures the time in the present phase, Continue makes the step to
 * the next, whether the timer or a tap calls for it, and Begin resets what belongs to a phase.
 * ContainerView makes this a stage of the reward screen. ChestSetter clones the figure and hands
 * over its animator, which has to happen before ChestView::Set, as that plays the entry on it.
 */
#include "ui/rewards/chest.h"

#include <algorithm>

#include "app/audio/ui_sounds.h"
#include "foundation/services/chance.h"
#include "model/store/store_configuration.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "platform/tweens/look_tweens.h"

namespace Vantrell::Game {

const ObjectType<ChestView> ChestView::Type{
    "ChestView",
    ItemReward::ViewBase::Type,
    Required<&ChestView::_tapToOpen>(),
    Field<&ChestView::_enterDelay>(),
    Field<&ChestView::_proceedDelay>(),
    Field<&ChestView::_tapToOpenDelay>(),
    Field<&ChestView::_idleActionFrequency>(),
    Field<&ChestView::_fadeDelay>(),
    Field<&ChestView::_fadeDuration>(),
    Field<&ChestView::_fading>(),
};

bool ChestView::Set(const Product& product, int, bool, bool) {
    if (!ItemKinds::IsLootChest(product.ProductId)) return false;
    PlayUiSound("ChestPresent");
    GetObject()->SetActive(true);
    if (_fading) {
        // A fade still running from the last chest would go on to hide this one.
        KillTweens(*_fading);
        _fading->SetAlpha(1);
    }
    Begin(Phase::Entering);
    if (_target) {
        _target->Play("Chests_Entry");
        // A step of no time puts the figure into the first pose of its entry at once, while the
        // speed is still 0.
        _target->Update(0);
    }
    return true;
}

void ChestView::Begin(Phase phase) {
    _phase = phase;
    _activeTime = 0;
    _nextIdleAction = Current<Chance>().Between(_idleActionFrequency.X, _idleActionFrequency.Y);
    _tapToOpen->SetActive(false);
    // Speed 0 holds the entry at its start until _enterDelay is over. The later phases set it to
    // 1, which also ends a hurried opening.
    SetSpeed(phase == Phase::Entering ? 0 : 1);
}

void ChestView::OnFrame() {
    // While the chest is still opening no time is counted, so _proceedDelay runs from the moment
    // it stands open.
    if (_phase == Phase::Finished || (_phase == Phase::Opening && !IsChestOpen())) return;
    _activeTime += FrameTime::Now().Step;
    // A closed chest has no time limit: it stays until Continue is called from outside.
    if (_phase == Phase::Closed) return Fidget();
    if (_activeTime >= (_phase == Phase::Entering ? _enterDelay : _proceedDelay)) Continue();
}

void ChestView::Fidget() {
    if (_activeTime >= _tapToOpenDelay) _tapToOpen->SetActive(true);
    // The rest is counted only in an idle state, so the length of a fidget doesn't shorten the
    // pause after it.
    if (!_target || _target->IsInTransition() || !_target->GetCurrentState().IsTag("Idle")) return;
    _nextIdleAction -= FrameTime::Now().Step;
    if (_nextIdleAction > 0) return;
    _nextIdleAction = Current<Chance>().Between(_idleActionFrequency.X, _idleActionFrequency.Y);
    _target->SetTrigger("Chests_Idle_Action");
    PlayUiSound("ChestReady");
}

bool ChestView::Continue() {
    constexpr float hurriedSpeed = 3;
    if (_phase == Phase::Entering) {
        Begin(Phase::Closed);
    } else if (_phase == Phase::Closed) {
        Begin(Phase::Opening);
        PlayUiSound("ChestOpen");
        if (_target) _target->SetTrigger("Chests_Open");
    } else if (!IsChestOpen()) {
        SetSpeed(hurriedSpeed);
    } else if (_phase == Phase::Opening) {
        Begin(Phase::Finished);
        if (_target) _target->SetTrigger("Chests_Open_Exit");
        // The phase is already Finished here, so the cards can come while the chest is still
        // fading.
        if (_fading) TweenAlpha(*_fading, 0, _fadeDuration).SetDelay(_fadeDelay).SetEase(Ease::InOutSine);
    }
    return IsFinished();
}

bool ChestView::IsChestOpen() const {
    // Without a figure there is no animation to wait for, and the phases go on by their delays
    // alone.
    if (!_target) return true;
    const AnimatorStateInfo state = _target->GetCurrentState();
    return (state.IsName("Chest_Open") && state.NormalizedTime >= 1) || state.IsName("Chests_Open_Idle") ||
           state.IsName("Chests_Open_Exit");
}

void ChestView::SetSpeed(float speed) {
    if (_target) _target->Speed = speed;
}

const ObjectType<ContainerView> ContainerView::Type{"ContainerView", RewardView::Type,
                                                    Required<&ContainerView::_chestView>()};

bool ContainerView::Show(const ItemRewardData& data) {
    const Product* chest = StoreConfiguration::GetProduct(data.ContainerId, ProductKind::LootChest);
    if (!chest) return false;
    GetObject()->SetActive(true);
    return _chestView->Set(*chest, 1, /*summary=*/false, /*muteSound=*/false);
}

const ObjectType<ChestSetter> ChestSetter::Type{"ChestSetter", Field<&ChestSetter::_chests>()};

void ChestSetter::Set(int productId) {
    if (_instantiatedChest) _instantiatedChest->DestroyNow();
    const auto entry = std::ranges::find(_chests, productId, &ChestEntry::ProductId);
    if (entry == _chests.end() || !entry->ChestTemplate) return;
    _instantiatedChest = entry->ChestTemplate->Clone(GetObject());
    // Inactive ones count too, because the reward screen switches its stages off just before it
    // calls this.
    if (auto* view = GetObject()->GetComponentInParent<ChestView>(Inactive::Include))
        view->SetTarget(_instantiatedChest->GetComponent<Animator>());
}

}  // namespace Vantrell::Game
