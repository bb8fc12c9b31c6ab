/*
 * Turns aims, velocities and fixed values into directions, and turns colliders to match an aim.
 * Direction::Get picks the source; an aim from input goes through ConstrainedAim, which falls back
 * to a default direction, while a velocity may be bent to the allowed aim types.
 * GetConstrainedAimDirection is the entry for callers that already hold the input. RotateVector2D
 * does the turning here and also shapes the runner's slide collider.
 */
#include "simulation/behaviors/powerups/aim.h"

#include "simulation/entities/player_entity.h"
#include "simulation/input/aim.h"

namespace Vantrell::Qelm {

using namespace NOX;
using namespace SimulationExtensions;
using Core::Log::Loggers;

namespace {

// A runner's is that of the frame before; at the far end of its history there is none.
const QelmInput& GetInput(const Entity& entity, int offset) {
    // A powerup carries its own input, so the offset matters only for runners.
    if (const auto* powerup = dynamic_cast<const PowerupEntity*>(&entity)) return powerup->GetInput();
    if (const auto* runner = dynamic_cast<const PlayerEntity*>(&entity)) {
        const QelmInput* input = runner->GetPrecedingInput(offset);
        return input ? *input : QelmInput::NoInput;
    }
    // Other entities have no input. The error is logged and the caller goes on as if nobody had
    // aimed.
    Loggers::Engine.Error("Couldn't retrieve Input from entity! {0}", entity.GetEntityType());
    return QelmInput::NoInput;
}

Vector2D ConstrainedAim(const AimConfig& aim, const QelmInput& input, const Entity& entity, int offset) {
    // Without an aim the input's angle means nothing, so it must not reach the constraint below.
    if (!input.HasAim || aim.Mode == AimConfig::ConstraintMode::DefaultDirection)
        return aim.DefaultDirection.Get(entity, offset);
    return ToDirection(aim.Constrain(GetUncompressedAimDegrees(input)));
}

}  // namespace

// A quarter turn about (0, 0) takes (1, 0) to (0, 1).
Vector2D RotateVector2D(Fixed radians, Vector2D point, Vector2D origin) {
    const Fixed cos = FixedMathTrig::Cos(radians), sin = FixedMathTrig::Sin(radians);
    const Vector2D d = point - origin;
    return origin + Vector2D(cos * d.X - sin * d.Y, cos * d.Y + sin * d.X);
}

Vector2D Direction::Get(const Entity& entity, int offset) const {
    switch (Source) {
        case InputSource::None:
            // A valid choice, so unlike the zero at the end it logs no error.
            return Vector2D::Zero;
        case InputSource::Input:
            return GetAimFromInput(entity, offset);
        case InputSource::Fixed:
            return Fixed;
        case InputSource::Velocity:
            return GetVelocity(entity, true, offset);
        case InputSource::AutoAim:
            // Without a body state this leaves the switch and ends in the error below, as an
            // unknown source does.
            if (const BodyState* body = entity.GetState(offset).FindBodyState()) return ToAimDirection(body->AutoAim);
    }
    Loggers::Engine.Error("Could not calculate a direction for {0}! ({1})", entity, Source);
    return Vector2D::Zero;
}

Vector2D Direction::GetAimFromInput(const Entity& entity, int offset) const {
    // Stands in for a Direction without an AimConfig; built once, at the first use.
    static const Qelm::AimConfig anyAim;
    return ConstrainedAim(AimConfig ? *AimConfig : anyAim, GetInput(entity, offset), entity, offset);
}

Vector2D Direction::GetVelocity(const Entity& entity, int offset) const {
    // An entity without an owner falls back to its own velocity.
    const Entity* owner = VelocitySource == EntitySource::Owner ? entity.GetOwner() : nullptr;
    return (owner ? *owner : entity).GetVelocity(offset);
}

Vector2D Direction::GetVelocity(const Entity& entity, bool normalize, int offset) const {
    const Vector2D velocity = GetVelocity(entity, offset);
    if (VelocityConstraint == PowerupAimType::NONE) return normalize ? Vector2D::Normalize(velocity) : velocity;
    // An entity at rest has no direction to constrain, and taking an angle from it would make one
    // up.
    if (velocity.SqrMagnitude() < FixedMath::Epsilon) return velocity;
    // Goes through aim units, since that is what the constraint works on.
    const Vector2D direction = ToAimDirection(ConstrainAim(ToAimDirection(velocity), VelocityConstraint));
    return normalize ? direction * FixedMath::Sqrt(velocity.SqrMagnitude()) : direction;
}

Vector2D SimulationExtensions::GetConstrainedAimDirection(const QelmInput& input, const Entity& entity,
                                                          const PowerupConfig& config, int offset, int legacyNoAim) {
    // An AimConfig takes precedence, and then neither AimType nor legacyNoAim is used.
    if (config.AimConfig) return ConstrainedAim(*config.AimConfig, input, entity, offset);
    // The fallback is constrained like a real aim, so it too ends up within what the AimType
    // allows.
    return ToAimDirection(ConstrainAim(input.HasAim ? input.Aim : legacyNoAim, config.AimType));
}

void RotatePolygonColliderToAimDirectionOnSetupBehavior::SetupBehavior(int offset) {
    // AutoAim counts steps of AimInterval degrees: with steps of 2 degrees, 45 would be a turn of
    // 90.
    const Fixed radians = FixedMathTrig::Deg2Rad(FixedMath::Create(Body(offset).AutoAim * QelmInput::AimInterval));
    // Compares before it decrements, so the unsigned index stops after 0 and an empty list is
    // skipped.
    for (size_t i = _config.ColliderIndices.size(); i-- > 0;) {
        auto* collider = dynamic_cast<NOXPolygonCollider*>(Powerup().FindCollider(_config.ColliderIndices[i]));
        // Indices and origins belong together by position. An entry that lacks its origin or isn't
        // a polygon is logged and skipped, and the others are still turned.
        if (!collider || i >= _config.Origins.size()) {
            Loggers::Engine.Error("{0} can't turn its collider {1}: it needs a polygon and an origin", _entity,
                                  _config.ColliderIndices[i]);
            continue;
        }
        // Only the vertices in use: the unused slots would stretch the hull to the body's centre.
        auto vertices = collider->Polygon.Vertices;
        const auto used = std::span(vertices).first(collider->Polygon.VertexCount);
        for (Vector2D& vertex : used) vertex = RotateVector2D(radians, vertex, _config.Origins[i]);
        collider->Polygon.Set(used);
        // The body's box was made for the shape before the turn, so it has to be built again from
        // the new one.
        collider->CachedBody->CreateBoundingBox();
    }
}

}  // namespace Vantrell::Qelm
