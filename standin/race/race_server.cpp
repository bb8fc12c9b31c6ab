#include "standin/race/race_server.h"

namespace Vantrell::StandIn {

using namespace Qelm::Network;
using Socket::Endpoint;

namespace {

TimeSpan Now() { return Current<Clock>().Steady(); }

// No message that a client sends begins with this letter.
bool IsProbe(ByteView datagram) { return !datagram.empty() && datagram[0] == 'I' && datagram.size() <= 16; }

// How long it takes says nothing about how much of a guess was right.
bool IsSameSecret(std::string_view secret, std::string_view guess) {
    size_t difference = secret.size() ^ guess.size();
    for (size_t i = 0; i < guess.size(); ++i) difference |= static_cast<uint8_t>(guess[i] ^ secret[i % secret.size()]);
    return difference == 0;
}

}  // namespace

RaceServer::RaceServer(Setup setup, const Qelm::QelmConfig& config)
    : _setup(std::move(setup)),
      _config(config),
      _incoming(_setup.Shape, 0, std::bind_front(&RaceServer::OnDatagram, this)),
      _outgoing(_setup.Shape, 1, [this](ByteView datagram, const Endpoint& to) {
          if (!_udp->SendTo(datagram, to)) _bytesSent += std::ssize(datagram);
      }) {
    auto& sockets = Current<Socket::Sockets>();
    _udp = sockets.BindUdp({_setup.Match.Address, _setup.Match.Port},
                           [this](std::error_code error, ByteView datagram, const Endpoint& from) {
                               if (!error && datagram.size() <= ServerPeer::MaxMessageSize)
                                   _incoming.Add(datagram, from);
                           });
    _listener = sockets.ListenTcp({_setup.Match.Address, _setup.TcpPort}, [this](auto stream) {
        if (_peers.size() == MaxPeers) return;
        AddPeer(std::make_unique<TcpPeer>(std::move(stream), std::bind_front(&RaceServer::OnMessage, this)));
    });
}

void RaceServer::Update() {
    _incoming.DeliverWhatIsDue();
    const TimeSpan now = Now();
    for (const auto& peer : _peers) {
        peer->Resend();
        if (peer->ForgetAt <= now) Unseat(*peer);
    }
    std::erase_if(_peers, [&](const auto& peer) { return peer->ForgetAt <= now; });

    if (!_race) StartWhenReady();
    if (_race) _race->Update();
    if (_race && _race->IsOver() && !_closeAt) _closeAt = now + SilenceLimit;
    _outgoing.DeliverWhatIsDue();
}

bool RaceServer::IsDone() const {
    const bool anybodyThere = std::ranges::any_of(_peers, [](const auto& peer) { return peer->Seat.has_value(); });
    return _race && (!anybodyThere || (_closeAt && Now() >= *_closeAt));
}

void RaceServer::OnDatagram(ByteView datagram, const Endpoint& from) {
    if (IsProbe(datagram)) return _outgoing.Add(datagram, from);
    auto message = ReadClientMessage(datagram);
    if (!message) return;

    const auto known = std::ranges::find_if(_peers, [&](const auto& peer) { return peer->IsAt(from); });
    const bool opensConnection = message->type() == MessageType::P2P_CONNECT && message->sequencenumber() == 1;
    if (known == _peers.end() && (!opensConnection || _peers.size() == MaxPeers)) return;
    ServerPeer& peer = known != _peers.end()
                           ? **known
                           : AddPeer(std::make_unique<UdpPeer>(from, std::bind_front(&NetworkShaper::Add, &_outgoing),
                                                               std::bind_front(&RaceServer::OnMessage, this)));
    if (peer.Seat) peer.ForgetAt = Now() + SilenceLimit;  // acknowledgements are signs of life, too
    static_cast<UdpPeer&>(peer).Receive(std::move(*message));
}

ServerPeer& RaceServer::AddPeer(std::unique_ptr<ServerPeer> peer) {
    peer->ForgetAt = Now() + SilenceLimit;
    return *_peers.emplace_back(std::move(peer));
}

void RaceServer::OnMessage(ServerPeer& peer, const GameServerMessage& message) {
    if (peer.IsClosing) return;
    if (message.type() == MessageType::DISCONNECTED) {
        Unseat(peer);
        peer.IsClosing = true;
        peer.ForgetAt = Now();
        return;
    }
    if (!peer.Seat) {
        if (message.type() == MessageType::CONNECT) Admit(peer, message.connectionrequest());
        return;
    }

    peer.ForgetAt = Now() + SilenceLimit;
    if (message.type() == MessageType::PING_SERVER) {
        peer.Send(message);
    } else if (_race && (message.type() == MessageType::INVALID || message.type() == MessageType::PLAYER_INPUT)) {
        _race->ReceiveUpload(*peer.Seat, message);
    } else if (_race && message.type() == MessageType::PREMATURE_FINISH && _setup.ObeysTesters) {
        _race->FinishPrematurely();
    }
}

void RaceServer::Admit(ServerPeer& peer, const GameServer::ConnectionRequest& request) {
    const auto& players = _setup.Match.Players;
    const auto player = std::ranges::find(players, request.playerid(), &MatchFile::Player::Id);
    const size_t seat = player - players.begin();
    if (request.matchid() != _setup.Match.MatchId || player == players.end() || !player->IsHuman() ||
        !IsSameSecret(player->Token, request.authtoken()) ||
        (_race && (!_race->IsRacedByHuman(seat) || _race->IsOver()))) {
        return Close(peer);
    }

    // The same player on another way takes the runner over.
    if (ServerPeer* before = PeerAt(seat)) Close(*before);
    peer.Seat = seat;
    peer.ForgetAt = Now() + SilenceLimit;
    if (!_startAt) _startAt = Now() + LobbyTime;
    if (_race) _race->SendLobbyAndStart(seat);
}

void RaceServer::Close(ServerPeer& peer) {
    peer.Send(CreateMessage(MessageType::SERVER_CLOSES_CONNECTION));
    peer.Seat.reset();
    peer.IsClosing = true;
    peer.ForgetAt = Now() + ClosingTime;
}

void RaceServer::Close() {
    for (const auto& peer : _peers) {
        if (peer->Seat && !_closeAt) Close(*peer);
    }
    _outgoing.DeliverWhatIsDue();
}

void RaceServer::Unseat(ServerPeer& peer) {
    const auto seat = std::exchange(peer.Seat, std::nullopt);
    if (seat && _race) _race->Leave(*seat);
}

void RaceServer::StartWhenReady() {
    std::vector<bool> isPresent;
    for (size_t seat = 0; seat < _setup.Match.Players.size(); ++seat) isPresent.push_back(PeerAt(seat) != nullptr);
    const auto present = std::count(isPresent.begin(), isPresent.end(), true);
    if (present == 0) return _startAt.reset();
    if (present < std::ranges::count_if(_setup.Match.Players, &MatchFile::Player::IsHuman) && Now() < *_startAt) return;

    _race = std::make_unique<HostedRace>(_setup.Match, _setup.Rewards, _config, isPresent, _setup.Detail,
                                         [this](size_t seat, GameServerMessage message) {
                                             if (ServerPeer* peer = PeerAt(seat)) peer->Send(std::move(message));
                                         });
    for (const HostedRace::Human& human : _race->GetHumans()) _race->SendLobbyAndStart(human.Seat);
}

ServerPeer* RaceServer::PeerAt(size_t seat) const {
    const auto peer = std::ranges::find_if(_peers, [&](const auto& candidate) { return candidate->Seat == seat; });
    return peer == _peers.end() ? nullptr : peer->get();
}

}  // namespace Vantrell::StandIn
