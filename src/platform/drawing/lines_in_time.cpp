/*
 * Steers the number of lines by the median share of 15 frames: above 0.9 it drops, below 0.55 it
 * rises, and in between it rests.
 */
#include "platform/drawing/lines_in_time.h"

#include <algorithm>
#include <cmath>

namespace Vantrell {

void LinesInTime::Note(float share, int windowLines) {
    if (windowLines != _windowLines) {
        _windowLines = _lines = windowLines;
        DareMore();
        _count = 0;
    }
    _shares[_count++] = share;
    if (_count < _shares.size()) return;
    _count = 0;
    // The median, since a single frame that loads something says nothing about painting.
    const auto middle = _shares.begin() + _shares.size() / 2;
    std::nth_element(_shares.begin(), middle, _shares.end());
    constexpr float slow = 0.9f, wanted = 0.75f, quick = 0.55f;
    if (*middle > slow) {
        _tooMany = _lines;
        // Width shrinks along with the lines, so the work goes with their square: at a share of 1,
        // 1080 lines become 1080 * sqrt(0.75), about 935.
        _lines = std::max(static_cast<int>(_lines * std::sqrt(wanted / *middle)), std::min(FewestLines, windowLines));
    } else if (*middle < quick) {
        const int more = std::min(_lines * 9 / 8, windowLines);
        // Grows by an eighth, 720 to 810, but stays below a count that was too slow.
        if (more < _tooMany) _lines = more;
    }
}

}  // namespace Vantrell
