// Turns a runner's snapshots into the parameters of its animation, in each displayed frame.
// Nothing is queued: every toggle follows anew from the frame stamps in the snapshots, so after a rollback the next
// write simply shows the corrected history.
#pragma once

#include <array>
#include <optional>

#include "race/runner/held_powerup.h"

namespace Vantrell::Game {

class AnimatorTriggers;
class PlayerAnimator;

class PlayerAnimationWriter final : public Component {
public:
    static const ObjectType<PlayerAnimationWriter> Type;
    // For how many frames after its stamp a move is shown.
    static constexpr int TriggerBoolFrameDuration = 10;
    static constexpr int TriggerBoolLongFrameDuration = 15;
    static constexpr int TriggerBoolExtraLongFrameDuration = 20;

    // Runners greet the player from a frame within the first range to one within the second, ends included.
    std::array<int, 2> EnterRaceStartFrameRange{30, 40};
    std::array<int, 2> EnterRaceEndFrameRange{60, 70};

    void Initialize(Player& player, PlayerAnimator& animator);
    void ShiftStartFrames();  // draws how much later than others it gets on its marks

    void WriteAnimationData(int roundTripFrames);
    void SetAimDirection(float x, float y) { HeldPowerup::SetAimDirection(GetAnimationData().Floats, {x, y}); }
    Qelm::PlayerAnimationData& GetAnimationData() const;

private:
    void OnFrame() override;

    void DoEntry(const AnimationMoment& now);
    void DoCountdown(const AnimationMoment& now) const;
    void DetermineSlope(const AnimationMoment& now);
    bool DoFreeze() const;
    void DoRespawn(const AnimationMoment& now) const;
    void DoAbilityAnimations(const AnimationMoment& now) const;
    void DoPassive(const AnimationMoment& now) const;
    void CatchAlls(const AnimationMoment& now) const;
    void ForceFixRewindArtifacts() const;

    Ref<Player> _player;
    Ref<Animator> _animator;
    Ref<AnimatorTriggers> _animatorTriggers;
    std::optional<HeldPowerup> _heldPowerup;

    int _firstActingFrame = -1;
    std::array<int, 2> _enterRaceFrameRange{};  // counted from that frame
    int _startFrameVariance = 0;
    int _respawnFrames = 5;  // it gets up so long before its new life begins
    Vector2 _lastKnownSlopeNormal{0, 1};
    int _lastPassiveId = 0;  // of the write before, for a session that keeps no history
};

}  // namespace Vantrell::Game
