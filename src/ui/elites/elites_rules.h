// What the Elites' screens say at a given moment. A season is a cycle with one play window a day; a race starts only
// in an open window, and costs a ticket. All of this follows from the model and the clock.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "model/season/game_mode_storage.h"

namespace Vantrell::Game {

enum class ElitesHUBState { BEFORE_SEASON, DURING_SEASON, AFTER_SEASON };

// Who has points stays in the season until the next one begins.
ElitesHUBState GetHubState(const GameModeStorage& elites);
bool AreTicketsShown(const GameModeStorage& elites);

// A term, and the moment to which its TIME counts down.
struct ElitesCountdown {
    int64_t GetSecondsLeft() const;
    bool operator==(const ElitesCountdown&) const = default;

    std::string_view Term;
    int64_t Until = 0;  // Unix milliseconds on the device's clock
};

ElitesCountdown GetWindowHeadline(const GameModeStorage& elites);
ElitesCountdown GetTimeUntilNextTickets(const GameModeStorage& elites);
int CountNextTickets();
// Those that the player holds, and those that an open window gives as soon as the mode is chosen.
int CountPlayableTickets(const GameModeStorage& elites);

// Counts a window that closes before the player's eyes, so that the screens needn't wait for the server to say so.
class ClosedWindowCounter {
public:
    void Look(GameModeStorage& elites);

private:
    std::optional<ElitesCycleTimeData> _whileOpen;
};

}  // namespace Vantrell::Game
