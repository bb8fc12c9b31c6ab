/*
 * Plays the whole game in a test, on a stage with its own clock, files and scenes, against a local
 * server. Frames drive everything: a pump component calls Serve late in the frame, and Serve moves
 * the network, updates the server and answers the HTTP requests that Send has queued. The waiting
 * methods run such frames until their condition holds, or throw. Close and Start take the game
 * down and set it up again within one Journey, with _now carrying the time across. Under Together
 * two processes exchange one message each way per frame.
 */
#include "journeys/journey.h"

#include <gmock/gmock.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include "app/diagnostics/testers_mode.h"
#include "app/online/social_server.h"
#include "app/online/social_server_module.h"
#include "app/screens/scene_manager.h"
#include "model/account/onboarding_steps.h"
#include "model/account/player_account.h"
#include "model/config/award_configuration.h"
#include "model/config/network_config.h"
#include "platform/frame/routine.h"
#include "platform/objects/object_fields.h"
#include "platform/touch/touch_input.h"
#include "race/driver/game_controller.h"
#include "race/driver/race_connection.h"
#include "support/race/tutorial.h"
#include "support/screens/sight.h"
#include "ui/account/start/soft_restart.h"

namespace Vantrell::Game {

namespace {

// Work must be set before the first late frame, since calling an empty std::function throws.
class EachFrame final : public Component {
public:
    static const ObjectType<EachFrame> Type;
    std::function<void()> Work;

private:
    void OnLateFrame() override { Work(); }
};

const ObjectType<EachFrame> EachFrame::Type{"EachFrame"};

// Nothing once the other process has ended.
std::optional<std::string> Hear(int stream) {
    // One message, with its leading mark, has to fit into these 65536 bytes; a packet socket drops
    // the rest of a longer one.
    std::string message(1 << 16, 0);
    const ssize_t size = recv(stream, message.data(), message.size(), 0);
    return size > 0 ? std::optional(message.substr(1, size - 1)) : std::nullopt;
}

// The leading '>' keeps empty words from being an empty packet, which recv would report as 0, just
// like the end of the stream. MSG_NOSIGNAL turns writing to an ended partner into an error instead
// of a deadly signal; the next Hear notices the end.
void Say(int stream, const std::string& words) {
    const std::string message = '>' + words;
    send(stream, message.data(), message.size(), MSG_NOSIGNAL);
}

}  // namespace

Journey::Journey(Seat seat) : _seat(std::move(seat)) {
    Device.Version = Device::Default().AppVersion();
    Start();
}

// The address comes from the process id before the fork, so both sides share it: 70000 gives
// 127.2.17.112. Host and guest then each play their road in a Journey of their own, and the
// guest's failures come back as its exit status.
void Journey::Together(const Road& host, const Road& guest) {
    // An address of its own, on which the usual ports are free.
    const std::string address = Format("127.{0}.{1}.{2}", 1 + (getpid() >> 16), getpid() >> 8 & 255, getpid() & 255);
    int ends[2];
    ASSERT_EQ(socketpair(AF_UNIX, SOCK_SEQPACKET, 0, ends), 0);
    // Text still in the buffers would be copied by fork and printed twice.
    std::fflush(nullptr);
    const pid_t child = fork();
    const bool isGuest = child == 0;
    // The host keeps ends[0] and the guest ends[1]. A process that held on to its partner's end
    // too would never hear the stream close.
    close(ends[!isGuest]);
    EXPECT_NO_THROW({
        Journey game({address, ends[isGuest], isGuest});
        (isGuest ? guest : host)(game);
        // The server stays for as long as the guest needs it.
        while (!isGuest && game._seat.partner >= 0) game->RunFrames(1);
    }) << (isGuest ? "the guest" : "the host");
    close(ends[isGuest]);
    std::fflush(nullptr);
    // The guest must not return into the test runner, or it would go on with the remaining tests.
    // As _exit flushes nothing, that is done just before.
    if (isGuest) _exit(testing::Test::HasFailure());
    int status = 0;
    waitpid(child, &status, 0);
    EXPECT_EQ(status, 0) << "the guest has failed";
}

// The order matters: the clock is set before anything reads it, the network is in use before the
// server starts, and the pump exists before the wiring starts the game.
void Journey::Start() {
    _stage.emplace();
    _stage->Clock.Set(_now);
    Begin(_stage->Files);
    Records = {};
    NetworkConfig::Instance().OverriddenAddress = NetworkConfig::Instance().DefaultEchoHost = _seat.address;
    if (_seat.partner < 0) {
        _network = std::make_unique<Socket::MemorySockets>(_stage->Clock);
    } else {
        _network = Socket::SocketLoop::Create();
    }
    _useNetwork.emplace(*_network);
    if (!_seat.isGuest) StartServer();

    SceneObject* pump = SceneObject::Create("Journey");
    pump->SurviveSceneLoads();
    pump->AddComponent<EachFrame>()->Work = [this] { Serve(); };
    _wiring.emplace(Hooks);
    if (IsTester) TestersMode::TurnOn();
    _wiring->Start();
}

// The folder is the same at each start, so a restarted server finds the accounts of the one
// before.
void Journey::StartServer() {
    Backend::Settings settings = Backend::Settings::Load();
    settings.Address = settings.AnnouncedAddress = _seat.address;
    settings.DataFolder = Device.PersistentFolder() / "server";
    settings.ObeysTesters = IsTester;
    Server.emplace(settings, Config::QelmConfig());
}

// The connections must end while their network is there, and that while its clock is.
void Journey::Close() {
    IsServerHanging = false;
    const auto leave = [&] {
        for (const LoadedScene* scene : _stage->World.Scenes.GetAll()) _stage->World.Scenes.Unload(scene->GetName());
        _stage->RunFrames(1);
        RaceConnection::Close();
        SocialServerModule::Restart();
    };
    leave();
    _stage->RunFor(6);
    leave();  // what a restart that was under way has opened
    // Read before the stage and its clock go, so that the next Start continues from this time.
    _now = _stage->Clock.UtcNow();
    _posts.clear();
    Server.reset();
    _useNetwork.reset();
    _network.reset();
    _stage.reset();
    _wiring.reset();
}

void Journey::StartAgain() {
    Close();
    Start();
}

// The game saves its preferences after each frame, and so what it does while it is taken down here doesn't count.
void Journey::StartAfterBothDie() {
    const MemoryPreferences preferences = Preferences;
    const MemorySecrets secrets = Secrets;
    // With the server gone first, nothing sent during the seconds that Close runs can still change
    // its data.
    KillServer();
    Close();
    Preferences = preferences;
    Secrets = secrets;
    Start();
}

// While the server hangs, neither the sockets nor the posts move, and a partner blocks in Hear
// until the next exchange.
void Journey::Serve() {
    if (IsServerHanging) return;
    _network->RunFor({});
    if (Server) Server->Update();
    if (_seat.partner >= 0) KeepStepWithPartner();
    if (!_seat.isGuest) {
        // The queue is taken out first, so posts that aren't due and requests sent from within a
        // callback land in a fresh one and wait for a later frame.
        for (Post& post : std::exchange(_posts, {})) {
            if (post.Due > _stage->Clock.Steady()) {
                _posts.push_back(std::move(post));
            } else {
                post.Finish(Server ? Server->Answer(post.Request) : HttpResponse{"Nobody listens"});
            }
        }
    }
    // A second turn for the network, so that what the server has just written needn't wait for the
    // next frame.
    _network->RunFor({});
}

// In each frame the guest says the address and body of a request, or nothing, and waits for the host's answer.
void Journey::KeepStepWithPartner() {
    if (_seat.isGuest) {
        Say(_seat.partner, _posts.empty() ? "" : _posts.front().Request.Url + '\n' + _posts.front().Request.Body);
    }
    const auto heard = Hear(_seat.partner);
    if (!heard) {
        _seat.partner = -1;
    } else if (!_seat.isGuest) {
        // The first newline ends the address, so a body may contain more of them. Without one,
        // both limits fall back to the size, as substr throws beyond it: an empty message gives an
        // empty address and body.
        const size_t urlEnd = std::min(heard->find('\n'), heard->size());
        HttpRequest request{.Url = heard->substr(0, urlEnd),
                            .Body = heard->substr(std::min(urlEnd + 1, heard->size()))};
        // The verb isn't sent across, and so it is told from whether there is a body.
        if (!request.Body.empty()) request.Method = HttpRequest::Verb::Post;
        // An answer goes out even when nothing was asked, because the guest is waiting for one.
        Say(_seat.partner, heard->empty() ? "" : Server->Answer(request).Body);
    } else if (!_posts.empty()) {
        const OnFinished finish = _posts.front().Finish;
        _posts.pop_front();
        finish({{}, 200, *heard});
    }
}

void Journey::Send(HttpRequest request, OnFinished onFinished, OnProgress) {
    // A game with a partner runs on real sockets, for which GetNetwork would throw, so its delay
    // is zero. Otherwise the delay counts for the way there and back: 50 ms makes a post due after
    // 100 ms.
    const TimeSpan delay = _seat.partner < 0 ? GetNetwork().Delay : TimeSpan();
    _posts.push_back({std::move(request), std::move(onFinished), _stage->Clock.Steady() + delay * 2});
}

bool Journey::Sees(std::string_view path) { return _stage->CanTouch(path); }

// The seconds are those of the stage, counted in frames. A condition that holds already costs no
// frame.
void Journey::WaitUntil(std::string_view what, const std::function<bool()>& holds, double seconds) {
    for (int frame = 0; !holds(); ++frame) {
        if (frame > seconds * TestStage::FramesPerSecond) {
            std::string open;
            for (const LoadedScene* scene : _stage->World.Scenes.GetAll()) open += " " + scene->GetName();
            throw std::runtime_error(Format("Waited in vain for {0}; open are{1}", what, open));
        }
        _stage->RunFrames(1);
    }
}

void Journey::WaitFor(std::string_view path, double seconds) {
    WaitUntil(
        path, [&] { return Sees(path); }, seconds);
}

// A player lets it pop in first, and has seen it when the finger comes down.
void Journey::TapWhenThere(std::string_view path, double seconds) {
    WaitFor(path, seconds);
    _stage->RunFor(TouchInput::DoublePressTime);
    _stage->Tap(path);
}

void Journey::TapTwice(std::string_view path) {
    WaitFor(path);
    _stage->RunFor(TouchInput::DoublePressTime);
    // The place is noted before the first tap, which may take the button away; the second tap goes
    // to the bare place.
    const Vector2 place = _stage->PlaceOf(path);
    IsServerHanging = true;
    _stage->Tap(path);
    _stage->TapAt(place);
    IsServerHanging = false;
}

void Journey::BeginAsNewPlayer() {
    TapWhenThere("Gdpr/Accept");
    TapWhenThere("SetUsername/CloseButton");
    TapWhenThere("InGame_Onboarding/Skip");
    TapWhenThere("ModalDialogue/AcceptButton");
    WaitForMainMenu();
}

void Journey::WaitForMainMenu() {
    WaitUntil("the main menu", [] { return SceneManager::IsSceneLoaded(Scene::MainMenu); });
    _stage->RunFor(3);
    // A loaded menu may still be covered. Up to five popups are closed, and the wait then ends
    // without an error even if the play button is still hidden.
    for (int popups = 0; popups < 5 && !Sees("MainMenu/PlayButton"); ++popups) {
        if (Sees("MainMenu/ForcedPrompt/Backdrop")) {
            TapWhenThere("MainMenu/Top/Road");
            TapWhenThere("RunnersRoad/warm-up/Card");
            _stage->RunFor(1);
        }
        _stage->Press(Key::Escape);
        _stage->RunFor(1);
    }
}

void Journey::WaitForConnection() {
    WaitUntil(
        "the connection", [] { return SocialServer::Instance().IsConnectedAndAuthenticated(); }, 30);
    _stage->RunFor(1);
}

void Journey::SignInAgain() {
    SoftRestart::Load();
    // Without these frames the wait could be content with the old main menu.
    _stage->RunFrames(2);
    WaitForMainMenu();
}

const Backend::Player& Journey::Account() { return Server->GetWorld().Players.At(Storage::Account->PlayerId()); }

// Needs a running Server, which a guest doesn't have, and a signed-in account to name the player.
void Journey::EditAccount(const std::function<void(Backend::Player&)>& change) {
    Backend::World& world = Server->GetWorld();
    world.Transact([&] { change(world.Players.Edit(Storage::Account->PlayerId())); });
}

// At level 5, the steps that require 5 or less are added. Ids already claimed aren't looked for,
// so a second call adds them again.
void Journey::MakeRegular(Backend::Player& player, int level) {
    player.Level = level;
    for (const RunnersRoadStep& step : Config::Awards().RunnersRoad.Steps) {
        if (step.AccountLevelRequired <= level) player.ClaimedRoadSteps.push_back(step.Id);
    }
    player.SyncedSettings[SettingsType::Onboarding] = static_cast<int64_t>(OnboardingSettingUtils::GetAll(true));
}

void Journey::StartRace() {
    _stage->Tap("MainMenu/PlayButton");
    WaitUntil(
        "the countdown", [&] { return _stage->World.Scenes.Find("Countdown") != nullptr; }, 5);
}

void Journey::RunRace() {
    // Also ends when the GameController is gone. The pauses repeat as 14, 4 and 4 frames, so the
    // limit allows at least 4414 frames.
    for (int turn = 0; GameController::Instance() && !Sees("Exit/Results"); ++turn) {
        if (turn > 600) throw std::runtime_error("The race doesn't end");
        _stage->Press(Key::Space);
        PressLetter(*_stage, turn % 2 == 0 ? 'd' : 'f');
        _stage->RunFrames(turn % 3 == 0 ? 14 : 4);
    }
}

void Journey::SeeRewardsThrough() {
    // Without this wait, the loop below would end at once when the screen hasn't loaded yet.
    WaitUntil("the rewards", [] { return SceneManager::IsSceneLoaded(Scene::ItemReward); });
    for (int presses = 0; SceneManager::IsSceneLoaded(Scene::ItemReward); ++presses) {
        if (presses > 100) throw std::runtime_error("The reward screen doesn't end");
        _stage->Press(Key::Escape);
        _stage->RunFrames(10);
    }
}

void Journey::LeaveResults() {
    _stage->Tap("Exit/Results");
    TapWhenThere("PostGame/Continue", 30);
    WaitForMainMenu();
}

}  // namespace Vantrell::Game
