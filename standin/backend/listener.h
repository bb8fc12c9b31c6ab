// A TCP port and its connections. What a connection's reader throws ends that connection and no other, and who sends
// more than its share of a turn waits for the next one.
#pragma once

#include <deque>
#include <functional>
#include <list>
#include <string>

#include "foundation/time/clock.h"
#include "net/sockets/sockets.h"

namespace Vantrell::Game::Backend {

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

    void ServeFrames();

    std::unique_ptr<Socket::TcpStream> _stream;
    bool _isOpen = true;
    TimeSpan _closeAt;

    std::function<void(Connection& from, Socket::ByteView frame)> _onFrame;
    std::deque<Socket::Bytes> _frames;  // that wait for it
    size_t _waitingBytes = 0;
    TimeSpan _timeUsed;  // in this turn
};

class Listener {
public:
    static constexpr size_t MaxConnections = 512;
    static constexpr TimeSpan TimeToSayWho = TimeSpan::FromSeconds(30);
    static constexpr TimeSpan SilenceLimit = TimeSpan::FromMinutes(3);  // clients send a heartbeat every 50 s
    static constexpr TimeSpan ShareOfATurn = TimeSpan::FromMilliseconds(4);
    static constexpr size_t MaxWaitingBytes = 1 << 20;

    // Each connection reads with its own copy.
    using Reader = std::function<void(Connection& from, Socket::ByteView bytes)>;
    static Reader OfFrames(size_t maxLength, Reader onFrame);  // each behind its length in four bytes

    // Throws std::system_error when the port is taken.
    Listener(const Socket::Endpoint& at, Reader reader, std::function<void(Connection&)> onClosed = {});

    // Lets go of connections that are closed or silent.
    void Update();

    int Port() const { return _socket->LocalPort(); }
    bool IsIdle() const { return _connections.empty(); }
    bool HasWaitingFrames() const;

private:
    void Accept(std::unique_ptr<Socket::TcpStream> stream);
    static void Guard(Connection& connection, const std::function<void()>& work);

    const Reader _reader;
    const std::function<void(Connection&)> _onClosed;
    std::list<Connection> _connections;
    std::unique_ptr<Socket::BoundSocket> _socket;
};

}  // namespace Vantrell::Game::Backend
