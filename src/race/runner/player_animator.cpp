/*
 * Carries a runner's animation data into its Animator and lets a recorded stretch be scrubbed. In
 * each frame PlayerAnimator fetches the data from the player's entity and hands it to
 * PlayerAnimatorController, which writes the parameters by table and then sets the layer weights.
 * Initialize must have run before that does anything, called by the owner or by OnStart when the
 * component initialises itself. The timeline methods work only when recording is allowed, and
 * expect a press, then drags, then a release.
 */
#include "race/runner/player_animator.h"

#include <algorithm>

#include "platform/objects/object_fields.h"
#include "race/runner/player.h"

namespace Vantrell::Game {

namespace {

constexpr int recordedFrames = 90;

// The member pointer carries its group's type, and that type picks the group from the tuple, so
// the four groups must be of distinct types. The value leaves as a float: a toggle that is on
// becomes 1, one that is off 0.
template <auto field>
float ReadParameter(const Qelm::PlayerAnimationData& data) {
    const auto groups = std::tie(data.Floats, data.Integer, data.Toggles, data.Triggers);
    return [&]<class Group, class Value>(Value Group::*member) {
        return static_cast<float>(std::get<const Group&>(groups).*member);
    }(field);
}

}  // namespace

// Maps names in the animator to the readers of their fields. The last rows have a name alone, for
// parameters that Update leaves untouched.
std::span<const PlayerAnimatorController::Parameter> PlayerAnimatorController::GetParameters() {
    using Floats = Qelm::PlayerAnimationData::FloatParameters;
    using Integers = Qelm::PlayerAnimationData::IntegerParameters;
    using Toggles = Qelm::PlayerAnimationData::ToggleParameters;
    using Triggers = Qelm::PlayerAnimationData::TriggerParameters;
    // Static, because the returned span points into it.
    static constexpr Parameter parameters[] = {
        {"Aim_X", ReadParameter<&Floats::AimX>},
        {"Aim_Y", ReadParameter<&Floats::AimY>},
        {"DistanceToFinish", ReadParameter<&Floats::DistanceToFinish>},
        {"FallDistance", ReadParameter<&Floats::FallDistance>},
        {"LedgeHeight", ReadParameter<&Floats::LedgeHeight>},
        {"NormalizedVelocity_X", ReadParameter<&Floats::NormalizedVelocityX>},
        {"NormalizedVelocity_Y", ReadParameter<&Floats::NormalizedVelocityY>},
        {"Idle_Action Index", ReadParameter<&Floats::IdleActionIndex>},
        {"RunningBlend", ReadParameter<&Floats::RunningBlend>},
        {"RacePosition", ReadParameter<&Integers::RacePosition>},
        {"Hippo_Ability_Bite_Loop", ReadParameter<&Toggles::AbilityHippoBiteLoop>},
        {"Climb_Latch", ReadParameter<&Toggles::ClimbLatch>},
        {"Climb_Leap", ReadParameter<&Toggles::ClimbLeap>},
        {"Climb_Run", ReadParameter<&Toggles::ClimbRun>},
        {"Death", ReadParameter<&Toggles::Death>},
        {"Hit", ReadParameter<&Toggles::Hit>},
        {"Idle", ReadParameter<&Toggles::Idle>},
        {"InAir", ReadParameter<&Toggles::InAir>},
        {"Is_Alive", ReadParameter<&Toggles::IsAlive>},
        {"Jump", ReadParameter<&Toggles::Jump>},
        {"Jump_Double", ReadParameter<&Toggles::JumpDouble>},
        {"Jump_Slide", ReadParameter<&Toggles::JumpSlide>},
        {"Land", ReadParameter<&Toggles::Land>},
        {"OnGround", ReadParameter<&Toggles::OnGround>},
        {"OnWall", ReadParameter<&Toggles::OnWall>},
        {"Powerup_Drop_Hold", ReadParameter<&Toggles::PowerupDropHold>},
        {"Powerup_Generic_Hold", ReadParameter<&Toggles::PowerupGenericHold>},
        {"Powerup_Shoot_Aim", ReadParameter<&Toggles::PowerupShootAim>},
        {"Powerup_Swing_Aim", ReadParameter<&Toggles::PowerupSwingAim>},
        {"Powerup_Throw_Aim", ReadParameter<&Toggles::PowerupThrowAim>},
        {"Powerup_Trigger_Hold", ReadParameter<&Toggles::PowerupTriggerHold>},
        {"RaceEnter", ReadParameter<&Toggles::RaceEnter>},
        {"Respawn", ReadParameter<&Toggles::Respawn>},
        {"Running", ReadParameter<&Toggles::Running>},
        {"Slope_Down", ReadParameter<&Toggles::SlopeDownhill>},
        {"Slope_Up", ReadParameter<&Toggles::SlopeUphill>},
        {"Vault", ReadParameter<&Toggles::Vault>},
        {"Win", ReadParameter<&Toggles::Win>},
        {"Hippo_Ability_Bite", ReadParameter<&Triggers::AbilityHippoTrigger>},
        {"Finish", ReadParameter<&Triggers::Finish>},
        {"Idle_Action", ReadParameter<&Triggers::IdleAction>},
        {"Start", ReadParameter<&Triggers::Start>},
        {"Start_Run", ReadParameter<&Triggers::StartRun>},
        {"PostGame_Win", ReadParameter<&Triggers::PostGameWin>},
        {"Powerup_Drop", ReadParameter<&Triggers::PowerupDrop>},
        {"Powerup_Equip_IK", ReadParameter<&Triggers::PowerupEquipIk>},
        {"Powerup_Generic", ReadParameter<&Triggers::PowerupGeneric>},
        {"Powerup_Shoot", ReadParameter<&Triggers::PowerupShoot>},
        {"Powerup_Swing", ReadParameter<&Triggers::PowerupSwing>},
        {"Powerup_Throw", ReadParameter<&Triggers::PowerupThrow>},
        {"Powerup_Trigger", ReadParameter<&Triggers::PowerupTrigger>},
        {Hashes::Parameters::Toggle::Freeze},
        {Hashes::Parameters::Toggle::WinPose_ReturnToIdle},
        {Hashes::Parameters::Trigger::PostGameLose},
    };
    return parameters;
}

void PlayerAnimatorController::Update(Qelm::PlayerAnimationData& data, Animator& animator) {
    for (const Parameter& parameter : GetParameters()) {
        if (parameter.Read) animator.SetFloat(parameter.Name, parameter.Read(data));
    }
    // Only after the copying: a trigger reaches the animator as 1 in one update and as 0 in the
    // next, unless it is raised again. Reset earlier, it would never arrive.
    data.Triggers.Reset();
    for (const int layer : {Layers::UpperBody, Layers::FullBody, Layers::TorsoHeadAdditive, Layers::HeadAbility}) {
        // A layer that has settled in DontWeightState gets no weight, so it doesn't affect the
        // pose. During a transition it stays at 1, or the blend in or out would be cut off.
        const bool rests = animator.GetCurrentState(layer).IsName(DontWeightState) && !animator.IsInTransition(layer);
        animator.SetLayerWeight(layer, rests ? 0 : 1);
    }
}

const ObjectType<PlayerAnimator> PlayerAnimator::Type{
    "PlayerAnimator",
    Field<&PlayerAnimator::_selfInitialize>(),
    Field<&PlayerAnimator::_allowRecording>(),
    Operation<&PlayerAnimator::OnTimeLinePress>(),
    Operation<&PlayerAnimator::OnTimeLineDrag>(),
    Operation<&PlayerAnimator::OnTimeLineRelease>(),
};

// The player may be null: OnFrame then does nothing, while the timeline still works.
void PlayerAnimator::Initialize(Player* player, Animator& animator) {
    _player = player;
    _animator = &animator;
    if (_allowRecording) animator.StartRecording(recordedFrames);
}

void PlayerAnimator::OnStart() {
    // Without the flag, whoever adds the component calls Initialize, as Player::SetupAnimation
    // does.
    if (!_selfInitialize) return;
    Animator* animator = GetObject()->GetComponentInChildren<Animator>();
    if (!animator) return Destroy();
    Initialize(GetObject()->GetComponentInParent<Player>(), *animator);
}

void PlayerAnimator::OnFrame() {
    Qelm::PlayerEntity* runner = _player ? _player->GetPlayerEntity() : nullptr;
    // Covers the time before Initialize as well as an animal that has no entity.
    if (runner && _animator) PlayerAnimatorController::Update(*runner->GetAnimation(), *_animator);
}

void PlayerAnimator::OnTimeLinePress(float share) {
    if (!_allowRecording || !_animator) return;
    // Recording is closed before playback opens, and the drag at the end shows the pressed place
    // at once.
    _animator->StopRecording();
    _animator->StartPlayback();
    OnTimeLineDrag(share);
}

void PlayerAnimator::OnTimeLineDrag(float share) {
    if (!_allowRecording || !_animator) return;
    // The share runs from the start of the recording to its stop: between 2 and 5, a share of 0.5
    // gives 3.5, and 1.4 is held at 5.
    _animator->SetPlaybackTime(
        std::lerp(_animator->GetRecorderStartTime(), _animator->GetRecorderStopTime(), std::clamp(share, 0.0f, 1.0f)));
}

void PlayerAnimator::OnTimeLineRelease() {
    if (!_allowRecording || !_animator) return;
    // Playback ends before recording begins anew, the reverse of the press.
    _animator->StopPlayback();
    _animator->StartRecording(recordedFrames);
}

}  // namespace Vantrell::Game
