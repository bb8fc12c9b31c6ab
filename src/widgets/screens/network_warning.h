// Covers the main menu while the entry point is out of reach, and closes the screens that were open above it. It opens
// by itself, and goes when the connection is back. After half a minute the player may also quit.
#pragma once

#include "app/screens/base_scene.h"

namespace Vantrell::Game {

class NetworkWarning final : public BaseScene {
public:
    static const ObjectType<NetworkWarning> Type;

    // Asked before an action that needs the entry point. If that is out of reach, the warning may come at once, and
    // where there is no main menu that it could cover, a line says so.
    static bool RequireConnection();

    static double& DontStartBefore();  // in seconds of FrameTime::SinceLaunch
    static bool ShouldLoad();
    static void Load();
    static void Quit();

    Scene GetScene() const override { return Scene::NetworkWarning; }
    int DrawOrderPriority() const override { return DrawPriority::NetworkWarning; }
    bool FullScreenBlocker() const override { return false; }

private:
    void OnFrame() override;
    void OfferToQuit();

    Ref<SceneObject> _notice;  // gives way to the dialogue
    float _secondsOffline = 0;
    bool _offersToQuit = false;
};

}  // namespace Vantrell::Game
