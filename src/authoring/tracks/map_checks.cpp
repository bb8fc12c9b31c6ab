/*
 * Checks a loaded map for mistakes that would spoil a race: ground that lets runners through,
 * hazards without a way back, objects that nothing sets off. CheckMap makes a MapCheck for a
 * single Run, which looks at the whole map first, then at each terrain and each object. A failed
 * check is handed to AuthoredData with its file and field, and the checks go on, so one run can
 * report many mistakes. Most checks rest on a few questions to the map, above all IsAboveGround,
 * FindObject and the links between objects.
 */
#include "authoring/tracks/map_checks.h"

#include <algorithm>
#include <set>

#include "engine/physics/broadphase.h"
#include "foundation/format.h"

namespace Vantrell::Authoring {

using namespace Qelm;
namespace FixedMath = NOX::FixedMath;

namespace {

constexpr Fixed worldLimit = FixedMath::Create(2000);     // positions travel in 27 bits
// The tangent of the angle, thus the rise for each unit of way: over 10 units, ground may climb
// 3.64.
constexpr Fixed steepest = FixedMath::Create(364, 1000);  // 20 degrees
constexpr size_t maxPlacedEntities = 252;  // the runners' ids come next, and travel in 8 bits in some lists

class MapCheck {
public:
    MapCheck(AuthoredData& data, std::string_view file, const MapConfig& map) : _data(data), _file(file), _map(map) {}

    void Run() {
        Require(_map.StartPosition.X < _map.FinishPosition.X, "StartPosition", "the start must lie left of the finish");
        Require(IsAboveGround(_map.StartPosition), "StartPosition", "there is no ground below it");
        Require(IsInTheWorld(_map.FinishPosition), "FinishPosition", outsideTheWorld);
        Require(std::ranges::all_of(_map.PowerupBoxes, IsInTheWorld), "PowerupBoxes", outsideTheWorld);
        // Boxes and objects share one row of ids, so they are counted together.
        const size_t placed = _map.PowerupBoxes.size() + _map.GameplayObjects.size();
        Require(placed > 0, "PowerupBoxes", "without a box or an object, a runner gets the id 0, which means nobody");
        Require(placed <= maxPlacedEntities, "GameplayObjects",
                Format("a map has at most {0} boxes and objects", maxPlacedEntities));

        for (size_t i = 0; i < _map.Terrains.size(); ++i) CheckGround(_map.Terrains[i], Format("Terrains.{0}.", i));
        for (size_t i = 0; i < _map.GameplayObjects.size(); ++i) {
            const TerrainChunk& object = _map.GameplayObjects[i];
            const std::string field = Format("GameplayObjects.{0}.", i);
            CheckObject(object, field);
            if (object.MovementPoints) CheckPath(object, field + "MovementPoints");
            if (object.kill || object.Crush) CheckHazard(object, field);
        }
    }

private:
    static constexpr std::string_view outsideTheWorld = "coordinates must lie within ±2000";

    static bool IsInTheWorld(Vector2D point) {
        return FixedMath::Abs(point.X) <= worldLimit && FixedMath::Abs(point.Y) <= worldLimit;
    }

    // Lines that run from right to left face up. For open ground it is enough to compare its ends.
    // Needs at least one point.
    static bool RunsCounterClockwise(const TerrainChunk& ground) {
        const std::vector<Vector2D>& points = ground.points;
        if (!ground.closed && points.front() != points.back()) return points.back().X < points.front().X;
        // The sum of the cross products is twice the area, and positive for points against the
        // clock. The square (0,0), (2,0), (2,2), (0,2) gives 0 + 4 + 4 + 0 = 8. If the last point
        // repeats the first, the closing product is 0 and changes nothing.
        Fixed twiceTheArea;
        for (size_t i = 0; i < points.size(); ++i)
            twiceTheArea += Vector2D::Cross(points[i], points[(i + 1) % points.size()]);
        return twiceTheArea > 0;
    }

    void CheckGround(const TerrainChunk& ground, const std::string& field) {
        Require(std::ranges::all_of(ground.points, IsInTheWorld), field + "points", outsideTheWorld);
        Require(RunsCounterClockwise(ground), field + "points",
                "the top of the ground must run from right to left, or runners fall through it");
        for (size_t i = 1; i < ground.points.size(); ++i) {
            // Points run from right to left, so this looks from a point back to the one before it,
            // in the direction of the race. From (0,0) to (10,4) it rises 4 where 3.64 are
            // allowed. Walls and undersides have no way to the right and are left out.
            const Vector2D way = ground.points[i - 1] - ground.points[i];
            Require(way.X <= 0 || way.Y <= way.X * steepest, Format("{0}points.{1}", field, i),
                    "it rises by more than 20 degrees, and who is slowed rolls back down");
        }
    }

    void CheckObject(const TerrainChunk& object, const std::string& field) {
        // FindObject returns the first object with an id, so of two with the same one, the second
        // is reported.
        Require(FindObject(object.id) == &object, field + "id", "another object has this id");
        Require(std::ranges::all_of(object.points, IsInTheWorld), field + "points", outsideTheWorld);
        for (const int id : object.toTigger)
            Require(FindObject(id), field + "toTigger", Format("no object has the id {0}", id));
        Require(!SetsItselfOff(object), field + "toTigger", "the links lead back to this object");
        // A zero vector stands for no teleport.
        if (object.teleport != Vector2D::Zero && !object.looping) {
            Require(IsAboveGround(object.teleport), field + "teleport", "there is no ground below it");
        }
        // Platforms, hazards that aren't crush volumes, and timed objects without a trigger of
        // their own rest until something starts them.
        const bool waits =
            object.MovementPoints || (object.kill && !object.Crush) || (object.duration > 0 && !object.trigger);
        Require(!waits || IsEverSetOff(object), field + "id",
                "it does nothing until it is set off, and no object names it");
    }

    // The physics world sorts an object into its buckets once, where the map has put it.
    void CheckPath(const TerrainChunk& platform, const std::string& field) {
        // Everything left of 0 belongs to the first bucket.
        const auto bucket = [](Fixed x) {
            return std::max(FixedMath::ToInt(x / NOX::NOXBucketContainer::BucketSize), 0);
        };
        const auto [left, right] = std::ranges::minmax(platform.points, {}, &Vector2D::X);
        Require(platform.MovementPoints->size() >= 2, field, "a path needs two points");
        for (size_t i = 0; i < platform.MovementPoints->size(); ++i) {
            const MovementPoint& stop = (*platform.MovementPoints)[i];
            // Stops are given for the platform's centre, so this is how far its edges move as
            // well.
            const Fixed shift = stop.Point.X - platform.center.X;
            Require(stop.Duration >= 1, Format("{0}.{1}.Duration", field, i),
                    "the way to a point takes at least a frame");
            Require(IsInTheWorld(stop.Point), Format("{0}.{1}.Point", field, i), outsideTheWorld);
            // A platform from 110 to 130 lies in the bucket from 100 to 200. Moved by 60 it ends
            // at 190 and stays inside; moved by 80 it ends at 210, and is reported. One that
            // covers two buckets at the start may move within both.
            Require(bucket(left.X + shift) >= bucket(left.X) && bucket(right.X + shift) <= bucket(right.X),
                    Format("{0}.{1}.Point", field, i),
                    "the platform crosses a multiple of 100 in X, beyond which runners fall through it");
        }
    }

    void CheckHazard(const TerrainChunk& hazard, const std::string& field) {
        // The rightmost point counts, so no part of the hazard may reach the finish.
        Require(std::ranges::max(hazard.points, {}, &Vector2D::X).X < _map.FinishPosition.X, field + "points",
                "a hazard must lie before the finish line");
        Require(hazard.respawn != Vector2D::Zero && IsAboveGround(hazard.respawn), field + "respawn",
                "its victims need a place above the ground");
        // A crush volume kills through the object that comes down on it, which must exist and
        // move. Other hazards kill for a time of their own.
        if (hazard.Crush) {
            const TerrainChunk* crusher = FindObject(hazard.CrusherGameplayObjectId);
            Require(crusher && crusher->MovementPoints, field + "CrusherGameplayObjectId",
                    "no moving object has this id");
        } else {
            Require(hazard.duration > 0, field + "duration", "it kills only for this many frames");
        }
    }

    // Null if there is none. With ids given twice, the first one is found.
    const TerrainChunk* FindObject(int id) const {
        const auto object = std::ranges::find(_map.GameplayObjects, id, &TerrainChunk::id);
        return object == _map.GameplayObjects.end() ? nullptr : &*object;
    }

    bool IsEverSetOff(const TerrainChunk& object) const {
        return object.trigger || object.slam ||
               std::ranges::any_of(_map.GameplayObjects, [&](const TerrainChunk& other) {
                   return std::ranges::count(other.toTigger, object.id) > 0;
               });
    }

    // Through others; an object may name itself.
    bool SetsItselfOff(const TerrainChunk& object) const {
        // Follows the links from object to object. With 1 to 2, 2 to 3 and 3 to 1, object 1 is
        // reached again, which is a loop. Its own id is taken out of the start only, so a direct
        // link to itself is allowed.
        std::vector<int> open = object.toTigger;
        std::erase(open, object.id);
        std::set<int> reached;
        while (!open.empty()) {
            const TerrainChunk* next = FindObject(open.back());
            open.pop_back();
            // Each object is followed once, so the search ends even if others form a loop among
            // themselves. Ids without an object are skipped, as CheckObject reports them.
            if (next && reached.insert(next->id).second)
                open.insert(open.end(), next->toTigger.begin(), next->toTigger.end());
        }
        return reached.contains(object.id);
    }

    // The nearest line below faces up, and lies above the rescue.
    bool IsAboveGround(Vector2D place) const {
        // Starting here leaves out all ground at or below the rescue line: a runner would be taken
        // away before landing on it.
        Fixed nearest = _map.FallThroughTeleportLineY;
        bool facesUp = false;
        for (const TerrainChunk& ground : _map.Terrains) {
            const size_t count = ground.points.size();
            // Open ground has no line from its last point to its first.
            for (size_t i = 0; i < (ground.closed ? count : count - 1); ++i) {
                const Vector2D from = ground.points[i], to = ground.points[(i + 1) % count];
                // Takes only lines with one end at or left of the place and the other right of it.
                // A corner between two lines thus isn't counted twice, and upright lines drop out,
                // which would divide by 0 below.
                if ((from.X <= place.X) == (to.X <= place.X)) continue;
                // For a line from (10,0) to (0,5) and a place at X 4, this is 0 + 5 * (-6 / -10) =
                // 3.
                const Fixed height = from.Y + (to.Y - from.Y) * ((place.X - from.X) / (to.X - from.X));
                if (height > place.Y || height <= nearest) continue;
                nearest = height;
                // The last line to get here is the nearest, so a place between two grounds is
                // judged by the one right below it. Inside a closed ground that is its underside,
                // and the answer is no.
                facesUp = to.X < from.X;
            }
        }
        return facesUp;
    }

    void Require(bool holds, std::string_view field, std::string_view problem) {
        if (!holds) _data.Report(_file, field, problem);
    }

    AuthoredData& _data;
    std::string_view _file;
    const MapConfig& _map;
};

}  // namespace

void CheckMap(AuthoredData& data, std::string_view file, const MapConfig& map) { MapCheck(data, file, map).Run(); }

}  // namespace Vantrell::Authoring
