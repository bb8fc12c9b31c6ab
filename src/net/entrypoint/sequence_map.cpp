#include "net/entrypoint/sequence_map.h"

#include "foundation/time/clock.h"
#include "model/hooks.h"

namespace Vantrell::Game {

void ResponseToRequestSequenceMap::Add(Request& request) {
    request.SequenceNumber = ++_messageSequence;
    _pending.emplace(_messageSequence, PendingRequest{request, Current<Clock>().Steady()});
}

std::optional<Request> ResponseToRequestSequenceMap::TryGetAndRemoveRequest(const Response& response) {
    auto entry = _pending.extract(response.SequenceNumber);
    if (!entry) return {};
    return std::move(entry.mapped().request);
}

std::vector<Request> ResponseToRequestSequenceMap::ClearExpiredMessages() {
    const TimeSpan oldestAllowed = Current<Clock>().Steady() - TimeSpan::FromSeconds(TimeoutDurationInSeconds);
    std::vector<Request> expired;
    // The lowest number is the oldest.
    while (!_pending.empty() && _pending.begin()->second.sentAt < oldestAllowed) {
        expired.push_back(std::move(_pending.extract(_pending.begin()).mapped().request));
        Current<Hooks>().LogEvent(
            "social_request_to_response_timeout",
            {{"m", int64_t{expired.back().RequestType}}, {"timeout", int64_t{TimeoutDurationInSeconds}}});
    }
    return expired;
}

}  // namespace Vantrell::Game
