// The envelope in which everything travels between client and race server, as bytes and as text.
#pragma once

#include <stdexcept>

#include "model/config/server_ports.h"
#include "net/reliable/udp_message.h"
#include "protocol/GameNetworking.pb.h"

namespace Vantrell::Qelm::Network {

using GameServer::GameServerMessage;
using GameServer::MessageType;
using Socket::Bytes;
using Socket::ByteView;

constexpr int GameServerUdpPort = Game::ServerPorts().Udp;  // also answers probes
constexpr int GameServerTcpPort = Game::ServerPorts().Tcp;

// A type that this version doesn't know is ordered, so that the numbers after it still count.
Reliable::UdpSequenceType GetSequenceType(MessageType type);
std::string GetTypeName(MessageType type);

GameServerMessage CreateMessage(MessageType type);
GameServerMessage ParseMessage(ByteView bytes);  // throws std::invalid_argument
Bytes ToBytes(const GameServerMessage& message);

// One line of JSON. The player's token is left out.
std::string ToLogText(const GameServerMessage& message);

// Of a field of bytes.
inline ByteView ViewOf(const std::string& field) {
    return {reinterpret_cast<const uint8_t*>(field.data()), field.size()};
}

// The time as pings carry it: milliseconds since the year 1.
inline int64_t GetTimestamp(DateTime time) { return time.Ticks() / 10'000; }

}  // namespace Vantrell::Qelm::Network
