// A race server that does only what a test tells it to, and a host that notes what it is asked for.
#pragma once

#include "foundation/format.h"
#include "net/gameserver/game_server_host.h"
#include "net/gameserver/messages.h"
#include "net/sockets/frame_cutter.h"
#include "support/memory_sockets.h"

namespace Vantrell::Qelm::Network {

// Plays the server's side of a connection by hand: OpenUdp or OpenTcp takes a port on the current
// Sockets, what arrives is parsed into Received, and Send or SendRaw answers. An open Tcp stream
// goes first; otherwise an answer goes to the address that the last datagram came from, so a UDP
// client has to speak before the server can. The callbacks hold this object's address, so it must
// stay where it is once a port is open.
class ScriptedServer {
public:
    void OpenUdp() {
        Udp = Current<Socket::Sockets>().BindUdp(
            {"", GameServerUdpPort}, [this](std::error_code, ByteView datagram, const Socket::Endpoint& from) {
                _client = from;
                Datagrams.emplace_back(datagram.begin(), datagram.end());
                const GameServerMessage& message = Received.emplace_back(ParseMessage(datagram));
                // Number 0 marks a message outside of the numbered order, an ACK for example, so
                // there is nothing to acknowledge.
                if (!Acknowledges || message.sequencenumber() == 0) return;
                GameServerMessage ack = CreateMessage(MessageType::ACK);
                ack.mutable_ackmessage()->set_sequencenumberack(message.sequencenumber());
                SendRaw(ToBytes(ack));
            });
    }
    void OpenTcp() {
        _listener = Current<Socket::Sockets>().ListenTcp({"", GameServerTcpPort}, [this](auto stream) {
            Tcp = std::move(stream);
            Tcp->StartReceiving([this](std::error_code, ByteView bytes) {
                // One read may bring half a frame or several, so _frames keeps an unfinished one
                // until the next read.
                _frames.Add(bytes, [&](ByteView frame) { Received.push_back(ParseMessage(frame)); });
            });
        });
    }

    void SendRaw(ByteView bytes) { Tcp ? Tcp->Send(bytes) : Udp->SendTo(bytes, _client); }
    void Send(GameServerMessage message) {
        if (Tcp) return SendRaw(Socket::WithVarintHeader(ToBytes(message)));
        // Strictly ordered types are numbered 1, 2, 3 and so on, over whatever number the test had
        // set; other types keep theirs.
        if (GetSequenceType(message.type()) == Reliable::UdpSequenceType::StrictlyOrderedSequenceNumber) {
            message.set_sequencenumber(++_lastNumber);
        }
        SendRaw(ToBytes(message));
    }

    // Of the messages since the last call.
    std::vector<MessageType> TakeTypes() {
        std::vector<MessageType> types;
        for (const auto& message : std::exchange(Received, {})) types.push_back(message.type());
        return types;
    }

    bool Acknowledges = true;
    std::vector<Bytes> Datagrams;
    std::vector<GameServerMessage> Received;
    std::unique_ptr<Socket::UdpSocket> Udp;
    std::unique_ptr<Socket::TcpStream> Tcp;

private:
    Socket::Endpoint _client;
    std::unique_ptr<Socket::BoundSocket> _listener;
    // The second argument limits a frame to 1 << 20 = 1,048,576 bytes.
    Socket::FrameCutter _frames{Socket::ReadVarintHeader, 1 << 20};
    int _lastNumber = 0;
};

class RecordingHost : public GameServerHost {
public:
    void GotoMainMenu(std::string_view headerTerm, std::string_view bodyTerm) override {
        Calls.push_back(Format("menu {0} {1}", headerTerm, bodyTerm));
    }
    void LogBreadcrumb(std::string_view text) override { Calls.emplace_back(text); }
    void DisplayData(std::string_view id, int64_t value) override { Board[std::string(id)] = value; }
    void LogEvent(std::string_view name, Game::AnalyticsParameters parameters) override {
        // A second event of the same name replaces the first, so a test sees the latest
        // parameters.
        Events[std::string(name)] = std::move(parameters);
    }
    const Game::LagAmount* SimulatedLag() override { return Lag; }

    std::vector<std::string> Calls;
    std::map<std::string, int64_t> Board;
    std::map<std::string, Game::AnalyticsParameters> Events;
    const Game::LagAmount* Lag = nullptr;
};

}  // namespace Vantrell::Qelm::Network
