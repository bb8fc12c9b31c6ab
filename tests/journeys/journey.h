// The whole game from its start, with the real local server, played by taps and keys and read from the screen.
//   Journey game;
//   game.BeginAsNewPlayer();
//   game->Tap("Settings");
//   game.WaitFor("Music");
// What a player would wait for in vain is thrown, and so fails the test.
#pragma once

#include <deque>
#include <optional>

#include "foundation/services/http.h"
#include "game/start/wiring.h"
#include "net/sockets/sockets.h"
#include "platform/device/desktop_services.h"
#include "standin/backend/local_server.h"
#include "support/memory_sockets.h"
#include "support/screens/test_game.h"

namespace Vantrell::Game {

class Journey : public FreshPlayer, private Http {
public:
    using Road = std::function<void(Journey&)>;

    Journey() : Journey(Seat()) {}
    ~Journey() override { Close(); }

    // Two games on one machine, frame by frame in step, over real sockets. A game is full of what exists once in a
    // process, so the guest gets a process of its own.
    static void Together(const Road& host, const Road& guest);

    TestStage* operator->() { return &*_stage; }
    TestStage& operator*() { return *_stage; }

    void StartAgain();         // the program is closed with its server, and opened
    void StartAfterBothDie();  // as by kill -9: what was under way is lost
    void KillServer() {
        OnServerDies.Raise();
        Server.reset();
    }
    void StartServer();
    Socket::MemorySockets& GetNetwork() { return dynamic_cast<Socket::MemorySockets&>(*_network); }  // of one alone

    bool Sees(std::string_view path);
    void WaitUntil(std::string_view what, const std::function<bool()>& holds, double seconds = 10);
    void WaitFor(std::string_view path, double seconds = 10);
    void TapWhenThere(std::string_view path, double seconds = 10);
    void TapTwice(std::string_view path);                                        // before the server can answer
    void TapAlong(const std::convertible_to<std::string_view> auto&... paths) {  // from screen to screen
        ((TapWhenThere(paths), _stage->Settle()), ...);
    }

    void BeginAsNewPlayer();   // through consent and past the tutorial, to the main menu
    void WaitForMainMenu();    // and closes what pops up there, or claims the first reward when it must
    void WaitForConnection();  // that is lost
    void SignInAgain();        // without closing the program
    void StartRace();          // from the main menu to the countdown
    void RunRace();            // like a restless beginner, until the way to the results shows
    void LeaveResults();       // from there to the main menu
    void SeeRewardsThrough();  // waits for the reward screen, and hurries it to its end

    // The player's on the server. What is changed there reaches the game with the next login.
    const Backend::Player& Account();
    void EditAccount(const std::function<void(Backend::Player& player)>& change);
    static void MakeRegular(Backend::Player& player, int level);  // past the introduction, with the road claimed so far

    std::optional<Backend::LocalServer> Server;  // a guest has none
    Event<> OnServerDies;
    bool IsTester = false;         // from the next start on, for the game and its server
    bool IsServerHanging = false;  // it is there, and nothing reaches it or comes from it

private:
    struct Seat {
        std::string address = "127.0.0.1";
        int partner = -1;  // a stream to the other process
        bool isGuest = false;
    };

    explicit Journey(Seat seat);
    void Start();
    void Close();
    void Serve();
    void KeepStepWithPartner();
    void Send(HttpRequest request, OnFinished onFinished, OnProgress) override;

    Seat _seat;
    const DesktopServices _desktop;
    const Use<Http> _web{*this};
    struct Post {
        HttpRequest Request;
        OnFinished Finish;
        TimeSpan Due;
    };
    std::deque<Post> _posts;
    std::optional<TestStage> _stage;
    std::unique_ptr<Socket::SocketLoop> _network;
    std::optional<Use<Socket::Sockets>> _useNetwork;
    std::optional<Wiring> _wiring;
    DateTime _now{2026, 5, 13, 12};  // a Wednesday in season 5
};

}  // namespace Vantrell::Game
