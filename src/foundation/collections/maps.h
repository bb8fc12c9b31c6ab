// Helpers for everything that maps keys to values, sorted by key or in the order of insertion.
#pragma once

#include <cstdint>
#include <functional>
#include <stdexcept>
#include <type_traits>

#include "foundation/collections/given.h"

namespace Vantrell::Utils::Extensions {

void ForEachValue(auto& map, auto&& action) {
    if (!IsGiven(action)) return;
    for (auto&& entry : map) std::invoke(action, entry.second);
}

// Adds all entries of another map, whose values may be of another type that converts, and calls the action, if there is
// one, before each. Throws at the first key that the map holds already; what was added before stays.
// Does nothing when either map is absent.
void AddRange(auto&& map, const auto& items, auto&& action) {
    auto* target = Given(map);
    const auto* source = Given(items);
    if (!target || !source) return;
    for (const auto& [key, value] : *source) {
        if (IsGiven(action)) std::invoke(action, key, value);
        if (!target->emplace(key, value).second)
            throw std::invalid_argument("AddRange: the map holds this key already");
    }
}

void AddRange(auto&& map, const auto& items) {
    AddRange(map, items, [](const auto&, const auto&) {});
}

// The default value counts only for an absent map; a missing key gives zero, or whatever is empty for the value's type.
auto GetOrDefault(const auto& map, const auto& key, const auto& defaultValue) {
    const auto* given = Given(map);
    using Value = std::remove_cvref_t<decltype(given->begin()->second)>;
    if (!given) return Value(defaultValue);
    const auto found = given->find(key);
    return found == given->end() ? Value() : found->second;
}

// Products that don't fit into 32 bits wrap around.
template <class Map>
Map MultipliedValueDict(const Map& map, int32_t amount) {
    Map multiplied;
    for (const auto& [key, value] : map) multiplied.emplace(key, static_cast<int32_t>(int64_t{value} * amount));
    return multiplied;
}

}  // namespace Vantrell::Utils::Extensions
