// The reliable layer and its client for any protocol other than the race server's: the layer tells every step that it
// takes, and the client logs why it gives up. Whoever derives from the layer brings the messages.
#pragma once

#include "net/reliable/lagging.h"

namespace Vantrell::vrudp {

using Reliable::IUdpMessage;
using Reliable::UdpSequenceType;

enum class LogLevel { Info, Error, Warning, Trace };

// Turns the layer's trace calls into finished lines of text. A deriving class supplies
// PrintMessage as well as the messages.
class ReliableUdpManager : public Reliable::ReliableUdpManager {
protected:
    virtual void PrintMessage(const std::string& msg, LogLevel level) = 0;

private:
    Scan RemovesFlaggedIn() const override { return Scan::Resend; }
    // The text is put together before PrintMessage sees the level, so the formatting is paid for
    // even when the line is then discarded.
    void OnTrace(std::string_view format, std::span<const FormatArgument> arguments) override {
        PrintMessage(FormatWith(format, arguments), LogLevel::Trace);
    }
};

}  // namespace Vantrell::vrudp

namespace Vantrell::Socket {

// Other units than Game::LagAmount, which the race client reads as milliseconds with an absolute
// deviation: 0.1 here is 100 ms, and a deviation of 0.5 is half of that.
struct LagAmount {
    float OneWayLatency = 0;             // seconds
    float LatencyStandardDeviation = 0;  // as a share of the latency
    float PacketLossRate = 0;            // 0 to 1
};

}  // namespace Vantrell::Socket

namespace Vantrell::UDP {

class VantUdpClient : public Reliable::UdpClient {
public:
    using UdpClient::UdpClient;
    // A destructor runs only its own class's version of a virtual method, so each class that adds
    // to Disconnect has to call it while its own members still exist.
    ~VantUdpClient() override { Disconnect(); }

    static auto CreateReliableUdpClient(std::string address, int port,
                                        std::unique_ptr<vrudp::ReliableUdpManager> reliabilityManager,
                                        Core::Log::Logger& logger) {
        return std::make_unique<VantUdpClient>(std::move(address), port, std::move(reliabilityManager), logger);
    }
    static auto CreateUnreliableUdpClient(std::string address, int port, Core::Log::Logger& logger) {
        // A null manager is what makes the client unreliable.
        return CreateReliableUdpClient(std::move(address), port, nullptr, logger);
    }

private:
    // SendData is virtual, so in a LaggingUdpClient what the reliable layer writes is lost and
    // delayed like other datagrams.
    void WriteForReliableLayer(Socket::ByteView bytes) override { SendData(bytes); }
    void OnTimeout() override {
        // The text depends on the state at the time of the call, so this has to run before the
        // time-out changes the state.
        _logger.Error(IsConnected() ? "UDP Disconnected, Read timeout" : "UDP Disconnected, Connection timeout");
    }
};

class LaggingUdpClient : public Reliable::Lagging<VantUdpClient> {
public:
    using Lagging::Lagging;
    ~LaggingUdpClient() override { Disconnect(); }

    static auto CreateReliableUdpClient(std::string address, int port,
                                        std::unique_ptr<vrudp::ReliableUdpManager> reliabilityManager,
                                        Core::Log::Logger& logger, Socket::LagAmount lagAmount) {
        auto client =
            std::make_unique<LaggingUdpClient>(std::move(address), port, std::move(reliabilityManager), logger);
        // The inherited constructor takes no lag, so it is set afterwards; until then the zeros
        // mean neither loss nor delay. The client keeps its own copy, and later edits to the
        // caller's amount have no effect.
        client->_lagAmount = lagAmount;
        return client;
    }
    static auto CreateUnreliableUdpClient(std::string address, int port, Core::Log::Logger& logger,
                                          Socket::LagAmount lagAmount) {
        return CreateReliableUdpClient(std::move(address), port, nullptr, logger, lagAmount);
    }

private:
    bool IsNextPacketLost() override { return NextUniform() < _lagAmount.PacketLossRate; }
    TimeSpan GetNextDelay() override {
        // The random share lies between 0 and three deviations, so lag only adds to the latency:
        // 0.1 s with a deviation of 0.5 gives 0.1 to 0.25 s.
        return TimeSpan::FromSeconds(_lagAmount.OneWayLatency *
                                     (1 + ClampedGaussianRandom(_lagAmount.LatencyStandardDeviation)));
    }

    Socket::LagAmount _lagAmount;
};

}  // namespace Vantrell::UDP
