/*
 * Chooses what a powerup points at or locks on to. AutoAimBehavior searches again in each active
 * frame and writes the aim into the powerup's snapshot. OldAutoAimBehavior yields one aim and lets
 * the player's own aim go first, while the cone rule adds one runner to the powerup's targets in
 * its first update. Each search starts from the owner, weighs range and direction, and can rule
 * out entities behind terrain with a raycast.
 */
#include "simulation/behaviors/powerups/auto_aim.h"

#include "simulation/behaviors/filters.h"
#include "simulation/behaviors/powerups/targeting.h"
#include "simulation/input/aim.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

using namespace NOX;
using namespace SimulationExtensions;

namespace {

// Aims go from chest to chest, so that they pass over small steps.
Vector2D ChestOf(const Entity& entity, int offset) { return entity.GetPosition(offset) + Vector2D::Up; }

// Points into the powerup's config and copies nothing, so the config must outlive the behaviour
// that keeps the pointer.
const AimConfig* AimConfigOf(const PowerupEntity& powerup) {
    const auto& aimConfig = powerup.GetPowerupConfig()->AimConfig;
    return aimConfig ? &*aimConfig : nullptr;
}

}  // namespace

AutoAimBehavior::AutoAimBehavior(PowerupEntity& powerup, QelmSession& session, const AutoAimConfig& config)
    : AutoAimBehavior(powerup, session, config, AimConfigOf(powerup)) {}

AutoAimBehavior::AutoAimBehavior(Entity& entity, QelmSession& session, const AutoAimConfig& config,
                                 const AimConfig* aimConfig)
    : ConfiguredBehavior(entity, session, config), _aimConfig(aimConfig) {
    // Only a report: the behaviour is built all the same, and CanPointAt then tests the arcs as
    // for other constrained modes.
    if (aimConfig && aimConfig->Mode == AimConfig::ConstraintMode::DefaultDirection) {
        Core::Log::Loggers::Engine.Error("{0} has an {1} with the {2} selected. This is not supported by the {3}.",
                                         _powerupEntity ? _powerupEntity->GetTypeName() : entity.ToString(),
                                         "AimConfig", aimConfig->Mode, "AutoAimBehavior");
    }
}

void AutoAimBehavior::PreFixedUpdate(int offset, bool, Fixed, const QelmConfig&) {
    if (!_powerupEntity || !IsActive(_config.Delay, _config.Duration)) return;
    // A drag by the player wins in this mode, so AutoAim is left untouched for the frame.
    if (_config.AimingMode == AutoAimConfig::AimMode::AllowDragOverride && _powerupEntity->GetInput().HasAim) return;
    _powerupEntity->GetPowerupState(offset).BodyState.AutoAim = TryAutoAim(offset);
}

int AutoAimBehavior::TryAutoAim(int offset) const {
    const Vector2D origin = ChestOf(*_owningPlayer, offset);
    // The order of the list outranks distance: a far target of the first priority beats a near one
    // of the second.
    for (const Priority& priority : _config.TargetPrioritization) {
        if (const Entity* target = FindNearest(priority, origin, offset)) {
            const Vector2D toTarget = ChestOf(*target, offset) - origin;
            return ToCompressedAimDirection(ToUncompressedAimDirection(toTarget)) + GetAimIncline(toTarget);
        }
    }
    return _aimConfig ? ToAimDirection(_aimConfig->DefaultDirection.Get(_entity, offset)) : 0;
}

// Nearness is measured to the feet. Of two who are equally near, the earlier in the session's list is taken.
const Entity* AutoAimBehavior::FindNearest(const Priority& priority, Vector2D origin, int offset) const {
    EntityDistanceComparer isNearer;
    isNearer.Update(origin, offset);
    const Entity* nearest = nullptr;
    for (const Entity* entity : _session.GetAllEntities()) {
        // Only an entity that passed every test becomes the nearest, so a close one behind terrain
        // does not hide a farther one in view. Comparing distances first spares raycasts for those
        // who could not win anyway.
        if (!IsEntityValid(*entity, priority, offset) || (nearest && !isNearer(entity, nearest))) continue;
        const Vector2D target = ChestOf(*entity, offset);
        if (ObeysPrioritization(priority, target - origin) && CanPointAt(origin, target)) nearest = entity;
    }
    return nearest;
}

bool AutoAimBehavior::IsEntityValid(const Entity& entity, const Priority& priority, int offset) const {
    if (entity.IsRemoved() || !Include(priority.Filter, *_owningPlayer, &entity, _session)) return false;
    const NOXBody* body = entity.GetBody();
    if (!body || body->Kinematic) return false;
    if (const PlayerEntity* runner = body->GetPlayer())
        return !HasAnyCondition(_config.IgnorePlayersWithConditions, *runner, _session.GetFrameCounter(), offset);
    const PowerupConfigType use = body->GetPowerup()->GetPowerupConfig()->ConfigType;
    return use != PowerupConfigType::Ability && use != PowerupConfigType::Passive;
}

bool AutoAimBehavior::ObeysPrioritization(const Priority& priority, Vector2D toTarget) const {
    // Ahead means towards greater X, whatever way the owner moves; a target straight above counts
    // as ahead.
    const auto side = toTarget.X >= 0 ? Priority::TargetDirection::Ahead : Priority::TargetDirection::Behind;
    if (priority.Direction != Priority::TargetDirection::Either && priority.Direction != side) return false;
    const Fixed sqrDistance = toTarget.SqrMagnitude();
    // Squares are compared to spare a root, and the range itself is already too far: with Range
    // 10, a target at (6, 8) has 100 and is refused.
    if (sqrDistance >= FixedMath::Sqr(_config.Range)) return false;
    const bool isNear = sqrDistance <= AutoAimConfig::NearDistanceSqr;
    // Tests for the opposite: a near target fails only a priority that wants Far, and a far one
    // only a priority that wants Near.
    return priority.Proximity != (isNear ? Priority::TargetProximity::Far : Priority::TargetProximity::Near);
}

bool AutoAimBehavior::CanPointAt(Vector2D origin, Vector2D target) const {
    const bool hasArcs = _aimConfig && _aimConfig->Mode != AimConfig::ConstraintMode::Unconstrained;
    if (hasArcs && !_aimConfig->IsWithinAnArc(ToUncompressedAimDirection(target - origin))) return false;
    return _config.LineOfSightChecking == AutoAimConfig::LineOfSightCheckingMode::None ||
           !_session.GetPhysicsInstance().RaycastAllBodiesFast(origin, target, NOXLayer::HitTerrain, nullptr, false);
}

// It grows with the square of the distance, and lifts the aim only for a target ahead.
int AutoAimBehavior::GetAimIncline(Vector2D toTarget) const {
    // ObeysPrioritization has already kept the distance below Range, so share stays under one and
    // Range cannot be zero here. With Range 10, MaxAimIncline 6 and a target at (3, 4), share is
    // 25 / 100, the lerp gives 1.5 and the incline is 2.
    const Fixed share = toTarget.SqrMagnitude() / FixedMath::Sqr(_config.Range);
    return FixedMath::CeilToInt(FixedMath::Lerp2(0, _config.MaxAimIncline, share));
}

int OldAutoAimBehavior::AutoAim(int offset) const {
    const QelmInput& input = Powerup().GetInput();
    if (input.HasAim && Settings().CanAim()) return input.Aim;

    const Vector2D origin = Owner().GetPosition(offset);
    const std::vector<Entity*>& entities = _session.GetAllEntities();
    // Starting at Range makes the same comparison serve as the range limit. The list is walked
    // from its end and only a strictly smaller distance wins, so of two equally near the later one
    // is taken, unlike in FindNearest.
    Fixed nearest = _config.Range;
    int aim = _config.DefaultAim;
    for (size_t i = entities.size(); i-- > 0;) {
        if (!IsCandidate(*entities[i], origin, offset)) continue;
        const Vector2D toTarget = entities[i]->GetPosition(offset) - origin;
        if (_config.AimType == PowerupAimType::FWD180 && toTarget.X < 0) continue;
        if (const Fixed distance = toTarget.Magnitude(); distance < nearest) {
            nearest = distance;
            aim = ToAimDirection(Vector2D::Normalize(toTarget));
        }
    }
    return aim;
}

bool OldAutoAimBehavior::IsCandidate(Entity& entity, Vector2D origin, int offset) const {
    if (entity.ScheduledForDeletion(offset) || entity.IsDead(offset)) return false;
    // Powerups need only the switch and a body; the team and terrain tests below hold for runners
    // alone.
    if (entity.AsPowerup()) return _config.TargetPowerups && entity.GetBody();

    const PlayerEntity* runner = entity.AsPlayer();
    if (!runner || runner == &Owner() || !_config.TargetPlayers || runner->IsInvulnerable(offset)) return false;
    if (!_config.FriendlyTargetingOn && runner == _session.GetTeamMate(Owner())) return false;
    // With TerrainCanIntersect set, terrain on the way rules the runner out; otherwise no ray is
    // cast.
    return !_config.TerrainCanIntersect ||
           !_entity.RaycastAllBodiesFast(origin, runner->GetPosition(offset), NOXLayer::HitTerrain, false);
}

void TargetPlayersWithAimConeEntityBehavior::FixedUpdate(int offset, bool) {
    if (!_entity.FirstUpdate()) return;
    constexpr Fixed narrowCosine = 58982_raw, wideCosine = 43690_raw;  // about 26 and 48 degrees
    constexpr int noAim = 10;                                          // 50 degrees
    const Vector2D aim = ToDirection(GetUncompressedAimDegrees(Powerup().GetInput(), noAim));
    const Vector2D apex = Owner().GetBodyPosition(offset);

    // Among equals the nearest is the first of the session's list, the one most in line the last.
    PlayerEntity *nearest = nullptr, *mostInLine = nullptr;
    Fixed leastDistance = _config.Range, greatestCosine = wideCosine;
    for (PlayerEntity* runner : _session.GetAllPlayers()) {
        const Vector2D position = runner->GetBodyPosition(offset);
        const Fixed distance = (position - apex).Magnitude();
        // The dot product of two unit vectors is the cosine of the angle between them: the
        // greater, the closer to the aim.
        const Fixed cosine = aim.Dot(Vector2D::Normalize(position - apex));
        if (runner == &Owner() || distance >= _config.Range || cosine <= wideCosine) continue;
        if (_entity.RaycastAllBodiesFast(apex, position, NOXLayer::HitTerrain, false)) continue;
        if (cosine > narrowCosine && distance < leastDistance) {
            nearest = runner;
            leastDistance = distance;
        }
        if (cosine >= greatestCosine) {
            mostInLine = runner;
            greatestCosine = cosine;
        }
    }
    // In the narrow cone distance decides: cosine 0.95 at distance 4 beats cosine 1 at distance 9.
    // Only when that cone is empty does the angle decide, and 0.8 beats 0.7 at any distance within
    // range.
    if (PlayerEntity* target = nearest ? nearest : mostInLine)
        TargetEntityBehavior::AddTarget(Powerup(), *target, offset);
}

}  // namespace Vantrell::Qelm
