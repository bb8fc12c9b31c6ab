/*
 * Turns the passing of days into changes to the world. CatchUpWithTheCalendar walks through the
 * missed days, oldest first, and ends an Elites or league cycle where its number rises. The
 * Chronicle holds the day and the cycle numbers from which the next call goes on, so
 * BeginChronicle must have stored one before. Humans keep their trophies when a league cycle ends,
 * until ResetLeagueIfDue is called for them; what their duos have lost waits in TeamsToTell until
 * then.
 */
#include "standin/backend/life/seasons.h"

#include "foundation/time/clock.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/config/game_configuration.h"
#include "model/store/coming_gifts.h"
#include "standin/backend/accounts/inbox.h"
#include "standin/backend/life/loose_ends.h"
#include "standin/backend/life/population.h"
#include "standin/backend/social/clan_life.h"

namespace Vantrell::Game::Backend {

namespace {

// Copies the ids, since the rows hold pointers into the world's tables, and a kept board has to
// outlast the players and duos it names.
Board Keep(const BoardRows& rows) {
    Board board;
    for (const auto& [id, rating] : rows) board.emplace(*id, rating);
    return board;
}

// There is one division, so both leagues see the same places. Who has bought a prize before gets its price.
void SendElitesRewards(World& world, Player& player, int place, int season) {
    for (const ElitesLeagueType league : {ElitesLeagueType::Division, ElitesLeagueType::Global}) {
        ItemCounts prize;
        for (const auto& [id, count] : Config::Awards().GameModes.ElitesConfig.GetReward(league, place)) {
            const ItemCounts items = player.HasForGood(id) ? PriceOfGift(id) : ItemCounts{{id, count}};
            // Several gifts may turn into the same item, so amounts are added up instead of set.
            for (const auto& [item, amount] : items) Economy::AddTo(prize[item], amount);
        }
        if (prize.empty()) continue;
        const RawJson data{WriteJson(ElitesRewardActionData{league, place, player.Elites.ElitesPoints, season})};
        SendMessage(world, player, "ELITES", std::move(prize),
                    DirectMessageAction{std::string(DirectMessageActionType::ElitesRewardPopup), data});
    }
}

// The order matters: the board is kept and the rewards are sent while the points still stand,
// since each reward message quotes them. The points are cleared after that.
void EndElitesCycle(World& world, Chronicle& chronicle, int season) {
    const BoardRows rows = CurrentBoard(world, BoardKind::ElitesPoints);
    chronicle.PreviousBoards[BoardKind::ElitesPoints] = Keep(rows);
    // CurrentBoard leaves out players without Elites points, so after a cycle in which nobody
    // scored the earlier champion's name stays.
    if (!rows.empty()) chronicle.ElitesChampion = world.Players.At(*rows.front().first).Name;
    int place = 0;
    // Places count from 0, and equals don't share one: 90, 70 and 70 points give the places 0, 1
    // and 2.
    for (const auto& [id, points] : rows) SendElitesRewards(world, world.Players.Edit(*id), place++, season);
    for (const auto& [id, player] : world.Players.All()) {
        if (player.Elites != ElitesPlayerCycleState()) world.Players.Edit(id).Elites = {};
    }
    for (const auto& [id, session] : world.Sessions) {
        world.Tell(id, Normal::ElitesCycleRolloverNotification, ElitesCycleRolloverNotification());
    }
}

// Cuts a duo's medals down to the limit. Were that 500, a duo with 620 would keep 500, and both
// players would be told of 120.
void ResetDuo(World& world, const std::string& id) {
    const int surplus = world.Duos.At(id).Medals - Config::Game().MaxProgressionPerTeamAfterReset;
    if (surplus <= 0) return;
    Duo& duo = world.Duos.Edit(id);
    duo.Medals -= surplus;
    Player &a = world.Players.Edit(duo.A), &b = world.Players.Edit(duo.B);
    // Each of the two gets the other's name and icon, since it is the mate that a player knows the
    // team by.
    a.TeamsToTell.push_back({b.Name, b.Icon, surplus});
    b.TeamsToTell.push_back({a.Name, a.Icon, surplus});
}

// The boards are kept before anything is lowered. Duos come before residents, because
// ResetLeagueIfDue pays for the medals that ResetDuo has just noted in TeamsToTell.
void EndLeagueCycle(World& world, Chronicle& chronicle) {
    for (const BoardKind kind : {BoardKind::Trophies, BoardKind::Medals}) {
        chronicle.PreviousBoards[kind] = Keep(CurrentBoard(world, kind));
    }
    for (const auto& [id, duo] : world.Duos.All()) ResetDuo(world, id);
    for (const auto& [id, player] : world.Players.All()) {
        if (player.IsResident) ResetLeagueIfDue(world, world.Players.Edit(id));
    }
}

void EraseAccountsThatAreDue(World& world) {
    std::vector<std::string> due;
    for (const auto& [id, player] : world.Players.All()) {
        // An EraseAt of 0 means that no erasure is due. Who is connected is passed over and comes
        // up again on a later day.
        if (player.EraseAt != 0 && player.EraseAt <= UnixNow() && !world.Sessions.contains(id)) due.push_back(id);
    }
    EraseAccounts(world, due);
}

}  // namespace

BoardRows CurrentBoard(const World& world, BoardKind kind) {
    BoardRows rows;
    if (kind == BoardKind::Medals) {
        for (const auto& [id, duo] : world.Duos.All()) rows.emplace_back(&id, duo.Medals);
    } else {
        for (const auto& [id, player] : world.Players.All()) {
            const int rating = kind == BoardKind::Trophies ? player.SumTrophies() : player.Elites.ElitesPoints;
            // Everybody is on the trophy board, even with 0, but the Elites board takes only those
            // who have scored.
            if (rating > 0 || kind == BoardKind::Trophies) rows.emplace_back(&id, rating);
        }
    }
    std::ranges::stable_sort(rows, std::greater(), &BoardRows::value_type::second);
    return rows;
}

void BeginChronicle(World& world) {
    const int today = Economy::Today();
    // Yesterday is noted as the last day played, so the first catching up still plays today. The
    // cycle numbers are today's already, so none ends on that day.
    world.Chronicles.Replace(Chronicle::Id) = {today - 1, Economy::LeagueCycle(world.EconomyRules()),
                                               Economy::ElitesCycleNumber(today)};
}

void CatchUpWithTheCalendar(World& world) {
    constexpr int longest = 60;  // days; no board tells of what was before
    const int today = Economy::Today();
    if (world.Chronicles.At(Chronicle::Id).Day == today) return;
    Chronicle& chronicle = world.Chronicles.Edit(Chronicle::Id);
    // The chronicle moves on to today before the days are played, and the old value stays in
    // before.
    const int before = std::exchange(chronicle.Day, today), last = GoOnFrom(before, chronicle.LatestDay, today);
    // Where the count goes on from another day than the one noted, the cycle numbers are worked
    // out for that day, or the loop would compare with the wrong ones.
    if (last != before) {
        chronicle.ElitesCycle = Economy::ElitesCycleNumber(last);
        chronicle.LeagueCycle = Economy::LeagueCycle(world.EconomyRules(), last);
    }
    // If today is 1000 and last is 997, the days 998 to 1000 are played. If last is 800, it begins
    // at 940. A last that isn't before today still leaves today to play.
    for (int day = std::clamp(last + 1, today - longest, today); day <= today; ++day) {
        const int elites = Economy::ElitesCycleNumber(day), league = Economy::LeagueCycle(world.EconomyRules(), day);
        const int raced = std::exchange(chronicle.ElitesCycle, elites);
        if (raced < elites) {
            // The residents race up to the moment before this day begins, so their points count in
            // the cycle that EndElitesCycle is about to rank and clear.
            RaceResidentsInElites(world, Economy::StartOf(day) - 1);
            EndElitesCycle(world, chronicle, raced);
        }
        // This comes before the residents play the day, so what they win on it belongs to the new
        // cycle.
        if (std::exchange(chronicle.LeagueCycle, league) < league) EndLeagueCycle(world, chronicle);
        PlayResidentsDay(world, day);
    }
    EraseAccountsThatAreDue(world);
}

std::optional<ClampAnimalProgressionResponse> ResetLeagueIfDue(World& world, Player& player) {
    const int cycle = Economy::LeagueCycle(world.EconomyRules());
    const int settled = GoOnFrom(player.LeagueCycle, player.LatestLeagueCycle, cycle);
    // Noted even if nothing is lost below, so the same cycle isn't settled twice.
    player.LeagueCycle = cycle;
    if (settled >= cycle) return {};

    ClampAnimalProgressionResponse reset;
    int trophies = 0, medals = 0;
    for (auto& [id, animal] : player.Animals) {
        const int surplus = animal.trophies - Config::Game().MaxProgressionPerAnimalAfterReset;
        if (surplus <= 0) continue;
        animal.trophies -= surplus;
        // One step notes the animal's loss in the answer and adds it to the sum.
        Economy::AddTo(trophies, reset.ResetTrophiesAnimals[id] = surplus);
    }
    reset.DuosResetTeams = std::exchange(player.TeamsToTell, {});
    for (const DuosResetCompensation& team : reset.DuosResetTeams) Economy::AddTo(medals, team.newLegendaryMedals);
    if (trophies == 0 && medals == 0) return {};

    const AwardConfiguration& awards = Config::Awards();
    // Trophies and medals are paid by separate tables, so their sums must stay apart until here.
    player.Grant(Items::PawTokens, awards.CalculatePawtokenCompensation(trophies, awards.TrophiesResetCompensation) +
                                       awards.CalculatePawtokenCompensation(medals, awards.MedalsResetCompensation));
    Economy::AddTo(player.Bests.LegendaryTrophies, trophies);
    Economy::AddTo(player.Bests.LegendaryMedals, medals);
    reset.Cycle = cycle;
    return reset;
}

}  // namespace Vantrell::Game::Backend
