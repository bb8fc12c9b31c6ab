/*
 * Sends one JSON body as a web request and passes the finished response to the success or the
 * failure callback, logging a failure by its status and transport error alone.
 */
#include "net/entrypoint/vant_http_socket.h"

#include "foundation/log.h"

namespace Vantrell::Game {

void VantHttpSocket::Post(Http& web, std::string urlToPost, std::string json,
                          std::function<void(const std::string&)> onSuccess, std::function<void()> onFailure,
                          std::chrono::seconds timeout) {
    // The closure copies both callbacks, because it runs after Post has returned.
    const auto onFinished = [=](const HttpResponse& response) {
        if (response.IsOk()) return onSuccess(response.Body);
        Core::Log::Loggers::NetworkSocial.Warn(
            response.Status == 200 ? "HTTP error: {0}, response code {1}" : "Network error: {0}, response code {1}",
            response.TransportError.empty() ? "refused" : response.TransportError, response.Status);
        if (onFailure) onFailure();
    };
    web.Post(std::move(urlToPost), {{"Content-Type", "application/json"}}, std::move(json), timeout, onFinished);
}

}  // namespace Vantrell::Game
