// The snapshot of a runner.
#pragma once

#include "simulation/states/common_states.h"

namespace Vantrell::Qelm {

// Frame numbers of the runner's changes between ground, air, wall and ceiling, plus the jumps
// made. An Entered frame is read together with its Left frame: LastEnteredGround 120 and
// LastLeftGround 90 mean on the ground since 120, while equal frames count as not there.
struct PlayerJumpState {
    int LastEnteredGround = 0;
    int LastEnteredAir = 0;
    // ResetJump clears this together with HasDoubleJumped and sets the three jump frames to the
    // frame that it is given.
    bool HasJumped = false;
    int LastEnteredWall = 0;
    int NormalJumpFrame = 0;
    int LastLeftGround = 0;
    int LastLeftAir = 0;
    int LastLeftWall = 0;
    bool HasDoubleJumped = false;
    int JumpFrame = 0;  // of the last jump of any kind
    int DoubleJumpFrame = 0;
    int LastEnteredCeiling = 0;
    int LastLeftCeiling = 0;

    void ResetJump(int resetFrame);

    // This list decides what is sent and in which order, whatever the order of the declarations
    // above. No names go over the wire, so moving, adding or retyping an entry changes the format
    // for both ends.
    static constexpr auto Fields() {
        return FieldList(
            Frame("LastEnteredGround", &PlayerJumpState::LastEnteredGround),
            Frame("LastEnteredAir", &PlayerJumpState::LastEnteredAir), Flag("HasJumped", &PlayerJumpState::HasJumped),
            Frame("LastEnteredWall", &PlayerJumpState::LastEnteredWall),
            Frame("NormalJumpFrame", &PlayerJumpState::NormalJumpFrame),
            Frame("LastLeftGround", &PlayerJumpState::LastLeftGround),
            Frame("LastLeftAir", &PlayerJumpState::LastLeftAir), Frame("LastLeftWall", &PlayerJumpState::LastLeftWall),
            Flag("HasDoubleJumped", &PlayerJumpState::HasDoubleJumped), Frame("JumpFrame", &PlayerJumpState::JumpFrame),
            Frame("DoubleJumpFrame", &PlayerJumpState::DoubleJumpFrame),
            Frame("LastEnteredCeiling", &PlayerJumpState::LastEnteredCeiling),
            Frame("LastLeftCeiling", &PlayerJumpState::LastLeftCeiling));
    }
};

// Holds two kinds of timing. The three Vector2D windows need LiftWindows after decoding; the int
// frames are not touched by it.
struct PlayerControlState {
    // Windows hold two plain frame numbers: the first frame inside and the first one after.
    Vector2D BrakeUntilFrame;
    Vector2D FloatUntilFrame;
    Vector2D StopUntilFrame;
    int DashUntilFrame = 0;
    int DashFromFrame = 0;
    int FreezeVelocityUntilFrame = 0;
    int SlideFrame = 0;

    // Compares raw values because the frames are stored unscaled in the Fixed components. A window
    // of 100 and 105 holds frames 100 to 104, and one with equal ends holds none.
    static bool InWindow(Vector2D window, int frame) { return window.X.raw <= frame && frame < window.Y.raw; }
    // After decoding: the windows travel without their highest bit.
    void LiftWindows(const PlayerControlState& predicted, int currentFrame);

    static constexpr auto Fields() {
        return FieldList(Window("BrakeUntilFrame", &PlayerControlState::BrakeUntilFrame),
                         Window("FloatUntilFrame", &PlayerControlState::FloatUntilFrame),
                         Window("StopUntilFrame", &PlayerControlState::StopUntilFrame),
                         Frame("DashUntilFrame", &PlayerControlState::DashUntilFrame),
                         Frame("DashFromFrame", &PlayerControlState::DashFromFrame),
                         Frame("FreezeVelocityUntilFrame", &PlayerControlState::FreezeVelocityUntilFrame),
                         Frame("SlideFrame", &PlayerControlState::SlideFrame));
    }
};

// CanLatch is a permission that Latch uses up and Unlatch(true) gives back; after Unlatch(false)
// the runner is unlatched without a new one. Latch does not test the permission itself, so that is
// up to its caller.
struct PlayerClimbState {
    bool CanLatch = false;
    bool Climbing = false;
    bool IsLatched = false;
    int LatchedFrame = 0;
    int LeapFrame = 0;
    bool Vaulting = false;
    int VaultFrame = 0;
    bool Sliding = false;

    // Means something only while IsLatched is set: Unlatch puts LatchedFrame back to 0, and the
    // result is then simply currentFrame.
    int LatchedFrames(int currentFrame) const { return currentFrame - LatchedFrame; }
    void Latch(int currentFrame);
    void Unlatch(bool resetLatch);

    static constexpr auto Fields() {
        return FieldList(
            Flag("CanLatch", &PlayerClimbState::CanLatch), Flag("Climbing", &PlayerClimbState::Climbing),
            Flag("IsLatched", &PlayerClimbState::IsLatched), Frame("LatchedFrame", &PlayerClimbState::LatchedFrame),
            Frame("LeapFrame", &PlayerClimbState::LeapFrame), Flag("Vaulting", &PlayerClimbState::Vaulting),
            Frame("VaultFrame", &PlayerClimbState::VaultFrame), Flag("Sliding", &PlayerClimbState::Sliding));
    }
};

// Active covers the running slam and EndFrame the few frames after it; HasRecentlySlammed joins
// the two.
struct PlayerSlamState {
    bool Active = false;
    int EndFrame = 0;
    int Frame = 0;
    bool WasActive = false;  // in the frame before

    bool HasRecentlySlammed(int currentFrame) const;

    static constexpr auto Fields() {
        // Frame needs its namespace here because the member of the same name hides the function
        // inside this struct.
        return FieldList(Flag("Active", &PlayerSlamState::Active), Qelm::Frame("EndFrame", &PlayerSlamState::EndFrame),
                         Qelm::Frame("Frame", &PlayerSlamState::Frame), Flag("WasActive", &PlayerSlamState::WasActive));
    }
};

struct PlayerAbilityState {
    int ActivePassivePowerupId = 0;
    int ActivePassivePowerupResetFrame = 0;
    // Sent in 4 bits, so it has to stay within 0 to 15.
    int ActivePassivePowerupType = 0;

    static constexpr auto Fields() {
        return FieldList(Id("ActivePassivePowerupId", &PlayerAbilityState::ActivePassivePowerupId),
                         Frame("ActivePassivePowerupResetFrame", &PlayerAbilityState::ActivePassivePowerupResetFrame),
                         Unsigned("ActivePassivePowerupType", &PlayerAbilityState::ActivePassivePowerupType, 4));
    }
};

struct ChargeState {
    IntList BlockIds;  // attackers whose attacks have already given charge
    int Charge = 0;    // raw: 65536 is a full charge

    static constexpr auto Fields() {
        // A full charge of 65536 already needs 17 bits; the 18 bits reach up to 262143. The ids
        // have 13 bits each and must stay below 8192.
        return FieldList(List("BlockIds", &ChargeState::BlockIds, 3, 13), Unsigned("Charge", &ChargeState::Charge, 18));
    }
};

// The shaking of the local player's camera; never sent.
struct CameraTraumaState {
    Fixed Trauma;  // 0 to 1.0, moved by the camera shake behaviour
    // The sum of what AddTrauma was given since the last ResetAddedTrauma, after capping.
    // AddTrauma leaves Trauma itself as it is.
    Fixed AddedTraumaThisFrame;
    int LastTraumatizedFrame = 0;
    Fixed TraumaAtTraumatizedFrame;

    void AddTrauma(Fixed addedTrauma, int frame, Fixed maxTrauma = NOX::FixedMath::One);
    // Has to run between frames: a frame starts with the values of the frame before, so an old sum
    // would be counted again.
    void ResetAddedTrauma() { AddedTraumaThisFrame = 0; }
};

// The state of one runner in one frame. Snapshot takes comparing, copying and coding from
// Fields(); members outside that list are carried over only by copying the whole object, as Become
// does.
class PlayerState : public Snapshot<PlayerState, EntityState> {
public:
    // Snapshot returns this from Name() and uses it in the warning about a copy between different
    // types.
    static constexpr std::string_view name = "PlayerState";

    // Where the runner touches one side of the world in this frame.
    struct ContactPoint {
        std::vector<Vector2D> Contacts;
        // After three contacts the first two normals weigh 1/6 each and the third 1/3, so the
        // vector need not have unit length.
        Vector2D Normal;  // the contacts' normals, weighed toward the later ones

        // Makes room for eight contacts without further allocation. Reset keeps that room, because
        // clear() does not give up capacity.
        ContactPoint() { Contacts.reserve(8); }
        void Reset();
        void Add(Vector2D contactPoint, Vector2D normal);
        // Only with at least one contact.
        Vector2D GetHighestContact() const;
        Vector2D GetLowestContact() const;
    };

    // Qelm:: is needed wherever a member and its type share a name; without it the name would
    // change its meaning within the class.
    Qelm::BodyState BodyState;
    PlayerJumpState JumpState;
    PlayerControlState ControlState;
    Qelm::LifeState LifeState;
    Qelm::InventoryState InventoryState;
    bool FinishedRace = false;
    Qelm::DefenseState DefenseState;
    PlayerAbilityState AbilityState;
    // Sent in 3 bits, so a position above 7 does not fit.
    int RacePosition = 0;  // 1 is the leader; 0 before the first frame's rules ran
    Qelm::UsingState UsingState;
    int FinishFrame = 0;  // race time, without the countdown
    // Sent as two raw numbers of 26 bits and a sign, which makes 54 bits in the full encoding.
    Vector2D GameplaySpeedBoostVector;
    int GameplaySpeedBoostFrame = 0;
    int TargetFrame = 0;
    // As in PassivePowerups, an id has 13 bits on the wire, which limits it to 8191.
    IntList ActivePowerups;   // entity ids
    IntList PassivePowerups;  // entity ids
    Qelm::StunState StunState;
    PlayerSpecialState SpecialState;
    Qelm::ChargeState ChargeState;
    Qelm::StatusEffectState StatusEffectState;
    Qelm::FixedVelocityState FixedVelocityState;
    Qelm::SpeedBurstState SpeedBurstState;
    Qelm::StealthState StealthState;
    PlayerClimbState ClimbState;
    Qelm::BlockInputState BlockInputState;
    Qelm::IdleState IdleState;
    PlayerSlamState SlamState;
    Qelm::ImmortalityState ImmortalityState;
    Qelm::InvulnerabilityState InvulnerabilityState;

    // What follows is neither compared nor sent. A frame starts with the values of the frame before.
    bool GroundUnder = false;
    bool CeilingAbove = false;
    bool WallInFront = false;
    CameraTraumaState CameraTrauma;
    // Add fills the three sides and ResetCachedGroundedState empties them together with the flags
    // above. Without that, the contacts of the frame before would still be in here.
    ContactPoint Ceiling;
    ContactPoint Ground;
    ContactPoint Wall;
    bool JumpPressed = false;
    int _lastUsedPowerupId = 0;
    Fixed _lastKnownGroundY;
    int _stealthFrame = 0;
    Fixed _throwStrength = NOX::FixedMath::One;
    // NonSerialized_TriggerHit sets this and _triggerHitNotify to the same frame, so each can be
    // cleared without losing the other.
    int _triggerHit = 0;
    int _triggerHitNotify = 0;
    // Direction of the last hit, with _hitY. The Vector2D overload converts it from Fixed, and as
    // neither is in Fields() the floats stay out of comparison and encoding.
    float _hitX = 0;
    float _hitY = 0;
    bool _triggerAbilityAnimation = false;
    bool _triggerSpecialAnimation = false;
    int _lastActiveAbilityChargeFrame = 0;
    int _lastPassiveAbilityChargeFrame = 0;
    Fixed _ledgeHeight;
    int _lastKnownSlideJumpWindowFrame = 0;
    int _successfulClimbVaultFrame = 0;
    // How the frame left the body for the next physics step; a rewind sets it so again.
    bool _collidersInSlam = false;
    bool _collidersInSlide = false;
    Fixed _frictionMultiplier = NOX::FixedMath::One;

    int FramesSinceWallLatch(int currentFrame) const { return ClimbState.LatchedFrames(currentFrame); }
    // A 0 also comes back in the frame in which the wall is entered, so this alone does not tell
    // whether the runner is on it.
    int FramesOnWall(int currentFrame) const;  // 0 off the wall
    // Does not ask whether the runner is back on the wall. While LastLeftWall is still 0 it
    // returns currentFrame itself, not a special value.
    int FramesSinceLeftWall(int currentFrame) const { return currentFrame - JumpState.LastLeftWall; }
    int FramesInAir(int currentFrame) const;     // 0 elsewhere
    int FramesOnGround(int currentFrame) const;  // -1 elsewhere
    bool InSlam() const { return SlamState.Active; }
    bool IsInputBlocked() const { return BlockInputState.Active; }
    // Looks at the position alone and at the two axes separately: 0.08 apart on both is no hard
    // desync, although the distance is about 0.113. Other differences do not count here.
    bool IsHardDesync(const PlayerState& other) const;  // more than a tenth apart
    void NonSerialized_TriggerHit(Vector2D direction, int currentFrame);
    void NonSerialized_TriggerHit(float x, float y, int currentFrame);
    void TriggerHitAnimation(Vector2D direction, int currentFrame) {
        NonSerialized_TriggerHit(direction, currentFrame);
    }
    void ResetCachedGroundedState();

    // Lets code that knows only an EntityState reach the body. The pointer leads into this
    // snapshot and lasts no longer than it does.
    Qelm::BodyState* FindBodyState() override { return &BodyState; }
    // Belongs after decoding, since the control windows get their highest bit back only here, with
    // the predicted state as a guide.
    void CompleteReceived(const EntityState& predicted, int frame) override;

    static constexpr auto Fields() {
        // The base's fields come first. A member missing from this list is skipped by encoding, by
        // comparison and by CopyStateTo alike, so a new member that both ends must agree on has to
        // be entered at the same place on both.
        return FieldList(
            EntityState::Fields(), Part("BodyState", &PlayerState::BodyState),
            Part("JumpState", &PlayerState::JumpState), Part("ControlState", &PlayerState::ControlState),
            Part("LifeState", &PlayerState::LifeState), Part("InventoryState", &PlayerState::InventoryState),
            Flag("FinishedRace", &PlayerState::FinishedRace), Part("DefenseState", &PlayerState::DefenseState),
            Part("AbilityState", &PlayerState::AbilityState), Unsigned("RacePosition", &PlayerState::RacePosition, 3),
            Part("UsingState", &PlayerState::UsingState), Frame("FinishFrame", &PlayerState::FinishFrame),
            Vector("GameplaySpeedBoostVector", &PlayerState::GameplaySpeedBoostVector, 26),
            Frame("GameplaySpeedBoostFrame", &PlayerState::GameplaySpeedBoostFrame),
            Frame("TargetFrame", &PlayerState::TargetFrame),
            List("ActivePowerups", &PlayerState::ActivePowerups, 3, 13),
            List("PassivePowerups", &PlayerState::PassivePowerups, 3, 13), Part("StunState", &PlayerState::StunState),
            Part("SpecialState", &PlayerState::SpecialState), Part("ChargeState", &PlayerState::ChargeState),
            Part("StatusEffectState", &PlayerState::StatusEffectState),
            Part("FixedVelocityState", &PlayerState::FixedVelocityState),
            Part("SpeedBurstState", &PlayerState::SpeedBurstState), Part("StealthState", &PlayerState::StealthState),
            Part("ClimbState", &PlayerState::ClimbState), Part("BlockInputState", &PlayerState::BlockInputState),
            Part("IdleState", &PlayerState::IdleState), Part("SlamState", &PlayerState::SlamState),
            Part("ImmortalityState", &PlayerState::ImmortalityState),
            Part("InvulnerabilityState", &PlayerState::InvulnerabilityState));
    }
};

}  // namespace Vantrell::Qelm
