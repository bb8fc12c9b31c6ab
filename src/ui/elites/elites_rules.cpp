/*
 * Works out from the cycle's data, the day's play window and the player's standing what the
 * Elites' screens should say. The free functions only read the model, and so can be called at any
 * time. ClosedWindowCounter is the exception: it writes to the model when it has seen a window
 * close, and what the other functions answer afterwards rests on that number.
 */
#include "ui/elites/elites_rules.h"

#include <algorithm>
#include <utility>

#include "foundation/time/clock.h"
#include "foundation/within_int.h"
#include "model/items/animals.h"
#include "model/storage.h"

namespace Vantrell::Game {

namespace {

constexpr int64_t MillisecondsADay = 86'400'000;

// Tickets end with their cycle.
bool IsNextWindowOfNewCycle(const GameModeStorage& elites) {
    // A copy, so that the open window can be counted as closed without touching the model.
    ElitesCycleTimeData cycle = elites.ElitesCycleTimeData;
    // The bool adds 1 while a window is open: with 3 closed and one open, the question is asked as
    // if 4 were closed.
    cycle.NumberOfWindowsClosed += elites.GetElitesPlayWindow().IsTimeWindowActive();
    return cycle.LastElitesPlayWindowClosedThisCycle();
}

}  // namespace

ElitesHUBState GetHubState(const GameModeStorage& elites) {
    // Points are checked first, so a player who has some stays in the season even after its last
    // window.
    if (elites.ElitesPlayerCycleState.ElitesPoints >= 1) return ElitesHUBState::DURING_SEASON;
    return elites.ElitesCycleTimeData.LastElitesPlayWindowClosedThisCycle() ? ElitesHUBState::AFTER_SEASON
                                                                            : ElitesHUBState::BEFORE_SEASON;
}

bool AreTicketsShown(const GameModeStorage& elites) {
    if (elites.GetElitesPlayWindow().IsTimeWindowActive()) return true;
    // Between windows the tickets stay in view for who has claimed some in this cycle, until its
    // last window has closed.
    return elites.ElitesPlayerCycleState.TotalElitesTicketsClaimed > 0 &&
           !elites.ElitesCycleTimeData.LastElitesPlayWindowClosedThisCycle();
}

// Whole seconds, with the rest cut off: 5,999 milliseconds ahead give 5. A moment that has passed
// gives 0 or less.
int64_t ElitesCountdown::GetSecondsLeft() const { return (Until - UnixNow()) / 1000; }

ElitesCountdown GetWindowHeadline(const GameModeStorage& elites) {
    const Utils::TimeWindow window = elites.GetElitesPlayWindow();
    const int64_t start = window.GetStartTimeMillisUtc();
    if (window.IsTimeWindowActive())
        return {"GAME_MODE/ELITES_WINDOW_IS_OPEN", start + window.GetTimeWindowDurationMillis()};

    // The same whether the window has closed before the player's eyes or before the login, which tells the next one.
    const int64_t next = window.IsTimeWindowFinished() ? start + MillisecondsADay : start;
    const ElitesCycleTimeData& cycle = elites.ElitesCycleTimeData;
    // The next window has to start before the cycle ends; one that would start at that very moment
    // belongs to the new cycle.
    const bool isOfThisCycle = !cycle.LastElitesPlayWindowClosedThisCycle() && next < cycle.ElitesCycleEndTime;
    if (isOfThisCycle) return {"GAME_MODE/ELITES_WINDOW_STARTS_IN", next};
    const bool hasPoints = elites.ElitesPlayerCycleState.ElitesPoints != 0;
    return {hasPoints ? "GAME_MODE/ELITES_REWARDS_IN" : "GAME_MODE/ELITES_NEW_SEASON_IN", cycle.ElitesCycleEndTime};
}

// Of the window after an open or finished one the model knows no time.
ElitesCountdown GetTimeUntilNextTickets(const GameModeStorage& elites) {
    const Utils::TimeWindow window = elites.GetElitesPlayWindow();
    if (!window.IsTimeWindowActive() && !window.IsTimeWindowFinished())
        return {"MENU/ELITES_HUB_TICKETS_GAIN", window.GetStartTimeMillisUtc()};
    return {IsNextWindowOfNewCycle(elites) ? "MENU/ELITES_HUB_TICKETS_NEW_WEEK"
                                           : "MENU/ELITES_HUB_TICKETS_GAIN_TOMORROW"};
}

int CountNextTickets() {
    // The new cycle is checked first, because its first window has its own number of tickets even
    // while the last window of this cycle is still open.
    if (IsNextWindowOfNewCycle(*Storage::GameModeStorage)) return ElitesCycleTimeData::GetTicketsFirstWindow();
    if (ElitesUtils::IsElitesTimeWindowActive()) return ElitesCycleTimeData::GetTicketsNormalWindow();
    return std::max(0, ElitesUtils::GetNumberOfTicketsToRewardForNextWindow());
}

int CountPlayableTickets(const GameModeStorage& elites) {
    const ElitesPlayerCycleState& standing = elites.ElitesPlayerCycleState;
    // Waiting tickets count only while the window is open and the player has an animal for the
    // mode; otherwise just the held ones remain.
    const bool canClaim = elites.GetElitesPlayWindow().IsTimeWindowActive() && Storage::Animals->HasEliteAnimal();
    const int waiting = canClaim ? standing.CountTicketsToClaim(elites.ElitesCycleTimeData.NumberOfWindowsClosed) : 0;
    return SumWithinInt(standing.CurrentElitesTickets, waiting);
}

// Has to be called again and again, as it only notices a closing if an earlier call found the
// window open. Say that call saw 3 closed windows. If the model still says 3 once the window is
// shut, it becomes 4; if it says 4 already, or the cycle has changed, nothing is added. The memory
// is emptied at the first look after the closing, so one window can't count twice.
void ClosedWindowCounter::Look(GameModeStorage& elites) {
    ElitesCycleTimeData& cycle = elites.ElitesCycleTimeData;
    if (elites.GetElitesPlayWindow().IsTimeWindowActive()) {
        _whileOpen = cycle;
        return;
    }
    // An answer or a new login may have counted it already.
    const std::optional<ElitesCycleTimeData> before = std::exchange(_whileOpen, {});
    if (before && before->ElitesCycleNumber == cycle.ElitesCycleNumber &&
        before->NumberOfWindowsClosed == cycle.NumberOfWindowsClosed) {
        ++cycle.NumberOfWindowsClosed;
    }
}

}  // namespace Vantrell::Game
