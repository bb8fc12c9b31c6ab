/*
 * Carries moving islands and crumbling clouds from the map into the simulation, and from there to
 * the screen. Describe writes the settings of a placed object into its TerrainChunk. React then
 * compares the simulated state with what was last shown, and sets off sounds and animation for the
 * difference. Neither class keeps a clock of its own: phases and waits are worked out from the
 * state and the current frame.
 */
#include "race/track/objects/moving_ground.h"

#include <algorithm>

#include "platform/objects/object_fields.h"
#include "platform/objects/random_points.h"

namespace Vantrell::Game {

// The return type is deduced, so the body has to stand before its first use: Point before
// MovementData, and both before the Type object.
constexpr auto GameplayMove::Point::Fields() {
    return FieldList(Field<&Point::Duration>(), Field<&Point::FrameWait>(), Field<&Point::Position>(),
                     Field<&Point::ScreenShake>());
}

constexpr auto GameplayMove::MovementData::Fields() {
    using Self = MovementData;
    return FieldList(Field<&Self::Type>(), Field<&Self::Point>(), Field<&Self::Points>(), Field<&Self::LoopHandling>(),
                     Field<&Self::DeactivateOnEnd>());
}

constexpr auto GameplayMove::Anticipation::Fields() {
    using Self = Anticipation;
    return FieldList(Field<&Self::FrameDuration>(), Field<&Self::Magnitude>(), Field<&Self::Axis>());
}

const ObjectType<GameplayMove> GameplayMove::Type{"GameplayMove", GameplayActor::Type, Field<&GameplayMove::Movement>(),
                                                  Field<&GameplayMove::_anticipation>()};

const ObjectType<FadeAwayPlatform> FadeAwayPlatform::Type{
    "FadeAwayPlatform",
    GameplayActor::Type,
    Field<&FadeAwayPlatform::FadeOutTime>(),
    Field<&FadeAwayPlatform::RespawningTime>(),
    Field<&FadeAwayPlatform::TimeToRespawn>(),
};

void GameplayMove::Describe(Qelm::TerrainChunk& record, Export& track) const {
    std::vector<Point> points = Movement.Points;
    if (Movement.Type == MovementType::Point) {
        // A single target becomes a path of two points: the object's own place, with the base
        // settings for travel and wait, then the target.
        points = {{.Duration = Duration, .FrameWait = Delay}, Movement.Point};
    } else if (Movement.Type != MovementType::Path) {
        track.Report(Format("Unhandled MovementType ({0}) for GameplayMove!", static_cast<int>(Movement.Type)));
        points.clear();
    }
    if (Movement.LoopHandling == LoopHandling::Invert) {
        // The way back leaves out both ends, which would otherwise be visited twice: 0 1 2 3
        // becomes 0 1 2 3 2 1. The signed size keeps an empty list out of the loop.
        for (auto i = std::ssize(points) - 2; i >= 1; --i) points.push_back(Point(points[i]));
    }
    if (std::ssize(points) > Qelm::TerrainChunk::MaxMovementPoints)
        track.Report(
            Format("a path has at most {0} points, the way back included", Qelm::TerrainChunk::MaxMovementPoints));

    // An unhandled type still gets a list, though an empty one; the index check in React covers
    // that.
    auto& path = record.MovementPoints.emplace();
    for (const Point& point : points) {
        const Vector2 place = GetTransform().GetPosition().XY() + point.Position;
        path.push_back({{place.X, place.Y}, point.FrameWait, point.Duration, point.ScreenShake});
    }
    // Cast by number, so both enums must keep the same order.
    record.MovementLoopHandling = static_cast<Qelm::MovementLoop>(Movement.LoopHandling);
    record.movementDoneDeactivate = Movement.DeactivateOnEnd;
}

void GameplayMove::React() {
    const Qelm::GameplayState& state = GetState();
    const auto& path = GetGameplay().GetData().MovementPoints;
    if (!path || state.IndexA >= std::ssize(*path)) return;

    // A later frame than the last one heard is needed, so a trigger that is simulated again after
    // a rollback stays silent.
    if (state.TriggerFrame > _heardTriggerFrame) {
        _heardTriggerFrame = state.TriggerFrame;
        PlaySound("MovingIslandActivate");
    }
    // The exchange must run on every pass, not just when a landing is possible, or an old index
    // would later count as an arrival.
    const bool hasArrived = std::exchange(_shownIndex, state.IndexA) != state.IndexA;
    // Points that shake may land again and again, but the end of a path that doesn't loop lands
    // once and blocks the rest.
    if (hasArrived && !_hasLanded && (state.FinishedNonLoopingPath || (*path)[state.IndexA].ScreenShake)) {
        _hasLanded = state.FinishedNonLoopingPath;
        PlaySound("MovingIslandLand");
        if (_anim) _anim->SetTrigger("Land");
    }

    // With ActivateFrame 200 and FrameDuration 20 it trembles from frame 180 to 199. A duration of
    // 0 gives no warning.
    const int framesToWait = state.ActivateFrame - GetFrame();
    const bool isAboutToGo =
        framesToWait >= 1 && framesToWait <= _anticipation.FrameDuration && !state.FinishedNonLoopingPath;
    if (_anim) _anim->SetBool("Warning", isAboutToGo && state.IndexA == 0);
    if (isAboutToGo && _visual) {
        _visual->SetPosition(_visual->GetPosition() +
                             RandomInUnitCircle() * _anticipation.Axis * _anticipation.Magnitude);
    }
}

void FadeAwayPlatform::Describe(Qelm::TerrainChunk& record, Export&) const {
    record.FadeAway = true;
    record.FadeOutTime = FadeOutTime;
    record.RespawningTime = RespawningTime;
    record.TimeToRespawn = TimeToRespawn;
}

void FadeAwayPlatform::React() {
    using FadeStatus = Qelm::GameplayEntity::FadeStatus;
    using enum Qelm::GameplayEntity::FadeStatus;
    struct Change {
        FadeStatus from, to;
        const char* trigger;
    };
    static constexpr Change changes[] = {
        {Solid, FadingOut, "Touch"}, {Solid, Gone, "Slam"}, {FadingOut, Gone, "Despawn"}, {Gone, FadingIn, "Respawn"}};
    // Indexed by the number of the status, so the order must follow FadeStatus.
    static constexpr const char* states[] = {"CloudPlatformIdle", "CloudPlatformWarning", "CloudPlatformDead",
                                             "CloudPlatformSpawn"};

    const FadeStatus now =
        Qelm::GameplayEntity::IsFading(GetState(), GetFrame(), FadeOutTime, RespawningTime, TimeToRespawn).status;
    const FadeStatus before = std::exchange(_shown, now);
    // The end of FadingIn needs no trigger, and must not fall through to the restart below.
    if (!_anim || now == before || (before == FadingIn && now == Solid)) return;
    for (const Change& change : changes) {
        if (change.from == before && change.to == now) return _anim->SetTrigger(change.trigger);
    }
    // A rollback has undone a phase, or a catch-up has skipped one.
    _anim->Rebind();
    _anim->Play(states[static_cast<int>(now)]);
}

}  // namespace Vantrell::Game
