/*
 * Keeps two facts about the player's account: who signed in last, and whether that sign-in has
 * been invalidated. Both must be right for IsValid, which guards the player's data, the
 * achievements and the code for registration. Authenticate and GetServerAuthTokenWhenInvalid both
 * go through SignIn, but only the second clears the invalidation. Failures of the service's tasks
 * become empty values through OutcomeOf, so callers see a missing result and not an exception.
 */
#include "app/services/game_service.h"

#include "foundation/log.h"
#include "platform/frame/world_state.h"

namespace Vantrell::Game {

namespace {

Core::Log::Logger& serviceLog = Core::Log::Loggers::GameServices;

// Result throws when the task has failed, which gives nothing here. A Task<> has a Value as well,
// so has_value tells success from failure even where there is no data.
template <class T>
std::optional<typename Task<T>::Value> OutcomeOf(const Task<T>& ended) {
    try {
        return ended.Result();
    } catch (const std::exception&) {
        return {};
    }
}

}  // namespace

GameService& GameService::Instance() {
    // The optional puts off the constructor, and its log line, until somebody first asks for the
    // service.
    auto& service = InWorld<std::optional<GameService>>();
    return service ? *service : service.emplace();
}

GameService::GameService() { serviceLog.Info("Google Play Games: Initiate()"); }

void GameService::SignIn(std::function<void()> then) {
    Current<GameAccounts>().SignIn().Then([this, then](const Task<GameAccounts::Player>& signIn) {
        // A failed sign-in clears the player of an earlier one. _invalidated is left as it was.
        _localPlayer = OutcomeOf(signIn);
        serviceLog.Info("Google Play Games: Authenticate(), success: {0}", _localPlayer.has_value());
        then();
    });
}

void GameService::Authenticate(Callback onSuccess, Callback onFailure) {
    SignIn([this, onSuccess, onFailure] {
        // An empty stored id means there is nothing to compare. With "A" stored and "B" signed in,
        // the account is invalidated, yet onSuccess runs below, as that choice looks only at
        // _localPlayer. SetStoredBackEndPlayerId must therefore come before the sign-in ends.
        if (_localPlayer && !_storedBackEndValue.empty() && _storedBackEndValue != _localPlayer->Id) {
            serviceLog.Info("Google Play Games: Back End id {0} does not match local: {1}", _storedBackEndValue,
                            _localPlayer->Id);
            Invalidate();
        }
        if (const Callback& callback = _localPlayer ? onSuccess : onFailure) callback();
    });
}

void GameService::GetIdForServerLogin(CodeCallback onSuccess, Callback onFailure) {
    Current<GameAccounts>().GetServerAuthCode().Then([onSuccess, onFailure](const Task<std::string>& answer) {
        const std::string code = OutcomeOf(answer).value_or("");
        // A failed request and an empty code are treated alike, so onSuccess never gets an empty
        // one.
        if (code.empty()) return onFailure ? onFailure() : void();
        serviceLog.Info("Google Play Games: received a server authorisation code");
        if (onSuccess) onSuccess(code);
    });
}

void GameService::GetIdForRegistration(std::function<void(std::optional<std::string>)> callback) {
    if (!IsValid()) return callback({});
    GetIdForServerLogin(callback, [callback] { callback({}); });
}

void GameService::GetServerAuthTokenWhenInvalid(CodeCallback onSuccess, Callback onFailure) {
    SignIn([this, onSuccess, onFailure] {
        if (!_localPlayer) {
            serviceLog.Error("Google Play Games: Auth failed in GetServerAuthTokenWhenInvalid");
            return onFailure ? onFailure() : void();
        }
        // Cleared before the code is asked for, so the account stays valid even if that request
        // fails.
        _invalidated = false;
        GetIdForServerLogin(onSuccess, onFailure);
    });
}

bool GameService::RequireValid(std::string_view attempt) const {
    if (!IsValid()) serviceLog.Error("Google Play Games: Tried {0} while invalid", attempt);
    return IsValid();
}

std::string GameService::GetPlayerId() const { return RequireValid("Getting GetPlayerId") ? _localPlayer->Id : ""; }
std::string GameService::GetUsername() const { return RequireValid("Getting Username") ? _localPlayer->Name : ""; }

void GameService::UnlockAchievement(const std::string& achievementId) {
    if (!RequireValid("UnlockAchievement")) return;
    Current<GameAccounts>().ReportAchievement(achievementId, 100).Then([achievementId](const Task<>& report) {
        serviceLog.Info("Google Play Games: UnlockAchievement({0}), success: {1}", achievementId,
                        OutcomeOf(report).has_value());
    });
}

void GameService::SetAchievementProgression(const std::string& achievementId, float progression) {
    if (!RequireValid("SetAchievementProgression")) return;
    // The service counts in percent: 0.25 is reported as 25. The outcome isn't awaited, so the
    // line below logs what was sent and not whether it arrived.
    Current<GameAccounts>().ReportAchievement(achievementId, progression * 100);
    serviceLog.Info("Google Play Games: SetProgression({0}), value: {1}", achievementId, progression * 100);
}

void GameService::ShowAchievements() {
    serviceLog.Info("Google Play Games: ShowAchievements()");
    if (RequireValid("ShowAchievements")) Current<GameAccounts>().ShowAchievements();
}

void GameService::Invalidate() {
    serviceLog.Info("Google Play Games: Invalidate()");
    // _localPlayer stays, so ToString can still say who it was.
    _invalidated = true;
}

void GameService::Logout() {
    if (!IsValid()) return;
    Current<GameAccounts>().SignOut();
    Invalidate();
}

void GameService::OnResumed() {
    if (IsValid() && !Current<GameAccounts>().IsSignedIn()) Invalidate();
}

std::string GameService::ToString() const {
    const GameAccounts::Player player = _localPlayer.value_or(GameAccounts::Player());
    return Format("Google Play Games Status: Username {0}, PlayerId {1}, Authenticated: {2}, Invalidated {3}",
                  player.Name, player.Id, _localPlayer.has_value(), _invalidated);
}

}  // namespace Vantrell::Game
