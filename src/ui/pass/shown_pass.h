// The pass that a widget shows: the one that was active when the widget was made. A login in between may choose another
// one, or none; an open screen stays with its own. Its tiers are numbered from 0, and the repeating one is the last.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "model/season/battle_pass_progression.h"

namespace Vantrell::Game {

struct Product;

struct ShownPass {
    static std::optional<ShownPass> Active();  // a pass without tiers counts as none
    static std::optional<ShownPass> ActiveOrLog(std::string_view error);

    int Progress() const { return Progression->GetTotalProgress(); }
    bool HasPremium() const { return Progression->HasPremium(); }
    const BattlePassSlot& ActiveSlot() const { return *Config->GetActiveSlot(Progress()); }
    const BattlePassSlot& NextSlot() const;  // at the end of a track without repeats: the last one
    int CountClaimable() const { return Progression->GetNumberOfClaimableRewards(*Config); }
    const BattlePassSlot* FirstClaimableSlot() const;

    struct Way {
        int Current = 0, Required = 0;
        float Share = 0;
    };
    // Repeats that wait to be claimed are behind the player. With `fewer`, as it was before that many paw tokens came.
    Way WayToNextTier(int fewer = 0) const;

    std::string TitleTerm() const;
    const Product* TierProduct() const;  // null where tiers aren't for sale

    // Nothing more is sold for a season that has ended while its screens were open; the player is shown the end
    // instead.
    bool ShowEndIfOver() const;

    const BattlePass* Config;
    std::shared_ptr<BattlePassProgression> Progression;
};

}  // namespace Vantrell::Game
