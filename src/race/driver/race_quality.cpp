// How smoothly a race goes: for the testers' board while it runs, and at its end for analytics and for advice to the
// player.
#include "app/diagnostics/debug_display.h"
#include "app/screens/modal_dialogue.h"
#include "app/services/analytic_call.h"
#include "foundation/services/network_reachability.h"
#include "model/account/device_settings.h"
#include "model/hooks.h"
#include "model/preference.h"
#include "model/remote_config.h"
#include "model/storage.h"
#include "platform/device/application.h"
#include "platform/frame/frame_time.h"
#include "race/driver/fps_sampler.h"
#include "race/driver/game_controller.h"

namespace Vantrell::Game {

namespace {

// Counts bad ping readings and refreshes the figures on screen, then turns what was gathered into
// analytics entries and pop-ups. WatchConnection raises _badConnectionMeasurements, which
// CheckForPingWarning later compares with its limit, so the first must have run during the race
// for the second to speak up. Frame rate is left to the FPSSampler, which adds its own analytics
// and decides whether a performance warning is due. The day and the refusals of that warning are
// kept as preferences, so they outlast the race. Both pop-ups go through the queue of Hooks.
void DisplayTraffic(std::string_view transport, const Socket::VantSocket* socket) {
    if (!socket) return;
    DebugDisplay::DisplayData(Format("{0} in ", transport), socket->In.GetBitsFormatted());
    DebugDisplay::DisplayData(Format("{0} out", transport), socket->Out.GetBitsFormatted());
}

}  // namespace

void GameController::WatchConnection() {
    const auto* module = FindModule();
    if (!module) return;
    // Counted before the frame test below, so that a reading is taken at each call and not just
    // when the board is refreshed.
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
    // A half round trip of 100 shows as 3.00 frames.
    DebugDisplay::DisplayData("Frames ahead", Format("{0:0.00}", module->GetHalfRTT() * 0.03));
    DebugDisplay::DisplayData("MISSING INPUTS", metrics.totalMissingInputs);
}

void GameController::OnPlayerDiedOnScreen() { _fpsSampler->OnPlayerDiedOnScreen(); }

void GameController::AttachQualityMetrics(AnalyticsParameters& parameters) const {
    // Without a driver nothing is added, not even the sampler's entries.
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

void GameController::CheckForPingWarning() const {
    if (_badConnectionMeasurements < BadConnectionMeasurementsRequired) return;
    Current<Hooks>().QueuePopup(0, [] { ModalDialogue::Show("MISC/WARNING_HEADER", "MISC/REGION_WARNING"); });
}

// At most every other day, and never again after the third no.
void GameController::CheckPerformanceWarning() {
    constexpr auto refusalsKey = "performance_rejected_warning_day", dayKey = "performance_warning_day";
    if (!FPSSampler::TakePerformanceWarning() || !Storage::DeviceSettings->PerformanceQuality()) return;
    const int refusals = ReadPreference<int>(refusalsKey);
    // Stored counts of 0, 1 and 2 pass. The third refusal stores 3, which stops here from then on.
    if (refusals > 2) return;
    const DateTime now = Current<Clock>().UtcNow();
    // The day of the year, counted from 1: the first of January is 1 and the first of February is
    // 32.
    const int today = 1 + static_cast<int>((now - DateTime(now.Year(), 1, 1)).TotalDays());
    // Today is at least 1, so the default of -2 gives a distance of 3 or more and the first
    // warning is not held back.
    const int daysSince = today - ReadPreference<int>(dayKey, -2);
    if (daysSince == 0 || daysSince == 1) return;

    // Written before the pop-up is queued, so a warning that gets no answer still counts as given
    // today.
    WritePreference(dayKey, today);
    const auto accept = [] {
        Storage::DeviceSettings->SetPerformanceQuality(false);
        BaseAnalyticCall::LogEvent("SetToPerformanceOverQuality", LogOnce::Yes);
    };
    const auto refuse = [=] {
        // The count was copied when the warning was queued, so this stores one more than was read
        // then.
        WritePreference(refusalsKey, refusals + 1);
        BaseAnalyticCall::LogEvent("RejectedPerformanceOverQuality", LogOnce::Yes);
    };
    Current<Hooks>().QueuePopup(0, [=] {
        ModalDialogue::Show("SETTINGS/PERFORMANCE_WARNING_HEADER", "SETTINGS/PERFORMANCE_WARNING_DESC",
                            ModalDialogue::Option("MISC/YES", accept), ModalDialogue::Option("MISC/NO", refuse));
    });
}

}  // namespace Vantrell::Game
