// A race server and its players in one process, on a network in memory and a clock that only moves here.
//   LocalRace race(ShippedMatch());
//   race.Join("ann");
//   race.RunUntilAllHaveLeft();
#pragma once

#include <list>

#include "standin/race/race_client.h"
#include "standin/race/single_race.h"
#include "support/log_capture.h"
#include "support/memory_sockets.h"
#include "support/test_race.h"

namespace Vantrell::StandIn {

inline SingleRace::Setup ShippedMatch(const Qelm::QelmConfig& config = Qelm::ShippedRaceConfig()) {
    const auto match = MatchFile::Load(std::string(MatchFile::DefaultPath), config);
    return {{}, match, FinishTimes::Load()};
}

// The shipped rules with a first map of a few seconds.
inline const Qelm::QelmConfig& ShortRaceConfig() {
    // Built once, on the first call, and handed out by reference. A LocalRace keeps only that
    // reference, so the object has to live as long as the race does.
    static const Qelm::QelmConfig config = [] {
        Qelm::QelmConfig copy = Qelm::ShippedRaceConfig();
        Qelm::MapConfig map = Qelm::FlatTrack(80);
        for (const int x : {10, 11, 12, 13, 35, 36, 37, 38}) map.PowerupBoxes.push_back(Qelm::Units(x, 1.5));
        copy.SetMap(1, std::move(map));
        return copy;
    }();
    return config;
}

class LocalRace {
public:
    static constexpr int ServerTurnsPerFrame = 4;

    // Members are built in declared order, so the clock and the network exist before the server,
    // and they go only after the clients and the server are gone. The match is copied for later
    // joins, while config is merely referred to and must outlive the race.
    explicit LocalRace(const SingleRace::Setup& setup, const Qelm::QelmConfig& config = Qelm::ShippedRaceConfig())
        : Server(setup, config), _match(setup.Match), _config(config) {}

    RaceClient& Join(const std::string& player) { return Join(player, player + "-token", _match.MatchId); }
    RaceClient& Join(const std::string& player, const std::string& token, const std::string& matchId, int port = 0) {
        const Game::GameServerTarget target{{Network.Here, port != 0 ? port : Server.UdpPort()}, matchId};
        return Clients.emplace_back(RaceClient::Setup{target, player, token, &_config, _match.ToMatch()});
    }

    void RunFrame() {
        // The server gets its time in four quarter frames, and the clients act once, after the
        // last of them.
        for (int turn = 0; turn < ServerTurnsPerFrame; ++turn) {
            Network.RunFor(RaceClient::FrameTime * (1.0 / ServerTurnsPerFrame));
            Server.Update();
        }
        for (RaceClient& client : Clients) client.RunFrame();
    }
    void RunFor(double seconds) {
        for (int frame = 0; frame < seconds * 30; ++frame) RunFrame();
    }
    // Whether that came about within the longest race.
    bool RunUntil(const std::function<bool()>& condition) {
        // At 30 frames a second, 10,000 frames are about 333 s. The condition is asked again for
        // the return value, so it must bear being asked twice in the same state.
        for (int frame = 0; frame < 10'000 && !condition(); ++frame) RunFrame();
        return condition();
    }
    bool RunUntilAllHaveLeft() {
        const auto runs = [](const RaceClient& client) { return client.GetStatus() == RaceClient::Status::Running; };
        // A client that has failed counts as gone too; whoever needs a finish must check for it.
        return RunUntil([&] { return Server.IsDone() && std::ranges::none_of(Clients, runs); });
    }

    TestClock Clock;
    LogCapture Log;
    Socket::MemorySockets Network{Clock};
    SingleRace Server;
    // A list, because Join hands out references that must survive later joins.
    std::list<RaceClient> Clients;

private:
    const MatchFile _match;
    const Qelm::QelmConfig& _config;
};

}  // namespace Vantrell::StandIn
