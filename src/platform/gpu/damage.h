// Finds where a frame differs from the one before, without drawing it. The picture is cut into tiles, and each tile
// gets the fingerprint of all that would be painted on it. Nobody has to tell of changes, so none can be forgotten.
#pragma once

#include <algorithm>
#include <vector>

#include "platform/gpu/fingerprint.h"

namespace Vantrell {

// Right and Top are the first that lie outside.
struct PixelArea {
    int Left = 0, Bottom = 0, Right = 0, Top = 0;

    bool IsEmpty() const { return Left >= Right || Bottom >= Top; }
    int GetCount() const { return IsEmpty() ? 0 : (Right - Left) * (Top - Bottom); }
    bool Contains(PixelArea other) const { return (*this & other) == other; }

    bool operator==(const PixelArea&) const = default;
    friend PixelArea operator&(PixelArea a, PixelArea b) {
        return {std::max(a.Left, b.Left), std::max(a.Bottom, b.Bottom), std::min(a.Right, b.Right),
                std::min(a.Top, b.Top)};
    }
    friend PixelArea operator|(PixelArea a, PixelArea b) {
        return {std::min(a.Left, b.Left), std::min(a.Bottom, b.Bottom), std::max(a.Right, b.Right),
                std::max(a.Top, b.Top)};
    }
};

class Damage {
public:
    void BeginFrame(int width, int height);
    // In the order of painting. What is opaque and fills its area hides all that came before.
    void Note(PixelArea area, Fingerprint content, bool hides);
    std::vector<PixelArea> FindChanged() const;  // a few areas, which hold all that differs from the frame before
    void Forget() { _tiles.clear(); }            // in the next frame everything differs

private:
    PixelArea GetTile(int column, int row) const;

    PixelArea _whole;
    int _columns = 0;
    std::vector<Fingerprint> _tiles, _before;
};

}  // namespace Vantrell
