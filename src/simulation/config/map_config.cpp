/*
 * Checks a map for values that a race can't run with, and fills a session from it.
 * CreateSharedColliders builds one collider for each piece of ground and keeps it in the map;
 * CreateTerrain then hands those same objects to a session, so without the first call a session
 * gets no ground. Boxes and level objects are instead created anew in each session. Everything
 * that is added also queues a CreateObject event with the session's current frame.
 */
#include "simulation/config/map_config.h"

#include <algorithm>

#include "simulation/session/qelm_session.h"
#include "simulation/session/terrain.h"

namespace Vantrell::Qelm {

namespace {

constexpr int placedByTheMap = -1;  // in place of an entity id

const AIVolumePerDifficulty* SettingFor(const std::vector<AIVolumePerDifficulty>& settings,
                                        BotDifficultySetting difficulty) {
    // The first entry for a difficulty wins and later duplicates are ignored. The result points
    // into the given vector, so it holds only while that vector is neither changed nor destroyed.
    const auto setting = std::ranges::find(settings, difficulty, &AIVolumePerDifficulty::BotDifficulty);
    return setting == settings.end() ? nullptr : &*setting;
}

// The ground's collider takes memory for all of its width, and the physics world for the way from start to finish.
bool LiesInTheWorld(Vector2D point) {
    // Only X is compared, both ends included; Y may have any value.
    constexpr Fixed limit = NOX::FixedMath::Create(32767);
    return -limit <= point.X && point.X <= limit;
}

// Behaviours add times to frame numbers, and to each other.
bool HasSaneTimes(const TerrainChunk& object) {
    std::vector<int> times = {object.delay,          object.duration,      object.FadeOutTime,
                              object.RespawningTime, object.TimeToRespawn, object.VelocityTakeOverDuration};
    // An object without a path gives an empty list here. value_or returns a copy, which the loop
    // keeps alive until it ends.
    for (const MovementPoint& point : object.MovementPoints.value_or(std::vector<MovementPoint>())) {
        times.insert(times.end(), {point.FrameWait, point.Duration});
    }
    // Far below the range of int, which leaves room for sums: 127 times of 16777216 frames still
    // fit, 128 don't. Each time is checked by itself, and negative ones pass within the same
    // limit.
    constexpr int limit = 1 << 24;
    return std::ranges::all_of(times, [](int frames) { return -limit <= frames && frames <= limit; });
}

// The entity is created first because the event carries its pointer. The chunk is null for a
// powerup box.
void Place(QelmSession& session, int type, Vector2D position, const TerrainChunk* chunk) {
    Entity* entity = session.CreateGameplay(0, type, position, chunk);
    session.AddEventToFlush({.EventType = QelmEvent::Type::CreateObject,
                             .Frame = session.GetFrameCounter(),
                             .ObjectType = type,
                             .EntityId = placedByTheMap,
                             .Object = entity});
}

}  // namespace

const AIVolumePerDifficulty* TerrainChunk::GetAIVolumeJumpSettingForDifficulty(BotDifficultySetting difficulty) const {
    return SettingFor(JumpPercentages, difficulty);
}

const AIVolumePerDifficulty* TerrainChunk::GetAIVolumeSlamSettingForDifficulty(BotDifficultySetting difficulty) const {
    return SettingFor(SlamPercentages, difficulty);
}

// Stops at the first fault, so a map with several shows them one at a time. Indices in the message
// count from 0, as in Terrains.0.points.
std::string MapConfig::FindFault() const {
    if (!LiesInTheWorld(StartPosition)) return "StartPosition: it lies far outside the world";
    if (!LiesInTheWorld(FinishPosition)) return "FinishPosition: it lies far outside the world";
    for (size_t i = 0; i < Terrains.size(); ++i) {
        // Must be asked apart from the next check, because all_of is true for an empty list and
        // ground without points would pass.
        if (Terrains[i].points.size() < 2) return Format("Terrains.{0}.points: ground needs two points", i);
        if (!std::ranges::all_of(Terrains[i].points, LiesInTheWorld))
            return Format("Terrains.{0}.points: a point lies far outside the world", i);
    }
    for (size_t i = 0; i < GameplayObjects.size(); ++i) {
        const TerrainChunk& object = GameplayObjects[i];
        if (object.points.size() < 3) return Format("GameplayObjects.{0}.points: an outline needs three points", i);
        if (!HasSaneTimes(object)) return Format("GameplayObjects.{0}: a time lies far beyond any race", i);
        // The path is optional and is tested before it is read. 16 points pass and 17 don't; ssize
        // keeps the comparison between signed numbers.
        if (object.MovementPoints && std::ssize(*object.MovementPoints) > TerrainChunk::MaxMovementPoints) {
            return Format("GameplayObjects.{0}.MovementPoints: a path has at most {1} points", i,
                          TerrainChunk::MaxMovementPoints);
        }
    }
    return {};
}

void MapConfig::CreateSharedColliders() {
    // Without this a second call would add the ground twice. Old colliders live on only while
    // someone else shares them.
    _sharedTerrains.clear();
    for (const TerrainChunk& chunk : Terrains) {
        _sharedTerrains.push_back(std::make_shared<QelmTerrain>(Vector2D::Zero, chunk.points, false, chunk.closed));
    }
}

void MapConfigBuilder::CreateTerrain(const MapConfig& map, QelmSession& session) {
    for (const auto& terrain : map._sharedTerrains) {
        // The session gets plain pointers to the body and the terrain, while ownership stays with
        // the shared pointers. These must outlive the session's use of them.
        session.GetPhysicsInstance().AddPendingBody(&terrain->GetBody());
        session.AddEventToFlush({.EventType = QelmEvent::Type::CreateObject,
                                 .Frame = session.GetFrameCounter(),
                                 .ObjectType = EntityType::Terrain,
                                 .EntityId = placedByTheMap,
                                 .Terrain = terrain.get()});
    }
}

void MapConfigBuilder::CreateStaticGameplay(const MapConfig& map, QelmSession& session) {
    for (const Vector2D position : map.PowerupBoxes) Place(session, EntityType::PowerupBox, position, nullptr);
    // The loop must go by reference: &chunk then points into the map's own list, whereas a copy
    // would be gone after its turn.
    for (const TerrainChunk& chunk : map.GameplayObjects) Place(session, EntityType::Gameplay, chunk.center, &chunk);
}

}  // namespace Vantrell::Qelm
