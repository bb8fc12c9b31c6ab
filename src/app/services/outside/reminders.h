// What the device should remind an absent player of, and when. It follows from the model and the clock alone.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace Vantrell::Game {

struct Reminder {
    bool operator==(const Reminder&) const = default;

    std::string_view Kind;  // comes back when the player taps it
    int64_t Seconds;        // from now
    std::string_view Term;
};

std::vector<Reminder> PlanReminders();  // none for a player who has opted out

// A time from 22:00 to 07:59 moves by whole hours, to between eight and nine in the morning.
int64_t GetNotificationTime(int64_t secondsInTheFuture);

}  // namespace Vantrell::Game
