/*
 * Compares two frames tile by tile through their fingerprints and gathers the tiles that differ
 * into a few boxes. BeginFrame has to come first, as it sizes the grid that Note writes to and
 * keeps the last one for the comparison. Note then adds what is painted, in order, and FindChanged
 * compares the two grids at the end.
 */
#include "platform/gpu/damage.h"

namespace Vantrell {

namespace {

constexpr int tileSize = 32;
constexpr size_t mostChangedAreas = 12;  // each costs its own draw calls

int TilesFor(int pixels) { return (pixels + tileSize - 1) / tileSize; }

// Joins it with the areas that it touches, where that takes in little that hasn't changed.
void AddChanged(std::vector<PixelArea>& areas, PixelArea added) {
    // The pixels that a joined box takes in beyond the two, negative where they overlap enough.
    // Two full tiles side by side give 2048 - 1024 - 1024 = 0.
    const auto waste = [&](PixelArea other) {
        return (added | other).GetCount() - added.GetCount() - other.GetCount();
    };
    while (!areas.empty()) {
        const auto nearest = std::ranges::min_element(areas, {}, waste);
        // With twelve areas the nearest is joined at any price, so the list stays within that
        // number. A joined box has grown and may now be near others, hence the loop.
        if (waste(*nearest) > 4 * tileSize * tileSize && areas.size() < mostChangedAreas) break;
        added = added | *nearest;
        areas.erase(nearest);
    }
    areas.push_back(added);
}

}  // namespace

void Damage::BeginFrame(int width, int height) {
    const PixelArea whole{0, 0, width, height};
    // The emptied grid becomes the one before, and its size then makes FindChanged give the whole
    // picture.
    if (whole != _whole) Forget();
    _whole = whole;
    _columns = TilesFor(width);
    _before.swap(_tiles);
    _tiles.assign(size_t(_columns) * TilesFor(height), {});
}

PixelArea Damage::GetTile(int column, int row) const {
    return _whole & PixelArea{column * tileSize, row * tileSize, (column + 1) * tileSize, (row + 1) * tileSize};
}

void Damage::Note(PixelArea area, Fingerprint content, bool hides) {
    area = area & _whole;
    if (area.IsEmpty()) return;
    for (int row = area.Bottom / tileSize; row < TilesFor(area.Top); ++row) {
        for (int column = area.Left / tileSize; column < TilesFor(area.Right); ++column) {
            Fingerprint& tile = _tiles[row * _columns + column];
            if (hides && area.Contains(GetTile(column, row))) tile = {};
            tile.Add(content);
        }
    }
}

std::vector<PixelArea> Damage::FindChanged() const {
    if (_before.size() != _tiles.size()) return {_whole};
    std::vector<PixelArea> areas;
    for (int row = 0; row < TilesFor(_whole.Top); ++row) {
        const auto differs = [&](int column) {
            return _tiles[row * _columns + column] != _before[row * _columns + column];
        };
        for (int column = 0; column < _columns; ++column) {
            if (!differs(column)) continue;
            const PixelArea first = GetTile(column, row);
            while (column + 1 < _columns && differs(column + 1)) ++column;
            AddChanged(areas, first | GetTile(column, row));
        }
    }
    int pixels = 0;
    for (const PixelArea area : areas) pixels += area.GetCount();
    return pixels < _whole.GetCount() ? areas : std::vector{_whole};
}

}  // namespace Vantrell
