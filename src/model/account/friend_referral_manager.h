// Friends whom the player has invited, and how the rewards for them stand. What the rewards are says the award
// configuration; the server tells which are earned and claimed.
#pragma once

#include <vector>

#include "model/config/award_configuration.h"

namespace Vantrell::Game {

class FriendReferralManager {
public:
    using ReferralReward = AwardConfiguration::ReferralReward;

    void Load();  // asks the server

    const ReferralReward* FindById(int id) const;  // null when there is none
    bool HasClaimedAllReferralRewards() const { return !ReferentRewards.empty() && !GetNextReferralReward(); }
    int GetNumberOfUnclaimedRewards() const;
    const AwardConfiguration::ReferentRewardConfig* GetNextReferralReward() const;  // the first that isn't claimed

    // Replace the state with the same id, or add it.
    void UpdateInviteeRewards(const ReferralReward& reward);
    void UpdateReferralRewards(const ReferralReward& reward);

    std::vector<ReferralReward> ReferentRewards;  // for inviting
    std::vector<ReferralReward> InviteeRewards;   // for having been invited
    int InvitedCompleted = 0;
    int InvitedTotal = 0;
    bool ClaimableReferralRewards = false;
};

}  // namespace Vantrell::Game
