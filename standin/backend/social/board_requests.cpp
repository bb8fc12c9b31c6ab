// Leaderboards and teams. Places count from 1.
#include "model/messages/leaderboards.h"
#include "model/messages/profiles.h"
#include "standin/backend/life/seasons.h"
#include "standin/backend/routes.h"

namespace Vantrell::Game::Backend {

namespace {

constexpr size_t boardLength = 100;

// Without those who have been erased since.
BoardRows RowsOf(Call& call, BoardKind kind, LeaderboardTime time, LeaderboardContext context) {
    // Rows hold pointers to ids that live in the world, not copies. They must be used up before
    // the world changes.
    const World& world = call.World;
    const Player& me = call.Look(call.PlayerId);
    BoardRows rows;
    if (time == LeaderboardTime::Current) {
        rows = CurrentBoard(world, kind);
    } else if (const auto& boards = world.Chronicles.At(Chronicle::Id).PreviousBoards; boards.contains(kind)) {
        // Any time but the current one means the previous boards; a kind that has none yet gives
        // an empty board.
        for (const auto& [id, rating] : boards.at(kind)) rows.emplace_back(&id, rating);
        // What the rows are turned into later is looked up with At, so ids that no longer exist
        // have to go here.
        std::erase_if(rows, [&](const auto& row) {
            return kind == BoardKind::Medals ? !world.Duos.Find(*row.first) : !world.Players.Find(*row.first);
        });
    }
    // The friends' board is cut from the whole one, so its places are counted anew: whoever is
    // 40th of all may be 2nd among friends.
    if (context != LeaderboardContext::Friends) return rows;
    const auto isNear = [&](const std::string& id) { return id == me.Id || me.Friends.contains(id); };
    std::erase_if(rows, [&](const auto& row) {
        // On the medals board an id names a duo, not a player. A duo stays if either of its two is
        // the caller or a friend.
        if (kind != BoardKind::Medals) return !isNear(*row.first);
        const Duo& duo = world.Duos.At(*row.first);
        return !isNear(duo.A) && !isNear(duo.B);
    });
    return rows;
}

std::string ClanNameOf(const World& world, const Player& player) {
    // A player without a clan gets the name of a default ClanState.
    return world.ClanStateOf(player).value_or(ClanState()).Name;
}

LeaderboardPlayerRow PlayerRow(const World& world, const std::string& id, int rating) {
    const Player& player = world.Players.At(id);
    return {{}, id, player.Name, player.NameCode, rating, player.Level, player.Icon, 0, ClanNameOf(world, player)};
}

LeaderboardDuosRow DuoRow(const World& world, const std::string& id, int medals) {
    const Player &a = world.Players.At(world.Duos.At(id).A), &b = world.Players.At(world.Duos.At(id).B);
    return {{}, id, medals, a.Name, ClanNameOf(world, a), b.Name, ClanNameOf(world, b)};
}

LeaderboardPlayerDetails PlayerDetails(Call& call, const std::string& id) { return {call.Look(id).Animal(), id}; }

LeaderboardDuosDetails DuoDetails(Call& call, const std::string& id) {
    const Duo* duo = call.World.Duos.Find(id);
    // An unknown duo has a code of its own here; unknown players are refused by Look.
    Require(duo, Codes::InvalidMessage);
    return {PlayerDetails(call, duo->A), PlayerDetails(call, duo->B), duo->Medals};
}

size_t OwnIndex(Call& call, BoardKind kind, const BoardRows& rows) {
    const auto isOwn = [&](const auto& row) {
        return kind == BoardKind::Medals ? call.World.Duos.At(*row.first).Has(call.PlayerId)
                                         : *row.first == call.PlayerId;
    };
    // Gives the size of the rows when the caller isn't among them, so callers must compare before
    // they use it as an index. Of several duos with the caller, the first in the board's order
    // counts.
    return std::ranges::find_if(rows, isOwn) - rows.begin();
}

template <BoardKind kind, LeaderboardContext context>
auto ShowBoard(Call& call, const LeaderboardRequest& request) {
    // Kind and context are template arguments because Routes takes plain function pointers, which
    // can't carry captured values.
    const BoardRows rows = RowsOf(call, kind, request.Time, context);
    const auto fill = [&](auto& answer, auto& list, auto toRow, auto toDetails) {
        const auto rowAt = [&](size_t index) { return toRow(call.World, *rows[index].first, rows[index].second); };
        // Only the list is cut at boardLength; rows stays whole for the search for the caller's
        // place below.
        for (size_t index = 0; index < std::min(rows.size(), boardLength); ++index) list.push_back(rowAt(index));
        // Details go along for the first row only; the others are asked for through the details
        // requests.
        if (!rows.empty()) answer.Details = toDetails(call, *rows.front().first);
        // Rank -1 remains for a caller who isn't on the board.
        answer.Highlight.emplace().rank = -1;
        // Index 120 gives rank 121 with its row, although the list ends at 100.
        if (const size_t own = OwnIndex(call, kind, rows); own < rows.size()) {
            answer.Highlight = {static_cast<int>(own) + 1, rowAt(own)};
        }
        // Trophies and medals share the end of the league cycle; only Elites points run by their
        // own.
        answer.SecondsRemaining =
            Economy::SecondsUntil(kind == BoardKind::ElitesPoints ? Economy::ElitesCycle().ElitesCycleEndTime
                                                                  : Economy::EndOfLeagueCycle(call.Rules()));
        return answer;
    };
    // The two answers differ in type and in the name of their list, so the choice must be made at
    // compile time.
    if constexpr (kind == BoardKind::Medals) {
        GetDuosLeaderboardResponse answer;
        return fill(answer, answer.TeamList, DuoRow, DuoDetails);
    } else {
        LeaderboardPlayerResponse answer;
        return fill(answer, answer.PlayerList, PlayerRow, PlayerDetails);
    }
}

// The player among the neighbours; who has no points yet comes last.
GetElitesHUBPlayersResponse ShowElitesHub(Call& call, const GetElitesHUBPlayersRequest&) {
    constexpr int shown = 3;
    BoardRows rows = RowsOf(call, BoardKind::ElitesPoints, LeaderboardTime::Current, LeaderboardContext::Division);
    const int own = static_cast<int>(OwnIndex(call, BoardKind::ElitesPoints, rows));
    // Points at the call's own id, which outlives the rows. With 0 points, the caller gets the
    // place behind the last.
    if (own == std::ssize(rows)) rows.emplace_back(&call.PlayerId, 0);
    // The window is centred on the caller and pushed back inside at both ends. Of ten rows, own 0
    // shows indexes 0 to 2, own 5 shows 4 to 6, and own 9 shows 7 to 9. With fewer than three
    // rows, all are shown.
    const int end = std::min(std::max(own + shown / 2 + 1, shown), static_cast<int>(rows.size()));
    GetElitesHUBPlayersResponse hub{{}, ElitesLeagueType::Division};
    for (int index = std::max(0, end - shown); index < end; ++index) {
        // The key is the place on the whole board, not in the window: own 5 fills the keys 5, 6
        // and 7.
        hub.ElitesHUBPlayers[index + 1] = PlayerRow(call.World, *rows[index].first, rows[index].second);
    }
    return hub;
}

GetPlayerProfileFor2v2TeamsResponse ListTeams(Call& call, const GetPlayerProfileFor2v2TeamsRequest& request) {
    const auto entryOf = [&](const std::string& id) {
        return Team2v2PlayerEntry{id, call.Look(id).Name, call.Look(id).Icon};
    };
    GetPlayerProfileFor2v2TeamsResponse list;
    int place = 0;
    for (const auto& [id, medals] : CurrentBoard(call.World, BoardKind::Medals)) {
        // Counted before the filter, so that a team keeps its place among all duos, say 4 and 17
        // for a player with two teams.
        ++place;
        const Duo& duo = call.World.Duos.At(*id);
        // The teams are those of the player named in the request, who needn't be the caller.
        if (!duo.Has(request.PlayerId)) continue;
        const Team2v2PlayerEntry a = entryOf(duo.A), b = entryOf(duo.B);
        list.Teams.push_back({*id, Format("{0} & {1}", a.Username, b.Username), a, b, duo.Rank, medals, place});
    }
    return list;
}

GetTeamInfoForPopupResponse ShowTeam(Call& call, const GetTeamInfoForPopupRequest& request) {
    const Duo* duo = call.World.Duos.Find(Duo::IdOf(call.PlayerId, request.TeammateId));
    // Two who have no duo yet get an empty answer, not a refusal.
    if (!duo) return {};
    return {{{duo->A, duo->B, duo->Medals, duo->Rank, duo->BestMedals, duo->Wins, duo->Losses}}};
}

}  // namespace

void AddBoardRoutes(Routes& routes) {
    using enum BoardKind;
    using Among = LeaderboardContext;
    // These six share one record, so each has to name its message type; the routes further down
    // take it from their record.
    routes.Add(Normal::GetGlobalLeaderboard, &ShowBoard<Trophies, Among::Global>);
    routes.Add(Normal::GetFriendLeaderboard, &ShowBoard<Trophies, Among::Friends>);
    routes.Add(Normal::GetGlobalElitesLeaderboard, &ShowBoard<ElitesPoints, Among::Global>);
    routes.Add(Normal::GetDivisionElitesLeaderboard, &ShowBoard<ElitesPoints, Among::Global>);  // there is one
    routes.Add(Normal::GetGlobalDuosLeaderboard, &ShowBoard<Medals, Among::Global>);
    routes.Add(Normal::GetFriendsDuosLeaderboard, &ShowBoard<Medals, Among::Friends>);
    // The plus turns the lambda into a function pointer, without which Add couldn't deduce the
    // record and the answer.
    routes.Add(+[](Call& call, const GetLeaderboardDetailsMessage& request) {
        return LeaderboardDetailsResponse{PlayerDetails(call, request.PlayerId), request.Time};
    });
    routes.Add(+[](Call& call, const GetDuosLeaderboardDetails& request) {
        return GetDuosLeaderboardDetailsResponse{DuoDetails(call, request.TeamId), request.Time};
    });
    routes.Add(ShowElitesHub);
    routes.Add(ListTeams);
    routes.Add(ShowTeam);
}

}  // namespace Vantrell::Game::Backend
