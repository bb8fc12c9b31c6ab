// From the loading screen to the next one, with a server that the test plays.
#include <gmock/gmock.h>

#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "app/services/game_service.h"
#include "app/services/services_for_model.h"
#include "foundation/whole_file.h"
#include "model/config/application_config.h"
#include "model/config/config_source.h"
#include "model/items/inventory.h"
#include "model/messages/account.h"
#include "model/messages/error_codes.h"
#include "model/messages/sign_in.h"
#include "model/preference.h"
#include "platform/device/desktop_services.h"
#include "support/fake_http.h"
#include "support/fake_servers.h"
#include "support/log_capture.h"
#include "support/recorded_phone.h"
#include "support/screens/test_game.h"
#include "ui/account/start/loading.h"
#include "ui/account/start/soft_restart.h"

namespace Vantrell::Game {

namespace {

using namespace testing;

// Takes the game from the loading screen to wherever it ends. A test first sets up the phone, the
// files and the server, then starts as a known or a new player, and answers what the server would.
// While the server has an account it answers logins by itself; a test that resets the account
// answers or refuses them by hand.
class StartUp : public Test {
protected:
    StartUp() {
        // The scenes behind the loading screen are empty, since the tests only ask whether they
        // were reached.
        for (const std::string scene : {"mainmenu", "onboarding001", "ingame_onboarding"})
            game.Files["scenes/" + scene + ".json"] = R"({"objects": []})";
        server.Account = YoungAccount();
        // With the most detailed level on, the check in the destructor sees every line that could
        // give a secret away.
        for (auto* logger : Core::Log::Loggers::All()) logger->level = Core::Log::LogLevel::Trace;
    }
    ~StartUp() override {
        // The loggers are shared by the whole program, so the level must not leak into the next
        // test.
        for (auto* logger : Core::Log::Loggers::All()) logger->level = Core::Log::LogLevel::Info;
        // Holds for each test of this fixture: no recovery code or sign-in code may have reached
        // the log.
        EXPECT_THAT(written, Not(ContainsRegex("secret-of|auth-code")));
    }

    void Start() {
        Loading::Load(false);
        game.RunFor(0.5);
    }
    // Consent, id and token have to be stored before the start, which looks at them to decide
    // whether to ask for consent and how to log in.
    void StartAsKnownPlayer() {
        Storage::Account->SetGdprConsent(true);
        Storage::Account->SetPlayerId(FakeServers::PlayerId);
        Storage::Account->SetAuthToken(FakeServers::AuthToken);
        Start();
    }
    void StartAsNewPlayer() {
        Start();
        game.TapAndSettle("Gdpr/Accept");
    }
    // Leaves a file that is not valid JSON where a downloaded configuration would be. The path is
    // returned so that a test can see whether the game removes it.
    static std::filesystem::path BreakDownloadedConfiguration() {
        const std::filesystem::path download = Config::GetWritePath("Dynamic/storeConfig");
        std::filesystem::create_directories(download.parent_path());
        ReplaceWholeFile(download, "{");
        return download;
    }
    void Choose(const std::string& button) { game.TapAndSettle("ModalDialogue/" + button + "Button"); }
    std::string Dialogue() { return ModalDialogue::IsShowing() ? game.TextOf("ModalDialogue/Title") : ""; }
    // The whole list is compared, so a dialogue or a loading screen that was left behind fails as
    // well as a wrong scene.
    void ExpectArrivalAt(std::vector<Scene> scenes) {
        game.RunFor(0.7);
        EXPECT_EQ(SceneManager::GetLoadedScenes(), scenes);
        EXPECT_TRUE(SocialServer::Instance().IsConnectedAndAuthenticated());
    }
    void ExpectMenu() { ExpectArrivalAt({Scene::MainMenu}); }
    void ExpectTutorial() { ExpectArrivalAt({Scene::Onboarding001, Scene::InGame_Onboarding}); }

    // Keeps every line, and leaves it to the capture to judge the errors.
    struct Copier : Core::Log::LogSink {
        explicit Copier(std::string& text) : text(text) {}
        // Puts the earlier sink back. The copier is declared after the capture and so is destroyed
        // before it, which keeps the chain intact.
        ~Copier() override { Core::Log::SetLogSink(next); }
        void Write(Core::Log::Severity severity, std::string_view line) override {
            text += line;
            next->Write(severity, line);
        }
        std::string& text;
        // Installs this sink and keeps the one it replaces. It has to stay below the text, which
        // must be bound before the first line can arrive.
        LogSink* next = Core::Log::SetLogSink(this);
    };

    // The id and token that the fake server knows, so that a login with them succeeds after a
    // registration or a recovery.
    const Credentials tansy{FakeServers::PlayerId, FakeServers::AuthToken};
    LogCapture log;
    std::string written;
    Copier copier{written};
    RecordedPhone phone;
    TestGame game;
    ServicesForModel forModel{game.Hooks};
    FakeServers& server = FakeServers::Install();
};

TEST_F(StartUp, AKnownPlayerGoesStraightToTheMenu) {
    StartAsKnownPlayer();
    while (SceneManager::IsSceneLoaded(Scene::Loading) && game.World.Time.FrameCount < 100) game.RunFrames(1);
    // The loop above gives up at 100 frames, so a loading screen that hangs fails here and does
    // not block the run.
    EXPECT_LE(game.World.Time.FrameCount, 20);
    ExpectMenu();
    EXPECT_EQ(Storage::Inventory->GetItemCount(Items::Coins), 250);
    EXPECT_THAT(phone.Calls, IsSupersetOf({"event old_account_found", "ads start True", "cancel notifications"}));
    // A stored id and token are enough; the game service is not asked.
    EXPECT_THAT(phone.Calls, Not(Contains("sign in")));
}

TEST_F(StartUp, ANewPlayerConsentsRegistersAndOwesTheTutorialUntilItWasSeen) {
    Start();
    for (const auto& [button, words] : {std::pair("Privacy", "On this computer"), {"Terms", "Race fair"}}) {
        game.TapAndSettle(Format("Gdpr/{0}", button));
        EXPECT_THAT(game.TextOf("Sheet"), HasSubstr(words));
        game.Press(Key::Escape);
        game.Settle();
        // Escape closes the sheet and leaves the question of consent open.
        EXPECT_FALSE(game.World.Scenes.Find(button));
    }
    // Before the consent nothing may be sent through the phone, neither an event nor a sign-in.
    EXPECT_THAT(phone.Calls, IsEmpty());
    game.Press(Key::Enter);
    game.Settle();
    // The game account is tried first. A registration follows because no player belongs to it, and
    // it carries the sign-in code along.
    server.Refuse<LoginWithGoogleGamesRequest>(ErrorCodes::LoginNoPlayerFound);
    game.RunFor(0.2);
    EXPECT_EQ(server.Last<RegisterRequest>().Username, "Runner");
    EXPECT_EQ(server.Last<RegisterRequest>().GooglePlayServerAuthToken, "auth-code");
    server.Answer<RegisterRequest>(RegisterResponse{tansy, "Runner", 1});
    ExpectTutorial();
    EXPECT_THAT(phone.Calls, Contains("event new_user_ab_test_ready"));

    // Kept for the comparison at the end: a restart has to build a new inventory and not go on
    // with this one.
    const auto oldInventory = Storage::Inventory.Keep();
    // The tutorial was reached but not finished, so the restart leads to it again. It takes the
    // preference below to open the menu.
    SoftRestart::Load();
    game.RunFor(0.5);
    ExpectTutorial();
    WritePreference(Loading::OnboardingStateKey, 1);  // as the tutorial does
    SoftRestart::Load();
    game.RunFor(0.5);
    ExpectMenu();
    EXPECT_NE(Storage::Inventory.Keep(), oldInventory);
}

TEST_F(StartUp, AnAccountThatTheLastGameDidNotHearOfStillOwesTheTutorial) {
    StartAsNewPlayer();
    server.Refuse<LoginWithGoogleGamesRequest>(ErrorCodes::LoginNoPlayerFound);
    game.RunFor(0.2);
    // The registration has gone out but gets no answer, so the game does not know that it has an
    // account.
    server.Last<RegisterRequest>();
    SoftRestart::Load();  // as after a crash: nothing but the preferences is left
    game.RunFor(1);
    // After the restart the login finds an account. That alone must not count as having seen the
    // tutorial.
    server.Answer<LoginWithGoogleGamesRequest>(LoginWithGoogleGamesResponse{tansy});
    ExpectTutorial();
}

TEST_F(StartUp, TheOperatorsCanSwitchTheTutorialOff) {
    phone.RemoteValues["onboarding"] = "0";
    // Replaces the phone's game accounts and must be in place before the start. With no account to
    // try, the game registers at once and without a sign-in code.
    const Use<GameAccounts> none(GameAccounts::Default());
    StartAsNewPlayer();
    EXPECT_EQ(server.Last<RegisterRequest>().GooglePlayServerAuthToken, std::nullopt);
    server.Answer<RegisterRequest>(RegisterResponse{tansy, "Runner", 1});
    ExpectMenu();
}

TEST_F(StartUp, AWipedDeviceFindsItsAccountThroughTheGameService) {
    StartAsKnownPlayer();
    ExpectMenu();
    game.Preferences.SetInt("MarkPlayerPrefsForDeletion", 1);
    SoftRestart::Load();
    game.RunFor(1);
    // The wipe has taken the player id, and yet consent is not asked for again.
    EXPECT_FALSE(Storage::Account->HasPlayerId() || SceneManager::IsSceneLoaded(Scene::Gdpr));
    server.Answer<LoginWithGoogleGamesRequest>(LoginWithGoogleGamesResponse{tansy});
    ExpectMenu();
}

TEST_F(StartUp, ADesktopKeepsItsGameAccountAndLogsNoCode) {
    const DesktopServices desktop;
    StartAsNewPlayer();
    const std::string code = server.Last<LoginWithGoogleGamesRequest>().AuthCode;
    // Links the server's account to the game account of this desktop, so that the login below
    // finds the service still valid.
    server.Account->GooglePlayerId = GameService::Instance().GetPlayerId();
    server.Answer<LoginWithGoogleGamesRequest>(LoginWithGoogleGamesResponse{tansy});
    ExpectMenu();
    EXPECT_TRUE(GameService::Instance().IsValid());
    // The success event shows that the login was logged at all; without it the missing code would
    // prove nothing.
    EXPECT_THAT(written, AllOf(HasSubstr("Event login_game_service_success"), Not(HasSubstr(code))));
}

TEST_F(StartUp, WithoutConsentItQuits) {
    Start();
    game.Tap("Gdpr/Reject");
    EXPECT_TRUE(game.World.IsQuitting());
}

TEST_F(StartUp, WaitsForANetwork) {
    phone.Network = NetworkReachability::NotReachable;
    StartAsKnownPlayer();
    EXPECT_EQ(Dialogue(), "No internet");
    phone.Network = NetworkReachability::ViaLocalAreaNetwork;
    // No button is tapped: the game notices the network by itself.
    game.RunFor(1);
    ExpectMenu();
}

TEST_F(StartUp, TellsOfAServerThatCannotSaveAndGoesOnTrying) {
    server.Account.reset();
    StartAsKnownPlayer();
    for (int attempt = 0; attempt < 8; ++attempt) {
        // The account was reset, so each login waits for this refusal. The game logs in again
        // within the 5.2 seconds without a tap, and the dialogue stays up through all eight
        // rounds.
        server.Refuse<AuthenticationRequest>(ErrorCodes::NotSaved);
        game.RunFor(5.2);
        EXPECT_EQ(Dialogue(), "The server needs a moment");
    }
    server.Answer<AuthenticationRequest>(YoungAccount());
    ExpectMenu();
}

TEST_F(StartUp, AServerThatIsAbsentOrSilentEndsInARetry) {
    // Without its first letter the word fits both Connect and connect.
    log.Allow({"onnect"});
    server.IsReachable = false;
    StartAsKnownPlayer();
    // With no connection the bar stops half way, until the wait of about 15 seconds ends in the
    // dialogue.
    EXPECT_EQ(game.TextOf("ProgressBar"), "50%");
    game.RunFor(15.2);
    EXPECT_EQ(Dialogue(), "No answer");

    server.IsReachable = true;
    // The server can be reached now but does not answer the login, which must end in the same
    // dialogue.
    server.Account.reset();
    Choose("Accept");
    game.RunFor(15.2);
    EXPECT_EQ(Dialogue(), "No answer");

    server.Account = YoungAccount();
    Choose("Accept");
    ExpectMenu();
}

TEST_F(StartUp, ALostLoginAndALostRegistrationCanBeTriedAgain) {
    log.Allow({"the line is dead"});
    StartAsNewPlayer();
    server.LosePost<LoginWithGoogleGamesRequest>();
    game.RunFor(20.5);
    EXPECT_EQ(Dialogue(), "Couldn't sign in");

    // Cancel gives up the game account and goes on to register a new player. When that is lost
    // too, Accept begins again with the login.
    Choose("Cancel");
    server.LosePost<RegisterRequest>();
    game.RunFor(15.2);
    EXPECT_EQ(Dialogue(), "No answer");

    Choose("Accept");
    server.Refuse<LoginWithGoogleGamesRequest>(ErrorCodes::LoginNoPlayerFound);
    game.RunFor(0.2);
    server.Answer<RegisterRequest>(RegisterResponse{tansy, "Runner", 1});
    ExpectTutorial();
}

TEST_F(StartUp, ALateAnswerTakesItsDialogueAway) {
    StartAsNewPlayer();
    // Long enough for the dialogue about the failed login to open. The late answer then has to
    // close it without a tap.
    game.RunFor(20.5);
    server.Answer<LoginWithGoogleGamesRequest>(LoginWithGoogleGamesResponse{tansy});
    game.RunFor(0.1);
    EXPECT_EQ(Dialogue(), "");
    ExpectMenu();
}

TEST_F(StartUp, ARefusedPlayerMayStartAnewAndIsAskedForConsentAgain) {
    server.Account.reset();
    StartAsKnownPlayer();
    server.Refuse<AuthenticationRequest>(ErrorCodes::InvalidAuthToken);
    game.RunFor(20);
    EXPECT_EQ(Dialogue(), "Couldn't sign in");
    // Starting anew drops the stored secrets and goes back to the question of consent.
    Choose("Option");
    EXPECT_THAT(SceneManager::GetLoadedScenes(), ElementsAre(Scene::Loading, Scene::Gdpr));
    EXPECT_THAT(game.Secrets.Secrets, IsEmpty());
}

TEST_F(StartUp, ABannedPlayerCanOnlyQuit) {
    server.Account.reset();
    StartAsKnownPlayer();
    server.Refuse<AuthenticationRequest>(SocialServerErrorCodes::AuthenticateBanned);
    game.RunFor(20);
    EXPECT_EQ(Dialogue(), "Account suspended");
    Choose("Cancel");
    EXPECT_TRUE(game.World.IsQuitting());
    EXPECT_EQ(Dialogue(), "");
}

TEST_F(StartUp, AnOldAppGoesNoFurther) {
    server.Account->ServerMinVersion = "99.0.0";
    StartAsKnownPlayer();
    game.RunFor(20);
    EXPECT_EQ(Dialogue(), "Time to update");
    // The server accepts the login, but its minimum version is above that of the app, so the
    // session must not count as signed in.
    EXPECT_FALSE(SocialServer::Instance().Authenticated);
}

TEST_F(StartUp, AConnectionThatIsLostAtAnyFrameStillEndsSignedIn) {
    log.Allow({"onnect"});
    StartAsKnownPlayer();
    // Cuts the connection after 0 to 15 frames, to hit the different stages of the start. The
    // trace names the frame at which a round failed.
    for (int frame = 0; frame < 16; ++frame) {
        SCOPED_TRACE(frame);
        Loading::Load(false);
        game.RunFrames(frame);
        server.HangUp(EntryPointPort);
        game.RunFor(1);
        ExpectMenu();
    }
}

TEST_F(StartUp, ADownloadThatIsBrokenAtTheStartGivesWayToTheShippedFiles) {
    log.Allow({"Config file had errors"});
    BreakDownloadedConfiguration();
    // The fixture's game is already set up, so the configuration has to be reset before the broken
    // file is read.
    Config::Reset();
    StartAsKnownPlayer();
    ExpectMenu();
}

TEST_F(StartUp, ARefreshedConfigurationThatIsBrokenGivesWayToTheShippedOne) {
    log.Allow({"Config file had errors"});
    // Holds the login back. The game starts with a good configuration, and the file is broken
    // before the answer lets it refresh.
    server.Account.reset();
    StartAsKnownPlayer();
    const std::filesystem::path download = BreakDownloadedConfiguration();
    ApplicationConfig::Instance().FlagRefreshConfig = true;
    server.Answer<AuthenticationRequest>(YoungAccount());
    ExpectMenu();
    // The broken download has to be deleted, or the next start would trip over it again.
    EXPECT_FALSE(std::filesystem::exists(download));
}

TEST_F(StartUp, ADownloadShowsItsProgressAndItsFailureIsNoDeadEnd) {
    log.Allow({"onfig"});
    FakeHttp web;
    // A hash that differs from the game's own makes it fetch the configuration.
    server.Account->ServerConfigHash = "newer";
    StartAsKnownPlayer();
    game.RunFor(0.2);
    web.Progress(0.125f);
    game.RunFor(0.1);
    // 0.125 is 12.5 percent and is shown as 12.
    EXPECT_EQ(game.TextOf("ProgressBar"), "Fetching what's new: 12%");
    // Refuses each attempt and leaves 1.2 seconds for the next one, until the game stops asking
    // and goes on with what it has.
    for (; web.IsWaiting(); game.RunFor(1.2)) web.Answer(404);
    ExpectMenu();
}

TEST_F(StartUp, ARecoveryThatIsLostLeadsBackAndItsCodeIsNeverLogged) {
    log.Allow({"the line is dead"});
    // The code begins with the words that the fixture's destructor searches the log for, so
    // logging it anywhere fails the test.
    const DesktopServices desktop("vantrell://open?kv9_i=pip&recoveryCode=secret-of-recovery");
    StartAsKnownPlayer();
    EXPECT_EQ(Dialogue(), "Recover your account?");
    Choose("Accept");
    EXPECT_EQ(server.Last<AccountRecoveryRequest>().RecoveryCode, "secret-of-recovery");
    server.LosePost<AccountRecoveryRequest>();
    game.RunFor(0.5);
    // This Accept closes the message about the lost request. The player then goes on with the
    // account that was stored before.
    Choose("Accept");
    ExpectMenu();
    EXPECT_FALSE(game.Preferences.HasKey("InvitedToDownloadGameBy"));
}

TEST_F(StartUp, ARecoveryOnANewDeviceLeadsIntoTheGame) {
    const DesktopServices desktop("vantrell://open?recoveryCode=secret-of-recovery");
    StartAsNewPlayer();
    Choose("Accept");
    server.Answer<AccountRecoveryRequest>(AccountRecoveryResponse{tansy});
    game.RunFor(0.5);
    // A recovered account goes to the menu, without a registration and without the tutorial.
    ExpectMenu();
}

TEST_F(StartUp, AnAccountThatIsToBeDeletedCanBeKept) {
    StartAsKnownPlayer();
    // Three days and an hour and a half. The extra time keeps the countdown from dropping to two
    // days while the test runs.
    server.Push(RequestTypes::Normal::AccountScheduledForDeletion, ScheduledForDeletionResponse{3 * 86400 + 5400});
    game.RunFor(0.5);
    EXPECT_THAT(game.TextOf("Plate/Time"), StartsWith("3"));
    game.Tap("Keep");
    server.Answer<CancelScheduledDeletionRequest>(CancelScheduledDeletionResponse());
    game.RunFor(0.5);
    ExpectMenu();
}

}  // namespace

}  // namespace Vantrell::Game
