// What lets a scene file make a screen without code of its own, and fit its parts to the other screens.
#pragma once

#include <vector>

#include "app/screens/base_scene.h"
#include "foundation/event.h"

namespace Vantrell::Game {

//   {"component": "GenericScene", "_scene": "Credits", "_fullScreenBlocker": true, "_overlay": true}
class GenericScene final : public BaseScene {
public:
    static const ObjectType<GenericScene> Type;

    Scene GetScene() const override { return _scene; }
    int DrawOrderPriority() const override { return _overlay ? DrawPriority::Overlay : DrawPriority::Default; }
    bool FullScreenBlocker() const override { return _fullScreenBlocker; }

private:
    Scene _scene = Scene::Unknown;
    bool _fullScreenBlocker = false;
    bool _overlay = false;
};

// Its object is active exactly while none of these screens is open.
class DeactivateIfSceneActive final : public Component {
public:
    static const ObjectType<DeactivateIfSceneActive> Type;

private:
    void OnCreate() override;
    void OnDestroy() override;
    void Apply();

    std::vector<Scene> _scenesDeactivating;
    Subscription _loaded, _unloaded;
};

// Gives the canvas on its object the main camera, which may lie in another scene.
class ForceSetCanvasCamera final : public Component {
public:
    static const ObjectType<ForceSetCanvasCamera> Type;

private:
    void OnCreate() override;
};

}  // namespace Vantrell::Game
