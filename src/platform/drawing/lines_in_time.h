// Finds how many lines of pixels a machine without a graphics card can paint before the next frame is due.
#pragma once

#include <array>
#include <climits>
#include <cstddef>

namespace Vantrell {

class LinesInTime {
public:
    // After each frame: the share of its time that it took, and the lines that the window has.
    void Note(float share, int windowLines);
    int Get() const { return _lines; }
    void DareMore() { _tooMany = INT_MAX; }  // what was too slow once may have been so for another reason

private:
    static constexpr int FewestLines = 480;

    int _windowLines = 0;
    int _lines = 0;
    int _tooMany = 0;  // were once too slow; trying them again and again would make the picture flicker
    std::array<float, 15> _shares{};
    size_t _count = 0;
};

}  // namespace Vantrell
