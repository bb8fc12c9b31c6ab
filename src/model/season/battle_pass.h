// A season pass as the menus know it: the track that races know too, and what needs the clock, the catalogue or the
// player's progression.
#pragma once

#include <optional>

#include "simulation/config/progression/battle_pass_config.h"

namespace Vantrell::Game {

class BattlePassProgression;
using BattlePassSlot = Qelm::BattlePassConfig::BattlePassSlot;

struct BattlePass : Qelm::BattlePassConfig::BattlePass {
    using Qelm::BattlePassConfig::BattlePass::IsActive;
    bool IsActive() const;
    bool HasEnded() const;
    int64_t GetRemainingSeconds() const;

    // The way to the next tier or repeat; all 0 at the end of a track without repeats.
    Qelm::BattlePassConfig::BarStatus GetActiveBarStatus(int totalProgression,
                                                         const BattlePassProgression& progression) const;
    bool CanClaim(int tier, int rewardProductId, bool premium, const BattlePassProgression& progression) const;

    struct Reward {
        int ProductId;
        int Amount;
        bool IsPremium;
        bool operator==(const Reward&) const = default;
    };
    // What the tier advertises: the first of its best rewards, a free one before a premium one.
    std::optional<Reward> TryGetMostValuableItemInTier(int tier) const;
    static int GetRewardValueRanked(int productId);
};

}  // namespace Vantrell::Game
