/*
 * Ties a placed object to its entity in the running session and then shows that entity. OnFrame
 * tries Bind until an entity is found, and from that same frame on calls UpdateVisual; React
 * follows late in the frame. GameplayActor supplies the search by place and the common display:
 * effects, position and the sleeping animation. The helpers for state and frame rely on the entity
 * and the session, so they may be used only after binding.
 */
#include "race/track/objects/gameplay_actor.h"

#include <algorithm>

#include "app/audio/audio_pool.h"
#include "foundation/log.h"
#include "model/display/race_geometry.h"
#include "platform/objects/object_fields.h"
#include "race/actors/actor_factory.h"
#include "race/driver/game_controller.h"
#include "race/track/objects/gameplay_effects.h"

namespace Vantrell::Game {

const ObjectType<PlacedActor> PlacedActor::Type{"PlacedActor", AnimatedActor::Type, Field<&PlacedActor::_visual>()};

const ObjectType<GameplayActor> GameplayActor::Type{
    "GameplayActor",
    PlacedActor::Type,
    Field<&GameplayActor::Delay>(),
    Field<&GameplayActor::Duration>(),
    Field<&GameplayActor::Trigger>(),
    Field<&GameplayActor::GameplayObjectId>(),
};

void PlacedActor::OnFrame() {
    if (Qelm::QelmSession* session = GameController::GetSession(); session && !_entity) Bind(*session);
    if (_entity) UpdateVisual();
}

void PlacedActor::OnLateFrame() {
    if (_entity) React();
}

void PlacedActor::Bind(Qelm::QelmSession& session) {
    const Vector3 place = GetTransform().GetPosition();
    if (Qelm::Entity* entity = FindEntity(session, {place.X, place.Y})) {
        SetEntity(entity);
        SetSession(&session);
        ActorFactory::Register(*this);
    } else if (!std::exchange(_hasComplained, true)) {
        Core::Log::Loggers::Game.Error(
            "GameplayActor entity not found : did you forget to export?  did you forget to add a BoxCollider? {0}  "
            "({1}, {2})   The center of the box collider has to be 0,0,0",
            GetObject()->Name, place.X, place.Y);
    }
}

void PlacedActor::PlaySound(std::string_view tag) const {
    QelmAudioPooler::PlaySound(_visual ? _visual.Get() : &GetTransform(), tag, AudioSpatialMode::FollowStereo);
}

// By where the map has put it: a platform may be on its way before its view first looks.
Qelm::Entity* GameplayActor::FindEntity(const Qelm::QelmSession& session, Qelm::Vector2D place) const {
    const auto found = std::ranges::find_if(session.GameplayEntities, [&](const Qelm::GameplayEntity* object) {
        const Qelm::Vector2D apart = object->GetData().center - place;
        // Each axis may differ by up to 2 raw steps of the fixed-point number, since the place is
        // converted from floats: differences of 1 and 2 match, 3 doesn't. The first match wins,
        // which is why the exporter reports actors with equal middles.
        return std::max(std::abs(apart.X.raw), std::abs(apart.Y.raw)) <= 2;
    });
    return found == session.GameplayEntities.end() ? nullptr : *found;
}

void GameplayActor::OnStart() { _effects = GetComponent<GameplayEffects>(); }

void GameplayActor::UpdateVisual() {
    if (_effects) _effects->Show(GetState(), GetFrame(), GetGameplay().GetData().duration);
    Transform& shown = _visual ? *_visual : GetTransform();
    // Only X and Y come from the entity; Z stays as the scene has it, so the depth of the picture
    // is kept.
    const Vector3 place(Utils::MathUtil::ToVector3(_entity->GetPosition(0)).XY(), shown.GetPosition().Z);
    if (place != shown.GetPosition()) shown.SetPosition(place);
    if (_anim && GetGameplay().GetData().duration > 0) _anim->SetBool("Asleep", !IsInActiveWindow());
}

// Reads the duration that the exporter has already put into the record. A duration of 0 makes a
// trigger with the three permissions off; 30 makes no trigger, with all three on.
void GameplayActor::DescribeAsPassable(Qelm::TerrainChunk& record) {
    record.trigger = record.duration == 0;
    record.AI = record.AllowJump = record.AllowPowerup = !record.trigger;
}

int GameplayActor::GetFrame() const { return _session->GetFrameCounter(); }

bool GameplayActor::IsInActiveWindow() const {
    const int activation = GetState().ActivateFrame;
    // An activation below 1 means none. The window includes its first frame but not its end:
    // activation 100 with duration 30 covers frames 100 to 129. With a duration of 0 it is never
    // active.
    return activation >= 1 && activation <= GetFrame() && GetFrame() - activation < GetGameplay().GetData().duration;
}

}  // namespace Vantrell::Game
