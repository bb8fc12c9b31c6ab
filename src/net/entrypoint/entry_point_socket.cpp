/*
 * Runs one connection to the entry point and spaces out the attempts to connect. Each connection
 * that ends lengthens the shared ReconnectWait, and a stream that opens resets it, so the delay
 * grows only over attempts that fail in a row.
 */
#include "net/entrypoint/entry_point_socket.h"

#include <algorithm>

#include "net/sockets/serialize.h"

namespace Vantrell::Game {

void ReconnectWait::Reset() {
    const std::lock_guard lock(_mutex);
    // One step below zero, so that the first Lengthen gives 0 and the next attempt need not wait;
    // then come 2, 4 and so on, up to 60.
    _seconds = -Step;
}

void ReconnectWait::Lengthen() {
    const std::lock_guard lock(_mutex);
    _seconds = std::min(_seconds + Step, Longest);
    _since = Current<Clock>().Steady();
}

bool ReconnectWait::HasPassed() const {
    const std::lock_guard lock(_mutex);
    return Current<Clock>().Steady() - _since >= TimeSpan::FromSeconds(_seconds);
}

EntryPointSocket::EntryPointSocket(std::string address, int port, ReconnectWait& wait, Socket::Sockets& sockets)
    : FramedSocket(std::move(address), port, Core::Log::Loggers::NetworkSocial, sockets), _wait(wait) {}

void EntryPointSocket::SendAuthPacket(std::string_view text) {
    // Written directly, as the state becomes Connected only when bytes arrive, and the server
    // sends none before this packet.
    Write(Socket::Serialize::StringToByteArrayWithLengthPrepend(text));
}

void EntryPointSocket::SendData(std::string_view text) {
    SendData(Socket::Serialize::StringToByteArrayWithLengthPrepend(text));
}

void EntryPointSocket::CheckInitialConnectionTimeout() {
    // Disconnect takes this lock again on the same thread, so it has to be a recursive one.
    const auto lock = _sockets.Lock();
    if (_state != Socket::VantUdpConnectionState::Connecting) return;
    if (Now() - _lastReceivedData <= TimeSpan::FromSeconds(ReceiveFirstPacketWaitTime)) return;
    _logger.Info("No packet received after waiting for {0} seconds for first packet.", ReceiveFirstPacketWaitTime);
    Disconnect();
}

void EntryPointSocket::Disconnect() {
    // Both threads may end the connection at once; the lock lets only the first of them lengthen the wait.
    const auto lock = _sockets.Lock();
    // Asked before the base class closes the connection; a repeated call, such as the
    // destructor's, then adds no further wait.
    if (!IsDisconnected()) _wait.Lengthen();
    FramedSocket::Disconnect();
}

}  // namespace Vantrell::Game
