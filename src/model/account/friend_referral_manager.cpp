/*
 * Keeps the states of two kinds of referral reward in two lists, and answers which are known,
 * unclaimed or next. Load only sends a request, while the two Update methods put states into the
 * lists through one shared helper that goes by id. The queries read these lists afresh at each
 * call, and the search for the next reward sets them against the steps of the award configuration.
 */
#include "model/account/friend_referral_manager.h"

#include <algorithm>

#include "model/config/config.h"
#include "model/hooks.h"

namespace Vantrell::Game {

namespace {

using ReferralReward = AwardConfiguration::ReferralReward;

// The pointer leads into the vector itself, so it holds only until an insertion, which may move
// the elements.
auto* Find(auto& rewards, int id) {
    const auto found =
        std::find_if(rewards.begin(), rewards.end(), [&](const auto& reward) { return reward.Id == id; });
    return found == rewards.end() ? nullptr : &*found;
}

void Update(std::vector<ReferralReward>& rewards, const ReferralReward& reward) {
    ReferralReward* known = Find(rewards, reward.Id);
    (known ? *known : rewards.emplace_back()) = reward;
}

int CountUnclaimed(const std::vector<ReferralReward>& rewards) {
    return std::count_if(rewards.begin(), rewards.end(),
                         [](const auto& reward) { return reward.Completed && !reward.Claimed; });
}

}  // namespace

void FriendReferralManager::Load() { Current<Hooks>().RequestReferralStatus(); }

// An id that stands in both lists yields the invitee's state.
const ReferralReward* FriendReferralManager::FindById(int id) const {
    const ReferralReward* asInvitee = Find(InviteeRewards, id);
    return asInvitee ? asInvitee : Find(ReferentRewards, id);
}

int FriendReferralManager::GetNumberOfUnclaimedRewards() const {
    return CountUnclaimed(ReferentRewards) + CountUnclaimed(InviteeRewards);
}

// The configuration sets the order, not the lists. A step without a known state counts as
// unclaimed, so with both lists empty the first configured step is returned.
const AwardConfiguration::ReferentRewardConfig* FriendReferralManager::GetNextReferralReward() const {
    for (const auto& step : Config::Awards().Referral.Referent.Rewards) {
        const ReferralReward* state = FindById(step.Id);
        if (!state || !state->Claimed) return &step;
    }
    return nullptr;
}

void FriendReferralManager::UpdateInviteeRewards(const ReferralReward& reward) { Update(InviteeRewards, reward); }

void FriendReferralManager::UpdateReferralRewards(const ReferralReward& reward) { Update(ReferentRewards, reward); }

}  // namespace Vantrell::Game
