/*
 * Converts frames and milliseconds to seconds, so that both go through the same formatting, and
 * places a time among the percentiles of the track. The bracket of a whole race picks the frame to
 * judge and leaves the comparison to the other overload. Nothing here keeps any state.
 */
#include "ui/results/race_figures.h"

#include <algorithm>
#include <cmath>

#include "foundation/format.h"
#include "foundation/text/local_numbers.h"
#include "foundation/within_int.h"
#include "platform/text/alphabet.h"

namespace Vantrell::Game {

namespace {

constexpr float FramesPerSecond = 30, MillisPerSecond = 1000;

std::string FormatSeconds(float seconds) {
    if (seconds <= 0) return "--:--";
    const float whole = std::floor(seconds);
    // A fraction of 0.999 would round to 100 hundredths, which don't fit into two digits, so it
    // stops at 99.
    const long hundredths = std::min(std::lround((seconds - whole) * 100), 99L);
    // 75.5 seconds give 1 minute, 15 and 50, hence "1:15.50"; 65.5 need the extra zero for
    // "1:05.50".
    const int minutes = static_cast<int>(whole) / 60, rest = static_cast<int>(whole) % 60;
    const std::string text = LocalNumber(Format("{0}.{1}{2}", rest, hundredths / 10, hundredths % 10));
    return minutes == 0 ? text : Format(rest < 10 ? "{0}:0{1}" : "{0}:{1}", minutes, text);
}

}  // namespace

// Widened first, since the difference of two ints may not fit into one.
int AmountBefore(int total, int gain) { return WithinInt(int64_t{total} - gain); }

std::string FormatFrameToTime(int frame) { return FormatSeconds(static_cast<float>(frame) / FramesPerSecond); }

std::string MillisToTime(int millis) { return FormatSeconds(static_cast<float>(millis) / MillisPerSecond); }

PercentileRank GetPercentileBracket(int frame, const ProgressionStats::PercentileInfo& percentiles) {
    if (frame < 1) return PercentileRank::None;
    // Frame 45 is 1.5 seconds, or 1500 ms. The limits are tried from the strictest on, so the best
    // bracket that fits wins.
    const auto millis = static_cast<int64_t>(static_cast<float>(frame) / FramesPerSecond * MillisPerSecond);
    if (millis <= percentiles.Top1PercentileMillis) return PercentileRank::Top1;
    if (millis <= percentiles.Top10PercentileMillis) return PercentileRank::Top10;
    return millis <= percentiles.AverageMillis ? PercentileRank::Top50 : PercentileRank::None;
}

PercentileRank GetPercentileBracket(const Results& results) {
    const Results::Result* own = results.GetLocalPlayerResult();
    if (!own || !results.Progression) return PercentileRank::None;
    return GetPercentileBracket(Results::IsDuosGame() ? results.GetLocalTeamTimeFrame() : own->Frame,
                                results.Progression->Percentiles);
}

std::vector<Results::Result> SortedByName(std::vector<Results::Result> team) {
    std::ranges::stable_sort(team, [](const Results::Result& a, const Results::Result& b) {
        if (a.Player.Username == b.Player.Username) return a.Player.Code < b.Player.Code;
        return ComesFirstInAlphabet(a.Player.Username, b.Player.Username);
    });
    return team;
}

}  // namespace Vantrell::Game
