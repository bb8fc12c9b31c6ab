// One player's end of an online race: it hands the server's messages to the session and its rollback driver, and sends
// the driver's uploads. Who derives from it gives the inputs and hears how the race ends.
#pragma once

#include <memory>

#include "net/gameserver/game_server_module.h"
#include "simulation/online/rollback_driver.h"

namespace Vantrell::Qelm::Network {

class RacingClient : protected RollbackDriver::Client {
public:
    const RollbackDriver* GetDriver() const { return _driver.get(); }  // null until the race begins

protected:
    ~RacingClient() = default;

    // The session must live for as long as this is called.
    void BeginOnlineRace(QelmSession& session, int maxSimulationFramesAhead);
    void ReceiveRaceMessage(const GameServerMessage& message);
    // Once in a displayed frame. The stopwatch counts from the server's frame 0.
    void RunDueFrames(int64_t stopwatchMs, float displayedFrameMs);

    bool IsConnected() const override;

private:
    virtual GameServerModule* FindModule() const = 0;  // null once it is gone
    virtual void OnGameResult(const GameServer::GameResultMessage& result) = 0;
    virtual void OnPlayerStats(const GameServer::PostGamePlayerStatsMessage& stats) = 0;  // the own ones only
    virtual void OnTeamStats(const GameServer::PostGameTeamStatsMessage& stats) = 0;
    virtual void OnDroppedByServer() = 0;

    void ReceiveMessages() override;
    void SendUpload(std::span<const uint8_t> controlData, std::span<const uint8_t> confirmedStates) override;

    QelmSession* _racedSession = nullptr;
    std::unique_ptr<RollbackDriver> _driver;
    GameServerMessage _upload;
    bool _hasResult = false;
};

}  // namespace Vantrell::Qelm::Network
