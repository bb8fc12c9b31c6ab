// The distant scenery of a track: layers of rolling land and of things that stand on it or float above it, without end
// to both sides. The farther a layer is, the less it moves. Its object lies at the height at which the race mostly
// runs.
#pragma once

#include "platform/art/gradient.h"
#include "platform/frame/frame_time.h"
#include "race/track/scenery/scenery_renderer.h"

namespace Vantrell::Game {

class Backdrop final : public SceneryRenderer {
public:
    static const ObjectType<Backdrop> Type;

    struct Layer {
        Vector2 Pace;      // how far it passes by for each unit that the camera moves
        float Drift = 0;   // to the left, in units a second
        float Shift = 0;   // to the right
        float Height = 0;  // of its line above the middle of the screen
        float WaveHeight = 0, WaveLength = 30;
        Gradient Land;  // below the line, from the highest crest downwards; none for a layer in the sky
        std::vector<Scatter> Things;

        float GetWaveAt(float x) const;
        static constexpr auto Fields() {
            return FieldList(Field("pace", &Layer::Pace), Field("drift", &Layer::Drift), Field("shift", &Layer::Shift),
                             Field("height", &Layer::Height), Field("waveHeight", &Layer::WaveHeight),
                             Field("waveLength", &Layer::WaveLength), Field("land", &Layer::Land),
                             Field("things", &Layer::Things));
        }
    };

private:
    void KeepSprites() override;
    void Compose(Rect seen) override;
    Vector2 GetOrigin(const Layer& layer, Rect seen) const;
    void AddLand(const Layer& layer, Vector2 origin, Rect seen, float hiddenBelow);

    std::vector<Layer> _layers;  // from far to near
    const double _beginning = FrameTime::Now().SinceLaunch;

    // The way that the camera has come, without its leaps: where the tutorial's track repeats, the land goes on.
    float _travelled = 0;
    std::optional<float> _lastCameraX;
};

}  // namespace Vantrell::Game
