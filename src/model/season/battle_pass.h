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

    // Seasons that return take turns for ever. Each time is a pass with an id, dates and progress of its own; title and
    // pictures stay those of the first time. A file may have any of these times, and the others follow from it.
    int GetFirstId() const { return returnOf > 0 ? returnOf : id; }
    int GetLastIdBefore(int64_t now) const;                 // of its times that have begun
    std::optional<BattlePass> ReturnAs(int otherId) const;  // nothing when that is another season's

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

    std::string Filename;  // without its folder, such as "greatOrchardRun"

private:
    int CountSeasonsThatTakeTurns() const;  // 0 for one that never returns
};

}  // namespace Vantrell::Game
