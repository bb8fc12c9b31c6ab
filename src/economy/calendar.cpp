/*
 * Works out from the clock which animals, events, maps and Elites windows are on. Lists rotate by
 * a turn number taken from the day or the week, and InTurn cuts that turn's share out of them, so
 * calls on the same day agree without stored state as long as the configuration stays the same.
 * Weekly things hang on Monday(), daily ones on Today(), and the Elites functions on the window of
 * a day and whether it has closed.
 */
#include "economy/calendar.h"

#include <map>
#include <set>

#include "foundation/time/clock.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/season/battle_pass_configuration.h"
#include "model/store/store_configuration.h"
#include "simulation/config/qelm_config.h"

namespace Vantrell::Game::Economy {

namespace {

constexpr int daysAWeek = 7, workingDays = 5;
constexpr int firstElitesDay = 20454;  // 1 January 2026, in season 1

// Day 0 was a Thursday.
int Monday() { return Today() - (Today() + 3) % daysAWeek; }

// So many of a list, going on each turn where the turn before has ended.
std::vector<int> InTurn(const std::vector<int>& all, int count, int turn) {
    // With five entries and a count of two, turn 0 takes entries 0 and 1, turn 1 takes 2 and 3,
    // and turn 2 takes 4 and 0. The count is held to the size of the list, so no position comes
    // twice in a turn and an empty list causes no division by zero.
    std::vector<int> chosen;
    for (int i = 0; i < std::min<int>(count, all.size()); ++i) chosen.push_back(all[(turn * count + i) % all.size()]);
    return chosen;
}

// Neighbours differ, so that a day with several pools has several worlds.
std::vector<int> PoolsWithThemesInTurn() {
    // Ordered containers, because the order of the result decides what a day shows. Themes with
    // pools {1, 4}, {2} and {3} give 1, 2, 3, 4.
    std::map<Qelm::QelmTheme, std::set<int>> byTheme;
    for (const Qelm::MapHeader& map : Config::QelmConfig().Maps) {
        if (map.mapPool > 0) byTheme[map.theme].insert(map.mapPool);
    }
    std::vector<int> pools;
    while (!byTheme.empty()) {
        for (auto& [theme, left] : byTheme) pools.push_back(left.extract(left.begin()).value());
        // A theme leaves as soon as it is used up, since the extraction above needs a set with
        // something in it.
        std::erase_if(byTheme, [](const auto& theme) { return theme.second.empty(); });
    }
    return pools;
}

template <class Kind>
std::shared_ptr<Kind> CreateEvent(std::string_view tag, int firstDay) {
    const auto event = std::make_shared<Kind>();
    event->key = Format("{0}-{1}", tag, firstDay);
    event->startTime = StartOf(firstDay);
    event->endTime = StartOf(Monday() + daysAWeek) - 1;
    event->tags.emplace_back(tag);
    return event;
}

struct Span {
    int64_t Start, End;
};

Span ElitesWindowOn(int day) {
    const auto& windows = Config::Awards().GameModes.ElitesConfig.OpenPlayWindows;
    if (windows.empty()) return {StartOf(day), StartOf(day + 1) - 1};
    const auto at = [&](std::optional<TimeSpan> time) {
        return StartOf(day) + static_cast<int64_t>(time.value_or(TimeSpan()).TotalMilliseconds());
    };
    return {at(windows.front().GetStartTime()), at(windows.front().GetEndTime())};
}

int DaysOfAnElitesCycle() { return std::max(1, Config::Awards().GameModes.ElitesConfig.NumberOfPlayWindows); }

bool HasTodaysWindowClosed() { return UnixNow() > ElitesWindowOn(Today()).End; }

}  // namespace

const BattlePass* ActivePass() { return Config::BattlePassConfig().GetActiveBattlePass(UnixNow()); }

std::vector<int> AnimalsOnLoan(const Rules& rules) {
    std::vector<int> animals;
    for (const Product* animal : StoreConfiguration::GetProducts(ProductKind::Animal)) {
        if (animal->IsForSale()) animals.push_back(animal->ProductId);
    }
    // Mondays lie seven days apart, so this quotient rises by one a week: day 4 gives 0, day 11
    // gives 1.
    return InTurn(animals, rules.AnimalsOnLoan, Monday() / daysAWeek);
}

bool ArePawTokensDoubled(const Rules& rules) {
    return rules.WeekendsDoublePawTokens && Today() >= Monday() + workingDays;
}

Qelm::LiveEvents::EventList EventsOfTheWeek(const Rules& rules) {
    namespace Live = Qelm::LiveEvents;
    Live::EventList events;
    const auto tryout = CreateEvent<Live::AnimalTryoutEvent>(Live::Event::TagAnimalTryout, Monday());
    for (const int id : AnimalsOnLoan(rules)) tryout->animals.push_back({id, Qelm::AnimalState().powerupLoadout});
    if (!tryout->animals.empty()) events.push_back(tryout);
    if (rules.WeekendsDoublePawTokens) {
        events.push_back(CreateEvent<Live::Event>(Live::Event::TagPawTokenDoubler, Monday() + workingDays));
    }
    return events;
}

// Quick races, duos and custom races begin at different places of the list, so each has tracks of its own.
std::vector<MapPoolGroup> MapsOfTheDay(Qelm::GameMode mode, const Rules& rules) {
    const std::vector<int> pools = PoolsWithThemesInTurn();
    const int count = mode == Qelm::GameMode::Elites ? 1 : rules.MapPoolsADay;
    // Of two modes with the same count, the one whose lead is higher by one shows today what the
    // other shows tomorrow.
    const int lead = mode == Qelm::GameMode::CustomGame ? 1 : static_cast<int>(mode);
    std::vector<MapPoolGroup> groups;
    for (const int pool : InTurn(pools, count, Today() + lead)) {
        MapPoolGroup& group = groups.emplace_back(MapPoolGroup{pool});
        for (const Qelm::MapHeader& map : Config::QelmConfig().GetMapsForGroup(pool)) group.Maps.push_back(map.mapId);
    }
    return groups;
}

// With cycles of four days, 20454 / 4 is 5113, so days 20452 to 20455 are cycle 1 and day 20456
// begins cycle 2.
int ElitesCycleNumber(int day) { return day / DaysOfAnElitesCycle() - firstElitesDay / DaysOfAnElitesCycle() + 1; }

ElitesCycleTimeData ElitesCycle() {
    const int days = DaysOfAnElitesCycle(), first = Today() - Today() % days;
    // The third value counts the windows of this cycle that have closed: on its third day 2, and 3
    // once that day's window is over.
    return {StartOf(first), StartOf(first + days), Today() % days + HasTodaysWindowClosed(),
            ElitesCycleNumber(Today())};
}

Utils::TimeWindow ElitesWindow() {
    // The bool counts as one day, so after today's window has closed this is tomorrow's.
    const Span window = ElitesWindowOn(Today() + HasTodaysWindowClosed());
    return {window.Start, window.End, UnixNow()};
}

bool IsElitesWindowOpen() { return UnixNow() >= ElitesWindowOn(Today()).Start && !HasTodaysWindowClosed(); }

double ShareOfElitesWindow(int day, int64_t now) {
    const auto [start, end] = ElitesWindowOn(day);
    return std::clamp(static_cast<double>(now - start) / static_cast<double>(std::max<int64_t>(1, end - start)), 0.0,
                      1.0);
}

}  // namespace Vantrell::Game::Economy
