// What a powerup box gives. The rules narrow down the categories of the runner's loadout; the runner's place and its
// distance to the others choose a table; a roll on that table picks one of the categories that are left.
// behaviors/rules/drop_rules.h carries the rules out. Times are in frames.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/fixed.h"
#include "foundation/collections/ordered_map.h"
#include "foundation/json/fields.h"
#include "simulation/config/powerups/powerup_category.h"

namespace Vantrell::Qelm {

struct DropTable {
    using Weights = OrderedMap<PowerupCategory, int>;

    DropTable() = default;
    explicit DropTable(Weights weights) : _weights(std::move(weights)) {}

    int operator[](PowerupCategory category) const { return TryGet(category).value_or(0); }
    std::optional<int> TryGet(PowerupCategory category) const;
    int64_t Sum() const;
    // Nothing, and a line in the log, when no category is valid or one of them has no weight.
    std::optional<PowerupCategory> Roll(std::span<const PowerupCategory> validCategories, int64_t seed) const;
    std::string ToString() const;

    static constexpr auto Fields() { return FieldList(Field("weights", &DropTable::_weights)); }

private:
    Weights _weights;
};

struct DropTableSet {
    // Entry 0 is for the first place; a team mate ahead doesn't count.
    std::vector<DropTable> CloseDropTableByPositionIndex;
    std::vector<DropTable> FarDropTableByPositionIndex;
    DropTable CatchUpTable;

    static constexpr auto Fields() {
        return FieldList(Field<&DropTableSet::CloseDropTableByPositionIndex>(),
                         Field<&DropTableSet::FarDropTableByPositionIndex>(), Field<&DropTableSet::CatchUpTable>());
    }
};

// No category too often in a row for one runner.
struct DropRepeatPrevention {
    struct Limit {
        PowerupCategory Category{};
        int MaxSuccessiveDrops = 0;
        static constexpr auto Fields() {
            return FieldList(Field<&Limit::Category>(), Field<&Limit::MaxSuccessiveDrops>());
        }
    };
    std::vector<Limit> SuccessiveDrops;
    static constexpr auto Fields() { return FieldList(Field<&DropRepeatPrevention::SuccessiveDrops>()); }
};

// When the leader has been far ahead for this long, the next rival at a box gets something against it.
struct LeaderEqualizer {
    int Frames = 0;
    bool RestrictToFarPlayers = false;
    PowerupCategory GuaranteedDrop{};
    static constexpr auto Fields() {
        return FieldList(Field<&LeaderEqualizer::Frames>(), Field<&LeaderEqualizer::RestrictToFarPlayers>(),
                         Field<&LeaderEqualizer::GuaranteedDrop>());
    }
};

// The same when the first two have been far ahead of the third.
struct LeadingGroupEqualizing {
    int Frames = 0;
    PowerupCategory GuaranteedDrop{};
    static constexpr auto Fields() {
        return FieldList(Field<&LeadingGroupEqualizing::Frames>(), Field<&LeadingGroupEqualizing::GuaranteedDrop>());
    }
};

// After a category has dropped for anybody, it rests.
struct DropCooldown {
    struct Entry {
        PowerupCategory Category{};  // from Aggressive to BlueShell
        int Cooldown = 0;
        static constexpr auto Fields() { return FieldList(Field<&Entry::Category>(), Field<&Entry::Cooldown>()); }
    };
    std::vector<Entry> Cooldowns;
    static constexpr auto Fields() { return FieldList(Field<&DropCooldown::Cooldowns>()); }
};

// Some categories don't drop right after the start.
struct DropDelay {
    struct Entry {
        PowerupCategory Category{};
        int Delay = 0;
        static constexpr auto Fields() { return FieldList(Field<&Entry::Category>(), Field<&Entry::Delay>()); }
    };
    std::vector<Entry> DelayedDrops;
    static constexpr auto Fields() { return FieldList(Field<&DropDelay::DelayedDrops>()); }
};

// Changes nothing: a runner's categories are those of its loadout from the start.
struct EnsureLoadout {
    static constexpr auto Fields() { return FieldList(); }
};

// When the other rules leave nothing: the first of these that the runner has a powerup for.
struct BackupCategory {
    std::vector<PowerupCategory> Priority;
    static constexpr auto Fields() { return FieldList(Field<&BackupCategory::Priority>()); }
};

// In the order in which they apply. An absent rule isn't used.
struct DropRules {
    std::optional<Qelm::DropRepeatPrevention> DropRepeatPrevention;
    std::optional<Qelm::LeaderEqualizer> LeaderEqualizer;
    std::optional<Qelm::LeadingGroupEqualizing> LeadingGroupEqualizing;
    std::optional<Qelm::DropCooldown> DropCooldown;
    std::optional<Qelm::DropDelay> DropDelay;
    std::optional<Qelm::EnsureLoadout> EnsureLoadout;
    std::optional<Qelm::BackupCategory> BackupCategory;

    static constexpr auto Fields() {
        return FieldList(Field<&DropRules::DropRepeatPrevention>(), Field<&DropRules::LeaderEqualizer>(),
                         Field<&DropRules::LeadingGroupEqualizing>(), Field<&DropRules::DropCooldown>(),
                         Field<&DropRules::DropDelay>(), Field<&DropRules::EnsureLoadout>(),
                         Field<&DropRules::BackupCategory>());
    }
};

struct DropTableConfig {
    DropTableSet DropTable2v2;
    DropTableSet DropTable4vs;  // every other mode
    DropRules Rules;
    int CatchUpPowerup = 0;       // what the category CatchUp gives
    NOX::Fixed CatchUpThreshold;  // the last runner, this far behind the next, rolls on the CatchUpTable
    NOX::Fixed FarAheadThreshold;
    NOX::Fixed FarBehindThreshold;

    static constexpr auto Fields() {
        using Self = DropTableConfig;
        return FieldList(Field<&Self::DropTable2v2>(), Field<&Self::DropTable4vs>(), Field<&Self::Rules>(),
                         Field<&Self::CatchUpPowerup>(), Field<&Self::CatchUpThreshold>(),
                         Field<&Self::FarAheadThreshold>(), Field<&Self::FarBehindThreshold>());
    }
};

}  // namespace Vantrell::Qelm
