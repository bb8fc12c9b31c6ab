// Sockets on Asio. Each operation has a state that its pending completions share, so it can be dropped at any time and
// from any thread; a completion that finds the state closed does nothing.
#include <array>
#include <asio/executor_work_guard.hpp>
#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/ip/udp.hpp>
#include <asio/post.hpp>
#include <asio/steady_timer.hpp>
#include <chrono>
#include <netinet/tcp.h>
#include <thread>

#include "foundation/log.h"
#include "net/sockets/sockets.h"

namespace Vantrell::Socket {

namespace {

using asio::ip::tcp;
using asio::ip::udp;

// More than the largest UDP payload, so no datagram is cut short.
constexpr size_t ReceiveBufferSize = 65536;

// Ten ticks make a microsecond, and a remainder is dropped: 12,345 ticks become 1,234
// microseconds.
std::chrono::microseconds ToDuration(TimeSpan time) { return std::chrono::microseconds(time.Ticks() / 10); }

template <class Protocol>
typename Protocol::endpoint ToAsio(const Endpoint& endpoint) {
    // Without this check the cast below would wrap: 65536 would become 0, which when binding means
    // any free port.
    if (endpoint.Port < 0 || endpoint.Port > 65535) {
        throw std::system_error(std::make_error_code(std::errc::invalid_argument), "port");
    }
    return {asio::ip::make_address(endpoint.Address), static_cast<uint16_t>(endpoint.Port)};
}

// Asio's errors of the machine have a category of their own, in which std::errc finds nothing.
std::error_code ToStandard(std::error_code error) {
    // Only the category is exchanged and the number stays. Errors of Asio's other categories, such
    // as its end of file, pass unchanged.
    return error.category() == asio::system_category() ? std::error_code(error.value(), std::system_category()) : error;
}

// So that whoever reads of a port in use knows which.
template <class Device>
Device Bind(asio::io_context& context, const Endpoint& at) {
    try {
        return Device(context, ToAsio<typename Device::protocol_type>(at));
    } catch (const std::system_error& error) {
        throw std::system_error(ToStandard(error.code()), at.ToString());
    }
}

// What a handle and its pending completions own together. It must be made by make_shared, because
// Completion calls shared_from_this.
template <class Device>
struct State : std::enable_shared_from_this<State<Device>> {
    State(Sockets& sockets, Device device) : sockets(sockets), device(std::move(device)) {}

    // Wraps a handler for Asio. The copied pointer keeps device and buffers alive until the
    // completion has run, even if the handle goes meanwhile. Since closed is tested under the
    // lock, no other thread can drop the operation between the test and the call. The default
    // error lets asio::post call it without arguments.
    auto Completion(auto handler) {
        return [self = this->shared_from_this(), handler](std::error_code error = {}, auto... results) mutable {
            const auto lock = self->sockets.Lock();
            if (!self->closed) handler(ToStandard(error), std::move(results)...);
        };
    }

    Sockets& sockets;
    Device device;
    bool closed = false;
};

// The owner's side of an operation. Its destructor marks the state closed under the lock, so it
// waits for a handler that is running on another thread; on the handler's own thread the recursive
// lock lets it through at once. The completions that closing or cancelling sets off then find the
// mark and do nothing.
template <class Interface, class OwnState>
class Handle : public Interface {
public:
    explicit Handle(std::shared_ptr<OwnState> state) : _state(std::move(state)) {}
    ~Handle() override {
        const auto lock = _state->sockets.Lock();
        _state->closed = true;
        // Sockets and acceptors are closed; timers and resolvers have no is_open and can only be
        // cancelled. A socket that was moved into a stream is no longer open here, so closing it
        // does nothing.
        if constexpr (requires { _state->device.is_open(); }) {
            std::error_code ignored;
            _state->device.close(ignored);
        } else {
            _state->device.cancel();
        }
    }

protected:
    std::shared_ptr<OwnState> _state;
};

struct UdpState : State<udp::socket> {
    using State::State;

    void Receive() {
        // One receive is pending at a time, because buffer and from serve each of them. The next
        // starts only after the datagram has been handed over, and also after an error, unless the
        // receiver has dropped the socket.
        device.async_receive_from(asio::buffer(buffer), from, Completion([this](std::error_code error, size_t size) {
                                      HandOver(error, size);
                                      if (!error) ReceiveWhatElseIsThere();
                                      if (!closed) Receive();
                                  }));
    }

    // Datagrams that wait get lost, so they don't stand in line with the streams.
    void ReceiveWhatElseIsThere() {
        // The lock is held throughout, so the number is bounded: at most 257 datagrams per
        // completion, counting the one that woke it. The rest wait for the next Receive.
        constexpr int most = 256;
        for (int count = 0; count < most && !closed; ++count) {
            std::error_code error;
            const size_t size = device.receive_from(asio::buffer(buffer), from, 0, error);
            // Would-block only says that nothing more waits, so it ends the loop unreported. It is
            // compared before ToStandard changes the category.
            if (error != asio::error::would_block) HandOver(error, size);
            if (error) return;
        }
    }

    // The view points into the shared buffer, which the next receive overwrites, so a receiver
    // must copy what it wants to keep.
    void HandOver(std::error_code error, size_t size) {
        receiver(ToStandard(error), {buffer.data(), size}, {from.address().to_string(), from.port()});
    }

    UdpSocket::Receiver receiver;
    std::array<uint8_t, ReceiveBufferSize> buffer;
    udp::endpoint from;
};

class SystemUdpSocket : public Handle<UdpSocket, UdpState> {
public:
    SystemUdpSocket(Sockets& sockets, udp::socket socket, Receiver receiver)
        : Handle(std::make_shared<UdpState>(sockets, std::move(socket))) {
        const auto lock = sockets.Lock();
        // The receiver must be in place before Receive, and the socket non-blocking, or
        // receive_from would hold up the network thread once no datagram is left.
        _state->receiver = std::move(receiver);
        _state->device.non_blocking(true);
        _state->Receive();
    }

    int LocalPort() const override { return _state->device.local_endpoint().port(); }

    std::error_code Send(ByteView datagram) override {
        const auto lock = _state->sockets.Lock();
        std::error_code error;
        _state->device.send(asio::buffer(datagram.data(), datagram.size()), 0, error);
        return UnlessFull(error);
    }

    std::error_code SendTo(ByteView datagram, const Endpoint& to) override {
        const auto lock = _state->sockets.Lock();
        std::error_code error;
        _state->device.send_to(asio::buffer(datagram.data(), datagram.size()), ToAsio<udp>(to), 0, error);
        return UnlessFull(error);
    }

private:
    // A full send buffer counts as success, for the datagram is then simply lost.
    static std::error_code UnlessFull(std::error_code error) {
        return error == asio::error::would_block ? std::error_code() : ToStandard(error);
    }
};

// Here ended means that the receiver has been told of the end, while closed means that the owner
// has dropped the stream. Either one stops the reading.
struct TcpState : State<tcp::socket> {
    using State::State;

    void Receive() {
        device.async_read_some(asio::buffer(buffer), Completion([this](std::error_code error, size_t size) {
                                   // The peer's orderly close arrives as an error from Asio and is
                                   // passed on as no bytes and no error.
                                   if (error) return End(error == asio::error::eof ? std::error_code() : error);
                                   // A failed write may have ended the stream while this read was
                                   // pending; nothing may follow the end.
                                   if (!ended) receiver({}, {buffer.data(), size});
                                   if (!closed && !ended) Receive();
                               }));
    }

    void End(std::error_code error) {
        // Reading and writing can both fail, but the exchange lets only the first of them reach
        // the receiver. There is none before StartReceiving.
        if (!std::exchange(ended, true) && receiver) receiver(error, {});
    }

    // Asio's sends never raise the signal for a broken pipe.
    std::error_code WriteUnsent() {
        while (!unsent.empty()) {
            std::error_code error;
            const size_t written = device.write_some(asio::buffer(unsent), error);
            if (error == asio::error::would_block) break;
            if (error) return ToStandard(error);
            unsent.erase(unsent.begin(), unsent.begin() + written);
        }
        waitsForRoom = !unsent.empty();
        if (waitsForRoom) {
            device.async_wait(tcp::socket::wait_write, Completion([this](std::error_code error) {
                                  if (error || (error = WriteUnsent())) End(error);
                              }));
        }
        return {};
    }

    TcpStream::Receiver receiver;
    std::array<uint8_t, ReceiveBufferSize> buffer;
    Bytes unsent;
    bool waitsForRoom = false;
    bool ended = false;
};

class SystemTcpStream : public Handle<TcpStream, TcpState> {
public:
    SystemTcpStream(Sockets& sockets, tcp::socket socket)
        : Handle(std::make_shared<TcpState>(sockets, std::move(socket))) {
        std::error_code ignored;  // a stream that is broken already says so when it is used
        _state->device.set_option(tcp::no_delay(true), ignored);
        _state->device.set_option(tcp::socket::keep_alive(true), ignored);
        // Else the machine repeats for a quarter of an hour what it has sent into a line that has died.
        const int mostMsUnacknowledged = 90'000;
        setsockopt(_state->device.native_handle(), IPPROTO_TCP, TCP_USER_TIMEOUT, &mostMsUnacknowledged,
                   sizeof(mostMsUnacknowledged));
        // Otherwise write_some would wait for room with the lock held, instead of returning
        // would-block.
        _state->device.non_blocking(true, ignored);
    }

    std::string PeerAddress() const override {
        std::error_code error;
        const tcp::endpoint peer = _state->device.remote_endpoint(error);
        return error ? "" : peer.address().to_string();
    }

    // To be called once: a second call would start another read into the same buffer.
    void StartReceiving(Receiver receiver) override {
        const auto lock = _state->sockets.Lock();
        _state->receiver = std::move(receiver);
        _state->Receive();
    }

    std::error_code Send(ByteView bytes) override {
        const auto lock = _state->sockets.Lock();
        // Only what already waits is measured. With exactly 4,194,304 bytes unsent a call of any
        // size is still taken; with one more it is refused whole, so no message is cut by the
        // limit.
        if (_state->unsent.size() > MaxUnsentBytes) return std::make_error_code(std::errc::no_buffer_space);
        // New bytes go behind those that wait, which keeps the order. While a wait is pending its
        // completion will write them, so no second wait is begun.
        _state->unsent.insert(_state->unsent.end(), bytes.begin(), bytes.end());
        return _state->waitsForRoom ? std::error_code() : _state->WriteUnsent();
    }

    size_t CountUnsentBytes() const override {
        const auto lock = _state->sockets.Lock();
        return _state->unsent.size();
    }
};

struct ListenerState : State<tcp::acceptor> {
    using State::State;

    void Accept() {
        device.async_accept(Completion([this](std::error_code error, tcp::socket socket) {
            if (error) return AcceptLater();
            accepted(std::make_unique<SystemTcpStream>(sockets, std::move(socket)));
            // The callback may have dropped the listener.
            if (!closed) Accept();
        }));
    }

    // Out of file descriptors, accepting fails for as long as somebody waits outside.
    void AcceptLater() {
        pause.expires_after(std::chrono::milliseconds(100));
        // Dropping the listener closes the acceptor but not this timer. The state then lives on
        // for up to 100 ms, until the completion finds it closed.
        pause.async_wait(Completion([this](std::error_code) { Accept(); }));
    }

    Sockets::Accepted accepted;
    asio::steady_timer pause{device.get_executor()};
};

class SystemListener : public Handle<BoundSocket, ListenerState> {
public:
    using Handle::Handle;
    int LocalPort() const override { return _state->device.local_endpoint().port(); }
};

class SystemSockets : public SocketLoop {
public:
    std::unique_ptr<Operation> After(TimeSpan delay, std::function<void()> work) override {
        return Begin(asio::steady_timer(_context, ToDuration(delay)), [&](auto& state) {
            // The error can be ignored: the timer is cancelled only by its handle, which has
            // marked the state closed by then.
            state.device.async_wait(state.Completion([work](std::error_code) { work(); }));
        });
    }

    std::unique_ptr<Operation> Resolve(const std::string& host, Resolved resolved) override {
        return Begin(tcp::resolver(_context), [&](auto& state) {
            // Names are looked up one after the other; an address needn't wait in that line.
            std::error_code isName;
            asio::ip::make_address(host, isName);
            if (!isName) {
                // Posted rather than called, so that the handler runs from the loop and not inside
                // Resolve, before the caller has the operation in hand.
                asio::post(_context, state.Completion([=](std::error_code) { resolved({}, {host}); }));
                return;
            }
            const auto onAnswer = [resolved](std::error_code error, const tcp::resolver::results_type& results) {
                std::vector<std::string> addresses;
                for (const auto& result : results) addresses.push_back(result.endpoint().address().to_string());
                resolved(error, addresses);
            };
            // The service is empty because only addresses are wanted; ports come with the Endpoint
            // later.
            state.device.async_resolve(host, "", state.Completion(onAnswer));
        });
    }

    std::unique_ptr<UdpSocket> ConnectUdp(const Endpoint& to, UdpSocket::Receiver receiver) override {
        // Connecting also binds, in one step: at no moment can another host put a datagram into the socket.
        udp::socket socket(_context);
        socket.connect(ToAsio<udp>(to));
        return std::make_unique<SystemUdpSocket>(*this, std::move(socket), std::move(receiver));
    }

    std::unique_ptr<Operation> ConnectTcp(const Endpoint& to, Connected connected) override {
        const tcp::endpoint endpoint = ToAsio<tcp>(to);
        return Begin(tcp::socket(_context, endpoint.protocol()), [&](auto& state) {
            // A reference to the state is enough, as Completion keeps it alive. On success the
            // socket moves into the stream, so the connect operation can be dropped without
            // closing the connection.
            const auto onEnd = [this, &state, connected](std::error_code error) {
                connected(error, error ? nullptr : std::make_unique<SystemTcpStream>(*this, std::move(state.device)));
            };
            state.device.async_connect(endpoint, state.Completion(onEnd));
        });
    }

    std::unique_ptr<UdpSocket> BindUdp(const Endpoint& at, UdpSocket::Receiver receiver) override {
        return std::make_unique<SystemUdpSocket>(*this, Bind<udp::socket>(_context, at), std::move(receiver));
    }

    std::unique_ptr<BoundSocket> ListenTcp(const Endpoint& at, Accepted accepted) override {
        // Held until the handle exists, so that no completion runs on a listener that is half set
        // up.
        const auto lock = Lock();
        const auto state = std::make_shared<ListenerState>(*this, Bind<tcp::acceptor>(_context, at));
        state->accepted = std::move(accepted);
        state->Accept();
        return std::make_unique<SystemListener>(state);
    }

    void RunFor(TimeSpan time) override {
        // Bounded, so that peers who never stop sending can't keep the caller here.
        constexpr int maxReadyHandlers = 1000;
        constexpr std::chrono::milliseconds longest{4};
        const auto end = std::chrono::steady_clock::now() + longest;
        // Serves what is ready even if the time is zero, for which run_for would run nothing. This
        // may add about 4 ms to the time asked for, or more if a single handler takes long.
        for (int count = 0; count < maxReadyHandlers && _context.poll_one() > 0; ++count) {
            if (std::chrono::steady_clock::now() >= end) break;
        }
        _context.run_for(ToDuration(time));
    }

protected:
    asio::io_context _context;

private:
    // Starts an operation and returns its handle, all under the lock. A caller that holds the lock
    // itself, as VantSocket::Connect does, can therefore store the handle before the handler runs.
    template <class Device>
    std::unique_ptr<Operation> Begin(Device device, auto start) {
        const auto lock = Lock();
        const auto state = std::make_shared<State<Device>>(*this, std::move(device));
        start(*state);
        return std::make_unique<Handle<Operation, State<Device>>>(state);
    }

    // Without outstanding work the context would stop as soon as it is idle, and later handlers
    // would not run. Declared after the context, it is released before that goes.
    asio::executor_work_guard<asio::io_context::executor_type> _runsWhileIdle{_context.get_executor()};
};

class SocketsWithThread : public SystemSockets {
public:
    // Makes run return, so that the thread, destroyed next, can be joined while the context still
    // exists.
    ~SocketsWithThread() override { _context.stop(); }

private:
    void Run() {
        // An exception leaves run without stopping the context, so run can simply be entered
        // again. Only stop ends the loop.
        while (!_context.stopped()) {
            try {
                _context.run();
            } catch (const std::exception& exception) {
                Core::Log::Loggers::System.Error("A handler failed on the network thread:", exception);
            }
        }
    }

    // Starts when the base class, and with it the context, is complete.
    std::jthread _thread{[this] { Run(); }};
};

}  // namespace

Sockets& Sockets::Default() {
    static SocketsWithThread sockets;
    return sockets;
}

// Without a thread, no handler runs until the owner calls RunFor.
std::unique_ptr<SocketLoop> SocketLoop::Create() { return std::make_unique<SystemSockets>(); }

}  // namespace Vantrell::Socket
