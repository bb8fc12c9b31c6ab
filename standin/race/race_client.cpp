/*
 * Plays one race as a client, frame by frame. RunFrame listens for messages, updates the
 * connection, advances the session and then decides whether the run is over. OnMessage keeps the
 * lobby until a start message brings the seed for StartRace, and passes later messages on to the
 * race. Once the status is no longer Running, the connection is closed and further frames do
 * nothing.
 */
#include "standin/race/race_client.h"

#include <random>

#include "model/config/game_configuration.h"
#include "net/gameserver/lobby.h"

namespace Vantrell::StandIn {

using namespace Qelm;
using namespace Qelm::Network;

namespace {

Game::Match MatchOfStrangers(const GameServer::LobbyState& lobby) {
    Game::Match match;
    for (const auto& entry : lobby.players()) match.matchPlayers.emplace_back().playerId = entry.playerid();
    return match;
}

}  // namespace

// The host reads from _setup, since the parameter has been moved from by then; _setup must
// therefore stay declared before _host.
RaceClient::RaceClient(Setup setup) : _setup(std::move(setup)), _host(_setup.PlayerId, _setup.Token, _setup.Print) {
    _module.Connect(_setup.Target);
}

void RaceClient::RunFrame() {
    if (_status != Status::Running) return;
    // The event belongs to all modules; hearing it in the own frame only, several clients can share a process.
    const auto listening = GameServerModule::OnReceiveGameServerMessageEvent.Subscribe<&RaceClient::OnMessage>(this);
    const TimeSpan now = Current<Clock>().Steady();
    // The exchange returns the previous time, so the first frame is measured from construction.
    const TimeSpan frameTime = now - std::exchange(_lastFrameAt, now);

    // Told before and after the update, so that a change made between frames isn't hidden by the
    // next one.
    TellStateChanges();
    _module.Update(static_cast<float>(frameTime.TotalSeconds()));
    TellStateChanges();
    if (_session && !Result) {
        RunDueFrames(_host.GetStopWatchTime(), static_cast<float>(frameTime.TotalMilliseconds()));
        NoteConfirmedHashes();
    }
    CheckEnd();
}

void RaceClient::CheckEnd() {
    const bool udpIsLost = _module.UdpClient && _module.UdpClient->HasTwoWayCommunication() && !IsConnected();
    const bool isLost = udpIsLost || _module.IsDestroyed();
    if (udpIsLost) _module.FlushIncomingUdpMessageQueue();  // the server's last words
    // A line lost after the result still counts as finished; without a result it is a failure.
    if (Result && (PlayerStats || isLost || _lastFrameAt - _resultAt >= WaitForStatistics)) {
        _status = Status::Finished;
    } else if (isLost) {
        _status = Status::Failed;
    }
    if (_status != Status::Running) Quit();
}

void RaceClient::Quit() {
    _module.Disconnect();
    TellStateChanges();
}

void RaceClient::TellStateChanges() {
    const auto tell = [&](std::string_view transport, const Socket::VantSocket* client, auto& told) {
        constexpr std::string_view names[] = {"Idle", "Connecting", "Connected", "Disconnected"};
        if (!client || client->GetConnectionState() == told) return;
        told = client->GetConnectionState();
        _host.Print("state {0} {1}", transport, names[static_cast<int>(told)]);
    };
    tell("udp", _module.UdpClient.get(), _udpState);
    tell("tcp", _module.TcpClient.get(), _tcpState);
}

void RaceClient::OnMessage(const GameServerMessage& message) {
    if (_host.Prints()) _host.Print("received {0} {1}", GetTypeName(message.type()), ToLogText(message));
    if (message.type() == MessageType::SERVER_CLOSES_CONNECTION) {
        _status = Status::Failed;
    } else if (_session) {
        ReceiveRaceMessage(message);
    } else if (message.type() == MessageType::LOBBY_STATE) {
        _lobby = message.lobbystate();
    } else if (message.type() == MessageType::GAME_STATE_CHANGE &&
               message.gamestateupdate().state() == GameServer::GameStateUpdate::START) {
        StartRace(message.gamestateupdate().sessionseed());
    }
}

void RaceClient::StartRace(int64_t seed) {
    if (!_setup.Config) return;
    const Game::Match match = _setup.Match.value_or(MatchOfStrangers(_lobby));
    _session = CreateClientSession(_lobby, match, seed, *_setup.Config, _host);
    // With _session still null, a later start message is tried again.
    if (!_session) return;
    BeginOnlineRace(*_session, Game::GameConfiguration::MaxSimulationFramesAhead);
    _host.Print("race started on map {0} as runner {1}", _session->GetMapId(), _session->LocalPlayerId);
}

void RaceClient::OnGameResult(const GameServer::GameResultMessage& result) {
    Result = result;
    _resultAt = _lastFrameAt;
}

void RaceClient::NoteConfirmedHashes() {
    if (!GetDriver()->IsInStep() || Result) return;
    // Both bounds must cover a frame: with an input horizon of 40 and server frame 38 consumed,
    // min(41, 38) confirms up to 38.
    const int confirmed = std::min(_session->GetInputHorizon() + 1, GetDriver()->GetMaxServerFrameConsumed());
    // If 20 was noted last and a resync came at 25, this goes on at 26 and leaves out 21 to 25.
    for (int frame = std::max(_hashesNotedUpTo, GetDriver()->GetLastResyncFrame()) + 1; frame <= confirmed; ++frame) {
        if (const auto hash = GetDriver()->GetLocalHash(frame)) ConfirmedHashes[frame] = *hash;
        // Moves on even without a hash, so a frame is asked for only once.
        _hashesNotedUpTo = frame;
    }
}

// Each choice is held for a few frames, and follows from the frame and the runner alone.
QelmInput RaceClient::GatherInput(int frame) {
    constexpr int framesPerChoice = 4;
    // Frames 8 to 11 all divide to 2 and so share a seed, which gives a frame the same buttons
    // when rollback asks for it again.
    std::mt19937 random(frame / framesPerChoice * QelmSession::MaxNumberOfPlayers + _session->LocalPlayerId);
    const auto oneIn = [&](unsigned count) { return random() % count == 0; };
    QelmInput input;
    // In odd choices oneIn isn't called here, which shifts the draws below. Reordering these lines
    // changes the buttons.
    input.Jump = frame / framesPerChoice % 2 == 0 && !oneIn(3);
    input.Action = oneIn(6);
    input.AbilityButton = oneIn(12);
    input.SpecialButton = oneIn(12);
    input.SlamButton = oneIn(40);
    input.HasAim = input.Action && oneIn(2);
    input.Aim = input.HasAim ? static_cast<int>(random() % (360 / QelmInput::AimInterval)) : 0;
    return input;
}

}  // namespace Vantrell::StandIn
