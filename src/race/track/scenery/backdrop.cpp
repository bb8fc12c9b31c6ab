/*
 * Builds the distant scenery anew from the rectangle that the camera sees. Compose first updates
 * the way travelled, on which GetOrigin rests, then goes through the layers from far to near and
 * adds the things of a layer before its land. Positions along a layer are counted from its origin,
 * so the same wave carries both the ridge and what stands on it.
 */
#include "race/track/scenery/backdrop.h"

#include <algorithm>

#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {

// A camera step of this length or more is a jump and doesn't move the land.
constexpr float shortestLeap = 25;
constexpr float landFadesOver = 2.5f;  // below the deepest valley, from its first colour to its last
constexpr float columnsInAWave = 28;

}  // namespace

const ObjectType<Backdrop> Backdrop::Type{"Backdrop", SceneryRenderer::Type, Required<&Backdrop::_layers>()};

// Two waves whose lengths never agree.
float Backdrop::Layer::GetWaveAt(float x) const {
    const float angle = x / WaveLength * 360 * DegreesToRadians;
    // The weights add up to 1, so the wave stays within WaveHeight above and below the line.
    // Compose and AddLand rely on that bound.
    return WaveHeight * (0.6f * std::sin(angle) + 0.4f * std::sin(angle * 0.43f + WaveLength));
}

void Backdrop::KeepSprites() {
    for (const Layer& layer : _layers) {
        for (const Scatter& things : layer.Things) Keep(things);
    }
}

Vector2 Backdrop::GetOrigin(const Layer& layer, Rect seen) const {
    // From there on the land hardly moves, or a deep valley would lose its sky.
    constexpr float mostClimbed = 16, shareBeyond = 0.1f;
    const float climbed = seen.Center().Y - GetWorldPosition().Y;
    const float capped = std::clamp(climbed, -mostClimbed, mostClimbed);
    // Beyond 16 units a tenth still counts: a climb of 36 gives 16 + 0.1 * 20 = 18.
    const Vector2 way(_travelled, std::lerp(capped, climbed, shareBeyond));
    const auto drifted = static_cast<float>(layer.Drift * (FrameTime::Now().SinceLaunch - _beginning));
    return seen.Center() - way * layer.Pace + Vector2(layer.Shift - drifted, layer.Height);
}

void Backdrop::Compose(Rect seen) {
    const float step = seen.Center().X - _lastCameraX.value_or(0);
    // The first call takes over the camera's X as it is. Later, 100 to 102 adds 2, while 102 to 20
    // adds nothing; the position is stored either way, so the next step is measured from 20.
    if (!_lastCameraX || std::abs(step) < shortestLeap) _travelled += step;
    _lastCameraX = seen.Center().X;

    for (auto layer = _layers.begin(); layer != _layers.end(); ++layer) {
        const Vector2 origin = GetOrigin(*layer, seen);
        for (const Scatter& things : layer->Things) {
            things.ForEach(seen.Min.X - origin.X, seen.Max().X - origin.X, [&](const Scatter::Item& thing) {
                AddSprite(thing, origin + Vector2(thing.X, layer->GetWaveAt(thing.X) + thing.Lift), things.Haze);
            });
        }
        if (layer->Land.IsEmpty() || layer->WaveLength <= 0) continue;
        // Nearer land covers all below its deepest possible valley, so this layer needn't be drawn
        // under the highest of those lines.
        float hiddenBelow = seen.Min.Y;
        for (const Layer& nearer : std::span(layer + 1, _layers.end())) {
            if (!nearer.Land.IsEmpty())
                hiddenBelow = std::max(hiddenBelow, GetOrigin(nearer, seen).Y - nearer.WaveHeight);
        }
        AddLand(*layer, origin, seen, hiddenBelow);
    }
}

void Backdrop::AddLand(const Layer& layer, Vector2 origin, Rect seen, float hiddenBelow) {
    const float crest = origin.Y + layer.WaveHeight, plain = origin.Y - layer.WaveHeight - landFadesOver;
    // With the line at 10 and waves of 2, the valley is at 8 and the last colour at 5.5. Hidden
    // below 7, the columns end at 7; hidden below 0, they end at 5.5 and the rectangle further
    // down fills the rest.
    const float foot = std::max(plain, std::min(hiddenBelow, origin.Y - layer.WaveHeight));
    const auto corner = [&](float x, float y) { return Corner{{x, y}, layer.Land.At((crest - y) / (crest - plain))}; };
    const float width = layer.WaveLength / columnsInAWave;
    const auto forEachColumn = [&](auto add) {
        const auto ridgeAt = [&](float x) { return corner(origin.X + x, origin.Y + layer.GetWaveAt(x)); };
        // Starts at a whole column, so the ridge is sampled at the same places of the land while
        // the camera moves, and its outline doesn't waver.
        for (float column = std::floor((seen.Min.X - origin.X) / width); origin.X + column * width < seen.Max().X;
             ++column)
            add(ridgeAt(column * width), ridgeAt((column + 1) * width));
    };

    forEachColumn([&](Corner left, Corner right) {
        AddSolid({corner(left.Place.X, foot), corner(right.Place.X, foot), right, left});
    });
    if (hiddenBelow < foot) {
        const float left = seen.Min.X, right = seen.Max().X;
        AddSolid({corner(left, hiddenBelow), corner(right, hiddenBelow), corner(right, foot), corner(left, foot)});
    }
    // A fringe that fades over a pixel smooths the ridge.
    const auto faded = [&](Corner at) {
        return Corner{at.Place + Vector2(0, GetPixelSize() * 1.3f), at.Tint.WithAlpha(0)};
    };
    forEachColumn([&](Corner left, Corner right) { AddTranslucent({left, right, faded(right), faded(left)}); });
}

}  // namespace Vantrell::Game
