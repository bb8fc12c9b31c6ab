// Nobody jumps blind. On each track run some who jump twice, again and again, and the race's camera follows them. None
// of them may be without ground in sight for more than half a second, or come down on what hurts without having seen
// it.
#include <algorithm>
#include <array>
#include <cmath>
#include <utility>
#include <vector>

#include "authoring/checks/data_check.h"
#include "engine/random.h"
#include "foundation/format.h"
#include "foundation/json/document.h"
#include "model/display/race_geometry.h"
#include "platform/objects/geometry.h"
#include "race/camera/high_view.h"
#include "simulation/config/avatar_config.h"
#include "simulation/config/config_paths.h"
#include "simulation/config/map_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/entities/level_objects.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Authoring {

using namespace Qelm;

namespace {

constexpr std::string_view cameraFile = "templates/race/camera.json";
constexpr int racesOnATrack = 3;
constexpr int longestBlindness = QelmConfig::FramesPerSecond / 2;
// Multiplied before it is divided, so that whole numbers lose as little as possible: 60 frames a
// second would give 24.
constexpr int shortestWarning = QelmConfig::FramesPerSecond * 2 / 5;
// Width by height. Both show the same width of the track, so the longer screen shows less of its
// height.
constexpr float screens[] = {16 / 9.0f, 19.5f / 9};

// As the camera's template and the race's configuration have it.
struct CameraValues {
    Vector2 offset, firmness;
    float width;  // of the track that it shows
};

CameraValues ReadCamera(const Json::Node& camera, const QelmConfig& config) {
    // Where two components have a field of the same name, the later one wins.
    Json::Node fields;  // of all its components
    for (const Json::Node& component : camera.at("components")) fields.update(component);
    const auto& race = *config.RaceConfig.GetData(RaceConfig::EZoomState::DEFAULT_MIDRACE);
    const Json::Node& firmness = fields.at("CameraFirmness");
    const float angle = fields.at("FixedHorizontalFov").get<float>() * DegreesToRadians;
    const float distance = -camera.at("place").at("position").at(2).get<float>();
    // The width that the angle spans at the track's distance: 90 degrees from 20 away show 2 * 20
    // * tan(45°) = 40. The camera stands at a negative Z, hence the changed sign above.
    return {{race.OffsetX, race.OffsetY}, {firmness.at(0), firmness.at(1)}, 2 * distance * std::tan(angle / 2)};
}

Vector2 PlaceOf(const PlayerEntity& runner) { return Utils::MathUtil::ToVector2(runner.GetPosition(0)); }

// What a runner sees on a screen of one shape.
class Picture {
public:
    // Starts where the camera wants to be, so the first frames aren't spent on catching up. The
    // counts belong to the level objects by index, so the session's list must keep its order and
    // size during the race.
    Picture(const PlayerEntity& runner, const CameraValues& camera, float aspect)
        : _runner(runner),
          _camera(camera),
          _height(camera.width / aspect),
          _middle(PlaceOf(runner) + camera.offset),
          _framesInSight(runner.GetSession().GameplayEntities.size()) {}

    // To be called once for each simulated frame, since all counts are in frames. The view goes
    // first, as its sinking and widening decide what the picture shows.
    void Follow(bool isInTheAir) {
        _view.Follow(_runner, _camera.offset.Y, _height);
        const Vector2 target = PlaceOf(_runner) + _camera.offset - Vector2(0, _view.Sinking);
        // Covers a part of the remaining way in each frame: with a firmness of 0.1, a camera that
        // is 10 behind moves by 1.
        _middle += (target - _middle) * _camera.firmness;
        _blindFrames = isInTheAir && !ShowsGround() ? _blindFrames + 1 : 0;
        for (size_t i = 0; i < _framesInSight.size(); ++i) {
            const TerrainChunk& object = _runner.GetSession().GameplayEntities[i]->GetData();
            // A single frame out of sight starts the count anew. Objects that don't kill stay at
            // 0, and HasWarned passes over them.
            if (object.kill) _framesInSight[i] = Shows(object) ? _framesInSight[i] + 1 : 0;
        }
    }

    int GetBlindFrames() const { return _blindFrames; }

    // Of whatever would hurt who comes down here.
    bool HasWarned() const {
        // Measured from the runner to the object's center, so it spans a square of 6 by 6 around
        // the runner.
        constexpr float reach = 3;
        for (size_t i = 0; i < _framesInSight.size(); ++i) {
            const TerrainChunk& object = _runner.GetSession().GameplayEntities[i]->GetData();
            const Vector2 way = Utils::MathUtil::ToVector2(object.center) - PlaceOf(_runner);
            const bool isHere = std::abs(way.X) < reach && std::abs(way.Y) < reach;
            if (object.kill && isHere && _framesInSight[i] < shortestWarning) return false;
        }
        return true;
    }

private:
    Vector2 GetHalfSize() const { return Vector2(_camera.width, _height) * (_view.Widening / 2); }

    // Goes by the center, so an object of which just an edge can be seen counts as hidden.
    bool Shows(const TerrainChunk& object) const {
        const Vector2 way = Utils::MathUtil::ToVector2(object.center) - _middle;
        return std::abs(way.X) < GetHalfSize().X && std::abs(way.Y) < GetHalfSize().Y;
    }

    // Sends rays from the top of the picture to its bottom, at the runner and at steps of 4 up to
    // 20 ahead. One hit is enough, so ground ahead counts even when there is a gap right below.
    bool ShowsGround() const {
        const Vector2 top(PlaceOf(_runner).X, _middle.Y + GetHalfSize().Y), down(0, -2 * GetHalfSize().Y);
        return std::ranges::any_of(std::array{0, 4, 8, 12, 16, 20}, [&](float ahead) {
            const Vector2 from = top + Vector2(ahead, 0);
            return _runner.RaycastAllBodiesFast(Utils::MathUtil::ToVector2D(from),
                                                Utils::MathUtil::ToVector2D(from + down), NOX::NOXLayer::HitTerrain,
                                                false);
        });
    }

    const PlayerEntity& _runner;
    const CameraValues& _camera;
    const float _height;
    Game::HighView _view;
    Vector2 _middle;
    std::vector<int> _framesInSight;  // of each level object, without a break
    int _blindFrames = 0;
};

// The pictures refer to the session's runner and not to this struct, so jumpers may move while
// their vector grows. At 0 frames to press, the first jump comes in the first frame.
struct Jumper {
    PlayerEntity& runner;
    std::vector<Picture> pictures;
    int framesToPress = 0;
    bool isInTheAir = false;
};

class HighJumps {
public:
    HighJumps(AuthoredData& data, const QelmConfig& config, const CameraValues& camera)
        : _data(data), _config(config), _camera(camera) {}

    // One seed drives both the session and the jumps, so a reported problem comes back with the
    // same map and seed. The session is declared before the jumpers, whose references point into
    // it.
    void Run(int map, int seed) {
        QelmSession session({.randomSeed = seed, .mapId = map, .isServer = true}, _config);
        NOX::NOXRandom random(seed);
        std::vector<Jumper> jumpers;
        for (int i = 0; i < QelmSession::MaxNumberOfPlayers; ++i) {
            AnimalState animal;
            animal.id = _config.Avatars[random.NextInt(static_cast<int>(_config.Avatars.size()))]->id;
            jumpers.push_back({session.CreatePlayer(session.GetPlayerSpawnPos(i), animal, false, nullptr)});
            for (const float aspect : screens)
                jumpers.back().pictures.emplace_back(jumpers.back().runner, _camera, aspect);
        }
        // Who only jumps may never reach the finish, so a race stops after 90 seconds at the
        // latest.
        constexpr int mostFrames = 90 * QelmConfig::FramesPerSecond;
        while (session.GetFrameCounter() < mostFrames && !session.GameOver()) {
            // The input must be there before the step that uses it, and the pictures look at the
            // state after it.
            for (Jumper& jumper : jumpers) PressJump(jumper, random);
            session.FixedUpdate();
            session.FlushAllEvents();
            session.ClearAllFrameEvents();
            for (Jumper& jumper : jumpers) {
                if (!jumper.runner.HasFinishedRace(0)) Look(map, jumper);
            }
        }
    }

private:
    // The beat changes, so that jumps begin everywhere, and the second one comes at any height.
    void PressJump(Jumper& jumper, NOX::NOXRandom& random) {
        constexpr int shortestPause = 8, longestPause = 24;
        QelmInput input;
        input.Frame = static_cast<int16_t>(jumper.runner.GetSession().GetFrameCounter());
        input.Jump = --jumper.framesToPress <= 0;
        // The draw is from 0 to 16, which makes pauses of 8 to 24 frames.
        if (input.Jump) jumper.framesToPress = shortestPause + random.NextInt(longestPause - shortestPause + 1);
        jumper.runner.AddInput(input, false, input.Frame);
    }

    void Look(int map, Jumper& jumper) {
        const PlayerState& state = jumper.runner.GetPlayerState(0);
        // Who is dead or at a wall isn't in the air, which also sets the count of blind frames
        // back to 0.
        const bool isInTheAir = jumper.runner.IsAlive(0) && !state.GroundUnder && !state.WallInFront;
        // The exchange stores the new state and gives the old one, so this is true in just the one
        // frame in which the flight ends. Death in the air ends it, too, and that is when the
        // warning matters most.
        const bool comesDown = std::exchange(jumper.isInTheAir, isInTheAir) && !isInTheAir;
        for (Picture& picture : jumper.pictures) {
            picture.Follow(isInTheAir);
            if (picture.GetBlindFrames() > longestBlindness)
                Report(map, jumper, "who jumps twice sees no ground for more than half a second");
            if (comesDown && !picture.HasWarned()) Report(map, jumper, "who comes down sees too late what hurts there");
        }
    }

    void Report(int map, const Jumper& jumper, std::string_view problem) {
        constexpr float step = 10;  // one problem for all who jump at the same place
        // An X of 123 becomes 120 and one of 127 becomes 130. Equal texts, also from later frames
        // and other races, are then reduced to one by CheckData.
        const float x = std::round(PlaceOf(jumper.runner).X / step) * step;
        _data.Report(ConfigPaths::Map(map), "Terrains", Format("near X = {0:F0}, {1}", x, problem));
    }

    AuthoredData& _data;
    const QelmConfig& _config;
    // A copy, since ReadCamera's result is gone after the constructor, while each Picture keeps a
    // reference to this member.
    const CameraValues _camera;
};

}  // namespace

// Does nothing once another check has found a problem, so it belongs near the end of the table in
// data_check.cpp.
void CheckHighJumps(AuthoredData& data) {
    if (!data.Problems.empty()) return;
    const Json::Node* camera = data.Read(cameraFile);
    // A camera file that is no JSON has already been reported by Read, so an empty list means that
    // it's missing.
    if (!camera && data.Problems.empty()) data.Report(cameraFile, "the whole file", "it is missing");
    if (!camera) return;
    const QelmConfig config = QelmConfig::QelmConfigFactory::CreateConfig();
    try {
        HighJumps jumps(data, config, ReadCamera(*camera, config));
        for (const MapHeader& map : config.Maps) {
            // The number of the race is its seed, so each run of the check sees the same three
            // races on a track.
            for (int race = 1; race <= racesOnATrack; ++race) jumps.Run(map.mapId, race);
        }
    } catch (const Json::Node::exception& error) {
        data.Problems.push_back(Format("{0}: {1}", cameraFile, error.what()));
    }
}

}  // namespace Vantrell::Authoring
