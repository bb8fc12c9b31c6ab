// The frames of the settings and of the credits, whose content is in their scenes, the animals that star in the game,
// and the button that ends an account.
#include "app/online/social_server.h"
#include "app/screens/modal_dialogue.h"
#include "model/config/config.h"
#include "model/messages/account.h"
#include "platform/canvas/image.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"
#include "simulation/config/avatar_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/player_data/item_terms.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

class Settings final : public BaseScene {
public:
    static const ObjectType<Settings> Type;

    Scene GetScene() const override { return Scene::Settings; }
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }
};
const ObjectType<Settings> Settings::Type{"Settings", BaseScene::Type};

class Credits final : public BaseScene {
public:
    static const ObjectType<Credits> Type;
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }
};
const ObjectType<Credits> Credits::Type{"Credits", BaseScene::Type};

// A star for each animal of the game.
class CreditsCast final : public Component {
public:
    static const ObjectType<CreditsCast> Type;

private:
    void OnStart() override {
        for (const Qelm::AvatarConfig* animal : Config::QelmConfig().Avatars) {
            const SceneObject* star = _star->Clone(GetObject());
            star->GetComponentInChildren<Image>()->SetSprite(QelmSpriteMapper::Instance().GetProductIcon(animal->id));
            star->GetComponentInChildren<LocalizedText>()->SetTerm(NameTermOf(animal->id));
        }
    }

    Ref<SceneObject> _star;  // a template
};
const ObjectType<CreditsCast> CreditsCast::Type{"CreditsCast", Required<&CreditsCast::_star>()};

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
