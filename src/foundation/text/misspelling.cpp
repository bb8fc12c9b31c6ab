/*
 * Finds the known name that is the fewest slips away from a written one. The slips are counted in
 * a table over the letters of both names, of which three rows are kept at a time.
 */
#include "foundation/text/misspelling.h"

#include <algorithm>
#include <cctype>
#include <numeric>

namespace Vantrell {

namespace {

// How many letters have to be added, dropped, replaced or swapped with a neighbour. Their case doesn't count.
size_t CountSlips(std::string_view a, std::string_view b) {
    const auto same = [&](size_t i, size_t j) {
        return std::tolower(static_cast<unsigned char>(a[i - 1])) == std::tolower(static_cast<unsigned char>(b[j - 1]));
    };
    std::vector<size_t> row(b.size() + 1), last(row), beforeLast(row);
    std::iota(row.begin(), row.end(), 0);
    for (size_t i = 1; i <= a.size(); ++i) {
        // The two swaps move the rows on without copying. What row then holds is stale and gets
        // overwritten below.
        beforeLast.swap(last);
        last.swap(row);
        row[0] = i;
        for (size_t j = 1; j <= b.size(); ++j) {
            row[j] = std::min({last[j] + 1, row[j - 1] + 1, last[j - 1] + !same(i, j)});
            // Swapped neighbours, as in Cetner for Center, cost one slip instead of two.
            if (i > 1 && j > 1 && same(i, j - 1) && same(i - 1, j)) row[j] = std::min(row[j], beforeLast[j - 2] + 1);
        }
    }
    return row.back();
}

}  // namespace

std::string DidYouMean(std::string_view written, std::span<const std::string> known) {
    const std::string* nearest = nullptr;
    // Slips have to stay below this: one is allowed under 6 bytes, two from there on. Each hit
    // lowers it, so of equally near names the first stays.
    size_t tooMany = written.size() < 6 ? 2 : 3;
    for (const std::string& name : known) {
        const size_t slips = CountSlips(written, name);
        if (slips >= tooMany) continue;
        tooMany = slips;
        nearest = &name;
    }
    return nearest ? "; did you mean " + *nearest + '?' : "";
}

}  // namespace Vantrell
