// An amount that rises from an element with its item's picture, and fades: what was just gained or lost.
#pragma once

#include <string>
#include <vector>

#include "platform/canvas/image.h"
#include "platform/text/localized_text.h"

namespace Vantrell::Game {

class FloatingText final : public Component {
public:
    static const ObjectType<FloatingText> Type;

    // Null for an amount of 0.
    static SceneObject* TrySpawn(SceneObject& parent, const std::string& product, int amount);
    static SceneObject* TrySpawn(SceneObject& parent, int productId, int amount) {
        return TrySpawn(parent, std::to_string(productId), amount);
    }

    void Initialize(const std::string& product, int amount);
    void Destroy() { GetObject()->Destroy(); }  // its animation ends with this

private:
    Ref<Image> _icon;
    Ref<LocalizedText> _paramsManager;
    std::string _amountParam = "AMOUNT";
    std::string _iconNameFormat = "{[ID]}";
    std::vector<Ref<SpriteAtlas>> _iconAtlases;  // searched in this order
};

}  // namespace Vantrell::Game
