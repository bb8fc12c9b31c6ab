/*
 * Runs the search as a chain of asynchronous steps. Begin subscribes to the server's answers and
 * asks the game service to authenticate; success leads to a login request, refusal to a
 * registration. _step names what is awaited, and both the timer and the callbacks depend on it, so
 * it has to be set before a callback is wrapped by InThisStep. The server's answers come through
 * OnSuccess and OnError instead, whatever the step. A dead end puts the step to Player and shows a
 * dialogue, whose options lead back into the chain, and the first successful answer ends it with
 * OnFound.
 */
#include "ui/account/start/account_search.h"

#include "app/online/social_server.h"
#include "app/screens/modal_dialogue.h"
#include "app/services/analytic_call.h"
#include "app/services/game_service.h"
#include "foundation/plain_log.h"
#include "foundation/services/device.h"
#include "model/messages/authentication.h"
#include "model/messages/sign_in.h"
#include "model/storage.h"
#include "platform/device/application.h"
#include "platform/objects/object_fields.h"
#include "ui/account/start/loading.h"

namespace Vantrell::Game {

namespace {

using Option = ModalDialogue::Option;

}  // namespace

const ObjectType<AccountSearch> AccountSearch::Type{
    "AccountSearch",
    Field<&AccountSearch::_networkWaitTimeout>(),
    Field<&AccountSearch::_gameServiceTimeout>(),
};

template <class Callback>
auto AccountSearch::InThisStep(Callback callback) {
    // The step is copied when the callback is wrapped, not when it runs. One wrapped in
    // Step::GameService does nothing once OnTimeout has moved the search to Player, so a slow game
    // service can't start a login behind the open dialogue. The Ref is tested first because the
    // search may be destroyed by then.
    return [search = Ref(this), step = _step, callback](const auto&... values) {
        if (search && search->_step == step) callback(values...);
    };
}

void AccountSearch::Begin(std::string username) {
    _username = std::move(username);
    // Subscribed before anything is sent, so that no answer is missed.
    _answers = {SocialServer::OnNetworkSuccessEvent.Subscribe<&AccountSearch::OnSuccess>(this),
                SocialServer::OnNetworkErrorEvent.Subscribe<&AccountSearch::OnError>(this)};
    SignInToGameService();
}

// Starts the clock afresh at each call, even within the same step. The old timer is killed first,
// or it would still fire OnTimeout during the new wait.
void AccountSearch::WaitIn(Step step, float progress, float seconds) {
    _step = step;
    OnProgress.Raise(progress);
    _timeout.Kill();
    _timeout = CallAfter(*this, seconds, [this] { OnTimeout(); });
}

void AccountSearch::SignInToGameService() {
    // An invalidated service isn't asked at all. A retry from the dialogue comes through here
    // again and meets the same test.
    if (GameService::Instance().IsInvalidated()) {
        BaseAnalyticCall::LogEvent("game_service_invalidated_on_startup");
        return OfferAnotherLogin();
    }
    WaitIn(Step::GameService, 0.15f, _gameServiceTimeout);
    // A refusal registers a new account without asking the player; only an invalidated or silent
    // service, or a missing login id, brings up the dialogue.
    GameService::Instance().Authenticate(InThisStep([this] { LogInWithGameService(); }),
                                         InThisStep([this] { Register(); }));
}

void AccountSearch::LogInWithGameService() {
    BaseAnalyticCall::LogEvent("try_logging_in_with_game_service");
    // Authentication and login each get the whole time: with the default of 20 seconds, the two
    // together may take up to 40.
    WaitIn(Step::GameService, 0.2f, _gameServiceTimeout);
    const auto post = [](const std::string& code) {
        SocialServer::Instance().PostSecureRequest(LoginWithGoogleGamesRequest{
            code, Storage::DeviceUniqueIdentifier(), std::string(Current<Application>().PlatformName())});
    };
    GameService::Instance().GetIdForServerLogin(InThisStep(post), InThisStep([this] { OfferAnotherLogin(); }));
}

void AccountSearch::Register() {
    // Written and saved before the request goes out. Loading::Begin writes 1 only where the key is
    // missing, so this 0 still stands in the next run if the game ends in between.
    WritePreference(Loading::OnboardingStateKey, 0);
    Current<Preferences>().SaveAndWait();  // the game may end before it hears of its account
    BaseAnalyticCall::LogEvent("create_new_user");
    WaitIn(Step::Registration, 0.3f, _networkWaitTimeout);
    GameService::Instance().GetIdForRegistration(InThisStep([this](const std::optional<std::string>& code) {
        // The first wait covers the game service's code, this one the server's answer, so a slow
        // code takes no time from the request. The code is optional and is passed on as it came,
        // with or without a value.
        WaitIn(Step::Registration, 0.3f, _networkWaitTimeout);
        Application& device = Current<Application>();
        SocialServer::Instance().PostSecureRequest(RegisterRequest{.Username = _username,
                                                                   .DeviceId = Storage::DeviceUniqueIdentifier(),
                                                                   .Language = device.SystemLanguage(),
                                                                   .Architecture = device.ProcessorType(),
                                                                   .Model = device.DeviceModel(),
                                                                   .Platform = std::string(device.PlatformName()),
                                                                   .Version = Current<Device>().AppVersion(),
                                                                   .GooglePlayServerAuthToken = code});
    }));
}

// Answers

void AccountSearch::OnSuccess(const Request*, const Response& response) {
    // Every successful answer of the server arrives here, so those of other kinds must leave the
    // step and the timer alone.
    if (response.As<RegisterResponse>()) {
        _hasRegistered = true;
        BaseAnalyticCall::LogEvent("create_user_success");
    } else if (response.As<LoginWithGoogleGamesResponse>()) {
        BaseAnalyticCall::LogEvent("login_game_service_success");
        BaseAnalyticCall::LogEvent("login_google_games_success");
    } else {
        return;
    }
    // The exchange makes the end happen once: if a late login and a registration both succeed, the
    // second finds Done and OnFound isn't raised again.
    const Step before = std::exchange(_step, Step::Done);
    if (before == Step::Done) return;
    if (before == Step::Player) ModalDialogue::ForceHide();  // the answer was only late
    _timeout.Kill();
    OnFound.Raise();
}

void AccountSearch::OnError(const Request*, const Response& response) {
    if (response.As<LoginWithGoogleGamesResponse>()) {
        BaseAnalyticCall::LogEvent("login_game_service_failure");
        BaseAnalyticCall::LogEvent("login_google_games_failure", "errorMessage", ToText(response.ErrorCode));
        // Only a login that is still awaited turns into a registration. If the player is already
        // being asked, the failure is just logged and the choice stays with them.
        if (_step == Step::GameService) Register();
    } else if (response.As<RegisterResponse>()) {
        BaseAnalyticCall::LogEvent("create_user_failure");  // the timeout still comes, and has a dialogue
    }
}

// Dead ends

void AccountSearch::OnTimeout() {
    if (_step == Step::Registration) {
        // Set before InThisStep is called below, or the retry would be bound to Registration and
        // do nothing when it is pressed.
        _step = Step::Player;
        // A registration whose answer was lost has left an account that can be found.
        return OfferAnotherConnection(InThisStep([this] { SignInToGameService(); }));
    }
    // The timer runs only in GameService and Registration, so what gets here was waiting for the
    // game service or for the login.
    Core::Log::WriteLine(Core::Log::Severity::Warning,
                         Format("Logging in to our backend with Game service timed out: Asking if user wants to try "
                                "again. Platform: {0}",
                                Current<Application>().PlatformName()));
    BaseAnalyticCall::LogEvent("game_service_login_timeout");
    OfferAnotherLogin();
}

void AccountSearch::OfferAnotherLogin() {
    BaseAnalyticCall::LogEvent("game_service_login_failed");
    // The step changes before the options are wrapped, which ties them to this dialogue. The timer
    // is killed because the player may take any time to choose.
    _step = Step::Player;
    _timeout.Kill();
    ModalDialogue::Show("SETTINGS/GAME_SERVICE_LOGIN_TIMEOUT_HEADER", "SETTINGS/GAME_SERVICE_LOGIN_TIMEOUT_BODY",
                        Option("MISC/RETRY", InThisStep([this] {
                                   BaseAnalyticCall::LogEvent("game_service_retry");
                                   SignInToGameService();
                               })),
                        Option("MISC/CREATE_NEW", InThisStep([this] { Register(); })));
}

void OfferAnotherConnection(std::function<void()> retry) {
    BaseAnalyticCall::LogEvent("network_timeout");
    // Reconnecting is switched off before the connection is cut, so that the cut itself doesn't
    // bring it back. The option allows it again before it calls retry, which needs the server.
    SocialServer::Instance().SetShouldReconnect(false);
    SocialServer::Instance().Disconnect();
    ModalDialogue::Show("SETTINGS/LOGIN_TIMEOUT_HEADER", "SETTINGS/LOGIN_TIMEOUT_BODY",
                        Option("MISC/RETRY", [retry = std::move(retry)] {
                            SocialServer::Instance().SetShouldReconnect(true);
                            retry();
                        }));
}

}  // namespace Vantrell::Game
