/*
 * Drives the start of the game as routines that give way between steps, while OnFrame draws
 * whatever share they have left in _loadingBarFillAmount. Begin settles the network, the consent
 * and the services, then starts RunLoadingSteps at once for a known account, or through the
 * account search's OnFound. RunLoadingSteps starts the connection and waits until
 * AcceptAuthentication has stored an account in _account. Then it updates the configuration,
 * applies the account and leaves for the next scene. The order matters: the account is applied
 * only after the configuration is up to date.
 */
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
#include "ui/results/pacing.h"

namespace Vantrell::Game {

namespace {

using Core::Log::Loggers;
using Option = ModalDialogue::Option;

// It is asked for once in a run, even if the preferences are wiped meanwhile.
struct ConsentStatus {
    // Set once Begin is past the consent. OfferNewPlayer clears it, so that the player of a fresh
    // account is asked again.
    bool isSettled = false;
};

// So that a device which is signed in as somebody else notices.
void StartGameServiceSilently(const AuthenticationResponse& account) {
    if (account.GooglePlayerId.empty() || !Current<GameAccounts>().IsAvailable()) return;
    GameService& service = GameService::Instance();
    if (service.IsInvalidated()) {
        return Loggers::GameServices.Info(
            "Got authentication response, but the service has been previously invalidated, do not start game network");
    }
    // Stored before Authenticate is called, so that the id is in place however soon the service
    // answers.
    service.SetStoredBackEndPlayerId(account.GooglePlayerId);
    Loggers::GameServices.Info("Starting Game Services because back end says we have a key");  // it opens the account
    service.Authenticate();
}

void PreloadResources() {
    ModalDialogue::PrewarmModalDialoguePrefab();
    // Without an audio pooler there is nothing to play the main theme, so its clips aren't
    // prepared.
    if (!QelmAudioPooler::GetAudioSourcePooler()) return;
    QelmAudioMapper::Singleton()->GetByTag(QelmMusicController::MainThemeTag)->PrepareClips();
}

// Has to run after ApplyAccountData, since it judges the badges by the inventory. The list is
// saved at once, so that dropped badges don't return in the next run.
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
    Required<&Loading::_accountSearch>(),
    Field<&Loading::_networkWaitTimeout>(),
    Field<&Loading::_remoteConfigTimeout>(),
};

void Loading::Load(bool additive) { SceneManager::Load(Scene::Loading, additive, false); }
void Loading::Quit() { Current<World>().Quit(); }

void Loading::OnCreate() {
    // Read before Begin can call Storage::Delete, so that the account search still gets the old
    // name.
    _username = Storage::Account->Username();
    _searchProgress = _accountSearch->OnProgress.Subscribe([this](float share) { _loadingBarFillAmount = share; });
    // Subscribed here because OnStart runs Begin, which may start the search. A found account
    // takes the same road as one that was there from the start.
    _foundAccounts = _accountSearch->OnFound.Subscribe([this] { StartRoutine(RunLoadingSteps()); });
    ShowProgress();
    QelmAudioPooler::GetAudioSourcePooler();  // so that the very first tap is heard
}

void Loading::ShowProgress() {
    if (!_progressBar) return;
    _progressBar->SetImmediate(_loadingBarFillAmount, _loadingBarFillAmount);
    // Rounded to the nearest percent, not cut: a share of 0.456 shows as 46, not 45.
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
    // The wipe comes before the onboarding key is looked for, so that a key lost with it is
    // written anew as 1.
    if (ReadPreference<int>("MarkPlayerPrefsForDeletion") == 1) Storage::Delete();
    // Only a registration owes the tutorial, also if its answer was missed, and then until it has taught what matters.
    if (!Current<Preferences>().HasKey(OnboardingStateKey)) WritePreference(OnboardingStateKey, 1);

    const auto isOnline = [] { return Current<Application>().Reachability() != NetworkReachability::NotReachable; };
    if (!isOnline()) {
        BaseAnalyticCall::LogEvent("no_internet_available");
        ModalDialogue::Show("SETTINGS/NO_INTERNET_HEADER", "SETTINGS/NO_INTERNET_BODY", {},
                            ModalDialogue::QuitButton());
        // The dialogue offers only to quit; the wait ends by itself when the network is back, and
        // the dialogue is then taken away.
        co_await Until(isOnline);
        ModalDialogue::Unload();
    }
    Singularity::CreateIfNotAlready();
    if (!Storage::Account->GdprConsent() && !InWorld<ConsentStatus>().isSettled) {
        Gdpr::Load();
        // Gdpr::Accept ends this wait. Gdpr::Reject quits the game, so a refusal never gets past
        // it.
        co_await Until([] { return Storage::Account->GdprConsent(); });
    }
    InWorld<ConsentStatus>().isSettled = true;
    if (BaseMobileServices::IsMobileServicesUnavailable()) co_await InitMobileServices();

    const bool hasAccount = Storage::Account->HasPlayerId();
    BaseAnalyticCall::LogEvent(hasAccount ? "old_account_found" : "no_old_account_found");
    if (hasAccount) {
        StartRoutine(RunLoadingSteps());
    } else {
        _accountSearch->Begin(_username);
    }
}

Routine Loading::InitMobileServices() {
    // Both callbacks complete this one task, so a failed start of the services lets the loading go
    // on just as a successful one does.
    const TaskSource<> started;
    BaseMobileServices::InitMobileServices(
        BaseRemoteConfig::GetDefaultsValues(),
        [started] {
            BaseAnalyticCall::ReportLoggedProblems();
            DynamicLink::Instance().Init();
            // A new player has no id yet at this point, so the analytics get one here only for an
            // account known to the device.
            if (Storage::Account->HasPlayerId()) BaseAnalyticCall::SetUserId(Storage::Account->PlayerId());
            started.Complete();
        },
        [started] { started.Complete(); });
    co_await Result(started.GetTask());
}

// Answers

void Loading::SuccessCallback(const Request*, const Response& response) {
    if (const auto* account = response.As<AuthenticationResponse>()) AcceptAuthentication(*account);
}

void Loading::ErrorCallback(const Request*, const Response& response) {
    if (!response.As<AuthenticationResponse>()) return;
    // An error is an answer too. Without this, the timeout would put its own dialogue on top of
    // the one that explains the error.
    _timeout.Kill();
    // These have a dialogue already.
    if (response.ErrorCode == SocialServerErrorCodes::AuthenticateBanned) return;
    if (response.ErrorCode == ErrorCodes::PlayingElsewhere || response.ErrorCode == ErrorCodes::NotSaved) return;
    response.ErrorCode == ErrorCodes::AccountDamaged
        ? OfferNewPlayer("SETTINGS/BROKEN_ACCOUNT_HEADER", "SETTINGS/BROKEN_ACCOUNT_BODY")
        : OfferNewPlayer("SETTINGS/NO_ACCOUNT_HEADER", "SETTINGS/NO_ACCOUNT_BODY");
}

void Loading::AcceptAuthentication(const AuthenticationResponse& account) {
    _timeout.Kill();
    // Returns before _account is set, so at the first sign-in RunLoadingSteps keeps waiting and
    // the game isn't entered.
    if (ForcedToUpdate(account)) return;
    StartGameServiceSilently(account);
    _account = account;
    // During loading the stored account is enough, since RunLoadingSteps applies it in its turn.
    // After that nothing else would, so a later sign-in is applied here.
    if (_hasAppliedAccount) ApplyAccountData(account);  // the connection was lost, and is back
}

void Loading::OfferNewPlayer(const char* headerTerm, const char* reasonTerm) {
    ModalDialogue::Show(headerTerm, reasonTerm, {},
                        ModalDialogue::QuitButton("MISC/QUIT",
                                                  [] {
                                                      ModalDialogue::ForceHide();
                                                      Quit();
                                                  }),
                        Option("MISC/CREATE_NEW", [] {
                            // Cleared along with the data, or Begin would take the consent as
                            // settled after the restart and skip the question.
                            InWorld<ConsentStatus>().isSettled = false;
                            Storage::Delete();
                            SoftRestart::Load();
                        }));
}

// Loading

void Loading::ExpectSignIn() {
    _timeout = CallAfter(*this, _networkWaitTimeout, [this] {
        // The retry starts a new wait before it connects, so that the answer finds a timer to
        // kill. The screen may be gone by then, and the connection is made regardless.
        OfferAnotherConnection([screen = Ref(this)] {
            if (screen) screen->ExpectSignIn();
            SocialServer::Instance().Connect();
        });
    });
}

Routine Loading::RunLoadingSteps() {
    // Sets the share and gives up a frame, so that the bar is drawn before the next step blocks
    // the thread.
    const auto reach = [this](float share) {
        _loadingBarFillAmount = share;
        return NextFrame();
    };
    // The wait begins before the connection does, so that a server which never answers still leads
    // to a dialogue.
    ExpectSignIn();
    SocialServerModule::Instance().Initialize();
    co_await reach(0.4f);

    Config::ReloadOrUseShippedFiles();
    Config::QelmConfig();
    co_await reach(0.45f);

    AdInterface::Instance().InitAds();
    PreloadResources();
    co_await reach(0.5f);

    while (!_account) co_await NextFrame();
    // By now _account is set, as the loop above ends on nothing else. A newer sign-in during this
    // update replaces it, and the newest one is applied below.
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
        // The download borrows the bar for its own share: if the loading stands at 0.5, the bar
        // follows the download and then goes back to 0.5.
        const float before = _loadingBarFillAmount;
        const std::string hash = config.ServerConfigHash;
        _loadingBarPrefixLabel = "LOADING/DOWNLOADING";
        ConfigDownload download = Config::DownloadConfigZip(
            hash, [this](float share) { _loadingBarFillAmount = share; },
            [hash] { Loggers::Config.Info("Successfully downloaded and unzipped {0}", hash); },
            Config::DeleteDownloadedFiles);
        while (download.Update()) co_await NextFrame();
        // Cleared however the download ended, so it isn't repeated on the next pass. The refresh
        // below then loads the files that are there or the shipped ones.
        config.FlagDownloadConfig = false;
        config.FlagRefreshConfig = true;
        _loadingBarFillAmount = before;
        _loadingBarPrefixLabel.clear();
    }
    // Serves both a finished download and a refresh that was asked for without one, and clears the
    // flag in the same step.
    if (std::exchange(config.FlagRefreshConfig, false)) Config::ReloadOrUseShippedFiles();
}

Routine Loading::WaitForRemoteConfig() {
    BaseRemoteConfig& remote = BaseRemoteConfig::Instance();
    bool isActivating = false;
    // Polled until it returns true or the time is up, 4 seconds by default, after which the
    // loading goes on without the new values. isActivating sees to it that a fetched configuration
    // is applied once, though the polls continue until it is active.
    co_await WaitAtMost(_remoteConfigTimeout, [&] {
        if (!remote.RemoteConfigStarted() || remote.NewConfigReadyAndActivated()) return true;
        if (remote.NewConfigReady() && !std::exchange(isActivating, true)) remote.ApplyFetchedConfig();
        return false;
    });
}

void Loading::Leave() {
    _loadingBarFillAmount = 1;
    // Drawn directly, since the scene change may come before the next OnFrame.
    ShowProgress();
    // The tutorial needs both the remote switch and a state other than 1, such as the 0 that
    // AccountSearch::Register writes.
    if (QelmRemoteConfig::OnboardingEnabled() == 0 || ReadPreference<int>(OnboardingStateKey) == 1) {
        SceneManager::Load(Scene::MainMenu, LoadMode::Single);
    } else {
        SceneManager::Load(Scene::Onboarding001, LoadMode::Single);
        SceneManager::Load(Scene::InGame_Onboarding);
    }
    if (_accountSearch->HasRegistered()) BaseAnalyticCall::LogEvent("new_user_ab_test_ready", LogOnce::Yes);
}

}  // namespace Vantrell::Game
