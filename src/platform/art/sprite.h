// A picture that images and sprite renderers show. The sprite "Icons/Coin" is the drawing data/sprites/icons/coin.json
// (vector_art.h), which is sharp at every size, or else the file coin.png beside it.
#pragma once

#include <memory>

#include "platform/gpu/surface.h"
#include "platform/objects/asset.h"

namespace Vantrell {

struct VectorArt;

class Sprite final : public Asset {
public:
    static const ObjectType<Sprite> Type;

    Vector2 GetSize() const { return _size; }
    const std::array<float, 4>& GetSlices() const { return _slices; }  // left, top, right, bottom

    float GetAlphaAt(Vector2 place) const;  // from (0, 0) below left to (1, 1)

    // Texels that are fine enough to be shown with so many pixels for each unit of the size.
    SurfaceRegion GetRegion(float pixelsPerUnit) const;
    Texels Paint(float texelsPerUnit) const;  // a PNG file has only one size

private:
    static std::unique_ptr<Asset> Load(const std::string& name);

    Vector2 _size;
    std::array<float, 4> _slices{};
    std::shared_ptr<const VectorArt> _art;
    mutable Texels _texels;  // of a PNG file; of a drawing a coarse copy, once its alpha was asked for
};

// The sprites of one folder, for those who learn their names while the game runs. The atlas "Icons/Powerups" is the
// folder data/sprites/icons/powerups.
class SpriteAtlas final : public Asset {
public:
    static const ObjectType<SpriteAtlas> Type;

    Sprite* GetSprite(std::string_view name) const;  // null when there is none, which is no mistake
};

// What is wrong in the files below data/sprites.
std::vector<std::string> FindSpriteMistakes();

}  // namespace Vantrell
