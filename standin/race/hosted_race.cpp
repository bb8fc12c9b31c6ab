/*
 * Runs one race on the server and tells its human players how it goes. The constructor fills the
 * seats, Update steps the session up to the clock, and a step sends states, drops idle players and
 * books the seats whose outcome is known. Booking is driven by _due: a seat becomes Nothing once
 * the ledger has taken it, so it isn't booked twice, and a refusal leaves it for a later try. The
 * session's players, _due and _hasCrossedLine are all indexed by seat. The lobby is prepared here,
 * but goes out only when the caller asks for it with SendLobbyAndStart.
 */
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

// Keeps references to the match and the ledger, so both must outlive the race. isPresent needs an
// entry for each seat.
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
        _due.push_back(player.IsHuman() && !isPresent[seat] ? Due::Nothing : Due::Result);  // a stand-in wins nothing
        _hasCrossedLine.push_back(false);

        auto& entry = *lobby.add_players();
        entry.set_identity(runner.GetId());
        entry.set_playerid(player.Id);
        // Moved up by one, because 0 marks a present human: a bot of difficulty 0 is sent as 1,
        // one of 3 as 4.
        entry.set_difficultysetting(isPresent[seat] ? 0 : player.Difficulty + 1);
        // Seats pair up as 0 with 1 and 2 with 3, so a team is complete at its odd seat, when both
        // ids are known.
        if (runner.Team && seat % 2 == 1) {
            auto& team = *lobby.add_teams();
            team.set_playera_id(match.Players[seat - 1].Id);
            team.set_playerb_id(player.Id);
            _ledger.DescribeTeam(team);
        }
    }
    // A second loop, so that all runners are in the session before the first RemotePlayer is made.
    // The hash taken here is that of frame 0; Step appends one per frame, which makes the index in
    // Hashes the frame.
    for (size_t seat = 0; seat < match.Players.size(); ++seat) {
        PlayerEntity& runner = *_session.GetAllPlayers()[seat];
        if (!isPresent[seat]) continue;
        _humans.push_back({seat, RemotePlayer(_session, runner, detail)});
        _humans.back().Hashes.push_back(runner.GetHashCode(0));
    }
    _session.TriggerOnSessionReady();
    // Taken last, so that the time spent on setting up doesn't count as frames that are due.
    _startedAt = Current<Clock>().Steady();
}

void HostedRace::SendLobbyAndStart(size_t seat) {
    Message start = CreateMessage(MessageType::GAME_STATE_CHANGE);
    start.mutable_gamestateupdate()->set_state(GameServer::GameStateUpdate::START);
    start.mutable_gamestateupdate()->set_sessionseed(_match.Seed);
    // The lobby is copied, not moved, so it can be sent again to this seat or to others.
    _send(seat, _lobby);
    _send(seat, std::move(start));
}

// Looks for humans who were present at the start, have left, and whose seat is still unbooked, be
// it a result or a forfeit that the ledger refused. Update hurries the race for their sake.
bool HostedRace::OwesResults() const {
    const auto isOwed = [this](const Human& one) {
        return _due[one.Seat] != Due::Nothing && !IsRacedByHuman(one.Seat);
    };
    return !IsOver() && std::ranges::any_of(_humans, isOwed);
}

bool HostedRace::IsRacedByHuman(size_t seat) const {
    const PlayerEntity& runner = *_session.GetAllPlayers()[seat];
    return !runner.IsBot && !runner.IsDisconnected;
}

void HostedRace::ReceiveUpload(size_t seat, const Message& upload) {
    if (IsOver()) return;
    if (!IsRacedByHuman(seat)) return _send(seat, NewsOfLeaving(seat));  // the first news may have been lost
    // The search can't fail: a seat that gets past the check above was present at the start, and
    // so has its entry in _humans.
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

// The order matters: booking and news come before SetDisconnected, since SendToAll skips whoever
// is disconnected and the leaver should get the news too. A second call for the same seat does
// nothing.
void HostedRace::Leave(size_t seat) {
    if (!IsRacedByHuman(seat)) return;
    PlayerEntity& runner = *_session.GetAllPlayers()[seat];
    // Who is home has done all there is to do, and is paid once it is known who has won.
    if (!runner.HasFinishedRace(0) && _due[seat] == Due::Result) {
        // Set before the attempt, so that a forfeit which the ledger refuses stays one.
        // IsOutcomeKnown counts it as known at once, and SettleKnownSeats tries it again.
        _due[seat] = Due::Forfeit;
        TrySettle(seat);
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
    // Frame n is due as soon as its time begins, so frame 0 is stepped at once. After a late turn
    // the loop below makes up for all frames missed.
    const double dueFrame = (Current<Clock>().Steady() - _startedAt).TotalSeconds() * QelmConfig::FramesPerSecond;
    while (_session.GetFrameCounter() <= dueFrame && !IsOver()) Step();
    const bool isWatched = std::ranges::any_of(_humans, [this](const Human& one) { return IsRacedByHuman(one.Seat); });
    // Runs ahead of the clock by up to FramesInAHurry steps a turn, and stops as soon as nothing
    // is owed. If nobody watches and nothing is owed, the race keeps its normal pace.
    for (int frame = 0; frame < FramesInAHurry && !isWatched && OwesResults(); ++frame) Step();
    // Step no longer runs once the race is over, so what the ledger refused is tried again from
    // here.
    if (IsOver() && Current<Clock>().Steady() >= _nextTryAt) SettleKnownSeats();
}

void HostedRace::Step() {
    const int finishedBefore = _session.NumPlayersFinished;
    _session.FixedUpdate();
    _session.FlushAllEvents();  // nobody looks on
    _session.ClearAllFrameEvents();
    // Once set, the mark stays, even if the runner is behind the line again later. FinishFrameOf
    // needs it to tell a runner who got there from one whom the session merely counts as finished.
    for (size_t seat = 0; seat < _hasCrossedLine.size(); ++seat) {
        const PlayerState& state = _session.GetAllPlayers()[seat]->GetPlayerState(0);
        if (state.BodyState.Position.X >= _session.FinishLinePos.X) _hasCrossedLine[seat] = true;
    }
    const bool tellsFinish = _match.Mode == GameMode::CustomGame && _session.NumPlayersFinished > finishedBefore;
    for (Human& human : _humans) {
        // Comes before the check for those who have left, so that their hashes go on too and the
        // index remains the frame.
        human.Hashes.push_back(human.Remote.GetRunner().GetHashCode(0));
        if (!IsRacedByHuman(human.Seat)) continue;
        if (tellsFinish) human.Remote.AddFullState();
        SendState(human);
        if (_session.GetFrameCounter() % FramesPerReport == 0) SendVitals(human);
        DropIfStandingStill(human);
    }
    // Comes before SendResult, so that in the last frame the statistics of a seat that is booked
    // go out ahead of the result. The time check keeps a ledger that has just refused from being
    // asked again in each frame.
    if (Current<Clock>().Steady() >= _nextTryAt) SettleKnownSeats();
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
    // The average is sent as 0 when there is none, so this flag is what tells the two apart.
    fields.set_hasavginputframesahead(vitals.avgInputFramesAhead.has_value());
    fields.set_avginputframesahead(vitals.avgInputFramesAhead.value_or(0));
    _send(human.Seat, std::move(report));

    Message ping = CreateMessage(MessageType::PING_CLIENT);
    ping.mutable_ping()->set_timestamp(GetTimestamp(Current<Clock>().UtcNow()));
    _send(human.Seat, std::move(ping));
}

void HostedRace::DropIfStandingStill(Human& human) {
    const PlayerEntity& runner = human.Remote.GetRunner();
    // Standing still is normal during the countdown and after the finish, so neither counts.
    if (_session.GetFrameCounter() < _session.GetCountdownFrames() || runner.HasFinishedRace(0)) return;
    const Fixed x = runner.GetPlayerState(0).BodyState.Position.X;
    // Who fights with a wall gets nowhere, and yet is there. A button that lies held says nothing.
    const bool isPlaying = !runner.GetInput(0)->IdenticalButtons(*runner.GetPrecedingInput(0));
    // Measured from the furthest point, not from the last frame, so slow progress adds up: from
    // 10, a runner at 10.6 still counts as standing, and at 11.2 as moving, which makes 11.2 the
    // new mark. Going back and returning gains nothing.
    const bool isMoving = x > human.FurthestX + NOX::FixedMath::One;
    if (isMoving) human.FurthestX = x;
    human.FramesStoodStill = isMoving || isPlaying ? 0 : human.FramesStoodStill + 1;
    // Leave doesn't change _humans, so the loop in Step can go on over it.
    if (human.FramesStoodStill >= StandingStillFrames) Leave(human.Seat);
}

// A client waits only ten seconds for what it has earned, and the others may need longer than that. A mate's time
// counts for both, so that is worth a moment.
bool HostedRace::IsOutcomeKnown(size_t seat) const {
    // These need no finish: the race is over, the caller has given up waiting, or the seat is a
    // forfeit.
    if (IsOver() || _isGivenUp || _due[seat] == Due::Forfeit) return true;
    const PlayerEntity& runner = *_session.GetAllPlayers()[seat];
    if (!runner.HasFinishedRace(0)) return false;
    const auto* duos = _session.TryGetSessionBehaviorOfType<DuosBehavior>();
    if (!duos) return true;
    const PlayerEntity& mate = *_session.GetTeamMate(runner);
    // Without a winning team HasWon couldn't be told yet, even if both mates are home.
    if (!duos->GetWinningTeam()) return false;
    if (mate.HasFinishedRace(0) || mate.IsDisconnected) return true;
    int latestFinish = 0;
    for (const PlayerEntity* one : _session.GetAllPlayers())
        latestFinish = std::max(latestFinish, one->GetPlayerState(0).FinishFrame);
    // Finish frames count from the end of the countdown, so that is taken off the counter first.
    // With a countdown of 180 and the latest finish at 2000, the wait begins at frame 2180. The
    // latest finish is that of any runner, so another team's arrival prolongs it.
    return _session.GetFrameCounter() - _session.GetCountdownFrames() - latestFinish >= FramesToWaitForMate;
}

int HostedRace::FinishFrameOf(const PlayerEntity& runner) const {
    return _hasCrossedLine[runner.PlayerIndex] ? runner.GetPlayerState(0).FinishFrame : 0;
}

// A team is as fast as its second. Without both there is no time.
int HostedRace::FinishFrameThatCounts(const PlayerEntity& runner) const {
    // Mates who finish at 1500 and 1620 both get 1620; if one of them has 0, both get 0.
    const int own = FinishFrameOf(runner);
    if (!runner.Team) return own;
    const int mates = FinishFrameOf(*_session.GetTeamMate(runner));
    return own > 0 && mates > 0 ? std::max(own, mates) : 0;
}

// May be called repeatedly until it returns true. The flag stays set, so from now on all outcomes
// count as known, but after a refusal a call within UntilNextTry doesn't ask the ledger.
bool HostedRace::TryGiveUp() {
    _isGivenUp = true;
    if (Current<Clock>().Steady() >= _nextTryAt) SettleKnownSeats();
    return std::ranges::count(_due, Due::Nothing) == std::ssize(_due);
}

void HostedRace::SettleKnownSeats() {
    for (size_t seat = 0; seat < _due.size(); ++seat) {
        // Skips seats that are undecided or already booked. The first refusal ends the round, and
        // the seats after it wait for the next try as well.
        if (!IsOutcomeKnown(seat) || TrySettle(seat)) continue;
        _nextTryAt = Current<Clock>().Steady() + UntilNextTry;
        return;
    }
}

bool HostedRace::TrySettle(size_t seat) {
    // A seat with nothing due counts as settled without asking the ledger, which makes repeated
    // calls harmless.
    const bool isSettled =
        _due[seat] == Due::Nothing || (_due[seat] == Due::Forfeit ? _ledger.Forfeit(seat) : TryPay(seat));
    if (isSettled) _due[seat] = Due::Nothing;
    return isSettled;
}

bool HostedRace::TryPay(size_t seat) {
    const PlayerEntity& runner = *_session.GetAllPlayers()[seat];
    const auto placeOf = [](const PlayerEntity& one) {
        return std::clamp(one.GetRacePosition(0), 1, QelmSession::MaxNumberOfPlayers);
    };
    // Without a time that counts, the race is booked at the full MaxFrameCount, not as 0, which
    // would look like the fastest.
    const int finish = FinishFrameThatCounts(runner), frames = finish > 0 ? finish : QelmSession::MaxFrameCount;
    // The mode is that of the match file. The session's own may differ, since RulesOf runs a
    // custom game as a quick one.
    Game::Economy::RaceOutcome outcome{.Mode = _match.Mode,
                                       .AnimalId = _match.Players[seat].Animal.id,
                                       .Place = placeOf(runner),
                                       .HasWon = placeOf(runner) == 1,
                                       .Milliseconds = frames * 1000 / QelmConfig::FramesPerSecond,
                                       .Deeds = _session.GameStats.GetPlayerStats(runner.PlayerIndex)};
    const auto* duos = _session.TryGetSessionBehaviorOfType<DuosBehavior>();
    if (duos) {
        outcome.PlaceOfMate = placeOf(*_session.GetTeamMate(runner));
        // Replaces the win by place: a runner who came third has won if the mate's team did, while
        // Place stays the runner's own.
        outcome.HasWon = duos->GetWinningTeam() == runner.Team;
    }

    const auto statistics = _ledger.Settle(seat, outcome);
    // No statistics means that the ledger refused, and false keeps the seat due. Who has left is
    // booked all the same, but gets no message.
    if (!statistics || !IsRacedByHuman(seat)) return statistics.has_value();
    Message ofPlayer = CreateMessage(MessageType::POST_GAME_PLAYER_STATS);
    *ofPlayer.mutable_postgameplayerstatsmessage() = statistics->Player;
    _send(seat, std::move(ofPlayer));
    // With teams the second message follows even if the ledger has no team statistics; it is then
    // empty.
    if (!duos) return true;
    Message ofTeam = CreateMessage(MessageType::POST_GAME_TEAM_STATS);
    *ofTeam.mutable_postgameteamstatsmessage() = statistics->Team.value_or(Game::Economy::TeamStats());
    _send(seat, std::move(ofTeam));
    return true;
}

void HostedRace::SendResult() {
    Message message = CreateMessage(MessageType::GAME_RESULT);
    for (const PlayerEntity* runner : _session.GetAllPlayers()) {
        auto& result = *message.mutable_gameresultmessage()->add_playerresults();
        result.set_playerid(runner->PlayerId);
        result.set_entityid(runner->GetId());
        result.set_placement(runner->GetRacePosition(0));
        // The runner's own finish, not the team's as in TryPay; 0 for who never reached the line.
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
