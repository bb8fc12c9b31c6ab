// The picture of anything in the catalogue: made from its model where it has one, and its icon otherwise. Its template
// is Widgets/ProductPicture.
#pragma once

#include "platform/objects/component.h"

namespace Vantrell {
class Image;
}

namespace Vantrell::Game {

class ModelIcon;

class ProductPicture final : public Component {
public:
    static const ObjectType<ProductPicture> Type;
    void Show(int productId);

private:
    Ref<Image> _icon;
    Ref<ModelIcon> _model;
};

}  // namespace Vantrell::Game
