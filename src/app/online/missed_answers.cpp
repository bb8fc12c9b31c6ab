#include "app/online/missed_answers.h"

#include <map>

#include "app/online/reveals.h"
#include "app/online/social_server.h"
#include "foundation/json/read_json.h"
#include "foundation/log.h"
#include "model/messages/authentication.h"
#include "model/messages/request_maps.h"
#include "platform/frame/world_state.h"

namespace Vantrell::Game {

namespace {

struct MissedAnswers {
    std::map<int, Request> Requests;  // by number
    Subscription Losses = SocialServer::OnRequestLost.Subscribe([this](const Request& lost) {
        if (lost.SequenceNumber && CanBringSomething(lost)) Requests[*lost.SequenceNumber] = lost;
    });
};

}  // namespace

std::optional<std::vector<int>> ListMissedAnswers() {
    std::vector<int> numbers;
    for (const auto& [number, request] : InWorld<MissedAnswers>().Requests) numbers.push_back(number);
    return numbers.empty() ? std::nullopt : std::optional(numbers);
}

void HearMissedAnswers(const AuthenticationResponse& login) {
    auto missed = std::exchange(InWorld<MissedAnswers>().Requests, {});
    for (const RawJson& text : login.MissedAnswers) {
        try {
            const Response answer = RequestMaps::Normal.Parse(text.json);
            if (const auto request = missed.extract(answer.SequenceNumber)) RevealMissed(request.mapped(), answer);
        } catch (const JsonError& error) {
            Core::Log::Loggers::NetworkSocial.Error("Parse error of a missed answer: {0}", error.what());
        }
    }
}

}  // namespace Vantrell::Game
