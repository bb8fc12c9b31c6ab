// The client's UDP connection to a race server, plain or with the lag that a tester has set.
#pragma once

#include "model/config/network_config.h"
#include "net/gameserver/qelm_reliable_udp_manager.h"
#include "net/reliable/lagging.h"

namespace Vantrell::Qelm::Network {

class VantUdpClient : public Reliable::UdpClient {
public:
    ~VantUdpClient() override { Disconnect(); }

    static std::unique_ptr<VantUdpClient> CreateReliableUdpClient(
        std::string address, int port, std::unique_ptr<QelmReliableUdpManager> reliabilityManager,
        Core::Log::Logger& logger);

    VantUdpClient(std::string address, int port, std::unique_ptr<QelmReliableUdpManager> reliabilityManager,
                  Core::Log::Logger& logger)
        : UdpClient(std::move(address), port, std::move(reliabilityManager), logger) {}

    std::function<void(const GameServerMessage&)> OnGotAckedMessage;  // on the network thread; set before Connect

private:
    void OnAcked(const Reliable::IUdpMessage& message) override;
    void OnSendError(std::error_code error) override;
};

// Acknowledgements and resends leave without lag.
class LaggingUdpClient : public Reliable::Lagging<VantUdpClient> {
public:
    ~LaggingUdpClient() override { Disconnect(); }

    // The amount must outlive the client. Edits count at once; make them under the lock of the sockets.
    static std::unique_ptr<LaggingUdpClient> CreateReliableUdpClient(
        std::string address, int port, std::unique_ptr<QelmReliableUdpManager> reliabilityManager,
        Core::Log::Logger& logger, const Game::LagAmount& lagAmount);

    LaggingUdpClient(std::string address, int port, std::unique_ptr<QelmReliableUdpManager> reliabilityManager,
                     Core::Log::Logger& logger, const Game::LagAmount& lagAmount)
        : Lagging(std::move(address), port, std::move(reliabilityManager), logger), _lagAmount(lagAmount) {}

private:
    bool IsNextPacketLost() override;
    TimeSpan GetNextDelay() override;
    TimeSpan GetNextBurst() override;

    const Game::LagAmount& _lagAmount;
};

}  // namespace Vantrell::Qelm::Network
