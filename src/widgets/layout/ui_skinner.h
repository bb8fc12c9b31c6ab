// Gives several looks another sprite or colour in one go, such as the white form of the dialogue.
//   {"component": "UISkinner", "_elementsToSkin": [{"_image": "#panel", "_applyTint": true, "_tintColor": "$white"}]}
#pragma once

#include <vector>

#include "app/screens/widget_bases.h"
#include "foundation/json/fields.h"
#include "platform/canvas/image.h"

namespace Vantrell::Game {

struct UISkinnerElement {
    void Skin() const;

    Ref<Graphic> _image;
    Ref<Sprite> _toSwapWith;  // if the look is an image
    bool _applyTint = false;
    Color _tintColor = Color::White;

    static constexpr auto Fields() {
        using E = UISkinnerElement;
        return FieldList(Field<&E::_image>(), Field<&E::_toSwapWith>(), Field<&E::_applyTint>(),
                         Field<&E::_tintColor>());
    }
};

class UISkinner final : public Skin {
public:
    static const ObjectType<UISkinner> Type;
    void SkinAllElements() override;

private:
    std::vector<UISkinnerElement> _elementsToSkin;
};

}  // namespace Vantrell::Game
