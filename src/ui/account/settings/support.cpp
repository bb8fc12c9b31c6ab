/*
 * Shows the support code that the account holds, and asks the server for one if it holds none. A
 * new code comes back through the account's change event, which leads to UpdateCode, the same
 * method that draws the first state. A lost or refused request only takes away the waiting sign.
 */
#include "ui/account/settings/support.h"

#include "app/online/authentication.h"
#include "app/online/social_server.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "model/account/player_account.h"
#include "model/storage.h"
#include "platform/device/application.h"
#include "platform/objects/object_fields.h"
#include "widgets/popups/float_message.h"

namespace Vantrell::Game {

const ObjectType<Support> Support::Type{
    "Support",
    BaseScene::Type,
    Required<&Support::_code>(),
    Required<&Support::_waiting>(),
    Required<&Support::_copyButton>(),
    Operation<&Support::CopySupportCode>(),
};

void Support::Load() { SceneManager::Load(Scene::Support); }

void Support::OnStart() {
    // Subscribed before the request, so that a code which arrives is shown.
    _codes = Storage::Account->OnSupportCodeChangedEvent.Subscribe<&Support::UpdateCode>(this);
    UpdateCode(Storage::Account->SupportCode());
    if (!Storage::Account->SupportCode().empty()) return;
    SocialServer::Instance().PostSecureRequest(GetSupportCodeRequest{StoredCredentials()}, [screen = Ref(this)] {
        // The request may be given up after the player has left the screen.
        if (!screen) return;
        screen->_waiting->SetActive(false);
        ModalDialogue::Show("MISC/ERROR_HEADER", "SETTINGS/LOGIN_TIMEOUT_BODY");
    });
}

void Support::ErrorCallback(const Request*, const Response& response) {
    // The code stays empty, so the copy button remains disabled.
    if (response.As<GetSupportCodeResponse>()) _waiting->SetActive(false);
}

// Label, waiting sign and button all follow from whether the code is empty, so they cannot
// contradict each other.
void Support::UpdateCode(const std::string& code) {
    _code->SetText(code);
    _waiting->SetActive(code.empty());
    _copyButton->SetIsInteractable(!code.empty());
}

void Support::CopySupportCode() {
    Current<Application>().CopyToClipboard(Storage::Account->SupportCode());
    FloatMessageScene::Load("SUPPORT/COPIED_TO_CLIPBOARD");
}

}  // namespace Vantrell::Game
