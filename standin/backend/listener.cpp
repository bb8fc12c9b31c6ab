/*
 * Takes in TCP connections and passes what they send to a reader. The reader that OfFrames makes
 * cuts the bytes into frames, queues them on the connection and serves them while its share of the
 * turn lasts; Update gives out new shares and serves what has waited. Close just sets a flag, and
 * Update later reports and erases the connection, so a handler may close the one it is working
 * for.
 */
#include "standin/backend/listener.h"

#include "foundation/log.h"
#include "net/sockets/frame_cutter.h"

namespace Vantrell::Game::Backend {

void Connection::Send(Socket::ByteView bytes) {
    if (_isOpen && _stream->Send(bytes)) Close();
}

void Connection::ServeFrames() {
    // The time is checked between frames, so one that has begun runs to its end. With frames of 3
    // ms and a share of 4 ms, two are served and the third waits.
    while (_isOpen && !_frames.empty() && _timeUsed < Listener::ShareOfATurn) {
        const Socket::Bytes frame = std::move(_frames.front());
        _frames.pop_front();
        _waitingBytes -= frame.size();
        const TimeSpan start = Current<Clock>().Steady();
        _onFrame(*this, frame);
        _timeUsed = _timeUsed + (Current<Clock>().Steady() - start);
    }
}

Listener::Reader Listener::OfFrames(size_t maxLength, Reader onFrame) {
    // The cutter lives inside the lambda, so each copy of the reader keeps its own half-received
    // frame.
    return [onFrame, frames = Socket::FrameCutter(Socket::ReadBigEndianHeader, maxLength)](
               Connection& from, Socket::ByteView bytes) mutable {
        if (!from._onFrame) from._onFrame = onFrame;
        frames.Add(bytes, [&](Socket::ByteView frame) {
            // Even a frame that could be served at once goes through the queue, or it would
            // overtake those that wait.
            from._frames.emplace_back(frame.begin(), frame.end());
            from._waitingBytes += frame.size();
            from.ServeFrames();
            // Counted after serving, so only what is left over weighs. Guard catches this and
            // closes the connection.
            if (from._waitingBytes > MaxWaitingBytes) throw std::length_error("it asks for too much at once");
        });
    };
}

Listener::Listener(const Socket::Endpoint& at, Reader reader, std::function<void(Connection&)> onClosed)
    : _reader(std::move(reader)),
      _onClosed(std::move(onClosed)),
      _socket(Current<Socket::Sockets>().ListenTcp(at, std::bind_front(&Listener::Accept, this))) {}

void Listener::Accept(std::unique_ptr<Socket::TcpStream> stream) {
    if (_connections.size() >= MaxConnections) return;
    Connection& connection = _connections.emplace_back(std::move(stream));
    connection._closeAt = Current<Clock>().Steady() + TimeToSayWho;
    // The reference stays good because a std::list doesn't move its elements when others come and
    // go.
    connection._stream->StartReceiving([&connection, read = _reader](std::error_code error, Socket::ByteView bytes) {
        if (error || bytes.empty() || !connection.IsOpen()) return connection.Close();
        Guard(connection, [&] { read(connection, bytes); });
    });
}

void Listener::Guard(Connection& connection, const std::function<void()>& work) {
    try {
        work();
    } catch (const std::exception& problem) {
        Core::Log::Loggers::System.Info("Closed a connection from {0}: {1}", connection.Address, problem.what());
        connection.Close();
    }
    // Without a PlayerId the deadline set in Accept stands, however much is sent.
    if (!connection.PlayerId.empty()) connection._closeAt = Current<Clock>().Steady() + SilenceLimit;
}

bool Listener::HasWaitingFrames() const {
    return std::ranges::any_of(_connections, [](const Connection& one) { return !one._frames.empty(); });
}

void Listener::Update() {
    for (Connection& connection : _connections) {
        connection._timeUsed = {};
        if (!connection._frames.empty()) Guard(connection, [&] { connection.ServeFrames(); });
    }
    const TimeSpan now = Current<Clock>().Steady();
    for (auto connection = _connections.begin(); connection != _connections.end();) {
        if (connection->IsOpen() && now < connection->_closeAt) {
            ++connection;
            continue;
        }
        connection->Close();
        if (_onClosed) _onClosed(*connection);
        connection = _connections.erase(connection);
    }
}

}  // namespace Vantrell::Game::Backend
