/*
 * Takes a connection from a host's name to the point where the derived class opens its socket, and
 * keeps the queue of received messages. Connect starts the resolution, OnResolved stores the first
 * address and calls StartSocket, and a failure in either is reported before Disconnect. Messages
 * are added and removed under the sockets' lock, together with the byte count that IsQueueFull
 * reads.
 */
#include "net/sockets/vant_socket.h"

#include "foundation/text/numbers.h"

namespace Vantrell::Socket {

namespace {

// The struct itself counts too, so even empty messages fill the queue in the end.
size_t MemoryOf(const MessageReceived& message) { return sizeof message + message.Bytes.size(); }

// A server that couldn't have its usual port names the other one in its address: "127.0.0.1:40123".
std::optional<int> PortIn(std::string_view address) {
    const size_t colon = address.find(':');
    const auto port = colon == address.npos ? std::nullopt : ParseNumber<int>(address.substr(colon + 1));
    // Port 0 or 70000 gives nothing; the constructor then keeps the whole text as address and uses
    // the port it was given.
    return port && *port > 0 && *port <= 65535 ? port : std::nullopt;
}

}  // namespace

VantSocket::VantSocket(std::string address, int port, Core::Log::Logger& logger, Sockets& sockets)
    : TargetIpAddress(PortIn(address) ? address.substr(0, address.find(':')) : address),
      TargetPort(PortIn(address).value_or(port)),
      _sockets(sockets),
      _logger(logger) {}

void VantSocket::Connect(std::function<void()> onConnect) {
    const auto lock = _sockets.Lock();
    if (_state != VantUdpConnectionState::Idle) return;
    _onConnect = std::move(onConnect);
    _lastConnectActivity = Now();
    try {
        _resolution = _sockets.Resolve(TargetIpAddress, std::bind_front(&VantSocket::OnResolved, this));
    } catch (const std::exception& exception) {
        Report("Could not start to resolve the host's name:", exception);
        Disconnect();
    }
}

void VantSocket::OnResolved(std::error_code error, const std::vector<std::string>& addresses) {
    _lastConnectActivity = Now();
    if (error) {
        Report("NETWORK: DNS lookup failed:", std::system_error(error));
        return Disconnect();
    }
    if (addresses.empty()) {
        // The attempt goes on all the same, with the address that _ipAddress has held from the
        // start.
        _logger.Info("No hosts found for address: {0}", TargetIpAddress);
    } else {
        _ipAddress = addresses.front();
    }
    try {
        // Set before StartSocket, so as not to overwrite a state that the start itself brings
        // about.
        _state = VantUdpConnectionState::Connecting;
        StartSocket();
    } catch (const std::exception& exception) {
        Report("Could not start to connect:", exception);
        Disconnect();
    }
}

// The queue is left alone: messages that came before the end can still be taken.
void VantSocket::Disconnect() {
    const auto lock = _sockets.Lock();
    _state = VantUdpConnectionState::Disconnected;
    _resolution.reset();
}

void VantSocket::AddBytesSeparated(Bytes bytes, TimeSpan receivedAt) {
    const auto lock = _sockets.Lock();
    _queuedBytes += MemoryOf(_bytesSeparated.emplace_back(MessageReceived{receivedAt, std::move(bytes)}));
}

size_t VantSocket::CountMessagesInQueue() const {
    const auto lock = _sockets.Lock();
    return _bytesSeparated.size();
}

std::optional<MessageReceived> VantSocket::RemoveNextMessageInQueue() {
    const auto lock = _sockets.Lock();
    if (_bytesSeparated.empty()) return std::nullopt;
    MessageReceived message = std::move(_bytesSeparated.front());
    _bytesSeparated.pop_front();
    _queuedBytes -= MemoryOf(message);
    return message;
}

TimeSpan VantSocket::TimeWithoutProgress() const {
    const auto lock = _sockets.Lock();
    // The later time counts: bytes at 30 s and a connecting step at 12 s give 10 s at 40 s.
    return Now() - std::max(_lastReceivedData, _lastConnectActivity);
}

}  // namespace Vantrell::Socket
