/*
 * Builds the behaviours of a level object from its map record and gathers the entities that touch
 * it. OnCollision finds the entity behind a collider and passes it to the subclass's OnTouch,
 * which decides whether it enters _touched; the subclass's FixedUpdate then reads that list. The
 * list holds bare pointers, so an entity noted in a frame must live until that frame's
 * FixedUpdate.
 */
#include "simulation/behaviors/track/track_behavior.h"

#include <algorithm>

#include "simulation/behaviors/track/bot_volume.h"
#include "simulation/behaviors/track/hazards.h"
#include "simulation/behaviors/track/platforms.h"
#include "simulation/behaviors/track/speed_pad.h"
#include "simulation/behaviors/track/teleporters.h"
#include "simulation/behaviors/track/triggers.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

namespace {

template <class Kind>
void Add(GameplayEntity& object) {
    object.AddBehavior(std::make_unique<Kind>(object));
}

}  // namespace

void AddTrackBehaviors(GameplayEntity& object) {
    const TerrainChunk& data = object.GetData();
    // These four exclude one another and the first flag wins: a record with both kill and trigger
    // set gets only the kill behaviour. The checks further down are independent and add to
    // whatever was chosen here.
    if (data.Crush) {
        Add<GameplayCrushEntityBehavior>(object);
    } else if (data.kill) {
        Add<GameplayKillEntityBehavior>(object);
    } else if (data.slam) {
        Add<GameplaySlamEntityBehavior>(object);
    } else if (data.trigger) {
        Add<GameplayTriggerEntityBehavior>(object);
    }
    if (data.speedBoost.Magnitude() > 0 || data.speedPadBoostAdded.Magnitude() > 0)
        Add<GameplaySpeedBoostEntityBehavior>(object);
    // A zero vector means no teleporter, so the exact origin cannot be a target.
    if (data.teleport != Vector2D::Zero) {
        data.looping ? Add<GameplayTeleportLoopEntityBehavior>(object) : Add<GameplayTeleportEntityBehavior>(object);
    }
    if (data.MovementPoints) Add<GameplayMovementEntityBehavior>(object);
    if (data.AI) Add<GameplayAIEntityBehavior>(object);
    if (data.FadeAway) Add<GameplayFadeAwayEntityBehavior>(object);
}

TrackBehavior::TrackBehavior(GameplayEntity& object)
    : EntityBehavior(object, object.GetSession()), _gameplay(object), _data(object.GetData()) {
    // Subclasses may size their own buffers by this capacity, as SwitchBehavior does.
    _touched.reserve(4 * QelmSession::MaxNumberOfPlayers);
}

void TrackBehavior::PreFixedUpdate(int, bool, Fixed, const QelmConfig&) { _touched.clear(); }

// Level objects stand as far as the physics world knows, so only runners and powerups ever touch them.
void TrackBehavior::OnCollision(int offset, NOX::NOXCollider&, NOX::NOXCollider& otherCollider,
                                std::span<const Vector2D, 2>, int, Vector2D) {
    if (Entity* other = otherCollider.CachedBody->GetEntity()) OnTouch(*other, otherCollider, offset);
}

void TrackBehavior::NoteTouch(Entity& other) {
    if (!IsTouchedBy(other.GetId())) _touched.push_back(&other);
}

bool TrackBehavior::IsTouchedBy(int entityId) const {
    return std::ranges::count(_touched, entityId, &Entity::GetId) > 0;
}

int TrackBehavior::Frame() const { return _session.GetFrameCounter(); }

bool TrackBehavior::IsInActiveWindow(int offset) const {
    const int activation = _gameplay.GetGameplayState(offset).ActivateFrame;
    // With activation at frame 100 and a duration of 30, frames 100 to 129 are inside and 130 is
    // outside. An ActivateFrame below 1 or later than the current frame is never inside.
    return activation >= 1 && activation <= Frame() && Frame() - activation < _data.duration;
}

}  // namespace Vantrell::Qelm
