// All gameplay is written as behaviours: small objects that an entity or the session owns in a list and calls at fixed
// points of every frame. The order of the lists decides races.
//
// A frame may be computed again after a rollback, so a behaviour keeps nothing of its own from one frame to the next:
// it reads and writes the snapshot at the offset that it is given, takes times from the session's frame counter, and
// clears what it collects during a frame at the frame's start. A cache that can't follow that rule is put right in
// Rewind. inRewind may only silence what must not happen twice, such as a sound.
//
// An offset counts frames back from the newest: 0 in a normal step, n - 1 down to 0 while n frames are computed again.
#pragma once

#include <concepts>
#include <memory>
#include <span>
#include <variant>
#include <vector>

#include "engine/physics/body.h"
#include "simulation/config/gameplay_flags.h"
#include "simulation/config/powerups/powerup_category.h"

namespace Vantrell::Qelm {

using NOX::Fixed;
using NOX::Vector2D;

class Entity;
class EntityState;
class PassiveEntity;
class PlayerEntity;
class PlayerState;
class PowerupEntity;
class QelmSession;
struct LifeState;
struct PowerupConfig;
struct QelmConfig;
struct QelmInput;

// Which of a runner's slots a use refers to.
enum class PowerupIndex { None = -1, Powerup = 0, Ability = 1, Special = 2 };

// What a gameplay event is about: nothing, a number (an entity id or a powerup's type), touched terrain, or an entity.
using EventParameter = std::variant<std::monostate, int, TerrainContacts, Entity*>;

class Behavior {
public:
    explicit Behavior(QelmSession& session) : _session(session) {}
    virtual ~Behavior() = default;
    Behavior(const Behavior&) = delete;
    Behavior& operator=(const Behavior&) = delete;

    // Once, after the entity has all its behaviours.
    virtual void SetupBehavior(int /*offset*/) {}

    // The passes of a frame: before the contacts are delivered, after them, and last. physicsStep is the frame's time.
    virtual void PreFixedUpdate(int /*offset*/, bool /*inRewind*/, Fixed /*physicsStep*/,
                                const QelmConfig& /*config*/) {}
    virtual void FixedUpdate(int /*offset*/, bool /*inRewind*/) {}
    virtual void PostFixedUpdate(int /*offset*/, bool /*inRewind*/) {}

    // The runner's input of this frame, once the race is on and while it may act.
    virtual void HandlePlayerInput(PlayerState& /*state*/, const QelmInput& /*input*/, int /*offset*/,
                                   bool /*inRewind*/) {}
    virtual void OnCollision(int /*offset*/, NOX::NOXCollider& /*myCollider*/, NOX::NOXCollider& /*otherCollider*/,
                             std::span<const Vector2D, 2> /*contacts*/, int /*contactCount*/, Vector2D /*normal*/) {}

    virtual void OnKill(int /*killedEntityId*/, int /*offset*/) {}  // note the order
    virtual void OnDeath(int /*offset*/, int /*killerId*/, int /*killerType*/, int /*respawnTimeOverride*/) {}
    virtual void OnRespawn(int /*offset*/) {}
    virtual void OnHit(int /*offset*/, int /*hitterId*/, const PowerupConfig* /*hitBy*/) {}
    virtual void OnBlock(int /*offset*/, int /*sourceId*/) {}
    virtual void OnShieldEnded(int /*offset*/) {}
    virtual void OnForceSetPosition(int /*offset*/, Vector2D /*position*/) {}
    virtual void OnTrigger(int /*offset*/, std::span<const int> /*triggeredBy*/) {}
    virtual void OnUsePowerup(int /*offset*/, int /*id*/, PowerupIndex /*powerupIndex*/) {}
    // A single false refuses the pickup.
    virtual bool OnAddInventory(int /*offset*/, int /*sourceId*/, int /*specific*/) { return true; }
    virtual void OnCreatePassiveEntity(int /*offset*/, PassiveEntity& /*passive*/) {}
    virtual void OnGameplayEvent(GameplayEvents /*events*/, int /*offset*/, const EventParameter& /*parameter*/) {}

    // What the owner of this entity does or suffers.
    virtual void OnOwnerUsePowerup(int /*offset*/, int /*id*/, PowerupIndex /*powerupIndex*/) {}
    virtual void OnOwnerGetPowerup(int /*offset*/, int /*id*/) {}
    virtual void OnOwnerRespawn(int /*offset*/) {}
    virtual void OnOwnerKilled(int /*offset*/, int /*killerId*/, int /*killerType*/, int /*respawnTimeOverride*/) {}
    virtual void OnOwnerKilledPlayer(int /*offset*/, int /*killerId*/, PlayerEntity& /*otherPlayer*/) {}
    virtual void OnOwnerFinished(int /*offset*/, int /*racePosition*/) {}
    virtual void OnOwnerGameplayEvent(GameplayEvents /*events*/, int /*offset*/, const EventParameter& /*parameter*/) {}

    virtual void OnRemoveEntity(int /*offset*/, bool /*inRewind*/) {}
    virtual void Rewind(int /*frameBeforeRewind*/, int /*framesBack*/) {}
    // The server's snapshot of the start of a frame is about to replace the one at the offset. It lacks the values that
    // aren't sent: who keeps one for the next frame works it out here.
    virtual void OnServerState(const EntityState& /*received*/, int /*frame*/, int /*offset*/) {}

protected:
    QelmSession& _session;
};

class EntityBehavior : public Behavior {
public:
    EntityBehavior(Entity& entity, QelmSession& session) : Behavior(session), _entity(entity) {}

protected:
    Entity& _entity;
};

// The base of behaviours with a configuration. It knows early on whom the entity belongs to.
class PowerupBehavior : public EntityBehavior {
public:
    PowerupBehavior(Entity& entity, QelmSession& session);

protected:
    int GetFramesAlive() const;
    int GetAdjustedFramesAlive(int delay) const { return GetFramesAlive() - delay; }
    bool IsActive(int delay, int duration) const;  // both ends included
    bool IsFirstFrame(int delay) const { return GetAdjustedFramesAlive(delay) == 1; }

    PlayerEntity* const _owningPlayer;    // the entity itself or its owner, when that is a runner
    PowerupEntity* const _powerupEntity;  // the entity, when it is a powerup
};

template <class Config>
class ConfiguredBehavior : public PowerupBehavior {
public:
    ConfiguredBehavior(Entity& entity, QelmSession& session, const Config& config)
        : PowerupBehavior(entity, session), _config(config) {}

protected:
    const Config& _config;
};

// The base of a runner's behaviours.
class RunnerBehavior : public EntityBehavior {
public:
    template <std::derived_from<Entity> Player>  // Entity is incomplete here
    RunnerBehavior(Player& player, QelmSession& session) : EntityBehavior(player, session), _player(player) {}

protected:
    PlayerEntity& _player;
};

template <class Config>
class PlayerBehavior : public RunnerBehavior {
public:
    template <std::derived_from<Entity> Player>
    PlayerBehavior(Player& player, QelmSession& session, const Config& config)
        : RunnerBehavior(player, session), _config(config) {}

protected:
    const Config& _config;
};

// The base of what lets an entity die and return at the frames that its LifeState names.
class LifeEntityBehavior : public EntityBehavior {
public:
    LifeEntityBehavior(Entity& entity, QelmSession& session, int lifetime)
        : EntityBehavior(entity, session), Lifetime(lifetime) {}

    int Lifetime;  // frames

protected:
    void UpdateRespawn(const LifeState& lifeState, int offset);   // respawns at LifeBegin
    void UpdateLifetime(const LifeState& lifeState, int offset);  // kills itself at LifeEnd
};

// The rules of the race. They get no Rewind, so they keep nothing outside SessionState and the entities' snapshots.
// Their passes are PreFixedUpdate and FixedUpdate, each after that of the entities.
class SessionBehavior : public Behavior {
public:
    using Behavior::Behavior;

    virtual void CheckFinish(int /*offset*/) {}
    virtual void GatherRacePositions(int /*offset*/) {}
    // Removes the categories that this rule forbids for a drop to the runner.
    virtual void GatherValidPowerupDropsForPlayer(PlayerEntity& /*player*/,
                                                  std::vector<PowerupCategory>& /*validCategories*/, int /*offset*/) {}
    virtual void OnPowerupCategoryDrop(PlayerEntity& /*receivingPlayer*/, PowerupCategory /*category*/,
                                       int /*offset*/) {}

    // For races of teams: where a runner starts, and to whom it belongs.
    virtual int GetPlayerStartIndex(int playerIndex) { return playerIndex; }
    virtual void AddPlayerToTeam(PlayerEntity& /*player*/, int /*team*/) {}
};

template <class Config>
class ConfiguredSessionBehavior : public SessionBehavior {
public:
    ConfiguredSessionBehavior(QelmSession& session, const Config& config) : SessionBehavior(session), _config(config) {}

protected:
    const Config& _config;
};

}  // namespace Vantrell::Qelm
