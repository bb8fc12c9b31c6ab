/*
 * Runs a download as a small state machine that moves only inside Update. Update starts an attempt
 * once its time has come, and the request's callbacks leave progress and response in the shared
 * Attempt for Update to pick up. A good response is installed and ends the download. A failed
 * attempt goes to RetryAfter, which either sets the time of the next one or ends the download with
 * onFailure.
 */
#include "model/config/config_download.h"

#include "foundation/time/clock.h"
#include "model/config/config.h"
#include "model/config/config_bundle.h"
#include "model/config/network_config.h"

namespace Vantrell::Game {

using Core::Log::Loggers;

namespace {

constexpr TimeSpan betweenAttempts = TimeSpan::FromSeconds(1);
constexpr TimeSpan forTheNetworkToReturn = TimeSpan::FromSeconds(3);
constexpr std::chrono::minutes longestAttempt{2};  // a server that stalls must not hold the loading screen for ever

}  // namespace

ConfigDownload Config::DownloadConfigZip(std::string configHash, std::function<void(float)> onDownloadUpdate,
                                         std::function<void()> onSuccess, std::function<void()> onFailure) {
    return {std::move(configHash), std::move(onDownloadUpdate), std::move(onSuccess), std::move(onFailure)};
}

ConfigDownload::ConfigDownload(std::string configHash, std::function<void(float)> onDownloadUpdate,
                               std::function<void()> onSuccess, std::function<void()> onFailure)
    : _configHash(std::move(configHash)),
      _onDownloadUpdate(std::move(onDownloadUpdate)),
      _onSuccess(std::move(onSuccess)),
      _onFailure(std::move(onFailure)) {}

bool ConfigDownload::Update() {
    // _nextAttemptAt begins at the lowest value, so the first Update starts an attempt without
    // waiting.
    if (!_hasEnded && !_attempt && Current<Clock>().Steady() >= _nextAttemptAt) StartAttempt();
    if (_attempt && _attempt->response) {
        // The exchange empties _attempt so that a later Update can start the next one. The pointer
        // it returns keeps the response alive until EndAttempt is done.
        EndAttempt(*std::exchange(_attempt, nullptr)->response);
    } else if (_attempt && _onDownloadUpdate) {
        _onDownloadUpdate(_attempt->progress);
    }
    return !_hasEnded;
}

void ConfigDownload::StartAttempt() {
    if (!IsSafeConfigHash(_configHash)) {
        Loggers::Config.Error("Download Config Zip Error: the server's hash can't name a file: {0}", _configHash);
        // Ends at once, whatever attempts are left, since the same hash would fail each time.
        return End(_onFailure);
    }
    // Counted at the start, so the log of the first failure says 2 attempts left.
    --_attemptsLeft;
    _attempt = std::make_shared<Attempt>();
    Current<Http>().Get(
        NetworkConfig::Instance().BundleUrl(_configHash),
        [attempt = _attempt](HttpResponse response) { attempt->response = std::move(response); },
        [attempt = _attempt](float progress) { attempt->progress = progress; }, longestAttempt);
}

void ConfigDownload::EndAttempt(const HttpResponse& response) {
    if (!response.TransportError.empty()) {
        Loggers::Config.Error("Download Config Zip Error: {0} attempts left {1}", response.TransportError,
                              _attemptsLeft);
        // Waits 3 + 1 = 4 seconds, against 1 second after a bad status or a failed installation.
        return RetryAfter(forTheNetworkToReturn + betweenAttempts);
    }
    if (!response.IsOk()) {
        Loggers::Config.Error("Download Config Zip Error, Response Code: {0} attempts left {1}", response.Status,
                              _attemptsLeft);
        return RetryAfter(betweenAttempts);
    }
    try {
        // A bundle that can't be installed costs an attempt and is fetched anew. onSuccess is
        // called outside the try, so an exception of its own doesn't lead to another download.
        InstallConfigBundle(_configHash, response.Body);
    } catch (const std::exception& error) {
        Loggers::Config.Error("DownloadConfigZip Exception: {0} attempts left {1}", error, _attemptsLeft);
        return RetryAfter(betweenAttempts);
    }
    End(_onSuccess);
}

void ConfigDownload::RetryAfter(TimeSpan wait) {
    if (_attemptsLeft == 0) return End(_onFailure);
    _nextAttemptAt = Current<Clock>().Steady() + wait;
}

void ConfigDownload::End(const std::function<void()>& tell) {
    // Set before the call, so that an Update from within the callback finds the download ended and
    // calls nothing twice.
    _hasEnded = true;
    if (tell) tell();
}

}  // namespace Vantrell::Game
