/*
 * Counts a period down by the current clock and puts details into short texts.
 */
#include "model/messages/leaderboards.h"

#include <algorithm>
#include <cmath>

#include "foundation/format.h"

namespace Vantrell::Game {

int LeaderboardResponse::GetSecondsRemaining() const {
    const double passed = std::trunc((Current<Clock>().UtcNow() - ReceivedAt).TotalSeconds());
    // The subtraction is in double, so it can't overflow; after the clock is set back, the upper
    // bound keeps the cast within int.
    return static_cast<int>(std::clamp<double>(SecondsRemaining - passed, 0, INT32_MAX));
}

std::string LeaderboardPlayerDetails::ToString() const {
    return Format("[{0} trophies {1}]", PlayerId, Outfit.trophies);
}

std::string LeaderboardDuosDetails::ToString() const { return Format("team medals {0}", medals); }

}  // namespace Vantrell::Game
