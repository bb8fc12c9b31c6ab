/*
 * Builds the list of reminders from the stored account, shop, friends, progression and season
 * data. Each helper checks its own conditions and appends to the shared list, with times in
 * seconds from now. Most of the general ones pass through GetNotificationTime to keep out of the
 * night; those for the road and the elites keep their exact time.
 */
#include "app/services/outside/reminders.h"

#include <algorithm>

#include "foundation/time/clock.h"
#include "foundation/time/whole_seconds.h"
#include "model/account/player_account.h"
#include "model/account/progression.h"
#include "model/config/award_configuration.h"
#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/season/game_mode_storage.h"
#include "model/social/friends_state.h"
#include "model/storage.h"
#include "model/store/store.h"

namespace Vantrell::Game {

namespace {

using Reminders = std::vector<Reminder>;
using Core::Utils::TimeUtils::DaysToSeconds, Core::Utils::TimeUtils::HoursToSeconds;
constexpr int64_t aMinute = 60;

// Negative for a time that has passed; fractions of a second are cut off.
int64_t SecondsUntil(DateTime time) { return static_cast<int64_t>((time - Current<Clock>().UtcNow()).TotalSeconds()); }

void RemindOfRoad(Reminders& reminders) {
    const PlayerAccount& account = *Storage::Account;
    const auto progress = Config::Awards().RunnersRoad.GetProgressionForStep(account.CurrentRunnersRoadStep);
    // Four seconds after planning, at whatever hour, if the current step can be claimed and the
    // road is not completed.
    if (!account.CompletedRunnersRoad && progress >= 1)
        reminders.push_back({"forgotRunnersRoad", 4, "NOTIFICATION/FORGOT_CLAIM_RUNNERS_ROAD"});
}

void RemindOfOffers(Reminders& reminders) {
    const auto& deals = Storage::Store->DailyDeals;
    // The count is checked first, since deals[0] is read below.
    if (deals.Count() == 0 || !Storage::Account->IsOnboardingStepCompleted(OnboardingSetting::ClaimFreeOfferInShop))
        return;
    // A minute after the first deal runs out. One that ended less than a minute ago still gives a
    // positive time; an older one gives no reminder.
    const int64_t seconds = deals[0]->GetSecondsRemaining() + aMinute;
    if (seconds >= 1)
        reminders.push_back({"newOffers", GetNotificationTime(seconds), "NOTIFICATION/NEW_OFFERS_IN_SHOP"});
}

void RemindOfFriends(Reminders& reminders) {
    const int64_t seconds = GetNotificationTime(DaysToSeconds(2));
    reminders.push_back(Storage::Friends->AllFriends().empty()
                            ? Reminder{"GetFriends", seconds, "NOTIFICATION/LONG_LAST_1"}
                            : Reminder{"ChallengeFriends", seconds, "NOTIFICATION/LONG_LAST_2"});
}

// When the buffer is full again.
void RemindOfPawTokens(Reminders& reminders) {
    // Tokens left in the buffer mean there is nothing to wait for.
    if (Storage::Progression->PawTokenBuffer() > 0) return;
    const GameConfiguration& rules = Config::Game();
    const int bump = rules.PawTokensBufferBumpValue;
    // The bumps needed after the first, rounded up to reach the cap. With a cap of 100 and a bump
    // of 30 it is 99 / 30 = 3, so four in all. A bump of at least the cap needs no more than the
    // first, and the check for zero prevents a division by it.
    const int64_t laterBumps = bump > 0 && bump < rules.PawTokensBufferCap ? (rules.PawTokensBufferCap - 1) / bump : 0;
    const int64_t firstBump = SecondsUntil(DateTime::FromUnixMilliseconds(Storage::Progression->PawTokenTimer()));
    // A timer that has already run out counts as zero, not as time gained.
    const int64_t full =
        std::max<int64_t>(firstBump, 0) + laterBumps * rules.PawTokensBufferBumpIntervalInMin * aMinute;
    reminders.push_back(
        {"pawBufferRefreshed", GetNotificationTime(full + 5 * aMinute), "NOTIFICATION/PAW_TOKEN_BUFFER_REFRESHED"});
}

// Of the next two play windows; the first of a season stands for all of it.
void RemindOfElites(Reminders& reminders) {
    if (Storage::Account->GetNotificationSetting(NotificationSetting::ElitesWindowOpensOptOut) ||
        !Storage::Animals->HasEliteAnimal()) {
        return;
    }
    const GameModeStorage& elites = *Storage::GameModeStorage;
    const int closed = elites.ElitesCycleTimeData.NumberOfWindowsClosed;
    const int last = Config::Awards().GameModes.ElitesConfig.NumberOfPlayWindows - 1;
    const int64_t untilStart = elites.GetElitesPlayWindow().GetTimeToStartSecondsUtc();
    const bool hasStarted = untilStart < 0;
    // A minute after the next opening. If that is 7200 seconds away the result is 7260; if a
    // window opened 3600 seconds ago, the next is a day after it: -3600 + 86400 + 60 = 82860.
    const int64_t next = (untilStart > 0 ? untilStart : untilStart + DaysToSeconds(1)) + aMinute;

    const auto season = [&](int64_t seconds) {
        reminders.push_back({"elitesWindowOpenFirstTimeSeason", seconds, "NOTIFICATION/ELITES_SEASON_STARTED"});
    };
    // Players without points in this cycle are not told of single windows, only of a season's
    // start.
    const auto window = [&](int64_t seconds) {
        if (elites.ElitesPlayerCycleState.ElitesPoints != 0)
            reminders.push_back({"elitesWindowOpen", seconds, "NOTIFICATION/ELITES_WINDOW_OPEN"});
    };
    // With five windows last is 4. The next opening begins a season if all 5 are closed, if 4 are
    // closed and the fifth has started, or if none is closed and the first is yet to start.
    if (closed == last + 1 || (closed == last && hasStarted) || (closed == 0 && !hasStarted)) {
        season(next);
    } else if ((closed > 0 && closed < last) || closed == 0) {
        window(next);
        window(next + DaysToSeconds(1));
    } else if (closed == last) {
        // The last window is still to come, so the opening a day after it belongs to a new season.
        window(next);
        season(next + DaysToSeconds(1));
    }
}

}  // namespace

std::vector<Reminder> PlanReminders() {
    // This opt-out silences everything, the elites included; their own setting is checked in
    // RemindOfElites.
    if (Storage::Account->GetNotificationSetting(NotificationSetting::GeneralUpdatesOptOut)) return {};
    Reminders reminders;
    RemindOfRoad(reminders);
    reminders.push_back({"7day", GetNotificationTime(DaysToSeconds(7)), "NOTIFICATION/LONG_TERM_1"});
    reminders.push_back({"14day", GetNotificationTime(DaysToSeconds(14)), "NOTIFICATION/LONG_TERM_2"});
    reminders.push_back({"30day", GetNotificationTime(DaysToSeconds(30)), "NOTIFICATION/LONG_TERM_3"});
    RemindOfOffers(reminders);
    RemindOfFriends(reminders);
    RemindOfPawTokens(reminders);
    RemindOfElites(reminders);
    return reminders;
}

int64_t GetNotificationTime(int64_t secondsInTheFuture) {
    constexpr int morning = 8, night = 22;
    const int hour = (Current<Clock>().LocalNow() + TimeSpan::FromSeconds(secondsInTheFuture)).Hour();
    if (hour >= morning && hour < night) return secondsInTheFuture;
    // Minutes are kept: 23:40 moves by (8 + 24 - 23) % 24 = 9 hours to 08:40. The remainder
    // matters after midnight, where 03:10 gives 29 % 24 = 5 hours and 08:10 the same morning.
    return secondsInTheFuture + HoursToSeconds((morning + 24 - hour) % 24);
}

}  // namespace Vantrell::Game
