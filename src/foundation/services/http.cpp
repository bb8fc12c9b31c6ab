/*
 * Get and Post pack their arguments into an HttpRequest for the virtual Send, so an implementation
 * has to supply only that.
 */
#include "foundation/services/http.h"

#include "foundation/task.h"

namespace Vantrell {

namespace {

class UnavailableHttp : public Http {
public:
    void Send(HttpRequest, OnFinished onFinished, OnProgress) override {
        // Queued, so that onFinished runs after Send has returned; on a thread without a
        // TaskContext it runs right here.
        TaskContext::OfThisThread()([onFinished = std::move(onFinished)] { onFinished({"unavailable", 0, {}}); });
    }
};

}  // namespace

void Http::Get(std::string url, OnFinished onFinished, OnProgress onProgress, std::chrono::seconds timeout) {
    // The values follow the order of HttpRequest's fields; LargestResponse isn't given and keeps
    // its default.
    Send({HttpRequest::Verb::Get, std::move(url), {}, {}, timeout}, std::move(onFinished), std::move(onProgress));
}

void Http::Post(std::string url, HttpHeaders headers, std::string body, std::chrono::seconds timeout,
                OnFinished onFinished) {
    Send({HttpRequest::Verb::Post, std::move(url), std::move(headers), std::move(body), timeout}, std::move(onFinished),
         {});
}

Http& Http::Default() {
    static UnavailableHttp unavailable;
    return unavailable;
}

}  // namespace Vantrell
