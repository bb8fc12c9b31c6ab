// The screen of a race: its driver, camera, controls and displays. It is opened before the track, and shows nothing
// until that is there too.
#pragma once

#include "app/screens/base_scene.h"

namespace Vantrell::Game {

class InGame final : public BaseScene {
public:
    static const ObjectType<InGame> Type;

    static void Create();                  // unless it is open, or being opened
    static void LoadLocalRace(int mapId);  // without a server, in place of all screens

    Scene GetScene() const override { return Scene::InGame; }
    bool FullScreenBlocker() const override { return false; }
};

}  // namespace Vantrell::Game
