// Status effects are timed changes to a runner: slows, boosts, shields, stealth. A runner's snapshot only lists id,
// creation frame and expiry frame of each; all else stands in the record of that id. A powerup holds whole copies of
// the records that it hands out.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "simulation/config/effects/effect_kinds.h"
#include "simulation/config/gameplay_flags.h"

namespace Vantrell::Qelm {

// What happens when the runner has an effect of this id already.
enum class DuplicateHandling { Replace, Extend, Ignore };

constexpr auto DeclaredNames(DuplicateHandling) {
    using enum DuplicateHandling;
    return std::array{std::pair{Replace, "Replace"}, std::pair{Extend, "Extend"}, std::pair{Ignore, "Ignore"}};
}

struct StatusEffectConfig {
    std::string DisplayName = "New Status Effect";
    Effect Type = Effect::None;
    int Id = 0;  // travels in 8 bits
    Targets Target = Targets::Owner;
    Qelm::DuplicateHandling DuplicateHandling = DuplicateHandling::Replace;
    GameplayEvents CancelOn = GameplayEvents::Death | GameplayEvents::Finish;
    TerrainContacts Contacts = TerrainContacts::All;  // those that cancel, when CancelOn has TerrainContact
    int Delay = 0;                                    // frames until it acts
    int Duration = 0;                                 // frames in which it acts

    // Only the one that Type names counts.
    std::optional<EffectKinds::AccelerationMultiplier> AccelerationMultiplier;
    std::optional<EffectKinds::AdditiveVelocity> AdditiveVelocity;
    std::optional<EffectKinds::BlockInput> BlockInput;
    std::optional<EffectKinds::CriticalMoment> CriticalMoment;
    std::optional<EffectKinds::FixedVelocity> FixedVelocity;
    std::optional<EffectKinds::ForceMultiplier> ForceMultiplier;
    std::optional<EffectKinds::Freeze> Freeze;
    std::optional<EffectKinds::FrictionModifier> FrictionModifier;
    std::optional<EffectKinds::Immortality> Immortality;
    std::optional<EffectKinds::Invulnerability> Invulnerability;
    std::optional<EffectKinds::JumpModifier> JumpModifier;
    std::optional<EffectKinds::SetIdle> SetIdle;
    std::optional<EffectKinds::Slow> Slow;
    std::optional<EffectKinds::SlowModifier> SlowModifier;
    std::optional<EffectKinds::SpeedBoost> SpeedBoost;
    std::optional<EffectKinds::SpeedBurst> SpeedBurst;
    std::optional<EffectKinds::SpeedModifier> SpeedModifier;
    std::optional<EffectKinds::SplatModifier> SplatModifier;
    std::optional<EffectKinds::Stealth> Stealth;
    std::optional<EffectKinds::TopSpeedDownhillModifier> TopSpeedDownhillModifier;
    std::optional<EffectKinds::TopSpeedMultiplier> TopSpeedMultiplier;
    std::optional<EffectKinds::VelocityModifier> VelocityModifier;

    bool AllowDuplicates() const;
    std::string FindFault() const;  // why it can't act as written; empty when it can

    bool IsDelayed(int currentFrame, int creationFrame) const { return currentFrame < creationFrame + Delay; }
    static bool HasExpired(int currentFrame, int expiryFrame) { return currentFrame >= expiryFrame; }
    std::string ToString() const;

    static constexpr auto KindFields() {
        using C = StatusEffectConfig;
        return FieldList(Field<&C::AccelerationMultiplier>(), Field<&C::AdditiveVelocity>(), Field<&C::BlockInput>(),
                         Field<&C::CriticalMoment>(), Field<&C::FixedVelocity>(), Field<&C::ForceMultiplier>(),
                         Field<&C::Freeze>(), Field<&C::FrictionModifier>(), Field<&C::Immortality>(),
                         Field<&C::Invulnerability>(), Field<&C::JumpModifier>(), Field<&C::SetIdle>(),
                         Field<&C::Slow>(), Field<&C::SlowModifier>(), Field<&C::SpeedBoost>(), Field<&C::SpeedBurst>(),
                         Field<&C::SpeedModifier>(), Field<&C::SplatModifier>(), Field<&C::Stealth>(),
                         Field<&C::TopSpeedDownhillModifier>(), Field<&C::TopSpeedMultiplier>(),
                         Field<&C::VelocityModifier>());
    }
    static constexpr auto Fields() {
        using C = StatusEffectConfig;
        return FieldList(Field<&C::DisplayName>(), Field<&C::Type>(), Field<&C::Id>(), Field<&C::Target>(),
                         Field<&C::DuplicateHandling>(), Field<&C::CancelOn>(), Field<&C::Contacts>(),
                         Field<&C::Delay>(), Field<&C::Duration>(), KindFields());
    }

    // Calls visit with the parameters of the effect's kind; not at all when they are absent.
    void VisitKind(auto&& visit) const {
        KindFields()([&]<class Kind>(const KeyedField<StatusEffectConfig, std::optional<Kind>>& field) {
            if (Kind::Code == Type && this->*field.member) visit(*(this->*field.member));
        });
    }
};

class Entity;

// The effects that something hands out together.
struct StatusEffects {
    std::vector<StatusEffectConfig> Effects;

    // Gives each to whom its Target names. The caster's targets count as hit, and may block.
    void Apply(Entity& caster, int offset) const;

    static constexpr auto Fields() { return FieldList(Field<&StatusEffects::Effects>()); }
};

// The records of the behaviours that hand effects out.
struct ApplyStatusEffectConfig {
    Qelm::StatusEffects StatusEffects;
    static constexpr auto Fields() { return FieldList(Field<&ApplyStatusEffectConfig::StatusEffects>()); }
};
using ApplyStatusEffectEachFrameConfig = ApplyStatusEffectConfig;
using ApplyStatusEffectOnHitConfig = ApplyStatusEffectConfig;
using ApplyStatusEffectOnKillConfig = ApplyStatusEffectConfig;
using ApplyStatusEffectOnOwnerKillConfig = ApplyStatusEffectConfig;
using ApplyStatusEffectOnOwnerPickupConfig = ApplyStatusEffectConfig;
using ApplyStatusEffectOnOwnerRespawnConfig = ApplyStatusEffectConfig;
using ApplyStatusEffectOnSpawnConfig = ApplyStatusEffectConfig;

struct ApplyStatusEffectOnFrameConfig : ApplyStatusEffectConfig {
    int Frame = 0;  // of the entity's life; 1 is its first
    static constexpr auto Fields() {
        return FieldList(Field<&ApplyStatusEffectOnFrameConfig::Frame>(), ApplyStatusEffectConfig::Fields());
    }
};

struct ApplyStatusEffectOnGameplayEventConfig {
    struct EventPair : ApplyStatusEffectConfig {
        GameplayEvents Events = GameplayEvents::None;
        TerrainContacts Contacts = TerrainContacts::None;  // counts for events of the owner only
        int HitFilter = 0;                                 // the number that a hit must carry; 0: any
        static constexpr auto Fields() {
            return FieldList(Field<&EventPair::Events>(), Field<&EventPair::Contacts>(), Field<&EventPair::HitFilter>(),
                             ApplyStatusEffectConfig::Fields());
        }
    };

    int Delay = 0;  // frames of the entity's life in which events don't count
    std::vector<EventPair> Events;

    static constexpr auto Fields() {
        using C = ApplyStatusEffectOnGameplayEventConfig;
        return FieldList(Field<&C::Delay>(), Field<&C::Events>());
    }
};
using ApplyStatusEffectOnOwnerGameplayEventConfig = ApplyStatusEffectOnGameplayEventConfig;

struct RemoveStatusEffectOnDestroyConfig {
    Targets Target = Targets::None;
    std::vector<int> StatusEffects;  // ids
    static constexpr auto Fields() {
        using C = RemoveStatusEffectOnDestroyConfig;
        return FieldList(Field<&C::Target>(), Field<&C::StatusEffects>());
    }
};

}  // namespace Vantrell::Qelm
