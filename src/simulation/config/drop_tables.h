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
        return FieldList(Field("CloseDropTableByPositionIndex", &DropTableSet::CloseDropTableByPositionIndex),
                         Field("FarDropTableByPositionIndex", &DropTableSet::FarDropTableByPositionIndex),
                         Field("CatchUpTable", &DropTableSet::CatchUpTable));
    }
};

// No category too often in a row for one runner.
struct DropRepeatPrevention {
    struct Limit {
        PowerupCategory Category{};
        int MaxSuccessiveDrops = 0;
        static constexpr auto Fields() {
            return FieldList(Field("Category", &Limit::Category),
                             Field("MaxSuccessiveDrops", &Limit::MaxSuccessiveDrops));
        }
    };
    std::vector<Limit> SuccessiveDrops;
    static constexpr auto Fields() {
        return FieldList(Field("SuccessiveDrops", &DropRepeatPrevention::SuccessiveDrops));
    }
};

// When the leader has been far ahead for this long, the next rival at a box gets something against it.
struct LeaderEqualizer {
    int Frames = 0;
    bool RestrictToFarPlayers = false;
    PowerupCategory GuaranteedDrop{};
    static constexpr auto Fields() {
        return FieldList(Field("Frames", &LeaderEqualizer::Frames),
                         Field("RestrictToFarPlayers", &LeaderEqualizer::RestrictToFarPlayers),
                         Field("GuaranteedDrop", &LeaderEqualizer::GuaranteedDrop));
    }
};

// The same when the first two have been far ahead of the third.
struct LeadingGroupEqualizing {
    int Frames = 0;
    PowerupCategory GuaranteedDrop{};
    static constexpr auto Fields() {
        return FieldList(Field("Frames", &LeadingGroupEqualizing::Frames),
                         Field("GuaranteedDrop", &LeadingGroupEqualizing::GuaranteedDrop));
    }
};

// After a category has dropped for anybody, it rests.
struct DropCooldown {
    struct Entry {
        PowerupCategory Category{};  // from Aggressive to BlueShell
        int Cooldown = 0;
        static constexpr auto Fields() {
            return FieldList(Field("Category", &Entry::Category), Field("Cooldown", &Entry::Cooldown));
        }
    };
    std::vector<Entry> Cooldowns;
    static constexpr auto Fields() { return FieldList(Field("Cooldowns", &DropCooldown::Cooldowns)); }
};

// Some categories don't drop right after the start.
struct DropDelay {
    struct Entry {
        PowerupCategory Category{};
        int Delay = 0;
        static constexpr auto Fields() {
            return FieldList(Field("Category", &Entry::Category), Field("Delay", &Entry::Delay));
        }
    };
    std::vector<Entry> DelayedDrops;
    static constexpr auto Fields() { return FieldList(Field("DelayedDrops", &DropDelay::DelayedDrops)); }
};

// Changes nothing: a runner's categories are those of its loadout from the start.
struct EnsureLoadout {
    static constexpr auto Fields() { return FieldList(); }
};

// When the other rules leave nothing: the first of these that the runner has a powerup for.
struct BackupCategory {
    std::vector<PowerupCategory> Priority;
    static constexpr auto Fields() { return FieldList(Field("Priority", &BackupCategory::Priority)); }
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
        return FieldList(Field("DropRepeatPrevention", &DropRules::DropRepeatPrevention),
                         Field("LeaderEqualizer", &DropRules::LeaderEqualizer),
                         Field("LeadingGroupEqualizing", &DropRules::LeadingGroupEqualizing),
                         Field("DropCooldown", &DropRules::DropCooldown), Field("DropDelay", &DropRules::DropDelay),
                         Field("EnsureLoadout", &DropRules::EnsureLoadout),
                         Field("BackupCategory", &DropRules::BackupCategory));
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
        return FieldList(Field("DropTable2v2", &Self::DropTable2v2), Field("DropTable4vs", &Self::DropTable4vs),
                         Field("Rules", &Self::Rules), Field("CatchUpPowerup", &Self::CatchUpPowerup),
                         Field("CatchUpThreshold", &Self::CatchUpThreshold),
                         Field("FarAheadThreshold", &Self::FarAheadThreshold),
                         Field("FarBehindThreshold", &Self::FarBehindThreshold));
    }
};

}  // namespace Vantrell::Qelm
