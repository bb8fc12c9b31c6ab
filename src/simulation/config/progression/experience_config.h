// The experience that each account level asks for.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/json/fields.h"

namespace Vantrell::Qelm {

struct ExperienceConfig {
    // From level 1 on. Beyond the table, each level asks for a little more than the one before.
    int GetXpRequiredToLevel(int level) const {
        const int known = static_cast<int>(_experienceRequirements.size());
        if (known == 0) return _baseExperiencePerLevel;
        if (level <= known) return _experienceRequirements[level < 1 ? 0 : level - 1];
        const int64_t required = _experienceRequirements.back() + int64_t{_experienceIncrement} * (level - known);
        return static_cast<int>(required < INT32_MAX ? required : INT32_MAX);
    }

    static constexpr auto Fields() {
        return FieldList(Field("baseExperiencePerLevel", &ExperienceConfig::_baseExperiencePerLevel),
                         Field("experienceIncrement", &ExperienceConfig::_experienceIncrement),
                         Field("experienceRequirements", &ExperienceConfig::_experienceRequirements));
    }

private:
    int _baseExperiencePerLevel = 0;
    int _experienceIncrement = 0;
    std::vector<int> _experienceRequirements;
};

}  // namespace Vantrell::Qelm
