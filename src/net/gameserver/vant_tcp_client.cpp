/*
 * Carries race messages over a TCP stream between the network thread and the main thread.
 * OnConnected only stores the stream; Update then marks the client connected, starts receiving and
 * runs the connect action. OnReceive cuts the bytes into frames and queues them, and
 * GetMessageInQueue parses one frame per call. Errors of the connection end in Disconnect, which
 * drops the stream.
 */
#include "net/gameserver/vant_tcp_client.h"

namespace Vantrell::Qelm::Network {

using Socket::VantUdpConnectionState;

void VantTcpClient::StartSocket() {
    _connecting = _sockets.ConnectTcp({_ipAddress, TargetPort}, std::bind_front(&VantTcpClient::OnConnected, this));
}

void VantTcpClient::OnConnected(std::error_code error, std::unique_ptr<Socket::TcpStream> stream) {
    if (error) return Fail("Exception in Connect Callback: {0}", error);
    _socket = std::move(stream);
}

void VantTcpClient::Update() {
    {
        const auto lock = _sockets.Lock();
        if (_state != VantUdpConnectionState::Connecting || !_socket) return;
        _state = VantUdpConnectionState::Connected;
        // Both times start now and not when the stream opened, which may have been a while before
        // this call.
        _lastReceivedData = _lastConnectActivity = Now();
        _socket->StartReceiving(std::bind_front(&VantTcpClient::OnReceive, this));
    }
    if (_onConnect) _onConnect();
}

void VantTcpClient::OnReceive(std::error_code error, ByteView bytes) {
    _lastReceivedData = Now();
    if (error == std::errc::not_connected) return Disconnect();
    if (error) return Fail("Could not read from TCP, disconnecting: {0} (error {1})", error);
    In.AddBytes(std::ssize(bytes));
    // The state stays: what has come is still handed out, and the next send or the time-out ends the connection.
    if (bytes.empty()) return _logger.Info("Closed connection {0}", Socket::Endpoint{_ipAddress, TargetPort});

    try {
        // Asked once for each piece of the stream, before it is cut. A full queue ends the
        // connection, so no message goes missing from the middle of the stream.
        if (IsQueueFull()) throw std::length_error("The server sends more than can be kept");
        const TimeSpan now = Current<Clock>().Steady();
        _frames.Add(bytes, [&](ByteView frame) { AddBytesSeparated(Bytes(frame.begin(), frame.end()), now); });
    } catch (const std::exception& exception) {
        _logger.Error("TCP ReadCallback Exception causing disconnect: {0}", exception.what());
        Disconnect();
    }
}

std::optional<GameServerMessage> VantTcpClient::GetMessageInQueue() {
    try {
        if (const auto frame = RemoveNextMessageInQueue()) return ParseMessage(frame->Bytes);
    } catch (const std::invalid_argument& exception) {
        _logger.Error("Failed to parse GameServerMessage:", exception);
    }
    return std::nullopt;
}

void VantTcpClient::CheckTimeOut() {
    if (IsConnected() && TimeWithoutProgress() >= ReadTimeout) Disconnect();
}

void VantTcpClient::SendData(ByteView bytes) {
    // Covers the check and the send together; otherwise a Disconnect on the other thread could
    // reset _socket between them.
    const auto lock = _sockets.Lock();
    if (!IsConnected()) return;
    if (const auto error = _socket->Send(bytes)) return Fail("TCP SendData Exception causing disconnect: {0}", error);
    Out.AddBytes(std::ssize(bytes));
}

void VantTcpClient::Fail(std::string_view format, std::error_code error) {
    // The text is argument {0} and the number {1}; a format may leave out the number.
    _logger.Error(format, error.message(), error.value());
    Disconnect();
}

void VantTcpClient::Disconnect() {
    // SendData gets here through Fail with the lock already held, so it has to be a lock that one
    // thread can take twice.
    const auto lock = _sockets.Lock();
    VantSocket::Disconnect();
    _connecting.reset();
    _socket.reset();
}

}  // namespace Vantrell::Qelm::Network
