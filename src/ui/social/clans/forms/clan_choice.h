// One of several things to pick from, beside a button: a tag, or a part, symbol or colour of a banner.
#pragma once

#include <functional>
#include <string>

#include "platform/canvas/image.h"
#include "platform/text/localized_text.h"

namespace Vantrell::Game {

class ClanChoice final : public Component {
public:
    static const ObjectType<ClanChoice> Type;

    static ClanChoice* Create(const SceneObject& choiceTemplate, SceneObject& container, std::string name,
                              std::function<void()> onClicked);

    void SetSprite(Sprite* sprite) { _picture->SetSprite(sprite); }
    void SetColor(Color color) { _picture->SetColor(color); }
    void SetCaption(const std::string& term) { _caption->SetTerm(term); }
    void SetSelected(bool isSelected) { _selectedMarker->SetActive(isSelected); }

private:
    Ref<Image> _picture;
    Ref<SceneObject> _selectedMarker;
    Ref<LocalizedText> _caption;  // symbols and colours have none
};

}  // namespace Vantrell::Game
