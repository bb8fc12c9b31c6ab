// Privacy, terms and help: pages of the game with text to read, which open from anywhere, also before the consent.
#include "app/screens/base_scene.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

class Notice final : public BaseScene {
public:
    static const ObjectType<Notice> Type;

    Scene GetScene() const override { return Scene::Unknown; }
    int DrawOrderPriority() const override { return DrawPriority::ModalDialogue; }
    bool FullScreenBlocker() const override { return false; }
};

const ObjectType<Notice> Notice::Type{"Notice", BaseScene::Type};

}  // namespace Vantrell::Game
