// An elite player in a made-up season, with neighbours on the board and prizes in the inbox.
#pragma once

#include "../match/match_players.h"
#include "foundation/json/write_json.h"
#include "foundation/time/clock.h"
#include "model/messages/friends.h"
#include "model/messages/leagues.h"
#include "ui/elites/end_of_season.h"

namespace Vantrell::Game {

struct ElitesDay {
    // Counted from now and negative once the window is open: -3600 means it opened an hour ago and
    // has three hours left.
    int OpensIn = -3600;  // seconds; the window is open for four hours
    int WindowsClosed = 2;
    ElitesPlayerCycleState Standing{4, 11, 87};
};

inline GameModeStorage& SetElitesDay(const ElitesDay& day) {
    constexpr int64_t hour = 3'600'000;
    // Milliseconds, worked out in 64 bits, as an int would overflow at about 25 days.
    const int64_t now = UnixNow(), start = now + day.OpensIn * int64_t{1000};
    GameModeStorage& elites = *Storage::GameModeStorage;
    elites.ElitesPlayerCycleState = day.Standing;
    elites.ElitesPlayWindow = {start, start + 4 * hour, now};
    // Must follow the assignment above, which replaces the whole window and with it any time noted
    // before.
    elites.ElitesPlayWindow.SetReceivedTime();
    // With 2 windows closed the cycle ends in (7 - 2) * 24 + 5 = 125 hours.
    elites.ElitesCycleTimeData = {now - 60 * hour, now + (7 - day.WindowsClosed) * 24 * hour + 5 * hour,
                                  day.WindowsClosed, 13};
    return elites;
}

inline FakeServers& OpenElitesMenu(TestGame& game, const ElitesDay& day = {},
                                   Qelm::GameMode mode = Qelm::GameMode::Elites) {
    FakeServers& server = SignInRacer(game, mode);
    ConnectElitesToModel(game.Hooks);
    BecomeElite();
    // Set before the menu opens, so that the menu is built with this day already in storage.
    SetElitesDay(day);
    OpenMenu(game);
    return server;
}

inline LeaderboardPlayerRow NeighbourRow(const std::string& name, int points, int icon) {
    LeaderboardPlayerRow row;
    // Tansy gets the id of the signed-in player, which makes that row the player's own.
    row.rowId = name == "Tansy" ? FakeServers::PlayerId : name;
    row.username = name;
    row.rating = points;
    row.icon = icon;
    return row;
}

inline void TellOfNeighbours(FakeServers& server) {
    // The places arrive as 8, 6, 7, so nothing may rely on the server's order. Tansy's 87 points
    // match the default Standing.
    server.Answer<GetElitesHUBPlayersRequest>(GetElitesHUBPlayersResponse{{{8, NeighbourRow("Clementine", 79, 10008)},
                                                                           {6, NeighbourRow("Bramble", 94, 10003)},
                                                                           {7, NeighbourRow("Tansy", 87, 10002)}},
                                                                          ElitesLeagueType::Division});
}

// The message "prize" comes, and the main menu opens the ceremony.
inline void SendSeasonPrize(TestGame& game, FakeServers& server, ElitesLeagueType league, int position,
                            int season = 0) {
    DirectMessage message;
    message.Id = "prize";
    message.Reward = {{Items::Gems, 15}};
    // The details of the prize travel as JSON within the message, with the points fixed at 87.
    message.Action = {std::string(DirectMessageActionType::ElitesRewardPopup),
                      RawJson{WriteJson(ElitesRewardActionData{league, position, 87, season})}};
    server.Push(RequestTypes::Normal::GetDirectMessageInbox, GetDirectMessageInboxResponse{{message}});
    game.RunFrames(5);
}

}  // namespace Vantrell::Game
