/*
 * Decides in each frame which buttons a simulated person presses. Press hands over to the method
 * of the play style, and these ask small questions about the runner's state and what lies ahead,
 * answered by raycasts and distances. Chance comes from OnceIn, so a run can be repeated with the
 * same seed and the same calls. Press remembers the last jump, which keeps the presses of the more
 * careful styles apart.
 */
#include "authoring/surveys/scripted_person.h"

#include <algorithm>

#include "simulation/config/map_config.h"
#include "simulation/config/powerups/powerup_config.h"

namespace Vantrell::Authoring {

using namespace Qelm;
namespace FixedMath = NOX::FixedMath;

namespace {

constexpr Fixed Units(double units) { return FixedMath::Create(units); }

constexpr int framesBetweenPresses = 10;  // of one button

}  // namespace

QelmInput ScriptedPerson::Press() {
    QelmInput input;
    input.Frame = static_cast<int16_t>(_session.GetFrameCounter());
    // Nothing is pressed in the countdown or after the finish, but the input still carries its
    // frame.
    if (Frame() < 0 || _runner.HasFinishedRace(0)) return input;
    switch (_style) {
        case PlayStyle::Blind:
            PressBlindly(input);
            break;
        case PlayStyle::Beginner:
            PlayAsABeginner(input);
            break;
        case PlayStyle::Fair:
            PlayFairly(input);
            break;
    }
    if (input.Jump) _lastJump = Frame();
    return input;
}

void ScriptedPerson::PressBlindly(QelmInput& input) const {
    // Repeats every 21 frames without chance: jumps at 0 and 7, the action at 12, the ability at
    // 16.
    constexpr int round = 21;
    const int beat = Frame() % round;
    input.Jump = beat == 0 || beat == 7;
    input.Action = beat == 12;
    input.AbilityButton = beat == 16;
}

void ScriptedPerson::PlayAsABeginner(QelmInput& input) {
    // The draw comes last, so it is made only when a jump is possible. It delays the jump by some
    // frames, as a slow reaction would.
    input.Jump = IsStuck() && Frame() - _lastJump >= framesBetweenPresses && OnceIn(8);
    input.Action = OnceIn(150);
    input.AbilityButton = OnceIn(200);
}

void ScriptedPerson::PlayFairly(QelmInput& input) {
    const bool seesObstacle = SeesWall() || SeesThorns() || SeesPit();
    // Drawn once, when an obstacle comes into view, and kept until none is seen. Drawn in each
    // frame, it would hardly ever overlook one to the end.
    if (seesObstacle && !_sawObstacle) _overlooksObstacle = OnceIn(7);
    _sawObstacle = seesObstacle;

    const bool mayPressAgain = Frame() - _lastJump >= framesBetweenPresses;
    // Being stuck comes first, so even an overlooked obstacle is jumped at once it stops the
    // runner.
    if (IsStuck()) {
        input.Jump = mayPressAgain;
    } else if (seesObstacle && !_overlooksObstacle) {
        const PlayerState& state = _runner.GetPlayerState(0);
        // In the air a second press waits until the runner falls, so that the rise of the first
        // jump isn't wasted.
        const bool needsMore = !state.GroundUnder && state.BodyState.Velocity.Y < 0;
        input.Jump = mayPressAgain && (state.GroundUnder || needsMore);
    }

    const PowerupConfig* held = _session.GetConfig().TryGetPowerup(_runner.GetPlayerState(0).InventoryState.PowerupID);
    // An attack is mostly held back until somebody is in reach; anything else is used after a
    // while. Nothing may be held at all.
    if (held && held->Type == PowerupType::ATTACK) {
        input.Action = HasTarget() ? OnceIn(20) : OnceIn(150);
    } else {
        input.Action = held && OnceIn(100);
    }
    input.AbilityButton = OnceIn(100);
    input.SpecialButton = _runner.GetSpecialId() != 0 && OnceIn(100);
}

bool ScriptedPerson::IsStuck() const {
    const PlayerState& state = _runner.GetPlayerState(0);
    // Running slower than one unit counts too, so this also holds at a standstill.
    return state.ClimbState.IsLatched || state.WallInFront || state.BodyState.Velocity.X < FixedMath::One;
}

bool ScriptedPerson::SeesWall() const {
    const Vector2D from = _runner.GetPosition(0);
    return std::ranges::any_of(_runner.RaycastAllBodies(from, from + Vector2D{Units(3), 0}, NOX::NOXLayer::HitTerrain),
                               [](const NOX::RayCastQuery* hit) {
                                   const bool isKnown = hit->EntityHitType != EntityType::Terrain || hit->Terrain;
                                   // Ground that can be walked on has a normal that points up;
                                   // less than half upwards counts as a wall.
                                   return isKnown && hit->Normal.Y < FixedMath::Half;
                               });
}

bool ScriptedPerson::SeesThorns() const {
    const Vector2D from = _runner.GetPosition(0);
    return std::ranges::any_of(_session.GameplayEntities, [&](const GameplayEntity* object) {
        const TerrainChunk& data = object->GetData();
        if (!data.kill || data.Crush) return false;
        const auto [left, right] = std::ranges::minmax(data.points, {}, &Vector2D::X);
        // Measured to the left edge, so thorns that the runner has already reached no longer
        // count.
        return left.X > from.X && left.X - from.X < Units(4.5) && FixedMath::Abs(data.center.Y - from.Y) < Units(2);
    });
}

// A gap in the ground, with a far edge to climb out on.
bool ScriptedPerson::SeesPit() const {
    const Vector2D ahead = _runner.GetPosition(0) + Vector2D{Units(2), 0};
    const Vector2D below = ahead - Vector2D{0, Units(2.5)};
    // From (10, 5) the first ray drops from (12, 5) to (12, 2.5) and must hit nothing; the second
    // goes on from there to (26, 2.5) and must hit the far edge.
    return !_runner.RaycastAllBodiesFast(ahead, below, NOX::NOXLayer::HitTerrain, false) &&
           _runner.RaycastAllBodiesFast(below, below + Vector2D{Units(14), 0}, NOX::NOXLayer::HitTerrain, false);
}

bool ScriptedPerson::HasTarget() const {
    const Vector2D from = _runner.GetPosition(0);
    return std::ranges::any_of(_session.GetAllPlayers(), [&](const PlayerEntity* rival) {
        const Vector2D distance = rival->GetPosition(0) - from;
        // Only rivals ahead count, more than 1 and less than 15 units away and within 4 in height.
        return rival != &_runner && distance.X > FixedMath::One && distance.X < Units(15) &&
               FixedMath::Abs(distance.Y) < Units(4);
    });
}

}  // namespace Vantrell::Authoring
