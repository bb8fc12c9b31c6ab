// A TCP port and its connections, which share the time that the port has in each turn of its server. Requests are
// served as they arrive. What is too much for a share waits for the next turn, where whoever has lately taken the least
// time comes first. What serving throws ends that connection and no other.
#pragma once

#include <functional>
#include <list>
#include <string>

#include "foundation/time/clock.h"
#include "net/sockets/frame_cutter.h"

namespace Vantrell::StandIn {

class Connection {
public:
    explicit Connection(std::unique_ptr<Socket::TcpStream> stream)
        : Address(stream->PeerAddress()), _stream(std::move(stream)) {}

    void Send(Socket::ByteView bytes);
    void Close() { _isOpen = false; }  // what was sent still arrives
    bool IsOpen() const { return _isOpen; }

    const std::string Address;
    std::string PlayerId;  // once it has said who it is

private:
    friend class Listener;

    Socket::ByteView Waiting() const { return Socket::ByteView(_received).subspan(_served); }

    std::unique_ptr<Socket::TcpStream> _stream;
    bool _isOpen = true;
    TimeSpan _acceptedAt, _heardAt;
    Socket::Bytes _received;  // requests are kept as they came, so they take no more memory than their sender has sent
    size_t _served = 0;       // so many of these bytes
    size_t _nextRequest = 0;  // its size; 0 while none is complete
    TimeSpan _timeUsed;       // in this turn
    TimeSpan _timeUsedLately;
};

class Listener {
public:
    static constexpr size_t MaxConnections = 1024;
    static constexpr TimeSpan TimeToSayWho = TimeSpan::FromSeconds(30);
    static constexpr TimeSpan SilenceLimit = TimeSpan::FromMinutes(3);  // clients send a heartbeat every 50 s

    // Of each turn. A request that has begun is served to its end.
    static constexpr TimeSpan ShareOfAConnection = TimeSpan::FromMilliseconds(4);
    static constexpr TimeSpan ShareOfThePort = TimeSpan::FromMilliseconds(6);

    static constexpr size_t MaxWaitingBytes = 1 << 20;        // of one connection
    static constexpr size_t MaxWaitingBytesOfAll = 64 << 20;  // beyond it, whoever has most is closed
    static constexpr size_t MaxUnsentBytes = 256 << 10;       // who leaves more answers unread gets no other

    struct Protocol {
        // The size of the first request in these bytes; 0 while it is incomplete. Throws for what can't become one.
        std::function<size_t(Socket::ByteView received)> Measure;
        std::function<void(Connection& from, Socket::ByteView request)> Serve;
    };
    static Protocol Frames(Socket::HeaderReader readHeader, size_t maxLength,
                           std::function<void(Connection& from, Socket::ByteView frame)> serve);

    // Throws std::system_error when the port is taken.
    Listener(const Socket::Endpoint& at, Protocol protocol, std::function<void(Connection&)> onClosed = {});

    // Begins a turn: serves who has waited, and lets go of connections that are closed or silent.
    void Update();

    int Port() const { return _socket->LocalPort(); }
    bool IsIdle() const { return _connections.empty(); }
    bool HasWaitingRequests() const;

private:
    void Accept(std::unique_ptr<Socket::TcpStream> stream);
    void MakeRoom();
    void Receive(Connection& from, Socket::ByteView bytes);
    static bool HasRequest(const Connection& connection);
    bool MayServe(const Connection& connection) const;
    void ServeNext(Connection& connection);
    void ServeWaiting();
    void BoundWaitingBytes();
    void Guard(Connection& connection, const std::function<void()>& work);

    const Protocol _protocol;
    const std::function<void(Connection&)> _onClosed;
    std::list<Connection> _connections;
    TimeSpan _timeUsed;  // in this turn
    std::unique_ptr<Socket::BoundSocket> _socket;
};

}  // namespace Vantrell::StandIn
