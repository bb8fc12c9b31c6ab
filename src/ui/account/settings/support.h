// The player's support code, to copy, and the way to the help centre.
#pragma once

#include "app/screens/base_scene.h"
#include "platform/text/text.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

class Support final : public BaseScene {
public:
    static const ObjectType<Support> Type;

    static void Load();
    // Bound to a button in the scene's data; the button is disabled while there is no code.
    void CopySupportCode();

    Scene GetScene() const override { return Scene::Support; }
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }
    bool FullScreenBlocker() const override { return false; }

private:
    void OnStart() override;
    void ErrorCallback(const Request* request, const Response& response) override;
    void UpdateCode(const std::string& code);

    Ref<Text> _code;
    // Visible while a code is awaited; hidden once it comes or the request fails.
    Ref<SceneObject> _waiting;
    Ref<QelmButton> _copyButton;
    // Keeps UpdateCode listening to the account, from OnStart on.
    Subscription _codes;
};

}  // namespace Vantrell::Game
