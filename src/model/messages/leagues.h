// The end of a cycle of the trophy league, and the Elites league with its tickets.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/collections/ordered_map.h"
#include "model/messages/leaderboards.h"
#include "model/messages/message.h"
#include "model/season/elites_reward.h"

namespace Vantrell::Game {

// Sent unasked; the client then asks for the reset.
struct UpdateLeagueCycleResponse {};

struct DuosResetCompensation {
    ForeignName DuosName;
    int playerIconId = 0;
    int newLegendaryMedals = 0;
    static constexpr auto Fields() {
        return FieldList(Field<&DuosResetCompensation::DuosName>(), Field<&DuosResetCompensation::playerIconId>(),
                         Field<&DuosResetCompensation::newLegendaryMedals>());
    }
};

struct ClampAnimalProgressionRequest {
    static constexpr auto RequestType = RequestTypes::Normal::ClampAnimalProgression;
};
// It also comes unasked, after each login until the client says that the player knows.
struct ClampAnimalProgressionResponse {
    OrderedMap<int, int> ResetTrophiesAnimals;  // the new legendary trophies, by animal
    std::vector<DuosResetCompensation> DuosResetTeams;
    int64_t TimeUntilNextCycle = 0;  // in seconds
    int Cycle = 0;                   // that has begun with it
    static constexpr auto Fields() {
        return FieldList(Field<&ClampAnimalProgressionResponse::ResetTrophiesAnimals>(),
                         Field<&ClampAnimalProgressionResponse::DuosResetTeams>(),
                         Field<&ClampAnimalProgressionResponse::TimeUntilNextCycle>(),
                         Field<&ClampAnimalProgressionResponse::Cycle>());
    }
};
struct KnowsRankingResetRequest {
    static constexpr auto RequestType = RequestTypes::Normal{255};
    int Cycle = 0;
    static constexpr auto Fields() { return FieldList(Field("a", &KnowsRankingResetRequest::Cycle)); }
};

// Elites

struct ClaimElitesTicketsRequest {
    static constexpr auto RequestType = RequestTypes::Normal::ClaimElitesTickets;
};
struct ClaimElitesTicketsResponse {
    int ElitesTicketsGained = 0;
    int ElitesTicketsCurrencyId = 0;
    static constexpr auto Fields() {
        return FieldList(Field("a", &ClaimElitesTicketsResponse::ElitesTicketsGained),
                         Field("b", &ClaimElitesTicketsResponse::ElitesTicketsCurrencyId));
    }
};

struct GetElitesHUBPlayersRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetElitesHUBPlayers;
};
struct GetElitesHUBPlayersResponse {
    OrderedMap<int, LeaderboardPlayerRow> ElitesHUBPlayers;  // by position
    ElitesLeagueType ElitesHubGroup = ElitesLeagueType::None;
    static constexpr auto Fields() {
        return FieldList(Field("a", &GetElitesHUBPlayersResponse::ElitesHUBPlayers),
                         Field("b", &GetElitesHUBPlayersResponse::ElitesHubGroup));
    }
};

struct GetNumberOfElitesWindowsClosedRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetNumberOfElitesWindowsClosed;
};
struct GetNumberOfElitesWindowsClosedResponse {
    int NumberOfWindowsClosed = 0;
    static constexpr auto Fields() {
        return FieldList(Field("a", &GetNumberOfElitesWindowsClosedResponse::NumberOfWindowsClosed));
    }
};

// Sent unasked.
struct ElitesCycleRolloverNotification {};

}  // namespace Vantrell::Game
