#include "platform/art/texel_atlas.h"

#include <algorithm>
#include <atomic>
#include <thread>

#include "platform/frame/world.h"

namespace Vantrell {

namespace {

constexpr int pageWidth = 2048, largestOnPage = pageWidth / 3;
// A new page holds a frame up while the driver finds memory for it, so each takes no more than 8 MB.
constexpr int GetPageHeight(Surface::Content content) {
    return content == Surface::Content::Colors ? pageWidth / 2 : pageWidth;
}

constexpr size_t largeOnesKept = 2;
constexpr int texelsWorthAHelper = 100 * 100;
constexpr int mostTexelsOfABand = 300 * 300;  // each thread keeps the memory that it once needed

// With the outermost texels doubled, so that filtering at the edge doesn't reach the neighbours.
template <class Texel>
std::vector<Texel> WithRim(const std::vector<Texel>& texels, int width, int height, bool isLowest, bool isHighest) {
    std::vector<Texel> rimmed;
    for (int y = isLowest ? -1 : 0; y < height + int(isHighest) && !texels.empty(); ++y) {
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

void MakeWaitingTexels() {
    GetColorAtlas().MakeWaiting();
    GetDistanceAtlas().MakeWaiting();
}

SurfaceRegion GetDistances(const std::string& key, Outline outline, int width, int height, float reach) {
    const auto make = [=, outline = std::move(outline)](int first, int count) -> Texels {
        return {width, count, {}, outline.Moved({1, 1}, {0, -float(first)}).GetDistancesToArea(width, count, reach)};
    };
    return GetDistanceAtlas().GetLater(key, width, height, make);
}

SurfaceRegion TexelAtlas::Get(const std::string& key, const std::function<Texels()>& make) {
    if (const auto known = Find(key)) return *known;
    Texels texels = make();
    const Place place = Reserve(key, texels.Width, texels.Height);
    place.region.Surface->Waiting.push_back(MakePatch(place, std::move(texels), 0, true));
    return place.region;
}

SurfaceRegion TexelAtlas::GetLater(const std::string& key, int width, int height, MakeRows make) {
    if (const auto known = Find(key)) return *known;
    _waiting.push_back({Reserve(key, width, height), width, height, std::move(make)});
    return _waiting.back().place.region;
}

void TexelAtlas::MakeWaiting() {
    if (_waiting.empty()) return;
    struct Band {
        const Order* of;
        int first, count;  // rows
        Surface::Patch made{};
    };
    const std::vector<Order> orders = std::exchange(_waiting, {});
    std::vector<Band> bands;
    int texels = 0;
    for (const Order& order : orders) {
        texels += order.width * order.height;
        const int rows = std::max(mostTexelsOfABand / order.width, 1);
        for (int row = 0; row < order.height; row += rows)
            bands.push_back({&order, row, std::min(rows, order.height - row)});
    }
    std::atomic<size_t> next = 0;
    const auto work = [&] {
        for (size_t i = next++; i < bands.size(); i = next++) {
            auto& [order, first, count, made] = bands[i];
            made = MakePatch(order->place, order->make(first, count), first, first + count == order->height);
        }
    };
    {
        const int most = static_cast<int>(std::min<size_t>(std::thread::hardware_concurrency(), bands.size())) - 1;
        std::vector<std::jthread> helpers;
        for (int i = 0; i < std::min(most, texels / texelsWorthAHelper); ++i) helpers.emplace_back(work);
        work();
    }
    for (Band& band : bands) band.of->place.region.Surface->Waiting.push_back(std::move(band.made));
}

std::optional<SurfaceRegion> TexelAtlas::Find(const std::string& key) const {
    const auto known = _known.find(key);
    auto surface = known == _known.end() ? nullptr : known->second.surface.lock();
    return surface ? std::optional(SurfaceRegion{std::move(surface), known->second.uv}) : std::nullopt;
}

TexelAtlas::Place TexelAtlas::Reserve(const std::string& key, int width, int height) {
    Place place;
    if (std::max(width, height) > largestOnPage) {
        place.region.Surface = std::make_shared<Surface>(Surface{width, height, _content});
        _lastLarge.push_back(place.region.Surface);
        if (_lastLarge.size() > largeOnesKept) _lastLarge.pop_front();
    } else {
        place = ReserveOnPage(width, height);
    }
    _known[key] = {place.region.Surface, place.region.Uv};
    return place;
}

TexelAtlas::Place TexelAtlas::ReserveOnPage(int width, int height) {
    const int rimmed = width + 2;
    std::erase_if(_pages, [](const Page& page) { return page.surface.expired(); });
    Shelf* shelf = nullptr;
    auto page = _pages.rbegin();
    while (page != _pages.rend() && !(shelf = FindRoom(*page, rimmed, height + 2))) ++page;
    std::shared_ptr<Surface> surface;
    if (shelf) {
        surface = page->surface.lock();
    } else {
        surface = _newest = std::make_shared<Surface>(Surface{pageWidth, GetPageHeight(_content), _content});
        std::erase_if(_known, [](const auto& known) { return known.second.surface.expired(); });
        shelf = FindRoom(_pages.emplace_back(Page{surface, {}}), rimmed, height + 2);
    }
    const int x = std::exchange(shelf->used, shelf->used + rimmed);
    const auto fraction = [this](int across, int up) {
        return Vector2(float(across) / pageWidth, float(up) / GetPageHeight(_content));
    };
    return {{std::move(surface), {fraction(x + 1, shelf->y + 1), fraction(width, height)}}, x, shelf->y, true};
}

Surface::Patch TexelAtlas::MakePatch(const Place& place, Texels texels, int firstRow, bool isHighest) {
    if (!place.hasNeighbours) return {place.x, place.y + firstRow, std::move(texels)};
    const auto& [width, height, colors, distances] = texels;
    const bool isLowest = firstRow == 0;
    return {place.x,
            place.y + firstRow + int(!isLowest),
            {width + 2, height + int(isLowest) + int(isHighest), WithRim(colors, width, height, isLowest, isHighest),
             WithRim(distances, width, height, isLowest, isHighest)}};
}

// A shelf of about that height, else a new one, else the lowest that is high enough.
TexelAtlas::Shelf* TexelAtlas::FindRoom(Page& page, int width, int height) const {
    Shelf* lowest = nullptr;
    for (Shelf& shelf : page.shelves) {
        const bool hasRoom = shelf.height >= height && shelf.used + width <= pageWidth;
        if (hasRoom && (!lowest || shelf.height < lowest->height)) lowest = &shelf;
    }
    if (lowest && lowest->height <= height * 5 / 4 + 8) return lowest;
    const int top = page.shelves.empty() ? 0 : page.shelves.back().y + page.shelves.back().height;
    const int rounded = (height + 7) / 8 * 8;
    if (top + rounded > GetPageHeight(_content)) return lowest;
    return &page.shelves.emplace_back(Shelf{top, rounded, 0});
}

}  // namespace Vantrell
