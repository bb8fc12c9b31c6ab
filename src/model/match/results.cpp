/*
 * Builds the table of a race's results and answers questions about it. The racers come from the
 * server's result message, from the running session when that message isn't there, or from a
 * session without a server, with made-up figures. The constructor sorts them by placement, and the
 * readers rely on that order. Whose result is the player's own and who belongs to which team is
 * looked up in Storage at each call, so the answers depend on the account and match held there at
 * that moment.
 */
#include "model/match/results.h"

#include <algorithm>

#include "foundation/services/chance.h"
#include "model/account/player_account.h"
#include "model/config/config.h"
#include "model/match/game_session_data.h"
#include "model/storage.h"
#include "simulation/config/qelm_config.h"
#include "simulation/entities/player_entity.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Game {

namespace {

constexpr int racersPerTeam = 2, racersOfDuos = 4;

Results::Result ResultOf(Results::Result::PlayerInfo player, const Qelm::PlayerState& state) {
    return {std::move(player), state.FinishFrame, state.RacePosition};
}

}  // namespace

// Results of a race without a server have no player id and rely on IsOwn. An empty id is ruled out
// first, as it would otherwise equal an account id that is empty too.
bool Results::Result::IsLocalPlayer() const {
    return Player.IsOwn || (!Player.PlayerId.empty() && Player.PlayerId == Storage::Account->PlayerId());
}

int Results::Result::GetTeamId() const {
    const Match* match = Storage::GameSessionData->GetMatch();
    // Without a match the loop doesn't run and TeamOverride decides. Otherwise the place in the
    // match gives the team: index 3 / 2 is team 1, index 1 / 2 is team 0.
    for (int index = match ? static_cast<int>(match->matchPlayers.size()) : 0; index-- > 0;) {
        if (match->matchPlayers[index].playerId == Player.PlayerId) return index / racersPerTeam;
    }
    return TeamOverride;
}

// Making them

Results::Results(std::optional<ProgressionStats> progression, Qelm::QelmTheme theme, std::vector<Result> results)
    : Progression(std::move(progression)), Theme(theme), RaceResults(std::move(results)) {
    // Racers with equal placements keep the order in which they were added.
    std::ranges::stable_sort(RaceResults, {}, &Result::Placement);
}

Results Results::CreateOnlineResults(const Qelm::QelmSession& race) {
    std::vector<Result> results;
    // The result message must have arrived: value() throws on an empty optional.
    for (const auto& entry : Storage::GameSessionData->Result.value().playerresults()) {
        results.push_back(
            {GetPlayerInfo(entry.playerid(), entry.entityid(), race), entry.finishframe(), entry.placement()});
    }
    return {std::nullopt, GetMapTheme(race), std::move(results)};
}

Results Results::CreateOnlinePartiallyCompleteResults(const Qelm::QelmSession& race) {
    const int unconfirmed = race.GetFrameCounter() - race.GetInputHorizon();
    // The states are read as far back as the frame counter is ahead of the input horizon: frame
    // 500 and horizon 494 give 6. A difference below 0 or beyond the ring buffer falls back to 0,
    // the offset that offline results use.
    const int offset = unconfirmed >= 0 && unconfirmed < Qelm::Entity::RingBufferSize ? unconfirmed : 0;
    std::vector<Result> results;
    for (const Qelm::PlayerEntity* runner : race.GetAllPlayers()) {
        results.push_back(
            ResultOf(GetPlayerInfo(runner->PlayerId, runner->GetId(), race), runner->GetPlayerState(offset)));
    }
    return {std::nullopt, GetMapTheme(race), std::move(results)};
}

Results Results::CreateOfflineResults(const Qelm::QelmSession& race) {
    Chance& chance = Current<Chance>();
    std::vector<Result> results;
    for (const Qelm::PlayerEntity* runner : race.GetAllPlayers()) {
        Result::PlayerInfo player{.Username = WithoutTags(runner->Name),
                                  .Code = chance.Between(0, 9999),
                                  .EntityId = runner->GetId(),
                                  .Outfit = runner->Outfit,
                                  .Level = static_cast<int>(results.size()) + 1,
                                  .IsOwn = runner->IsLocalPlayer};
        // The level is the runner's number in the list, from 1, and scales the made-up figures:
        // level 3 with a factor of 40 has 120 trophies.
        player.Trophies = player.Level * chance.Between(30, 50);
        player.Marks = player.Level * chance.Between(0, 50);
        results.push_back(ResultOf(std::move(player), runner->GetPlayerState(0)));
    }
    return {ProgressionStats::Create(), GetMapTheme(race), std::move(results)};
}

// The match is asked first, by player id, and then the session, by entity id. If neither knows the
// racer, the ids remain and the rest keeps its defaults.
Results::Result::PlayerInfo Results::GetPlayerInfo(const std::string& playerId, int entityId,
                                                   const Qelm::QelmSession& race) {
    Result::PlayerInfo info{.PlayerId = playerId, .EntityId = entityId};
    const auto& runners = race.GetAllPlayers();
    if (const MatchPlayer* player = Storage::GameSessionData->GetMatchPlayer(playerId)) {
        info.Username = player->username;
        info.Code = player->usernameCode;
        if (player->ClanState) info.ClanName = player->ClanState->Name;
        info.Icon = player->icon;
        info.Marks = player->marks;
        info.Outfit = player->state;
    } else if (const auto runner = std::ranges::find(runners, entityId, &Qelm::PlayerEntity::GetId);
               runner != runners.end()) {
        info.Username = WithoutTags((*runner)->Name);
        info.Outfit = (*runner)->Outfit;
    }
    // Done after both branches, as each of them may have replaced the outfit.
    info.Level = info.Outfit.level;
    info.Rank = info.Outfit.rank;
    info.Trophies = info.Outfit.trophies;
    return info;
}

Qelm::QelmTheme Results::GetMapTheme(const Qelm::QelmSession& race) {
    const Qelm::MapHeader* header = Config::QelmConfig().GetMapHeader(race.GetMapId());
    return header ? header->theme : Qelm::QelmTheme::Forest;
}

// Reading them

const Results::Result* Results::GetLocalPlayerResult() const {
    // The pointer leads into RaceResults and lasts only as long as that list is unchanged.
    const auto own = std::ranges::find_if(RaceResults, &Result::IsLocalPlayer);
    return own == RaceResults.end() ? nullptr : &*own;
}

bool Results::IsDuosGame() { return Storage::GameSessionData->GetGameMode() == Qelm::GameMode::TwoVsTwo; }

std::vector<Results::Result> Results::GetTeam(int teamId) const {
    // Works on a copy, and erasing keeps its order, so the team is still sorted by placement.
    std::vector<Result> team = RaceResults;
    std::erase_if(team, [=](const Result& result) { return result.GetTeamId() != teamId; });
    return team;
}

std::optional<int> Results::GetLocalPlayerTeamId() const {
    const Result* own = GetLocalPlayerResult();
    return own ? std::optional(own->GetTeamId()) : std::nullopt;
}

std::vector<Results::Result> Results::GetLocalPlayerTeam() const {
    const std::optional<int> teamId = GetLocalPlayerTeamId();
    return teamId ? GetTeam(*teamId) : std::vector<Result>();
}

// Gives the frame in which the last racer finished, or 0 if one has none: 900 and 960 give 960,
// but 0 and 960 give 0. The list must not be empty, which GetLocalTeamTimeFrame checks beforehand.
int Results::GetTimeFrame(const std::vector<Result>& racers) {
    const auto [first, last] = std::ranges::minmax_element(racers, {}, &Result::Frame);
    return first->Frame > 0 ? last->Frame : 0;
}

int Results::GetLocalTeamTimeFrame() const {
    const std::vector<Result> team = GetLocalPlayerTeam();
    return team.empty() ? 0 : GetTimeFrame(team);
}

std::optional<int> Results::GetWinningTeamId() const {
    if (Count() < racersOfDuos) return {};
    // The team of the racer in fourth place has lost, so the other one has won: if the last is of
    // team 0, the winner is 1 - 0 = 1. This presumes team ids of 0 and 1.
    return 1 - Item(racersOfDuos - 1).GetTeamId();
}

}  // namespace Vantrell::Game
