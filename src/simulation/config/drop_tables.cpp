/*
 * Picks a powerup category at random in proportion to its weight. Roll totals the weights of the
 * valid categories only, draws against that total and walks the same list until the running sum
 * passes the draw. An absent category differs from one of weight 0: Roll refuses the first and
 * accepts the second.
 */
#include "simulation/config/drop_tables.h"

#include <algorithm>
#include <climits>

#include "engine/random.h"

namespace Vantrell::Qelm {

using Core::Log::Loggers;

std::optional<int> DropTable::TryGet(PowerupCategory category) const {
    const auto entry = _weights.find(category);
    return entry == _weights.end() ? std::nullopt : std::optional(entry->second);
}

int64_t DropTable::Sum() const {
    int64_t sum = 0;
    for (const auto& [category, weight] : _weights) sum += weight;
    return sum;
}

std::optional<PowerupCategory> DropTable::Roll(std::span<const PowerupCategory> validCategories, int64_t seed) const {
    if (validCategories.empty()) {
        Loggers::Game.Error("A drop table can't be rolled without a valid category");
        return std::nullopt;
    }
    int64_t total = 0;
    for (const PowerupCategory category : validCategories) {
        const std::optional<int> weight = TryGet(category);
        if (!weight) {
            Loggers::Game.Error("The drop table has no weight for {0}", category);
            return std::nullopt;
        }
        total += *weight;
    }

    // A negative seed draws 0 or less.
    const int draw = NOX::NOXRandom::NextInt(static_cast<int>(std::min<int64_t>(total, INT_MAX)), seed);
    // With weights 5, 0 and 3, a draw of 4 gives the first category and 5 the third; the second
    // adds nothing to the sum.
    int64_t reached = 0;
    for (const PowerupCategory category : validCategories) {
        reached += (*this)[category];
        if (draw < reached) return category;
    }
    // Reached when no running sum exceeds the draw, as with a draw of 0 when all weights are 0.
    return validCategories.front();
}

// Shares are of the whole table, so they differ from the odds in Roll when that gets fewer
// categories.
std::string DropTable::ToString() const {
    const auto sum = static_cast<float>(Sum());
    std::string text;
    for (const auto& [category, weight] : _weights) {
        text +=
            Format("{0,-10} [{1}]: {2}%\n", category, weight, sum == 0 ? 0 : static_cast<float>(weight) / sum * 100);
    }
    return text;
}

}  // namespace Vantrell::Qelm
