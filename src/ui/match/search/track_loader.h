// Prepares a track behind the menu, and lets it appear once the race's screen is there and the player has had a look at
// the rivals. It lies on an object of its own in the menu's scene; when that goes first, so does the load.
#pragma once

#include <string>

#include "platform/frame/routine.h"
#include "platform/objects/component.h"
#include "platform/scenes/scene_list.h"

namespace Vantrell::Game {

class TrackLoader final : public Component {
public:
    static const ObjectType<TrackLoader> Type;
    static constexpr float LeastSeconds = 2;

    static void LoadMap(int mapId);  // with the race's screen. An unknown map is logged, and nothing is loaded

private:
    Routine LoadScene();
    void OnDestroy() override;

    std::string _filename;
    SceneLoad _load;
};

}  // namespace Vantrell::Game
