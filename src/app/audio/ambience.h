// What a track sounds like: a bed that loops from the beginning and, once the countdown is over, the theme's music and
// now and then a single sound. For the forest their tags are "ForestAmbientLooped", "ForestMusic" and "ForestAmbient".
//   GetObject()->AddComponent<QelmAmbientController>()->Begin(theme, [] { return IsCountdownDone(); });
// The music gives way to the main theme; the bed ends with the audio pool's Cleanup.
#pragma once

#include <functional>

#include "app/audio/pooled_source.h"
#include "simulation/config/map_header.h"

namespace Vantrell::Game {

class QelmAmbientController final : public Component {
public:
    static const ObjectType<QelmAmbientController> Type;

    void Begin(Qelm::QelmTheme theme, std::function<bool()> isCountdownDone);
    void StopMusic() { _music.Stop(true); }

private:
    void OnFrame() override;
    Routine Run(std::string theme, std::function<bool()> isCountdownDone);

    // The shortest and the longest wait in seconds, before the first single sound and after each.
    Vector2 _initialDelay{3, 5};
    Vector2 _randomDelay{10, 20};

    PlayingSound _music;
};

}  // namespace Vantrell::Game
