// Snapshots are used again instead of built anew, since entities come and go all race long with 30 snapshots each.
// The holder of a PooledState owns it; when it lets go, the snapshot returns to the pool of its class as if new.
// The pools serve the whole program and may be used from several threads.
#pragma once

#include <memory>
#include <span>

#include "simulation/states/snapshot.h"

namespace Vantrell::Qelm {

enum class StateKind {
    Player,
    PowerupBox,
    Gameplay,
    Powerup,
    Beartrap,
    BunnyLeap,
    Lightning,
    Magnet,
    Passive,
    Punchbox,
    Sawblade,
    Shield
};

struct ReturnToPool {
    StateKind kind{};
    void operator()(EntityState* state) const;
};
using PooledState = std::unique_ptr<EntityState, ReturnToPool>;

namespace StatePoolerManager {

// The snapshot class of an entity type; PowerupState for a type that nobody knows, which is logged.
StateKind GetStateKind(int entityType);

// A new snapshot. The first one of a class fills its pool for the entities of that class that a race usually has.
PooledState CreateEmptyState(StateKind kind);
inline PooledState CreateEmptyState(int entityType) { return CreateEmptyState(GetStateKind(entityType)); }

// Fills the pools ahead of a race; a type of 0 is skipped.
void PreWarmStatePools(std::span<const int> entityTypes);
void PreWarmAllStatePools();
void DebugPrintPools();

}  // namespace StatePoolerManager

}  // namespace Vantrell::Qelm
