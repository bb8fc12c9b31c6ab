#include "app/online/question.h"

#include "app/online/social_server.h"
#include "net/entrypoint/sequence_map.h"

namespace Vantrell::Game {

void Question::Ask(Request request) {
    SocialServer& server = SocialServer::Instance();
    _losses = SocialServer::OnRequestLost.Subscribe([&server, request](const Request& lost) {
        if (AskForTheSame(lost, request) && !server.IsOnItsWay(request)) server.QueueRequest(request);
    });
    server.IsConnectedAndAuthenticated() ? server.SendRequest(std::move(request))
                                         : server.QueueRequest(std::move(request));
}

}  // namespace Vantrell::Game
