// Playing one account on two devices: the old one shows a code, and the new one takes it.
#include "app/online/authentication.h"
#include "app/online/social_server.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "app/services/game_service.h"
#include "app/services/game_service_name.h"
#include "model/account/player_account.h"
#include "model/storage.h"
#include "platform/frame/routine.h"
#include "platform/objects/object_fields.h"
#include "platform/touch/text_field.h"
#include "widgets/labels/time_labels.h"

namespace Vantrell::Game {

namespace {

// Counted without the spaces that are shown between the groups.
constexpr size_t RequiredCodeLength = 12;

// It stays open only for an account with exactly one game service.
class LinkDevice final : public BaseScene {
public:
    static const ObjectType<LinkDevice> Type;
    int DrawOrderPriority() const override { return _drawOrder; }

private:
    void OnStart() override {
        const PlayerAccount& account = *Storage::Account;
        // Flags that differ mean exactly one service. Equal flags mean both or none, so below, a
        // linked Apple id alone is enough to tell that both are linked.
        if (account.HasLinkedAppleId != account.HasLinkedGoogleId) return;
        // The screen hides at once, so that it does not show along with the dialogue until it is
        // unloaded. SetDrawOrder has to come after the change, as DrawOrderPriority returns this
        // field.
        _drawOrder = DrawPriority::Hidden;
        SetDrawOrder();
        SceneManager::Unload(Scene::LinkDevice);
        if (account.HasLinkedAppleId)
            return ModalDialogue::Show("LINK_DEVICE/ALREADY_LINKED_HEADER", "LINK_DEVICE/ALREADY_LINKED_BODY");
        ModalDialogue::Show("MISC/ERROR_HEADER", "LINK_DEVICE/SIGN_IN_WITH_SERVICE_FIRST_BODY",
                            ModalDialogue::DefaultAcceptButton(), {}, {}, {},
                            {{"SERVICE", LocalizationUtils::GetGameServiceName()}});
    }

    int _drawOrder = DrawPriority::Overlay;
};
const ObjectType<LinkDevice> LinkDevice::Type{"LinkDevice", BaseScene::Type};

// Asks for a fresh code whenever it is shown.
class LinkOtherDeviceHandler final : public Component {
public:
    static const ObjectType<LinkOtherDeviceHandler> Type;

private:
    void OnEnable() override {
        _codeText->SetText("");
        // Subscribed before the request goes out, so that its answer cannot be missed. The event
        // brings the answers to other requests too, hence the test of the type.
        _answers = SocialServer::OnNetworkSuccessEvent.Subscribe([this](const Request*, const Response& response) {
            if (const auto* link = response.As<StartLinkDeviceResponse>()) Show(*link);
        });
        SocialServer::Instance().PostSecureRequest(StartLinkDeviceRequest{StoredCredentials()}, [] {
            ModalDialogue::Show("MISC/ERROR_HEADER", "SETTINGS/LOGIN_TIMEOUT_BODY");
        });
    }
    // Once hidden, the component takes no more codes; the next showing asks for a new one.
    void OnDisable() override { _answers.End(); }

    void Show(const StartLinkDeviceResponse& link) {
        const std::string& code = link.TokenToDisplay;
        // A code of twelve such as "ABCD1234EFGH" is shown as "ABCD 1234 EFGH". A shorter one is
        // shown as it came, because substr throws when it starts beyond the end.
        _codeText->SetText(code.size() < RequiredCodeLength
                               ? code
                               : Format("{0} {1} {2}", code.substr(0, 4), code.substr(4, 4), code.substr(8, 4)));
        _onCode.Raise();
        _timer->Initialize(link.SecondsRemaining);
        // The wait for an earlier code must end here, or it would raise _onExpired while the new
        // code is still good.
        _expiry.Stop();
        _expiry = StartRoutine(Expire(static_cast<float>(link.SecondsRemaining)));
    }

    Routine Expire(float seconds) {
        co_await Seconds(seconds);
        _onExpired.Raise();
    }

    Ref<Text> _codeText;
    Ref<CountdownTimer> _timer;
    AuthoredEvent<> _onCode, _onExpired;
    RoutineHandle _expiry;
    Subscription _answers;
};
const ObjectType<LinkOtherDeviceHandler> LinkOtherDeviceHandler::Type{
    "LinkOtherDeviceHandler",
    Required<&LinkOtherDeviceHandler::_codeText>(),
    Required<&LinkOtherDeviceHandler::_timer>(),
    Field<&LinkOtherDeviceHandler::_onCode>(),
    Field<&LinkOtherDeviceHandler::_onExpired>(),
};

class SubmitDeviceCodeHandler final : public Component {
public:
    static const ObjectType<SubmitDeviceCodeHandler> Type;

    void OnClick() {
        std::string code = _inputField->GetText();
        // The other device shows the code in groups, so it may be typed with spaces: "ABCD 1234
        // EFGH" has 14 characters and becomes 12.
        std::erase(code, ' ');
        // The field's state doubles as the mark of a request under way: while it is locked, a
        // further click does nothing.
        if (code.size() != RequiredCodeLength || !_inputField->IsInteractable()) return;
        _inputField->SetInteractable(false);
        // Two steps, first the id from the game service and then the request with it. The handlers
        // hold the code and the field instead of this component, which may be gone by the time
        // they run.
        GameService::Instance().GetIdForRegistration(
            [code, field = _inputField](std::optional<std::string> serviceCode) {
                // The request is sent even when the service gave no id.
                CompleteLinkDeviceRequest request{StoredCredentials()};
                request.Token = code;
                request.GoogleRefreshToken = std::move(serviceCode);
                SocialServer::Instance().PostSecureRequest(request, [field] {
                    // A lost request unlocks the field here, and a refused one in _refusals. After
                    // a success it stays locked.
                    if (field) field->SetInteractable(true);
                    ModalDialogue::Show("MISC/ERROR_HEADER", "SETTINGS/LOGIN_TIMEOUT_BODY");
                });
            });
    }

private:
    Ref<TextField> _inputField;
    // Listens from construction on, when the field may not have been filled in yet, hence the
    // check of _inputField.
    Subscription _refusals =
        SocialServer::OnNetworkErrorEvent.Subscribe([this](const Request*, const Response& response) {
            if (response.As<CompleteLinkDeviceResponse>() && _inputField) _inputField->SetInteractable(true);
        });
};
const ObjectType<SubmitDeviceCodeHandler> SubmitDeviceCodeHandler::Type{
    "SubmitDeviceCodeHandler",
    Required<&SubmitDeviceCodeHandler::_inputField>(),
    Operation<&SubmitDeviceCodeHandler::OnClick>(),
};

}  // namespace

}  // namespace Vantrell::Game
