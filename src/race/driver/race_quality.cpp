// How smoothly an online race goes: for the testers' board while it runs, and for analytics at its end.
#include "app/diagnostics/debug_display.h"
#include "foundation/services/network_reachability.h"
#include "model/remote_config.h"
#include "platform/device/application.h"
#include "platform/frame/frame_time.h"
#include "race/driver/fps_sampler.h"
#include "race/driver/game_controller.h"

namespace Vantrell::Game {

namespace {

void DisplayTraffic(std::string_view transport, const Socket::VantSocket* socket) {
    if (!socket) return;
    DebugDisplay::DisplayData(Format("{0} in ", transport), socket->In.GetBitsFormatted());
    DebugDisplay::DisplayData(Format("{0} out", transport), socket->Out.GetBitsFormatted());
}

}  // namespace

void GameController::WatchConnection() {
    const auto* module = FindModule();
    if (!module) return;
    if (module->GetHalfRTT() >= PingThatIsConsideredBadConnection) ++_badConnectionMeasurements;

    constexpr int framesBetweenEntries = 6;  // faster than anybody reads
    if (FrameTime::Now().FrameCount % framesBetweenEntries != 0) return;
    const auto& metrics = GetDriver()->GetMetrics();
    const auto& pacing = GetDriver()->GetPacing();
    DisplayTraffic("UDP", module->UdpClient.get());
    DisplayTraffic("TCP", module->TcpClient.get());
    DebugDisplay::DisplayData("Desyncs", metrics.hardDesyncs);
    DebugDisplay::DisplayData("PacketLossIn",
                              Format("{0}/{1}", GetDriver()->GetMissingServerMessages(), metrics.receivedFrameCount));
    DebugDisplay::DisplayData("Frames to do", Format("{0:0.00}", pacing.GetFramesToDo()));
    DebugDisplay::DisplayData("Skipped Frames: ", pacing.GetSkippedFrames());
    DebugDisplay::DisplayData("Double Frames: ", pacing.GetMultiFrames());
    DebugDisplay::DisplayData("RewindHorizon", metrics.lastRollback);
    DebugDisplay::DisplayData("LAST SHIFT", Format("{0}ms", pacing.GetLastShift()));
    DebugDisplay::DisplayData("Frames ahead", Format("{0:0.00}", module->GetHalfRTT() * 0.03));
    DebugDisplay::DisplayData("MISSING INPUTS", metrics.totalMissingInputs);
}

void GameController::OnPlayerDiedOnScreen() { _fpsSampler->OnPlayerDiedOnScreen(); }

void GameController::AttachQualityMetrics(AnalyticsParameters& parameters) const {
    if (!GetDriver()) return;
    const auto* module = FindModule();
    const auto& metrics = GetDriver()->GetMetrics();
    const auto count = [](int value) { return int64_t{value}; };
    const AnalyticsParameters own{
        {"hard_desync", count(metrics.hardDesyncs)},
        {"allow_rtt_padding", QelmRemoteConfig::AllowRTTPadding()},
        {"rtt_padding", module ? module->GetMsAheadPadding() : 0},
        {"ping", module ? module->GetRtt() : 0},
        {"missing_inputs", count(metrics.totalMissingInputs)},
        {"network", std::string(Utils::Extensions::ToShortName(Current<Application>().Reachability()))},
        {"requested_full_resync_count", count(metrics.resyncsRequested)},
        {"received_full_resync_count", count(metrics.resyncsReceived)},
        {"hash_diff_count", count(metrics.hashDiffsDetected)},
        {"packet_loss_in", count(GetDriver()->GetMissingServerMessages())},
        {"packets_received", count(metrics.receivedFrameCount)},
    };
    parameters.insert(parameters.end(), own.begin(), own.end());
    _fpsSampler->AttachAnalytics(parameters);
}

}  // namespace Vantrell::Game
