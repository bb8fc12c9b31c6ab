/*
 * Gets a code from the device's game service and has the social server register it for this
 * account. OnStart chains the two steps, and the server's answer arrives in SuccessCallback or
 * ErrorCallback. The scene unloads itself on each of these ends.
 */
#include "ui/account/settings/connect_game_service.h"

#include "app/online/authentication.h"
#include "app/online/social_server.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "app/services/analytic_call.h"
#include "app/services/game_service.h"
#include "model/account/player_account.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<ConnectGameService> ConnectGameService::Type{
    "ConnectGameService",
    BaseScene::Type,
};

void ConnectGameService::Load() { SceneManager::Load(Scene::ConnectGameService); }

void ConnectGameService::OnStart() {
    // One handler serves both steps: no code from the service, and a request that was lost. Either
    // may come after the screen has gone, so it holds a Ref and checks it.
    const auto fail = [screen = Ref(this)] {
        if (screen) screen->Fail();
    };
    const auto post = [fail](const std::string& code) {
        SocialServer::Instance().PostSecureRequest(RegisterGameServiceRequest{StoredCredentials(), {}, code}, fail);
    };
    GameService::Instance().GetServerAuthTokenWhenInvalid(post, fail);
}

void ConnectGameService::SuccessCallback(const Request*, const Response& response) {
    const auto* link = response.As<RegisterGameServiceResponse>();
    // Answers to other requests are passed over.
    if (!link) return;
    // The server can answer and still not have registered the account; then the screen closes with
    // the flag unchanged and no event raised.
    if (link->SuccessfulRegistration) {
        BaseAnalyticCall::LogEvent("secure_account_success");
        // Set before OnLinked is raised and before the scene unloads, because GameServiceSwitch
        // reads this flag again when the scene has closed.
        Storage::Account->HasLinkedGoogleId = true;
        OnLinked.Raise();
    }
    SceneManager::Unload(Scene::ConnectGameService);
}

// A refusal by the server closes the screen without the dialogue that Fail shows.
void ConnectGameService::ErrorCallback(const Request*, const Response& response) {
    if (response.As<RegisterGameServiceResponse>()) SceneManager::Unload(Scene::ConnectGameService);
}

void ConnectGameService::Fail() {
    ModalDialogue::Show("SETTINGS/GOOGLE_PLAY_GAMES_ERROR_HEADER", "SETTINGS/GOOGLE_PLAY_GAMES_ERROR_BODY", {}, {},
                        ModalDialogue::DefaultAcceptButton());
    BaseAnalyticCall::LogEvent("secure_account_failed");
    SceneManager::Unload(Scene::ConnectGameService);
}

}  // namespace Vantrell::Game
