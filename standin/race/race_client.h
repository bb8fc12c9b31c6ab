// A player without a screen. It connects as the game does and tells in a line each message and each change of its
// connection. When the server starts a race, it races with real rollback, pressing buttons like a restless child.
// It goes on listening when no race can be made of what the server sends.
#pragma once

#include "net/gameserver/racing_client.h"
#include "simulation/session/qelm_session.h"
#include "standin/race/plain_host.h"

namespace Vantrell::StandIn {

class RaceClient final : public Qelm::Network::RacingClient {
public:
    static constexpr TimeSpan FrameTime = TimeSpan::FromSeconds(1.0 / 30);
    static constexpr TimeSpan WaitForStatistics = TimeSpan::FromSeconds(10);

    struct Setup {
        Game::GameServerTarget Target;
        std::string PlayerId;
        std::string Token;
        const Qelm::QelmConfig* Config = nullptr;  // without, it only listens
        std::optional<Game::Match> Match = {};     // without, everybody has the default animal in quick play
        PlainHost::Printer Print = {};
    };
    enum class Status { Running, Finished, Failed };

    explicit RaceClient(Setup setup);

    void RunFrame();
    void Quit();  // says goodbye
    Status GetStatus() const { return _status; }

    Qelm::Network::GameServerModule& GetModule() { return _module; }
    const Qelm::QelmSession* GetSession() const { return _session.get(); }  // null without a race

    std::optional<Qelm::Network::GameServer::GameResultMessage> Result;
    std::optional<Qelm::Network::GameServer::PostGamePlayerStatsMessage> PlayerStats;
    std::optional<Qelm::Network::GameServer::PostGameTeamStatsMessage> TeamStats;
    // Of the own runner, by frame, as computed with the inputs that the server has confirmed. Frames that a full state
    // has passed over aren't among them.
    std::map<int, int> ConfirmedHashes;

private:
    void OnMessage(const Qelm::Network::GameServerMessage& message);
    void StartRace(int64_t seed);
    void NoteConfirmedHashes();
    void TellStateChanges();
    void CheckEnd();

    Qelm::QelmInput GatherInput(int frame) override;
    Qelm::Network::GameServerModule* FindModule() const override { return &_module; }
    void OnGameResult(const Qelm::Network::GameServer::GameResultMessage& result) override;
    void OnPlayerStats(const Qelm::Network::GameServer::PostGamePlayerStatsMessage& own) override { PlayerStats = own; }
    void OnTeamStats(const Qelm::Network::GameServer::PostGameTeamStatsMessage& own) override { TeamStats = own; }
    void OnDroppedByServer() override { _status = Status::Failed; }

    const Setup _setup;
    PlainHost _host;
    mutable Qelm::Network::GameServerModule _module{_host};
    Qelm::Network::GameServer::LobbyState _lobby;
    std::unique_ptr<Qelm::QelmSession> _session;
    Socket::VantUdpConnectionState _udpState{}, _tcpState{};  // as last told
    Status _status = Status::Running;
    TimeSpan _lastFrameAt = Current<Clock>().Steady();
    TimeSpan _resultAt;
    int _hashesNotedUpTo = 0;
};

}  // namespace Vantrell::StandIn
