// Quick chat: a button that unfolds a few faces. The chosen one appears over the player's runner, and for those of the
// same party on their screens too.
#include "model/social/quick_chat.h"

#include "app/party/party_module.h"
#include "model/account/game_settings.h"
#include "model/account/player_account.h"
#include "model/storage.h"
#include "platform/canvas/canvas.h"
#include "platform/objects/object_fields.h"
#include "platform/touch/touch_input.h"
#include "race/driver/game_controller.h"
#include "race/hud/indicators.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

// Both ways to a bubble end in CreateChatIndicator: Say for the player's own choice, at once and
// without the server, and Hear for what party members send.
class ChatButton final : public Component {
public:
    static const ObjectType<ChatButton> Type;

private:
    void OnCreate() override {
        // A child's place gives the number that is also sent to the party, so reordering the
        // children changes what others see. Each callback takes its own copy, as id goes on
        // counting.
        for (int id = 1; const SceneObject* button : _buttonContainer->GetChildren()) {
            button->GetComponentInChildren<Image>(Inactive::Include)->SetSprite(IndicatorManager::GetChatSprite(id));
            button->GetComponent<QelmButton>()->OnPointerUpCallback.Add([this, id] { Say(id); });
            ++id;
        }
        _messages = PartyModule::OnReceivePartyServerMessageEvent.Subscribe<&ChatButton::Hear>(this);
    }

    void OnFrame() override {
        const GameController* race = GameController::Instance();
        // Say relies on a running session, so the button goes away with the race.
        if (!race || race->HasLocalPlayerFinished(true)) return GetObject()->SetActive(false);
        for (const Touch& touch : TouchInput::Get().GetTouches()) {
            const bool isKey = touch.Id < InputEvent::Mouse;  // who plays by keys runs on while choosing
            // Only a new touch outside this object's rectangle folds the faces up. One on a face
            // must leave them open, as they answer when the pointer is released.
            if (touch.IsNew && !isKey && !GetScreenRect(GetTransform()).Contains(touch.Position))
                _buttonContainer->SetActive(false);
        }
    }

    void OnClick() { _buttonContainer->SetActive(!_buttonContainer->IsActiveSelf()); }

    void Say(int messageId) {
        _buttonContainer->SetActive(false);
        Player* own = Player::GetPlayer(GameController::GetSession()->LocalPlayerId);
        IndicatorManager::Instance()->CreateChatIndicator(*own, messageId);
        // Outside a party the face stays on this screen.
        if (PartyModule::InParty()) PartyModule::Instance().SendChatMessage(QuickChat::Write(messageId));
    }

    void Hear(const PartyModule::Message& message) {
        const auto face =
            message.has_chatmessage() ? QuickChat::Read(message.chatmessage().messagetext()) : std::nullopt;
        // Opting out silences others only; Say doesn't ask for it.
        if (!face || Storage::Account->GetAccountSetting(AccountSetting::ChatOptOut)) return;
        for (Player* runner : Player::GetPlayersList()) {
            const bool speaks = runner->GetPlayerEntity()->PlayerId == message.chatmessage().playerid();
            // The own runner is passed over, since Say has already shown its bubble. A speaker who
            // isn't in this race finds no runner and gets none.
            if (speaks && !runner->IsLocalPlayer()) IndicatorManager::Instance()->CreateChatIndicator(*runner, *face);
        }
    }

    Ref<SceneObject> _buttonContainer;  // its children are the messages 1, 2, 3 and so on
    Subscription _messages;
};

const ObjectType<ChatButton> ChatButton::Type{
    "ChatButton",
    Required<&ChatButton::_buttonContainer>(),
    Operation<&ChatButton::OnClick>(),
};

}  // namespace Vantrell::Game
