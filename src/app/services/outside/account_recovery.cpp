/*
 * Asks the player to confirm an account recovery and, on acceptance, sends the code to the social
 * server.
 */
#include "app/services/outside/account_recovery.h"

#include "app/online/social_server.h"
#include "app/screens/modal_dialogue.h"
#include "app/services/singularity.h"
#include "model/messages/sign_in.h"

namespace Vantrell::Game {

// The button's closure holds its own copy of the code, since the dialogue is answered after this
// call has returned.
void AccountRecovery::Load(const std::string& recoveryCode) {
    ModalDialogue::Load("SETTINGS/ACCOUNT_RECOVERY_HEADER", "SETTINGS/ACCOUNT_RECOVERY_BODY",
                        ModalDialogue::Option("MISC/OK", [recoveryCode] { OnAccept(recoveryCode); }),
                        ModalDialogue::Option("MISC/CANCEL", Singularity::ShutdownRestart));
}

void AccountRecovery::OnAccept(const std::string& recoveryCode) {
    SocialServer::Instance().PostSecureRequest(AccountRecoveryRequest{recoveryCode}, [] {
        ModalDialogue::Load("MISC/ERROR_HEADER", "SETTINGS/RESTART_TRY_AGAIN_BODY",
                            ModalDialogue::Option("MISC/OK", Singularity::ShutdownRestart));
    });
}

}  // namespace Vantrell::Game
