/*
 * Asks the server for the experiments just to see whether it knows such requests. If the error
 * code is NotImplemented, the player is told in a float message; a reply with another code changes
 * nothing here.
 */
#include "app/diagnostics/testers_mode.h"

#include "app/online/social_server.h"
#include "foundation/json/read_json.h"
#include "model/account/player_account.h"
#include "model/hooks.h"
#include "model/messages/error_codes.h"
#include "model/messages/test_commands.h"
#include "model/storage.h"

namespace Vantrell::Game {

void TestersMode::TellUnlessObeyed() {
    const Request question(RequestTypes::Secure::CheatingGetExperiments,
                           CheatingRequest{Storage::Account->PlayerId(), Storage::Account->AuthToken()});
    const auto read = [](const std::string& text) {
        try {
            // Read as a bare Response, since the error code is enough.
            if (ReadJson<Response>(text, "the reply").ErrorCode == SocialServerErrorCodes::NotImplemented)
                Current<Hooks>().ShowFloatMessage("SETTINGS/SERVER_WITHOUT_TESTERS");
        } catch (const JsonError& error) {
            // Caught here, so that a reply that can't be read ends in the log and doesn't throw
            // out of the callback.
            Core::Log::Loggers::System.Error("Error asking for testers: {0}", error.what());
        }
    };
    SocialServer::Instance().PostSecureText(question.Serialize(Omit::Nothing), read, {});
}

}  // namespace Vantrell::Game
