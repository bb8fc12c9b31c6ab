// Analytics, remote values, the life cycle and the game service.
#include <gmock/gmock.h>
#include <thread>

#include "app/screens/scene_manager.h"
#include "app/services/game_service.h"
#include "app/services/kv_analytics.h"
#include "app/services/services_for_model.h"
#include "app/services/singularity.h"
#include "foundation/whole_file.h"
#include "model/account/player_account.h"
#include "platform/device/desktop_services.h"
#include "support/log_capture.h"
#include "support/screens/started_services.h"
#include "support/screens/test_game.h"

namespace Vantrell::Game {

namespace {

using namespace testing;

// StartServices isn't called here but by the tests, since some need the state before any service
// runs. The members go in reverse order, so the phone and the log outlive the game.
class Services : public Test {
protected:
    LogCapture log;
    RecordedPhone phone;
    TestGame game;
    ServicesForModel forModel{game.Hooks};
};

// An event with LogOnce::Yes is spent by the call and not by its delivery. "early" is used up
// before StartServices, so of the three calls in the loop just the first "late" gets through.
TEST_F(Services, AnEventThatIsSentOnceIsSpentAlsoWhileNobodyListens) {
    BaseAnalyticCall::LogEvent("early", LogOnce::Yes);
    BaseAnalyticCall::LogBreadcrumb("early");
    EXPECT_THAT(phone.Calls, IsEmpty());
    StartServices(phone, game);
    for (const char* name : {"early", "late", "late"}) BaseAnalyticCall::LogEvent(name, LogOnce::Yes);
    // What was sent is remembered outside of what Storage::Clear empties: the next call, again
    // with LogOnce::Yes, must add no line.
    Storage::Clear();
    BaseAnalyticCall::LogEvent("late", LogOnce::Yes);
    BaseAnalyticCall::LogEvent("late", {{"flag", true}, {"share", 0.5}, {"text", "a"}});
    EXPECT_THAT(phone.Calls, ElementsAre("event late", "event late flag=1 share=0.5 text=a"));
}

TEST_F(Services, ALongEventGoesInPartsAndAScreenIsCountedThreeTimes) {
    StartServices(phone, game);
    AnalyticsParameters parameters;
    // 26 is one more than an event takes. The first 25 go under the plain name, and p26 follows in
    // a second event with the suffix -2.
    for (int i = 1; i <= 26; ++i) parameters.emplace_back(Format("p{0}", i), i);
    BaseAnalyticCall::LogEvent("game_over", parameters);
    EXPECT_THAT(phone.Calls, ElementsAre(EndsWith(" p25=25"), "event game_over-2 p26=26"));

    for (int i = 0; i < 4; ++i) KVAnalytics::LoadScene("Shop");
    EXPECT_THAT(phone.Calls, Contains("event load_scene sceneName=Shop").Times(3));
}

// The exception is caught on the way and handed to the crash reports. The second call must neither
// throw nor add another report. No "event any" appears, because the phone's own analytics are
// replaced while use lives.
TEST_F(Services, AFailingServiceIsReportedOnceAndNeverReachesTheCaller) {
    struct : Analytics {
        void LogEvent(std::string_view, std::span<const Parameter>) override { throw std::runtime_error("broken"); }
    } broken;
    StartServices(phone, game);
    const Use<Analytics> use(broken);
    for (int i = 0; i < 2; ++i) BaseAnalyticCall::LogEvent("any");
    EXPECT_THAT(phone.Calls, ElementsAre("report broken"));
}

TEST_F(Services, OnesThatThrowAtTheirStartHoldNobodyUp) {
    log.Allow({"lack their dependencies", "Remote config: Could not start", "crash report info failed"});
    struct : ServiceDependencies {
        // This isn't a coroutine, so the exception leaves the call itself, before there is a task
        // to wait for. The start has to catch it there as well.
        Task<> CheckAndFix() override { throw std::runtime_error("broken"); }
    } dependencies;
    struct : CrashReports {
        void SetKey(std::string_view, std::string_view) override { throw std::runtime_error("broken"); }
    } reports;
    int successes = 0, failures = 0;
    const auto start = [&] {
        BaseMobileServices::InitMobileServices(
            BaseRemoteConfig::GetDefaultsValues(), [&] { ++successes; }, [&] { ++failures; });
        game.RunFrames(5);
    };
    {
        // The replacement ends with this block, so the second start finds the earlier dependencies
        // again. It shows that failing crash reports, unlike failing dependencies, don't make the
        // start a failure.
        const Use<ServiceDependencies> use(dependencies);
        start();
        EXPECT_EQ(failures, 1);
    }
    const Use<CrashReports> use(reports);
    start();
    EXPECT_EQ(successes, 1);
    EXPECT_EQ(failures, 1);
}

TEST_F(Services, RemoteValuesAreReadyWhicheverStepOfTheirStartThrows) {
    log.Allow({"Remote config: Could not start"});
    StartServices(phone, game);
    struct ThrowingAt : RemoteConfiguration {
        explicit ThrowingAt(int step) : _step(step) {}
        Task<> SetDefaults(const NamedTexts&) override { return Step(0); }
        Task<> Activate() override { return Step(1); }
        Task<> Fetch(std::chrono::seconds) override { return Step(2); }

        Task<> Step(int step) const { return step == _step ? throw std::runtime_error("broken") : Done(); }
        const int _step;
    };
    // Each round has its own BaseRemoteConfig, so nothing carries over. With 0 and 1 the config
    // counts as not started and with 2 as started, yet ready is called exactly once in each round.
    for (const int step : {0, 1, 2}) {
        ThrowingAt broken(step);
        const Use<RemoteConfiguration> use(broken);
        BaseRemoteConfig remote;
        int ready = 0;
        remote.InitRemoteConfigAsync({}, [&] { ++ready; });
        game.RunFrames(5);
        EXPECT_EQ(ready, 1) << step;
        // Only the fetch may fail without the values falling back to their defaults, and nobody waits for it.
        EXPECT_EQ(remote.RemoteConfigStarted(), step == 2);
        EXPECT_EQ(remote.NewConfigReady(), step == 2);
    }
}

TEST_F(Services, ALoggedProblemIsReportedWithItsTypeAndItsCallersTrace) {
    log.Allow({"slow", "Failed"});
    struct : CrashReports {
        void Report(const std::exception& problem) override {
            // A logged exception has to arrive with its dynamic type. Were it copied as a plain
            // std::exception, the cast to std::out_of_range would give null and the entry would
            // read "another type".
            const auto* message = dynamic_cast<const Core::Log::Warning*>(&problem);
            reported.push_back(message                                            ? message->StackTrace()
                               : dynamic_cast<const std::out_of_range*>(&problem) ? "out of range"
                                                                                  : "another type");
        }
        std::vector<std::string> reported;
    } reports;
    StartServices(phone, game);
    const Use<CrashReports> use(reports);
    BaseAnalyticCall::ReportLoggedProblems();
    // The trace must name this file although another thread logs. The join puts the warning before
    // the error, and the expected list relies on that order.
    std::jthread([] { Core::Log::Loggers::Game.Warn("slow"); }).join();
    try {
        throw std::out_of_range("thrown");
    } catch (const std::exception& problem) {
        Core::Log::Loggers::Game.Error("Failed:", problem);
    }
    game.RunFrames(1);
    EXPECT_THAT(reports.reported, ElementsAre(HasSubstr("services_test.cpp"), "out of range"));
}

TEST_F(Services, TheModelReachesAnalyticsThroughItsHooks) {
    StartServices(phone, game);
    Storage::Account->SetPlayerId("p1");
    Storage::Account->SetIsOnboardingStepCompleted(OnboardingSetting::SetUsername, true);
    game.Hooks.LogCurrencyEarn("coins", -30, "Race", "Prize");
    // Three calls give one event: 0 isn't enough for a level, the first 9999 is, and the second
    // would only announce level 2 again.
    for (const int experience : {0, 9999, 9999}) game.Hooks.LogAnimalEnoughXPToLevelUp(1000, experience);
    EXPECT_THAT(phone.Calls,
                ElementsAre("analytics user p1", "event onboarding_complete_step step=SetUsername stepId=256",
                            "event earn_virtual_currency value=30 item_name=Prize item_category=Race "
                            "virtual_currency_name=coins",
                            "event animal_enough_xp animalId=1000 level=2"));
}

TEST(RemoteValues, WithoutServicesTheDefaultsAnswerEachInItsOwnType) {
    LogCapture log;
    TestGame game;
    int failures = 0;
    BaseMobileServices::InitMobileServices(
        {{"whole", 3}, {"part", 2.75}, {"flag", true}, {"text", "hi"}}, [] { FAIL(); }, [&] { ++failures; });
    game.RunFrames(4);
    EXPECT_EQ(failures, 1);
    EXPECT_THAT(log.Lines(), ElementsAre(HasSubstr("unavailable")));

    const BaseRemoteConfig& remote = BaseRemoteConfig::Instance();
    using Reads = std::tuple<int, double, bool, std::string>;
    // Each key is read in four types. 2.75 answers as a double and, cut to 2, as an int, but the
    // whole 3 doesn't answer as a double. Other mismatches and unknown keys give 0, false or an
    // empty text.
    const std::pair<const char*, Reads> cases[] = {
        {"whole", {3, 0, false, ""}},  {"part", {2, 2.75, false, ""}}, {"flag", {0, 0, true, ""}},
        {"text", {0, 0, false, "hi"}}, {"unknown", {0, 0, false, ""}},
    };
    for (const auto& [key, reads] : cases) {
        EXPECT_EQ(Reads(remote.GetValueInt(key), remote.GetValueDouble(key), remote.GetValueBool(key),
                        remote.GetValueString(key)),
                  reads)
            << key;
    }
}

TEST(RemoteValues, ADesktopsFileCountsOnceItIsActivatedAndWhatIsMalformedKeepsItsDefault) {
    LogCapture log;
    DesktopServices desktop;
    TestGame game;
    ServicesForModel forModel(game.Hooks);
    // A text where a number is wanted, a fraction where a whole number is wanted, and a fitting
    // bool: they end as the default 1, as 9 and as false.
    ReplaceWholeFile(game.Device.PersistentFolder() / "remote_config.json",
                     R"({"onboarding": "never", "refresh_time_HUB": 9.9, "allow_rtt_padding": false})");
    BaseRemoteConfig& remote = BaseRemoteConfig::Instance();
    // Nothing has been fetched yet, so this call must not count as the activation. After the start
    // the values are ready but not activated, and the refresh time is still the default 5.
    remote.ApplyFetchedConfig();
    BaseMobileServices::InitMobileServices(BaseRemoteConfig::GetDefaultsValues(), {}, {});
    game.RunFrames(5);
    EXPECT_TRUE(remote.NewConfigReady() && !remote.NewConfigReadyAndActivated());
    EXPECT_EQ(QelmRemoteConfig::GetRefreshTimeElitesHUB(), 5);

    remote.ApplyFetchedConfig();
    game.RunFrames(1);
    EXPECT_EQ(QelmRemoteConfig::GetRefreshTimeElitesHUB(), 9);
    EXPECT_TRUE(!QelmRemoteConfig::AllowRTTPadding() && QelmRemoteConfig::ShowInGameNames());
    EXPECT_EQ(QelmRemoteConfig::OnboardingEnabled(), 1);
    BaseMobileServices::InitMobileServices([] { FAIL(); }, [] { FAIL(); });
    EXPECT_THAT(log.Lines(), ElementsAre(HasSubstr("KVA remote config int: onboarding"), HasSubstr("twice")));
}

TEST_F(Services, APauseEndsTheSessionAndALongOneRestarts) {
    StartServices(phone, game);
    const Singularity& life = Singularity::Instance();
    const auto stayAway = [&](TimeSpan time) {
        game.World.Pause();
        game.Clock.Advance(time);
        game.World.Resume();
    };
    game.RunFor(3.5);
    EXPECT_FALSE(life.RecentlyPaused(2));

    // Exactly 7200 seconds away don't restart the game, 7201 do. The 3.5 seconds played before are
    // logged as a duration of 3.
    stayAway(TimeSpan::FromHours(2));
    EXPECT_THAT(phone.Calls,
                IsSupersetOf({"property inClan=False",
                              "event session_data duration=3 games_played=0 games_played_2v2=0 ads_watched=0"}));
    EXPECT_TRUE(life.RecentlyPaused(2));
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::SoftRestart));
    stayAway(TimeSpan::FromSeconds(7201));
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::SoftRestart));
}

TEST_F(Services, OfUniqueSurvivorsOnlyTheOlderOrTheNewerLives) {
    // Loads a scene with one object whose DoNotDestroy has the same key each time, so that
    // newcomer and survivor compete. destroysOld goes in without quotes and must be the text of a
    // JSON bool.
    const auto open = [&](std::string name, std::string_view destroysOld) {
        game.Files["scenes/" + name + ".json"] = Format(R"({{"objects": [{{"name": "{0}", "components": [
            {{"component": "DoNotDestroy", "_isUnique": true, "_key": "k", "_destroyOld": {1}}}]}}]}})",
                                                        name, destroysOld);
        game.World.Scenes.Load(name, LoadMode::Single);
        game.RunFrames(1);
    };
    open("first", "false");
    open("second", "false");
    EXPECT_TRUE(FindObject("first") && !FindObject("second"));
    // The setting of the newer object decides: with true the older "first" goes, with false, as
    // for "second" and "fourth", the newcomer itself.
    open("third", "true");
    open("fourth", "false");
    EXPECT_TRUE(!FindObject("first") && FindObject("third") && !FindObject("fourth"));
}

TEST_F(Services, AnotherPlayerOnTheDeviceInvalidatesTheGameServiceUntilAFreshSignIn) {
    GameService& service = GameService::Instance();
    std::vector<std::string> told;
    // The stored id differs from that of the player who signs in. The sign-in still calls back but
    // leaves the service invalid, with an empty player id and no code for the registration.
    service.SetStoredBackEndPlayerId("somebody else");
    service.Authenticate([&] { told.push_back("signed in"); });
    game.RunFrames(1);
    EXPECT_FALSE(service.IsValid());
    EXPECT_EQ(service.GetPlayerId(), "");
    service.GetIdForRegistration([&](auto code) { told.push_back(code.value_or("no code")); });

    // Signs in a second time, which yields the code. The achievement after it reaches the phone,
    // with 0.25 as 25 percent.
    service.GetServerAuthTokenWhenInvalid([&](const std::string& code) { told.push_back(code); }, {});
    game.RunFrames(2);
    EXPECT_THAT(told, ElementsAre("signed in", "no code", "auth-code"));
    service.SetAchievementProgression("fast", 0.25f);
    service.Logout();
    service.Logout();
    EXPECT_THAT(phone.Calls, ElementsAre("sign in", "sign in", "achievement fast 25", "sign out"));
    // The code goes to the caller but must not show up in the log.
    EXPECT_THAT(log.Lines(), AllOf(Contains(HasSubstr("while invalid")), Not(Contains(HasSubstr("auth-code")))));
}

}  // namespace

}  // namespace Vantrell::Game
