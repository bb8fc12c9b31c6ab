// Requests to web servers. A request starts at once and ends later, on the main thread, always exactly once:
//   Current<Http>().Get(url, [](HttpResponse response) { if (response.IsOk()) ... });
// A server that answers at all gives a status, also 404 or 500; a transport error means that no whole answer came.
#pragma once

#include <chrono>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "foundation/services/service.h"

namespace Vantrell {

using HttpHeaders = std::vector<std::pair<std::string, std::string>>;

struct HttpRequest {
    enum class Verb { Get, Post };

    Verb Method = Verb::Get;
    std::string Url;
    HttpHeaders Headers;  // beside these, only Host and Content-Length are sent; never Expect
    std::string Body;
    std::chrono::seconds Timeout{0};    // for all of it; 0 leaves it to the platform
    size_t LargestResponse = 64 << 20;  // in bytes; a longer body is a transport error
};

struct HttpResponse {
    bool IsOk() const { return TransportError.empty() && Status == 200; }

    std::string TransportError;  // no such host, a refused certificate, a cut connection, a time-out; else empty
    int Status = 0;
    std::string Body;
};

class Http {
public:
    using OnFinished = std::function<void(HttpResponse)>;
    using OnProgress = std::function<void(float)>;  // the share of the body that has come, from 0 to 1

    virtual ~Http() = default;

    // Called on the main thread, where both functions run too. Only onProgress may be empty.
    virtual void Send(HttpRequest request, OnFinished onFinished, OnProgress onProgress) = 0;

    void Get(std::string url, OnFinished onFinished, OnProgress onProgress = {}, std::chrono::seconds timeout = {});
    void Post(std::string url, HttpHeaders headers, std::string body, std::chrono::seconds timeout,
              OnFinished onFinished);

    // Ends each request with the transport error "unavailable".
    static Http& Default();
};

}  // namespace Vantrell
