// The button that buys an animal's next level for coins, in the popup of its numbers and on the level track. Its
// template is Animals/UpgradeButton.
#pragma once

#include "platform/art/gradient.h"
#include "platform/objects/component.h"

namespace Vantrell {
class Text;
}

namespace Vantrell::Game {

class UpgradeButton final : public Component {
public:
    static const ObjectType<UpgradeButton> Type;

    // With the level that it buys, and the price of that.
    void Refresh(int animalId, int animalLevel);
    UpgradeButton& SetInteractable(bool isInteractable);  // one that isn't explains itself at a tap
    UpgradeButton& SetShine(bool shines);
    UpgradeButton& SetPulsate(bool pulsates);
    void SetPriceColor(bool enoughCoins);

    void Upgrade();  // by the open AdvancedStatsPopup
    void ShowTooltip();

    int AnimalId = 0, AnimalLevel = 0;

private:
    Ref<Text> _levelText, _priceText;
    Ref<SceneObject> _tooltipButton, _pulsate, _shine;
    Color _affordColor = Color::White, _cannotAffordColor{1, 0, 0, 1};
};

}  // namespace Vantrell::Game
