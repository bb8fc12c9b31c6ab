// The powerups that fit the chosen place of the loadout, in a grid that empty cells fill up. They are made anew for
// each category and after each purchase, so an option never has to follow the model.
#pragma once

#include <vector>

#include "platform/layout/grid_layout.h"
#include "platform/lists/scroll_view.h"
#include "ui/loadout/powerup_element.h"

namespace Vantrell::Game {

class PowerPopupOnboardingController;

class PowerupElement_Option final : public PowerupElement {
public:
    static const ObjectType<PowerupElement_Option> Type;

    void OnClick();
    void SetSelectedHighlight(bool highlighted) override;
    SceneObject* GetPrompterAnchor() const { return _onboardingPrompterAnchor; }

private:
    Ref<SceneObject> _onboardingPrompterAnchor;
};

class PowerupOptionsList final : public Component {
public:
    static const ObjectType<PowerupOptionsList> Type;

    void DisplayOptions(PowerupCategory category);
    void UpdateHighlightedPowerup(int powerupId);  // and their marks for being carried
    int GetFirstPowerupId() const;                 // 0, and an error, without any
    bool ClickPowerup(int powerupId);              // false when it isn't among them

private:
    void StretchRows(GridLayout& grid);

    Ref<PowerPopupOnboardingController> _onboardingController;
    Ref<ScrollView> _optionsScrollList;
    Ref<SceneObject> _powerupElement, _emptyPowerupElement;  // templates
    int _minimumSlots = 15;
    PowerupSource _source = PowerupSource::Default;

    std::vector<Ref<PowerupElement_Option>> _currentVisibleOptions;
    float _leastRowHeight = 0;  // the grid's own
};

}  // namespace Vantrell::Game
