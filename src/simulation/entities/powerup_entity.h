// Everything that a runner's powerup, ability, special or passive puts into the race: projectiles, blasts, shields,
// dashes, perks. powerup_catalogue.h says what each type is made of.
#pragma once

#include "simulation/entities/entity.h"
#include "simulation/input/qelm_input.h"
#include "simulation/states/powerup_states.h"

namespace Vantrell::Qelm {

struct BodyPlan;

class PowerupEntity : public Entity {
public:
    static constexpr int FramesFromDeathToRemoval = RingBufferSize;

    // It has neither body nor behaviours when it lacks a row in the catalogue, a configuration or an owner.
    PowerupEntity(QelmSession& session, int entityType, int id, int frameCreated, int ownerId, const QelmInput& input);
    PowerupEntity* AsPowerup() final { return this; }
    std::string GetTypeName() const;  // such as "SawbladeEntity"
    std::string ToString() const override;

    void SetupEntity(int offset, Vector2D position) override;
    void OnCreated(int offset) override;
    void OwnerAddPowerup(int offset);  // into the owner's list of active ones
    virtual void OwnerRemovePowerup(int offset);
    void PreFixedUpdate(int offset, bool inRewind, Fixed physicsStep, const QelmConfig& config) override;
    void PostFixedUpdate(int offset, bool inRewind) override;
    void GatherStates(int offset) override;
    void ApplyStates(int offset) override;
    void Rewind(int frameBeforeRewind, int framesBack) override;
    void Kill(int offset, int killerId, int killerType, int respawnTimeOverride) override;
    int GetHashCode(int offset) const override;

    PowerupState& GetPowerupState(int offset) const { return static_cast<PowerupState&>(GetState(offset)); }
    Entity* GetOwner() const override;  // null, with an error in the log, when the id names no runner
    int GetOwnerId() const { return _ownerEntityId; }
    const QelmInput& GetInput() const { return _input; }                      // the one that created it
    const PowerupConfig* GetPowerupConfig() const { return _powerupConfig; }  // null when the files lack it
    NOX::NOXBody* GetBody() const override { return _body; }
    NOX::NOXCollider* FindCollider(int index) const;
    Vector2D GetPosition(int offset) const override { return GetPowerupState(offset).BodyState.Position; }
    Vector2D GetVelocity(int offset) const override;
    PowerupAnimationData* GetAnimation() override { return &Animation; }
    bool IsAbility() const;
    bool IsAlive(int offset) const override { return IsAlive(GetPowerupState(offset)); }
    static bool IsAlive(const PowerupState& state) { return !state.LifeState.Died; }
    bool ScheduledForDeletion(int offset) const override;
    void SetGameplayBehaviorId(int offset, int gameplayId) override;

    // Told by the owner.
    virtual void OnOwnerRespawn(int offset);
    virtual void OnOwnerKilledPlayer(int offset, int killerId, PlayerEntity& otherPlayer);
    void OnOwnerFinished(int offset, int racePosition);

    // Whether the powerup hits the runner in this frame; blocks are reported on the way. A runner who blocked stays
    // safe for as long as the contact lasts.
    bool CanKillPlayer(int offset, PlayerEntity& player, bool isLethal);

    // Where a new powerup starts: above its owner, a throwable one to the side of the aim.
    static Vector2D GetPowerupSpawnPos(const PlayerState& playerState, const PowerupConfig& config,
                                       const QelmInput& input);
    static Fixed GetAimOffset(const PowerupConfig& config, const QelmInput& input);

    PowerupAnimationData Animation;

private:
    void BuildBody(const BodyPlan& plan, Vector2D position);

    const int _ownerEntityId;
    const QelmInput _input;
    const PowerupConfig* const _powerupConfig;
    NOX::NOXBody* _body = nullptr;
};

// A perk that a runner carries through the whole race. While its cooldown runs, its behaviours hear nothing.
class PassiveEntity : public PowerupEntity {
public:
    using PowerupEntity::PowerupEntity;

    bool IsOnCooldown(int offset) const;

    void OnCreated(int offset) override;
    void OwnerRemovePowerup(int offset) override;
    void PreFixedUpdate(int offset, bool inRewind, Fixed physicsStep, const QelmConfig& config) override;
    void FixedUpdate(int offset, bool inRewind) override;
    void PostFixedUpdate(int offset, bool inRewind) override;
    void OnOwnerUsePowerup(int offset, int id, PowerupIndex powerupIndex) override;
    void OnOwnerGetPowerup(int offset, int id) override;
    void OnOwnerGameplayEvent(GameplayEvents events, int offset, const EventParameter& parameter) override;
    void OnOwnerRespawn(int offset) override;
    void OnOwnerKilledPlayer(int offset, int killerId, PlayerEntity& otherPlayer) override;

private:
    bool IsAwake(int offset) const { return !ScheduledForDeletion(offset) && !IsOnCooldown(offset); }
};

// Knows whether it bumps into something new, for the sound.
class PunchBoxEntity : public PowerupEntity {
public:
    using PowerupEntity::PowerupEntity;
    void OnCollision(int offset, NOX::NOXCollider& myCollider, NOX::NOXCollider& otherCollider,
                     std::span<const Vector2D, 2> contacts, int contactCount, Vector2D normal) override;

    bool PlayCollisionSound = false;

private:
    const NOX::NOXCollider* _lastOtherCollider = nullptr;
};

}  // namespace Vantrell::Qelm
