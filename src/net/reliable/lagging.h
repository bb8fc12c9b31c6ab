// A UDP client on a bad network of our own making. Each datagram is lost or delayed by itself, so they overtake each
// other as on a real one. What is still under way when the client disconnects is lost.
#pragma once

#include <cmath>
#include <list>
#include <numbers>
#include <random>

#include "net/reliable/udp_client.h"

namespace Vantrell::Reliable {

template <std::derived_from<UdpClient> Client>
class Lagging : public Client {
public:
    using Client::Client;
    ~Lagging() override { Lagging::Disconnect(); }

    void SendData(ByteView bytes) override {
        const auto lock = this->_sockets.Lock();
        if (this->IsDisconnected() || IsNextPacketLost()) return;
        if (this->Now() >= _burstEnd) _burstEnd = this->Now() + GetNextBurst();
        Later(GetNextDelay(), [this, copy = Bytes(bytes.begin(), bytes.end())] { SendAfterBurst(copy); });
    }

    void Disconnect() override {
        const auto lock = this->_sockets.Lock();
        Client::Disconnect();
        _delayed.clear();
    }

    std::function<void(ByteView)> OnFakeDroppedPacketIn;  // on the network thread

protected:
    virtual bool IsNextPacketLost() = 0;
    virtual TimeSpan GetNextDelay() = 0;
    virtual TimeSpan GetNextBurst() { return {}; }  // for how long all sends are held back, to leave together

    // From 0 to below 1.
    float NextUniform() { return static_cast<float>(_rand() >> 8) / (1 << 24); }

    // The size of a normal sample, at most three deviations.
    float ClampedGaussianRandom(float deviation) {
        const float u1 = NextUniform(), u2 = NextUniform();
        const float normal = std::sqrt(-2 * std::log(1 - u1)) * std::sin(2 * std::numbers::pi_v<float> * (1 - u2));
        return std::min(std::abs(normal * deviation), 3 * deviation);
    }

private:
    void ReceivedDatagram(ByteView bytes, TimeSpan receivedAt) override {
        if (IsNextPacketLost()) {
            if (OnFakeDroppedPacketIn) OnFakeDroppedPacketIn(bytes);
            return;
        }
        const TimeSpan delay = GetNextDelay();
        Later(delay, [this, copy = Bytes(bytes.begin(), bytes.end()), arrival = receivedAt + delay] {
            Client::ReceivedDatagram(copy, arrival);
        });
    }

    void SendAfterBurst(const Bytes& bytes) {
        if (this->Now() >= _burstEnd) return Client::SendData(bytes);
        Later(_burstEnd - this->Now(), [this, bytes] { Client::SendData(bytes); });
    }

    void Later(TimeSpan delay, std::function<void()> work) {
        const auto timer = _delayed.emplace(_delayed.end());
        *timer = this->_sockets.After(delay, [this, timer, work = std::move(work)] {
            _delayed.erase(timer);
            work();
        });
    }

    std::mt19937 _rand{std::random_device()()};
    std::list<std::unique_ptr<Socket::Operation>> _delayed;
    TimeSpan _burstEnd = TimeSpan::MinValue;
};

}  // namespace Vantrell::Reliable
