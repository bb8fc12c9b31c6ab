// The snapshots of everything on the track that is no runner: powerup entities, boxes and level objects.
#pragma once

#include "simulation/states/common_states.h"

namespace Vantrell::Qelm {

// The common state of powerup entities. The classes below derive from it and either reuse its
// field list as it stands or put their own fields after it.
class PowerupState : public Snapshot<PowerupState, EntityState> {
public:
    static constexpr std::string_view name = "PowerupState";

    // The parts carry the names of their types, so the types have to be written with Qelm:: inside
    // this class.
    Qelm::BodyState BodyState;
    Qelm::OwnerState OwnerState;
    Qelm::TargetState TargetState;
    Qelm::LifeState LifeState;
    Qelm::CreationState CreationState;
    Qelm::DefenseState DefenseState;
    Qelm::UsingState UsingState;
    bool VisualHitNotification = false;
    // For the powerup's own behaviours.
    int Counter = 0;  // up to 31
    // This member and Id hide the functions Frame and Id of the namespace, here and in the derived
    // classes. That is why the field lists below write Qelm::Frame and Qelm::Id.
    int Frame = 0;
    int Id = 0;
    Qelm::StunState StunState;

    // Neither compared nor sent.
    NaiveCollisionState _terrainCollisions;
    int ExplodeEffectFrame = 0;
    int CustomEffectFrame = 0;

    Qelm::BodyState* FindBodyState() override { return &BodyState; }
    // Together with FindBodyState this lets general code reach the parts without knowing the
    // concrete class. Both pointers lead into this snapshot.
    Qelm::TargetState* FindTargetState() override { return &TargetState; }
    // There are no control windows to lift here, so predicted and frame go unused and only the
    // target part is completed after decoding.
    void CompleteReceived(const EntityState& /*predicted*/, int /*frame*/) override { TargetState.DropIncomplete(); }

    static constexpr auto Fields() {
        // Counter has 5 bits, which is where its limit of 31 comes from. The derived lists start
        // with this one, so a change here shifts the wire format of their fields too.
        return FieldList(
            EntityState::Fields(), Part("BodyState", &PowerupState::BodyState),
            Part("OwnerState", &PowerupState::OwnerState), Part("TargetState", &PowerupState::TargetState),
            Part("LifeState", &PowerupState::LifeState), Part("CreationState", &PowerupState::CreationState),
            Part("DefenseState", &PowerupState::DefenseState), Part("UsingState", &PowerupState::UsingState),
            Flag("VisualHitNotification", &PowerupState::VisualHitNotification),
            Unsigned("Counter", &PowerupState::Counter, 5), Qelm::Frame("Frame", &PowerupState::Frame),
            Qelm::Id("Id", &PowerupState::Id), Part("StunState", &PowerupState::StunState));
    }
};

// Adds no fields and inherits the list of PowerupState. The separate type still matters:
// StateEquals casts to it, so this state never equals a BombState, even with the same values in
// the fields.
class BeartrapState : public Snapshot<BeartrapState, PowerupState> {
public:
    static constexpr std::string_view name = "BeartrapState";
};
class BombState : public Snapshot<BombState, PowerupState> {
public:
    static constexpr std::string_view name = "BombState";
};
class BunnyLeapState : public Snapshot<BunnyLeapState, PowerupState> {
public:
    static constexpr std::string_view name = "BunnyLeapState";
};
class LightningState : public Snapshot<LightningState, PowerupState> {
public:
    static constexpr std::string_view name = "LightningState";
};
class MagnetState : public Snapshot<MagnetState, PowerupState> {
public:
    static constexpr std::string_view name = "MagnetState";
};
class ShieldState : public Snapshot<ShieldState, PowerupState> {
public:
    static constexpr std::string_view name = "ShieldState";
};

class CheapShotState : public Snapshot<CheapShotState, PowerupState> {
public:
    static constexpr std::string_view name = "CheapShotState";

    // Sent with 12 bits for each id, not the 13 of the runner's lists, so an id here must stay
    // below 4096.
    IntList Hit;  // entity ids

    static constexpr auto Fields() {
        return FieldList(PowerupState::Fields(), List("Hit", &CheapShotState::Hit, 2, 12));
    }
};

class LuckyState : public Snapshot<LuckyState, PowerupState> {
public:
    static constexpr std::string_view name = "LuckyState";

    int ActivateId = 0;
    int ActivateFrame = 0;
    // Sent in the same form as an id, unlike the 4 bits that ActivePassivePowerupType gets in
    // PlayerAbilityState.
    int ActivateType = 0;

    static constexpr auto Fields() {
        return FieldList(PowerupState::Fields(), Qelm::Id("ActivateId", &LuckyState::ActivateId),
                         Qelm::Frame("ActivateFrame", &LuckyState::ActivateFrame),
                         Qelm::Id("ActivateType", &LuckyState::ActivateType));
    }
};

class PassiveState : public Snapshot<PassiveState, PowerupState> {
public:
    static constexpr std::string_view name = "PassiveState";

    // Sent after the fields of PowerupState, as the list below puts the base first.
    int EndCooldownFrame = 0;

    static constexpr auto Fields() {
        return FieldList(PowerupState::Fields(), Qelm::Frame("EndCooldownFrame", &PassiveState::EndCooldownFrame));
    }
};

class PunchboxState : public Snapshot<PunchboxState, PowerupState> {
public:
    static constexpr std::string_view name = "PunchboxState";

    // Has the same limits on the wire as Hit in CheapShotState: 12 bits for an id.
    IntList Touched;  // entity ids

    static constexpr auto Fields() {
        return FieldList(PowerupState::Fields(), List("Touched", &PunchboxState::Touched, 2, 12));
    }
};

class SawbladeState : public Snapshot<SawbladeState, PowerupState> {
public:
    static constexpr std::string_view name = "SawbladeState";

    // An int sent as a frame number, not as a flag, in spite of its name.
    int TouchingGround = 0;

    static constexpr auto Fields() {
        return FieldList(PowerupState::Fields(), Qelm::Frame("TouchingGround", &SawbladeState::TouchingGround));
    }
};

// Derives straight from EntityState, so it has neither a body nor the other parts of a powerup.
class PowerupBoxState : public Snapshot<PowerupBoxState, EntityState> {
public:
    static constexpr std::string_view name = "PowerupBoxState";

    // The place in the list is the player's index and the number there is the count, so entries
    // must not be sorted or removed. The list below is different: it holds the ids themselves.
    IntList PlayerGivenCount;                             // by player index
    IntList PlayersTouchingAndHasGottenPowerupFromTouch;  // entity ids

    static constexpr auto Fields() {
        return FieldList(EntityState::Fields(), List("PlayerGivenCount", &PowerupBoxState::PlayerGivenCount, 3, 13),
                         List("PlayersTouchingAndHasGottenPowerupFromTouch",
                              &PowerupBoxState::PlayersTouchingAndHasGottenPowerupFromTouch, 3, 13));
    }
};

// A level object.
class GameplayState : public Snapshot<GameplayState, EntityState> {
public:
    static constexpr std::string_view name = "GameplayState";

    int ActivateFrame = 0;
    Qelm::BodyState BodyState;
    // Like SpeedExcluded, sent with 12 bits for each id, which allows ids up to 4095.
    IntList Excluded;       // entity ids
    IntList SpeedExcluded;  // entity ids
    // Both indices are sent in 4 bits, so only movement points 0 to 15 can be named.
    int IndexA = 0;         // the movement point that it comes from
    int IndexB = 0;         // the one that it goes to
    bool CrusherOverlap = false;
    // Part of the compared and sent state, while FadeAwayTouchFrame below stays local.
    int FadeAwayTouchAt = 0;

    // Neither compared nor sent.
    bool FinishedNonLoopingPath = false;
    // Not in Fields(), so decoding and CopyStateTo leave it as it was; only a copy of the whole
    // object brings it along.
    int TriggerFrame = 0;
    int TriggeredBy = 0;
    int FadeAwayTouchFrame = 0;  // when the touch really came; FadeAwayTouchAt may lie earlier

    // Its behaviours move it through BodyState itself; those for runners and powerups must not find one here.

    static constexpr auto Fields() {
        // The order here is the order on the wire. An entry added for one of the local members
        // above would change the format and make comparison look at it.
        return FieldList(
            EntityState::Fields(), Frame("ActivateFrame", &GameplayState::ActivateFrame),
            Part("BodyState", &GameplayState::BodyState), List("Excluded", &GameplayState::Excluded, 3, 12),
            List("SpeedExcluded", &GameplayState::SpeedExcluded, 3, 12), Unsigned("IndexA", &GameplayState::IndexA, 4),
            Unsigned("IndexB", &GameplayState::IndexB, 4), Flag("CrusherOverlap", &GameplayState::CrusherOverlap),
            Frame("FadeAwayTouchAt", &GameplayState::FadeAwayTouchAt));
    }
};

}  // namespace Vantrell::Qelm
