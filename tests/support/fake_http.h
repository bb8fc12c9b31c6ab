// The web while this lives. Requests wait until the test ends them, the oldest first.
#pragma once

#include <deque>

#include "foundation/services/http.h"

namespace Vantrell {

// Send files a request in the public list and its callbacks in a private queue, in the same order.
// Answer and Fail both go through Finish, which completes the front of that queue. With nothing
// waiting, they and Progress throw std::out_of_range.
class FakeHttp : public Http {
public:
    void Send(HttpRequest request, OnFinished onFinished, OnProgress onProgress) override {
        Requests.push_back(std::move(request));
        _waiting.push_back({std::move(onFinished), std::move(onProgress)});
    }

    bool IsWaiting() const { return !_waiting.empty(); }
    void Progress(float share) {
        if (_waiting.at(0).onProgress) _waiting.at(0).onProgress(share);
    }
    void Answer(int status, std::string body = {}) { Finish({{}, status, std::move(body)}); }
    void Fail(std::string transportError) { Finish({std::move(transportError), 0, {}}); }

    std::vector<HttpRequest> Requests;  // all that were sent

private:
    struct Waiting {
        OnFinished onFinished;
        OnProgress onProgress;
    };

    void Finish(HttpResponse response) {
        // The callback is moved out and its entry removed before it runs, so a callback that sends
        // again adds to a queue without the finished request.
        const OnFinished onFinished = std::move(_waiting.at(0).onFinished);
        _waiting.pop_front();
        onFinished(std::move(response));
    }

    std::deque<Waiting> _waiting;
    Use<Http> _use{*this};
};

}  // namespace Vantrell
