/*
 * Picks the request that fetches a leaderboard and keeps the answers. Store numbers the rows,
 * files any details that came along, and notes the time; FindFresh hands a board back until it is
 * too old. FindPlayer and FindTeam join a row of a stored board with the details of the same id,
 * whatever the board's age. Boards are kept by the full tuple, details only by id and time span.
 */
#include "ui/leaderboards/leaderboard_cache.h"

#include <algorithm>

namespace Vantrell::Game {

namespace {

// Numbers the rows from 0 and brings the player's own entry into line with them: rank 12 becomes
// index 11. A rank of -1 or a missing row means there is no own entry, and it is dropped before
// its row is used.
template <class Row>
void NumberRows(std::vector<Row>& rows, std::optional<LeaderboardPair<Row>>& own) {
    for (int index = 0; Row & row : rows) row.IndexInList = index++;
    if (own && (own->rank == -1 || !own->row)) own.reset();
    if (own) own->row->IndexInList = own->rank - 1;
}

}  // namespace

// Finds the request by mode and context together. A pair that isn't in the table, such as
// QuickPlay with Division, gives an empty result.
std::optional<Request> CreateLeaderboardRequest(const LeaderboardTuple& tuple) {
    using enum LeaderboardContext;
    using Mode = Qelm::GameMode;
    const LeaderboardRequest common{tuple.Time, tuple};
    const std::tuple<Mode, LeaderboardContext, Request> boards[] = {
        {Mode::QuickPlay, Global, GetGlobalLeaderboardRequest{common}},
        {Mode::QuickPlay, Friends, GetFriendsLeaderboardRequest{common}},
        {Mode::Elites, Global, GetGlobalElitesLeaderboardRequest{common}},
        {Mode::Elites, Division, GetDivisionElitesLeaderboardRequest{common}},
        {Mode::TwoVsTwo, Global, GetGlobalDuosLeaderboard{common}},
        {Mode::TwoVsTwo, Friends, GetFriendsDuosLeaderboard{common}},
    };
    for (const auto& [mode, context, request] : boards) {
        if (mode == tuple.GameMode && context == tuple.Context) return request;
    }
    return {};
}

// Takes the board by value so that it can number the rows in place and then move it into the
// cache. The numbering and the filing of details have to come before that move.
const LeaderboardCache::Board& LeaderboardCache::Store(const LeaderboardTuple& tuple, Board board) {
    if (auto* players = std::get_if<LeaderboardPlayerResponse>(&board)) {
        NumberRows(players->PlayerList, players->Highlight);
        // Details that come with a board are filed under its first row; an empty list offers no id
        // to file them under.
        if (players->Details && !players->PlayerList.empty()) {
            CachePlayerDetails(players->PlayerList.front().rowId, *players->Details, tuple.Time);
        }
    } else if (auto* teams = std::get_if<GetDuosLeaderboardResponse>(&board)) {
        NumberRows(teams->TeamList, teams->Highlight);
        if (teams->Details && !teams->TeamList.empty()) {
            CacheDuosDetails(teams->TeamList.front().teamId, *teams->Details, tuple.Time);
        }
    }
    // A steady clock keeps the age right even when the device's time is changed.
    _storedAt[tuple] = Current<Clock>().Steady();
    // The caller gets a reference into the cache, so a later Store for the same tuple changes what
    // it sees.
    return _leaderboardResponseCache[tuple] = std::move(board);
}

const LeaderboardCache::Board* LeaderboardCache::FindFresh(const LeaderboardTuple& tuple) const {
    const auto storedAt = _storedAt.find(tuple);
    if (storedAt == _storedAt.end()) return nullptr;
    const TimeSpan age = Current<Clock>().Steady() - storedAt->second;
    // An age of exactly CacheTimeoutSeconds still counts as fresh. An older board is withheld but
    // not erased, so FindPlayer and FindTeam can still read it.
    return age.TotalSeconds() <= CacheTimeoutSeconds ? &_leaderboardResponseCache.at(tuple) : nullptr;
}

void LeaderboardCache::CachePlayerDetails(const std::string& id, const LeaderboardPlayerDetails& details,
                                          LeaderboardTime time) {
    // The key has no mode or context, so details fetched for one board also serve another of the
    // same time span. Newer details replace older ones.
    _detailsResponseCache[{id, time}] = details;
}

void LeaderboardCache::CacheDuosDetails(const std::string& id, const LeaderboardDuosDetails& details,
                                        LeaderboardTime time) {
    _duosDetailsResponseCache[{id, time}] = details;
}

// Null both when nothing is stored for the tuple and when the stored board is of the other kind.
template <class Kind>
const Kind* LeaderboardCache::FindBoard(const LeaderboardTuple& tuple) const {
    const auto found = _leaderboardResponseCache.find(tuple);
    return found == _leaderboardResponseCache.end() ? nullptr : std::get_if<Kind>(&found->second);
}

// Needs the board, the details and a row with this id; if one of them is missing the result is
// empty.
auto LeaderboardCache::FindPlayer(const LeaderboardTuple& tuple, const std::string& id) const
    -> std::optional<Named<LeaderboardPlayerDetails>> {
    const auto* board = FindBoard<LeaderboardPlayerResponse>(tuple);
    const auto details = _detailsResponseCache.find({id, tuple.Time});
    if (!board || details == _detailsResponseCache.end()) return {};
    const auto row = std::ranges::find(board->PlayerList, id, &LeaderboardPlayerRow::rowId);
    if (row == board->PlayerList.end()) return {};
    Named<LeaderboardPlayerDetails> player{details->second, row->username};
    // The trophies come from the row, so that the player's view agrees with the board. The change
    // is made to the result, not to the cached details.
    player.Shown.Outfit.trophies = row->rating;
    return player;
}

auto LeaderboardCache::FindTeam(const LeaderboardTuple& tuple, const std::string& id) const
    -> std::optional<Named<LeaderboardDuosDetails>> {
    const auto* board = FindBoard<GetDuosLeaderboardResponse>(tuple);
    const auto details = _duosDetailsResponseCache.find({id, tuple.Time});
    if (!board || details == _duosDetailsResponseCache.end()) return {};
    const auto row = std::ranges::find(board->TeamList, id, &LeaderboardDuosRow::teamId);
    if (row == board->TeamList.end()) return {};
    // As with a player, the figure that ranks the team comes from the row; the details supply the
    // two partners.
    return {{{details->second.playerA, details->second.playerB, row->medals}, GetTeamName(*row)}};
}

}  // namespace Vantrell::Game
