/*
 * Routes the messages of a running race to the rollback driver, the session or the deriving class,
 * and serves the driver in the other direction. BeginOnlineRace has to come first, since the
 * message and frame methods use the driver and the session without asking whether they exist. The
 * network module is looked up anew for each use, because it can disappear during the race.
 */
#include "net/gameserver/racing_client.h"

#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm::Network {

void RacingClient::BeginOnlineRace(QelmSession& session, int maxSimulationFramesAhead) {
    _racedSession = &session;
    // The conversion to Client is made here because that base is protected: std::make_unique would
    // have no access to it.
    _driver = std::make_unique<RollbackDriver>(session, static_cast<Client&>(*this), maxSimulationFramesAhead);
}

void RacingClient::ReceiveRaceMessage(const GameServerMessage& message) {
    switch (message.type()) {
        case MessageType::SERVER_STATE:
            return _driver->ReceiveState(ViewOf(message.statedata()), ViewOf(message.eventdata()));
        case MessageType::RELIABLE_SERVER_STATE:
            return _driver->ReceiveEvents(ViewOf(message.eventdata()));
        case MessageType::NETWORK_VITALS: {
            if (!message.has_networkvitalsmessage()) return;
            const auto& vitals = message.networkvitalsmessage();
            // An absent average stays nullopt, so the driver can tell it from a measured 0.
            const auto ahead =
                vitals.hasavginputframesahead() ? std::optional(vitals.avginputframesahead()) : std::nullopt;
            return _driver->ReceiveVitals({vitals.serverframe(), ahead, vitals.missinginputs()});
        }
        case MessageType::PREMATURE_FINISH:
            return _racedSession->FinishPrematurely();
        case MessageType::DISCONNECTED:
            if (PlayerEntity* runner = _racedSession->GetPlayer(message.disconnectedmessage().identity())) {
                _racedSession->SetDisconnected(*runner);
                // Once the result is in, losing the own connection is no longer reported as being
                // dropped.
                if (runner->IsLocalPlayer && !_hasResult) OnDroppedByServer();
            }
            return;
        case MessageType::GAME_RESULT:
            // The order of the two tests matters: a message without a result returns before the
            // flag is set, so a later complete one still counts, while a repeated result is
            // ignored.
            if (!message.has_gameresultmessage() || std::exchange(_hasResult, true)) return;
            _driver->ReceiveGameResult();
            return OnGameResult(message.gameresultmessage());
        case MessageType::POST_GAME_PLAYER_STATS: {
            const auto& stats = message.postgameplayerstatsmessage();
            const PlayerEntity& own = *_racedSession->GetPlayer(_racedSession->LocalPlayerId);
            if (stats.playerid() == own.PlayerId) OnPlayerStats(stats);
            return;
        }
        case MessageType::POST_GAME_TEAM_STATS:
            return OnTeamStats(message.postgameteamstatsmessage());
        default:
            return;
    }
}

void RacingClient::RunDueFrames(int64_t stopwatchMs, float displayedFrameMs) {
    RaceTimes times{.stopwatch = stopwatchMs, .displayedFrame = displayedFrameMs};
    // Without a module the two network times keep the defaults of RaceTimes, and the driver still
    // runs its frames.
    if (const GameServerModule* module = FindModule()) {
        times.halfRtt = module->GetHalfRTT();
        times.msAheadPadding = module->GetMsAheadPadding();
    }
    _driver->RunFixedUpdate(times);
}

bool RacingClient::IsConnected() const {
    const GameServerModule* module = FindModule();
    return module && module->HasSocketConnection();
}

void RacingClient::ReceiveMessages() {
    if (GameServerModule* module = FindModule()) {
        module->FlushIncomingUdpMessageQueue();
        module->FlushIncomingTcpMessageQueue();
    }
}

void RacingClient::SendUpload(std::span<const uint8_t> controlData, std::span<const uint8_t> confirmedStates) {
    // Both fields are overwritten in each call, so the reused message carries nothing over from
    // the last upload.
    _upload.set_controldata(controlData.data(), controlData.size());
    _upload.set_confirmedstates(confirmedStates.data(), confirmedStates.size());
    FindModule()->Send(_upload);
}

}  // namespace Vantrell::Qelm::Network
