// The frames of the settings and of the credits, whose content is in their scenes, and the button that ends an account.
#include "app/online/social_server.h"
#include "app/screens/modal_dialogue.h"
#include "model/messages/account.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

class Settings final : public BaseScene {
public:
    static const ObjectType<Settings> Type;

    Scene GetScene() const override { return Scene::Settings; }
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }
    bool FullScreenBlocker() const override { return false; }
};
const ObjectType<Settings> Settings::Type{"Settings", BaseScene::Type};

class Credits final : public BaseScene {
public:
    static const ObjectType<Credits> Type;
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }
};
const ObjectType<Credits> Credits::Type{"Credits", BaseScene::Type};

class DeleteAccountButton final : public Component {
public:
    static const ObjectType<DeleteAccountButton> Type;

    // "No" is on the cancel button, which the back key presses.
    void BUTTON_DeleteAccount() {
        ModalDialogue::Show(
            "SETTINGS/SCHEDULED_DELETION_CONFIRMATION_HEADER", "SETTINGS/SCHEDULED_DELETION_CONFIRMATION_BODY", {},
            ModalDialogue::Option("MISC/NO"),
            ModalDialogue::Option("MISC/YES", [] { SocialServer::Instance().SendRequest(ScheduleDeletionRequest()); }));
    }
};
const ObjectType<DeleteAccountButton> DeleteAccountButton::Type{
    "DeleteAccountButton", Operation<&DeleteAccountButton::BUTTON_DeleteAccount>()};

}  // namespace Vantrell::Game
