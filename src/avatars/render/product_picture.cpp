/*
 * Shows a product in one of two ways, by switching on either the child with the model or the one
 * with the icon.
 */
#include "avatars/render/product_picture.h"

#include "avatars/render/model_icon.h"
#include "platform/canvas/image.h"
#include "platform/objects/object_fields.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

const ObjectType<ProductPicture> ProductPicture::Type{"ProductPicture", Required<&ProductPicture::_icon>(),
                                                      Required<&ProductPicture::_model>()};

void ProductPicture::Show(int productId) {
    const bool hasModel = ModelIcon::CanShow(productId);
    // Both are set on each call, so one picture can be reused for product after product.
    _model->GetObject()->SetActive(hasModel);
    _icon->GetObject()->SetActive(!hasModel);
    hasModel ? _model->SetProduct(productId) : _icon->SetSprite(QelmSpriteMapper::Instance().GetProductIcon(productId));
}

}  // namespace Vantrell::Game
