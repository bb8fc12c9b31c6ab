// Links the account to the device's game service, and closes when that has succeeded or failed.
#pragma once

#include "app/screens/base_scene.h"
#include "foundation/event.h"

namespace Vantrell::Game {

class ConnectGameService final : public BaseScene {
public:
    static const ObjectType<ConnectGameService> Type;

    static void Load();
    static inline Event<> OnLinked;  // a linked account may have rewards waiting from other games

    Scene GetScene() const override { return Scene::ConnectGameService; }
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }

private:
    void OnStart() override;
    void SuccessCallback(const Request* request, const Response& response) override;
    void ErrorCallback(const Request* request, const Response& response) override;
    void Fail();
};

}  // namespace Vantrell::Game
