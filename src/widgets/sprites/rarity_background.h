// Gives an item's card the background of its rarity, or of its kind.
#pragma once

#include <string>

#include "platform/canvas/image.h"

namespace Vantrell::Game {

class SetSpriteRarityBackground final : public Component {
public:
    static const ObjectType<SetSpriteRarityBackground> Type;

    void SetBackgroundWithRarity(int rarity);  // an unknown one changes nothing
    void SetBackgroundWithProductId(int productId) { Show(GetBackgroundSpriteName(productId)); }
    static std::string GetBackgroundSpriteName(int productId);

private:
    void Show(const std::string& name) { _image->SetSprite(_backgroundAtlas->GetSprite(name)); }

    Ref<Image> _image;
    Ref<SpriteAtlas> _backgroundAtlas;
};

}  // namespace Vantrell::Game
