// Who leads in trophies, in the Elites league and among teams.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "foundation/time/clock.h"
#include "model/messages/message.h"
#include "model/social/foreign_name.h"
#include "simulation/config/game_mode.h"
#include "simulation/player_data/animal_state.h"

namespace Vantrell::Game {

enum class LeaderboardTime : int { Current, Previous };
// Pairs each value with its name in an array sized by what is listed, so a value added to the enum
// compiles without a name until it gets a pair here.
constexpr auto DeclaredNames(LeaderboardTime) {
    return std::array{std::pair{LeaderboardTime::Current, "Current"}, std::pair{LeaderboardTime::Previous, "Previous"}};
}
enum class LeaderboardContext : int { Global, Friends, Division };
constexpr auto DeclaredNames(LeaderboardContext) {
    using enum LeaderboardContext;
    return std::array{std::pair{Global, "Global"}, std::pair{Friends, "Friends"}, std::pair{Division, "Division"}};
}

// Names a board.
struct LeaderboardTuple {
    Qelm::GameMode GameMode = Qelm::GameMode::QuickPlay;
    LeaderboardContext Context = LeaderboardContext::Global;
    LeaderboardTime Time = LeaderboardTime::Current;
    // Compares GameMode first, then Context, then Time, and brings == along. In one mode, a
    // Friends board of Previous sorts before a Division board of Current, since Context decides
    // before Time is looked at. Moving a member changes that order.
    auto operator<=>(const LeaderboardTuple&) const = default;
};

// Base of the board requests. One that declares no Fields takes over the list below and so writes
// just the period; one that adds a member has to pass this list on in its own.
struct LeaderboardRequest {
    // Written as a. The Time inside RequestTuple is a separate value that nothing here keeps equal
    // to this one, so who fills in the request has to set both.
    LeaderboardTime Time = LeaderboardTime::Current;
    LeaderboardTuple RequestTuple;  // stays on the device: the board that the answer is for
    static constexpr auto Fields() { return FieldList(Field("a", &LeaderboardRequest::Time)); }
};

struct LeaderboardResponse {
    int GetSecondsRemaining() const;  // by now; never below 0
    int SecondsRemaining = 0;         // of the period, when the server answered
    // Taken when the object is made, not from the text, as it is missing from Fields.
    // GetSecondsRemaining counts from here: with 90 seconds received and 30.7 passed it gives 60.
    // A copy keeps the first object's moment, so copying doesn't restart the countdown.
    DateTime ReceivedAt = Current<Clock>().UtcNow();
    static constexpr auto Fields() { return FieldList(Field("c", &LeaderboardResponse::SecondsRemaining)); }
};

struct LeaderboardRow {
    // Missing from the Fields of both kinds of row below, so it is 0 after reading until it is
    // set.
    int IndexInList = 0;  // set by who shows the list
};

// The player's own place on a board, which is -1 for who isn't on it.
template <class Row>
struct LeaderboardPair {
    int rank = 0;
    // Empty when the text brings a place without a row, so it needs a check of its own before use.
    std::optional<Row> row;
    static constexpr auto Fields() {
        return FieldList(Field("rank", &LeaderboardPair::rank), Field("row", &LeaderboardPair::row));
    }
};

// Players

struct LeaderboardPlayerRow : LeaderboardRow {
    // Read from _id, the one field here whose key is spelled out; the rest name just the member.
    std::string rowId;  // the player's
    ForeignName username;
    int usernameCode = 0;
    int rating = 0;  // trophies, or Elites points
    int level = 0;
    int icon = 0;
    int league = 0;
    ForeignName clanName;
    static constexpr auto Fields() {
        return FieldList(Field("_id", &LeaderboardPlayerRow::rowId), Field<&LeaderboardPlayerRow::username>(),
                         Field<&LeaderboardPlayerRow::usernameCode>(), Field<&LeaderboardPlayerRow::rating>(),
                         Field<&LeaderboardPlayerRow::level>(), Field<&LeaderboardPlayerRow::icon>(),
                         Field<&LeaderboardPlayerRow::league>(), Field<&LeaderboardPlayerRow::clanName>());
    }
};
struct LeaderboardPlayerDetails {
    std::string ToString() const;
    Qelm::AnimalState Outfit;
    std::string PlayerId;
    static constexpr auto Fields() {
        return FieldList(Field("outfit", &LeaderboardPlayerDetails::Outfit),
                         Field("playerId", &LeaderboardPlayerDetails::PlayerId));
    }
};

using LeaderboardPlayerList = std::vector<LeaderboardPlayerRow>;
using LeaderboardPlayerPair = LeaderboardPair<LeaderboardPlayerRow>;

// Adds nothing but the type. As RequestType is an enum constant, the record turns into a Request
// by itself, with number and channel taken from it; Normal makes it one that isn't secure.
struct GetGlobalLeaderboardRequest : LeaderboardRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetGlobalLeaderboard;
};
struct GetFriendsLeaderboardRequest : LeaderboardRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetFriendLeaderboard;
};
struct GetGlobalElitesLeaderboardRequest : LeaderboardRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetGlobalElitesLeaderboard;
};
struct GetDivisionElitesLeaderboardRequest : LeaderboardRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetDivisionElitesLeaderboard;
};
struct LeaderboardPlayerResponse : LeaderboardResponse {
    LeaderboardPlayerList PlayerList;
    std::optional<LeaderboardPlayerDetails> Details;  // of the first row
    // Two levels can be empty, the highlight itself and the row within it, so reading the row
    // takes two checks.
    std::optional<LeaderboardPlayerPair> Highlight;
    static constexpr auto Fields() {
        // This Fields hides the base's, so the base's list is passed on here; without it
        // SecondsRemaining would stay 0 after reading and the countdown would be over at once.
        return FieldList(LeaderboardResponse::Fields(), Field("a", &LeaderboardPlayerResponse::PlayerList),
                         Field("b", &LeaderboardPlayerResponse::Details),
                         Field("d", &LeaderboardPlayerResponse::Highlight));
    }
};

struct GetLeaderboardDetailsMessage : LeaderboardRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetLeaderboardDetails;
    // Picks the player whose details are wanted; the base's list adds the period under a.
    std::string PlayerId;
    static constexpr auto Fields() {
        return FieldList(LeaderboardRequest::Fields(), Field("p", &GetLeaderboardDetailsMessage::PlayerId));
    }
};
struct LeaderboardDetailsResponse {
    std::optional<LeaderboardPlayerDetails> Details;
    // Tells which period the details belong to, under b, whereas the request sends it as a.
    LeaderboardTime Time = LeaderboardTime::Current;
    static constexpr auto Fields() {
        return FieldList(Field("a", &LeaderboardDetailsResponse::Details),
                         Field("b", &LeaderboardDetailsResponse::Time));
    }
};

// Teams

struct LeaderboardDuosRow : LeaderboardRow {
    std::string teamId;
    int medals = 0;
    ForeignName playerAName;
    ForeignName playerAClanName;
    ForeignName playerBName;
    ForeignName playerBClanName;
    static constexpr auto Fields() {
        return FieldList(Field<&LeaderboardDuosRow::teamId>(), Field<&LeaderboardDuosRow::medals>(),
                         Field<&LeaderboardDuosRow::playerAName>(), Field<&LeaderboardDuosRow::playerAClanName>(),
                         Field<&LeaderboardDuosRow::playerBName>(), Field<&LeaderboardDuosRow::playerBClanName>());
    }
};
struct LeaderboardDuosDetails {
    std::string ToString() const;
    LeaderboardPlayerDetails playerA;
    LeaderboardPlayerDetails playerB;
    int medals = 0;
    static constexpr auto Fields() {
        return FieldList(Field<&LeaderboardDuosDetails::playerA>(), Field<&LeaderboardDuosDetails::playerB>(),
                         Field<&LeaderboardDuosDetails::medals>());
    }
};

using LeaderboardDuosList = std::vector<LeaderboardDuosRow>;
using LeaderboardDuosPair = LeaderboardPair<LeaderboardDuosRow>;

struct GetGlobalDuosLeaderboard : LeaderboardRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetGlobalDuosLeaderboard;
};
struct GetFriendsDuosLeaderboard : LeaderboardRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetFriendsDuosLeaderboard;
};
// Uses the same keys as LeaderboardPlayerResponse, but a and b hold teams here. The keys can't
// tell the two apart, so the text has to be read by the type of the request that it answers.
struct GetDuosLeaderboardResponse : LeaderboardResponse {
    LeaderboardDuosList TeamList;
    std::optional<LeaderboardDuosDetails> Details;  // of the first row
    std::optional<LeaderboardDuosPair> Highlight;
    static constexpr auto Fields() {
        return FieldList(LeaderboardResponse::Fields(), Field("a", &GetDuosLeaderboardResponse::TeamList),
                         Field("b", &GetDuosLeaderboardResponse::Details),
                         Field("d", &GetDuosLeaderboardResponse::Highlight));
    }
};

struct GetDuosLeaderboardDetails : LeaderboardRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetDuosLeaderboardDetails;
    // A team's id under p, where GetLeaderboardDetailsMessage sends a player's.
    std::string TeamId;
    static constexpr auto Fields() {
        return FieldList(LeaderboardRequest::Fields(), Field("p", &GetDuosLeaderboardDetails::TeamId));
    }
};
struct GetDuosLeaderboardDetailsResponse {
    std::optional<LeaderboardDuosDetails> Details;
    LeaderboardTime Time = LeaderboardTime::Current;
    static constexpr auto Fields() {
        return FieldList(Field("a", &GetDuosLeaderboardDetailsResponse::Details),
                         Field("b", &GetDuosLeaderboardDetailsResponse::Time));
    }
};

}  // namespace Vantrell::Game
