/*
 * Keeps each sent request until its response takes it out, its time runs out, or everything is
 * taken at once. The map is ordered by number and numbers only grow, so its front is the request
 * that was added first; expiry and TakeAll both lean on that.
 */
#include "net/entrypoint/sequence_map.h"

#include <algorithm>
#include <utility>

#include "foundation/time/clock.h"
#include "model/hooks.h"

namespace Vantrell::Game {

void ResponseToRequestSequenceMap::Add(Request& request) {
    // The number goes into the caller's object before the copy is stored, so both carry the same
    // one.
    request.SequenceNumber = ++_messageSequence;
    _pending.emplace(_messageSequence, PendingRequest{request, Current<Clock>().Steady()});
}

std::optional<Request> ResponseToRequestSequenceMap::TryGetAndRemoveRequest(const Response& response) {
    auto entry = _pending.extract(response.SequenceNumber);
    if (!entry) return {};
    return std::move(entry.mapped().request);
}

std::vector<Request> ResponseToRequestSequenceMap::ClearExpiredMessages() {
    // The comparison is strict: with 90 seconds, a request sent at second 100 still waits at 190
    // and is given up just after.
    const TimeSpan oldestAllowed = Current<Clock>().Steady() - TimeSpan::FromSeconds(TimeoutDurationInSeconds);
    std::vector<Request> expired;
    // The lowest number is the oldest.
    while (!_pending.empty() && _pending.begin()->second.sentAt < oldestAllowed) {
        expired.push_back(std::move(_pending.extract(_pending.begin()).mapped().request));
        // The entry has left the map by now, so the event reads the request from the list.
        Current<Hooks>().LogEvent(
            "social_request_to_response_timeout",
            {{"m", int64_t{expired.back().RequestType}}, {"timeout", int64_t{TimeoutDurationInSeconds}}});
    }
    return expired;
}

std::vector<Request> ResponseToRequestSequenceMap::TakeAll() {
    std::vector<Request> all;
    for (auto& [number, pending] : std::exchange(_pending, {})) all.push_back(std::move(pending.request));
    return all;
}

bool ResponseToRequestSequenceMap::Contains(const Request& request) const {
    return std::any_of(_pending.begin(), _pending.end(),
                       [&](const auto& entry) { return AskForTheSame(entry.second.request, request); });
}

bool AskForTheSame(const Request& one, const Request& other) {
    return one.RequestType == other.RequestType && one.Body.Write(Omit::Absent) == other.Body.Write(Omit::Absent);
}

}  // namespace Vantrell::Game
