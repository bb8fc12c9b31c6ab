// The base of a component that fills a router from one kind of the entry point's answers.
#pragma once

#include "app/online/social_server.h"
#include "ui/common/lists/data_router.h"

namespace Vantrell::Game {

template <class Answer, class Data>
class NetworkedDataRouter : public Component {
public:
    DataRouter<Data> Router;

protected:
    virtual void OnReceivedMatchingResponse(const Answer& response) = 0;

    void OnCreate() override {
        _answers = SocialServer::OnNetworkSuccessEvent.Subscribe([this](const Request*, const Response& response) {
            if (const Answer* answer = response.As<Answer>()) OnReceivedMatchingResponse(*answer);
        });
    }
    void OnDestroy() override { _answers.End(); }

private:
    Subscription _answers;
};

}  // namespace Vantrell::Game
