#include "platform/art/texel_atlas.h"

#include <algorithm>

#include "platform/frame/world.h"

namespace Vantrell {

namespace {

constexpr int largestOnPage = TexelAtlas::PageSize / 3;
constexpr size_t largeOnesKept = 4;

// With the outermost texels doubled, so that filtering at the edge doesn't reach the neighbours.
template <class Texel>
std::vector<Texel> WithRim(const std::vector<Texel>& texels, int width, int height) {
    std::vector<Texel> rimmed;
    for (int y = -1; y <= height && !texels.empty(); ++y) {
        const auto row = texels.begin() + std::clamp(y, 0, height - 1) * width;
        rimmed.push_back(row[0]);
        rimmed.insert(rimmed.end(), row, row + width);
        rimmed.push_back(row[width - 1]);
    }
    return rimmed;
}

class Atlases final : public FrameSystem {
public:
    static const FrameSystemType<Atlases> Type;
    void Run(FrameStage) override {}

    TexelAtlas Colors{Surface::Content::Colors}, Distances{Surface::Content::Distances};
};
const FrameSystemType<Atlases> Atlases::Type({});

}  // namespace

TexelAtlas& GetColorAtlas() { return Current<World>().Get<Atlases>().Colors; }
TexelAtlas& GetDistanceAtlas() { return Current<World>().Get<Atlases>().Distances; }

SurfaceRegion TexelAtlas::Get(const std::string& key, const std::function<Texels()>& make) {
    if (const auto known = _known.find(key); known != _known.end()) {
        if (auto surface = known->second.surface.lock()) return {std::move(surface), known->second.uv};
    }
    Texels texels = make();
    SurfaceRegion region;
    if (std::max(texels.Width, texels.Height) > largestOnPage) {
        region.Surface = std::make_shared<Surface>(Surface{texels.Width, texels.Height, _content});
        region.Surface->Waiting.push_back({0, 0, std::move(texels)});
        _lastLarge.push_back(region.Surface);
        if (_lastLarge.size() > largeOnesKept) _lastLarge.pop_front();
    } else {
        region = Add(texels);
    }
    _known[key] = {region.Surface, region.Uv};
    return region;
}

SurfaceRegion TexelAtlas::Add(const Texels& texels) {
    const int width = texels.Width + 2, height = texels.Height + 2;
    Shelf* shelf = _page ? FindRoom(width, height) : nullptr;
    if (!shelf) {
        _page = std::make_shared<Surface>(Surface{PageSize, PageSize, _content});
        _shelves.clear();
        std::erase_if(_known, [](const auto& known) { return known.second.surface.expired(); });
        shelf = FindRoom(width, height);
    }
    const int x = std::exchange(shelf->used, shelf->used + width);
    _page->Waiting.push_back({x,
                              shelf->y,
                              {width, height, WithRim(texels.Colors, texels.Width, texels.Height),
                               WithRim(texels.Distances, texels.Width, texels.Height)}});
    const auto fraction = [](int across, int up) { return Vector2(float(across), float(up)) * (1.0f / PageSize); };
    return {_page, {fraction(x + 1, shelf->y + 1), fraction(texels.Width, texels.Height)}};
}

TexelAtlas::Shelf* TexelAtlas::FindRoom(int width, int height) {
    for (Shelf& shelf : _shelves) {
        const bool suits = shelf.height >= height && shelf.height <= height * 5 / 4 + 8;
        if (suits && shelf.used + width <= PageSize) return &shelf;
    }
    const int top = _shelves.empty() ? 0 : _shelves.back().y + _shelves.back().height;
    const int rounded = (height + 7) / 8 * 8;
    if (top + rounded > PageSize) return nullptr;
    _shelves.push_back({top, rounded, 0});
    return &_shelves.back();
}

}  // namespace Vantrell
