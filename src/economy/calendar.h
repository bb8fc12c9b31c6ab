// What is on today. All of it follows from the day in UTC, so nothing has to be scheduled or stored.
// Days count from the first of January 1970; moments are Unix milliseconds.
#pragma once

#include <cstdint>
#include <vector>

#include "economy/rules.h"
#include "foundation/time/clock.h"
#include "foundation/time/time_window.h"
#include "model/season/battle_pass.h"
#include "model/season/game_mode_storage.h"
#include "model/season/live_events.h"
#include "model/season/map_pool_status.h"

namespace Vantrell::Game::Economy {

constexpr int64_t MillisecondsADay = 86'400'000;

inline int Today() { return static_cast<int>(UnixNow() / MillisecondsADay); }
constexpr int64_t StartOf(int day) { return day * MillisecondsADay; }
inline int SecondsUntil(int64_t moment) { return static_cast<int>((moment - UnixNow() + 999) / 1000); }

const BattlePass* ActivePass();  // null between seasons

// Weeks begin on Monday.
std::vector<int> AnimalsOnLoan(const Rules& rules);
bool ArePawTokensDoubled(const Rules& rules);
Qelm::LiveEvents::EventList EventsOfTheWeek(const Rules& rules);

std::vector<MapPoolGroup> MapsOfTheDay(Qelm::GameMode mode, const Rules& rules);

inline int LeagueCycle(const Rules& rules, int day = Today()) { return day / rules.LeagueCycleDays; }
inline int64_t EndOfLeagueCycle(const Rules& rules) {
    return StartOf((LeagueCycle(rules) + 1) * rules.LeagueCycleDays);
}

int ElitesCycleNumber(int day);
ElitesCycleTimeData ElitesCycle();
Utils::TimeWindow ElitesWindow();  // the one that is open, or the next
bool IsElitesWindowOpen();
double ShareOfElitesWindow(int day, int64_t now);  // that has passed, from 0 to 1

}  // namespace Vantrell::Game::Economy
