// What one player may see of another, and how to report one.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "model/messages/message.h"
#include "model/social/friend.h"
#include "simulation/player_data/animal_state.h"

namespace Vantrell::Game {

struct GetPlayerDetailsRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetPlayerDetails;
    std::string PlayerId;
    static constexpr auto Fields() { return FieldList(Field("p", &GetPlayerDetailsRequest::PlayerId)); }
};
struct GetPlayerDetailsResponse {
    // Comes back with the outfit, so the answer shows by itself whom it is about; the profile
    // below doesn't.
    std::string PlayerId;
    Qelm::AnimalState Outfit;
    static constexpr auto Fields() {
        return FieldList(Field("a", &GetPlayerDetailsResponse::PlayerId),
                         Field("b", &GetPlayerDetailsResponse::Outfit));
    }
};

struct GetPlayerProfileRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetPlayerProfile;
    std::string PlayerId;
    static constexpr auto Fields() { return FieldList(Field("p", &GetPlayerProfileRequest::PlayerId)); }
};
// Has the player's name but no id. To know whose profile it is, keep the id from the request and
// match the two by the sequence number that Response::To copies.
struct GetPlayerProfileResponse {
    ForeignName PlayerName;
    int PlayerNameCode = 0;
    int PlayerExperience = 0;
    int PlayerIcon = 0;
    int AccountLevel = 0;
    Qelm::AnimalState SelectedAnimal;
    std::optional<Game::ClanState> ClanState;
    // Not optional, so it reads Member for a player without a clan as well. Look at ClanState
    // first: the rank means something only when that is set.
    Game::ClanRank ClanRank = Game::ClanRank::Member;
    int HighestElitePointsEarned = 0;
    int HighestMedalPointsEarned = 0;
    int HighestTrophiesSumEarned = 0;
    int HighestTrophiesForSingleAnimal = 0;
    int TotalSumTrophiesEarned = 0;
    int TotalLegendaryTrophiesEarned = 0;
    int TotalLegendaryMedalsEarned = 0;
    std::vector<Qelm::AnimalState> Animals;
    // A new member has to be added to this list as well, or it is left out of the text and keeps
    // its default after reading.
    static constexpr auto Fields() {
        return FieldList(
            Field<&GetPlayerProfileResponse::PlayerName>(), Field<&GetPlayerProfileResponse::PlayerNameCode>(),
            Field<&GetPlayerProfileResponse::PlayerExperience>(), Field<&GetPlayerProfileResponse::PlayerIcon>(),
            Field<&GetPlayerProfileResponse::AccountLevel>(), Field<&GetPlayerProfileResponse::SelectedAnimal>(),
            Field<&GetPlayerProfileResponse::ClanState>(), Field<&GetPlayerProfileResponse::ClanRank>(),
            Field<&GetPlayerProfileResponse::HighestElitePointsEarned>(),
            Field<&GetPlayerProfileResponse::HighestMedalPointsEarned>(),
            Field<&GetPlayerProfileResponse::HighestTrophiesSumEarned>(),
            Field<&GetPlayerProfileResponse::HighestTrophiesForSingleAnimal>(),
            Field<&GetPlayerProfileResponse::TotalSumTrophiesEarned>(),
            Field<&GetPlayerProfileResponse::TotalLegendaryTrophiesEarned>(),
            Field<&GetPlayerProfileResponse::TotalLegendaryMedalsEarned>(),
            Field<&GetPlayerProfileResponse::Animals>());
    }
};

// Teams

struct Team2v2PlayerEntry {
    std::string PlayerId;
    ForeignName Username;
    int Icon = 0;
    static constexpr auto Fields() {
        return FieldList(Field("playerId", &Team2v2PlayerEntry::PlayerId),
                         Field("username", &Team2v2PlayerEntry::Username), Field("icon", &Team2v2PlayerEntry::Icon));
    }
};
// The keys follow no single style, team_id beside teamName and leaderboardPosition, so take them
// from the list below and don't derive them from the members.
struct Team2v2LeaderBoardEntry {
    std::string TeamId;
    ForeignName TeamName;
    Team2v2PlayerEntry PlayerA;
    Team2v2PlayerEntry PlayerB;
    int Rank = 0;
    int Medals = 0;
    int Position = 0;
    static constexpr auto Fields() {
        return FieldList(
            Field("team_id", &Team2v2LeaderBoardEntry::TeamId), Field("teamName", &Team2v2LeaderBoardEntry::TeamName),
            Field("playerA", &Team2v2LeaderBoardEntry::PlayerA), Field("playerB", &Team2v2LeaderBoardEntry::PlayerB),
            Field("rank", &Team2v2LeaderBoardEntry::Rank), Field("medals", &Team2v2LeaderBoardEntry::Medals),
            Field("leaderboardPosition", &Team2v2LeaderBoardEntry::Position));
    }
};

struct GetPlayerProfileFor2v2TeamsRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetPlayerProfileFor2v2Teams;
    std::string PlayerId;
    static constexpr auto Fields() {
        // Spelled out in full here, while the two requests by player at the top use p for the same
        // kind of id.
        return FieldList(Field("playerId", &GetPlayerProfileFor2v2TeamsRequest::PlayerId));
    }
};
struct GetPlayerProfileFor2v2TeamsResponse {
    std::vector<Team2v2LeaderBoardEntry> Teams;
    static constexpr auto Fields() { return FieldList(Field("teams", &GetPlayerProfileFor2v2TeamsResponse::Teams)); }
};

struct GetTeamInfoForPopupRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetTeamInfoForPopup;
    // Names one of the pair. The other isn't in the text, so the receiver has to know that player
    // from elsewhere.
    std::string TeammateId;
    static constexpr auto Fields() { return FieldList(Field("teammateId", &GetTeamInfoForPopupRequest::TeammateId)); }
};
struct GetTeamInfoForPopupResponse {
    struct Team2V2 {
        std::string PlayerAId, PlayerBId;
        int Medals = 0, Rank = 0, BestMedals = 0, Wins = 0, Losses = 0;
        static constexpr auto Fields() {
            return FieldList(Field("Player_A_Id", &Team2V2::PlayerAId), Field("Player_B_Id", &Team2V2::PlayerBId),
                             Field<&Team2V2::Medals>(), Field<&Team2V2::Rank>(), Field<&Team2V2::BestMedals>(),
                             Field<&Team2V2::Wins>(), Field<&Team2V2::Losses>());
        }
    };
    std::optional<Team2V2> Team;  // absent for two who never raced together
    static constexpr auto Fields() { return FieldList(Field("team", &GetTeamInfoForPopupResponse::Team)); }
};

// Reports

enum class ReportReasons : int { VerbalAbuse = 1000, InappropriateUsername, Scamming, InappropriateClanMotd };

// Has no field for its kind: the ids that are set tell it. Player alone reports a player; player
// and message, party chat; player, clan and message, clan chat; clan alone, a clan. Make it
// through the functions below, which keep to these four.
struct ReportRequest {
    static constexpr auto RequestType = RequestTypes::Normal::Report;
    using ReasonList = std::vector<ReportReasons>;
    static ReportRequest CreatePlayerReport(std::string playerId, ReasonList reasons) {
        // The values go by position: player, clan, message, reasons. The two empty braces leave
        // clan and message unset, which is not the same as an empty text.
        return {playerId, {}, {}, reasons};
    }
    static ReportRequest CreatePartyChatReport(std::string playerId, ReasonList reasons, std::string messageId) {
        // messageId is the last argument but the third value. The three ids have one type, so a
        // swap here would compile and send the message's id as the clan's.
        return {playerId, {}, messageId, reasons};
    }
    static ReportRequest CreateClanChatReport(std::string playerId, std::string clanId, ReasonList reasons,
                                              std::string messageId) {
        return {playerId, clanId, messageId, reasons};
    }
    static ReportRequest CreateClanReport(std::string clanId, ReasonList reasons) { return {{}, clanId, {}, reasons}; }
    // Keep the members in this order, as the functions above fill them by position.
    std::optional<std::string> TargetPlayerId;
    std::optional<std::string> TargetClanId;
    std::optional<std::string> MessageId;
    // The reasons count up from 1000, so Scamming is 1002. One put in between would move the
    // numbers of those after it; add new ones at the end.
    ReasonList Reasons;
    static constexpr auto Fields() {
        return FieldList(Field("t", &ReportRequest::TargetPlayerId), Field("c", &ReportRequest::TargetClanId),
                         Field("mi", &ReportRequest::MessageId), Field("re", &ReportRequest::Reasons));
    }
};
struct ReportResponse {
    std::optional<Friend> BlockedPlayer;
    static constexpr auto Fields() { return FieldList(Field("a", &ReportResponse::BlockedPlayer)); }
};

// Not a message but a part of one, carried under s by RequestRemainingReportsResponse.
struct ReportStatus {
    // 0 says that none are left, while empty says that no number was given.
    std::optional<int> RemainingReports;
    std::optional<int64_t> TimeToNextUnlock;
    static constexpr auto Fields() {
        return FieldList(Field("r", &ReportStatus::RemainingReports), Field("t", &ReportStatus::TimeToNextUnlock));
    }
};
// Answers a bare request of the type GetRemainingReports.
struct RequestRemainingReportsResponse {
    // May be empty itself, so reading the number of reports takes two checks, here and on
    // RemainingReports.
    std::optional<ReportStatus> CurrentReportStatus;
    static constexpr auto Fields() {
        return FieldList(Field("s", &RequestRemainingReportsResponse::CurrentReportStatus));
    }
};

}  // namespace Vantrell::Game
