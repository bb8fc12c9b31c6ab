/*
 * Builds the level objects and powerup boxes with their physics bodies, copies state between level
 * objects and their snapshots, and passes triggers along the links between them. A level object
 * has its body from the constructor on, a box only from SetupEntity on. Links are resolved once in
 * PostSetupEntity, and OnTrigger then follows them. The stage of a fading platform isn't stored
 * but computed from the frame of the touch.
 */
#include "simulation/entities/level_objects.h"

#include <algorithm>

#include "simulation/behaviors/rules/powerup_box.h"
#include "simulation/behaviors/track/track_behavior.h"
#include "simulation/config/map_config.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

using namespace NOX;

namespace {

template <class Object>
Object* FindFirst(const std::vector<Object*>& objects, auto matches) {
    const auto found = std::ranges::find_if(objects, matches);
    return found == objects.end() ? nullptr : *found;
}

// Takes the first match in list order, not the nearest one; an object at exactly the given
// distance still counts.
template <class Object>
Object* FindNear(const std::vector<Object*>& objects, Vector2D position, Fixed distance) {
    return FindFirst(objects, [&](const Object* object) {
        const Vector2D at = object->GetPosition(0);
        return Vector3D::Distance({at.X, at.Y, 0}, {position.X, position.Y, 0}) <= distance;
    });
}

// Movement is asked first, so a moving chunk that also fades away lies on the terrain layer.
int LayerOf(const TerrainChunk& chunk) {
    if (chunk.MovementPoints) return NOXLayer::TerrainLayer;
    return chunk.FadeAway ? NOXLayer::CloudLayer : NOXLayer::GameplayLayer;
}

}  // namespace

GameplayEntity::GameplayEntity(QelmSession& session, int id, int frameCreated, const TerrainChunk& data)
    : Entity(session, EntityType::Gameplay, id, frameCreated), _data(data) {
    BuildBody();
}

void GameplayEntity::BuildBody() {
    _body = &CreateBody();
    std::vector<Vector2D> outline = _data.points;
    // Collider points are relative to the body, which is placed at the centre below: with the
    // centre at (10, 5), the map point (12, 5) becomes (2, 0).
    for (Vector2D& point : outline) point -= _data.center;
    const auto addCollider = [&](bool sensor, int layer) {
        _body->AddCollider(std::make_unique<NOXPolygonCollider>(_body, sensor, layer, NOXLayer::HitNothing, outline));
    };
    addCollider(_data.IsSensor(), LayerOf(_data));
    if (_data.FadeAway) addCollider(true, NOXLayer::TerrainLayer);  // feels who is inside while the platform is gone

    _body->SetPosition(_data.center);
    _body->AttachLevelObject(this);
    _body->SetStaticFriction(0);
    _body->SetDynamicFriction(0);
    _body->SetGravityScale(0);
    _body->SetRestitution(FixedMath::One);
    _body->SetMass(0);
    _body->SetInertia(0);
    _session.GetPhysicsInstance().AddPendingBody(_body);
}

void GameplayEntity::SetupEntity(int offset, Vector2D position) {
    // Only the snapshot takes this position. The body already stands at the chunk's centre and
    // moves here when ApplyStates runs.
    GetGameplayState(offset).BodyState.Position = position;
    AddTrackBehaviors(*this);
}

// Links name ids from the map data, and one id may match several objects, all of which are then
// linked. Clearing first keeps a second call from doubling the links.
void GameplayEntity::GatherTriggerObjects() {
    _toTrigger.clear();
    for (GameplayEntity* object : _session.GameplayEntities) {
        for (const int id : _data.toTigger) {
            if (object->IsGameplayObjectId(id)) _toTrigger.push_back(object);
        }
    }
}

GameplayEntity* GameplayEntity::GetGameplay(const QelmSession& session, int id) {
    return FindFirst(session.GameplayEntities, [&](const Entity* object) { return object->GetId() == id; });
}

GameplayEntity* GameplayEntity::FindAtPos(const QelmSession& session, Vector2D position, Fixed minDistance) {
    return FindNear(session.GameplayEntities, position, minDistance);
}

// Compares the id from the map data, not the entity id that GetGameplay looks for.
bool GameplayEntity::IsGameplayObjectId(int gameplayObjectId) const { return _data.id == gameplayObjectId; }

// Depends on the behaviours that SetupEntity adds; before that the list is empty and the answer is
// false.
bool GameplayEntity::OnlyGuidesBots() const { return _data.AI && Behaviors.size() == 1; }

// The offset is ignored: this is where the body is now. The place in an earlier frame is in that
// frame's snapshot.
Vector2D GameplayEntity::GetPosition(int /*offset*/) const { return _body->GetPosition(); }

void GameplayEntity::GatherStates(int offset) {
    BodyState& state = GetGameplayState(offset).BodyState;
    state.Position = _body->GetPosition();
    state.Velocity = _body->GetVelocity();
}

void GameplayEntity::ApplyStates(int offset) {
    const BodyState& state = GetGameplayState(offset).BodyState;
    _body->SetPosition(state.Position);
    _body->SetVelocity(state.Velocity);
}

void GameplayEntity::Rewind(int frameBeforeRewind, int framesBack) {
    Entity::Rewind(frameBeforeRewind, framesBack);
    // Puts the body back to the position and velocity of that snapshot; otherwise the repeated
    // frames would start from where the body had got to.
    ApplyStates(framesBack);
}

void GameplayEntity::OnTrigger(int offset, std::span<const int> triggeredBy) {
    if (_isTriggering) return;
    GameplayState& state = GetGameplayState(offset);
    // An activate frame of 0 means not triggered yet. Until Reset, further triggers leave the
    // frames and the first trigger's id alone, but still reach the links and behaviours. A trigger
    // at frame 100 with a delay of 30 passes 130 to CapFrame.
    if (state.ActivateFrame == 0) {
        const int frame = _session.GetFrameCounter();
        state.TriggerFrame = frame;
        state.ActivateFrame = CapFrame(frame + _data.delay, frame);
        state.TriggeredBy = triggeredBy.empty() ? 0 : triggeredBy.front();
    }
    // Stops loops: if A links to B and B back to A, the second call on A returns at once instead
    // of recursing without end. An object reached by two separate paths is still told twice.
    _isTriggering = true;
    for (GameplayEntity* object : _toTrigger) object->OnTrigger(offset, triggeredBy);
    _isTriggering = false;
    // Runs after the links, so the behaviours of linked objects have reacted before those of this
    // one.
    EachBehavior(&Behavior::OnTrigger, offset, triggeredBy);
}

void GameplayEntity::Reset(int offset) {
    GameplayState& state = GetGameplayState(offset);
    state.ActivateFrame = 0;
    state.TriggerFrame = 0;
}

// Splits the time since the touch into three stages. With 30 frames to fade out, 60 gone and 15 to
// fade in, a touch at frame 100 gives FadingOut up to 129, Gone from 130 to 189 and FadingIn from
// 190 to 204; from 205 on it is over and solid. Frame 140 is thus 10 frames into the 60 of Gone. A
// touch frame of 0 means no touch.
GameplayEntity::Fading GameplayEntity::IsFading(const GameplayState& state, int currentFrame, int fadeOutTime,
                                                int respawnTime, int fadeInTime) {
    if (state.FadeAwayTouchAt == 0) return {};
    const int passed = currentFrame - state.FadeAwayTouchAt;
    if (passed >= fadeOutTime + respawnTime + fadeInTime) return {.over = true};
    if (passed < fadeOutTime) return {FadeStatus::FadingOut, passed, fadeOutTime};
    if (passed < fadeOutTime + respawnTime) return {FadeStatus::Gone, passed - fadeOutTime, respawnTime};
    return {FadeStatus::FadingIn, passed - fadeOutTime - respawnTime, fadeInTime};
}

PowerupBoxEntity::PowerupBoxEntity(QelmSession& session, int id, int frameCreated)
    : Entity(session, EntityType::PowerupBox, id, frameCreated) {}

void PowerupBoxEntity::SetupEntity(int /*offset*/, Vector2D position) {
    _body = &CreateBody();
    _body->AddCollider(std::make_unique<NOXCircleCollider>(_body, FixedMath::One, true, NOXLayer::GameplayLayer,
                                                           NOXLayer::PowerupBoxHitMask));
    _body->SetPosition(position);
    _body->AttachPowerupBox(this);
    _body->SetStaticFriction(FixedMath::One);
    _body->SetDynamicFriction(FixedMath::One);
    _body->SetGravityScale(0);
    _body->SetRestitution(0);
    _body->Kinematic = true;
    _session.GetPhysicsInstance().AddPendingBody(_body);

    constexpr int givesPerRunner = 2;
    AddBehavior(std::make_unique<GiveInventoryEntityBehavior>(*this, _session, Animation, givesPerRunner));
}

PowerupBoxEntity* PowerupBoxEntity::FindAtPos(const QelmSession& session, Vector2D position, Fixed minDistance) {
    return FindNear(session.PowerupBoxes, position, minDistance);
}

bool PowerupBoxEntity::IsPowerupBox(const QelmSession& session, int id) {
    return FindFirst(session.PowerupBoxes, [&](const Entity* box) { return box->GetId() == id; }) != nullptr;
}

// There is no body until SetupEntity has run; until then the box reports the origin.
Vector2D PowerupBoxEntity::GetPosition(int /*offset*/) const { return _body ? _body->GetPosition() : Vector2D::Zero; }

}  // namespace Vantrell::Qelm
