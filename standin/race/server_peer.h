// The server's end of one client's connection, over UDP with the reliable layer or over TCP without it.
// What is unreadable or larger than any message of a client is passed over without a word.
#pragma once

#include "foundation/time/clock.h"
#include "net/gameserver/qelm_reliable_udp_manager.h"
#include "standin/common/listener.h"

namespace Vantrell::StandIn {

using Qelm::Network::GameServerMessage;
using Qelm::Network::MessageType;

struct OpenMatch;

class ServerPeer {
public:
    struct Place {
        OpenMatch* Match;
        size_t Number;
    };

    static constexpr size_t MaxMessageSize = 1400;

    using Receiver = std::function<void(ServerPeer& from, const GameServerMessage& message)>;

    explicit ServerPeer(Receiver receiver) : _receiver(std::move(receiver)) {}
    virtual ~ServerPeer() = default;

    virtual void Send(GameServerMessage message) = 0;
    virtual void Resend() {}

    std::optional<Place> Seat;                  // once it is admitted
    bool IsClosing = false;                     // nothing that it sends counts any more
    std::optional<GameServerMessage> Farewell;  // for who speaks again later: that its race has gone on without it
    TimeSpan ForgetAt;                          // on the steady clock
    int Datagrams = 0;                          // in this turn

protected:
    Receiver _receiver;
};

class UdpPeer : public ServerPeer, private Reliable::IUdpChannel {
public:
    using Writer = std::function<void(Socket::ByteView datagram, const Socket::Endpoint& to)>;

    UdpPeer(Socket::Endpoint address, Writer writer, Receiver receiver);

    void Receive(GameServerMessage message);
    void Send(GameServerMessage message) override { _layer.SendMessage(Qelm::Network::Wrap(std::move(message))); }
    void Resend() override { _layer.ResendMessagesTimedOutInQueue(); }

private:
    static constexpr size_t MaxKeptBytes = 16 << 10;  // a client sends only a handful of ordered messages

    void SendData(Socket::ByteView datagram) override { _writer(datagram, _address); }
    void ReceiveMessage(const Reliable::IUdpMessage& message) override;
    void SendMessageAndAddToPendingQueue(Reliable::UdpMessagePtr message) override { _layer.SendMessage(message); }

    const Socket::Endpoint _address;
    Writer _writer;
    Qelm::Network::QelmReliableUdpManager _layer{MaxKeptBytes};
};

class TcpPeer : public ServerPeer {
public:
    TcpPeer(Connection& line, Receiver receiver) : ServerPeer(std::move(receiver)), _line(&line) {}
    ~TcpPeer() override {
        if (_line) _line->Close();
    }

    void Receive(const GameServerMessage& message) { _receiver(*this, message); }
    void Send(GameServerMessage message) override;
    void OnClosed();  // arrives as the message DISCONNECTED

private:
    Connection* _line;  // null once it has ended
};

// Nothing for what no client sends.
std::optional<GameServerMessage> ReadClientMessage(Socket::ByteView bytes);

}  // namespace Vantrell::StandIn
