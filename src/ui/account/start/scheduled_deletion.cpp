/*
 * Shows the time left before the account is deleted and lets the player cancel or quit. OnStart
 * takes the seconds from the scene's arguments, so the scene must be opened with them.
 */
#include "ui/account/start/scheduled_deletion.h"

#include "app/online/authentication.h"
#include "app/online/social_server.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/open_screen.h"
#include "app/screens/scene_manager.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<ScheduledDeletion> ScheduledDeletion::Type{
    "ScheduledDeletion",
    BaseScene::Type,
    Required<&ScheduledDeletion::TimeManager>(),
    Operation<&ScheduledDeletion::BUTTON_CancelDeletion>(),
    Operation<&ScheduledDeletion::Quit>(),
};

void ScheduledDeletion::OnStart() {
    TimeManager->SetSecondsRemaining(ArgumentsOf<ScheduledDeletionArguments>().SecondsRemaining);
}

// The request carries the stored credentials, so it speaks for the account this device knows. The
// callback only reports trouble; a successful answer isn't handled here.
void ScheduledDeletion::BUTTON_CancelDeletion() {
    SocialServer::Instance().PostSecureRequest(CancelScheduledDeletionRequest{StoredCredentials()}, [] {
        ModalDialogue::Show("MISC/ERROR_HEADER", "SETTINGS/LOGIN_TIMEOUT_BODY");
    });
}

void ScheduledDeletion::Quit() { Current<World>().Quit(); }

}  // namespace Vantrell::Game
