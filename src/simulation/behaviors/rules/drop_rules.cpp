/*
 * Narrows down the powerup categories that a pickup may give. The configured rules run one after
 * another over the caller's list, and each takes categories out, puts a guaranteed one in place of
 * all, or fills an empty list. Their order matters, since a later rule works on what the earlier
 * ones left. DropTracker records each drop in the snapshot, and the repeat and cooldown rules read
 * those records at later pickups.
 */
#include "simulation/behaviors/rules/drop_rules.h"

#include <algorithm>

#include "simulation/behaviors/rules/race_positions.h"
#include "simulation/config/qelm_config.h"
#include "simulation/entities/team.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

using Core::Log::Loggers;

namespace {

// One pickup on its way through the rules.
struct Pickup {
    QelmSession& session;
    PlayerEntity& player;
    // The caller's own list, changed in place.
    std::vector<PowerupCategory>& valid;
    int offset;
    // Set by a rule that can't be applied. The other rules still run, and the list is emptied at
    // the end.
    bool hasFailed = false;
};

int* LastDropFrame(SessionState& state, PowerupCategory category) {
    const auto index = static_cast<size_t>(category);
    // Null for a category beyond the tracked ones, and for all of them until SetupBehavior has
    // sized the list. A negative value becomes a huge index and gives null too.
    return index < state.CategoryDropFrames.size() ? &state.CategoryDropFrames[index] : nullptr;
}

void Filter(const DropRepeatPrevention& rule, Pickup& pickup) {
    const InventoryState& inventory = pickup.player.GetPlayerState(pickup.offset).InventoryState;
    for (const auto& [category, limit] : rule.SuccessiveDrops) {
        // With a limit of 2, a category that has dropped twice in a row for this runner is out
        // until another one drops.
        if (static_cast<int>(category) == inventory.SuccessivePowerupCategory &&
            inventory.SuccessivePowerupCount >= limit) {
            std::erase(pickup.valid, category);
        }
    }
}

void Filter(const LeaderEqualizer& rule, Pickup& pickup) {
    auto& [session, player, valid, offset, hasFailed] = pickup;
    // A reference into the session's state, so a reset here counts for all runners.
    int& farFrames = session.GetState(offset).FirstPlaceFarFrames;
    const int position = player.GetRacePosition(offset);
    if (farFrames < rule.Frames || position < 2) return;
    // The leader's team mate returns before the reset and leaves the count for an opponent.
    if (const PlayerEntity* mate = session.GetTeamMate(player); mate && mate == FindLeader(session, offset)) return;

    // The count is spent from here on, even if the distance below leaves the list as it was.
    farFrames = 0;
    if (rule.RestrictToFarPlayers) {
        const PlayerEntity* ahead = session.GetEnemyPlayerAhead(position, TeamIdOf(player), offset);
        const Fixed far = session.GetConfig().DropTableConfig.FarBehindThreshold;
        // With a threshold of 30 and the opponent ahead at X 100, a runner at 75 is too near and
        // one at 70 is far enough. Nobody ahead counts as far.
        if (ahead && ahead->GetPosition(offset).X - player.GetPosition(offset).X < far) return;
    }
    valid.assign(1, rule.GuaranteedDrop);
}

void Filter(const LeadingGroupEqualizing& rule, Pickup& pickup) {
    int& farFrames = pickup.session.GetState(pickup.offset).LeadingGroupFrames;
    // From third place on. The first such runner to pick something up uses the count for
    // everybody.
    if (farFrames < rule.Frames || pickup.player.GetRacePosition(pickup.offset) < 3) return;
    farFrames = 0;
    pickup.valid.assign(1, rule.GuaranteedDrop);
}

// A category that has never dropped counts as dropped in frame 0.
void Filter(const DropCooldown& rule, Pickup& pickup) {
    for (const auto& [category, cooldown] : rule.Cooldowns) {
        const int* lastDrop = LastDropFrame(pickup.session.GetState(pickup.offset), category);
        if (!lastDrop) {
            Loggers::Game.Error("The category {0} can't have a drop cooldown", category);
            pickup.hasFailed = true;
        } else if (pickup.session.GetFrameCounter() - *lastDrop < cooldown) {
            std::erase(pickup.valid, category);
        }
    }
}

void Filter(const DropDelay& rule, Pickup& pickup) {
    // Negative during the countdown, so even a delay of 0 holds a category back until the race
    // starts. With a countdown of 180 and a delay of 300, it is allowed from frame 480.
    const int raceFrame = pickup.session.GetFrameCounter() - pickup.session.GetCountdownFrames();
    for (const auto& [category, delay] : rule.DelayedDrops) {
        if (raceFrame < delay) std::erase(pickup.valid, category);
    }
}

// Changes nothing about a pickup, but the generic call in GatherValidPowerupDropsForPlayer needs
// an overload for each kind of rule.
void Filter(const EnsureLoadout&, Pickup&) {}

void Filter(const BackupCategory& rule, Pickup& pickup) {
    // Only helps once the other rules have left nothing, so it must run after those that erase.
    if (!pickup.valid.empty()) return;
    for (const PowerupCategory category : rule.Priority) {
        if (pickup.player.Outfit.powerupLoadout.GetSelectedPowerupForCategory(category) > 0) {
            pickup.valid.push_back(category);
            return;
        }
    }
    Loggers::Game.Error("No valid powerup categories available for {0} with no arsenal to fallback on!", pickup.player);
}

}  // namespace

void DropTracker::SetupBehavior(int offset) {
    _session.GetState(offset).CategoryDropFrames.assign(TrackedCategories, 0);
}

void DropTracker::OnPowerupCategoryDrop(PlayerEntity& receivingPlayer, PowerupCategory category, int offset) {
    InventoryState& inventory = receivingPlayer.GetPlayerState(offset).InventoryState;
    constexpr int mostThatTravels = 7;
    // Compared before the next line overwrites the category. Drops of A, A and B give counts of 1,
    // 2 and 1.
    const bool isRepeated = inventory.SuccessivePowerupCategory == static_cast<int>(category);
    inventory.SuccessivePowerupCategory = static_cast<int>(category);
    inventory.SuccessivePowerupCount = isRepeated ? std::min(inventory.SuccessivePowerupCount + 1, mostThatTravels) : 1;
    if (int* lastDrop = LastDropFrame(_session.GetState(offset), category)) *lastDrop = _session.GetFrameCounter();
}

void PowerupDropRulesBehavior::GatherValidPowerupDropsForPlayer(PlayerEntity& player,
                                                                std::vector<PowerupCategory>& validCategories,
                                                                int offset) {
    Pickup pickup{_session, player, validCategories, offset};
    ForEachField<DropRules>([&](const auto& field) {
        if (const auto& rule = _config.Rules.*field.member) Filter(*rule, pickup);
    });
    // Waits until all rules have run, as a later one could fill the list again.
    if (pickup.hasFailed) validCategories.clear();
}

}  // namespace Vantrell::Qelm
