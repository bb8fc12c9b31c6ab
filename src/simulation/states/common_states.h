// The parts that several kinds of snapshots share, and the session's own snapshot.
// A frame number of 0 mostly says "not yet".
#pragma once

#include "simulation/input/qelm_input.h"
#include "simulation/states/snapshot.h"

namespace Vantrell::Qelm {

// A future frame as it can travel: at most 8191. Only the tutorial runs on beyond that frame, and then nothing is cut.
constexpr int CapFrame(int frame, int currentFrame) {
    constexpr int lastFrame = 8191;
    return currentFrame < lastFrame && frame > lastFrame ? lastFrame : frame;
}

struct BodyState {
    Vector2D Position;
    Vector2D Velocity;
    int GravityMultiplier = 0;  // raw: 65536 is 1.0
    int Rotation = 0;           // raw radians
    int AutoAim = 0;            // compressed aim
    int AngularVelocity = 0;    // raw
    int ShrinkStart = 0;
    int ShrinkEnd = 0;
    Vector2D ShrinkSpeedData;
    int ShrinkSourceId = 0;
    int ShrinkFactor = 0;
    Vector2D PreviousVelocity;

    void ModifyGravityMultiplier(Fixed scale) {
        GravityMultiplier = static_cast<int>((GetGravityMultiplier() * scale).raw);
    }
    Fixed GetGravityMultiplier() const { return Fixed::FromRaw(GravityMultiplier); }
    void ResetGravityMultiplier() { GravityMultiplier = 65536; }
    uint32_t HashMotion() const;  // of position and velocity

    static constexpr auto Fields() {
        return FieldList(
            Vector("Position", &BodyState::Position, 27), Vector("Velocity", &BodyState::Velocity, 27),
            Signed("GravityMultiplier", &BodyState::GravityMultiplier, 18),
            Signed("Rotation", &BodyState::Rotation, 18), Unsigned("AutoAim", &BodyState::AutoAim, 7),
            Signed("AngularVelocity", &BodyState::AngularVelocity, 27), Frame("ShrinkStart", &BodyState::ShrinkStart),
            Frame("ShrinkEnd", &BodyState::ShrinkEnd), Vector("ShrinkSpeedData", &BodyState::ShrinkSpeedData, 18),
            Id("ShrinkSourceId", &BodyState::ShrinkSourceId), Unsigned("ShrinkFactor", &BodyState::ShrinkFactor, 7),
            Vector("PreviousVelocity", &BodyState::PreviousVelocity, 27));
    }
};

struct LifeState {
    int LifeEnd = 0;
    bool Died = false;
    int LifeBegin = 0;
    bool Splat = false;
    int KilledBy = 0;            // entity id
    int KilledByType = 0;        // entity type; of this frame only
    bool DiedThisFrame = false;  // of this frame only

    static constexpr auto Fields() {
        return FieldList(Frame("LifeEnd", &LifeState::LifeEnd), Flag("Died", &LifeState::Died),
                         Frame("LifeBegin", &LifeState::LifeBegin), Flag("Splat", &LifeState::Splat),
                         Id("KilledBy", &LifeState::KilledBy));
    }
};

struct DefenseState {
    int ShieldFrame = 0;  // the shield protects before this frame
    int BlockFrame = 0;
    int BlockId = 0;
    int ShieldId = 0;  // the shield's entity
    IntList ConsecutiveBlockList;
    IntList CurrrentFrameConsecutiveBlockList;

    static constexpr auto Fields() {
        return FieldList(
            Frame("ShieldFrame", &DefenseState::ShieldFrame), Frame("BlockFrame", &DefenseState::BlockFrame),
            Id("BlockId", &DefenseState::BlockId), Id("ShieldId", &DefenseState::ShieldId),
            List("ConsecutiveBlockList", &DefenseState::ConsecutiveBlockList, 2, 8),
            List("CurrrentFrameConsecutiveBlockList", &DefenseState::CurrrentFrameConsecutiveBlockList, 2, 8));
    }
};

// The use of a level object.
struct UsingState {
    int GameplayId = 0;
    int GameplayFrame = 0;
    int SendFrame = 0;

    static constexpr auto Fields() {
        return FieldList(Id("GameplayId", &UsingState::GameplayId), Frame("GameplayFrame", &UsingState::GameplayFrame),
                         Frame("SendFrame", &UsingState::SendFrame));
    }
};

struct InventoryState {
    int PowerupID = 0;  // the type of the held powerup; 0: none
    bool RejectPowerupBoxes = false;
    int LastPickupPowerupFrame = 0;
    int PowerupUseLockedUntilFrame = 0;
    int PowerupCastFrame = 0;
    int PowerupCastType = 0;
    int LastUseAbilityFrame = 0;
    int LastUseSpecialFrame = 0;
    int PowerupCastIndex = 0;
    int SuccessivePowerupCategory = 0;
    int SuccessivePowerupCount = 0;
    int LastUsePowerupFrame = 0;  // of this frame only
    QelmInput PowerupCastInput;   // of this frame only

    static constexpr auto Fields() {
        return FieldList(Id("PowerupID", &InventoryState::PowerupID),
                         Flag("RejectPowerupBoxes", &InventoryState::RejectPowerupBoxes),
                         Frame("LastPickupPowerupFrame", &InventoryState::LastPickupPowerupFrame),
                         Frame("PowerupUseLockedUntilFrame", &InventoryState::PowerupUseLockedUntilFrame),
                         Frame("PowerupCastFrame", &InventoryState::PowerupCastFrame),
                         Id("PowerupCastType", &InventoryState::PowerupCastType),
                         Frame("LastUseAbilityFrame", &InventoryState::LastUseAbilityFrame),
                         Frame("LastUseSpecialFrame", &InventoryState::LastUseSpecialFrame),
                         Unsigned("PowerupCastIndex", &InventoryState::PowerupCastIndex, 2),
                         Unsigned("SuccessivePowerupCategory", &InventoryState::SuccessivePowerupCategory, 3),
                         Unsigned("SuccessivePowerupCount", &InventoryState::SuccessivePowerupCount, 3));
    }
};

// Three parallel lists, one entry for each effect at work.
struct StatusEffectState {
    IntList Ids;
    IntList CreationFrames;
    IntList ExpiryFrames;

    bool Add(int id, int currentFrame, int delay, int duration);
    bool HasStatusEffect(int id) const;
    bool TryGetStatusEffectIndex(int id, int& index) const;  // of the entry added last; -1 when there is none
    bool Remove(int id);                                     // the entry added last
    void RemoveAt(int index);
    int RemoveAll(int id);
    void Clear();
    void DropIncomplete();  // of received lists

    static constexpr auto Fields() {
        return FieldList(List("Ids", &StatusEffectState::Ids, 3, 8),
                         List("CreationFrames", &StatusEffectState::CreationFrames, 3, 13),
                         List("ExpiryFrames", &StatusEffectState::ExpiryFrames, 3, 13));
    }
};

struct TargetState {
    IntList Targets;  // entity ids
    IntList IgnoreFrames;
    IntList IgnoreIds;

    void IgnoreTarget(int targetId, int currentFrame, int cooldownFrames);
    void UnignoreTarget(int targetIndex);
    void DropIncomplete();  // of received lists

    static constexpr auto Fields() {
        return FieldList(List("Targets", &TargetState::Targets, 3, 13),
                         List("IgnoreFrames", &TargetState::IgnoreFrames, 3, 13),
                         List("IgnoreIds", &TargetState::IgnoreIds, 3, 13));
    }
};

// The terrain that a powerup touches.
struct NaiveCollisionState {
    bool Down = false;
    bool Left = false;
    bool Right = false;
    bool Up = false;

    void Reset() { *this = {}; }
    std::string ToString() const { return Format("Down: {0}, Left: {1}, Right: {2}, Up: {3}", Down, Left, Right, Up); }
};

struct CreationState {
    int FrameCreated = 0;
    static constexpr auto Fields() { return FieldList(Frame("FrameCreated", &CreationState::FrameCreated)); }
};
struct OwnerState {
    int OwnerEntityId = 0;
    static constexpr auto Fields() { return FieldList(Id("OwnerEntityId", &OwnerState::OwnerEntityId)); }
};
struct StunState {
    int StunUntilFrame = 0;
    static constexpr auto Fields() { return FieldList(Frame("StunUntilFrame", &StunState::StunUntilFrame)); }
};
struct PlayerSpecialState {
    int EndCooldownFrame = 0;
    static constexpr auto Fields() {
        return FieldList(Frame("EndCooldownFrame", &PlayerSpecialState::EndCooldownFrame));
    }
};
struct FixedVelocityState {
    int Direction = 0;  // compressed aim
    static constexpr auto Fields() { return FieldList(Unsigned("Direction", &FixedVelocityState::Direction, 7)); }
};
struct SpeedBurstState {
    int Direction = 0;  // compressed aim
    static constexpr auto Fields() { return FieldList(Unsigned("Direction", &SpeedBurstState::Direction, 7)); }
};

struct BlockInputState {
    bool Active = false;
    static constexpr auto Fields() { return FieldList(Flag("Active", &BlockInputState::Active)); }
};
struct IdleState {
    bool Active = false;
    static constexpr auto Fields() { return FieldList(Flag("Active", &IdleState::Active)); }
};
struct ImmortalityState {
    bool Active = false;
    static constexpr auto Fields() { return FieldList(Flag("Active", &ImmortalityState::Active)); }
};
struct InvulnerabilityState {
    bool Active = false;
    static constexpr auto Fields() { return FieldList(Flag("Active", &InvulnerabilityState::Active)); }
};
struct StealthState {
    bool Active = false;
    static constexpr auto Fields() { return FieldList(Flag("Active", &StealthState::Active)); }
};

// What the session itself must bring back.
class SessionState : public Snapshot<SessionState> {
public:
    static constexpr std::string_view name = "SessionState";

    int EntityIdGenerator = 0;  // the next entity's id
    IntList CategoryDropFrames;
    int FirstPlaceFarFrames = 0;
    int LeadingGroupFrames = 0;

    static constexpr auto Fields() {
        return FieldList(Unsigned("EntityIdGenerator", &SessionState::EntityIdGenerator, 14),
                         List("CategoryDropFrames", &SessionState::CategoryDropFrames, 2, 13),
                         Frame("FirstPlaceFarFrames", &SessionState::FirstPlaceFarFrames),
                         Frame("LeadingGroupFrames", &SessionState::LeadingGroupFrames));
    }
};

}  // namespace Vantrell::Qelm
