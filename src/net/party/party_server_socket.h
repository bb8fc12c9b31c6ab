// One connection to a party server. Each frame is one PartyServerMessage, and the stream counts as connected as soon as
// it is open.
#pragma once

#include "foundation/length_prefix.h"
#include "model/config/server_ports.h"
#include "net/sockets/framed_socket.h"
#include "protocol/PartyNetworking.pb.h"

namespace Vantrell::Game {

inline constexpr int PartyServerPort = ServerPorts().Party;

class PartyServerSocket final : public Socket::FramedSocket {
public:
    // The action of Connect runs on the network thread, and what it sends leaves first.
    explicit PartyServerSocket(std::string address, Socket::Sockets& sockets = Current<Socket::Sockets>())
        : FramedSocket(std::move(address), PartyServerPort, Core::Log::Loggers::NetworkParty, sockets) {}
    ~PartyServerSocket() override { Disconnect(); }

    void SendData(const Qelm::Network::PartyServer::PartyServerMessage& message) {
        SendData(Utils::Extensions::ToByteArrayWithLengthPrefix(message));
    }
    using FramedSocket::SendData;

private:
    void OnOpened() override { _state = Socket::VantUdpConnectionState::Connected; }
};

}  // namespace Vantrell::Game
