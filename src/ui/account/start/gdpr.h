// Asks for the consent to process the player's data. Until it is given, nothing leaves the device.
#pragma once

#include "app/screens/base_scene.h"

namespace Vantrell::Game {

class Gdpr final : public BaseScene {
public:
    static const ObjectType<Gdpr> Type;

    static void Load();
    void Accept();
    void Reject();  // quits

    Scene GetScene() const override { return Scene::Gdpr; }
    int DrawOrderPriority() const override { return DrawPriority::ModalDialogue; }
    bool FullScreenBlocker() const override { return false; }
};

}  // namespace Vantrell::Game
