// What all connections to a server share: the host's name and its resolution, the times of the last activity, and the
// queue through which received messages pass from the network thread to the main thread.
// One object serves one attempt; once disconnected it stays so. Any thread may use it.
#pragma once

#include <deque>
#include <optional>

#include "foundation/log.h"
#include "foundation/time/clock.h"
#include "net/sockets/data_transfer_meter.h"
#include "net/sockets/sockets.h"

namespace Vantrell::Socket {

enum class VantUdpConnectionState { Idle, Connecting, Connected, Disconnected };

struct MessageReceived {
    TimeSpan ReceivedAt;  // on the steady clock
    Socket::Bytes Bytes;
};

// The destructor of each derived class calls Disconnect, so that no handler meets an object that is half gone.
class VantSocket {
public:
    VantSocket(std::string address, int port, Core::Log::Logger& logger, Sockets& sockets = Current<Sockets>());
    virtual ~VantSocket() = default;

    // Returns at once. The action runs when the connection can be used.
    void Connect(std::function<void()> onConnect);
    virtual void Disconnect();

    VantUdpConnectionState GetConnectionState() const { return _state; }
    bool IsConnected() const { return _state == VantUdpConnectionState::Connected; }
    bool IsDisconnected() const { return _state == VantUdpConnectionState::Disconnected; }

    virtual void SendData(ByteView bytes) = 0;

    size_t CountMessagesInQueue() const;
    bool HasMessageInQueue() const { return CountMessagesInQueue() > 0; }
    std::optional<MessageReceived> RemoveNextMessageInQueue();

    // Since bytes last came in or the attempt to connect made a step.
    TimeSpan TimeWithoutProgress() const;

    const std::string TargetIpAddress;  // a name or an address
    const int TargetPort;
    DataTransferMeter In, Out;

protected:
    // The lock is held. Throws what the sockets throw.
    virtual void StartSocket() = 0;
    // Tells why the attempt ends. The lock is held.
    virtual void Report(std::string_view problem, const std::exception& cause) { _logger.Error(problem, cause); }

    void AddBytesSeparated(Bytes bytes, TimeSpan receivedAt);
    bool IsQueueFull() const { return _queuedBytes > MaxQueuedBytes; }

    // Time-outs count on the clock that never jumps.
    static TimeSpan Now() { return Current<Clock>().Steady(); }

    Sockets& _sockets;
    Core::Log::Logger& _logger;
    std::atomic<VantUdpConnectionState> _state = VantUdpConnectionState::Idle;
    std::function<void()> _onConnect;
    std::string _ipAddress = "255.255.255.255";
    TimeSpan _lastConnectActivity = Now();
    TimeSpan _lastReceivedData = Now();

private:
    // Minutes of a race; only a flood fills it.
    static constexpr size_t MaxQueuedBytes = 16 << 20;

    void OnResolved(std::error_code error, const std::vector<std::string>& addresses);

    std::unique_ptr<Operation> _resolution;
    std::deque<MessageReceived> _bytesSeparated;
    size_t _queuedBytes = 0;
};

}  // namespace Vantrell::Socket
