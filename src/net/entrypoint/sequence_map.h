// The requests that wait for their answers, by the number that each was given when it was sent. No number is given
// twice, so an answer that comes after its time finds nothing. Main thread only.
#pragma once

#include <algorithm>
#include <concepts>
#include <map>
#include <optional>
#include <vector>

#include "foundation/time/date_time.h"
#include "model/messages/message.h"

namespace Vantrell::Game {

class ResponseToRequestSequenceMap {
public:
    static constexpr int TimeoutDurationInSeconds = 90;

    void Add(Request& request);  // and gives it its number
    void ContinueAfter(int number) { _messageSequence = std::max(_messageSequence, number); }  // of an earlier run
    std::optional<Request> TryGetAndRemoveRequest(const Response& response);
    std::vector<Request> ClearExpiredMessages();  // those that it has given up
    std::vector<Request> TakeAll();               // the oldest first
    bool Contains(const Request& request) const;  // one that asks for the same

    // The oldest one of this class that fits; null when there is none.
    template <class Record>
    const Record* FindPendingRequest(std::predicate<const Record&> auto&& fits) const {
        for (const auto& [number, pending] : _pending) {
            const Record* record = pending.request.template As<Record>();
            if (record && fits(*record)) return record;
        }
        return nullptr;
    }

private:
    struct PendingRequest {
        Request request;
        TimeSpan sentAt;  // on the steady clock
    };

    int _messageSequence = 0;
    std::map<int, PendingRequest> _pending;
};

bool AskForTheSame(const Request& one, const Request& other);  // whatever their numbers

}  // namespace Vantrell::Game
