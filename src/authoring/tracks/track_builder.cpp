/*
 * Turns the words of a track into the scene file of a level. Walk draws the ground from left to
 * right and moves the position _x, _y; Place puts an object there, so the order of the calls is
 * the order along the track. On the way, steps, obstacles, names and links are only collected.
 * Finish then joins the links, adds what guides the bots, closes the ground with a wall and writes
 * one object to a line. It changes the ground for good, so it can be called just once, at the end.
 */
#include "authoring/tracks/track_builder.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "authoring/generated_files.h"
#include "foundation/format.h"
#include "race/track/theme_templates.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Authoring {

namespace {

using Json::Node;

constexpr double behindTheStart = 30;   // of level ground, up to a wall
constexpr double behindTheFinish = 30;  // the end of the walk, on which runners come to rest
constexpr double startWallHeight = 8;
constexpr double endWallHeight = 60;  // nothing throws a runner over it
constexpr double fallDepth = 10;      // from the lowest ground to the rescue
constexpr double runnerRadius = 0.7;

// How good bots are, beside what the race itself makes of their difficulty. The chances are to jump at a place, from
// the easiest bot to the best.
constexpr double quietFinish = 110;  // before it, where bots use no powerups; the longer, the more often people win
constexpr std::initializer_list<double> jumpsThorns = {0.5, 0.4, 0.75, 1};
constexpr std::initializer_list<double> jumpsStepInTime = {0, 0.25, 0.35, 0.7};
constexpr std::initializer_list<double> jumpsForNothing = {0.5, 0, 0, 0};  // on each open ground, as beginners do

// As a person would write it.
Node Rounded(double number) {
    number = std::round(number * 1e4) / 1e4;
    return number == std::floor(number) ? Node(static_cast<int>(number)) : Node(number);
}

Node ListOf(const std::vector<double>& numbers) {
    Node list = Node::array();
    for (const double number : numbers) list.push_back(Rounded(number));
    return list;
}

// Templates stand in a world of three dimensions; the race runs at depth 0.
Node PlaceAt(double x, double y) { return {{"position", ListOf({x, y, 0})}}; }

// Pairs of dx and dy in one list: "0,4,6,4" are two offsets.
std::vector<double> Offsets(Options& options) {
    const std::vector<double> numbers = options.Numbers("to");
    if (numbers.empty() || numbers.size() % 2 != 0) throw std::runtime_error("to=dx,dy was expected");
    return numbers;
}

// The place is relative to where the object starts.
Node Waypoint(double dx, double dy, int wait, int time, bool shakes) {
    Node point = {{"Position", ListOf({dx, dy})}, {"FrameWait", wait}, {"Duration", time}};
    if (shakes) point["ScreenShake"] = true;
    return point;
}

// Behind the hazard: before it, a bot would run into it for ever.
Node RespawnBehind(double width, double height) { return PlaceAt(width / 2 + 2, runnerRadius - height / 2); }

}  // namespace

TrackBuilder::TrackBuilder(const Qelm::MapHeader& header, std::string sceneName, std::string look)
    : _header(header),
      _sceneName(std::move(sceneName)),
      _look(std::move(look)),
      _ground{{-behindTheStart, startWallHeight}, {-behindTheStart, 0}} {}

void TrackBuilder::Walk(char letter, std::span<const double> n) {
    if (letter == 'F' && n.size() == 1 && n[0] > 0) {
        MoveBy(n[0], 0);
    } else if (letter == 'R' && n.size() == 2 && n[0] > 0) {
        MoveBy(n[0], n[1]);
    } else if (letter == 'S' && n.size() == 1 && n[0] != 0) {
        constexpr double highest = 7;  // that runners get up without being thrown
        // Remembered before moving, so that it is the foot of the step. Where a bouncer has just
        // thrown the runners, bots need no hint to jump.
        if (n[0] > 0 && n[0] <= highest && _x > _thrownUntil) _steps.push_back({_x, _y});
        MoveBy(0, n[0]);
    } else if (letter == 'P' && n.size() == 3 && n[0] > 0 && n[1] > 0 && n[1] + n[2] > 0) {
        MoveBy(0, -n[1]);
        MoveBy(n[0], 0);
        MoveBy(0, n[1] + n[2]);
    } else if (letter == 'B' && (n.size() == 1 || n.size() == 2)) {
        // A box hangs above the ground and leaves the position where it is.
        _roadsAndBoxes.push_back(Make("Box", {_x + (n.size() == 2 ? n[1] : 0), _y + n[0]}));
    } else {
        throw std::runtime_error("the ground is made of F length, R dx,dy, S dy, P width,depth,edge and B height,dx");
    }
}

// Level stretches become one line, since runners feel every seam.
void TrackBuilder::MoveBy(double dx, double dy) {
    const Point next{_x += dx, _y += dy};
    // Of three points at the same height the middle one goes: (0,0), (5,0) and (9,0) become (0,0)
    // and (9,0).
    if (_ground.back().y == next.y && _ground[_ground.size() - 2].y == next.y) _ground.pop_back();
    _ground.push_back(next);
}

void TrackBuilder::Place(std::string_view word, Options& options) {
    static constexpr std::pair<std::string_view, void (TrackBuilder::*)(Options&)> words[] = {
        {"pad", &TrackBuilder::Pad},         {"mushroom", &TrackBuilder::Mushroom}, {"jelly", &TrackBuilder::Jelly},
        {"road", &TrackBuilder::Road},       {"roof", &TrackBuilder::Roof},         {"lift", &TrackBuilder::Lift},
        {"cloud", &TrackBuilder::Cloud},     {"crusher", &TrackBuilder::Crusher},   {"spikes", &TrackBuilder::Spikes},
        {"trigger", &TrackBuilder::Trigger}, {"switch", &TrackBuilder::Switch},     {"portal", &TrackBuilder::Portal},
        {"loop", &TrackBuilder::Loop},       {"bots", &TrackBuilder::Bots}};
    // Each function reads only its own options; what it leaves unread stays in options for the
    // caller to refuse.
    for (const auto& [name, place] : words) {
        if (name == word) return (this->*place)(options);
    }
    throw std::runtime_error("there is no such object");
}

std::string TrackBuilder::Finish() {
    // Names are looked up only now, so a trigger may fire what is placed behind it. Objects may
    // share a name, and then all of them are fired.
    for (const auto& [firer, name] : _firedNames) {
        const auto [first, last] = _named.equal_range(name);
        if (first == last) throw std::runtime_error(Format("no object has the name {0}", name));
        for (auto named = first; named != last; ++named) {
            // Comes before the list is fetched, because it may write an id into the same object,
            // if that one fires itself.
            const std::string target = ReferTo(*named->second);
            (*firer)["fires"].push_back(target);
        }
    }
    // Needs the ground as it was walked, from left to right and without the end wall, so it must
    // come before the changes below.
    GuideBots();
    // Sets off everything that has no name and so can't be fired by a trigger. It stands 5 behind
    // the wall at the start.
    if (!_started.empty()) Add("Starter", {-behindTheStart - 5, 0, 1, 1})["fires"] = _started;

    // Measured before the end wall is added, which would otherwise pull the backdrop up.
    const auto [lowest, highest] = std::ranges::minmax(_ground, {}, &Point::y);
    std::vector<Object> objects = {Make("Backdrop", {0, (lowest.y + highest.y) / 2}), Make("Start", {0, runnerRadius}),
                                   Make("Finish", {_x - behindTheFinish, _y}),
                                   Make("FallLine", {0, lowest.y - fallDepth}), Make("Ground", {})};
    // Uses the last object of the list, so Ground must stay last until its points are in.
    MoveBy(0, endWallHeight);
    // Ground that runs from right to left faces up; CheckMap refuses it the other way round.
    std::ranges::reverse(_ground);
    for (const Point point : _ground) objects.back()["points"].push_back(ListOf({point.x, point.y}));
    objects.insert(objects.end(), _roadsAndBoxes.begin(), _roadsAndBoxes.end());
    objects.insert(objects.end(), _levelObjects.begin(), _levelObjects.end());

    Object root = Make("Track", {});
    root.update({{"mapId", _header.mapId},
                 {"mapName", _header.displayName},
                 {"category", static_cast<int>(_header.Category)},
                 {"pool", _header.mapPool}});
    std::string rootLine = WriteJsonLine(root), lines;
    // Takes off the closing brace, so that the children can be written into the same object. The
    // string at the end closes it again.
    rootLine.pop_back();
    for (const Object& object : objects) lines += (lines.empty() ? "\n    " : ",\n    ") + WriteJsonLine(object);
    return R"({"name": )" + Json::ToJson(_sceneName) + ", \"objects\": [\n  " + rootLine + R"(, "children": [)" +
           lines + "]}]}\n";
}

void TrackBuilder::GuideBots() {
    constexpr double runUp = 7;  // bots see a step when it is too late for a jump that doesn't touch it
    constexpr double longArea = 10;
    // A step at 40 gets its hint from 33 to 34.
    for (const Point step : _steps) TellBotsToJump({step.x - runUp, step.y, 1, 2}, jumpsStepInTime);
    for (const Box& area : FindOpenGround(_ground, _obstacles)) {
        Add("Bots", area)["allowsJump"] = false;
        // Only areas wider than 10 get one, 3 behind their beginning.
        if (area.width > longArea) TellBotsToJump({area.left + 3, area.bottom, 1, 2}, jumpsForNothing);
    }
    // With the finish at 300, powerups end at 190. On a track shorter than 110 they are off from
    // the start on.
    const double finish = _x - behindTheFinish, start = std::max(0.0, finish - quietFinish);
    if (start < finish) Add("Bots", {start, _y - 10, finish - start, 50})["allowsPowerup"] = false;
}

void TrackBuilder::TellBotsToJump(const Box& place, const std::vector<double>& chances) {
    Add("Bots", place)["jump"] = ListOf(chances);
}

void TrackBuilder::Pad(Options& options) {
    Object& pad = AddBouncer("Pad", Standing(options, 3, 0.5), 12, options);
    // From 22 on, the next wall kills.
    pad["boost"]["Additive"] = {{"AddedSpeedBoost", Rounded(options.Number("boost", 6))},
                                {"MaximumSpeedBoost", Rounded(options.Number("max", 20))}};
}

void TrackBuilder::Mushroom(Options& options) {
    Object& mushroom = AddBouncer("Mushroom", Standing(options, 2, 1), 3, options);
    // A slam throws 6 higher than a plain landing, and forward as well. With up at 24 the vector
    // is (12, 30), and its speed about 32.3.
    const double up = options.Number("up", 24), slamForward = 12, slamUp = up + 6;
    mushroom["boost"] = {{"Absolute", {{"SpeedBoost", Rounded(up)}}},
                         {"SpeedBoostSlamVector", ListOf({slamForward, slamUp, 0})},
                         {"SpeedBoostSlam", Rounded(std::hypot(slamForward, slamUp))}};
}

void TrackBuilder::Jelly(Options& options) {
    Object& jelly = AddBouncer("Jelly", Standing(options, 2.5, 1), 4, options);
    const double forward = options.Number("forward", 16), up = options.Number("up", 18);
    // Speed and direction are stored apart: 16 forward and 18 up become about 24.08 and (0.6644,
    // 0.7474). At least 1, since both may be 0 and the speed is divided by.
    const double speed = std::max(std::hypot(forward, up), 1.0);
    jelly["boost"] = {{"Absolute", {{"SpeedBoost", Rounded(speed)}}},
                      {"SpeedBoostVector", ListOf({forward / speed, up / speed, 0})}};
}

void TrackBuilder::Road(Options& options) {
    const auto [left, bottom, width, height] = Hanging(options, 30, 1);
    const double rise = options.Number("rise", 0);
    // The box around the whole road, whichever way it leans. With a rise of -4 it begins 4 lower
    // and is 4 higher.
    _obstacles.push_back({left, bottom + std::min(rise, 0.0), width, height + std::abs(rise)});
    // Points are relative to the lower left corner and begin at the upper right, so that the top
    // runs from right to left, like the ground.
    _roadsAndBoxes.emplace_back(Make("Road", {left, bottom}))["points"] = {
        ListOf({width, height + rise}), ListOf({0, height}), ListOf({0, 0}), ListOf({width, rise})};
}

// The cave wall behind those who run below it hangs from its underside, and is drawn as deep as any tunnel is.
void TrackBuilder::Roof(Options& options) {
    constexpr double caveDepth = 30;
    // Only the roof itself is an obstacle; the cave below it is the space to run through.
    const auto [left, bottom, width, height] = _obstacles.emplace_back(Hanging(options, 30, 3));
    const auto add = [this, left = left, bottom = bottom, width = width](std::string_view kind, double low,
                                                                         double high) {
        _roadsAndBoxes.emplace_back(Make(kind, {left, bottom}))["points"] = {ListOf({width, high}), ListOf({0, high}),
                                                                             ListOf({0, low}), ListOf({width, low})};
    };
    // Added before the roof, and reaches 0.5 up into it, so that no gap shows between them.
    if (!options.Flag("solid")) add("Cave", -caveDepth, 0.5);
    add("Roof", 0, height);
}

void TrackBuilder::Lift(Options& options) {
    constexpr std::pair<std::string_view, std::string_view> ends[] = {
        {"repeat", "Loop"}, {"stay", "None"}, {"return", "Invert"}};
    // The obstacle is the lift where it starts. Bots' open ground doesn't follow its way.
    Object& lift = Add("Lift", _obstacles.emplace_back(Hanging(options, 6, 1)));
    const int time = options.Count("time", 60);
    const int wait = options.Count("wait", 20);
    const bool shake = options.Flag("shake");
    const std::vector<double> offsets = Offsets(options);
    // The way begins where the lift stands, and arriving there doesn't shake the screen. Wait and
    // time hold for each point alike.
    Node points = Node::array({Waypoint(0, 0, wait, time, false)});
    for (size_t i = 0; i < offsets.size(); i += 2)
        points.push_back(Waypoint(offsets[i], offsets[i + 1], wait, time, shake));
    const std::string_view end = options.OneOf("end", ends);
    lift["movement"] = {{"Points", points}, {"LoopHandling", end}, {"DeactivateOnEnd", end == "Invert"}};
    StartUnlessNamed(lift, options);
}

void TrackBuilder::Cloud(Options& options) {
    Add("Cloud", _obstacles.emplace_back(Hanging(options, 5, 1)))
        .update({{"holds", options.Count("holds", 15)}, {"gone", options.Count("gone", 60)}});
}

void TrackBuilder::Crusher(Options& options) {
    // Higher than a runner and a frame of the fall together, so that nobody is pressed into the ground.
    constexpr double deadlyHeight = 3.2;
    // The obstacle is where the block comes down, not where it hangs, so that no open ground leads
    // under it.
    const auto [left, ground, width, height] = _obstacles.emplace_back(Standing(options, 4, 3));
    const double drop = options.Number("drop", 6);

    Object& block = Add("Crusher", {left, ground + drop, width, height});
    // Waits at the top, falls by drop within 12 frames, rests for 10 and takes 45 to go back up.
    block["movement"]["Points"] = {Waypoint(0, 0, options.Count("wait", 50), 45, false),
                                   Waypoint(0, -drop, 10, 12, true)};
    StartUnlessNamed(block, options);
    // The block itself doesn't kill. This volume on the ground does, and names the block, whose
    // reference must therefore still hold after another object was added.
    Add("CrushVolume", {left, ground, width, deadlyHeight})
        .update({{"crusher", ReferTo(block)}, {"respawn", RespawnBehind(width, deadlyHeight)}});
}

void TrackBuilder::Spikes(Options& options) {
    constexpr double runUp = 6.5;
    const Box box = Standing(options, 3, 0.8);
    Object& spikes = Add("Spikes", box);
    spikes["respawn"] = RespawnBehind(box.width, box.height);
    // Without a time, they stay out for as many frames as a session can have.
    spikes["duration"] = options.Count("time", Qelm::QelmSession::MaxFrameCount);
    StartUnlessNamed(spikes, options);

    // Bots don't see them.
    TellBotsToJump({box.left + box.width / 2 - runUp, box.bottom, 1, 1}, jumpsThorns);
}

void TrackBuilder::Trigger(Options& options) {
    constexpr std::pair<std::string_view, std::string_view> kinds[] = {{"once", "SINGLE_USE"},
                                                                       {"each", "SINGLE_TOUCH"},
                                                                       {"always", "ALWAYS"},
                                                                       {"again", "REUSE_AFTER_DURATION"},
                                                                       {"toggle", "TOGGLE"}};
    Object& lever = Add("Lever", Standing(options, 1, 12));
    const std::string_view kind = options.OneOf("kind", kinds);
    lever["kind"] = kind;
    // With any other kind, a time stays unread, so that it is refused as unknown and not silently
    // ignored.
    if (kind == "REUSE_AFTER_DURATION") lever["duration"] = options.Count("time", 150);
    TakeLinks(lever, options);
}

void TrackBuilder::Switch(Options& options) {
    // In the way of runners, unlike a lever, so it counts as an obstacle.
    TakeLinks(Add("Switch", _obstacles.emplace_back(Standing(options, 4, 0.5))), options);
}

void TrackBuilder::Portal(Options& options) {
    Object& portal = Add("Portal", Standing(options, 1.5, 3));
    const std::vector<double> offsets = Offsets(options);
    portal["exit"] = PlaceAt(offsets[0], offsets[1]);
    // An object with a duration rests until it is set off, so only a portal that can be fired gets
    // one.
    if (TakeName(portal, options)) portal["duration"] = options.Count("time", 150);
}

void TrackBuilder::Loop(Options& options) {
    // Sends runners back by this much, at the same height in relation to the middle of the loop.
    Add("Loop", Standing(options, 4, 20))["exit"] = PlaceAt(-options.Number("back", 60), 0);
}

void TrackBuilder::Bots(Options& options) {
    Object& volume = Add("Bots", Standing(options, 1, 2));
    for (const char* move : {"jump", "slam"}) {
        const std::vector<double> chances = options.Numbers(move);
        // An option that isn't given leaves the bots as they are, which is not the same as a
        // chance of 0.
        if (chances.empty()) continue;
        if (chances.size() != 4) throw std::runtime_error("a chance for each of four difficulties was expected");
        volume[move] = ListOf(chances);
    }
    if (options.Flag("nojump")) volume["allowsJump"] = false;
    if (options.Flag("nopowerup")) volume["allowsPowerup"] = false;
}

// A box whose lower left corner is the end of the ground so far, moved by x and y. The sizes are
// defaults that w and h replace.
Box TrackBuilder::Standing(Options& options, double width, double height) const {
    const Box box{_x + options.Number("x", 0), _y + options.Number("y", 0), options.Number("w", width),
                  options.Number("h", height)};
    if (box.width <= 0 || box.height <= 0) throw std::runtime_error("w and h must be above 0");
    return box;
}

Box TrackBuilder::Hanging(Options& options, double width, double height) const {
    Box box = Standing(options, width, height);
    // Here y is the height of the upper edge, so a thicker object grows downwards and its top
    // stays where it was.
    box.bottom -= box.height;
    return box;
}

TrackBuilder::Object TrackBuilder::Make(std::string_view kind, Point place) const {
    const auto* themes = FindAsset<Game::ThemeTemplateMapper>("Track/Themes");
    if (!themes) throw std::runtime_error("the asset Track/Themes is missing");
    const std::string own = Format("Track/{0}/{1}", _look, kind);
    // A look may bring templates for some kinds only; the others come from the theme of the map.
    const bool hasOwn = !_look.empty() && FindTemplate(own);
    Object object = {{"template", hasOwn ? own : themes->FindVariant(kind, _header.theme)}};
    // Objects at the origin are written without a place.
    if (place.x != 0 || place.y != 0) object["place"] = PlaceAt(place.x, place.y);
    return object;
}

TrackBuilder::Object& TrackBuilder::Add(std::string_view kind, const Box& box) {
    // Boxes are kept by their lower left corner, while templates are placed by their middle: one
    // at 10, 3 wide, stands at 11.5.
    Object& object = _levelObjects.emplace_back(Make(kind, {box.left + box.width / 2, box.bottom + box.height / 2}));
    object["size"] = ListOf({box.width, box.height});
    return object;
}

TrackBuilder::Object& TrackBuilder::AddBouncer(std::string_view kind, const Box& box, int holdFrames,
                                               Options& options) {
    Object& bouncer = Add(kind, box);
    // With a pad at 40, steps up to 52 get no hint for the bots, as Walk compares with this.
    _thrownUntil = box.left + 12;
    bouncer["hold"] = options.Count("hold", holdFrames);
    if (TakeName(bouncer, options)) bouncer["duration"] = options.Count("time", 150);
    return bouncer;
}

// Tells whether the object has a name, and thus waits to be fired. The delay is read in either
// case.
bool TrackBuilder::TakeName(Object& object, Options& options) {
    if (const int delay = options.Count("delay", 0); delay > 0) object["delay"] = delay;
    const std::string name = options.Text("name");
    // Keeps a pointer until Finish, as TakeLinks does, so _levelObjects must not move its elements
    // when it grows.
    if (!name.empty()) _named.emplace(name, &object);
    return !name.empty();
}

void TrackBuilder::StartUnlessNamed(Object& object, Options& options) {
    if (!TakeName(object, options)) _started.push_back(ReferTo(object));
}

void TrackBuilder::TakeLinks(Object& object, Options& options) {
    const std::vector<std::string> names = options.Texts("fires");
    if (names.empty()) throw std::runtime_error("fires=NAME was expected");
    for (const std::string& name : names) _firedNames.emplace_back(&object, name);
}

std::string TrackBuilder::ReferTo(Object& object) {
    // An id is given at the first reference and kept for later ones, so objects that nobody refers
    // to have none.
    if (!object.contains("id")) object["id"] = Format("object{0}", ++_idCount);
    return '#' + object["id"].get<std::string>();
}

}  // namespace Vantrell::Authoring
