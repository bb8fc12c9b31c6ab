/*
 * Keeps a stock of ready snapshots for each snapshot class, hands them out and takes them back. A
 * pool fills at its first use or when pre-warmed, and builds along with the stock one untouched
 * snapshot that later resets the returned ones. A StateKind is the index of its pool, and the
 * deleter of a PooledState carries it, so that a dropped snapshot finds the pool it came from.
 * Each pool has its own lock, so threads that use different classes don't wait for each other.
 */
#include "simulation/states/state_pools.h"

#include <array>
#include <mutex>
#include <optional>

#include "simulation/entities/entity_type.h"
#include "simulation/entities/powerup_catalogue.h"
#include "simulation/states/player_state.h"
#include "simulation/states/powerup_states.h"

namespace Vantrell::Qelm {

using Core::Log::Loggers;

namespace {

// The pool of one snapshot class.
class StatePooler {
public:
    template <class State>
    static StatePooler For(int usualEntities) {
        return {[]() -> std::unique_ptr<EntityState> { return std::make_unique<State>(); }, usualEntities};
    }

    void PreWarm() {
        std::lock_guard lock(_mutex);
        FillOnce();
    }

    // A drained pool isn't filled again: it builds snapshots one by one, and these can join the
    // stock when they come back.
    std::unique_ptr<EntityState> GetPooled() {
        std::lock_guard lock(_mutex);
        FillOnce();
        if (_pooled.empty()) return _create();
        auto state = std::move(_pooled.back());
        _pooled.pop_back();
        return state;
    }

    // The reset happens here, so that GetPooled can hand a snapshot out as it is. _base must exist
    // by now, which GetPooled sees to before it hands out anything. When the pool is full, the
    // snapshot is destroyed instead.
    void Return(std::unique_ptr<EntityState> state) {
        std::lock_guard lock(_mutex);
        if (std::ssize(_pooled) >= MaxCount()) return;
        state->Become(*_base);
        _pooled.push_back(std::move(state));
    }

    void DebugPrint() {
        std::lock_guard lock(_mutex);
        // A pool that was never filled has no _base to name and prints nothing.
        if (_base) Loggers::Game.Info("Type {0} Pool size {1}", _base->Name(), _pooled.size());
    }

private:
    using Creator = std::unique_ptr<EntityState> (*)();
    static constexpr int StatesPerEntity = 30;

    StatePooler(Creator create, int usualEntities) : _create(create), _usualEntities(usualEntities) {}
    // Four times the first stock: for 4 usual entities 120 snapshots are built and at most 480
    // kept.
    int MaxCount() const { return 4 * StatesPerEntity * _usualEntities; }

    // The caller holds the lock. _base doubles as the mark that the pool was filled.
    void FillOnce() {
        if (_base) return;
        _base = _create();
        _pooled.reserve(MaxCount());
        for (int i = 0; i < StatesPerEntity * _usualEntities; ++i) _pooled.push_back(_create());
    }

    const Creator _create;
    const int _usualEntities;
    std::mutex _mutex;
    std::unique_ptr<const EntityState> _base;  // as new
    std::vector<std::unique_ptr<EntityState>> _pooled;
};

// In the order of StateKind. They never end, since a race may still hold snapshots when the program does.
std::span<StatePooler> Pools() {
    static auto& pools = *new std::array<StatePooler, 12>{
        StatePooler::For<PlayerState>(4),    StatePooler::For<PowerupBoxState>(32), StatePooler::For<GameplayState>(32),
        StatePooler::For<PowerupState>(4),   StatePooler::For<BeartrapState>(4),    StatePooler::For<BunnyLeapState>(4),
        StatePooler::For<LightningState>(4), StatePooler::For<MagnetState>(4),      StatePooler::For<PassiveState>(4),
        StatePooler::For<PunchboxState>(4),  StatePooler::For<SawbladeState>(4),    StatePooler::For<ShieldState>(4)};
    return pools;
}

StatePooler& PoolOf(StateKind kind) { return Pools()[static_cast<size_t>(kind)]; }

// Empty for an unknown type, which lets GetStateKind fall back and PreWarmStatePools skip it.
std::optional<StateKind> FindStateKind(int entityType) {
    if (entityType == EntityType::Player) return StateKind::Player;
    if (entityType == EntityType::PowerupBox) return StateKind::PowerupBox;
    if (entityType == EntityType::Gameplay) return StateKind::Gameplay;
    if (const auto* row = FindPowerupType(entityType)) return row->state;
    Loggers::Game.Info("Missing type {0}", entityType);
    return std::nullopt;
}

}  // namespace

void ReturnToPool::operator()(EntityState* state) const { PoolOf(kind).Return(std::unique_ptr<EntityState>(state)); }

namespace StatePoolerManager {

StateKind GetStateKind(int entityType) { return FindStateKind(entityType).value_or(StateKind::Powerup); }

PooledState CreateEmptyState(StateKind kind) { return {PoolOf(kind).GetPooled().release(), ReturnToPool{kind}}; }

void PreWarmStatePools(std::span<const int> entityTypes) {
    for (const int type : entityTypes) {
        if (type == 0) continue;
        if (const auto kind = FindStateKind(type)) PoolOf(*kind).PreWarm();
    }
}

void PreWarmAllStatePools() {
    for (StatePooler& pool : Pools()) pool.PreWarm();
}

void DebugPrintPools() {
    for (StatePooler& pool : Pools()) pool.DebugPrint();
}

}  // namespace StatePoolerManager

}  // namespace Vantrell::Qelm
