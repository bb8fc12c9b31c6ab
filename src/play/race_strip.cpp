/*
 * Paints one frame of the race into a grid of cells, from back to front. The view's centre first
 * glides towards the runner to watch; from it a side view derives how track units map to pixels,
 * and all scenery, objects and runners are painted through that mapping. The side view clips to
 * its own band of lines, which keeps the head and foot rows free for the text and the bar. Between
 * frames just the centre is kept, the rest is read anew from the race.
 */
#include "play/race_strip.h"

#include <algorithm>
#include <cmath>

#include "foundation/text/ordinals.h"
#include "simulation/config/map_config.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/config/qelm_config.h"

namespace Vantrell::Play {

using namespace Qelm;
using Point = RaceStrip::Point;

namespace {

// A column is one pixel wide, so 80 columns show 40 units of track.
constexpr double PixelsPerUnit = 2;
constexpr int RowsAbove = 2;  // title and bar
constexpr int RowsBelow = 4;  // one for each runner

constexpr Rgb Night = 0x1c1c1c, White = 0xffffff, Grey = 0x878787, Gold = 0xffd700;
constexpr Rgb runnerColors[] = {0xff5f00, 0xd700af, 0x005fff, 0xd7af00};

struct Scenery {
    Rgb sky, hills, grass, soil;
};
constexpr Scenery sceneries[] = {
    // By theme.
    {0xafd7ff, 0x87afd7, 0x5faf5f, 0x5f5f5f},
    {0xafd7ff, 0xafd7af, 0x5faf00, 0x875f00},
    {0xffd7ff, 0xffafd7, 0xffffd7, 0xaf5f5f},
    {0x87d7ff, 0xafd7ff, 0xffffff, 0x8787d7},
};

// Pixel pictures, facing right: # has the runner's colour, w is white, o dark.
using Sprite = std::initializer_list<std::string_view>;
const Sprite bodies[] = {
    {"  # #", "  #o#", "# ##w", " ##w "},
    {"   # ", "  #o#", "  ###", "w##w "},
    {"  w w", "  #o#", " ####", "####w"},
    {"#    ", "# #o#", "# ##w", " ### "},
};
// The first has the legs apart, the second together. DrawRunner picks by index, so the order
// matters.
const Sprite strides[] = {{"#   #"}, {" ##  "}};
const Sprite slider = {"   #o#", "#####w"};
const Sprite star = {"# w #", " w#w ", "w#o#w", " w#w ", "# w #"};
const Sprite box = {"###", "#w#", "###"};
const Sprite spinning[] = {{" # ", "#w#", " # "}, {"# #", " w ", "# #"}};

Point ToPoint(Vector2D v) { return {NOX::FixedMath::ToDouble(v.X), NOX::FixedMath::ToDouble(v.Y)}; }
Rgb ColorOf(const PlayerEntity& runner) { return runnerColors[runner.PlayerIndex]; }

// A hash of the place instead of a random number, so that a pebble stays where it is on the track
// while the view moves. About one pixel in sixty has one. Unsigned numbers let the products wrap
// around without harm.
bool HasPebble(uint32_t x, uint32_t y) { return ((x * 73856093 ^ y * 19349663) * 2654435761u >> 16) % 60 == 0; }

// The part of the cells that shows the track from the side.
class SideView {
public:
    // Rounding to whole pixels makes the ground and its pebbles shift together. With 80 columns
    // and a centre at X 100, _left is 200 - 40 = 160, so X(100) gives column 40, the middle. The
    // last two members are computed from the lines of the view, so _top and _bottom must stay
    // declared before them.
    SideView(Cells& cells, Point centre)
        : _cells(cells),
          _top(2 * RowsAbove),
          _bottom(2 * (cells.Rows - RowsBelow)),
          _left(std::round(centre.X * PixelsPerUnit) - cells.Columns / 2),
          _ceiling(std::round(centre.Y * PixelsPerUnit) + (_top + _bottom) / 2) {}

    void Background(const Scenery& scenery) {
        for (int x = 0; x < _cells.Columns; ++x) {
            // The hills move at a quarter of the track's speed, which makes them look far away.
            const double far = x + _left / 4;
            // Two waves of different length swing the ridge up to 5 lines around the middle of the
            // view.
            const double ridge = (_top + _bottom) / 2 + 3 * std::sin(far / 13) + 2 * std::sin(far / 5.5);
            for (int y = _top; y < _bottom; ++y) Pixel(x, y, y < ridge ? scenery.sky : scenery.hills);
        }
    }

    // Below an edge that runs leftwards the ground is solid, down to the next one that runs rightwards.
    void Ground(const TerrainChunk& chunk, const Scenery& scenery) {
        for (int x = 0; x < _cells.Columns; ++x) {
            const auto edges = EdgesAt(chunk.points, chunk.closed, TrackX(x));
            for (size_t i = 0; i < edges.size(); ++i) {
                // The edges come from the highest to the lowest, so the next one in the list is
                // the underside of this ground. Without a next one the ground reaches the bottom
                // of the view.
                if (!edges[i].leftwards) continue;
                const int surface = Y(edges[i].height);
                const int end = i + 1 < edges.size() ? Y(edges[i + 1].height) : _bottom;
                for (int y = std::max(surface, _top); y < end; ++y) {
                    // Adding _left and taking off _ceiling turns the screen pixel into one fixed
                    // to the track, as HasPebble needs.
                    const bool pebble = HasPebble(x + static_cast<int>(_left), y - static_cast<int>(_ceiling));
                    Pixel(x, y, y < surface + 2 ? scenery.grass : Mix(scenery.soil, White, pebble ? 0.3 : 0));
                }
            }
        }
    }

    // Fills each column from the highest edge to the lowest, so hollows in between are filled too.
    // The shift moves the outline without copying its points.
    void Shape(const std::vector<Vector2D>& outline, Point shift, Rgb color) {
        for (int x = 0; x < _cells.Columns; ++x) {
            const auto edges = EdgesAt(outline, true, TrackX(x) - shift.X);
            if (edges.empty()) continue;
            const int end = Y(edges.back().height + shift.Y);
            // Starting no lower than end - 1 keeps a thin platform at least one pixel thick, even
            // if both edges fall on the same line.
            for (int y = std::min(Y(edges.front().height + shift.Y), end - 1); y < end; ++y) Pixel(x, y, color);
        }
    }

    void Chequers(double trackX) {
        for (int y = _top; y < _bottom; ++y) {
            for (const int step : {0, 1, 2}) Pixel(X(trackX) + step, y, (y + step) % 2 ? White : Night);
        }
    }

    // Its lowest line stands on the point.
    void Put(const Sprite& sprite, Point foot, Rgb color) {
        int y = Y(foot.Y) - static_cast<int>(sprite.size());
        for (const std::string_view line : sprite) {
            int x = X(foot.X) - static_cast<int>(line.size()) / 2;
            for (const char dot : line) {
                if (dot != ' ') Pixel(x, y, dot == '#' ? color : dot == 'w' ? White : Night);
                ++x;
            }
            ++y;
        }
    }

    void Ring(Point centre, double radius, Rgb color) {
        // The angle shrinks with the radius so that each step covers 0.2 units, or 0.4 pixels, and
        // the ring has no gaps. The radius must be above 0; 6.3 is just over a full turn.
        for (double angle = 0; angle < 6.3; angle += 0.2 / radius) {
            Pixel(X(centre.X + radius * std::cos(angle)), Y(centre.Y + radius * std::sin(angle)), color);
        }
    }

private:
    struct Edge {
        double height;
        bool leftwards;
    };
    // Where an outline crosses the vertical at x, the highest first.
    static std::vector<Edge> EdgesAt(const std::vector<Vector2D>& outline, bool closed, double x) {
        std::vector<Edge> edges;
        // An open outline leaves out the edge from its last point back to the first.
        for (size_t i = 0; i + !closed < outline.size(); ++i) {
            const Point a = ToPoint(outline[i]), b = ToPoint(outline[(i + 1) % outline.size()]);
            // Counting a point that lies on the vertical to one side makes two edges that meet
            // there count properly. A vertical edge has both ends on the same side and is skipped,
            // so the division is never by zero.
            if ((a.X <= x) != (b.X <= x)) edges.push_back({std::lerp(a.Y, b.Y, (x - a.X) / (b.X - a.X)), b.X < a.X});
        }
        std::ranges::sort(edges, std::greater(), &Edge::height);
        return edges;
    }

    // Rounds down and not towards zero, or things just left of the view would land in column 0.
    int X(double trackX) const { return static_cast<int>(std::floor(trackX * PixelsPerUnit - _left)); }
    // Track heights grow upwards but pixel lines grow downwards, hence the minus.
    int Y(double trackY) const { return static_cast<int>(std::lround(_ceiling - trackY * PixelsPerUnit)); }
    // The half aims at the middle of the pixel column.
    double TrackX(int x) const { return (x + 0.5 + _left) / PixelsPerUnit; }
    // Keeps the drawing out of the head and foot rows. Columns outside the picture are dropped by
    // Cells.
    void Pixel(int x, int y, Rgb color) {
        if (y >= _top && y < _bottom) _cells.SetPixel(x, y, color);
    }

    Cells& _cells;
    const int _top, _bottom;       // the pixel lines of the view
    const double _left, _ceiling;  // where pixel (0, 0) lies on the track, in pixels
};

// Nothing for what a runner can't see.
std::optional<Rgb> ColorOf(const GameplayEntity& object, int frame) {
    // The first match wins, so the order matters: a sensor that teleports, kills or slams gets its
    // colour before the test that hides other sensors. What kills by crushing passes on to the
    // later tests.
    const TerrainChunk& data = object.GetData();
    if (data.Type == ChunkType::SpeedPad) return Gold;
    if (data.Type == ChunkType::Mushroom) return 0xff0000;
    if (data.Type == ChunkType::Jelly) return 0x00d787;
    if (data.teleport != Vector2D::Zero) return 0xaf5fff;
    if (data.kill && !data.Crush) return 0x870000;
    if (data.slam) return 0x00afaf;
    if (data.IsSensor()) return {};
    if (!data.FadeAway) return 0x5f5f5f;
    // Fading objects are left out while gone, and are paler in the states between solid and gone.
    const auto fading = GameplayEntity::IsFading(object.GetGameplayState(0), frame, data.FadeOutTime,
                                                 data.RespawningTime, data.TimeToRespawn);
    if (fading.status == GameplayEntity::FadeStatus::Gone) return {};
    return fading.status == GameplayEntity::FadeStatus::Solid ? 0xaf875f : 0xd7d7af;
}

void DrawPowerup(SideView& view, const PowerupEntity& powerup, const QelmSession& session) {
    const PlayerEntity* owner = session.GetPlayer(powerup.GetOwnerId());
    const PowerupConfig* config = powerup.GetPowerupConfig();
    if (!owner || !config || !powerup.IsAlive(0) || config->ConfigType != PowerupConfigType::PowerUp) return;
    const Point place = ToPoint(powerup.GetPosition(0));
    const int age = session.GetFrameCounter() - powerup.GetFrameCreated();
    if (config->IsThrowable()) {
        // Turns every two frames. Put draws upwards from a foot, so the place is lowered by 0.7
        // units to have the three lines about centred on it.
        view.Put(spinning[age / 2 % 2], {place.X, place.Y - 0.7}, Mix(ColorOf(*owner), Night, 0.4));
    } else if (config->ParentEntityId > 0) {  // a blast or a field
        // The ring grows by 0.2 units a frame, from 0.5 to 3.3, and starts again after 15 frames.
        view.Ring(place, 0.5 + age % 15 * 0.2, age % 2 ? White : ColorOf(*owner));
    }
}

void DrawRunner(SideView& view, const PlayerEntity& runner, int frame) {
    const PlayerState& state = runner.GetPlayerState(0);
    // The position is the middle of the body, so its radius is taken off to get to the ground.
    const Point foot = ToPoint(state.BodyState.Position - Vector2D(Fixed(0), PlayerEntity::Radius));
    const Rgb color = PlayerEntity::IsInStealth(state) ? Mix(ColorOf(runner), White, 0.7) : ColorOf(runner);
    // Returns at once, so a dead runner shows neither a ring nor a body.
    if (PlayerEntity::IsDead(state)) return view.Put(frame / 3 % 2 ? star : spinning[1], foot, color);
    if (state.InvulnerabilityState.Active) view.Ring({foot.X, foot.Y + 1.2}, 2, 0x00ffff);
    if (state.ClimbState.Sliding) return view.Put(slider, foot, color);
    const bool running = state.GroundUnder && state.BodyState.Velocity.X > NOX::FixedMath::One;
    // A runner's legs change every three frames. Otherwise GroundUnder is the index: together when
    // standing, apart in the air.
    view.Put(strides[running ? frame / 3 % 2 : state.GroundUnder], foot, color);
    // One pixel higher, to leave the lowest line to the legs.
    view.Put(bodies[runner.PlayerIndex], {foot.X, foot.Y + 1 / PixelsPerUnit}, color);
}

// Later things cover earlier ones. The view is passed by value, but its copies refer to the same
// cells.
void DrawTrack(SideView view, const BotRace& race) {
    const QelmSession& session = race.Session();
    const MapHeader* header = session.GetConfig().GetMapHeader(session.GetMapId());
    // The remainder keeps a theme beyond the table within it; a map without a header gets the
    // first scenery.
    const Scenery& scenery = sceneries[(header ? static_cast<size_t>(header->theme) : 0) % std::size(sceneries)];
    const int frame = session.GetFrameCounter();

    view.Background(scenery);
    view.Chequers(ToPoint(session.FinishLinePos).X);
    for (const TerrainChunk& chunk : session.GetConfig().GetMap(session.GetMapId()).Terrains)
        view.Ground(chunk, scenery);
    for (const GameplayEntity* object : session.GameplayEntities) {
        // The points lie where the map has them, around the centre; the shift is how far the
        // object is from there now. It is zero for one that hasn't moved.
        const Point shift = ToPoint(object->GetPosition(0) - object->GetData().center);
        if (const auto color = ColorOf(*object, frame)) view.Shape(object->GetData().points, shift, *color);
    }
    for (const PowerupBoxEntity* gift : session.PowerupBoxes) {
        const Point place = ToPoint(gift->GetPosition(0));
        view.Put(box, {place.X, place.Y - 0.7}, frame / 8 % 2 ? 0xffaf00 : 0xff8700);
    }
    for (Entity* entity : session.GetAllEntities()) {
        if (const PowerupEntity* powerup = entity->AsPowerup()) DrawPowerup(view, *powerup, session);
    }
    const auto standing = race.Standing();
    // From last to first, so that the leader is painted on top.
    for (auto runner = standing.rbegin(); runner != standing.rend(); ++runner) DrawRunner(view, **runner, frame);
}

void DrawHead(Cells& cells, const BotRace& race) {
    const int frames = race.FramesSinceStart();
    // Rounds up to whole groups of 30 frames: -90 gives 119 / 30 = 3, and -1 still gives 1, so the
    // countdown doesn't show 0.
    const std::string clock = frames < 0 ? Format("{0} ...", (29 - frames) / 30) : SecondsText(frames);
    cells.Write(1, 0, race.Title(), White);
    cells.Write(cells.Columns - 1 - static_cast<int>(clock.size()), 0, clock, Gold);

    // At least 1, since a negative length would become a huge count in the string below.
    const int length = std::max(cells.Columns - 3, 1);
    cells.Write(1, 1, std::string(length, '-') + "|", Grey);
    const double start = ToPoint(race.Session().PlayerSpawnPos).X, finish = ToPoint(race.Session().FinishLinePos).X;
    const auto standing = race.Standing();
    for (auto runner = standing.rbegin(); runner != standing.rend(); ++runner) {
        // The clamp keeps a runner behind the start or past the finish on the bar. With 80 columns
        // the length is 77: halfway is column 1 + 38 = 39, and the finish is column 78, where the
        // "|" stands.
        const double done = std::clamp((ToPoint((*runner)->GetPosition(0)).X - start) / (finish - start), 0.0, 1.0);
        const int column = 1 + static_cast<int>(done * length);
        for (const int y : {2, 3}) cells.SetPixel(column, y, ColorOf(**runner));
        cells.Write(column, 1, (*runner)->Name.substr(0, 1), White);
    }
}

void DrawFoot(Cells& cells, const BotRace& race) {
    constexpr int remarksColumn = 42;
    int row = cells.Rows - RowsBelow;
    for (const PlayerEntity* runner : race.Standing()) {
        const PlayerState& state = runner->GetPlayerState(0);
        cells.Write(1, row, Utils::OrdinalIndicator::ToOrdinal(state.RacePosition), Grey);
        cells.Write(5, row, runner->Name, Mix(ColorOf(*runner), White, 0.3));
        cells.Write(16, row++,
                    state.FinishedRace ? SecondsText(state.FinishFrame) : race.NameOf(state.InventoryState.PowerupID),
                    state.FinishedRace ? Gold : White);
    }
    const auto& remarks = race.Remarks();
    // The row is now just past the last runner, and the remarks climb from there, the newest at
    // the bottom. They rely on as many runners as RowsBelow to fill the same rows.
    for (size_t back = 1; back <= std::min<size_t>(RowsBelow, remarks.size()); ++back) {
        const BotRace::Remark& remark = remarks[remarks.size() - back];
        const bool fresh = race.FramesSinceStart() - remark.Frame < 60;
        cells.Write(remarksColumn, --row, remark.Text,
                    fresh ? Mix(runnerColors[remark.RunnerIndex], White, 0.4) : Grey);
    }
}

// The best placed runner who still races stands right of the middle, so that those who chase it show too.
Point PlaceToWatch(const BotRace& race, int columns) {
    // Once all have finished, the last in the standing is watched. The standing must not be empty.
    const auto standing = race.Standing();
    const auto racing = std::ranges::find_if(standing, [](auto* runner) { return !runner->HasFinishedRace(0); });
    const Point place = ToPoint((racing == standing.end() ? standing.back() : *racing)->GetPosition(0));
    // With 80 columns the centre lies 3.2 units behind the runner, and 2.5 units above, which
    // leaves more room over the track than under it.
    return {place.X - 0.08 * columns / PixelsPerUnit, place.Y + 2.5};
}

}  // namespace

Cells RaceStrip::Draw(const BotRace& race, int columns, int rows) {
    const Point goal = PlaceToWatch(race, columns);
    // The first frame has no centre yet and starts right at its goal. Later ones cover 12% of the
    // remaining way along the track and 8% of the height: a goal 10 units ahead moves the view by
    // 1.2.
    const Point from = _centre.value_or(goal);
    _centre = {std::lerp(from.X, goal.X, 0.12), std::lerp(from.Y, goal.Y, 0.08)};

    Cells cells(columns, rows, Night);
    DrawTrack(SideView(cells, *_centre), race);
    DrawHead(cells, race);
    DrawFoot(cells, race);
    return cells;
}

}  // namespace Vantrell::Play
