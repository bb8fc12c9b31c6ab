// The part of a runner's animation that concerns its powerups: how it holds, aims and lets go of one, the thing in its
// hand, and the clips that a powerup has of its own.
#pragma once

#include "platform/animation/animator.h"
#include "race/runner/animation_moment.h"

namespace Vantrell::Game {

class Player;

// Clips that take the place of the runner's while it uses one powerup: the asset "Objects/DynamicAnimations/" and its
// id.
class DynamicAnimationOverride final : public Asset {
public:
    static const ObjectType<DynamicAnimationOverride> Type;

    int PowerupId = 7000;
    void ApplyTo(ClipOverrides& overrides) const;

private:
    struct Pair {
        std::string Original;
        Ref<AnimationClip> Replacement;
        static constexpr auto Fields() { return FieldList(Field<&Pair::Original>(), Field<&Pair::Replacement>()); }
    };
    std::vector<Pair> _animatorOverride;
};

struct DynamicPowerupAnimationHelper {
    static void PreWarm(const Qelm::QelmConfig& config);
    static const DynamicAnimationOverride* TryGet(int powerupId);  // null for most
};

// The newest of that type among the runner's active ones; null when there is none.
Qelm::PowerupEntity* FindActivePowerup(const Qelm::PlayerEntity& runner, int type, int offset);

class HeldPowerup {
public:
    HeldPowerup(Player& player, Animator& animator);

    void DoPowerup(const AnimationMoment& now);
    void UpdateHideDelay(float seconds);

    // Normalised; no direction at all is forwards.
    static void SetAimDirection(Qelm::PlayerAnimationData::FloatParameters& floats, Vector2 aim);

private:
    bool IsCast(const AnimationMoment& now) const;
    int FindPressedId(const AnimationMoment& now, const Qelm::QelmInput& input) const;
    void Hold(const AnimationMoment& now, const Qelm::PowerupConfig& powerup, const Qelm::QelmInput& input,
              bool isPending);
    void Release(const AnimationMoment& now, const Qelm::PowerupConfig& powerup);
    void CheckForAndApplyDynamicAnimation(int powerupId);

    void ShowPowerup(const Qelm::PowerupConfig& powerup, bool leftHand);
    SceneObject* GetAttachPoint(bool rightHand) const;
    void HidePowerup();  // after the powerup's delay
    void RemovePowerupAttachment();

    Player& _player;  // both outlive the writer that owns this
    Animator& _animator;
    const ClipOverrides _ownClips;  // the animal's proportions and eyelids
    int _animatedPowerupId = 0;

    bool _wasDrag = false;
    float _lastConfirmedAim = 0;  // its X
    int _releasedFrame = 0;       // no rollback takes that back

    Ref<SceneObject> _activePowerup;
    const Qelm::PowerupConfig* _activePowerupConfig = nullptr;
    float _hideDelay = 0;  // seconds
};

}  // namespace Vantrell::Game
