#include "standin/race/hosted_race.h"

#include "simulation/behaviors/rules/game_modes.h"
#include "simulation/session/replay.h"

namespace Vantrell::StandIn {

using namespace Qelm;
using namespace Qelm::Network;

namespace {

// Nothing in a custom game itself notices the finish. Its clients learn of it from the server's states.
GameMode RulesOf(GameMode mode) { return mode == GameMode::CustomGame ? GameMode::QuickPlay : mode; }

}  // namespace

HostedRace::HostedRace(const MatchFile& match, RaceLedger& ledger, const QelmConfig& config,
                       const std::vector<bool>& isPresent, RemotePlayer::Detail detail, Sender send)
    : _match(match),
      _ledger(ledger),
      _send(std::move(send)),
      _session({.randomSeed = match.Seed, .mapId = match.MapId, .gameMode = RulesOf(match.Mode), .isServer = true},
               config),
      _lobby(CreateMessage(MessageType::LOBBY_STATE)) {
    _session.SetIsReplay();  // counts down as long as the clients do
    if (!match.ReplayId.empty()) _session.RecordReplay();
    GameServer::LobbyState& lobby = *_lobby.mutable_lobbystate();
    lobby.set_mapid(match.MapId);
    lobby.set_replayid(match.ReplayId);
    for (size_t seat = 0; seat < match.Players.size(); ++seat) {
        const MatchFile::Player& player = match.Players[seat];
        const BotSetup bot{true, static_cast<BotDifficultySetting>(player.Difficulty)};
        PlayerEntity& runner = _session.CreatePlayer(_session.GetPlayerSpawnPos(static_cast<int>(seat)), player.Animal,
                                                     false, isPresent[seat] ? nullptr : &bot);
        runner.PlayerId = player.Id;
        _isSettled.push_back(player.IsHuman() && !isPresent[seat]);  // what the stand-in wins is nobody's
        _hasCrossedLine.push_back(false);

        auto& entry = *lobby.add_players();
        entry.set_identity(runner.GetId());
        entry.set_playerid(player.Id);
        entry.set_difficultysetting(isPresent[seat] ? 0 : player.Difficulty + 1);
        if (runner.Team && seat % 2 == 1) {
            auto& team = *lobby.add_teams();
            team.set_playera_id(match.Players[seat - 1].Id);
            team.set_playerb_id(player.Id);
            _ledger.DescribeTeam(team);
        }
    }
    for (size_t seat = 0; seat < match.Players.size(); ++seat) {
        PlayerEntity& runner = *_session.GetAllPlayers()[seat];
        if (!isPresent[seat]) continue;
        _humans.push_back({seat, RemotePlayer(_session, runner, detail)});
        _humans.back().Hashes.push_back(runner.GetHashCode(0));
    }
    _session.TriggerOnSessionReady();
    _startedAt = Current<Clock>().Steady();
}

void HostedRace::SendLobbyAndStart(size_t seat) {
    Message start = CreateMessage(MessageType::GAME_STATE_CHANGE);
    start.mutable_gamestateupdate()->set_state(GameServer::GameStateUpdate::START);
    start.mutable_gamestateupdate()->set_sessionseed(_match.Seed);
    _send(seat, _lobby);
    _send(seat, std::move(start));
}

bool HostedRace::OwesResults() const {
    const auto isOwed = [this](const Human& one) { return !_isSettled[one.Seat] && !IsRacedByHuman(one.Seat); };
    return !IsOver() && std::ranges::any_of(_humans, isOwed);
}

bool HostedRace::IsRacedByHuman(size_t seat) const {
    const PlayerEntity& runner = *_session.GetAllPlayers()[seat];
    return !runner.IsBot && !runner.IsDisconnected;
}

void HostedRace::ReceiveUpload(size_t seat, const Message& upload) {
    if (IsOver()) return;
    if (!IsRacedByHuman(seat)) return _send(seat, NewsOfLeaving(seat));  // the first news may have been lost
    Human& human = *std::ranges::find(_humans, seat, &Human::Seat);
    ++human.Uploads;
    if (!human.Remote.ReceiveUpload(ViewOf(upload.controldata()), ViewOf(upload.confirmedstates()))) {
        ++human.UploadsDropped;
    }
}

void HostedRace::FinishPrematurely() {
    if (IsOver()) return;
    _session.FinishPrematurely();
    SendToAll(CreateMessage(MessageType::PREMATURE_FINISH));
}

void HostedRace::Leave(size_t seat) {
    if (!IsRacedByHuman(seat)) return;
    PlayerEntity& runner = *_session.GetAllPlayers()[seat];
    // Who is home has done all there is to do, and is paid once it is known who has won.
    if (!runner.HasFinishedRace(0)) {
        if (!_isSettled[seat]) _ledger.Forfeit(seat);
        _isSettled[seat] = true;
    }

    constexpr int copies = 3;  // nobody acknowledges it
    for (int copy = 0; copy < copies; ++copy) SendToAll(NewsOfLeaving(seat));
    _session.SetDisconnected(runner);
}

HostedRace::Message HostedRace::NewsOfLeaving(size_t seat) const {
    Message news = CreateMessage(MessageType::DISCONNECTED);
    news.mutable_disconnectedmessage()->set_identity(_session.GetAllPlayers()[seat]->GetId());
    return news;
}

void HostedRace::Update() {
    const double dueFrame = (Current<Clock>().Steady() - _startedAt).TotalSeconds() * QelmConfig::FramesPerSecond;
    while (_session.GetFrameCounter() <= dueFrame && !IsOver()) Step();
    const bool isWatched = std::ranges::any_of(_humans, [this](const Human& one) { return IsRacedByHuman(one.Seat); });
    for (int frame = 0; frame < FramesInAHurry && !isWatched && OwesResults(); ++frame) Step();
}

void HostedRace::Step() {
    _session.FixedUpdate();
    _session.FlushAllEvents();  // nobody looks on
    _session.ClearAllFrameEvents();
    for (size_t seat = 0; seat < _hasCrossedLine.size(); ++seat) {
        const PlayerState& state = _session.GetAllPlayers()[seat]->GetPlayerState(0);
        if (state.BodyState.Position.X >= _session.FinishLinePos.X) _hasCrossedLine[seat] = true;
    }
    for (Human& human : _humans) {
        human.Hashes.push_back(human.Remote.GetRunner().GetHashCode(0));
        if (!IsRacedByHuman(human.Seat)) continue;
        SendState(human);
        if (_session.GetFrameCounter() % FramesPerReport == 0) SendVitals(human);
        DropIfStandingStill(human);
    }
    for (size_t seat = 0; seat < _isSettled.size(); ++seat) {
        if (!_isSettled[seat] && IsPlaceKnown(seat)) Settle(seat);
    }
    if (!IsOver()) return;
    if (!_match.ReplayId.empty()) _ledger.KeepReplay(_session.CreateReplay().ToJson());
    SendResult();
}

void HostedRace::SendState(Human& human) {
    const Bytes state = human.Remote.WriteStateMessage();
    Message message = CreateMessage(MessageType::SERVER_STATE);
    message.set_statedata(state.data(), state.size());
    _send(human.Seat, std::move(message));
    ++human.StatesSent;
}

void HostedRace::SendVitals(Human& human) {
    const NetworkVitals vitals = human.Remote.TakeVitals();
    Message report = CreateMessage(MessageType::NETWORK_VITALS);
    auto& fields = *report.mutable_networkvitalsmessage();
    fields.set_serverframe(vitals.serverFrame);
    fields.set_missinginputs(vitals.missingInputs);
    fields.set_hasavginputframesahead(vitals.avgInputFramesAhead.has_value());
    fields.set_avginputframesahead(vitals.avgInputFramesAhead.value_or(0));
    _send(human.Seat, std::move(report));

    Message ping = CreateMessage(MessageType::PING_CLIENT);
    ping.mutable_ping()->set_timestamp(GetTimestamp(Current<Clock>().UtcNow()));
    _send(human.Seat, std::move(ping));
}

void HostedRace::DropIfStandingStill(Human& human) {
    const PlayerEntity& runner = human.Remote.GetRunner();
    if (_session.GetFrameCounter() < _session.GetCountdownFrames() || runner.HasFinishedRace(0)) return;
    const Fixed x = runner.GetPlayerState(0).BodyState.Position.X;
    // Who fights with a wall gets nowhere, and yet is there. A button that lies held says nothing.
    const bool isPlaying = !runner.GetInput(0)->IdenticalButtons(*runner.GetPrecedingInput(0));
    const bool isMoving = x > human.FurthestX + NOX::FixedMath::One;
    if (isMoving) human.FurthestX = x;
    human.FramesStoodStill = isMoving || isPlaying ? 0 : human.FramesStoodStill + 1;
    if (human.FramesStoodStill >= StandingStillFrames) Leave(human.Seat);
}

// A client waits only ten seconds from then on, and the others may need longer than that.
bool HostedRace::IsPlaceKnown(size_t seat) const {
    if (IsOver()) return true;
    if (!_session.GetAllPlayers()[seat]->HasFinishedRace(0)) return false;
    const auto* duos = _session.TryGetSessionBehaviorOfType<DuosBehavior>();
    return !duos || duos->GetWinningTeam();
}

int HostedRace::FinishFrameOf(const PlayerEntity& runner) const {
    return _hasCrossedLine[runner.PlayerIndex] ? runner.GetPlayerState(0).FinishFrame : 0;
}

void HostedRace::SettleTheRest() {
    for (size_t seat = 0; seat < _isSettled.size(); ++seat) Settle(seat);
}

void HostedRace::Settle(size_t seat) {
    if (_isSettled[seat]) return;
    _isSettled[seat] = true;
    const PlayerEntity& runner = *_session.GetAllPlayers()[seat];
    const auto placeOf = [](const PlayerEntity& one) {
        return std::clamp(one.GetRacePosition(0), 1, QelmSession::MaxNumberOfPlayers);
    };
    const int finish = FinishFrameOf(runner), frames = finish > 0 ? finish : QelmSession::MaxFrameCount;
    Game::Economy::RaceOutcome outcome{.Mode = _match.Mode,
                                       .AnimalId = _match.Players[seat].Animal.id,
                                       .Place = placeOf(runner),
                                       .HasWon = placeOf(runner) == 1,
                                       .Milliseconds = frames * 1000 / QelmConfig::FramesPerSecond,
                                       .Deeds = _session.GameStats.GetPlayerStats(runner.PlayerIndex)};
    const auto* duos = _session.TryGetSessionBehaviorOfType<DuosBehavior>();
    if (duos) {
        outcome.PlaceOfMate = placeOf(*_session.GetTeamMate(runner));
        outcome.HasWon = duos->GetWinningTeam() == runner.Team;
    }

    const auto statistics = _ledger.Settle(seat, outcome);
    if (!statistics || !IsRacedByHuman(seat)) return;
    Message ofPlayer = CreateMessage(MessageType::POST_GAME_PLAYER_STATS);
    *ofPlayer.mutable_postgameplayerstatsmessage() = statistics->Player;
    _send(seat, std::move(ofPlayer));
    if (!duos) return;
    Message ofTeam = CreateMessage(MessageType::POST_GAME_TEAM_STATS);
    if (statistics->Team) *ofTeam.mutable_postgameteamstatsmessage() = *statistics->Team;
    ofTeam.mutable_postgameteamstatsmessage()->set_podiumposition(outcome.HasWon ? 1 : 2);
    _send(seat, std::move(ofTeam));
}

void HostedRace::SendResult() {
    Message message = CreateMessage(MessageType::GAME_RESULT);
    for (const PlayerEntity* runner : _session.GetAllPlayers()) {
        auto& result = *message.mutable_gameresultmessage()->add_playerresults();
        result.set_playerid(runner->PlayerId);
        result.set_entityid(runner->GetId());
        result.set_placement(runner->GetRacePosition(0));
        result.set_finishframe(FinishFrameOf(*runner));
    }
    SendToAll(message);
}

void HostedRace::SendToAll(const Message& message) {
    for (const Human& human : _humans) {
        if (IsRacedByHuman(human.Seat)) _send(human.Seat, message);
    }
}

}  // namespace Vantrell::StandIn
