// Many small pictures on few surfaces, so that they are drawn in few calls. Such a page is not tidied up: it is given
// up as a whole when a new picture comes and nothing shows the page any more. The next one then gets its memory.
#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <unordered_map>

#include "platform/art/outline.h"
#include "platform/gpu/surface.h"

namespace Vantrell {

class TexelAtlas {
public:
    explicit TexelAtlas(Surface::Content content) : _content(content) {}

    // The texels are made when the key is unknown. Large ones get a surface of their own.
    SurfaceRegion Get(const std::string& key, const std::function<Texels()>& make);

    // Likewise, but they are made when something is drawn next, on all cores, and large ones in several bands of rows.
    // Who makes them must own what that takes.
    using MakeRows = std::function<Texels(int first, int count)>;
    SurfaceRegion GetLater(const std::string& key, int width, int height, MakeRows make);
    void MakeWaiting();

private:
    // Pictures come onto it like blocks that fall into a well, each where it gets to lie lowest.
    struct Page {
        std::shared_ptr<Surface> surface;
        std::vector<int> tops;  // how far each column is filled from below
    };
    struct Known {
        std::weak_ptr<Surface> surface;
        Rect uv;
    };
    struct Place {
        SurfaceRegion region;
        int x = 0, y = 0;
        bool hasNeighbours = false;
    };
    struct Order {
        Place place;
        int width, height;
        MakeRows make;
    };
    std::optional<SurfaceRegion> Find(const std::string& key) const;
    Place Reserve(const std::string& key, int width, int height);
    Place ReserveOnPage(int width, int height);
    static std::optional<Place> ReserveOn(Page& page, int width, int height);  // none: there is no room
    void GiveUpUnusedPages();
    Page& BeginPage();
    // Of all the picture's texels, or of some of its rows.
    static Surface::Patch MakePatch(const Place& place, Texels texels, int firstRow, bool isHighest);

    Surface::Content _content;
    std::vector<Page> _pages;                         // the one begun last comes last
    std::vector<std::shared_ptr<GpuObjects>> _spare;  // of pages given up, as a frame waits for fresh memory
    std::deque<std::shared_ptr<Surface>> _lastLarge;  // so that a picture that pulses isn't painted again and again
    std::unordered_map<std::string, Known> _known;
    std::vector<Order> _waiting;
};

// Those that a world's sprites, letters and path shapes share.
TexelAtlas& GetColorAtlas();
TexelAtlas& GetDistanceAtlas();
void MakeWaitingTexels();

// How far each texel is from the area within the outline, as of GetDistancesToArea.
SurfaceRegion GetDistances(const std::string& key, Outline outline, int width, int height, float reach);

}  // namespace Vantrell
