/*
 * Queues a request again whenever it is lost or a login succeeds, for as long as the two
 * subscriptions live.
 */
#include "app/online/question.h"

#include "app/online/social_server.h"
#include "model/messages/authentication.h"
#include "net/entrypoint/sequence_map.h"

namespace Vantrell::Game {

void Question::Ask(Request request) {
    SocialServer& server = SocialServer::Instance();
    const auto askAgain = [&server, request] {
        // A loss and the login after it both lead here; the second finds the request queued
        // already and doesn't double it.
        if (!server.IsOnItsWay(request)) server.QueueRequest(request);
    };
    _losses = SocialServer::OnRequestLost.Subscribe([request, askAgain](const Request& lost) {
        if (AskForTheSame(lost, request)) askAgain();
    });
    _logins = SocialServer::OnNetworkSuccessEvent.Subscribe([askAgain](const Request*, const Response& answer) {
        if (answer.As<AuthenticationResponse>()) askAgain();
    });
    server.IsConnectedAndAuthenticated() ? server.SendRequest(std::move(request))
                                         : server.QueueRequest(std::move(request));
}

}  // namespace Vantrell::Game
