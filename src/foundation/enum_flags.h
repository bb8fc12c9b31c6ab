// Takes flag values apart into the members of their enumeration. Such an enumeration lists its members beside its
// definition, in any order:
//   enum class Action { None = 0, Fade = 1, Scale = 2 };
//   constexpr auto DeclaredValues(Action) { return std::array{Action::None, Action::Fade, Action::Scale}; }
#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <cstdint>
#include <type_traits>
#include <vector>

#include "foundation/services/chance.h"

namespace Vantrell::Utils::Extensions {

// Read in the enumeration's own width, so that the highest flag of a signed one is a single bit too.
template <class Enum>
constexpr uint64_t FlagBits(Enum value) {
    return static_cast<std::make_unsigned_t<Enum>>(value);
}

// Whether the flag has no bit outside the value.
template <class Enum>
constexpr bool HasFlag(Enum value, Enum flag) {
    return (FlagBits(flag) & ~FlagBits(value)) == 0;
}

// Those of the ascending values that make up the value. A combined one is taken instead of the single flags in it.
// Nothing when some flag of the value is in no member.
template <class Enum>
std::vector<Enum> GetFlags(Enum value, const std::vector<Enum>& values) {
    uint64_t bits = FlagBits(value);
    if (bits == 0) {
        const bool hasZero = !values.empty() && FlagBits(values.front()) == 0;
        return hasZero ? std::vector{values.front()} : std::vector<Enum>();
    }
    std::vector<Enum> flags;
    for (size_t index = values.size(); index-- > 0;) {
        const uint64_t member = FlagBits(values[index]);
        if (index == 0 && member == 0) break;
        if ((bits & member) != member) continue;
        flags.push_back(values[index]);
        bits -= member;
    }
    if (bits != 0) return {};
    std::reverse(flags.begin(), flags.end());
    return flags;
}

// All members of the enumeration, ascending.
template <class Enum>
std::vector<Enum> GetValues() {
    const auto declared = DeclaredValues(Enum());
    std::vector<Enum> values(declared.begin(), declared.end());
    std::sort(values.begin(), values.end(), [](Enum a, Enum b) { return FlagBits(a) < FlagBits(b); });
    return values;
}

// Those that are a single flag.
template <class Enum>
std::vector<Enum> GetFlagValues() {
    std::vector<Enum> values = GetValues<Enum>();
    std::erase_if(values, [](Enum value) { return !std::has_single_bit(FlagBits(value)); });
    return values;
}

template <class Enum>
std::vector<Enum> GetFlags(Enum value) {
    return GetFlags(value, GetValues<Enum>());
}

template <class Enum>
std::vector<Enum> GetIndividualFlags(Enum value) {
    return GetFlags(value, GetFlagValues<Enum>());
}

}  // namespace Vantrell::Utils::Extensions

namespace Vantrell::Utils {

template <class T>
struct Enum {
    static int GetCount() { return static_cast<int>(DeclaredValues(T()).size()); }
    // One of the ascending members, but none of the first so many.
    static T GetRandom(int valueMin = 0) {
        return Extensions::GetValues<T>().at(valueMin + Current<Chance>().Next(GetCount() - valueMin));
    }
};

}  // namespace Vantrell::Utils
