// Searches, iteration and random picks for everything that has an order: vectors, arrays, spans, observable lists.
// Every search starts at the end, so it finds the last match.
#pragma once

#include <algorithm>
#include <functional>
#include <iterator>
#include <optional>
#include <ranges>
#include <type_traits>
#include <utility>
#include <vector>

#include "foundation/collections/given.h"
#include "foundation/services/chance.h"

namespace Vantrell::Utils::Extensions {

template <class T>
concept List = std::ranges::random_access_range<T>;

// A list or a pointer to one, but no temporary whose elements are gone after the call.
template <class T>
concept LastingList = std::ranges::borrowed_range<T> || std::is_pointer_v<std::remove_cvref_t<T>>;

bool Contains(const std::ranges::forward_range auto& sequence, const auto& value) {
    const auto end = std::ranges::end(sequence);
    return std::find(std::ranges::begin(sequence), end, value) != end;
}

// The index of the last match, or else -1.
int FindIndex(const List auto& list, auto&& matches) {
    const auto first = std::ranges::begin(list);
    for (int index = static_cast<int>(std::ranges::distance(list)); index-- > 0;) {
        if (std::invoke(matches, first[index])) return index;
    }
    return -1;
}

// Nothing also for an absent list or predicate.
std::optional<int> TryFindIndex(const auto& list, auto&& matches) {
    const auto* given = Given(list);
    const int index = given && IsGiven(matches) ? FindIndex(*given, matches) : -1;
    return index < 0 ? std::nullopt : std::optional(index);
}

// A copy of the last match, or else the default value of its type.
template <List L>
auto Find(const L& list, auto&& matches) {
    using Element = std::ranges::range_value_t<const L>;
    const int index = FindIndex(list, matches);
    return index < 0 ? Element() : Element(std::ranges::begin(list)[index]);
}

// The last match where it lies in the list; null when there is none, also for an absent list or predicate.
auto TryFind(LastingList auto&& list, auto&& matches) {
    auto* given = Given(list);
    const auto index = TryFindIndex(given, matches);
    return index ? &std::ranges::begin(*given)[*index] : nullptr;
}

// Calls the action, if there is one, with each element; those of a map are its pairs of key and value.
template <std::ranges::input_range Sequence>
Sequence&& ForEach(Sequence&& sequence, auto&& action) {
    if (IsGiven(action)) {
        for (auto&& element : sequence) std::invoke(action, element);
    }
    return std::forward<Sequence>(sequence);
}

// Whether source holds every element of other. A value that other holds twice makes it false, whatever source holds.
bool ContainsAll(const std::ranges::forward_range auto& source, const std::ranges::forward_range auto& other) {
    const auto first = std::ranges::begin(other);
    for (auto element = first; element != std::ranges::end(other); ++element) {
        const bool isRepeated = std::find(first, element, *element) != element;
        if (isRepeated || !Contains(source, *element)) return false;
    }
    return true;
}

// One of the elements from the offset on, or the default value of their type when there is none.
auto GetRandom(const auto& list, int offset = 0) {
    const auto* given = Given(list);
    using Element = std::ranges::range_value_t<decltype(*given)>;
    const auto count = given ? std::ranges::distance(*given) - offset : 0;
    if (offset < 0 || count <= 0) return Element();
    return Element(std::ranges::begin(*given)[offset + Current<Chance>().Next(static_cast<int>(count))]);
}

// The elements in random order. Nothing, rather than an empty list, when there are none.
auto Shuffle(const auto& list) {
    const auto* given = Given(list);
    using Elements = std::vector<std::ranges::range_value_t<decltype(*given)>>;
    if (!given || std::ranges::empty(*given)) return std::optional<Elements>();

    Elements remaining(std::ranges::begin(*given), std::ranges::end(*given));
    Elements shuffled;
    while (!remaining.empty()) {
        const auto picked = remaining.begin() + Current<Chance>().Next(static_cast<int>(remaining.size()));
        shuffled.push_back(std::move(*picked));
        remaining.erase(picked);
    }
    return std::optional(std::move(shuffled));
}

}  // namespace Vantrell::Utils::Extensions
