// One direction of a bad network: datagrams are lost, doubled and delayed, each by itself, so they overtake each other.
// The same seed treats the same datagrams alike on every machine.
#pragma once

#include <map>
#include <random>

#include "foundation/time/clock.h"
#include "net/sockets/sockets.h"

namespace Vantrell::StandIn {

struct NetworkShape {
    double Loss = 0;        // from 0 to 1
    double Duplicates = 0;  // likewise
    int Delay = 0;          // ms
    int Jitter = 0;         // up to so many ms more
    uint32_t Seed = 1;
};

class NetworkShaper {
public:
    using Deliver = std::function<void(Socket::ByteView datagram, const Socket::Endpoint& peer)>;

    NetworkShaper(const NetworkShape& shape, uint32_t direction, Deliver deliver)
        : _shape(shape), _random(shape.Seed * 2 + direction), _deliver(std::move(deliver)) {}

    void Add(Socket::ByteView datagram, const Socket::Endpoint& peer) {
        if (Draw() < _shape.Loss) return;
        for (int copies = Draw() < _shape.Duplicates ? 2 : 1; copies > 0 && _underWay.size() < MaxUnderWay; --copies) {
            const TimeSpan delay = TimeSpan::FromMilliseconds(_shape.Delay + Draw() * _shape.Jitter);
            _underWay.emplace(Current<Clock>().Steady() + delay, Datagram{{datagram.begin(), datagram.end()}, peer});
        }
    }

    void DeliverWhatIsDue() {
        const TimeSpan now = Current<Clock>().Steady();
        while (!_underWay.empty() && _underWay.begin()->first <= now) {
            const auto due = _underWay.extract(_underWay.begin());
            _deliver(due.mapped().Bytes, due.mapped().Peer);
        }
    }

private:
    static constexpr size_t MaxUnderWay = 4096;  // more are lost, as in any router

    struct Datagram {
        Socket::Bytes Bytes;
        Socket::Endpoint Peer;
    };

    double Draw() { return static_cast<double>(_random()) / 0x1p32; }

    const NetworkShape _shape;
    std::mt19937 _random;
    Deliver _deliver;
    std::multimap<TimeSpan, Datagram> _underWay;  // by the time of arrival
};

}  // namespace Vantrell::StandIn
