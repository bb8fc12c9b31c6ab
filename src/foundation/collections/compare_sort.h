// Sorts by a comparison that is no strict order, as those that servers and screens have agreed on often are: equal
// items may both come first, and an unknown item may equal all others. The standard sorts may then leave their range.
#pragma once

#include <utility>
#include <vector>

namespace Vantrell::Utils::Extensions {

// An item moves forward only past those for which compare(other, item) is above 0. For short lists: it takes n² steps.
template <class T>
void SortByComparison(std::vector<T>& items, auto&& compare) {
    for (size_t next = 1; next < items.size(); ++next) {
        for (size_t at = next; at > 0 && compare(items[at - 1], items[at]) > 0; --at)
            std::swap(items[at - 1], items[at]);
    }
}

}  // namespace Vantrell::Utils::Extensions
