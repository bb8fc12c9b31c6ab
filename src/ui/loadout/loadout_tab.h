// A place of the loadout, as a tab of the loadout screen: it shows what the animal carries there, and wears a badge
// while any powerup of its category is new.
#pragma once

#include "platform/scenes/vant_event.h"
#include "platform/text/localized_text.h"
#include "ui/loadout/powerup_element.h"
#include "widgets/lists/highlight_element.h"

namespace Vantrell::Game {

class PowerupElement_Loadout final : public PowerupElement {
public:
    static const ObjectType<PowerupElement_Loadout> Type;

    void ShowLoadout();
    void SelectCategory();
    void SetSelectedHighlight(bool highlighted) override;

private:
    bool IsNew() const override;

    Ref<LocalizedText> _categoryTitleLocalize;
    Ref<SceneObject> _selectedPointer;
    Ref<SceneObject> _lockedBackground;  // takes the place of icon and background while the special slot is locked
    Ref<Text> _lockedLevelText;
    HighlightElement _highlight;
    Ref<Core::Utils::Events::VantEvent> _onTabChanged;
    AuthoredEvent<> _onChanged;  // another powerup has taken the place

    bool _hasShown = false;
};

}  // namespace Vantrell::Game
