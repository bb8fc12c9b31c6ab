/*
 * Makes, reads and writes the protobuf envelope, and sorts its types by how the reliable UDP layer
 * has to deliver them. CreateMessage begins a message, ToBytes turns it into what travels, and
 * ParseMessage reads that back; ToLogText is for people alone.
 */
#include "net/gameserver/messages.h"

#include <google/protobuf/util/json_util.h>
#include <stdexcept>

namespace Vantrell::Qelm::Network {

Reliable::UdpSequenceType GetSequenceType(MessageType type) {
    switch (type) {
        case MessageType::ACK:
            return Reliable::UdpSequenceType::Ack;
        case MessageType::INVALID:
        case MessageType::DISCONNECTED:
        case MessageType::PING_SERVER:
        case MessageType::PING_CLIENT:
        case MessageType::PLAYER_INPUT:
        case MessageType::SERVER_STATE:
        case MessageType::UPDATE_PLAYER_COUNT:
            return Reliable::UdpSequenceType::NoAck;
        default:
            return Reliable::UdpSequenceType::StrictlyOrderedSequenceNumber;
    }
}

std::string GetTypeName(MessageType type) {
    // A number that the enum lacks comes out as its digits, so logging an unknown type still
    // works.
    return GameServer::MessageType_IsValid(type) ? GameServer::MessageType_Name(type) : std::to_string(type);
}

GameServerMessage CreateMessage(MessageType type) {
    GameServerMessage message;
    message.set_type(type);
    return message;
}

GameServerMessage ParseMessage(ByteView bytes) {
    GameServerMessage message;
    if (!message.ParseFromArray(bytes.data(), static_cast<int>(bytes.size()))) {
        throw std::invalid_argument(std::to_string(bytes.size()) + " bytes are no GameServerMessage");
    }
    return message;
}

Bytes ToBytes(const GameServerMessage& message) {
    // ByteSizeLong must run first, because it also stores the sizes that the serializer below
    // relies on. A message with nothing set may need 0 bytes.
    Bytes bytes(message.ByteSizeLong());
    if (!bytes.empty()) message.SerializeWithCachedSizesToArray(bytes.data());
    return bytes;
}

std::string ToLogText(const GameServerMessage& message) {
    // A copy, so that the message itself keeps its token.
    GameServerMessage shown = message;
    if (shown.has_connectionrequest()) shown.mutable_connectionrequest()->clear_authtoken();
    shown.DiscardUnknownFields();
    std::string text;
    // If the conversion to JSON fails, the type's name has to do.
    return google::protobuf::util::MessageToJsonString(shown, &text).ok() ? text : GetTypeName(message.type());
}

}  // namespace Vantrell::Qelm::Network
