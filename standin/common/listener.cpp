/*
 * Cuts the bytes of each connection into requests and serves them within limits of time and
 * memory. Receive appends what arrives, has the protocol measure the first request and serves
 * while MayServe agrees; the rest stays in the connection's buffer until Update resets the shares
 * and ServeWaiting goes on. Close only sets a flag, so a connection may be closed in the midst of
 * being served. Update removes the closed ones later, after telling _onClosed, while MakeRoom
 * removes its choice at once.
 */
#include "standin/common/listener.h"

#include <algorithm>

#include "foundation/log.h"

namespace Vantrell::StandIn {

namespace {

TimeSpan SteadyNow() { return Current<Clock>().Steady(); }

}  // namespace

void Connection::Send(Socket::ByteView bytes) {
    if (!_isOpen) return;
    if (_stream->Send(bytes) || _stream->CountUnsentBytes() > Listener::MaxWaitingBytes) Close();
}

Listener::Protocol Listener::Frames(Socket::HeaderReader readHeader, size_t maxLength,
                                    std::function<void(Connection&, Socket::ByteView)> serve) {
    const auto measure = [=](Socket::ByteView received) -> size_t {
        const auto header = readHeader(received);
        if (!header) return 0;
        // Decided from the header alone, so an overlong frame ends the connection before all its
        // bytes are collected.
        if (header->Length > maxLength) throw Socket::FramingError("a frame is too long");
        const size_t size = header->Size + header->Length;
        // With a header of 4 bytes and a length of 10, 9 received bytes give 0 and 20 give 14;
        // Serve then passes on the 10 after the header.
        return size <= received.size() ? size : 0;
    };
    return {measure, [=, serve = std::move(serve)](Connection& from, Socket::ByteView frame) {
                serve(from, frame.subspan(readHeader(frame)->Size));
            }};
}

Listener::Listener(const Socket::Endpoint& at, Protocol protocol, std::function<void(Connection&)> onClosed)
    : _protocol(std::move(protocol)),
      _onClosed(std::move(onClosed)),
      _socket(Current<Socket::Sockets>().ListenTcp(at, std::bind_front(&Listener::Accept, this))) {}

void Listener::Accept(std::unique_ptr<Socket::TcpStream> stream) {
    if (_connections.size() >= MaxConnections) MakeRoom();
    Connection& connection = _connections.emplace_back(std::move(stream));
    connection._acceptedAt = connection._heardAt = SteadyNow();
    // A std::list keeps its elements in place, so the callback's reference stays good while other
    // connections come and go.
    connection._stream->StartReceiving([this, &connection](std::error_code error, Socket::ByteView bytes) {
        if (error || bytes.empty()) return connection.Close();
        Receive(connection, bytes);
    });
}

// Strangers go first, and of them the one who has been silent for longest.
void Listener::MakeRoom() {
    // In the pair false sorts before true, so a stranger heard a second ago goes before a player
    // silent for a minute.
    const auto first = std::ranges::min_element(
        _connections, {}, [](const Connection& one) { return std::pair(!one.PlayerId.empty(), one._heardAt); });
    first->Close();
    if (_onClosed) _onClosed(*first);
    _connections.erase(first);
}

void Listener::Receive(Connection& from, Socket::ByteView bytes) {
    if (!from.IsOpen()) return;
    from._heardAt = SteadyNow();
    // ServeNext counts served bytes but leaves them in place while others wait behind them; they
    // go here. With 30 received and 20 served, 10 stay and _served is 0 again.
    from._received.erase(from._received.begin(), from._received.begin() + std::exchange(from._served, 0));
    from._received.insert(from._received.end(), bytes.begin(), bytes.end());
    Guard(from, [&] {
        from._nextRequest = _protocol.Measure(from.Waiting());
        while (MayServe(from)) ServeNext(from);
        if (from.Waiting().size() > MaxWaitingBytes) throw std::length_error("it asks for too much at once");
    });
}

void Listener::Guard(Connection& connection, const std::function<void()>& work) try {
    work();
} catch (const std::exception& problem) {
    Core::Log::Loggers::System.Info("Closed a connection from {0}: {1}", connection.Address, problem.what());
    connection.Close();
}

bool Listener::HasRequest(const Connection& connection) {
    return connection.IsOpen() && connection._nextRequest > 0 &&
           connection._stream->CountUnsentBytes() <= MaxUnsentBytes;
}

bool Listener::MayServe(const Connection& connection) const {
    return _timeUsed < ShareOfThePort && connection._timeUsed < ShareOfAConnection && HasRequest(connection);
}

void Listener::ServeNext(Connection& connection) {
    const TimeSpan start = SteadyNow();
    _protocol.Serve(connection, connection.Waiting().first(connection._nextRequest));
    connection._served += connection._nextRequest;
    connection._nextRequest = connection.Waiting().empty() ? 0 : _protocol.Measure(connection.Waiting());
    if (connection.Waiting().empty()) {
        connection._received = {};  // with its memory
        connection._served = 0;
    }
    const TimeSpan used = SteadyNow() - start;
    connection._timeUsed = connection._timeUsed + used;
    connection._timeUsedLately = connection._timeUsedLately + used;
    _timeUsed = _timeUsed + used;
}

void Listener::ServeWaiting() {
    std::vector<Connection*> waiting;
    for (Connection& connection : _connections) {
        if (MayServe(connection)) waiting.push_back(&connection);
    }
    while (!waiting.empty() && _timeUsed < ShareOfThePort) {
        // Chosen anew after each request: a connection with 1 ms lately is served ahead of one
        // with 5 ms, until it has caught up, used its share or has nothing left to serve.
        const auto next = std::ranges::min_element(waiting, {}, &Connection::_timeUsedLately);
        Guard(**next, [&] { ServeNext(**next); });
        if (!MayServe(**next)) waiting.erase(next);
    }
}

bool Listener::HasWaitingRequests() const { return std::ranges::any_of(_connections, HasRequest); }

void Listener::BoundWaitingBytes() {
    const auto held = [](const Connection& one) {
        return one.IsOpen() ? one.Waiting().size() + one._stream->CountUnsentBytes() : 0;
    };
    size_t all = 0;
    for (const Connection& connection : _connections) all += held(connection);
    while (all > MaxWaitingBytesOfAll) {
        Connection& greediest = *std::ranges::max_element(_connections, {}, held);
        // Must come before Close, after which held gives 0 for this connection and the sum
        // wouldn't shrink.
        all -= held(greediest);
        greediest.Close();
    }
}

void Listener::Update() {
    _timeUsed = {};
    constexpr double remembered = 0.99;
    for (Connection& connection : _connections) {
        connection._timeUsed = {};
        // About half is forgotten after 69 turns, so 8 ms then count as 4.
        connection._timeUsedLately = connection._timeUsedLately * remembered;
    }
    ServeWaiting();
    BoundWaitingBytes();
    const TimeSpan now = SteadyNow();
    for (auto connection = _connections.begin(); connection != _connections.end();) {
        const bool isStranger = connection->PlayerId.empty();
        // Strangers are timed from when they were accepted, so sending bytes without saying who
        // they are gains them no time.
        const TimeSpan silent = now - (isStranger ? connection->_acceptedAt : connection->_heardAt);
        if (connection->IsOpen() && silent < (isStranger ? TimeToSayWho : SilenceLimit)) {
            ++connection;
            continue;
        }
        connection->Close();
        if (_onClosed) _onClosed(*connection);
        connection = _connections.erase(connection);
    }
}

}  // namespace Vantrell::StandIn
