// What the profile screen knows of the player whom it shows, and what the local player may do with them.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "model/messages/profiles.h"

namespace Vantrell::Game {

enum class ProfileStat : int {
    None,
    HighestElitePointsEarned,
    HighestMedalPointsEarned,
    HighestTrophiesForSingleAnimal,
    HighestTrophiesSumEarned,
    TotalSumTrophiesEarned,
    TotalLegendaryTrophiesEarned,
    TotalLegendaryMedalsEarned,
};
constexpr auto DeclaredNames(ProfileStat) {
    using enum ProfileStat;
    return std::array{std::pair{None, "None"},
                      std::pair{HighestElitePointsEarned, "HighestElitePointsEarned"},
                      std::pair{HighestMedalPointsEarned, "HighestMedalPointsEarned"},
                      std::pair{HighestTrophiesForSingleAnimal, "HighestTrophiesForSingleAnimal"},
                      std::pair{HighestTrophiesSumEarned, "HighestTrophiesSumEarned"},
                      std::pair{TotalSumTrophiesEarned, "TotalSumTrophiesEarned"},
                      std::pair{TotalLegendaryTrophiesEarned, "TotalLegendaryTrophiesEarned"},
                      std::pair{TotalLegendaryMedalsEarned, "TotalLegendaryMedalsEarned"}};
}

struct ProfileData {
    struct AnimalData {
        int Id = 0, Level = 0, Rank = 0, Trophies = 0;
    };
    using Profile2V2Data = Team2v2LeaderBoardEntry;

    ProfileData() = default;
    ProfileData(const GetPlayerProfileResponse& response, std::string playerId);
    void Append(const GetPlayerProfileFor2v2TeamsResponse& response) { Profile2V2Entries = response.Teams; }
    void SetStateBooleans();  // from the local player's clan, friends and party as they are now

    bool IsSelf() const;
    bool HasClan() const { return ClanState && !ClanState->Id.empty(); }
    int GetStat(ProfileStat stat) const;  // -1, and a warning, for None
    std::optional<int> TryGetStat(ProfileStat stat) const;

    std::string PlayerId, PlayerName;
    int PlayerCode = 0, PlayerIconId = 0, PlayerLevel = 0, PlayerXp = 0;
    std::optional<Qelm::AnimalState> SelectedAnimal;
    std::vector<AnimalData> Animals;
    std::optional<std::vector<Profile2V2Data>> Profile2V2Entries;  // none until the server has told them
    std::optional<Game::ClanState> ClanState;
    Game::ClanRank ClanRank = Game::ClanRank::Member;
    int HighestElitePointsEarned = 0, HighestMedalPointsEarned = 0, HighestTrophiesForSingleAnimal = 0,
        HighestTrophiesSumEarned = 0, TotalSumTrophiesEarned = 0, TotalLegendaryTrophiesEarned = 0,
        TotalLegendaryMedalsEarned = 0;

    bool OpenedFromLeaderboard = false;
    bool InSameClan = false, CanInviteToClan = false, CanPromoteInClan = false, CanDemoteInClan = false,
         CanKickFromClan = false, IHaveClanActions = false;
    bool IsFriend = false, CanInviteToParty = false, CanKickFromParty = false, IHavePartyActions = false;
};

// What shows a part of the record. The page that it lies in hands it over.
class IProfileDataReceiver {
public:
    virtual ~IProfileDataReceiver() = default;
    virtual void Set(const ProfileData& data) = 0;
};

}  // namespace Vantrell::Game
