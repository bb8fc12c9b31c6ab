/*
 * Walks a configured list of looks and gives each another sprite, another colour or both.
 */
#include "widgets/layout/ui_skinner.h"

#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<UISkinner> UISkinner::Type{
    "UISkinner",
    Field<&UISkinner::_elementsToSkin>(),
    Operation<&UISkinner::SkinAllElements>(),
};

void UISkinnerElement::Skin() const {
    // A look that isn't an Image skips the swap but can still be tinted.
    if (auto* image = dynamic_cast<Image*>(_image.Get())) image->SetSprite(_toSwapWith);
    if (_image && _applyTint) _image->SetColor(_tintColor);
}

void UISkinner::SkinAllElements() {
    for (const UISkinnerElement& element : _elementsToSkin) element.Skin();
}

}  // namespace Vantrell::Game
