// A monkey with a bad connection plays the whole game, now at leisure and now in a hurry. Whatever it does, nothing
// crashes, leaks or logs an error that isn't expected, a press that was meant for something else commits to nothing and
// ends no game, and from wherever it is, a player finds the way back to the main menu.
// Each run belongs to its seed and goes the same way every time. Every deed is written to standard error, so that the
// last ones are seen even after a crash.
//   MONKEY_SEED=7 build/debug/bin/journeys_tests --gtest_filter=Journey.Monkey   plays the run of that seed
//   MONKEY_MINUTES=60 ...                                                        and then the next ones, for so long
//   MONKEY_STRETCHES=20 ...                                                      with so many trips from the menu each
#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <gmock/gmock.h>
#include <iostream>
#include <random>
#include <set>

#include "app/online/social_server.h"
#include "app/party/party_module.h"
#include "app/screens/scene_manager.h"
#include "foundation/log.h"
#include "journeys/journey.h"
#include "journeys/login_check.h"
#include "journeys/reveal_check.h"
#include "model/account/player_account.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/messages/account.h"
#include "model/messages/animals.h"
#include "model/messages/clans.h"
#include "model/messages/friends.h"
#include "model/messages/purchases.h"
#include "model/messages/rewards.h"
#include "model/season/battle_pass_state.h"
#include "model/social/clans.h"
#include "platform/touch/touch_input.h"
#include "race/driver/game_controller.h"
#include "support/race/tutorial.h"
#include "support/screens/sight.h"
#include "ui/animals/shown_animal.h"

namespace Vantrell::Game {
namespace {

int ReadNumber(const char* variable, int otherwise) {
    const char* text = std::getenv(variable);
    return text ? std::atoi(text) : otherwise;
}

// Passes on what is logged, but that a lost connection and a refusal are no errors here.
class ExpectsMishaps : public Core::Log::LogSink {
public:
    ~ExpectsMishaps() override { Core::Log::SetLogSink(_next); }

private:
    void Write(Core::Log::Severity severity, std::string_view line) override {
        using enum Core::Log::Severity;
        const auto has = [&](std::string_view part) { return line.find(part) != line.npos; };
        const bool isExpected = has("isconnect") || has("onnection") || has("attempts left") ||
                                has("ErrorCallback for Prewarm request") || has("Error cheating") ||
                                has("A tester has asked for this");
        _next->Write(severity == Error && isExpected ? Warning : severity, line);
    }

    Core::Log::LogSink* const _next = Core::Log::SetLogSink(this);
};

class Monkey {
public:
    explicit Monkey(int seed) : _seed(seed), _chance(static_cast<unsigned>(seed)) {}

    void Play(int stretches) {
        Tell("begins");
        _game.BeginAsNewPlayer();
        _game.IsTester = Next(5) == 0;
        if (Next(4) > 0 || _game.IsTester) BecomeRegular();
        for (int stretch = 0; stretch < stretches && !testing::Test::HasFailure(); ++stretch) {
            _isHurried = Next(2) == 0;
            for (int deeds = 20 + Next(30); deeds > 0 && !testing::Test::HasFailure(); --deeds) Act();
            GoHome();
            _game->RunFor(10);  // what has been on a slow way until now may still open something
            GoHome();
            if (!testing::Test::HasFailure()) _reveals.CompareWithWhatCame();
            if (!testing::Test::HasFailure() && KnowsTheDay()) ExpectALoginToBringNothingNew(_game);
        }
        if (!testing::Test::HasFailure()) ComeBackToTheSame();
    }

    const std::set<Scene>& GetVisited() const { return _visited; }

private:
    int Next(int count) { return static_cast<int>(_chance() % static_cast<unsigned>(count)); }

    template <class... Args>
    void Tell(std::string_view deed, const Args&... args) {
        std::cerr << Format("monkey {0}, {1}: ", _seed, ++_deeds) << Format(deed, args...) << std::endl;
    }

    // Every screen is open to one who has played for a while.
    void BecomeRegular() {
        Tell("becomes a regular {0}", _game.IsTester ? "tester" : "player");
        _game.EditAccount([this](Backend::Player& player) {
            Journey::MakeRegular(player, 10);
            player.Level = 12;  // with something left to claim
            for (const int currency : {Items::Coins, Items::Gems}) player.Inventory[currency] = 5000;
            if (Next(2) == 0) return;
            Qelm::AnimalState& elite = player.Animals.at(player.SelectedAnimal);
            elite.trophies = 750;
            elite.rank = 10;
        });
        _game.StartAgain();
        _game.WaitForMainMenu();
    }

    // By what the player sees of it.
    struct Belongings {
        std::map<std::string, std::string> Choices;
        std::map<int, int> Items;  // and how far an animal's level is, under its negative id
        bool IsChangingName = false;
        bool IsInClan = false;
    };

    static Belongings ListBelongings() {
        const PlayerAccount& account = *Storage::Account;
        Belongings all;
        all.IsInClan = Storage::Clan->IsInClan();
        all.IsChangingName =
            SocialServer::Instance().HasPendingRequestWhere<ChangeUsernameRequest>([](const auto&) { return true; });
        if (!all.IsChangingName) all.Choices["name"] = account.Username();
        all.Choices["chat"] = ToText(account.GetAccountSetting(AccountSetting::ChatOptOut));
        const int selected = Storage::Animals->AnimalId();
        if (Storage::Inventory->HasItem(selected)) all.Choices["animal"] = ToText(selected);  // else it is on loan
        for (const auto& [setting, name] : DeclaredNames(NotificationSetting())) {
            all.Choices[name] = ToText(account.GetNotificationSetting(setting));
        }
        for (const auto& [id, animal] : Storage::Animals->AnimalStates()) {
            if (!Storage::Inventory->HasItem(id)) continue;
            all.Choices[Format("outfit of {0}", id)] = WriteJson(animal.outfit);
            all.Choices[Format("powerups of {0}", id)] = WriteJson(animal.powerupLoadout);
            all.Items[-id] = animal.level;
        }
        // What is worn on its screen outlasts a kill as well, but isn't in the model yet.
        if (AnimalEditor* editor = AnimalEditor::Find())
            all.Choices.erase(Format("outfit of {0}", editor->GetAnimalState().id));
        for (const auto& [id, count] : Storage::Inventory->GetItems()) all.Items[id] = count;
        all.Items[0] = account.Level();
        constexpr int goldenPasses = 1, passProgress = 2, years = 20;
        for (int season = 1; season <= 4 * years; ++season) {
            const auto* pass = Storage::BattlePass->GetContainer(season);
            if (!pass) continue;
            all.Items[goldenPasses] += pass->progression->HasPremium();
            all.Items[passProgress] += pass->progression->GetTotalProgress();
        }
        return all;
    }

    // Less of something is no loss if there is more of something else: that was bought, but not yet shown.
    void CheckNothingIsLost(const Belongings& before) const {
        if (_game.IsTester) return;  // who may have asked for it
        const Belongings after = ListBelongings();
        for (const auto& [what, value] : before.Choices) {
            const auto kept = after.Choices.find(what);
            EXPECT_EQ(kept == after.Choices.end() ? "nothing" : kept->second, value) << what;
        }
        if (before.IsChangingName || (after.IsInClan && !before.IsInClan)) return;  // which costs something, too
        std::map<int, int> gains = after.Items;
        for (const auto& [id, count] : before.Items) gains[id] -= count;
        const auto isMore = [](const auto& gain) { return gain.second > 0; };
        if (std::ranges::any_of(gains, isMore)) return;
        for (const auto& [id, gain] : gains) EXPECT_EQ(gain, 0) << "of item " << id;
    }

    bool IsDeletedAsAgreed() {
        return _visited.contains(Scene::ScheduledDeletion) && Storage::Account->HasPlayerId() &&
               !_game.Server->GetWorld().Players.Find(Storage::Account->PlayerId());
    }

    // Or to what comes before it: the question for consent, where a tester has cleared the device, or whether to keep
    // the account or begin anew without it, and the introduction that a tester has reset.
    bool ComesToTheMenu() {
        const auto isAsked = [this] {
            return SceneManager::IsSceneLoaded(Scene::Gdpr) || SceneManager::IsSceneLoaded(Scene::ScheduledDeletion) ||
                   IsDeletedAsAgreed() || (_game.IsTester && SceneManager::IsSceneLoaded(Scene::Onboarding001));
        };
        _game.WaitUntil("a screen", [&] { return isAsked() || SceneManager::IsSceneLoaded(Scene::MainMenu); });
        if (isAsked()) return false;
        _game.WaitForMainMenu();
        return true;
    }

    // By a clock that begins anew.
    void ComeAgain(std::string_view how) {
        Tell("{0}, and comes again", how);
        _lastTap.reset();
        _lastEscape.reset();
    }

    void Die() {
        ComeAgain("is killed with its server");
        const bool knowsItself =  // the model is empty from a restart until the login
            !SceneManager::IsSceneLoaded(Scene::Loading) && !SceneManager::IsSceneLoaded(Scene::SoftRestart);
        const Belongings before = ListBelongings();
        Restore();
        _game.StartAfterBothDie();
        if (ComesToTheMenu() && knowsItself) CheckNothingIsLost(before);
    }

    void ComeBackToTheSame() {
        if (Next(2) == 0) return Die();
        ComeAgain("leaves for today");
        _game->RunFor(5);
        const Belongings before = ListBelongings();
        _game.StartAgain();
        if (ComesToTheMenu()) CheckNothingIsLost(before);
    }

    void Act() {
        if (_game->World.IsQuitting()) {
            ComeAgain("has left the game");
            Restore();
            _game.StartAgain();
        }
        if (GameController::Instance() && Next(4) > 0) return Race();
        const int kind = Next(100);
        if (kind < 66) {
            TapSomething();
        } else if (kind < 74) {
            DragSomething();
        } else if (kind < 80) {
            Press(Key::Escape);
        } else if (kind < 84) {
            Press(static_cast<Key>(Next(static_cast<int>(Key::End) + 1)));
        } else if (kind < 88) {
            Type();
        } else if (kind < 90) {
            const Vector2 place = AnyPlace();
            Tell("taps at {0}, {1}", place.X, place.Y);
            Tap(place);
        } else if (kind < 94) {
            Resize();
        } else {
            Disturb();
        }
        if (_isHurried) return _game->RunFrames(1 + Next(13));  // with the press, 0.1 to 0.5 seconds
        _game->RunFrames(Next(8) > 0 ? 1 + Next(20) : 60);
    }

    void Race() {
        constexpr char32_t letters[] = {'d', 'f', 's', 'a'};
        const int frames = 4 + Next(60);
        Tell("races for {0} frames", frames);
        _game->Press(Key::Space);
        PressLetter(*_game, letters[Next(4)]);
        _game->RunFrames(frames);
    }

    // What is pressed rarely comes first, so that the monkey gets everywhere.
    SceneObject* FindSomethingToPress() {
        std::vector<std::pair<double, SceneObject*>> buttons;
        const auto collect = [&](const auto& self, SceneObject* object) -> void {
            if (!object->IsActive() || object->Name == "Crash") return;  // a tester's button that logs an error
            const auto isHandler = [](Component* one) {
                return one->IsWorking() && (dynamic_cast<PointerHandler*>(one) || dynamic_cast<Selectable*>(one));
            };
            if (std::ranges::any_of(object->GetAllComponents(), isHandler)) {
                const auto presses = _presses.find(object->GetPath());
                const double weight = 1 + (presses == _presses.end() ? 0 : presses->second);
                buttons.emplace_back(weight * weight * (1 + Next(1000)), object);
            }
            for (SceneObject* child : object->GetChildren()) self(self, child);
        };
        for (SceneObject* root : GetRootObjects()) collect(collect, root);
        std::ranges::stable_sort(buttons, {}, [](const auto& one) { return one.first; });
        const auto found = std::ranges::find_if(buttons, [](const auto& one) { return !WhyUntouchable(*one.second); });
        return found == buttons.end() ? nullptr : found->second;
    }

    void TapSomething() {
        if (_isHurried && _lastTap && Next(2) == 0) {
            Tell("taps there again");
            return Tap(_lastTap->Place);
        }
        SceneObject* button = FindSomethingToPress();
        if (!button) return Tell("finds nothing to press");
        const std::string path = button->GetPath();
        ++_presses[path];
        const Vector2 place = GetScreenRect(button->GetTransform()).Center();
        Repeat("taps " + path, [&] { Tap(place); });
    }

    // A tap and what it hit.
    struct TapRecord {
        Vector2 Place;
        double At;
        Ref<const SceneObject> Button;  // gone, if its row has been built anew
        std::string Path;
    };

    void Tap(Vector2 place) {
        const std::vector<Graphic*> graphics = FindGraphicsAt(place);
        const SceneObject* button = graphics.empty() ? nullptr : FindButton(graphics.front()->GetObject());
        const TapRecord now{place, TouchInput::Get().PressClock(), button, button ? button->GetPath() : ""};
        const std::optional<TapRecord> last = std::exchange(_lastTap, now);
        const bool isSame = button && last && last->Button.Get() == button;
        const bool isMeantForLast =
            last && last->Place == place && !last->Path.empty() && !isSame && IsInAHurry(last->At, now.At);
        const bool wasCommitted = HasCommitted();
        _game->TapAt(place);
        if (!isMeantForLast) return;
        _lastTap = last;  // one that was held back doesn't prolong the time
        if (wasCommitted) return;
        EXPECT_FALSE(HasCommitted()) << now.Path << " took a tap that was meant for " << last->Path;
    }

    static bool IsInAHurry(double before, double now) { return now - before < TouchInput::DoublePressTime; }

    template <class... Requests>
    static bool IsAnyPending() {
        return (SocialServer::Instance().HasPendingRequestWhere<Requests>([](const auto&) { return true; }) || ...);
    }

    // To what going back doesn't undo.
    static bool HasCommitted() {
        return SceneManager::IsSceneLoaded(Scene::PreGame) || FindObject("BackFromTicketFlight") ||
               IsAnyPending<PurchaseItemRequest, PurchaseStoreOfferRequest, ApplyProductRequest, LevelUpAnimalRequest,
                            ClaimRunnersRoadRewardRequest, ClaimBattlePassRewardRequest, ScheduleDeletionRequest,
                            RemoveFriendRequest, RemoveFriendInviteRequest, DeleteDirectMessageRequest,
                            CreateClanRequest, JoinOpenClanRequest, KickPlayerFromClanRequest>();
    }

    // Once, or in a hurry: twice or three times, as fast as a finger can or up to 0.6 seconds apart.
    void Repeat(const std::string& deed, const std::function<void()>& press) {
        const int times = Next(6) == 0 ? 2 + Next(2) : 1;
        const int pause = Next(4) == 0 ? 0 : 4 + Next(13);  // frames
        Tell(times > 1 ? "{0} {1} times, every {2} frames" : "{0}", deed, times, pause + 2);
        for (int i = 0; i < times; ++i) {
            if (i > 0) _game->RunFrames(pause);
            press();
        }
    }

    void DragSomething() {
        SceneObject* object = FindSomethingToPress();
        const Vector2 from = object ? GetScreenRect(object->GetTransform()).Center() : AnyPlace(), to = AnyPlace();
        Tell("drags {0} to {1}, {2}", object ? object->GetPath() : "nothing", to.X, to.Y);
        _lastTap.reset();
        _game->TouchDown(from);
        _game->RunFrames(1 + Next(3));
        for (const float part : {0.3f, 0.7f, 1.0f}) {
            _game->TouchMove(from + (to - from) * part);
            _game->RunFrames(1);
        }
        _game->TouchUp(to);
        _game->RunFrames(1);
    }

    void Press(Key key) {
        Repeat(Format("presses {0}", key), [&] {
            const bool wasQuitting = _game->World.IsQuitting();
            _game->Press(key);
            _game->RunFrames(2);
            if (key != Key::Escape) return;
            const double now = TouchInput::Get().PressClock();
            const std::optional<double> last = std::exchange(_lastEscape, now);
            if (!last || !IsInAHurry(*last, now)) return;
            EXPECT_EQ(_game->World.IsQuitting(), wasQuitting) << "A hurried Escape ended the game";
        });
    }

    void Type() {
        constexpr const char* words[] = {
            "a", "Night Owls", "<b>", "{0} %s", "'; --", "שלום 🦊", "\xff\xfe", "0", "999999999999999999999"};
        const std::string text = words[Next(std::size(words))];
        Tell("types {0}", text);
        _game->Type(text);
        if (Next(2) == 0) Press(Key::Enter);
    }

    Vector2 AnyPlace() {
        const ScreenArea& screen = _game->World.Screen;
        return {static_cast<float>(Next(screen.Width)), static_cast<float>(Next(screen.Height))};
    }

    void Resize() {
        constexpr std::pair<int, int> sizes[] = {{960, 540}, {1280, 720}, {720, 540}, {1170, 540}, {640, 360}};
        const auto [width, height] = sizes[Next(std::size(sizes))];
        Tell("makes the window {0} by {1}", width, height);
        _game->Resize(width, height);
        _game->World.AddInput({.kind = InputEvent::Kind::Resize});
    }

    void Disturb() {
        _lastTap.reset();  // what comes of it takes longer than a hurry, by other clocks than that of frames
        switch (Next(9)) {
            case 0:
                Tell("has its connections cut");
                return _game.GetNetwork().CutStreams();
            case 1:
                Tell("stands before a server that {0}", _game.Server ? "dies" : "starts");
                return _game.Server ? _game.KillServer() : _game.StartServer();
            case 2:
                _game.IsServerHanging = !_game.IsServerHanging;
                return Tell(_game.IsServerHanging ? "hears nothing any more" : "hears the server again");
            case 3:
                _game.GetNetwork().Delay = TimeSpan::FromMilliseconds(Next(3) * 400 + (Next(4) == 0 ? 4000 : 0));
                return Tell("waits {0} for whatever is sent", _game.GetNetwork().Delay);
            case 4:
                _game.GetNetwork().LosesDatagrams = !_game.GetNetwork().LosesDatagrams;
                return Tell("{0} datagrams", _game.GetNetwork().LosesDatagrams ? "loses" : "gets");
            case 5:
                return ComeBackForAnEnd();
            case 7:
                return Die();
            case 6: {
                constexpr std::pair<double, const char*> steps[] = {
                    {60, "minutes"}, {3600, "hours"}, {86400, "days"}, {365 * 86400, "years"}};
                const auto& [seconds, name] = steps[Next(std::size(steps))];
                const int count = (1 + Next(name[0] == 'y' ? 2 : 20)) * (Next(2) == 0 ? 1 : -1);
                Tell("sets the clock by {0} {1}", count, name);
                _hasSetClockBack |= count < 0;
                return _game->Clock.Set(_game->Clock.UtcNow() + TimeSpan::FromSeconds(seconds * count));
            }
            default:
                Tell("leaves the game for a while");
                _game->World.Pause();
                _game->Clock.Advance(TimeSpan::FromSeconds(1 + Next(600)));
                return _game->World.Resume();
        }
    }

    // Seconds before the Elites' play window, the end of a day and whatever ends with it, or that of the pass's season.
    void ComeBackForAnEnd() {
        const DateTime now = _game->Clock.UtcNow();
        const TimeSpan sinceMidnight = now - DateTime(now.Year(), now.Month(), now.Day());
        DateTime end = now - sinceMidnight + TimeSpan::FromHours(10 + 14 * Next(2));
        if (end <= now) end += TimeSpan::FromDays(1);
        const auto pass = Storage::BattlePass->TryGetActiveBattlePass();
        if (pass && Next(8) == 0) end = pass->Config.endTime;
        const TimeSpan early = TimeSpan::FromSeconds(2 + Next(8));
        Tell("leaves the game until {0} before {1}", early, end);
        _game->World.Pause();
        if (end - early > now) _game->Clock.Advance(end - early - now);
        _game->World.Resume();
    }

    void Restore() {
        _game.IsServerHanging = _game.GetNetwork().LosesDatagrams = false;
        _game.GetNetwork().Delay = {};
        if (!_game.Server) _game.StartServer();
    }

    // A tester changes the account without the game, a day that comes back begins with the next login, and a party
    // stays in the season in which it began.
    bool KnowsTheDay() const { return !_game.IsTester && !_hasSetClockBack && !PartyModule::InParty(); }

    // With a good connection, by Escape and by taps, most of them on what it hasn't tried yet.
    void GoHome() {
        Tell("goes home");
        Restore();
        for (int turn = 0; !_game.Sees("MainMenu/PlayButton"); ++turn) {
            if (testing::Test::HasFailure()) return;
            if (turn > 400) {
                std::string open;
                for (const LoadedScene* scene : _game->World.Scenes.GetAll()) open += " " + scene->GetName();
                const std::string reason =
                    SceneManager::IsSceneLoaded(Scene::MainMenu)
                        ? "; its button " + WhyUntouchable(*_game->Find("MainMenu/PlayButton")).value_or("is there")
                        : "";
                throw std::runtime_error("There is no way to the main menu from" + open + reason);
            }
            if (_game->World.IsQuitting()) {
                ComeAgain("has left the game");
                _game.StartAgain();
            } else if (GameController::Instance() && turn % 8 != 0) {
                Race();
            } else if (turn % 5 == 4 || SceneManager::GetLoadedScenes() == std::vector{Scene::MainMenu}) {
                TapSomething();
            } else {
                Press(Key::Escape);
            }
            _game->RunFrames(20);
        }
    }

    const int _seed;
    std::mt19937 _chance;
    int _deeds = 0;
    bool _hasSetClockBack = false;
    bool _isHurried = false;  // it taps on before it has looked, and often at the same place
    std::optional<TapRecord> _lastTap;
    std::optional<double> _lastEscape;
    std::map<std::string, int> _presses;  // by the path of what was pressed
    std::set<Scene> _visited;
    const Subscription _visits = SceneManager::OnLoadedScene.Subscribe([this](Scene scene) { _visited.insert(scene); });
    Journey _game;
    const RevealCheck _reveals{_game};
};

TEST(Journey, Monkey) {
    using Watch = std::chrono::steady_clock;
    const auto end = Watch::now() + std::chrono::minutes(ReadNumber("MONKEY_MINUTES", 0));
    const ExpectsMishaps log;
    std::set<Scene> visited;
    int seed = ReadNumber("MONKEY_SEED", 1);
    do {
        SCOPED_TRACE(Format("Again: MONKEY_SEED={0}", seed));
        Monkey monkey(seed);
        EXPECT_NO_THROW(monkey.Play(ReadNumber("MONKEY_STRETCHES", 6)));
        visited.insert(monkey.GetVisited().begin(), monkey.GetVisited().end());
        ++seed;
    } while (Watch::now() < end && !HasFailure());

    std::cerr << "The monkey was in";
    for (const Scene scene : visited) std::cerr << ' ' << ToText(scene);
    std::cerr << std::endl;
}

}  // namespace
}  // namespace Vantrell::Game
