// Many small pictures on one surface, so that they are drawn in one call. A full surface is not tidied up: the atlas
// begins another one, and the old one goes when nothing shows it any more.
#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <unordered_map>

#include "platform/gpu/surface.h"

namespace Vantrell {

class TexelAtlas {
public:
    static constexpr int PageSize = 2048;

    explicit TexelAtlas(Surface::Content content) : _content(content) {}

    // The texels are made when the key is unknown. Large ones get a surface of their own.
    SurfaceRegion Get(const std::string& key, const std::function<Texels()>& make);

    // Likewise, but they are made when something is drawn next, on all cores. Who makes them must own what that takes.
    SurfaceRegion GetLater(const std::string& key, int width, int height, std::function<Texels()> make);
    void MakeWaiting();

private:
    struct Shelf {
        int y, height, used;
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
        int count;  // of texels
        std::function<Texels()> make;
    };
    std::optional<SurfaceRegion> Find(const std::string& key) const;
    Place Reserve(const std::string& key, int width, int height);
    Place ReserveOnPage(int width, int height);
    Shelf* FindRoom(int width, int height);
    static void Fill(const Place& place, Texels texels);

    Surface::Content _content;
    std::shared_ptr<Surface> _page;
    std::vector<Shelf> _shelves;
    std::deque<std::shared_ptr<Surface>> _lastLarge;  // so that a picture that pulses isn't painted again and again
    std::unordered_map<std::string, Known> _known;
    std::vector<Order> _waiting;
};

// Those that a world's sprites, letters and path shapes share.
TexelAtlas& GetColorAtlas();
TexelAtlas& GetDistanceAtlas();
void MakeWaitingTexels();

}  // namespace Vantrell
