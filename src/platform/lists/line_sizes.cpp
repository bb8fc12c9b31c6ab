/*
 * Keeps the lengths of lines and derives their starts from them on demand. Changes that move lines
 * empty _starts, and the next question adds them up again.
 */
#include "platform/lists/line_sizes.h"

#include <algorithm>
#include <utility>

namespace Vantrell {

void LineSizes::Reset(int count) {
    _sizes.assign(count, Unknown);
    _starts.clear();
}

void LineSizes::Insert(int line, int count) {
    _sizes.insert(_sizes.begin() + line, count, Unknown);
    _starts.clear();
}

void LineSizes::Remove(int line, int count) {
    _sizes.erase(_sizes.begin() + line, _sizes.begin() + line + count);
    _starts.clear();
}

void LineSizes::SetSpacing(float spacing) {
    if (std::exchange(_spacing, spacing) != spacing) _starts.clear();
}

void LineSizes::SetSize(int line, float size) {
    size = std::max(size, 0.0f);
    // Compared before the estimate is set: a line that measures just as estimated keeps the starts
    // valid.
    if (size != GetSize(line)) _starts.clear();
    if (!HasEstimate()) _estimate = size;
    _sizes[line] = size;
}

const std::vector<double>& LineSizes::GetStarts() const {
    if (_starts.empty()) {
        _starts.push_back(0);
        // Makes one entry more than there are lines: sizes 10 and 20 with spacing 5 give 0, 15,
        // 40.
        for (int line = 0; line < GetCount(); ++line) _starts.push_back(_starts.back() + GetSize(line) + _spacing);
    }
    return _starts;
}

int LineSizes::FindLineAt(double place) const {
    const auto after = std::ranges::upper_bound(GetStarts(), place) - GetStarts().begin();
    return std::max(std::min(static_cast<int>(after), GetCount()) - 1, 0);
}

}  // namespace Vantrell
