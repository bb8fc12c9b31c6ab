// What each type of powerup, ability and passive is made of: its snapshot class, its behaviours, its body. One row a
// type; the server builds its entities from the same table. The order of colliders and behaviours is binding.
#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "engine/physics/bounding_box.h"
#include "simulation/behaviors/behavior.h"
#include "simulation/states/state_pools.h"

namespace Vantrell::Qelm {

// One behaviour class, and the member of PowerupConfig that it is built from.
struct BehaviorRecipe {
    std::string_view settingsName;
    bool (*hasSettings)(const PowerupConfig& config);
    // Takes a default record where the configuration lacks the member.
    std::unique_ptr<EntityBehavior> (*create)(PowerupEntity& powerup, const PowerupConfig& config);
};

struct ColliderPlan {
    // A box is a centred rectangle too, but counts its corners from another one, and that can decide a contact.
    enum class Shape { Circle, Rectangle, Box };

    Shape shape;
    NOX::BoundingBox2D extent;  // around the body's position
    bool sensor;
    int layer;
    int mask;
};

struct BodyPlan {
    Fixed friction = 0;  // static and dynamic
    Fixed gravityScale = 0;
    Fixed restitution = 0;
    Fixed mass = NOX::FixedMath::One;
    Fixed inertia = NOX::FixedMath::One;
    bool kinematic = false;
    bool rotating = false;
    std::vector<ColliderPlan> colliders;
};

struct CatalogueRow {
    bool IsPassive() const { return type >= 7800 && type < 7900; }

    int type;
    std::string_view name;
    StateKind state;
    std::vector<BehaviorRecipe> behaviors;
    std::optional<BodyPlan> body = std::nullopt;  // none: it follows its owner or acts on others
};

std::span<const CatalogueRow> PowerupTypes();  // by ascending type
const CatalogueRow* FindPowerupType(int type);

// Null for a type without a row.
std::unique_ptr<PowerupEntity> CreatePowerupEntity(QelmSession& session, int type, int id, int frameCreated,
                                                   int ownerId, const QelmInput& input);

}  // namespace Vantrell::Qelm
