// What each type of powerup, ability and passive is made of: its snapshot class, its body, its behaviours. One row a
// type; the server builds its entities from the same table. The order of colliders and behaviours is binding.
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "engine/vectors.h"
#include "simulation/states/state_pools.h"

namespace Vantrell::Qelm {

struct ColliderPlan {
    enum class Kind { Circle, Polygon, Box } kind;
    bool sensor;
    int layer;
    int mask;
    Fixed radius;                  // circle
    Vector2D offset;               // circle
    std::vector<Vector2D> points;  // polygon, around the body
    Vector2D halfSize;             // box
};

struct BodyShape {
    Fixed friction;  // static and dynamic
    Fixed gravityScale;
    Fixed restitution;
    Fixed mass;
    Fixed inertia;
    bool kinematic;
    bool rotating;
    std::vector<ColliderPlan> colliders;
};

struct CatalogueRow {
    int type;
    std::string_view name;
    StateKind state;
    const BodyShape* body;                        // null: it follows its owner or acts on others
    std::span<const std::string_view> behaviors;  // behavior_factories.h knows them

    bool IsPassive() const { return type >= 7800 && type < 7900; }
};

std::span<const CatalogueRow> PowerupTypes();
const CatalogueRow* FindPowerupType(int type);

}  // namespace Vantrell::Qelm
