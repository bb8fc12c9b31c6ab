/*
 * Works out when Elites can be played, how many tickets a player has coming, and what keeps them
 * out. The tickets follow from the number of closed windows in the cycle data, less those already
 * claimed in the player's state. OnNextCycle resets that state and moves both the window and the
 * cycle on. IsEligibleToPlay draws on all of these through the shared Storage, along with the
 * current animal and the tester's switches.
 */
#include "model/season/game_mode_storage.h"

#include <algorithm>

#include "foundation/time/clock.h"
#include "foundation/within_int.h"
#include "model/account/dev_settings.h"
#include "model/config/award_configuration.h"
#include "model/config/game_configuration.h"
#include "model/hooks.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/storage.h"

namespace Vantrell::Game {

namespace {

const AwardConfiguration::ElitesConfig& Elites() { return Config::Awards().GameModes.ElitesConfig; }

// The total up to and including the window after the closed ones. With 5 tickets for the first
// window, 2 for each other and 3 closed, it is 5 + 2 * 3 = 11. The sum is made in 64 bits so that
// the product can't overflow an int.
int64_t CountTicketsOfWindows(int closed) {
    return Elites().DayOneTicketReward + int64_t{Elites().NormalTicketReward} * closed;
}

// A stored switch has no effect unless the hooks say that this is a tester.
bool HasSwitchedOff(const Preference<bool>& rule) { return Current<Hooks>().IsForTester() && rule; }

// The term that tells what keeps the player out; empty when nothing does.
std::string_view FindObstacle() {
    // The first obstacle found is the one the player is told, so the order matters: a season that
    // is over is named before a closed window. The switches lift only the window and ticket rules.
    const GameModeStorage& elites = *Storage::GameModeStorage;
    if (Current<Hooks>().CurrentParty()) return "PRE_GAME/ELITES_TOO_MANY_PLAYERS";
    if (elites.ElitesCycleTimeData.LastElitesPlayWindowClosedThisCycle()) return "PRE_GAME/ELITES_SEASON_ENDED";
    if (!ElitesUtils::IsElitesTimeWindowActive() && !HasSwitchedOff(Storage::DevSettings->IgnoreElitesPlayWindow))
        return "PRE_GAME/ELITES_WINDOW_INACTIVE";
    if (elites.ElitesPlayerCycleState.CurrentElitesTickets <= 0 &&
        !HasSwitchedOff(Storage::DevSettings->IgnoreElitesTickets))
        return "PRE_GAME/ELITES_NOT_ENOUGH_TICKETS";
    if (!Storage::Inventory->HasItem(Storage::Animals->AnimalId())) return "PRE_GAME/ELITES_ONLY_OWNED_ANIMALS";
    if (!GameConfiguration::IsEliteRank(Storage::Animals->GetCurrent().rank)) return "PRE_GAME/ELITES_NOT_ELITE_ANIMAL";
    return {};
}

constexpr int64_t MillisecondsADay = 86'400'000;

// The same hours on the first day on which they aren't over yet, by the device's clock.
Utils::TimeWindow NextDailyWindow(const Utils::TimeWindow& window) {
    if (!window.IsTimeWindowFinished()) return window;
    // Rounds the time since the end up to whole days. A window that ended 30 hours ago moves by 2
    // days and so ends 18 hours from now.
    const int64_t daysLater = (MillisecondsADay - 1 - window.GetTimeToEndMillisUtc()) / MillisecondsADay;
    const int64_t start = window.GetStartTimeMillisUtc() + daysLater * MillisecondsADay;
    return {start, start + window.GetTimeWindowDurationMillis(), 0};
}

}  // namespace

int ElitesPlayerCycleState::CountTicketsToClaim(int numberOfWindowsClosed) const {
    // With 11 tickets due so far and 7 claimed, 4 are left. Having claimed more than is due gives
    // 0.
    return std::max(0, WithinInt(CountTicketsOfWindows(numberOfWindowsClosed) - TotalElitesTicketsClaimed));
}

void ElitesCycleTimeData::ShiftToNext() {
    const DateTime end =
        DateTime::FromUnixMilliseconds(ElitesCycleEndTime) + TimeSpan::FromDays(Elites().NumberOfPlayWindows);
    // The old end becomes the new start, so cycles join without a gap. The length is one day for
    // each play window.
    ElitesCycleStartTime = std::exchange(ElitesCycleEndTime, end.UnixMilliseconds());
    NumberOfWindowsClosed = 0;
    ++ElitesCycleNumber;
}

bool ElitesCycleTimeData::LastElitesPlayWindowClosedThisCycle() const {
    return NumberOfWindowsClosed >= Elites().NumberOfPlayWindows;
}

int64_t ElitesCycleTimeData::GetTimeToEndMillisUtc() const { return ElitesCycleEndTime - UnixNow(); }

int ElitesCycleTimeData::GetTicketsFirstWindow() { return Elites().DayOneTicketReward; }

int ElitesCycleTimeData::GetTicketsNormalWindow() { return Elites().NormalTicketReward; }

void GameModeStorage::OnNextCycle() {
    ElitesPlayerCycleState = {};
    ElitesPlayWindow = NextDailyWindow(ElitesPlayWindow);
    ElitesCycleTimeData.ShiftToNext();
    // Raised last, so that handlers see the new cycle, window and emptied state together.
    OnEliteNewCycle.Raise();
}

Utils::TimeWindow GameModeStorage::GetElitesPlayWindow() const {
    const int64_t now = UnixNow();
    const int64_t end = now + ElitesPlayWindow.GetTimeToEndMillisUtc();
    const Utils::TimeWindow next = NextDailyWindow(ElitesPlayWindow);
    const bool hasDayPassed = now / MillisecondsADay > end / MillisecondsADay;
    // A window from 18:00 to 20:00 UTC is still returned at 21:00, and the next one from midnight
    // on. The second test is for windows that cross midnight: one that ended at 00:30 gives way at
    // 23:00 the same day, when the next opens.
    return hasDayPassed || next.IsTimeWindowActive() ? next : ElitesPlayWindow;
}

bool ElitesUtils::IsGameModeReleased() {
    // Adding the flag changes nothing exactly when it is already set.
    return (Storage::FeatureFlags | Storage::FeatureFlag::ElitesGameMode) == Storage::FeatureFlags;
}

bool ElitesUtils::IsElitesTimeWindowActive() {
    return Storage::GameModeStorage->GetElitesPlayWindow().IsTimeWindowActive();
}

int ElitesUtils::GetNumberOfTicketsToRewardForNextWindow() {
    const GameModeStorage& elites = *Storage::GameModeStorage;
    const int closed = elites.ElitesCycleTimeData.NumberOfWindowsClosed;
    if (closed < 1) return Elites().DayOneTicketReward;
    return WithinInt(CountTicketsOfWindows(closed) - elites.ElitesPlayerCycleState.TotalElitesTicketsClaimed);
}

bool ElitesUtils::IsEligibleToPlay(bool spawnFloatMessage) {
    const std::string_view obstacle = FindObstacle();
    if (!obstacle.empty() && spawnFloatMessage) Current<Hooks>().ShowFloatMessage(obstacle);
    return obstacle.empty();
}

}  // namespace Vantrell::Game
