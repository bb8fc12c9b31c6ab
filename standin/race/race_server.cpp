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
    return std::exchange(peer.Seat, std::nullopt);
}

}  // namespace

bool OpenMatch::IsDone() const {
    const bool isDeserted = std::ranges::count(Peers, nullptr) == std::ssize(Peers);
    return Race ? isDeserted || (CloseAt && Now() >= *CloseAt) : isDeserted && Now() >= GiveUpAt;
}

RaceServer::RaceServer(Setup setup, const Qelm::QelmConfig& config)
    : _setup(std::move(setup)),
      _config(config),
      _incoming(_setup.Shape, 0, std::bind_front(&RaceServer::OnDatagram, this)),
      _outgoing(_setup.Shape, 1, [this](ByteView datagram, const Endpoint& to) {
          if (!_udp->SendTo(datagram, to)) _bytesSent += std::ssize(datagram);
      }) {
    auto& sockets = Current<Socket::Sockets>();
    _udp = sockets.BindUdp({_setup.Address, _setup.UdpPort},
                           [this](std::error_code error, ByteView datagram, const Endpoint& from) {
                               if (!error && datagram.size() <= ServerPeer::MaxMessageSize)
                                   _incoming.Add(datagram, from);
                           });
    _listener = sockets.ListenTcp({_setup.Address, _setup.TcpPort}, [this](auto stream) {
        AddPeer(std::make_unique<TcpPeer>(std::move(stream), std::bind_front(&RaceServer::OnMessage, this)));
    });
}

std::shared_ptr<const OpenMatch> RaceServer::Open(MatchFile match, std::unique_ptr<RaceLedger> ledger,
                                                  TimeSpan patience) {
    const auto open = std::make_shared<OpenMatch>(OpenMatch{std::move(match), std::move(ledger), Now() + patience});
    open->Peers.resize(open->Match.Players.size());
    return _matches.emplace(open->Match.MatchId, open).first->second;
}

void RaceServer::Update() {
    _incoming.DeliverWhatIsDue();
    ForgetSilentPeers();
    for (auto entry = _matches.begin(); entry != _matches.end();) {
        OpenMatch& open = *entry->second;
        if (!open.Race) StartWhenReady(open);
        if (open.Race) open.Race->Update();
        if (open.Race && open.Race->IsOver() && !open.CloseAt) open.CloseAt = Now() + SilenceLimit;
        if (open.IsDone()) {
            Drop(open);
            entry = _matches.erase(entry);
        } else {
            ++entry;
        }
    }
    _outgoing.DeliverWhatIsDue();
}

void RaceServer::ForgetSilentPeers() {
    const TimeSpan now = Now();
    for (const auto& peer : _peers) {
        peer->Resend();
        if (peer->ForgetAt <= now) Unseat(*peer);
    }
    std::erase_if(_udpPeers, [&](const auto& entry) {
        const auto& [address, peer] = entry;
        if (peer->ForgetAt > now) return false;
        if (!peer->Farewell) return true;
        if (_farewells.size() >= MaxFarewells) _farewells.erase(_farewells.begin());
        _farewells[address] = ToBytes(*peer->Farewell);
        return true;
    });
    std::erase_if(_peers, [&](const auto& peer) { return peer->ForgetAt <= now; });
}

void RaceServer::OnDatagram(ByteView datagram, const Endpoint& from) {
    if (IsProbe(datagram)) return _outgoing.Add(datagram, from);
    auto message = ReadClientMessage(datagram);
    if (!message) return;
    if (!_udpPeers.contains(from)) {
        const auto farewell = _farewells.find(from);
        if (message->type() != MessageType::P2P_CONNECT || message->sequencenumber() != 1) {
            if (farewell != _farewells.end()) _outgoing.Add(farewell->second, from);
            return;
        }
        if (farewell != _farewells.end()) _farewells.erase(farewell);
        auto peer = std::make_unique<UdpPeer>(from, std::bind_front(&NetworkShaper::Add, &_outgoing),
                                              std::bind_front(&RaceServer::OnMessage, this));
        UdpPeer* const newcomer = peer.get();
        AddPeer(std::move(peer));
        _udpPeers[from] = newcomer;
    }
    UdpPeer& peer = *_udpPeers[from];
    if (peer.Seat) peer.ForgetAt = Now() + SilenceLimit;  // acknowledgements are signs of life, too
    peer.Receive(std::move(*message));
}

void RaceServer::GiveUpAbandonedSeats(const std::string& playerId) {
    _incoming.DeliverWhatIsDue();  // signs of life among it
    for (const auto& peer : _peers) {
        if (!peer->Seat || !peer->Seat->Match->Race) continue;
        const bool isSilent = peer->ForgetAt - Now() <= SilenceLimit - AbandonedAfter;
        if (isSilent && peer->Seat->Match->Match.Players[peer->Seat->Number].Id == playerId) peer->ForgetAt = Now();
    }
    ForgetSilentPeers();
}

// Who hasn't got a seat for longest makes way, so that silent ones keep nobody out.
void RaceServer::AddPeer(std::unique_ptr<ServerPeer> peer) {
    const auto isStranger = [](const auto& one) { return !one->Seat; };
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
    if (player == players.end() || !IsSameHash(player->Token, HashSecret(request.authtoken())) ||
        (open.Race && (!open.Race->IsRacedByHuman(seat) || open.Race->IsOver()))) {
        return Close(peer);
    }
    // The same player on another way takes the runner over.
    if (ServerPeer* before = open.Peers[seat]) Close(*before);
    open.Peers[seat] = &peer;
    peer.Seat = {&open, seat};
    peer.ForgetAt = Now() + SilenceLimit;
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
    for (const auto& peer : _peers) {
        if (peer->Seat && !peer->Seat->Match->CloseAt) Close(*peer);
    }
    _outgoing.DeliverWhatIsDue();
}

void RaceServer::Unseat(ServerPeer& peer) {
    const auto seat = Vacate(peer);
    if (seat && seat->Match->Race) seat->Match->Race->Leave(seat->Number);
}

void RaceServer::StartWhenReady(OpenMatch& open) {
    const std::vector<bool> isPresent(open.Peers.begin(), open.Peers.end());
    const auto present = std::count(isPresent.begin(), isPresent.end(), true);
    if (present == 0) return open.StartAt.reset();
    if (present < std::ranges::count_if(open.Match.Players, &MatchFile::Player::IsHuman) && Now() < *open.StartAt)
        return;
    open.Race = std::make_unique<HostedRace>(open.Match, *open.Ledger, _config, isPresent, _setup.Detail,
                                             [&open](size_t seat, GameServerMessage message) {
                                                 if (open.Peers[seat]) open.Peers[seat]->Send(std::move(message));
                                             });
    for (const HostedRace::Human& human : open.Race->GetHumans()) open.Race->SendLobbyAndStart(human.Seat);
}

// Who still looks at the result hears nothing more, and is forgotten in time.
void RaceServer::Drop(OpenMatch& open) {
    for (ServerPeer* peer : open.Peers) {
        if (!peer) continue;
        Vacate(*peer);
        peer->IsClosing = true;
    }
    if (open.Race) open.Race->SettleTheRest();
}

}  // namespace Vantrell::StandIn
