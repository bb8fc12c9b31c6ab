/*
 * Runs one connection over a TCP stream. A finished connect leads to OnConnected, which starts
 * receiving and then lets the derived class open its protocol; OnReceived cuts the arriving bytes
 * into frames and queues them for whoever empties VantSocket's queue. Sending goes straight to the
 * stream under the sockets' lock. Failures pass through Fail, which reports first and then
 * disconnects. Nothing here sets the state to Connected: that is left to derived classes, and
 * SendData drops bytes until it happens.
 */
#include "net/sockets/framed_socket.h"

#include <algorithm>

#include "model/hooks.h"

namespace Vantrell::Socket {

void FramedSocket::StartSocket() {
    _lastReceivedData = Now();
    _connecting = _sockets.ConnectTcp({_ipAddress, TargetPort}, std::bind_front(&FramedSocket::OnConnected, this));
}

void FramedSocket::OnConnected(std::error_code error, std::unique_ptr<TcpStream> stream) {
    if (error) return Fail("Could not finish connecting:", std::system_error(error));
    _lastReceivedData = Now();
    _stream = std::move(stream);
    _stream->StartReceiving(std::bind_front(&FramedSocket::OnReceived, this));
    OnOpened();
    if (_onConnect) _onConnect();
}

void FramedSocket::OnReceived(std::error_code error, ByteView bytes) {
    if (error) return Fail("Socket exception in Received:", std::system_error(error));
    if (bytes.empty()) return Disconnect();
    _lastReceivedData = Now();
    In.AddBytes(std::ssize(bytes));
    OnBytesArrived();
    try {
        // The check comes before the cutting, so one batch may still pass the limit. The next one
        // throws, and the catch below ends the connection.
        if (IsQueueFull()) throw std::length_error("The server sends more than can be kept");
        const TimeSpan now = Current<Clock>().Steady();
        _frames.Add(bytes, [&](ByteView frame) { AddBytesSeparated(Bytes(frame.begin(), frame.end()), now); });
    } catch (const std::exception& exception) {
        Fail("Socket exception in Received:", exception);
    }
}

void FramedSocket::SendData(ByteView bytes) {
    if (IsConnected()) Write(bytes);
}

void FramedSocket::Write(ByteView bytes) {
    const auto lock = _sockets.Lock();
    if (!_stream) return;
    if (const std::error_code error = _stream->Send(bytes)) return Fail("Could not send:", std::system_error(error));
    _lastWriteActivity = Now();
    Out.AddBytes(std::ssize(bytes));
}

bool FramedSocket::ShouldSendKeepAlivePing() {
    const auto lock = _sockets.Lock();
    const TimeSpan now = Now();
    // The older time counts, so one idle direction is enough. Received at 100 s, written at 60 s,
    // last pinged before that: true from 110 s on, then not again before 160 s.
    const TimeSpan idleSince = std::min(_lastReceivedData, _lastWriteActivity);
    if (now - std::max(idleSince, _lastPinged) < KeepAliveInterval) return false;
    _lastPinged = now;
    return true;
}

void FramedSocket::Report(std::string_view problem, const std::exception& cause) {
    _logger.Info("{0} {1}", problem, cause.what());
    _onMainThread([message = std::string(cause.what())] {
        Current<Game::Hooks>().LogEvent("socket_exception", {{"exception", message}});
    });
}

void FramedSocket::Fail(std::string_view problem, const std::exception& cause) {
    Report(problem, cause);
    Disconnect();
}

void FramedSocket::Disconnect() {
    const auto lock = _sockets.Lock();
    VantSocket::Disconnect();
    _connecting.reset();
    _stream.reset();
}

}  // namespace Vantrell::Socket
