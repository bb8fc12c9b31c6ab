#include "ui/account/start/loading.h"

#include <cmath>

#include "app/audio/audio_pool.h"
#include "app/audio/music.h"
#include "app/online/authentication.h"
#include "app/online/social_server.h"
#include "app/online/social_server_module.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "app/services/analytic_call.h"
#include "app/services/game_service.h"
#include "app/services/mobile_start.h"
#include "app/services/outside/dynamic_link.h"
#include "app/services/outside/notifications.h"
#include "app/services/singularity.h"
#include "app/services/videos/ad_interface.h"
#include "foundation/plain_log.h"
#include "foundation/services/device.h"
#include "foundation/text/local_numbers.h"
#include "foundation/text/terms.h"
#include "model/account/player_account.h"
#include "model/config/application_config.h"
#include "model/config/config.h"
#include "model/config/config_download.h"
#include "model/items/inventory.h"
#include "model/messages/error_codes.h"
#include "model/remote_config.h"
#include "model/storage.h"
#include "platform/device/application.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "ui/account/start/gdpr.h"
#include "ui/account/start/soft_restart.h"

namespace Vantrell::Game {

namespace {

using Core::Log::Loggers;
using Option = ModalDialogue::Option;

// It is asked for once in a run, even if the preferences are wiped meanwhile.
struct ConsentStatus {
    bool isSettled = false;
};

// True in the frame in which it runs out.
bool CountDown(float& secondsLeft) {
    if (secondsLeft <= 0) return false;
    secondsLeft -= FrameTime::Now().Step;
    return secondsLeft <= 0;
}

// So that a device which is signed in as somebody else notices.
void StartGameServiceSilently(const AuthenticationResponse& account) {
    if (account.GooglePlayerId.empty() || !Current<GameAccounts>().IsAvailable()) return;
    GameService& service = GameService::Instance();
    if (service.IsInvalidated()) {
        return Loggers::GameServices.Info(
            "Got authentication response, but the service has been previously invalidated, do not start game network");
    }
    service.SetStoredBackEndPlayerId(account.GooglePlayerId);
    Loggers::GameServices.Info("Starting Game Services because back end says we have a key");  // it opens the account
    service.Authenticate();
}

void PreloadResources() {
    ModalDialogue::PrewarmModalDialoguePrefab();
    if (!QelmAudioPooler::GetAudioSourcePooler()) return;
    QelmAudioMapper::Singleton()->GetByTag(QelmMusicController::MainThemeTag)->PrepareClips();
}

void DropOutdatedBadges() {
    Storage::Inventory->GetPendingItemNotifications().RemoveAll(
        [](const NotificationStatus& badge) { return !Inventory::ShouldAddNotificationForItem(badge.ItemId); });
    Storage::Inventory->SaveToPlayerPrefs();
}

}  // namespace

const ObjectType<Loading> Loading::Type{
    "Loading",
    BaseScene::Type,
    Field<&Loading::_progressBar>(),
    Field<&Loading::_networkWaitTimeout>(),
    Field<&Loading::_gameServiceTimeout>(),
    Field<&Loading::_remoteConfigTimeout>(),
};

template <class Callback>
auto Loading::InThisStep(Callback callback) {
    return [screen = Ref(this), step = _step, callback](const auto&... values) {
        if (screen && screen->_step == step) callback(values...);
    };
}

void Loading::Load(bool additive) { SceneManager::Load(Scene::Loading, additive, false); }
void Loading::Quit() { Current<World>().Quit(); }

void Loading::OnCreate() {
    _username = Storage::Account->Username();
    ShowProgress();
}

void Loading::OnStart() { StartRoutine(Begin()); }

void Loading::OnFrame() {
    if (CountDown(_timeToLogIn)) {
        Core::Log::WriteLine(Core::Log::Severity::Warning,
                             Format("Logging in to our backend with Game service timed out: Asking if user wants to "
                                    "try again. Platform: {0}",
                                    Current<Application>().PlatformName()));
        BaseAnalyticCall::LogEvent("game_service_login_timeout");
        OfferAnotherLogin();
    }
    if (CountDown(_timeToConnect)) OfferAnotherConnection();
    ShowProgress();
}

void Loading::ShowProgress() {
    if (!_progressBar) return;
    _progressBar->SetImmediate(_loadingBarFillAmount, _loadingBarFillAmount);
    const std::string percent = LocalPercent(std::lrint(_loadingBarFillAmount * 100));
    if (Text* label = _progressBar->Text()) {
        label->SetText(_loadingBarPrefixLabel.empty()
                           ? percent
                           : Utils::StringUtils::GetTranslatedTerm(_loadingBarPrefixLabel, "PERCENT", percent));
    }
}

// Consent and services

Routine Loading::Begin() {
    co_await Until([] { return !ModalDialogue::IsShowing(); });  // what is wrong with this machine is read first
    SocialServerModule::Instance();
    _loadingBarFillAmount = 0.1f;
    if (ReadPreference<int>("MarkPlayerPrefsForDeletion") == 1) Storage::Delete();
    // Only a registration owes the tutorial, and then until it has taught what matters.
    if (!Storage::Account->HasPlayerId() || !Current<Preferences>().HasKey(OnboardingStateKey))
        WritePreference(OnboardingStateKey, 1);

    if (Current<Application>().Reachability() == NetworkReachability::NotReachable) {
        BaseAnalyticCall::LogEvent("no_internet_available");
        ModalDialogue::Show("SETTINGS/NO_INTERNET_HEADER", "SETTINGS/NO_INTERNET_BODY", {}, Option("MISC/QUIT", Quit));
        co_return;
    }
    Singularity::CreateIfNotAlready();
    if (!Storage::Account->GdprConsent() && !InWorld<ConsentStatus>().isSettled) {
        Gdpr::Load();
        co_await Until([] { return Storage::Account->GdprConsent(); });
    }
    InWorld<ConsentStatus>().isSettled = true;
    if (BaseMobileServices::IsMobileServicesUnavailable()) co_await InitMobileServices();

    const bool hasAccount = Storage::Account->HasPlayerId();
    BaseAnalyticCall::LogEvent(hasAccount ? "old_account_found" : "no_old_account_found");
    if (hasAccount) {
        StartRoutine(RunLoadingSteps());
    } else {
        SignInToGameService();
    }
}

Routine Loading::InitMobileServices() {
    const TaskSource<> started;
    BaseMobileServices::InitMobileServices(
        BaseRemoteConfig::GetDefaultsValues(),
        [started] {
            BaseAnalyticCall::ReportLoggedProblems();
            DynamicLink::Instance().Init();
            if (Storage::Account->HasPlayerId()) BaseAnalyticCall::SetUserId(Storage::Account->PlayerId());
            started.Complete();
        },
        [started] { started.Complete(); });
    co_await Result(started.GetTask());
}

// Coming by an account

void Loading::SignInToGameService() {
    if (GameService::Instance().IsInvalidated()) {
        BaseAnalyticCall::LogEvent("game_service_invalidated_on_startup");
        return OfferAnotherLogin();
    }
    _step = Step::GameServiceLogin;
    _loadingBarFillAmount = 0.15f;
    _timeToLogIn = _gameServiceTimeout;
    GameService::Instance().Authenticate(InThisStep([this] { LogInWithGameService(); }),
                                         InThisStep([this] { Register(); }));
}

void Loading::LogInWithGameService() {
    BaseAnalyticCall::LogEvent("try_logging_in_with_game_service");
    _loadingBarFillAmount = 0.2f;
    _timeToLogIn = _gameServiceTimeout;
    const auto post = [](const std::string& code) {
        SocialServer::Instance().PostSecureRequest(LoginWithGoogleGamesRequest{
            code, Storage::DeviceUniqueIdentifier(), std::string(Current<Application>().PlatformName())});
    };
    GameService::Instance().GetIdForServerLogin(InThisStep(post), InThisStep([this] { OfferAnotherLogin(); }));
}

void Loading::Register() {
    WritePreference(OnboardingStateKey, 0);
    BaseAnalyticCall::LogEvent("create_new_user");
    _step = Step::Registration;
    _loadingBarFillAmount = 0.3f;
    _timeToLogIn = 0;
    _timeToConnect = _networkWaitTimeout;
    GameService::Instance().GetIdForRegistration(InThisStep([this](const std::optional<std::string>& code) {
        _timeToConnect = _networkWaitTimeout;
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

void Loading::SuccessCallback(const Request*, const Response& response) {
    if (const auto* account = response.As<AuthenticationResponse>()) return AcceptAuthentication(*account);
    if (response.As<RegisterResponse>()) {
        _logNewUser = true;
        BaseAnalyticCall::LogEvent("create_user_success");
    } else if (response.As<LoginWithGoogleGamesResponse>()) {
        BaseAnalyticCall::LogEvent("login_game_service_success");
        BaseAnalyticCall::LogEvent("login_google_games_success");
    } else {
        return;
    }
    if (_step == Step::Loading) return;
    if (_step == Step::Player) ModalDialogue::ForceHide();  // the answer was only late
    StartRoutine(RunLoadingSteps());
}

void Loading::ErrorCallback(const Request*, const Response& response) {
    if (response.As<AuthenticationResponse>()) {
        _timeToConnect = 0;
        // Who is banned has been told so, and may only quit.
        if (response.ErrorCode != SocialServerErrorCodes::AuthenticateBanned) {
            response.ErrorCode == ErrorCodes::AccountDamaged
                ? OfferNewPlayer("SETTINGS/BROKEN_ACCOUNT_HEADER", "SETTINGS/BROKEN_ACCOUNT_BODY")
                : OfferNewPlayer("SETTINGS/NO_ACCOUNT_HEADER", "SETTINGS/NO_ACCOUNT_BODY");
        }
    } else if (response.As<LoginWithGoogleGamesResponse>()) {
        BaseAnalyticCall::LogEvent("login_game_service_failure");
        BaseAnalyticCall::LogEvent("login_google_games_failure", "errorMessage", ToText(response.ErrorCode));
        if (_step == Step::GameServiceLogin) Register();
    } else if (response.As<RegisterResponse>()) {
        BaseAnalyticCall::LogEvent("create_user_failure");  // the countdown goes on, and ends in its dialogue
    }
}

void Loading::AcceptAuthentication(const AuthenticationResponse& account) {
    _timeToConnect = 0;
    if (ForcedToUpdate(account)) return;
    StartGameServiceSilently(account);
    _account = account;
    if (_hasAppliedAccount) ApplyAccountData(account);  // the connection was lost, and is back
}

// Dead ends

void Loading::OfferAnotherLogin() {
    BaseAnalyticCall::LogEvent("game_service_login_failed");
    _step = Step::Player;
    _timeToLogIn = 0;
    ModalDialogue::Show("SETTINGS/GAME_SERVICE_LOGIN_TIMEOUT_HEADER", "SETTINGS/GAME_SERVICE_LOGIN_TIMEOUT_BODY",
                        Option("MISC/RETRY", InThisStep([this] {
                                   BaseAnalyticCall::LogEvent("game_service_retry");
                                   SignInToGameService();
                               })),
                        Option("MISC/CREATE_NEW", InThisStep([this] { Register(); })));
}

void Loading::OfferAnotherConnection() {
    BaseAnalyticCall::LogEvent("network_timeout");
    SocialServer::Instance().SetShouldReconnect(false);
    SocialServer::Instance().Disconnect();
    if (_step == Step::Registration) _step = Step::Player;
    ModalDialogue::Show("SETTINGS/LOGIN_TIMEOUT_HEADER", "SETTINGS/LOGIN_TIMEOUT_BODY",
                        Option("MISC/RETRY", InThisStep([this] {
                                   SocialServer::Instance().SetShouldReconnect(true);
                                   // A registration whose answer was lost has left an account that can be found.
                                   if (_step == Step::Player) return SignInToGameService();
                                   _timeToConnect = _networkWaitTimeout;
                                   SocialServer::Instance().Connect();
                               })));
}

void Loading::OfferNewPlayer(const char* headerTerm, const char* reasonTerm) {
    ModalDialogue::Show(headerTerm, reasonTerm, {},
                        Option("MISC/QUIT",
                               [] {
                                   ModalDialogue::ForceHide();
                                   Quit();
                               }),
                        Option("MISC/CREATE_NEW", [] {
                            InWorld<ConsentStatus>().isSettled = false;
                            Storage::Delete();
                            SoftRestart::Load();
                        }));
}

// Loading

Routine Loading::RunLoadingSteps() {
    const auto reach = [this](float share) {
        _loadingBarFillAmount = share;
        return NextFrame();
    };
    _step = Step::Loading;
    _timeToLogIn = 0;
    _timeToConnect = _networkWaitTimeout;
    SocialServerModule::Instance().Initialize();
    co_await reach(0.4f);

    Config::ReloadOrUseShippedFiles();
    Config::QelmConfig();
    co_await reach(0.45f);

    AdInterface::Instance().InitAds();
    PreloadResources();
    co_await reach(0.5f);

    while (!_account) co_await NextFrame();
    co_await UpdateConfiguration();
    co_await reach(0.55f);

    ApplyAccountData(*_account);
    _hasAppliedAccount = true;
    co_await reach(0.6f);

    _loadingBarFillAmount = 0.7f;
    co_await Seconds(0.05f);
    Notifications::Init();
    DropOutdatedBadges();
    co_await reach(0.85f);

    _loadingBarFillAmount = 0.9f;
    co_await Seconds(0.05f);
    co_await reach(0.95f);
    co_await WaitForRemoteConfig();
    Leave();
}

Routine Loading::UpdateConfiguration() {
    ApplicationConfig& config = ApplicationConfig::Instance();
    if (config.FlagDownloadConfig) {
        const float before = _loadingBarFillAmount;
        const std::string hash = config.ServerConfigHash;
        _loadingBarPrefixLabel = "LOADING/DOWNLOADING";
        ConfigDownload download = Config::DownloadConfigZip(
            hash, [this](float share) { _loadingBarFillAmount = share; },
            [hash] { Loggers::Config.Info("Successfully downloaded and unzipped {0}", hash); },
            Config::DeleteDownloadedFiles);
        while (download.Update()) co_await NextFrame();
        config.FlagDownloadConfig = false;
        config.FlagRefreshConfig = true;
        _loadingBarFillAmount = before;
        _loadingBarPrefixLabel.clear();
    }
    if (std::exchange(config.FlagRefreshConfig, false)) Config::ReloadOrUseShippedFiles();
}

Routine Loading::WaitForRemoteConfig() {
    BaseRemoteConfig& remote = BaseRemoteConfig::Instance();
    bool isActivating = false;
    for (float left = _remoteConfigTimeout; remote.RemoteConfigStarted() && !remote.NewConfigReadyAndActivated();) {
        if (left <= 0 || CountDown(left)) break;
        if (remote.NewConfigReady() && !std::exchange(isActivating, true)) remote.ApplyFetchedConfig();
        co_await NextFrame();
    }
}

void Loading::Leave() {
    _loadingBarFillAmount = 1;
    ShowProgress();
    if (QelmRemoteConfig::OnboardingEnabled() == 0 || ReadPreference<int>(OnboardingStateKey) == 1) {
        SceneManager::Load(Scene::MainMenu, LoadMode::Single);
    } else {
        SceneManager::Load(Scene::Onboarding001, LoadMode::Single);
        SceneManager::Load(Scene::InGame_Onboarding);
    }
    if (_logNewUser) BaseAnalyticCall::LogEvent("new_user_ab_test_ready", LogOnce::Yes);
}

}  // namespace Vantrell::Game
