// Takes the running client back to the loading screen, for another account, another configuration or another language.
// The model and the connection begin anew; what the device remembers stays.
#pragma once

#include "app/screens/base_scene.h"
#include "platform/frame/routine.h"

namespace Vantrell::Game {

class SoftRestart final : public BaseScene {
public:
    static const ObjectType<SoftRestart> Type;

    static void Load();

    Scene GetScene() const override { return Scene::SoftRestart; }

private:
    void OnStart() override;
    Routine Restart();

    int _framesToDelayBy = 5;
};

}  // namespace Vantrell::Game
