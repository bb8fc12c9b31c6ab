// What the track of a season pass shows, apart from how it looks: its rows, the states of tiers and rewards, and the
// jumps that its two edge buttons offer. A tier's step id is the index of its row; the repeating tier has a second one.
#pragma once

#include <span>
#include <vector>

#include "ui/pass/shown_pass.h"

namespace Vantrell::Game {

enum class TierRowKind { First, Default, Bonus, Repeatable };  // Bonus is the heading of the repeating tier

struct TierRow {
    TierRowKind Kind;
    const BattlePassSlot* SlotConfig;
};

std::vector<TierRow> GetTierRows(const BattlePass& pass);

enum class ElementProgressState : int { InProgress = 0, Completed = 1, IsActive = 3, NotCompleted = 4 };

ElementProgressState GetRowProgressState(const ShownPass& pass, const BattlePassSlot& slot);

bool IsPassRewardBig(int productId);

// The marks on one reward.
struct RewardState {
    bool IsClaimable = false;
    bool IsClaimed = false;
    bool IsMarkedFree = false;
    bool IsLocked = false;    // until the pass is upgraded
    bool IsUpcoming = false;  // for who has upgraded

    bool operator==(const RewardState&) const = default;
};

RewardState GetRewardState(const ShownPass& pass, const BattlePassSlot& slot, int productId, bool premium);
int CountOpenRepeats(const ShownPass& pass, const BattlePassSlot& slot);  // 0 for a tier that doesn't repeat

enum class InstaScrollType : int { TierBadge, IconReward, None, Repeatable, ItemCheck };

struct QuickJump {
    InstaScrollType Type = InstaScrollType::None;
    int Row = -1;
    int ProductId = -1;  // of an IconReward

    bool operator==(const QuickJump&) const = default;
};

struct QuickJumps {
    QuickJump Left, Right;
};

// Positions run from 0 to 1 along the track. A row that is within the margin of the position counts as in view.
struct TrackView {
    std::span<const double> RowPositions;
    double Position = 0;
    double Margin = 0;
};

QuickJumps GetQuickJumps(const ShownPass& pass, const TrackView& view);

}  // namespace Vantrell::Game
