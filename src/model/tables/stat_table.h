// A figure for each step or level of an upgrade, written as a list in their order.
#pragma once

#include <array>

#include "engine/vectors.h"
#include "simulation/config/avatar_config.h"

namespace Vantrell::Game {

enum class UpgradeLevel { Level_1, Level_2, Level_3, Level_4, Level_5, Level_6, Level_7, Level_8, Level_9, Level_10 };

template <auto LastKey>
struct StatTable {
    static constexpr size_t StepCount = static_cast<size_t>(LastKey) + 1;

    float Get(decltype(LastKey) key) const { return Values.at(static_cast<size_t>(key)); }

    std::array<float, StepCount> Values{};

    static constexpr auto Fields() { return FieldList(Field<&StatTable::Values>()); }
};

using BaseStatTable = StatTable<Qelm::UpgradeStep::Step_9>;

// Each level adds its percentage of the base value, not of the level before. The results are by level.
struct UpgradeTable : StatTable<UpgradeLevel::Level_10> {
    template <class T>
    using ByLevel = std::array<T, StepCount>;

    ByLevel<float> Apply_Accumulative(float baseValue) const {
        return Accumulate(baseValue, [&](float share) { return share * baseValue; });
    }
    ByLevel<int> Apply_Accumulative(int baseValue) const {
        const ByLevel<float> exact = Apply_Accumulative(static_cast<float>(baseValue));
        ByLevel<int> whole;
        for (size_t level = 0; level < StepCount; ++level) whole[level] = static_cast<int>(exact[level]);
        return whole;
    }
    ByLevel<NOX::Fixed> Apply_Accumulative_Fixed(NOX::Fixed baseValue) const {
        return Accumulate(baseValue, [&](float share) { return baseValue * NOX::FixedMath::Create(share); });
    }
    ByLevel<NOX::Vector2D> Apply_Accumulative(NOX::Vector2D baseValue) const {
        return Accumulate(baseValue, [&](float share) { return baseValue * NOX::FixedMath::Create(share); });
    }

private:
    template <class T, class Gain>
    ByLevel<T> Accumulate(T value, Gain gainOfShare) const {
        ByLevel<T> results;
        for (size_t level = 0; level < StepCount; ++level) results[level] = value += gainOfShare(Values[level] / 100);
        return results;
    }
};

}  // namespace Vantrell::Game
