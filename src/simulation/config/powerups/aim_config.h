// Where a powerup points: the arcs that limit a player's aim, and the sources from which a behaviour takes a direction.
// Angles are whole degrees, counter-clockwise from the direction of the race.
#pragma once

#include <array>
#include <memory>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "engine/vectors.h"
#include "foundation/json/fields.h"

namespace Vantrell::Qelm {

using NOX::Fixed;
using NOX::Vector2D;

class Entity;
struct AimConfig;

// A cone around the direction of the race, named by its width. NONE and FULL360 allow everything.
enum class PowerupAimType {
    NONE = 0,
    FULL360 = 1,
    FWD180 = 2,
    FWD60 = 60,
    FWD90 = 90,
    FWD100 = 100,
    FWD120 = 120,
    FWD140 = 140,
    FWD160 = 160,
};

// An arc of allowed angles, both edges included. An Arc of 360 has both edges at one angle and allows only that.
struct AngleConstraint {
    int HalfArc() const { return Arc / 2 + (Arc & 1); }
    int MinDegrees() const;
    int MaxDegrees() const;  // below MinDegrees when the arc holds 0
    bool IsAngleWithin(int degrees) const;
    int Constrain(int degrees) const;  // to the nearer edge, MinDegrees on a tie
    std::string ToString() const;

    static int CalculateAngleDistance(int a, int b);

    int Arc = 90;
    int Rotation = 0;  // of its centre

    static constexpr auto Fields() {
        return FieldList(Field<&AngleConstraint::Arc>(), Field<&AngleConstraint::Rotation>());
    }
};

// Its operations read the race, so they are defined in behaviors/powerups/aim.cpp.
struct Direction {
    enum class InputSource { None, AutoAim, Input, Fixed, Velocity };
    enum class EntitySource { Self, Owner };

    // Zero, with an error in the log, when the entity can't give what the source asks for.
    Vector2D Get(const Entity& entity, int offset) const;
    Vector2D GetAimFromInput(const Entity& entity, int offset) const;
    Vector2D GetVelocity(const Entity& entity, int offset) const;
    // With a VelocityConstraint, normalize works the other way round. The server relies on it.
    Vector2D GetVelocity(const Entity& entity, bool normalize, int offset) const;

    InputSource Source = InputSource::None;
    Vector2D Fixed = Vector2D::Right;
    EntitySource VelocitySource = EntitySource::Self;
    PowerupAimType VelocityConstraint = PowerupAimType::NONE;
    std::shared_ptr<const Qelm::AimConfig> AimConfig = nullptr;  // for the source Input; none allows every aim

    static constexpr auto Fields() {
        return FieldList(Field<&Direction::Source>(), Field<&Direction::Fixed>(), Field<&Direction::VelocitySource>(),
                         Field<&Direction::VelocityConstraint>(), Field<&Direction::AimConfig>());
    }
};

struct AimConfig {
    // From Double on there are two arcs; the last two only tell how the author came by B.
    enum class ConstraintMode { DefaultDirection = -1, Unconstrained, Single, Double, Inverted, Mirror };

    std::vector<AngleConstraint> Constraints() const;
    bool IsWithinAnArc(int degrees) const;  // false in a mode without arcs
    // Into the arc whose centre is nearest, which needn't be the one with the nearest edge.
    int Constrain(int uncompressedAimDegrees) const;

    ConstraintMode Mode = ConstraintMode::Unconstrained;
    AngleConstraint A;
    AngleConstraint B;
    Direction DefaultDirection{.Source = Direction::InputSource::Fixed};  // when the player hasn't aimed

    static constexpr auto Fields() {
        return FieldList(Field<&AimConfig::Mode>(), Field<&AimConfig::A>(), Field<&AimConfig::B>(),
                         Field<&AimConfig::DefaultDirection>());
    }
};

struct RotatePolygonColliderToAimDirectionOnSetupConfig {
    std::vector<int> ColliderIndices;
    std::vector<Vector2D> Origins;  // the pivot of each

    static constexpr auto Fields() {
        using Self = RotatePolygonColliderToAimDirectionOnSetupConfig;
        return FieldList(Field<&Self::ColliderIndices>(), Field<&Self::Origins>());
    }
};

constexpr auto DeclaredNames(Direction::InputSource) {
    using enum Direction::InputSource;
    return std::array{std::pair{None, "None"}, std::pair{AutoAim, "AutoAim"}, std::pair{Input, "Input"},
                      std::pair{Fixed, "Fixed"}, std::pair{Velocity, "Velocity"}};
}

constexpr auto DeclaredNames(AimConfig::ConstraintMode) {
    using enum AimConfig::ConstraintMode;
    return std::array{std::pair{DefaultDirection, "DefaultDirection"},
                      std::pair{Unconstrained, "Unconstrained"},
                      std::pair{Single, "Single"},
                      std::pair{Double, "Double"},
                      std::pair{Inverted, "Inverted"},
                      std::pair{Mirror, "Mirror"}};
}

namespace SimulationExtensions {

// The arc whose centre is nearest; of equals the first arc, else the latest. There must be one.
AngleConstraint SelectMostAligned(std::span<const AngleConstraint> arcs, int degrees);
// Moves a compressed aim out of the backward sector of an aim type. Straight back goes to the upper edge.
int ConstrainAim(int compressedAim, PowerupAimType aimType);
AngleConstraint ToAngleConstraint(PowerupAimType aimType);  // throws std::out_of_range for an unknown type
AimConfig ToAimConfig(PowerupAimType aimType);

}  // namespace SimulationExtensions

}  // namespace Vantrell::Qelm
