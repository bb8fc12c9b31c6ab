#include "standin/backend/listener.h"

#include "foundation/log.h"
#include "net/sockets/frame_cutter.h"

namespace Vantrell::Game::Backend {

void Connection::Send(Socket::ByteView bytes) {
    if (_isOpen && _stream->Send(bytes)) Close();
}

Listener::Reader Listener::OfFrames(size_t maxLength, Reader onFrame) {
    return [onFrame, frames = Socket::FrameCutter(Socket::ReadBigEndianHeader, maxLength)](
               Connection& from, Socket::ByteView bytes) mutable {
        frames.Add(bytes, [&](Socket::ByteView frame) {
            if (from.IsOpen()) onFrame(from, frame);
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
    connection._stream->StartReceiving([&connection, read = _reader](std::error_code error, Socket::ByteView bytes) {
        if (error || bytes.empty() || !connection.IsOpen()) return connection.Close();
        try {
            read(connection, bytes);
        } catch (const std::exception& problem) {
            Core::Log::Loggers::System.Info("Closed a connection from {0}: {1}", connection.Address, problem.what());
            connection.Close();
        }
        if (!connection.PlayerId.empty()) connection._closeAt = Current<Clock>().Steady() + SilenceLimit;
    });
}

void Listener::Update() {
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
