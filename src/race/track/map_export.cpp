/*
 * Turns the scene objects of a track into the map for the simulation, and collects problems rather
 * than stopping at the first. Export fills the header and walks the scene only if that raised no
 * problem. MapExport gathers the active objects once, then writes the plain ground, the marks and
 * the gameplay actors. The actors take two passes: the first gives each record its id, the second
 * lets each actor add its own data and look up the ids of others. Report blames the object in
 * _current, so that has to be set before any step that may report.
 */
#include <algorithm>

#include "foundation/log.h"
#include "race/track/map_info.h"
#include "race/track/objects/box_outline.h"
#include "race/track/objects/powerup_box.h"
#include "race/track/path_terrain.h"
#include "race/track/track_marks.h"

namespace Vantrell::Game {

namespace {

using Qelm::TerrainChunk;

Qelm::Vector2D Exact(Vector3 point) { return {point.X, point.Y}; }
Qelm::Vector2D PlaceInMap(const Component& mark) { return Exact(mark.GetTransform().GetPosition()); }

bool IsVersion(const std::string& text) {
    return text.find_first_not_of("0123456789.") == text.npos && std::ranges::count(text, '.') == 2 &&
           ('.' + text + '.').find("..") == text.npos;
}

// The underside of a platform, and back to its first point.
void AddUnderside(const PathTerrain& terrain, std::vector<Vector2>& points) {
    const TerrainExportPlatform standard;
    const auto* own = terrain.GetComponent<TerrainExportPlatform>();
    const TerrainExportPlatform& platform = own ? *own : standard;
    if (!platform.Loop || points.empty()) return;
    const Vector2 scale = terrain.GetTransform().GetLocalScale().XY();
    // Goes backwards, so that the outline runs on from its last point: A, B, C becomes A, B, C,
    // C', B', A' and, after the loop, A again. The index starts from the size before the loop, so
    // points added here are not visited.
    for (size_t i = points.size(); i-- > 0;)
        points.push_back(points[i] - terrain.GetNormal(i) * scale * platform.Thickness);
    points.push_back(Vector2(points.front()));
}

TerrainChunk DescribePath(const PathTerrain& terrain) {
    std::vector<Vector2> points = terrain.GetWorldPoints();
    if (!terrain.IsClosed && terrain.Fill == PathTerrain::SectionFill::None) AddUnderside(terrain, points);
    TerrainChunk record;
    record.closed = terrain.IsClosed;
    record.fillMode = terrain.IsClosed ? static_cast<int>(terrain.Fill) : static_cast<int>(terrain.OpenFill);
    // The centre is the position of the path's object, not the middle of its points.
    record.center = PlaceInMap(terrain);
    for (const Vector2 point : points) record.points.push_back(Exact(point));
    return record;
}

// Before rotation the corners run from the top left down and round, with the first repeated to
// close the outline. A Size of 4 by 2 at scale 1 has a half of (2, 1), which gives (-2, 1), (-2,
// -1), (2, -1), (2, 1), (-2, 1) around the origin. A Center other than zero moves the record away
// from the actor's position, by which its view looks for the entity.
TerrainChunk DescribeBox(const BoxOutline& box, const Transform& actor) {
    const Vector2 scale = box.GetTransform().GetScale().XY();
    const Vector2 half = box.Size * scale * 0.5f, center = box.Center * scale;
    TerrainChunk record;
    record.center = Exact(actor.GetPosition() + center);
    for (const Vector2 corner : {Vector2(-1, 1), Vector2(-1, -1), Vector2(1, -1), Vector2(1, 1), Vector2(-1, 1)})
        record.points.push_back(Exact(actor.GetRotation() * Vector3(half * corner) + center + actor.GetPosition()));
    return record;
}

class MapExport final : private GameplayActor::Export {
public:
    MapExport(std::span<SceneObject* const> roots, ExportedMap& result) : _map(result.Map), _problems(result.Problems) {
        for (SceneObject* root : roots) Collect(*root);
    }

    void Run() {
        for (const PathTerrain* terrain : FindAll<PathTerrain>()) {
            // A path with a GameplayActor on the same object gets its record in AddRecord; without
            // this check it would be in the map twice.
            if (!terrain->HasCollider || terrain->GetComponent<GameplayActor>()) continue;
            _current = terrain->GetObject();
            if (terrain->Points.size() < 2) Report("ground needs two points");
            _map.Terrains.push_back(DescribePath(*terrain));
        }
        for (const PowerupBox* box : FindAll<PowerupBox>()) _map.PowerupBoxes.push_back(PlaceInMap(*box));
        // Of several start or finish lines the last one found counts, but of several fall-through
        // lines the first.
        for (const StartLine* line : FindAll<StartLine>()) _map.StartPosition = PlaceInMap(*line);
        for (const FinishLine* line : FindAll<FinishLine>()) _map.FinishPosition = PlaceInMap(*line);
        ExportFallThroughTeleport(-100);

        // All get their ids before any names another.
        for (GameplayActor* actor : FindAll<GameplayActor>()) AddRecord(*actor);
        for (const GameplayActor* actor : _exported) {
            _current = actor->GetObject();
            // The id is also the index of the record, because AddRecord appends to both lists
            // together. Nothing is appended during this loop, so the reference handed to Describe
            // stays valid.
            actor->Describe(_map.GameplayObjects[actor->GameplayObjectId], *this);
        }
    }

private:
    void Collect(SceneObject& object) {
        // An inactive object takes everything below it out of the map, even children that are
        // active themselves.
        if (!object.IsActiveSelf()) return;
        _objects.push_back(&object);
        for (SceneObject* child : object.GetChildren()) Collect(*child);
    }

    template <class T>
    std::vector<T*> FindAll() const {
        std::vector<T*> all;
        for (const SceneObject* object : _objects) std::ranges::copy(object->GetComponents<T>(), back_inserter(all));
        return all;
    }

    template <class Shape>
    static const Shape* FindShape(const GameplayActor& actor) {
        const Shape* own = actor.GetComponent<Shape>();
        return own || !actor.GetVisual() ? own : actor.GetVisual()->GetComponent<Shape>();
    }

    void AddRecord(GameplayActor& actor) {
        _current = actor.GetObject();
        const auto* path = FindShape<PathTerrain>(actor);
        const auto* box = FindShape<BoxOutline>(actor);
        // Without an outline the actor gets no id and stays out of _exported, so FindId also
        // reports every exported actor that names it.
        if (!path && !box) return _problems.push_back("MapInfo : Export : missing colldier  " + _current->Name);
        TerrainChunk record = path ? DescribePath(*path) : DescribeBox(*box, actor.GetTransform());
        if (std::ranges::count(_map.GameplayObjects, record.center, &TerrainChunk::center) > 0)
            Report("another object has the same middle, by which views find their entities");
        record.id = actor.GameplayObjectId = static_cast<int>(_exported.size());
        record.trigger = actor.Trigger;
        record.delay = actor.Delay;
        record.duration = actor.Duration;
        _map.GameplayObjects.push_back(std::move(record));
        _exported.push_back(&actor);
    }

    void ExportFallThroughTeleport(float fallback) {
        const auto lines = FindAll<FallThroughTeleportFallbackLine>();
        if (lines.empty()) {
            Core::Log::Loggers::Game.Warn(
                "Failed to find an object with the {0} component attached. Defaulting to {1}!",
                "FallThroughTeleportFallbackLine", fallback);
        }
        _map.FallThroughTeleportLineY = lines.empty() ? NOX::FixedMath::Create(fallback) : PlaceInMap(*lines.front()).Y;
    }

    int FindId(const GameplayActor* actor) override {
        // Asks the list and not the actor's own id, which may be the initial 0 or left from an
        // earlier export. A null actor isn't in the list either, so it ends in a problem and -1
        // too.
        if (std::ranges::count(_exported, actor) > 0) return actor->GameplayObjectId;
        Report("it names an object that is not in the map");
        return -1;
    }

    void Report(std::string_view problem) override { _problems.push_back(Format("{0}: {1}", _current->Name, problem)); }

    Qelm::MapConfig& _map;
    std::vector<std::string>& _problems;
    std::vector<SceneObject*> _objects;  // the active ones, depth first
    std::vector<const GameplayActor*> _exported;
    const SceneObject* _current = nullptr;
};

}  // namespace

ExportedMap MapInfo::Export(std::string_view sceneName, std::span<SceneObject* const> roots) const {
    ExportedMap result;
    const auto readBound = [&](const std::string& version) -> std::optional<std::string> {
        if (version.empty()) return {};
        // A malformed bound is still returned, but its problem keeps the scene from being walked
        // below.
        if (!IsVersion(version))
            result.Problems.push_back(Format("{0} is no version; three numbers such as 2.4.2 were expected", version));
        return version;
    };
    result.Header = {MapId,
                     MapName.empty() ? std::string(sceneName) : MapName,
                     MapTheme,
                     MapCategory,
                     MapPool,
                     readBound(MinVersion),
                     readBound(MaxVersion)};
    result.Scene = {MapId, std::string(sceneName)};
    if (result.Problems.empty()) MapExport(roots, result).Run();
    return result;
}

}  // namespace Vantrell::Game
