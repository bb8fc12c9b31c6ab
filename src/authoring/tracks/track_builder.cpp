#include "authoring/tracks/track_builder.h"

#include <algorithm>
#include <stdexcept>

#include "foundation/format.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Authoring {

using namespace Qelm;

namespace {

constexpr double behindTheStart = 30;   // of level ground, up to a wall
constexpr double behindTheFinish = 30;  // the end of the walk, on which runners come to rest
constexpr double startWallHeight = 8;
constexpr double endWallHeight = 60;  // nothing throws a runner over it
constexpr double fallDepth = 10;      // from the lowest ground to the rescue
constexpr double runnerRadius = 0.7;

constexpr Fixed Units(double units) { return NOX::FixedMath::Create(units); }

std::vector<Vector2D> Offsets(Options& options) {
    const std::vector<double> numbers = options.Numbers("to");
    if (numbers.empty() || numbers.size() % 2 != 0) throw std::runtime_error("to=dx,dy was expected");
    std::vector<Vector2D> offsets;
    for (size_t i = 0; i < numbers.size(); i += 2) offsets.emplace_back(numbers[i], numbers[i + 1]);
    return offsets;
}

// From the easiest bot to the best.
std::vector<AIVolumePerDifficulty> Chances(const std::vector<double>& chances) {
    if (!chances.empty() && chances.size() != 4)
        throw std::runtime_error("a chance for each of four difficulties was expected");
    std::vector<AIVolumePerDifficulty> settings;
    for (const double chance : chances)
        settings.push_back({static_cast<BotDifficultySetting>(settings.size()), Units(chance)});
    return settings;
}

// Behind the hazard: before it, a bot would run into it for ever.
Vector2D RespawnBehind(double right, double ground) { return {right + 2, ground + runnerRadius}; }

}  // namespace

TrackBuilder::TrackBuilder() : _ground{{-behindTheStart, startWallHeight}, {-behindTheStart, 0.0}} {
    _map.StartPosition = {0.0, runnerRadius};
}

void TrackBuilder::Walk(char letter, std::span<const double> n) {
    if (letter == 'F' && n.size() == 1 && n[0] > 0) {
        MoveBy(n[0], 0);
    } else if (letter == 'R' && n.size() == 2 && n[0] > 0) {
        MoveBy(n[0], n[1]);
    } else if (letter == 'S' && n.size() == 1 && n[0] != 0) {
        MoveBy(0, n[0]);
    } else if (letter == 'P' && n.size() == 3 && n[0] > 0 && n[1] > 0 && n[1] + n[2] > 0) {
        MoveBy(0, -n[1]);
        MoveBy(n[0], 0);
        MoveBy(0, n[1] + n[2]);
    } else if (letter == 'B' && (n.size() == 1 || n.size() == 2)) {
        _map.PowerupBoxes.emplace_back(_x + (n.size() == 2 ? n[1] : 0), _y + n[0]);
    } else {
        throw std::runtime_error("the ground is made of F length, R dx,dy, S dy, P width,depth,edge and B height,dx");
    }
}

// Level stretches become one line, since runners feel every seam.
void TrackBuilder::MoveBy(double dx, double dy) {
    const Vector2D next(_x += dx, _y += dy);
    if (_ground.back().Y == next.Y && _ground[_ground.size() - 2].Y == next.Y) _ground.pop_back();
    _ground.push_back(next);
}

void TrackBuilder::Place(std::string_view word, Options& options) {
    static constexpr std::pair<std::string_view, void (TrackBuilder::*)(Options&)> words[] = {
        {"pad", &TrackBuilder::Pad},         {"mushroom", &TrackBuilder::Mushroom}, {"jelly", &TrackBuilder::Jelly},
        {"road", &TrackBuilder::Road},       {"lift", &TrackBuilder::Lift},         {"cloud", &TrackBuilder::Cloud},
        {"crusher", &TrackBuilder::Crusher}, {"spikes", &TrackBuilder::Spikes},     {"trigger", &TrackBuilder::Trigger},
        {"switch", &TrackBuilder::Switch},   {"portal", &TrackBuilder::Portal},     {"loop", &TrackBuilder::Loop},
        {"bots", &TrackBuilder::Bots}};
    for (const auto& [name, place] : words) {
        if (name == word) return (this->*place)(options);
    }
    throw std::runtime_error("there is no such object");
}

MapConfig TrackBuilder::Finish() {
    for (const auto& [id, name] : _firedNames) {
        const auto [first, last] = _idsByName.equal_range(name);
        if (first == last) throw std::runtime_error(Format("no object has the name {0}", name));
        for (auto named = first; named != last; ++named) _map.GameplayObjects[id].toTigger.push_back(named->second);
    }
    if (!_startedIds.empty()) {
        TerrainChunk& starter = Add({-behindTheStart - 5, 0, 1, 1});
        starter.trigger = true;
        starter.triggerType = ETriggerType::ON_START;
        starter.toTigger = _startedIds;
    }
    _map.FinishPosition = {_x - behindTheFinish, _y};
    _map.FallThroughTeleportLineY = std::ranges::min(_ground, {}, &Vector2D::Y).Y - Units(fallDepth);
    MoveBy(0, endWallHeight);
    _map.Terrains.emplace(_map.Terrains.begin())->points.assign(_ground.rbegin(), _ground.rend());
    return std::move(_map);
}

void TrackBuilder::Pad(Options& options) {
    TerrainChunk& pad = AddBouncer(Standing(options, 3, 0.5), ChunkType::SpeedPad, options);
    pad.speedPadBoostAdded = {options.Number("boost", 6), 0.0};
    pad.speedPadBoostMax = {options.Number("max", 20), 0.0};  // from 22 on, the next wall kills
    pad.VelocityTakeOverDuration = options.Count("hold", 12);
}

void TrackBuilder::Mushroom(Options& options) {
    TerrainChunk& mushroom = AddBouncer(Standing(options, 2, 1), ChunkType::Mushroom, options);
    const double up = options.Number("up", 24);
    mushroom.speedBoost = {0.0, up};
    mushroom.speedBoostSlam = {12.0, up + 6};
    mushroom.SpeedPadForceTypeVertical = PadForce::Absolute;
    // Wide limits leave the runner its forward speed.
    mushroom.speedPadBoostMin = {-100, 0};
    mushroom.speedPadBoostMax = {100, 0};
    mushroom.VelocityTakeOverDuration = options.Count("hold", 3);
    mushroom.TriggerHitAnimation = true;
}

void TrackBuilder::Jelly(Options& options) {
    TerrainChunk& jelly = AddBouncer(Standing(options, 2.5, 1), ChunkType::Jelly, options);
    jelly.speedBoost = {options.Number("forward", 16), options.Number("up", 18)};
    jelly.SpeedPadForceTypeHorizontal = jelly.SpeedPadForceTypeVertical = PadForce::Absolute;
    jelly.VelocityTakeOverDuration = options.Count("hold", 4);
    jelly.TriggerHitAnimation = true;
}

void TrackBuilder::Road(Options& options) {
    const auto [left, bottom, width, height] = Hanging(options, 30, 1);
    const double rise = options.Number("rise", 0);
    TerrainChunk& road = _map.Terrains.emplace_back();
    road.closed = true;
    road.points = {
        {left + width, bottom + height + rise}, {left, bottom + height}, {left, bottom}, {left + width, bottom + rise}};
}

void TrackBuilder::Lift(Options& options) {
    constexpr std::pair<std::string_view, MovementLoop> ends[] = {
        {"repeat", MovementLoop::Loop}, {"stay", MovementLoop::Stop}, {"return", MovementLoop::Cycle}};
    TerrainChunk& lift = Add(Hanging(options, 6, 1));
    const int time = options.Count("time", 60);
    const int wait = options.Count("wait", 20);
    const bool shake = options.Flag("shake");
    lift.MovementPoints = {{lift.center, wait, time, false}};
    for (const Vector2D offset : Offsets(options))
        lift.MovementPoints->push_back({lift.center + offset, wait, time, shake});
    lift.MovementLoopHandling = options.OneOf("end", ends);
    lift.movementDoneDeactivate = lift.MovementLoopHandling == MovementLoop::Cycle;
    StartUnlessNamed(lift, options);
}

void TrackBuilder::Cloud(Options& options) {
    TerrainChunk& cloud = Add(Hanging(options, 5, 1));
    cloud.FadeAway = true;
    cloud.FadeOutTime = options.Count("holds", 15);
    cloud.RespawningTime = options.Count("gone", 60);
    cloud.TimeToRespawn = 20;
}

void TrackBuilder::Crusher(Options& options) {
    // Higher than a runner and a frame of the fall together, so that nobody is pressed into the ground.
    constexpr double deadlyHeight = 3.2;
    const auto [left, ground, width, height] = Standing(options, 4, 3);
    const double drop = options.Number("drop", 6);

    TerrainChunk& block = Add({left, ground + drop, width, height});
    block.MovementPoints = {{block.center, options.Count("wait", 50), 45, false},
                            {block.center - Vector2D(0.0, drop), 10, 12, true}};
    block.MovementLoopHandling = MovementLoop::Loop;
    StartUnlessNamed(block, options);
    const int blockId = block.id;

    TerrainChunk& volume = Add({left, ground, width, deadlyHeight});
    volume.Crush = volume.kill = true;
    volume.CrusherGameplayObjectId = blockId;
    volume.respawn = RespawnBehind(left + width, ground);
    volume.TimeToRespawn = 30;
}

void TrackBuilder::Spikes(Options& options) {
    constexpr double runUp = 6.5;
    const Box box = Standing(options, 3, 0.8);
    TerrainChunk& spikes = Add(box);
    spikes.kill = true;
    spikes.respawn = RespawnBehind(box.left + box.width, box.bottom);
    spikes.duration = options.Count("time", QelmSession::MaxFrameCount);
    StartUnlessNamed(spikes, options);

    // Bots don't see them.
    AddPassable({box.left + box.width / 2 - runUp, box.bottom, 1, 1}).JumpPercentages = Chances({0.6, 0.75, 0.9, 1});
}

void TrackBuilder::Trigger(Options& options) {
    using enum ETriggerType;
    constexpr std::pair<std::string_view, ETriggerType> kinds[] = {{"once", SINGLE_USE},
                                                                   {"each", SINGLE_TOUCH},
                                                                   {"always", ALWAYS},
                                                                   {"again", REUSE_AFTER_DURATION},
                                                                   {"toggle", TOGGLE}};
    TerrainChunk& trigger = Add(Standing(options, 1, 12));
    trigger.trigger = true;
    trigger.triggerType = options.OneOf("kind", kinds);
    if (trigger.triggerType == REUSE_AFTER_DURATION) trigger.duration = options.Count("time", 150);
    TakeLinks(trigger, options);
}

void TrackBuilder::Switch(Options& options) {
    TerrainChunk& plate = Add(Standing(options, 4, 0.5));
    plate.slam = true;
    TakeLinks(plate, options);
}

void TrackBuilder::Portal(Options& options) {
    TerrainChunk& portal = AddPassable(Standing(options, 1.5, 3));
    portal.teleport = portal.center + Offsets(options).front();
    if (TakeName(portal, options)) portal.duration = options.Count("time", 150);
}

void TrackBuilder::Loop(Options& options) {
    TerrainChunk& loop = AddPassable(Standing(options, 4, 20));
    loop.teleport = loop.center - Vector2D(options.Number("back", 60), 0.0);
    loop.looping = true;
}

void TrackBuilder::Bots(Options& options) {
    TerrainChunk& volume = AddPassable(Standing(options, 1, 2));
    volume.JumpPercentages = Chances(options.Numbers("jump"));
    volume.SlamPercentages = Chances(options.Numbers("slam"));
    volume.AllowJump = !options.Flag("nojump");
    volume.AllowPowerup = !options.Flag("nopowerup");
}

TrackBuilder::Box TrackBuilder::Standing(Options& options, double width, double height) const {
    const Box box{_x + options.Number("x", 0), _y + options.Number("y", 0), options.Number("w", width),
                  options.Number("h", height)};
    if (box.width <= 0 || box.height <= 0) throw std::runtime_error("w and h must be above 0");
    return box;
}

TrackBuilder::Box TrackBuilder::Hanging(Options& options, double width, double height) const {
    Box box = Standing(options, width, height);
    box.bottom -= box.height;
    return box;
}

TerrainChunk& TrackBuilder::Add(const Box& box) {
    const double right = box.left + box.width;
    const double top = box.bottom + box.height;
    TerrainChunk& object = _map.GameplayObjects.emplace_back();
    object.id = static_cast<int>(_map.GameplayObjects.size()) - 1;
    object.points = {{box.left, top}, {box.left, box.bottom}, {right, box.bottom}, {right, top}};
    object.center = {box.left + box.width / 2, box.bottom + box.height / 2};
    return object;
}

// A volume for bots that forbids them nothing: the only sensor without an effect of its own.
TerrainChunk& TrackBuilder::AddPassable(const Box& box) {
    TerrainChunk& object = Add(box);
    object.AI = object.AllowJump = object.AllowPowerup = true;
    return object;
}

TerrainChunk& TrackBuilder::AddBouncer(const Box& box, ChunkType type, Options& options) {
    TerrainChunk& bouncer = AddPassable(box);
    bouncer.Type = type;
    if (TakeName(bouncer, options)) bouncer.duration = options.Count("time", 150);
    return bouncer;
}

bool TrackBuilder::TakeName(TerrainChunk& object, Options& options) {
    object.delay = options.Count("delay", 0);
    const std::string name = options.Text("name");
    if (!name.empty()) _idsByName.emplace(name, object.id);
    return !name.empty();
}

void TrackBuilder::StartUnlessNamed(TerrainChunk& object, Options& options) {
    if (!TakeName(object, options)) _startedIds.push_back(object.id);
}

void TrackBuilder::TakeLinks(const TerrainChunk& object, Options& options) {
    const std::vector<std::string> names = options.Texts("fires");
    if (names.empty()) throw std::runtime_error("fires=NAME was expected");
    for (const std::string& name : names) _firedNames.emplace(object.id, name);
}

}  // namespace Vantrell::Authoring
