/*
 * Builds the claim for a reward type chosen at run time; GemVideo is the only one it can make.
 */
#include "model/messages/rewards.h"

#include "foundation/log.h"

namespace Vantrell::Game {

ClaimDailyRewardRequest ClaimDailyRewardRequest::CreateClaimReward(RewardType type) {
    if (type == RewardType::GemVideo) return CreateClaimGemVideo();
    Core::Log::Loggers::System.Error("Unhandled claim reward request: {0}", type);
    return {};
}

}  // namespace Vantrell::Game
