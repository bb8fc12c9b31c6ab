// The player's standing in the Elites league, and when it can be played. A cycle has one play window a day, and each
// window brings tickets.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/event.h"
#include "foundation/time/time_window.h"
#include "model/social/foreign_name.h"

namespace Vantrell::Game {

struct ElitesPlayerCycleState {
    // What the open window has for the player, with the tickets of those that were missed.
    int CountTicketsToClaim(int numberOfWindowsClosed) const;

    int CurrentElitesTickets = 0;
    int TotalElitesTicketsClaimed = 0;
    int ElitesPoints = 0;
    bool operator==(const ElitesPlayerCycleState&) const = default;

    static constexpr auto Fields() {
        return FieldList(Field("tickets", &ElitesPlayerCycleState::CurrentElitesTickets),
                         Field("ticketsClaimed", &ElitesPlayerCycleState::TotalElitesTicketsClaimed),
                         Field("elitesPoints", &ElitesPlayerCycleState::ElitesPoints));
    }
};

struct ElitesCycleTimeData {
    void ShiftToNext();
    bool LastElitesPlayWindowClosedThisCycle() const;
    int64_t GetTimeToEndMillisUtc() const;
    int64_t GetTimeToEndSeconds() const { return GetTimeToEndMillisUtc() / 1000; }
    static int GetTicketsFirstWindow();
    static int GetTicketsNormalWindow();

    int64_t ElitesCycleStartTime = 0;  // Unix milliseconds, as the end
    int64_t ElitesCycleEndTime = 0;
    int NumberOfWindowsClosed = 0;
    int ElitesCycleNumber = 0;

    static constexpr auto Fields() {
        return FieldList(Field("elitesCycleStartTime", &ElitesCycleTimeData::ElitesCycleStartTime),
                         Field("elitesCycleEndTime", &ElitesCycleTimeData::ElitesCycleEndTime),
                         Field("numberOfWindowsClosed", &ElitesCycleTimeData::NumberOfWindowsClosed),
                         Field("elitesCycleNumber", &ElitesCycleTimeData::ElitesCycleNumber));
    }
};

class GameModeStorage {
public:
    static inline Event<> OnEliteNewCycle;

    void OnNextCycle();  // the server says that one has begun
    // The window that is open, or the next. One that has just closed stays until its day is over.
    Utils::TimeWindow GetElitesPlayWindow() const;
    const std::string& GetElitesReigningChampion() const { return ElitesReigningChampion; }

    Game::ElitesPlayerCycleState ElitesPlayerCycleState;
    Utils::TimeWindow ElitesPlayWindow;  // as the last login told it; another one follows each day
    ForeignName ElitesReigningChampion;
    Game::ElitesCycleTimeData ElitesCycleTimeData;
};

struct ElitesUtils {
    static bool IsGameModeReleased();
    static bool IsElitesTimeWindowActive();
    static int GetNumberOfTicketsToRewardForNextWindow();  // with those of the windows that the player has missed
    static bool IsEligibleToPlay(bool spawnFloatMessage);  // the message tells why not
};

}  // namespace Vantrell::Game
