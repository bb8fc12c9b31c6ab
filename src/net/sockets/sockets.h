// The machine's sockets, name resolution and timers, as a service that tests replace with a network in memory.
// Nothing blocks. Handlers run one at a time on the network thread, which holds Lock() meanwhile; whoever shares data
// with a handler takes the same lock. An operation is ended by dropping it: its handler is then never called again.
// A handler may drop its own operation.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <system_error>
#include <vector>

#include "foundation/services/service.h"
#include "foundation/time/date_time.h"

namespace Vantrell::Socket {

using Bytes = std::vector<uint8_t>;
using ByteView = std::span<const uint8_t>;

struct Endpoint {
    std::string Address;
    int Port = 0;

    auto operator<=>(const Endpoint&) const = default;
    std::string ToString() const { return Address + ':' + std::to_string(Port); }
};

class Operation {
public:
    virtual ~Operation() = default;
};

class BoundSocket : public Operation {
public:
    virtual int LocalPort() const = 0;
};

// A datagram for which the machine has no room is lost like any other, without an error.
class UdpSocket : public BoundSocket {
public:
    // Receiving goes on after an error.
    using Receiver = std::function<void(std::error_code, ByteView datagram, const Endpoint& from)>;

    virtual std::error_code Send(ByteView datagram) = 0;                        // of a connected socket
    virtual std::error_code SendTo(ByteView datagram, const Endpoint& to) = 0;  // of a bound one
};

class TcpStream : public Operation {
public:
    // No bytes and no error: the peer has closed the stream. After that, and after an error, nothing more comes.
    using Receiver = std::function<void(std::error_code, ByteView bytes)>;

    // A peer that lets more than this pile up has stopped reading.
    static constexpr size_t MaxUnsentBytes = 4 << 20;

    virtual std::string PeerAddress() const = 0;  // empty for a stream that is broken
    virtual void StartReceiving(Receiver receiver) = 0;
    // Takes all bytes; what the machine doesn't accept now follows later, in order. If that fails, the receiver hears.
    virtual std::error_code Send(ByteView bytes) = 0;
    virtual size_t CountUnsentBytes() const { return 0; }  // that the machine hasn't accepted yet
};

// Endpoints here have numeric addresses. What can't even begin throws std::system_error.
class Sockets {
public:
    using Resolved = std::function<void(std::error_code, const std::vector<std::string>& addresses)>;
    using Connected = std::function<void(std::error_code, std::unique_ptr<TcpStream>)>;
    using Accepted = std::function<void(std::unique_ptr<TcpStream>)>;

    virtual ~Sockets() = default;

    // May be taken again by the thread that holds it.
    [[nodiscard]] std::unique_lock<std::recursive_mutex> Lock() { return std::unique_lock(_mutex); }

    [[nodiscard]] virtual std::unique_ptr<Operation> After(TimeSpan delay, std::function<void()> work) = 0;
    [[nodiscard]] virtual std::unique_ptr<Operation> Resolve(const std::string& host, Resolved resolved) = 0;

    // Receives from this endpoint alone, from the first moment on.
    [[nodiscard]] virtual std::unique_ptr<UdpSocket> ConnectUdp(const Endpoint& to, UdpSocket::Receiver receiver) = 0;
    // Small messages leave at once, without waiting for more.
    [[nodiscard]] virtual std::unique_ptr<Operation> ConnectTcp(const Endpoint& to, Connected connected) = 0;

    // For servers. Port 0 stands for any free one.
    [[nodiscard]] virtual std::unique_ptr<UdpSocket> BindUdp(const Endpoint& at, UdpSocket::Receiver receiver) = 0;
    [[nodiscard]] virtual std::unique_ptr<BoundSocket> ListenTcp(const Endpoint& at, Accepted accepted) = 0;

    // The machine's, with a network thread that starts at the first use.
    static Sockets& Default();

private:
    std::recursive_mutex _mutex;
};

// The machine's sockets without a thread of their own, for a program that is one loop: handlers run inside its calls.
class SocketLoop : public Sockets {
public:
    static std::unique_ptr<SocketLoop> Create();

    // Runs the handlers that are ready, and those that become so in this much real time.
    virtual void RunFor(TimeSpan time) = 0;
};

}  // namespace Vantrell::Socket
