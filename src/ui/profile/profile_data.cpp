/*
 * Builds the record from a server answer and works out what the local player may do with the
 * person shown. The permission flags are a snapshot of clan, friends and party, so they need
 * SetStateBooleans again after any of these changes. Statistics are read by their enum value
 * through a single table.
 */
#include "ui/profile/profile_data.h"

#include "app/party/party_module.h"
#include "model/account/player_account.h"
#include "model/social/clans.h"
#include "model/social/friends_state.h"
#include "model/storage.h"
#include "widgets/screens/screen_arguments.h"

namespace Vantrell::Game {

ProfileData::ProfileData(const GetPlayerProfileResponse& response, std::string playerId)
    : PlayerId(std::move(playerId)),
      PlayerName(response.PlayerName),
      PlayerCode(response.PlayerNameCode),
      PlayerIconId(response.PlayerIcon),
      PlayerLevel(response.AccountLevel),
      PlayerXp(response.PlayerExperience),
      SelectedAnimal(response.SelectedAnimal),
      ClanState(response.ClanState),
      ClanRank(response.ClanRank),
      HighestElitePointsEarned(response.HighestElitePointsEarned),
      HighestMedalPointsEarned(response.HighestMedalPointsEarned),
      HighestTrophiesForSingleAnimal(response.HighestTrophiesForSingleAnimal),
      HighestTrophiesSumEarned(response.HighestTrophiesSumEarned),
      TotalSumTrophiesEarned(response.TotalSumTrophiesEarned),
      TotalLegendaryTrophiesEarned(response.TotalLegendaryTrophiesEarned),
      TotalLegendaryMedalsEarned(response.TotalLegendaryMedalsEarned) {
    // Has to come after the fields are filled, since it reads PlayerId, ClanState and ClanRank.
    // The animals play no part in it and can follow.
    SetStateBooleans();
    for (const Qelm::AnimalState& animal : response.Animals) {
        Animals.push_back({animal.id, animal.level, animal.rank, animal.trophies});
    }
}

void ProfileData::SetStateBooleans() {
    OpenedFromLeaderboard = ArgumentsOf<PlayerProfileArguments>().OpenedFromLeaderboards;

    const Clans& clan = *Storage::Clan;
    // HasClan comes first because ClanState may be empty; Id is read only once it is known to be
    // there.
    InSameClan = HasClan() && clan.SameClan(ClanState->Id);
    // Membership of another clan does not prevent an invitation, only membership of the same one.
    // The three flags below need the opposite, so inviting never goes together with promoting,
    // demoting or kicking.
    CanInviteToClan = clan.CanInviteToClan() && !InSameClan;
    CanPromoteInClan = InSameClan && clan.CanPromote(ClanRank);
    CanDemoteInClan = InSameClan && clan.CanDemote(ClanRank);
    CanKickFromClan = InSameClan && clan.CanKick(ClanRank);
    IHaveClanActions = CanInviteToClan || CanPromoteInClan || CanDemoteInClan || CanKickFromClan;

    const bool isInParty = PartyModule::IsPlayerInParty(PlayerId);
    IsFriend = Storage::Friends->IsFriend(PlayerId);
    // Inviting needs a player outside the party and kicking one inside it, so at most one of the
    // two is true.
    CanInviteToParty = (IsFriend || InSameClan) && !isInParty;
    CanKickFromParty = isInParty && PartyModule::IsPartyLeader();
    IHavePartyActions = CanInviteToParty || CanKickFromParty;
}

bool ProfileData::IsSelf() const { return PlayerId == Storage::Account->PlayerId(); }

int ProfileData::GetStat(ProfileStat stat) const {
    // The order must follow ProfileStat after None; a new statistic has to be added at the same
    // place in both.
    const int byStat[] = {HighestElitePointsEarned,  HighestMedalPointsEarned, HighestTrophiesForSingleAnimal,
                          HighestTrophiesSumEarned,  TotalSumTrophiesEarned,   TotalLegendaryTrophiesEarned,
                          TotalLegendaryMedalsEarned};
    // None is 0 and has no entry, hence the shift by one: HighestElitePointsEarned, 1, reads entry
    // 0, and TotalLegendaryMedalsEarned, 7, reads entry 6. None gives -1 and falls through to the
    // warning.
    const int index = static_cast<int>(stat) - 1;
    if (index >= 0 && index < std::ssize(byStat)) return byStat[index];
    Core::Log::Loggers::Scene.Warn("Unhandled Stat Type! {0}", stat);
    return -1;
}

std::optional<int> ProfileData::TryGetStat(ProfileStat stat) const {
    const int value = GetStat(stat);
    // Zero is a real value and is returned; only negative ones, such as the -1 for an unknown
    // statistic, become nullopt.
    return value >= 0 ? std::optional(value) : std::nullopt;
}

}  // namespace Vantrell::Game
