// Fetches and installs the bundle of a configuration, in up to three attempts. Its owner moves it on once a frame:
//   ConfigDownload download = Config::DownloadConfigZip(hash, ShowProgress, OnSuccess, OnFailure);
//   co_await Until([&] { return !download.Update(); });
// Exactly one of onSuccess and onFailure is called, unless the download is dropped before. Each function may be empty.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "foundation/services/http.h"
#include "foundation/time/date_time.h"

namespace Vantrell::Game {

class ConfigDownload {
public:
    ConfigDownload(std::string configHash, std::function<void(float)> onDownloadUpdate, std::function<void()> onSuccess,
                   std::function<void()> onFailure);

    bool Update();  // false once it has ended

private:
    // Shared with the request, which may outlive the download.
    struct Attempt {
        float progress = 0;
        std::optional<HttpResponse> response;
    };

    void StartAttempt();
    void EndAttempt(const HttpResponse& response);
    void RetryAfter(TimeSpan wait);
    void End(const std::function<void()>& tell);

    std::string _configHash;
    std::function<void(float)> _onDownloadUpdate;
    std::function<void()> _onSuccess;
    std::function<void()> _onFailure;

    int _attemptsLeft = 3;
    std::shared_ptr<Attempt> _attempt;             // null between two
    TimeSpan _nextAttemptAt = TimeSpan::MinValue;  // on the steady clock
    bool _hasEnded = false;
};

}  // namespace Vantrell::Game
