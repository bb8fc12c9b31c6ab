// A network in memory that counts while it lives: one machine, 127.0.0.1, without threads. Nothing happens until the
// test lets time pass, and then always in the same order.
//   MemorySockets network(clock);
//   network.RunFor(TimeSpan::FromSeconds(4));
// As on a real machine, a port that nobody has opened refuses; for silence, open it and don't answer.
#pragma once

#include <deque>
#include <map>

#include "net/sockets/sockets.h"
#include "support/test_clock.h"

namespace Vantrell::Socket {

// Turns whatever happens on the network into work that is due at a time on the test's steady
// clock, and RunFor does that work in order of time. Timers, connections, datagrams and stream
// data all enter the queue through Later. The queue and the port tables hold only weak pointers,
// so destroying an operation, socket or listener is what cancels or closes it. A TCP stream is a
// pair of ends that each put data into the other's inbox.
class MemorySockets : public SocketLoop {
public:
    static inline const std::string Here = "127.0.0.1";

    explicit MemorySockets(TestClock& clock) : _clock(clock) {}

    TimeSpan Delay;  // of everything that is sent, and of looking up a name
    bool LosesDatagrams = false;
    TimeSpan
        HoldsDatagramsUntil;  // on the steady clock; then all that waited arrive at once, as after a gap in a radio
    std::string CallersAddress = Here;  // from where streams seem to come
    std::map<std::string, std::vector<std::string>> Names{{Here, {Here}}};

    void RunFor(TimeSpan time) override {
        const TimeSpan end = _clock.Steady() + time;
        // Work that is added while this runs is done in the same call if it is due by the end.
        // With work due at 2 s and 5 s, running 4 s from zero stops at 2 s, ends at 4 s and leaves
        // the second for later.
        while (!_due.empty() && _due.begin()->first <= end) {
            const auto next = _due.extract(_due.begin());
            // Work can be overdue if the clock was also advanced elsewhere; the maximum keeps the
            // clock from going back.
            _clock.Advance(std::max(TimeSpan(), next.key() - _clock.Steady()));
            next.mapped()();
        }
        _clock.Advance(end - _clock.Steady());
    }

    // As when a router forgets them: both ends hear the end of each stream.
    void CutStreams() {
        // The exchange empties the list, so each stream is cut once, and streams made afterwards
        // are not affected.
        for (const std::weak_ptr<Tcp::End>& end : std::exchange(_streams, {})) {
            const auto alive = end.lock();
            if (!alive) continue;
            alive->IsCut = true;
            Later({}, alive, [](Tcp::End& one) {
                // The end queues behind data that still waits for a receiver, so that data is
                // handed over first.
                one.Arrived.push_back({});
                one.HandOver();
            });
        }
    }

    std::unique_ptr<Operation> After(TimeSpan delay, std::function<void()> work) override {
        auto timer = std::make_unique<Waiting>();
        // The queue refers weakly to the function that the returned timer owns. Dropping the timer
        // therefore cancels the work.
        Later(delay, timer->Work, [](const auto& work) { work(); });
        *timer->Work = std::move(work);
        return timer;
    }

    std::unique_ptr<Operation> Resolve(const std::string& host, Resolved resolved) override {
        return After(Delay, [=, this] {
            // Names are read when the delay is over, so a change made in the meantime counts.
            if (!Names.contains(host)) return resolved(std::make_error_code(std::errc::host_unreachable), {});
            resolved({}, Names[host]);
        });
    }

    std::unique_ptr<UdpSocket> ConnectUdp(const Endpoint& to, UdpSocket::Receiver receiver) override {
        if (to.Address != Here) throw std::system_error(std::make_error_code(std::errc::network_unreachable));
        return std::make_unique<Udp>(*this, 0, to.Port, std::move(receiver));
    }
    std::unique_ptr<UdpSocket> BindUdp(const Endpoint& at, UdpSocket::Receiver receiver) override {
        return std::make_unique<Udp>(*this, at.Port, 0, std::move(receiver));
    }

    std::unique_ptr<Operation> ConnectTcp(const Endpoint& to, Connected connected) override {
        return After(Delay, [=, this] {
            // The listener is looked up on arrival, so one that opens during the delay still
            // accepts. An unknown port gets an empty entry here, which locks to null and is
            // refused like a closed one.
            const auto accepted = _listeners[to.Port].lock();
            if (!accepted) return connected(std::make_error_code(std::errc::connection_refused), nullptr);
            auto client = std::make_unique<Tcp>(*this), server = std::make_unique<Tcp>(*this);
            // Each stream owns its own end and knows the other only weakly, which is how Send
            // notices that the other side is gone.
            client->Peer = server->Own;
            server->Peer = client->Own;
            for (const Tcp* end : {client.get(), server.get()}) _streams.push_back(end->Own);
            server->From = CallersAddress;
            (*accepted)(std::move(server));
            connected({}, std::move(client));
        });
    }
    std::unique_ptr<BoundSocket> ListenTcp(const Endpoint& at, Accepted accepted) override {
        auto listener = std::make_unique<Listener>(OrFree(at.Port), std::move(accepted));
        // The table doesn't keep the handler alive: the port refuses as soon as the listener is
        // destroyed.
        _listeners[listener->Port] = listener->Handler;
        return listener;
    }

private:
    struct Waiting : Operation {
        std::shared_ptr<std::function<void()>> Work = std::make_shared<std::function<void()>>();
    };

    struct Udp : UdpSocket {
        Udp(MemorySockets& network, int port, int peer, Receiver receiver)
            : Network(network), Port(network.OrFree(port)), Peer(peer) {
            *Handler = [peer, receiver](std::error_code error, ByteView datagram, const Endpoint& from) {
                // A bound socket (peer 0) hears every sender but no errors. A connected one hears
                // only its peer's port, errors included.
                if (peer == 0 ? !error : from.Port == peer) receiver(error, datagram, from);
            };
            network._udpPorts[Port] = Handler;
        }
        int LocalPort() const override { return Port; }
        std::error_code Send(ByteView datagram) override { return SendTo(datagram, {Here, Peer}); }
        std::error_code SendTo(ByteView datagram, const Endpoint& to) override {
            // A lost datagram still reports success, and a closed port sends no refusal for it
            // either.
            if (Network.LosesDatagrams) return {};
            if (const auto target = Network._udpPorts[to.Port].lock()) {
                // Negative once the hold is over, and then the usual delay wins. At 10 s with a
                // hold until 12 s the datagram waits 2 s; at 13 s it waits only for Delay.
                const TimeSpan held = Network.HoldsDatagramsUntil - Network._clock.Steady();
                Network.Later(std::max(Network.Delay, held), target,
                              [bytes = Bytes(datagram.begin(), datagram.end()), port = Port](const auto& receive) {
                                  receive({}, bytes, {Here, port});
                              });
            } else {
                // The refusal goes back to the sender and names the target as its origin, so it
                // passes the filter of a connected socket.
                Network.Later(Network.Delay, Handler, [to](const auto& receive) {
                    receive(std::make_error_code(std::errc::connection_refused), {}, to);
                });
            }
            return {};
        }

        MemorySockets& Network;
        int Port, Peer;
        std::shared_ptr<Receiver> Handler = std::make_shared<Receiver>();
    };

    struct Tcp : TcpStream {
        struct End {
            void HandOver() {
                while (Handler && !Arrived.empty()) {
                    // Taken out of the queue before the call, since the receiver may destroy its
                    // stream, which clears the queue.
                    const Bytes bytes = std::move(Arrived.front());
                    Arrived.pop_front();
                    Handler({}, bytes);
                }
            }
            Receiver Handler;
            std::deque<Bytes> Arrived;  // no bytes: the end of the stream
            bool IsCut = false;
            TimeSpan LastArrival;  // of what is under way
        };

        explicit Tcp(MemorySockets& network) : Network(network) {}
        ~Tcp() override {
            // This may run inside the receiver that HandOver has called; the empty queue is what
            // ends that loop.
            Own->Arrived.clear();
            // Sending no bytes tells the peer that the stream has ended, after all that was sent
            // before.
            Tcp::Send({});
        }
        std::string PeerAddress() const override { return From; }
        void StartReceiving(Receiver receiver) override {
            Own->Handler = std::move(receiver);
            // Data that came before there was a receiver is delivered by the next RunFor, not from
            // within this call.
            Network.Later({}, Own, [](End& end) { end.HandOver(); });
        }
        std::error_code Send(ByteView bytes) override {
            const auto peer = Peer.lock();
            if (!peer || Own->IsCut) return std::make_error_code(std::errc::broken_pipe);
            // Nothing overtakes what was sent before, even if the delay is shorter now.
            const TimeSpan now = Network._clock.Steady();
            // With a delay of 100 ms, data sent at 0 arrives at 100 ms. If the delay then drops to
            // 10 ms, data sent at 50 ms would arrive at 60 ms; the maximum makes it 100 ms, behind
            // the first.
            peer->LastArrival = std::max(peer->LastArrival, now + Network.Delay);
            Network.Later(peer->LastArrival - now, peer, [copy = Bytes(bytes.begin(), bytes.end())](End& end) {
                end.Arrived.push_back(copy);
                end.HandOver();
            });
            return {};
        }

        // Even the destructor sends through this, so a stream must not outlive its network.
        MemorySockets& Network;
        std::shared_ptr<End> Own = std::make_shared<End>();
        std::weak_ptr<End> Peer;
        std::string From = Here;
    };

    struct Listener : BoundSocket {
        Listener(int port, Accepted accepted) : Port(port), Handler(std::make_shared<Accepted>(std::move(accepted))) {}
        int LocalPort() const override { return Port; }
        int Port;
        std::shared_ptr<Accepted> Handler;
    };

    // Does the work with its target, unless that is gone by then.
    template <class Target>
    void Later(TimeSpan delay, const std::shared_ptr<Target>& target, auto work) {
        _due.emplace(_clock.Steady() + delay, [weak = std::weak_ptr(target), work] {
            // The lock also keeps the target alive during the call, in case the work destroys its
            // owner.
            if (const auto alive = weak.lock()) work(*alive);
        });
    }

    // Port 0 asks for a free one; the first is 40001.
    int OrFree(int port) { return port != 0 ? port : ++_lastFreePort; }

    TestClock& _clock;
    // Work with equal times stays in the order in which it was added, which keeps runs repeatable
    // and stream data in sequence.
    std::multimap<TimeSpan, std::function<void()>> _due;
    std::map<int, std::weak_ptr<UdpSocket::Receiver>> _udpPorts;
    std::map<int, std::weak_ptr<Accepted>> _listeners;
    std::vector<std::weak_ptr<Tcp::End>> _streams;
    int _lastFreePort = 40000;
    Use<Sockets> _use{*this};
};

}  // namespace Vantrell::Socket
