// One powerup, ability, special or passive, as Config/Static/powerups.json gives it under its entity type.
// The catalogue says which behaviours a type runs; here stand their settings, one optional record for each.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "foundation/collections/ordered_map.h"
#include "simulation/config/detect_terrain_config.h"
#include "simulation/config/effects/status_effect_config.h"
#include "simulation/config/powerups/aim_config.h"
#include "simulation/config/powerups/cooldown_config.h"
#include "simulation/config/powerups/force_config.h"
#include "simulation/config/powerups/lifetime_config.h"
#include "simulation/config/powerups/motion_config.h"
#include "simulation/config/powerups/powerup_category.h"
#include "simulation/config/powerups/spawning_config.h"
#include "simulation/config/powerups/targeting_config.h"
#include "simulation/config/powerups/upgrade_attributes.h"

namespace Vantrell::Qelm {

// Kept apart from PowerupType and PowerupCategory, and numbered differently: Special is 3 here, 4
// in PowerupType and 5 in PowerupCategory, so a value must not be cast from one to another.
enum class PowerupConfigType { PowerUp, Ability, Passive, Special };
enum class AnimationType { Default = 0, Throw = 1, Drop = 2, Trigger = 3, Shoot = 4, Generic = 6, Swing = 7 };
enum class HandAttachmentType { NONE, RIGHT, LEFT, ALWAYSRIGHT, ALWAYSLEFT };
enum class ColliderShape { Circle, Polygon };

// Radius and Points are both stored whatever the Shape is, so changing the Shape in code does not
// clear the other measure. An empty record is a circle of radius 0 without points.
struct ColliderInfo {
    ColliderShape Shape = ColliderShape::Circle;
    Fixed Radius = 0;
    Vector2D Offset;
    std::vector<Vector2D> Points;

    static constexpr auto Fields() {
        return FieldList(Field<&ColliderInfo::Shape>(), Field<&ColliderInfo::Radius>(), Field<&ColliderInfo::Offset>(),
                         Field<&ColliderInfo::Points>());
    }
};

struct AbilityActiveChargeConfig {
    int Amount = 0;  // of charge for the owner's ability: for a kill, or for a block when this is a shield

    static constexpr auto Fields() { return FieldList(Field<&AbilityActiveChargeConfig::Amount>()); }
};

using GiveInventoryEntityConfig = NoSettings;

// A record becomes usable in steps: ReadPowerups fills it, Init completes it, and the const
// queries then read it. The settings records are optional so that an absent one can be told from
// one that is present with its defaults; FindMissingSettings depends on that difference. Many
// members bear the name of their own type and hide it within the struct, hence the Qelm:: in their
// declarations; a plain AimConfig inside a method means the member.
struct PowerupConfig {
    // After reading: derives the cosines that the file leaves out, and logs each record that is missing.
    void Init();
    // Looks up Id in the catalogue and asks each behaviour of that row whether this record holds
    // its settings. An Id without a row gives an empty list, just as a complete record does, so an
    // empty result does not prove that the type is known. The results are views of the catalogue's
    // settingsName, not copies, and last only as long as that text does.
    std::vector<std::string_view> FindMissingSettings() const;  // of the behaviours that the type Id runs

    // Onboarding overrides AimType for this call only. CanAim and GetOrCreateAimConfig read the
    // member itself, so their answers do not depend on onboarding.
    PowerupAimType GetAimType(bool onboarding) const { return onboarding ? PowerupAimType::NONE : AimType; }
    // Whether the player can aim by hand: an AimConfig or an AimType other than NONE is enough,
    // unless AutoAimConfig says AutoAimOnly. With AutoAimOnly and an AimConfig both present the
    // result is false, while CanAutoAim is true. An OldAutoAimConfig has no say here.
    bool CanAim() const;
    bool CanAutoAim() const { return AutoAimConfig || OldAutoAimConfig; }
    // Presence alone decides, so an empty ThrowConfig makes the powerup throwable too; its forces
    // are then 0 and its OnNoAim is Drop.
    bool IsThrowable() const { return ThrowConfig.has_value(); }
    // Returns a copy: the AimConfig if there is one, otherwise one converted from AimType, NONE
    // included. The converted one is not stored, so each call converts again, and changing the
    // result changes nothing in the record.
    Qelm::AimConfig GetOrCreateAimConfig() const;

    // Must be set before Init, which finds the catalogue row by this number and not by the key of
    // the map that ReadPowerups returns.
    int Id = 0;
    std::string name;
    PowerupType Type = PowerupType::NONE;
    PowerupCategory Category = PowerupCategory::None;
    PowerupConfigType ConfigType = PowerupConfigType::PowerUp;
    bool IsProtection = false;  // bots keep it for when they are threatened
    int ParentEntityId = 0;     // the type that spawns this one, and under which statistics count it
    int CastTime = 0;           // frames from the use to the entity
    int RespawnTime = 0;        // frames, for whom this entity kills
    PowerupAimType AimType = PowerupAimType::NONE;  // counts where there is no AimConfig
    std::optional<CooldownConfig> PassiveCooldownConfig;
    std::optional<CooldownConfig> SpecialCooldownConfig;

    // For the views and the screens.
    std::optional<PowerupUpgradeAttributesConfig> UpgradeAttributes;
    AnimationType PressAnimType = AnimationType::Default;
    AnimationType DragAnimType = AnimationType::Default;
    float DefaultAimX = 0;
    float DefaultAimY = 0;
    bool TriggersAbilityAnimation = false;
    bool TriggerHitAnimationOnUse = false;
    int NumDirections = 0;
    Fixed MaxCameraTrauma = 0;
    int ShowActorDelay = 0;
    int AttachmentHideDelay = 0;
    // The default is RIGHT and not the first value, NONE; a powerup without an attachment has to
    // say so.
    HandAttachmentType HandAttachment = HandAttachmentType::RIGHT;
    std::vector<Qelm::ColliderInfo> ColliderInfo;

    std::optional<Qelm::AbilityActiveChargeConfig> AbilityActiveChargeConfig;
    // Says something by its presence only. It is an alias of NoSettings, as are
    // DestroyOnKillConfig, DestroyOnTargetConfig, DieOnTargetConfig, DieWithOwnerConfig,
    // PowerupFlipSelfEntityConfig and AlignWithOwnerVelocityConfig, so these optionals share one
    // C++ type. Code must tell them apart by member; an overload on the type cannot.
    std::optional<Qelm::GiveInventoryEntityConfig> GiveInventoryEntityConfig;

    // Status effects.
    std::optional<Qelm::ApplyStatusEffectEachFrameConfig> ApplyStatusEffectEachFrameConfig;
    std::optional<Qelm::ApplyStatusEffectOnFrameConfig> ApplyStatusEffectOnFrameConfig;
    std::optional<Qelm::ApplyStatusEffectOnGameplayEventConfig> ApplyStatusEffectOnGameplayEventConfig;
    std::optional<Qelm::ApplyStatusEffectOnHitConfig> ApplyStatusEffectOnHitConfig;
    std::optional<Qelm::ApplyStatusEffectOnKillConfig> ApplyStatusEffectOnKillConfig;
    std::optional<Qelm::ApplyStatusEffectOnOwnerGameplayEventConfig> ApplyStatusEffectOnOwnerGameplayEventConfig;
    std::optional<Qelm::ApplyStatusEffectOnOwnerKillConfig> ApplyStatusEffectOnOwnerKillConfig;
    std::optional<Qelm::ApplyStatusEffectOnOwnerPickupConfig> ApplyStatusEffectOnOwnerPickupConfig;
    std::optional<Qelm::ApplyStatusEffectOnOwnerRespawnConfig> ApplyStatusEffectOnOwnerRespawnConfig;
    std::optional<Qelm::ApplyStatusEffectOnSpawnConfig> ApplyStatusEffectOnSpawnConfig;
    std::optional<Qelm::RemoveStatusEffectOnDestroyConfig> RemoveStatusEffectOnDestroyConfig;

    // Aims and targets.
    std::optional<Qelm::AimConfig> AimConfig;
    std::optional<Qelm::RotatePolygonColliderToAimDirectionOnSetupConfig>
        RotatePolygonColliderToAimDirectionOnSetupConfig;
    std::optional<Qelm::AutoAimConfig> AutoAimConfig;
    std::optional<Qelm::OldAutoAimConfig> OldAutoAimConfig;
    std::optional<Qelm::TargetConfig> TargetConfig;
    std::optional<Qelm::TargetCooldownConfig> TargetCooldownConfig;
    std::optional<Qelm::TargetTouchingConfig> TargetTouchingConfig;
    std::optional<Qelm::TargetPlayersWithAimConeEntityConfig> TargetPlayersWithAimConeEntityConfig;
    std::optional<Qelm::KillTargetsConfig> KillTargetsConfig;
    std::optional<Qelm::KillPlayerOnCountedTouchEntityConfig> KillPlayerOnCountedTouchEntityConfig;

    // Spawning and throwing.
    std::optional<Qelm::SpawnActionOnTargetConfig> SpawnActionOnTargetConfig;
    std::optional<Qelm::SpawnEntityAfterFramesConfig> SpawnEntityAfterFramesConfig;
    std::optional<Qelm::SpawnEntityOnGameplayEventConfig> SpawnEntityOnGameplayEventConfig;
    std::optional<Qelm::SpawnEntityOnOwnerGameplayEventConfig> SpawnEntityOnOwnerGameplayEventConfig;
    std::optional<Qelm::SpawnEntityOnOwnerSlammedConfig> SpawnEntityOnOwnerSlammedConfig;
    std::optional<Qelm::ThrowConfig> ThrowConfig;
    std::optional<Qelm::GiveOwnerInventoryOnSpawnConfig> GiveOwnerInventoryOnSpawnConfig;

    // Life and its end.
    std::optional<Qelm::DestroyOnGameplayEventConfig> DestroyOnGameplayEventConfig;
    std::optional<Qelm::DestroyOnKillConfig> DestroyOnKillConfig;
    std::optional<Qelm::DestroyOnOwnerGameplayEventConfig> DestroyOnOwnerGameplayEventConfig;
    std::optional<Qelm::DestroyOnTargetConfig> DestroyOnTargetConfig;
    // The one record that Init changes. Until then its missing cosines are not derived, so
    // whatever reads them must come after Init.
    std::optional<Qelm::DetectTerrainConfig> DetectTerrainConfig;
    std::optional<Qelm::DieOnOwnerTerrainContactConfig> DieOnOwnerTerrainContactConfig;
    std::optional<Qelm::DieOnTargetConfig> DieOnTargetConfig;
    std::optional<Qelm::DieWithOwnerConfig> DieWithOwnerConfig;
    std::optional<Qelm::ClampToFinishLineConfig> ClampToFinishLineConfig;
    std::optional<Qelm::PowerupLifeEntityConfig> PowerupLifeEntityConfig;
    std::optional<Qelm::PowerupFlipSelfEntityConfig> PowerupFlipSelfEntityConfig;
    std::optional<Qelm::ApplyPassiveCooldownOnGameplayEventConfig> ApplyPassiveCooldownOnGameplayEventConfig;

    // Forces and motion.
    std::optional<Qelm::AlignWithOwnerVelocityConfig> AlignWithOwnerVelocityConfig;
    std::optional<Qelm::ApplyForceToTargetsConfig> ApplyForceToTargetsConfig;
    std::optional<Qelm::ApplyVelocityToOwnerOverTimeConfig> ApplyVelocityToOwnerOverTimeConfig;
    std::optional<Qelm::FixedVelocityConfig> FixedVelocityConfig;
    std::optional<Qelm::FollowOwnerEntityConfig> FollowOwnerEntityConfig;
    std::optional<Qelm::FollowTargetEntityConfig> FollowTargetEntityConfig;
    std::optional<Qelm::PhysicsBodyDragConfig> PhysicsBodyDragConfig;
    // Both motors have Enabled false by default, so a record that gives only speeds leaves them
    // switched off.
    std::optional<Qelm::PhysicsBodyMotorConfig> PhysicsBodyMotorConfig;
    std::optional<Qelm::PullOrPushTargetsEntityConfig> PullOrPushTargetsEntityConfig;
    std::optional<Qelm::RotateToDirectionConfig> RotateToDirectionConfig;

    // Lists the members by pointer. Nothing derives this list from the declarations above, so a
    // new setting needs an entry here as well as its member; a forgotten entry still compiles.
    static constexpr auto Fields() {
        using Self = PowerupConfig;
        return FieldList(
            Field<&Self::Id>(), Field<&Self::name>(), Field<&Self::Type>(), Field<&Self::Category>(),
            Field<&Self::ConfigType>(), Field<&Self::IsProtection>(), Field<&Self::ParentEntityId>(),
            Field<&Self::CastTime>(), Field<&Self::RespawnTime>(), Field<&Self::AimType>(),
            Field<&Self::PassiveCooldownConfig>(), Field<&Self::SpecialCooldownConfig>(),
            Field<&Self::UpgradeAttributes>(), Field<&Self::PressAnimType>(), Field<&Self::DragAnimType>(),
            Field<&Self::DefaultAimX>(), Field<&Self::DefaultAimY>(), Field<&Self::TriggersAbilityAnimation>(),
            Field<&Self::TriggerHitAnimationOnUse>(), Field<&Self::NumDirections>(), Field<&Self::MaxCameraTrauma>(),
            Field<&Self::ShowActorDelay>(), Field<&Self::AttachmentHideDelay>(), Field<&Self::HandAttachment>(),
            Field<&Self::ColliderInfo>(), Field<&Self::AbilityActiveChargeConfig>(),
            Field<&Self::GiveInventoryEntityConfig>(), Field<&Self::ApplyStatusEffectEachFrameConfig>(),
            Field<&Self::ApplyStatusEffectOnFrameConfig>(), Field<&Self::ApplyStatusEffectOnGameplayEventConfig>(),
            Field<&Self::ApplyStatusEffectOnHitConfig>(), Field<&Self::ApplyStatusEffectOnKillConfig>(),
            Field<&Self::ApplyStatusEffectOnOwnerGameplayEventConfig>(),
            Field<&Self::ApplyStatusEffectOnOwnerKillConfig>(), Field<&Self::ApplyStatusEffectOnOwnerPickupConfig>(),
            Field<&Self::ApplyStatusEffectOnOwnerRespawnConfig>(), Field<&Self::ApplyStatusEffectOnSpawnConfig>(),
            Field<&Self::RemoveStatusEffectOnDestroyConfig>(), Field<&Self::AimConfig>(),
            Field<&Self::RotatePolygonColliderToAimDirectionOnSetupConfig>(), Field<&Self::AutoAimConfig>(),
            Field<&Self::OldAutoAimConfig>(), Field<&Self::TargetConfig>(), Field<&Self::TargetCooldownConfig>(),
            Field<&Self::TargetTouchingConfig>(), Field<&Self::TargetPlayersWithAimConeEntityConfig>(),
            Field<&Self::KillTargetsConfig>(), Field<&Self::KillPlayerOnCountedTouchEntityConfig>(),
            Field<&Self::SpawnActionOnTargetConfig>(), Field<&Self::SpawnEntityAfterFramesConfig>(),
            Field<&Self::SpawnEntityOnGameplayEventConfig>(), Field<&Self::SpawnEntityOnOwnerGameplayEventConfig>(),
            Field<&Self::SpawnEntityOnOwnerSlammedConfig>(), Field<&Self::ThrowConfig>(),
            Field<&Self::GiveOwnerInventoryOnSpawnConfig>(), Field<&Self::DestroyOnGameplayEventConfig>(),
            Field<&Self::DestroyOnKillConfig>(), Field<&Self::DestroyOnOwnerGameplayEventConfig>(),
            Field<&Self::DestroyOnTargetConfig>(), Field<&Self::DetectTerrainConfig>(),
            Field<&Self::DieOnOwnerTerrainContactConfig>(), Field<&Self::DieOnTargetConfig>(),
            Field<&Self::DieWithOwnerConfig>(), Field<&Self::ClampToFinishLineConfig>(),
            Field<&Self::PowerupLifeEntityConfig>(), Field<&Self::PowerupFlipSelfEntityConfig>(),
            Field<&Self::ApplyPassiveCooldownOnGameplayEventConfig>(), Field<&Self::AlignWithOwnerVelocityConfig>(),
            Field<&Self::ApplyForceToTargetsConfig>(), Field<&Self::ApplyVelocityToOwnerOverTimeConfig>(),
            Field<&Self::FixedVelocityConfig>(), Field<&Self::FollowOwnerEntityConfig>(),
            Field<&Self::FollowTargetEntityConfig>(), Field<&Self::PhysicsBodyDragConfig>(),
            Field<&Self::PhysicsBodyMotorConfig>(), Field<&Self::PullOrPushTargetsEntityConfig>(),
            Field<&Self::RotateToDirectionConfig>());
    }
};

// The reader of powerups.json, so that it is compiled once. Throws JsonError.
OrderedMap<int, PowerupConfig> ReadPowerups(std::string_view json, std::string_view source);

// The unnamed parameter only selects the overload by its enum; its value is not used. Each pair
// deduces const char* for its text, so names of different lengths fit in one array, whose size the
// compiler counts. The texts are written apart from the enumerators, so renaming one does not
// rename the other.
constexpr auto DeclaredNames(PowerupType) {
    using enum PowerupType;
    return std::array{std::pair{NONE, "NONE"}, std::pair{ATTACK, "ATTACK"}, std::pair{BUFF, "BUFF"},
                      std::pair{UTILITY, "UTILITY"}, std::pair{SPECIAL, "SPECIAL"}};
}

constexpr auto DeclaredNames(PowerupConfigType) {
    using enum PowerupConfigType;
    return std::array{std::pair{PowerUp, "PowerUp"}, std::pair{Ability, "Ability"}, std::pair{Passive, "Passive"},
                      std::pair{Special, "Special"}};
}

// Positions do not follow the values, because no enumerator has the value 5: the entry at index 5
// is Generic, whose value is 6, and the one at index 6 is Swing, whose value is 7. Look a name up
// by the first half of its pair, not by index.
constexpr auto DeclaredNames(AnimationType) {
    using enum AnimationType;
    return std::array{std::pair{Default, "Default"}, std::pair{Throw, "Throw"}, std::pair{Drop, "Drop"},
                      std::pair{Trigger, "Trigger"}, std::pair{Shoot, "Shoot"}, std::pair{Generic, "Generic"},
                      std::pair{Swing, "Swing"}};
}

}  // namespace Vantrell::Qelm
