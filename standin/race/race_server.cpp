/*
 * Takes clients from an unknown address to a seat in a match, and runs the races. Datagrams come
 * through a shaper to OnDatagram and stream frames to OnFrame; both lead to OnMessage, which
 * admits a peer or hands its input to the race. Update keeps a fixed order: deliver, forget silent
 * peers, start, advance and drop matches, then send. Peer and match point at each other, so Vacate
 * clears both sides. A peer that leaves is only given a ForgetAt; ForgetSilentPeers deletes it.
 */
#include "standin/race/race_server.h"

#include "standin/common/secrets.h"

namespace Vantrell::StandIn {

using namespace Qelm::Network;
using Socket::Endpoint;

namespace {

TimeSpan Now() { return Current<Clock>().Steady(); }

// No message that a client sends begins with this letter.
bool IsProbe(ByteView datagram) { return !datagram.empty() && datagram[0] == 'I' && datagram.size() <= 16; }

// Without a word to its race.
std::optional<ServerPeer::Place> Vacate(ServerPeer& peer) {
    if (!peer.Seat) return {};
    OpenMatch& open = *peer.Seat->Match;
    open.Peers[peer.Seat->Number] = nullptr;
    if (open.Race) peer.Farewell = open.Race->NewsOfLeaving(peer.Seat->Number);
    // Empties the seat but returns the old one, through which Unseat still finds the race.
    return std::exchange(peer.Seat, std::nullopt);
}

}  // namespace

bool OpenMatch::IsDeserted() const { return std::ranges::count(Peers, nullptr) == std::ssize(Peers); }

bool OpenMatch::IsDone() const {
    // Once there is a race, GiveUpAt no longer counts. A deserted race stays while it owes
    // results, until CloseAt ends even one with players in it.
    if (Race) return (IsDeserted() && !Race->OwesResults()) || (CloseAt && Now() >= *CloseAt);
    // With no human among the players there is nobody to wait for, so the match is done at once.
    return IsDeserted() && (Now() >= GiveUpAt || std::ranges::none_of(Match.Players, &MatchFile::Player::IsHuman));
}

RaceServer::RaceServer(Setup setup, const Qelm::QelmConfig& config)
    : _setup(std::move(setup)),
      _config(config),
      _incoming(_setup.Shape, 0, std::bind_front(&RaceServer::OnDatagram, this)),
      _outgoing(_setup.Shape, 1,
                [this](ByteView datagram, const Endpoint& to) {
                    // SendTo returns an error, so bytes count only when there is none.
                    if (!_udp->SendTo(datagram, to)) _bytesSent += std::ssize(datagram);
                }),
      _listener({_setup.Address, _setup.TcpPort},
                Listener::Frames(Socket::ReadVarintHeader, ServerPeer::MaxMessageSize,
                                 std::bind_front(&RaceServer::OnFrame, this)),
                std::bind_front(&RaceServer::OnClosed, this)) {
    _udp = Current<Socket::Sockets>().BindUdp(
        {_setup.Address, _setup.UdpPort}, [this](std::error_code error, ByteView datagram, const Endpoint& from) {
            // The share is tested last, so that failed or overlong datagrams don't use it up.
            if (!error && datagram.size() <= ServerPeer::MaxMessageSize && IsWithinItsShare(from))
                _incoming.Add(datagram, from);
        });
}

std::shared_ptr<const OpenMatch> RaceServer::Open(MatchFile match, std::unique_ptr<RaceLedger> ledger,
                                                  TimeSpan patience) {
    const auto open = std::make_shared<OpenMatch>(OpenMatch{std::move(match), std::move(ledger), Now() + patience});
    // One place for each player, in the same order: a player's index is the seat number everywhere
    // else.
    open->Peers.resize(open->Match.Players.size());
    // If the id is already open, emplace keeps the earlier match. The caller gets that one, and
    // the new match goes away together with its ledger.
    return _matches.emplace(open->Match.MatchId, open).first->second;
}

void RaceServer::Withdraw(const std::string& playerId) {
    for (const auto& [id, open] : _matches) {
        const auto player = std::ranges::find(open->Match.Players, playerId, &MatchFile::Player::Id);
        if (player == open->Match.Players.end()) continue;
        player->Token.clear();
        if (ServerPeer* peer = open->Peers[player - open->Match.Players.begin()]) {
            // Must come before Close, which only vacates the seat and wouldn't tell the race that
            // its runner has left.
            Unseat(*peer);
            Close(*peer);
        }
    }
}

bool RaceServer::HasCome(const std::string& matchId, const std::string& playerId) const {
    const auto open = _matches.find(matchId);
    if (open == _matches.end()) return false;
    const auto& players = open->second->Match.Players;
    // For a player who isn't in the match this equals the size, which the next line tests before
    // it uses the index.
    const size_t seat = std::ranges::find(players, playerId, &MatchFile::Player::Id) - players.begin();
    return seat < players.size() && open->second->Peers[seat];
}

void RaceServer::CallOff(const std::string& matchId, const std::string& playerId) {
    const auto open = _matches.find(matchId);
    if (open == _matches.end() || HasCome(matchId, playerId)) return;
    for (MatchFile::Player& player : open->second->Match.Players) {
        if (player.Id == playerId) player.Token.clear();
    }
}

void RaceServer::GiveUpOneWithoutPlayers() {
    const auto isTaken = [](const auto& entry) { return entry.second->Race || !entry.second->IsDeserted(); };
    // Pairs compare the flag first and false sorts before true, so a free match comes before a
    // taken one, and among free ones the earliest GiveUpAt wins. A taken one comes first only when
    // no match is free.
    const auto first = std::ranges::min_element(
        _matches, {}, [&](const auto& entry) { return std::pair(isTaken(entry), entry.second->GiveUpAt); });
    if (first == _matches.end() || isTaken(*first)) return;
    _matches.erase(first);
}

void RaceServer::Update() {
    // The counts start anew here, so a turn lasts from one Update to the next.
    _datagramsOfStrangers = 0;
    for (const auto& peer : _peers) peer->Datagrams = 0;
    _incoming.DeliverWhatIsDue();
    _listener.Update();
    ForgetSilentPeers();
    for (auto entry = _matches.begin(); entry != _matches.end();) {
        OpenMatch& open = *entry->second;
        if (!open.Race) StartWhenReady(open);
        if (open.Race) open.Race->Update();
        // Set only once, or the deadline would move on with each turn and never be reached.
        if (open.Race && open.Race->IsOver() && !open.CloseAt) open.CloseAt = Now() + SilenceLimit;
        // TryDrop takes the seats of those still there, so it may only be asked after IsDone.
        entry = open.IsDone() && TryDrop(open) ? _matches.erase(entry) : std::next(entry);
    }
    _outgoing.DeliverWhatIsDue();
}

void RaceServer::ForgetSilentPeers() {
    // One reading serves all the passes below. With a later one for the last pass, a peer could be
    // deleted that was never unseated, and its match would keep a dangling pointer.
    const TimeSpan now = Now();
    for (const auto& peer : _peers) {
        peer->Resend();
        if (peer->ForgetAt <= now) Unseat(*peer);
    }
    std::erase_if(_udpPeers, [&](const auto& entry) {
        const auto& [address, peer] = entry;
        if (peer->ForgetAt > now) return false;
        if (!peer->Farewell) return true;
        // The map is sorted by address and knows no age, so when it is full the first address in
        // that order makes way.
        if (_farewells.size() >= MaxFarewells) _farewells.erase(_farewells.begin());
        _farewells[address] = ToBytes(*peer->Farewell);
        return true;
    });
    std::erase_if(_tcpPeers, [&](const auto& entry) { return entry.second->ForgetAt <= now; });
    // Comes last, since this deletes the peers whose ForgetAt the two maps above still read
    // through bare pointers.
    std::erase_if(_peers, [&](const auto& peer) { return peer->ForgetAt <= now; });
}

bool RaceServer::IsWithinItsShare(const Endpoint& from) {
    const auto peer = _udpPeers.find(from);
    // Strangers share one count, raised before the test: the 512th datagram of a turn still
    // passes, the 513th is lost.
    if (peer == _udpPeers.end()) return ++_datagramsOfStrangers <= DatagramsOfStrangers;
    return ++peer->second->Datagrams <= DatagramsOfAPeer;
}

void RaceServer::OnDatagram(ByteView datagram, const Endpoint& from) {
    if (IsProbe(datagram)) return Echo(datagram, from);
    auto message = ReadClientMessage(datagram);
    if (!message) return;
    if (!_udpPeers.contains(from)) return OnGreeting(std::move(*message), from);
    UdpPeer& peer = *_udpPeers[from];
    // Without a seat, talking buys no time, so a newcomer has to be admitted within the limit set
    // by AddPeer.
    if (peer.Seat) peer.ForgetAt = Now() + SilenceLimit;  // acknowledgements are signs of life, too
    peer.Receive(std::move(*message));
}

// Once, since one that seems to come from a server would go to and fro for ever.
void RaceServer::Echo(ByteView probe, const Endpoint& to) {
    constexpr size_t remembered = 64;
    std::pair echo(to, Socket::Bytes(probe.begin(), probe.end()));
    // Address and content must both match. The same probe is answered again only after 64 others
    // have pushed it out.
    if (std::ranges::count(_echoes, echo) > 0) return;
    if (_echoes.size() == remembered) _echoes.pop_front();
    _echoes.push_back(std::move(echo));
    _outgoing.Add(probe, to);
}

// A client's first two messages show that datagrams go both ways. They are acknowledged and forgotten, so it doesn't
// matter how many greet at a time. With the third it says who it is.
void RaceServer::OnGreeting(GameServerMessage message, const Endpoint& from) {
    constexpr MessageType steps[] = {MessageType::P2P_CONNECT, MessageType::P2P_CONNECTED_TO_SERVER,
                                     MessageType::CONNECT};
    const int step = message.sequencenumber();
    const auto farewell = _farewells.find(from);
    // Number and type must agree, as 1 with P2P_CONNECT or 3 with CONNECT. Otherwise a forgotten
    // peer hears its farewell again, and a stranger hears nothing.
    if (step < 1 || step > std::ssize(steps) || message.type() != steps[step - 1]) {
        if (farewell != _farewells.end()) _outgoing.Add(farewell->second, from);
        return;
    }
    // Who greets properly begins anew and must not be sent the old farewell later.
    if (farewell != _farewells.end()) _farewells.erase(farewell);
    auto peer = std::make_unique<UdpPeer>(from, std::bind_front(&NetworkShaper::Add, &_outgoing),
                                          std::bind_front(&RaceServer::OnMessage, this));
    if (message.type() != MessageType::CONNECT) return peer->Receive(std::move(message));
    UdpPeer& newcomer = *peer;
    // AddPeer sets ForgetAt, so it has to run before CONNECT is received; afterwards it would
    // overwrite the shorter ClosingTime of a refusal.
    AddPeer(std::move(peer));
    _udpPeers[from] = &newcomer;
    // The earlier greetings went to peers that no longer exist. They are made up again with
    // numbers 1 and 2, so that CONNECT follows as 3.
    for (int before = 1; before < step; ++before) {
        GameServerMessage greeting = CreateMessage(steps[before - 1]);
        greeting.set_sequencenumber(before);
        newcomer.Receive(std::move(greeting));
    }
    newcomer.Receive(std::move(message));
}

void RaceServer::OnFrame(Connection& from, ByteView frame) {
    const auto message = ReadClientMessage(frame);
    if (!message) return;
    if (!_tcpPeers.contains(&from)) {
        // There are no greetings here: the first frame must be CONNECT, and until it comes no peer
        // is made.
        if (message->type() != MessageType::CONNECT) return;
        auto peer = std::make_unique<TcpPeer>(from, std::bind_front(&RaceServer::OnMessage, this));
        TcpPeer* const newcomer = peer.get();
        AddPeer(std::move(peer));
        _tcpPeers[&from] = newcomer;
    }
    const TcpPeer& peer = *_tcpPeers[&from];
    _tcpPeers[&from]->Receive(*message);
    // Receive may just have led to Admit, so the seat is looked at only afterwards.
    if (peer.Seat) from.PlayerId = peer.Seat->Match->Match.Players[peer.Seat->Number].Id;
}

void RaceServer::OnClosed(Connection& line) {
    // Only the entry for the line goes; the peer itself stays in _peers until its ForgetAt.
    if (const auto peer = _tcpPeers.extract(&line)) peer.mapped()->OnClosed();
}

void RaceServer::GiveUpAbandonedSeats(const std::string& playerId) {
    _incoming.DeliverWhatIsDue();  // signs of life among it
    for (const auto& peer : _peers) {
        if (!peer->Seat || !peer->Seat->Match->Race) continue;
        // A sign of life sets ForgetAt 15 s ahead. With 13.5 s or less remaining, the peer has
        // been silent for at least 1.5 s.
        const bool isSilent = peer->ForgetAt - Now() <= SilenceLimit - AbandonedAfter;
        // Only marked here, because deleting would change _peers in the middle of the loop.
        if (isSilent && peer->Seat->Match->Match.Players[peer->Seat->Number].Id == playerId) peer->ForgetAt = Now();
    }
    ForgetSilentPeers();
}

// Who hasn't got a seat for longest makes way, so that silent ones keep nobody out.
void RaceServer::AddPeer(std::unique_ptr<ServerPeer> peer) {
    const auto isStranger = [](const auto& one) { return !one->Seat; };
    // Peers being closed have lost their seat and count as strangers, too.
    if (std::ranges::count_if(_peers, isStranger) >= MaxStrangers) {
        (*std::ranges::find_if(_peers, isStranger))->ForgetAt = Now();
        ForgetSilentPeers();
    }
    peer->ForgetAt = Now() + SilenceLimit;
    _peers.push_back(std::move(peer));
}

void RaceServer::OnMessage(ServerPeer& peer, const GameServerMessage& message) {
    if (peer.IsClosing) return;
    if (message.type() == MessageType::DISCONNECTED) {
        Unseat(peer);
        // After Unseat, since Vacate may have just stored a farewell, which one who leaves by
        // choice doesn't need.
        peer.Farewell.reset();
        peer.IsClosing = true;
        peer.ForgetAt = Now();
        return;
    }
    if (!peer.Seat) {
        if (message.type() == MessageType::CONNECT) Admit(peer, message.connectionrequest());
        return;
    }
    peer.ForgetAt = Now() + SilenceLimit;
    HostedRace* race = peer.Seat->Match->Race.get();
    if (message.type() == MessageType::PING_SERVER) {
        peer.Send(message);
    } else if (race && (message.type() == MessageType::INVALID || message.type() == MessageType::PLAYER_INPUT)) {
        race->ReceiveUpload(peer.Seat->Number, message);
    } else if (race && message.type() == MessageType::PREMATURE_FINISH && _setup.ObeysTesters) {
        race->FinishPrematurely();
    }
}

void RaceServer::Admit(ServerPeer& peer, const GameServer::ConnectionRequest& request) {
    const auto entry = _matches.find(request.matchid());
    if (entry == _matches.end()) return Close(peer);
    OpenMatch& open = *entry->second;
    const auto& players = open.Match.Players;
    const auto player = std::ranges::find(players, request.playerid(), &MatchFile::Player::Id);
    const size_t seat = player - players.begin();
    // Once a race runs, only a seat that a human still races can be taken again, and only until
    // the race is over.
    if (player == players.end() || !IsSameHash(player->Token, HashSecret(request.authtoken())) ||
        (open.Race && (!open.Race->IsRacedByHuman(seat) || open.Race->IsOver()))) {
        return Close(peer);
    }
    // The same player on another way takes the runner over.
    if (ServerPeer* before = open.Peers[seat]) Close(*before);
    // Has to follow the closing of the earlier peer, as Vacate empties this same place. That
    // closing doesn't tell the race, so the runner carries on under the new peer.
    open.Peers[seat] = &peer;
    peer.Seat = {&open, seat};
    peer.ForgetAt = Now() + SilenceLimit;
    // Only the first to come starts the countdown; later ones don't prolong it.
    if (!open.StartAt) open.StartAt = Now() + LobbyTime;
    if (open.Race) open.Race->SendLobbyAndStart(seat);
}

void RaceServer::Close(ServerPeer& peer) {
    peer.Send(CreateMessage(MessageType::SERVER_CLOSES_CONNECTION));
    Vacate(peer);
    peer.Farewell.reset();
    peer.IsClosing = true;
    peer.ForgetAt = Now() + ClosingTime;
}

void RaceServer::Close() {
    // A deserted race that owes results is run on at once, without waiting for turns, before its
    // seats are settled.
    for (const auto& [id, open] : _matches) {
        while (open->Race && open->IsDeserted() && open->Race->OwesResults()) open->Race->Update();
        if (open->Race) open->Race->SettleKnownSeats();
    }
    for (const auto& peer : _peers) {
        // CloseAt is set when a race is over, so those looking at its result aren't told of a
        // closing.
        if (peer->Seat && !peer->Seat->Match->CloseAt) Close(*peer);
    }
    _outgoing.DeliverWhatIsDue();
}

void RaceServer::Unseat(ServerPeer& peer) {
    const auto seat = Vacate(peer);
    // The peer's place is already null here, so nothing that the race sends while handling this
    // reaches it.
    if (seat && seat->Match->Race) seat->Match->Race->Leave(seat->Number);
}

void RaceServer::StartWhenReady(OpenMatch& open) {
    const std::vector<bool> isPresent(open.Peers.begin(), open.Peers.end());
    const auto present = std::count(isPresent.begin(), isPresent.end(), true);
    // When everybody has left again the countdown is dropped, and the next to come gets the full
    // LobbyTime.
    if (present == 0) return open.StartAt.reset();
    // StartAt has a value here, as Admit sets it with the first seat and it is reset only when no
    // seat is taken. With two of three humans there, the race waits for it; with three it starts
    // at once.
    if (present < std::ranges::count_if(open.Match.Players, &MatchFile::Player::IsHuman) && Now() < *open.StartAt)
        return;
    for (size_t seat = 0; seat < isPresent.size(); ++seat) {
        // This covers seats of players who aren't human as well, since they have no peer either.
        if (!isPresent[seat]) open.Ledger->StayedAway(seat);
    }
    open.Race = std::make_unique<HostedRace>(open.Match, *open.Ledger, _config, isPresent, _setup.Detail,
                                             [&open](size_t seat, GameServerMessage message) {
                                                 // The place is looked up for each message, because a
                                                 // seat's peer can change or go during the race.
                                                 if (open.Peers[seat]) open.Peers[seat]->Send(std::move(message));
                                             });
    for (const HostedRace::Human& human : open.Race->GetHumans()) open.Race->SendLobbyAndStart(human.Seat);
}

// Who still looks at the result hears nothing more, and is forgotten in time. The match stays until its books are
// closed.
bool RaceServer::TryDrop(OpenMatch& open) {
    for (ServerPeer* peer : open.Peers) {
        if (!peer) continue;
        // ForgetAt stays as it was, and without a seat datagrams no longer extend it, so the peer
        // goes when its time runs out.
        Vacate(*peer);
        peer->IsClosing = true;
    }
    // When this fails the match stays, and Update asks again in the next turn with the seats
    // already empty.
    return !open.Race || open.Race->TryGiveUp();
}

}  // namespace Vantrell::StandIn
