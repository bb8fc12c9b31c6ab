// The surroundings of a connection in a program without screens: it says in a line what it is asked to do, and leaves
// the preferences of the real game on this machine alone.
#pragma once

#include "foundation/format.h"
#include "foundation/time/clock.h"
#include "net/gameserver/game_server_host.h"

namespace Vantrell::StandIn {

// Answers a connection's questions about its player and turns what it asks of the game into
// printed lines. The id and token come from the constructor, the other settings are fixed neutral
// values. The only state that changes is the start of the stopwatch: StartGameWatch sets it, and
// GetStopWatchTime measures from it.
class PlainHost : public Qelm::Network::GameServerHost {
public:
    using Printer = std::function<void(std::string_view line)>;

    PlainHost(std::string playerId, std::string token, Printer print)
        : _playerId(std::move(playerId)), _token(std::move(token)), _print(std::move(print)) {}

    // Lets a caller avoid building long text for nobody: Print is silent without a printer, but
    // its arguments have been evaluated by then.
    bool Prints() const { return _print != nullptr; }
    void Print(std::string_view format, const auto&... values) const {
        if (_print) _print(Format(format, values...));
    }

    // In milliseconds.
    int64_t GetStopWatchTime() const {
        // The cast cuts off the fraction, so 33.9 ms reads as 33.
        return static_cast<int64_t>((Current<Clock>().Steady() - _raceBegan).TotalMilliseconds());
    }

    void StartGameWatch(TimeSpan, int64_t extraMs) override {
        // Setting the start back makes the watch run ahead: with extraMs at 250, a reading 100 ms
        // later gives 350.
        _raceBegan = Current<Clock>().Steady() - TimeSpan::FromMilliseconds(extraMs);
        Print("host stopwatch starts at {0} ms", extraMs);
    }
    void GotoMainMenu(std::string_view headerTerm, std::string_view bodyTerm) override {
        Print("host main menu, dialogue {0} {1}", headerTerm, bodyTerm);
    }
    void LogEvent(std::string_view name, Game::AnalyticsParameters) override { Print("host event {0}", name); }
    void LogBreadcrumb(std::string_view) override {}
    void DisplayData(std::string_view, int64_t) override {}

    std::string PlayerId() override { return _playerId; }
    std::string AuthToken() override { return _token; }
    bool ForceTcpConnection() override { return false; }
    int LastGameAddedRTT() override { return 0; }
    void SetLastGameAddedRTT(int) override {}
    const Game::LagAmount* SimulatedLag() override { return nullptr; }
    Game::ServerPorts Ports() override { return {}; }

private:
    const std::string _playerId, _token;
    const Printer _print;
    TimeSpan _raceBegan;
};

}  // namespace Vantrell::StandIn
