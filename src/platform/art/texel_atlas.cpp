/*
 * Packs pictures onto shared pages and remembers by key where each one lies. Get makes the texels
 * at once, while GetLater reserves the place, hands out its region and queues the work for
 * MakeWaiting, which has to run before that region is drawn. Both leave their texels as patches in
 * the surface's Waiting list. A key holds its surface weakly, so a picture is known for as long as
 * a region, an order or the atlas keeps that surface alive, and is made again afterwards.
 */
#include "platform/art/texel_atlas.h"

#include <algorithm>
#include <atomic>
#include <thread>

#include "platform/frame/world.h"

namespace Vantrell {

namespace {

// Larger pages would be felt: a frame waits while the driver finds memory for one.
constexpr int pageWidth = 2048, pageHeight = 1024, columnWidth = 8, largestOnPage = pageWidth / 3;
constexpr size_t largeOnesKept = 2;
constexpr int texelsWorthAHelper = 100 * 100;
constexpr int mostTexelsOfABand = 300 * 300;  // each thread keeps the memory that it once needed

// With the outermost texels doubled, so that filtering at the edge doesn't reach the neighbours.
template <class Texel>
std::vector<Texel> WithRim(const std::vector<Texel>& texels, int width, int height, bool isLowest, bool isHighest) {
    // The clamped row number repeats the first and last row, so a whole picture of 3 by 2 becomes
    // 5 by 4. A band from the middle gets just the columns left and right. An empty vector stays
    // empty, since texels carry either colours or distances.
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
        // Moves the outline down by the rows below the band, as the grid that is measured begins
        // at Y = 0.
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
    // The bands point into this vector, so it must neither change nor go away before they are
    // done.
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
        // Each thread draws the next free index and writes to that band alone, so the counter is
        // all that they share.
        for (size_t i = next++; i < bands.size(); i = next++) {
            auto& [order, first, count, made] = bands[i];
            made = MakePatch(order->place, order->make(first, count), first, first + count == order->height);
        }
    };
    {
        // The calling thread works too, hence the one less. A picture of 300 by 900 has three
        // bands and is worth 27 helpers, so it gets two on eight cores. An unknown number of
        // cores, given as 0, means no helpers.
        const int most = static_cast<int>(std::min<size_t>(std::thread::hardware_concurrency(), bands.size())) - 1;
        std::vector<std::jthread> helpers;
        for (int i = 0; i < std::min(most, texels / texelsWorthAHelper); ++i) helpers.emplace_back(work);
        work();
    }
    // The helpers were joined at the end of the block above. Bands can share a surface, so its
    // list is filled from one thread.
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
    GiveUpUnusedPages();
    for (auto page = _pages.rbegin(); page != _pages.rend(); ++page) {
        if (auto place = ReserveOn(*page, width, height)) return *std::move(place);
    }
    // A fresh page has room for whatever gets here: at most 682 texels each way, and two for the
    // rim.
    return ReserveOn(BeginPage(), width, height).value();
}

std::optional<TexelAtlas::Place> TexelAtlas::ReserveOn(Page& page, int width, int height) {
    // Counts the rim and rounds up to whole columns: a width of 30 takes 4 of them, and 31 takes
    // 5.
    const int columns = (width + 2 + columnWidth - 1) / columnWidth;
    int x = 0, y = pageHeight;
    for (int first = 0; first + columns <= static_cast<int>(page.tops.size()); ++first) {
        const auto left = page.tops.begin() + first;
        const int bottom = *std::max_element(left, left + columns);
        // Of equally low places the leftmost wins. If no place is below the top, y stays at
        // pageHeight and the check below turns the picture away.
        if (bottom >= y) continue;
        x = first * columnWidth;
        y = bottom;
    }
    if (y + height + 2 > pageHeight) return std::nullopt;
    std::fill_n(page.tops.begin() + x / columnWidth, columns, y + height + 2);
    const Vector2 perTexel{1.0f / pageWidth, 1.0f / pageHeight};
    const Rect uv{Vector2(float(x + 1), float(y + 1)) * perTexel, Vector2(float(width), float(height)) * perTexel};
    return Place{{page.surface, uv}, x, y, true};
}

void TexelAtlas::GiveUpUnusedPages() {
    std::erase_if(_pages, [this](const Page& page) {
        const std::shared_ptr<GpuObjects>& onGpu = page.surface->OnGpu;
        // The page itself holds one reference. Regions and waiting orders add theirs, but the weak
        // ones in _known don't count.
        if (page.surface.use_count() > 1 || onGpu.use_count() > 1) return false;  // the latter is about to be drawn
        if (onGpu) _spare.push_back(onGpu);
        return true;
    });
}

TexelAtlas::Page& TexelAtlas::BeginPage() {
    const auto surface = std::make_shared<Surface>(Surface{pageWidth, pageHeight, _content});
    if (!_spare.empty()) {
        surface->OnGpu = std::move(_spare.back());
        surface->IsSecondHand = true;
        _spare.pop_back();
    }
    // Keys of surfaces that are gone would pile up otherwise.
    std::erase_if(_known, [](const auto& known) { return known.second.surface.expired(); });
    return _pages.emplace_back(Page{surface, std::vector<int>(pageWidth / columnWidth)});
}

Surface::Patch TexelAtlas::MakePatch(const Place& place, Texels texels, int firstRow, bool isHighest) {
    if (!place.hasNeighbours) return {place.x, place.y + firstRow, std::move(texels)};
    const auto& [width, height, colors, distances] = texels;
    const bool isLowest = firstRow == 0;
    // The lowest band brings the lower rim along, and the others start one row higher to make room
    // for it. With 131 rows to a band, the first fills rows 0 to 131 of the place and the second
    // begins at row 132.
    return {place.x,
            place.y + firstRow + int(!isLowest),
            {width + 2, height + int(isLowest) + int(isHighest), WithRim(colors, width, height, isLowest, isHighest),
             WithRim(distances, width, height, isLowest, isHighest)}};
}

}  // namespace Vantrell
