// Many small pictures on one surface, so that they are drawn in one call. A full surface is not tidied up: the atlas
// begins another one, and the old one goes when nothing shows it any more.
#pragma once

#include <deque>
#include <functional>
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

private:
    struct Shelf {
        int y, height, used;
    };
    struct Known {
        std::weak_ptr<Surface> surface;
        Rect uv;
    };
    SurfaceRegion Add(const Texels& texels);
    Shelf* FindRoom(int width, int height);

    Surface::Content _content;
    std::shared_ptr<Surface> _page;
    std::vector<Shelf> _shelves;
    std::deque<std::shared_ptr<Surface>> _lastLarge;  // so that a picture that pulses isn't painted again and again
    std::unordered_map<std::string, Known> _known;
};

// Those that a world's sprites, letters and path shapes share.
TexelAtlas& GetColorAtlas();
TexelAtlas& GetDistanceAtlas();

}  // namespace Vantrell
