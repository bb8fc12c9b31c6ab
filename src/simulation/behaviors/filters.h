// The questions that configured behaviours ask about what they meet: whom an effect includes, in which condition a
// runner is, where it touches the terrain, which collider was touched, and who is nearer.
#pragma once

#include <span>

#include "simulation/behaviors/behavior.h"

namespace Vantrell::Qelm {

namespace SimulationExtensions {

// Whether other is, seen from the runner self, one of those that the filter names. Passives never are.
bool Include(EntityFilters filter, const PlayerEntity& self, const Entity* other, const QelmSession& session);

bool HasAnyCondition(PlayerConditions filter, const PlayerEntity& player, int currentFrame, int offset);
bool HasAnyCondition(PlayerConditions filter, const PlayerEntity& player, const PlayerState& state, int currentFrame);

// Runners know nothing of what is behind them.
bool CheckTerrainContact(TerrainContacts contacts, const PlayerState& state);

}  // namespace SimulationExtensions

namespace ColliderIndexAttribute {

// Whether the collider has that place among the colliders of its body.
bool Include(int index, const NOX::NOXCollider& collider);
bool Include(std::span<const int> indices, const NOX::NOXCollider& collider);

}  // namespace ColliderIndexAttribute

// Orders entities by their distance from a place, the nearest first.
class EntityDistanceComparer {
public:
    void Update(Vector2D position, int offset) { _position = position, _offset = offset; }
    int Compare(const Entity& x, const Entity& y) const;  // -1, 0 or 1
    bool operator()(const Entity* x, const Entity* y) const { return Compare(*x, *y) < 0; }

private:
    Vector2D _position;
    int _offset = 0;
};

}  // namespace Vantrell::Qelm
