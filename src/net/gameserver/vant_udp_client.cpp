/*
 * Ties the generic UDP client to the race server's messages and draws the numbers for simulated
 * lag. Acknowledged messages are passed on unwrapped, while the loss, delay and burst drawn here
 * are applied by the Lagging base class.
 */
#include "net/gameserver/vant_udp_client.h"

namespace Vantrell::Qelm::Network {

std::unique_ptr<VantUdpClient> VantUdpClient::CreateReliableUdpClient(
    std::string address, int port, std::unique_ptr<QelmReliableUdpManager> reliabilityManager,
    Core::Log::Logger& logger) {
    return std::make_unique<VantUdpClient>(std::move(address), port, std::move(reliabilityManager), logger);
}

void VantUdpClient::OnAcked(const Reliable::IUdpMessage& message) {
    if (OnGotAckedMessage) OnGotAckedMessage(QelmUdpMessage::Unwrap(message));
}

void VantUdpClient::OnSendError(std::error_code error) {
    // A send without a connection is dropped silently; other errors go to the base class.
    if (error != std::errc::not_connected) UdpClient::OnSendError(error);
}

std::unique_ptr<LaggingUdpClient> LaggingUdpClient::CreateReliableUdpClient(
    std::string address, int port, std::unique_ptr<QelmReliableUdpManager> reliabilityManager,
    Core::Log::Logger& logger, const Game::LagAmount& lagAmount) {
    return std::make_unique<LaggingUdpClient>(std::move(address), port, std::move(reliabilityManager), logger,
                                              lagAmount);
}

// The draw is below 1, so a rate of 0 loses nothing and a rate of 1 loses everything.
bool LaggingUdpClient::IsNextPacketLost() { return NextUniform() < _lagAmount.PacketLossRate; }

TimeSpan LaggingUdpClient::GetNextDelay() {
    // The random part is never negative and at most three deviations: a latency of 50 with a
    // deviation of 10 gives 50 to 80 whole milliseconds.
    return TimeSpan::FromMilliseconds(
        std::trunc(_lagAmount.OneWayLatency + ClampedGaussianRandom(_lagAmount.LatencyStandardDeviation)));
}

TimeSpan LaggingUdpClient::GetNextBurst() {
    const Game::LagAmount& lag = _lagAmount;
    // An empty span ends the burst at once, so nothing is held back. Otherwise a wait of 100 to
    // 200 gives 100 to 199 ms, and a maximum below the minimum gives just the minimum.
    if (!lag.BufferedMessages || lag.BufferedLikelihood <= 0 || NextUniform() > lag.BufferedLikelihood) return {};
    const double range = std::max(0.0, static_cast<double>(lag.BufferedMaxWait) - lag.BufferedMinWait);
    return TimeSpan::FromMilliseconds(lag.BufferedMinWait + std::floor(NextUniform() * range));
}

}  // namespace Vantrell::Qelm::Network
