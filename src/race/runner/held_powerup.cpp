/*
 * Turns a runner's input and inventory into hold toggles, release triggers, an aim direction and
 * an object in the hand. DoPowerup takes each frame to one of three ends: a cast releases, a
 * pressed or pending powerup is held, and otherwise the hand is emptied. Hold and Release first
 * swap in the powerup's clips, then settle the aim; ShowPowerup and HidePowerup look after the
 * attachment. UpdateHideDelay has to be called with the passing time, or a delayed hiding never
 * comes to its end.
 */
#include "race/runner/held_powerup.h"

#include "avatars/builder/animal_mesh.h"
#include "avatars/render/mesh_to_texture.h"
#include "model/display/race_geometry.h"
#include "platform/objects/object_fields.h"
#include "race/driver/game_controller.h"
#include "race/runner/attachments.h"
#include "race/runner/player.h"
#include "race/tutorial/onboarding.h"
#include "simulation/behaviors/powerups/auto_aim.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/entities/powerup_entity.h"

namespace Vantrell::Game {

using namespace Qelm;

const ObjectType<DynamicAnimationOverride> DynamicAnimationOverride::Type{
    "DynamicAnimationOverride",
    Field<&DynamicAnimationOverride::PowerupId>(),
    Field<&DynamicAnimationOverride::_animatorOverride>(),
};

// Clips it doesn't name stay as they were; of two pairs with the same original, the later wins.
void DynamicAnimationOverride::ApplyTo(ClipOverrides& overrides) const {
    for (const Pair& pair : _animatorOverride) overrides[pair.Original] = pair.Replacement;
}

void DynamicPowerupAnimationHelper::PreWarm(const QelmConfig& config) {
    for (const auto& [id, powerup] : config.GetPowerups()) TryGet(id);
}

const DynamicAnimationOverride* DynamicPowerupAnimationHelper::TryGet(int powerupId) {
    const auto* clips = FindAsset<DynamicAnimationOverride>(Format("Objects/DynamicAnimations/{0}", powerupId));
    // An asset whose own PowerupId differs from the id in its path is treated as absent.
    return clips && clips->PowerupId == powerupId ? clips : nullptr;
}

// Relies on the runner listing its active powerups oldest first: the last match wins. Ids that
// resolve to no entity are skipped.
PowerupEntity* FindActivePowerup(const PlayerEntity& runner, int type, int offset) {
    PowerupEntity* newest = nullptr;
    for (const int id : runner.ActivePowerups(offset)) {
        auto* powerup = runner.GetSession().TryGetPowerup<PowerupEntity>(id);
        if (powerup && powerup->GetEntityType() == type) newest = powerup;
    }
    return newest;
}

namespace {

struct HandMove {
    using Toggles = PlayerAnimationData::ToggleParameters;
    using Triggers = PlayerAnimationData::TriggerParameters;

    AnimationType kind;
    bool Toggles::*ready;
    bool Triggers::*release;
};

// A kind without a row, such as Default, sets no toggle and no trigger; ResetPowerupReady uses
// that to clear all the toggles.
constexpr HandMove handMoves[] = {
    {AnimationType::Throw, &HandMove::Toggles::PowerupThrowAim, &HandMove::Triggers::PowerupThrow},
    {AnimationType::Drop, &HandMove::Toggles::PowerupDropHold, &HandMove::Triggers::PowerupDrop},
    {AnimationType::Trigger, &HandMove::Toggles::PowerupTriggerHold, &HandMove::Triggers::PowerupTrigger},
    {AnimationType::Shoot, &HandMove::Toggles::PowerupShootAim, &HandMove::Triggers::PowerupShoot},
    {AnimationType::Generic, &HandMove::Toggles::PowerupGenericHold, &HandMove::Triggers::PowerupGeneric},
    {AnimationType::Swing, &HandMove::Toggles::PowerupSwingAim, &HandMove::Triggers::PowerupSwing},
};

void TriggerPowerupReady(const AnimationMoment& now, AnimationType kind) {
    for (const HandMove& move : handMoves) now.Toggles.*move.ready = move.kind == kind;
}

void ResetPowerupReady(const AnimationMoment& now) { TriggerPowerupReady(now, AnimationType::Default); }

bool IsAimedByDragging(const PowerupConfig& powerup) { return !Onboarding::Instance() && powerup.CanAim(); }

// Index 2 stands for the special and 1 for the ability, whose ids come from the runner; otherwise
// the inventory names the cast powerup itself.
int GetPendingId(const AnimationMoment& now) {
    const InventoryState& inventory = now.Delayed.InventoryState;
    if (inventory.PowerupCastIndex == 2) return now.Runner.GetSpecialId();
    return inventory.PowerupCastIndex == 1 ? now.Runner.GetAbilityId() : inventory.PowerupCastType;
}

void ApplyAutoAimOverride(const AnimationMoment& now, const PowerupConfig& powerup) {
    // The aim comes from the cast entity, so while none is active the default aim set by Release
    // stays.
    const PowerupEntity* cast = powerup.CanAutoAim() ? FindActivePowerup(now.Runner, powerup.Id, 0) : nullptr;
    if (const auto* autoAim = cast ? cast->TryGetBehaviorOfType<AutoAimBehavior>() : nullptr) {
        HeldPowerup::SetAimDirection(now.Floats, Utils::Extensions::ToAimDirection(autoAim->TryAutoAim(0)));
    }
}

}  // namespace

// Needs a player whose entity is set. The animator's clips are copied here, before a powerup of
// this runner changes them, as the base that each later swap starts from.
HeldPowerup::HeldPowerup(Player& player, Animator& animator)
    : _player(player), _animator(animator), _ownClips(animator.GetOverrides()) {
    DynamicPowerupAnimationHelper::PreWarm(player.GetPlayerEntity()->GetSession().GetConfig());
}

void HeldPowerup::SetAimDirection(PlayerAnimationData::FloatParameters& floats, Vector2 aim) {
    const float length = aim.Length();
    floats.AimX = length > 0.00001f ? aim.X / length : 1;
    floats.AimY = length > 0.00001f ? aim.Y / length : 0;
}

void HeldPowerup::DoPowerup(const AnimationMoment& now) {
    const QelmConfig& config = now.Session.GetConfig();
    const InventoryState& inventory = now.Delayed.InventoryState;
    // Cleared each time, so a hold lasts only while Hold sets it again.
    ResetPowerupReady(now);
    if (now.Delayed.FinishedRace) return HidePowerup();

    if (IsCast(now)) {
        const PowerupConfig* powerup = config.TryGetPowerup(inventory.PowerupCastType);
        // A cast frame that is shown again hides the hand but doesn't trigger the release a second
        // time.
        if (powerup && _releasedFrame < inventory.PowerupCastFrame) Release(now, *powerup);
        _releasedFrame = std::max(_releasedFrame, inventory.PowerupCastFrame);
        _wasDrag = false;
        return HidePowerup();
    }

    const QelmInput& input = *now.Runner.GetInput(now.Offset);
    const bool isActive = input.HasAim || input.Action || input.AbilityButton || input.SpecialButton;
    const bool isPending = !isActive && now.Frame < inventory.PowerupCastFrame;
    if (!isActive && !isPending) return HidePowerup();
    const int id = isPending ? GetPendingId(now) : FindPressedId(now, input);
    if (const PowerupConfig* powerup = config.TryGetPowerup(id)) Hold(now, *powerup, input, isPending);
    // Release falls back on this when no last aim input is known.
    if (!isPending) _wasDrag = true;
}

// A rollback, or a display that is faster than the race, shows the frame of a cast again. On a slow connection a
// rival's cast becomes known only after its frame, and is then shown late.
bool HeldPowerup::IsCast(const AnimationMoment& now) const {
    // With a cast at 100, a delayed frame of 98 and a shown frame of 105, the cast is caught up on
    // if the last release was before 100. DoPowerup then stores 100, and the late case stays
    // false.
    const int cast = now.Delayed.InventoryState.PowerupCastFrame;
    return now.Frame == cast || (now.DelayedFrame <= cast && cast < now.Frame && _releasedFrame < cast);
}

// The ability goes before the special, and a button whose powerup isn't ready falls through to the
// next; 0 means that nothing usable is pressed.
int HeldPowerup::FindPressedId(const AnimationMoment& now, const QelmInput& input) const {
    if (input.AbilityButton && _player.CanUseAbility()) return now.Runner.GetAbilityId();
    if (input.SpecialButton && _player.CanUseSpecial()) return now.Runner.GetSpecialId();
    return input.Action ? now.Delayed.InventoryState.PowerupID : 0;
}

// Between the letting go and the cast it keeps the aim that it had.
void HeldPowerup::Hold(const AnimationMoment& now, const PowerupConfig& powerup, const QelmInput& input,
                       bool isPending) {
    CheckForAndApplyDynamicAnimation(powerup.Id);
    const QelmInput* atCast = isPending ? now.Runner.GetLastAimInput(now.Offset) : nullptr;
    // A pending cast with no known aim input counts as aimed.
    const bool hasAim = atCast ? atCast->Aim != 0 : isPending || input.HasAim;
    if (hasAim && IsAimedByDragging(powerup)) {
        TriggerPowerupReady(now, powerup.DragAnimType);
        if (input.HasAim) {
            Vector2 aim = Utils::Extensions::ToAimDirection(input.Aim);
            // Folds a backward aim to the front: an X of -0.5 becomes 0.5, so such an aim never
            // asks for the left hand below.
            if (powerup.AimType == PowerupAimType::FWD180) aim.X = std::abs(aim.X);
            SetAimDirection(now.Floats, aim);
            _lastConfirmedAim = aim.X;
        }
    } else {
        TriggerPowerupReady(now, powerup.PressAnimType);
        SetAimDirection(now.Floats, {powerup.DefaultAimX, powerup.DefaultAimY});
        _lastConfirmedAim = powerup.DefaultAimX;
    }
    ShowPowerup(powerup, _lastConfirmedAim < 0);
}

void HeldPowerup::Release(const AnimationMoment& now, const PowerupConfig& powerup) {
    CheckForAndApplyDynamicAnimation(powerup.Id);
    if (const QelmInput* atCast = now.Runner.GetLastAimInput(now.Offset)) _wasDrag = atCast->HasAim;
    const bool wasAimed = _wasDrag && IsAimedByDragging(powerup);
    if (!wasAimed) {
        SetAimDirection(now.Floats, {powerup.DefaultAimX, powerup.DefaultAimY});
        ApplyAutoAimOverride(now, powerup);
    }
    for (const HandMove& move : handMoves) {
        if (move.kind == (wasAimed ? powerup.DragAnimType : powerup.PressAnimType)) now.Triggers.*move.release = true;
    }
    if (powerup.TriggerHitAnimationOnUse) now.ShowHit(now.Floats.AimX, now.Floats.AimY);
}

// The clips stay until another powerup is used, so that a throw is played to its end.
void HeldPowerup::CheckForAndApplyDynamicAnimation(int powerupId) {
    if (std::exchange(_animatedPowerupId, powerupId) == powerupId) return;
    // Starting from the runner's own clips drops those of the powerup before.
    ClipOverrides overrides = _ownClips;
    if (const auto* clips = DynamicPowerupAnimationHelper::TryGet(powerupId)) clips->ApplyTo(overrides);
    _animator.SetOverrides(overrides);
}

// It becomes a part of the runner's picture, and so is tinted, faded and sorted with that.
void HeldPowerup::ShowPowerup(const PowerupConfig& powerup, bool leftHand) {
    constexpr int baseballBat = 7502;
    if (powerup.Id == baseballBat && _player.IsLocalPlayer()) leftHand = false;
    if (_activePowerupConfig != &powerup) RemovePowerupAttachment();
    if (!_activePowerup) _activePowerup = Attachments::GetAttachment(powerup.Id);
    if (!_activePowerup) return;
    // Set before GetAttachPoint, which reads the hand from it.
    _activePowerupConfig = &powerup;
    SceneObject* hand = GetAttachPoint(!leftHand);
    if (_activePowerup->GetParent() != hand) Attachments::Attach(*_activePowerup, hand, &_player.GetPicture());
    _activePowerup->GetTransform().SetLocalScale({1, 1, leftHand ? -1.0f : 1.0f});
}

// The powerup's setting overrules the aim: with LEFT, an aim to the right uses the left hand and
// one to the left the right hand. NONE, or a hand bone that is missing, gives the powerup bone;
// without that the result is null.
SceneObject* HeldPowerup::GetAttachPoint(bool rightHand) const {
    const auto& bones = _player.GetPlayerMesh()->Bones.PowerUps;
    const HandAttachmentType hand = _activePowerupConfig->HandAttachment;
    if (hand == HandAttachmentType::LEFT) rightHand = !rightHand;
    if (hand == HandAttachmentType::ALWAYSRIGHT) rightHand = true;
    if (hand == HandAttachmentType::ALWAYSLEFT) rightHand = false;
    Transform* bone = rightHand ? bones.RightHand : bones.LeftHand;
    if (!bone || hand == HandAttachmentType::NONE) bone = bones.PowerUpBone;
    return bone ? bone->GetObject() : nullptr;
}

void HeldPowerup::HidePowerup() {
    // DoPowerup calls this again and again while nothing is held; a countdown already running is
    // left alone, or it would start over each time.
    if (!_activePowerup || _hideDelay > 0) return;
    // The config counts in frames: half of FramesPerSecond gives 0.5 seconds.
    _hideDelay = float(_activePowerupConfig->AttachmentHideDelay) / GameController::FramesPerSecond;
    if (_hideDelay <= 0) RemovePowerupAttachment();
}

void HeldPowerup::UpdateHideDelay(float seconds) {
    if (_hideDelay > 0 && (_hideDelay -= seconds) <= 0) RemovePowerupAttachment();
}

void HeldPowerup::RemovePowerupAttachment() {
    // Also ends a running countdown, so that it can't take away the next attachment.
    _hideDelay = 0;
    if (!_activePowerup) return;
    // Out of the picture first, while the object still exists. ShowPowerup relies on the Ref
    // reading as empty after DestroyNow.
    Attachments::Remove(*_activePowerup, _activePowerup->GetParent(), &_player.GetPicture());
    _activePowerup->DestroyNow();
}

}  // namespace Vantrell::Game
