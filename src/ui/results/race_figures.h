// How the results read a race: times as text, the bracket of a time, and the order in which team mates are named.
#pragma once

#include <string>
#include <vector>

#include "model/match/results.h"

namespace Vantrell::Game {

int AmountBefore(int total, int gain);  // both are the server's, so it stops at the ends of its range

// Seconds and hundredths, "57.70" or "1:15.50"; "--:--" for no time.
std::string FormatFrameToTime(int frame);
std::string MillisToTime(int millis);

enum class PercentileRank : int { None, Top1, Top10, Top50 };

// A time on a border is in the better bracket. Who has no time is in none.
PercentileRank GetPercentileBracket(int frame, const ProgressionStats::PercentileInfo& percentiles);
// Of the local player, or in duos of the slower one of their team.
PercentileRank GetPercentileBracket(const Results& results);

std::vector<Results::Result> SortedByName(std::vector<Results::Result> team);  // and namesakes by their codes

}  // namespace Vantrell::Game
