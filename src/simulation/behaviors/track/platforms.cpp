/*
 * Moves platforms along their paths and makes touched platforms crumble. A travelling platform
 * gets its position from the current leg and the frames since its start, and Arrive sets up the
 * next leg. A crumbling one first applies the phase that earlier touches have led to, then turns
 * this frame's touches into a new starting frame. Its colliders lie outside the snapshot, so
 * Rewind works them out again.
 */
#include "simulation/behaviors/track/platforms.h"

#include <algorithm>

#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

using namespace NOX;

// Keeps a reference to the level data's points, which must exist and outlive this object.
GameplayMovementEntityBehavior::GameplayMovementEntityBehavior(GameplayEntity& object)
    : TrackBehavior(object), _path(*_data.MovementPoints) {}

void GameplayMovementEntityBehavior::SetupBehavior(int offset) {
    GameplayState& state = _gameplay.GetGameplayState(offset);
    state.IndexA = 0;
    state.IndexB = 1;
}

void GameplayMovementEntityBehavior::FixedUpdate(int offset, bool inRewind) {
    GameplayState& state = _gameplay.GetGameplayState(offset);
    // A path of a single point has no point 1; and a server may send any index.
    if (std::max(state.IndexA, state.IndexB) >= std::ssize(_path)) return;

    const MovementPoint& from = _path[state.IndexA];
    const MovementPoint& to = _path[state.IndexB];
    // Frame 0 stands for not activated, and -1 then skips both branches. The count is also
    // negative during a wait, since the leg's start still lies ahead.
    const int travelled = state.ActivateFrame == 0 ? -1 : Frame() - state.ActivateFrame;
    // With a start in frame 100 and a duration of 60, frame 130 lies about halfway and frame 160
    // is the arrival.
    if (travelled >= 0 && travelled < to.Duration) {
        // Dividing first keeps it just short of the point until it arrives; the server does the same.
        state.BodyState.Position = Vector2D::Lerp(from.Point, to.Point, FixedMath::One / to.Duration * travelled);
    } else if (travelled >= 0 && travelled == to.Duration) {
        // A platform that has stopped keeps arriving at its own last point, which must not shake
        // again; nor does a frame that is simulated anew.
        if (to.ScreenShake && state.IndexA != state.IndexB && !inRewind) ShakeCamerasNear(to.Point, offset);
        Arrive(state);
    }
    state.FinishedNonLoopingPath = state.IndexA == state.IndexB;
}

void GameplayMovementEntityBehavior::Arrive(GameplayState& state) {
    // Three points give the legs 0-1, 1-2 and 2-0 and then start over. With Stop, both indices
    // stay at 2 after the second leg, which is what marks the path as finished.
    state.IndexA = state.IndexB;
    if (state.IndexB + 1 < std::ssize(_path)) {
        ++state.IndexB;
    } else if (_data.MovementLoopHandling != MovementLoop::Stop) {
        state.IndexB = 0;
    }
    const MovementPoint& reached = _path[state.IndexA];
    state.BodyState.Position = reached.Point;
    // IndexB is 1 after a return to point 0, or at the end of a two-point path that stops.
    // ActivateFrame 0 then holds the platform until it is activated again.
    const bool rests =
        state.IndexB == 1 && _data.MovementLoopHandling != MovementLoop::Loop && _data.movementDoneDeactivate;
    // An arrival in frame 160 with a wait of 20 starts the next leg in frame 180.
    state.ActivateFrame = rests ? 0 : CapFrame(Frame() + reached.FrameWait, Frame());
}

void GameplayMovementEntityBehavior::ShakeCamerasNear(Vector2D place, int offset) {
    constexpr Fixed squaredReach = FixedMath::Create(20 * 20);
    constexpr Fixed nearTrauma = FixedMath::Create(4, 10);
    constexpr Fixed farTrauma = FixedMath::Create(1, 10);
    for (PlayerEntity* player : _session.GetAllPlayers()) {
        const Fixed squaredDistance = Vector2D::SqrDistance(player->GetPosition(offset), place);
        if (squaredDistance >= squaredReach) continue;
        // Fades with the squared distance, which needs no root: at 10 units, 100 / 400 puts the
        // trauma a quarter of the way from near to far.
        const Fixed trauma = FixedMath::Lerp(nearTrauma, farTrauma, squaredDistance / squaredReach);
        player->GetPlayerState(offset).CameraTrauma.AddTrauma(trauma, Frame(), nearTrauma);
    }
}

void GameplayFadeAwayEntityBehavior::OnTouch(Entity& other, const NOXCollider& otherCollider, int /*offset*/) {
    if (!otherCollider.Sensor) NoteTouch(other);
}

void GameplayFadeAwayEntityBehavior::FixedUpdate(int offset, bool /*inRewind*/) {
    GameplayState& state = _gameplay.GetGameplayState(offset);
    const GameplayEntity::Fading fading = GetFading(state, Frame());
    if (fading.over) state.FadeAwayTouchAt = 0;
    // Set before this frame's touches count, so a platform stays solid through the frame in which
    // it is touched.
    SetAllPhysicalCollidersActive(fading.IsSolid());
    if (_touched.empty()) return;

    if (fading.status == GameplayEntity::FadeStatus::FadingIn) {
        // Holds the fading in at its start. With times of 30 and 60, a touch in frame 200 gives
        // 111, so in frame 201 exactly 90 frames have passed, however long something stays inside.
        state.FadeAwayTouchAt = Frame() - _data.FadeOutTime - _data.RespawningTime + 1;
    } else if (fading.status == GameplayEntity::FadeStatus::Solid) {
        // Breaking at once means backdating the touch by the whole fade-out: frame 200 with a
        // fade-out of 30 gives 170. While it fades out, further touches change nothing.
        state.FadeAwayTouchAt = ShouldInstaBreak(offset) ? Frame() - _data.FadeOutTime : Frame();
        // Keeps the real frame, which the backdated value has lost and Rewind needs.
        state.FadeAwayTouchFrame = Frame();
    }
}

// No snapshot holds the colliders. They must be as the last frame that stays has left them, and a platform that broke
// in that frame was still solid in it.
void GameplayFadeAwayEntityBehavior::Rewind(int /*frameBeforeRewind*/, int framesBack) {
    const GameplayState& state = _gameplay.GetGameplayState(framesBack);
    const int lastFrame = Frame() - 1;
    // A platform broken at once in the last frame already counts as faded by its backdated touch,
    // so the real touch frame has to overrule that.
    SetAllPhysicalCollidersActive(GetFading(state, lastFrame).IsSolid() || state.FadeAwayTouchFrame == lastFrame);
}

// When the touch really came doesn't travel, and a touch that only the client has seen says nothing about it.
void GameplayFadeAwayEntityBehavior::OnServerState(const EntityState& received, int /*frame*/, int offset) {
    GameplayState& predicted = _gameplay.GetGameplayState(offset);
    const int touchAt = static_cast<const GameplayState&>(received).FadeAwayTouchAt;
    // Equal values mean that the prediction was right, so its real touch frame, which may differ
    // after an instant break, is kept.
    if (touchAt != predicted.FadeAwayTouchAt) predicted.FadeAwayTouchFrame = touchAt;
}

GameplayEntity::Fading GameplayFadeAwayEntityBehavior::GetFading(const GameplayState& state, int frame) const {
    return GameplayEntity::IsFading(state, frame, _data.FadeOutTime, _data.RespawningTime, _data.TimeToRespawn);
}

bool GameplayFadeAwayEntityBehavior::ShouldInstaBreak(int offset) const {
    constexpr int sawblade = 7001;
    constexpr int sawbladeMega = 7004;
    return std::ranges::any_of(_touched, [&](Entity* toucher) {
        // A runner counts only by its slam; the entity types are compared for everything else.
        if (const PlayerEntity* player = toucher->AsPlayer()) return player->GetPlayerState(offset).SlamState.Active;
        return toucher->GetEntityType() == sawblade || toucher->GetEntityType() == sawbladeMega;
    });
}

void GameplayFadeAwayEntityBehavior::SetAllPhysicalCollidersActive(bool isEnabled) {
    for (const auto& collider : _gameplay.GetBody()->GetColliders()) {
        // Sensors keep their state, as they hold nobody up.
        if (!collider->Sensor) collider->Enabled = isEnabled;
    }
}

}  // namespace Vantrell::Qelm
