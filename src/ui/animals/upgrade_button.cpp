/*
 * Shows a level and its price in coins, and hands a press on to the open advanced stats popup,
 * which does the buying. Refresh sets only the numbers; whether the button can be pressed, its
 * effects and the colour of its price are set by separate calls, and have to be brought up to date
 * with it. The setters that return the button can be chained.
 */
#include "ui/animals/upgrade_button.h"

#include "foundation/log.h"
#include "model/store/store_configuration.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "platform/text/text.h"
#include "ui/animals/advanced_stats.h"
#include "widgets/button/qelm_button.h"
#include "widgets/popups/popup_factory.h"
#include "widgets/sequencer/sequencer.h"

namespace Vantrell::Game {
namespace {

// Both the effect and its Sequencer are optional. An effect that is switched off has its sequence
// completed, so that it isn't left halfway through.
void SwitchEffect(SceneObject* effect, bool isOn) {
    if (!effect) return;
    effect->SetActive(isOn);
    auto* motion = effect->GetComponent<Core::Sequencer>();
    if (motion) isOn ? motion->Play() : motion->CompleteCurrentSequence();
}

}  // namespace

const ObjectType<UpgradeButton> UpgradeButton::Type{
    "UpgradeButton",
    Field<&UpgradeButton::_levelText>(),
    Field<&UpgradeButton::_priceText>(),
    Field<&UpgradeButton::_tooltipButton>(),
    Field<&UpgradeButton::_pulsate>(),
    Field<&UpgradeButton::_shine>(),
    Field<&UpgradeButton::_affordColor>(),
    Field<&UpgradeButton::_cannotAffordColor>(),
    Operation<&UpgradeButton::Upgrade>(),
    Operation<&UpgradeButton::ShowTooltip>(),
};

void UpgradeButton::Refresh(int animalId, int animalLevel) {
    AnimalId = animalId;
    AnimalLevel = animalLevel;
    // The level passed in is the one to be bought, while costs go by the level being left: a
    // button for level 5 asks for the cost at 4.
    const int price = StoreConfiguration::GetCostToLevelUp(animalLevel - 1, Items::Coins);
    Utils::Extensions::SetTextSafe(_levelText, std::to_string(animalLevel));
    Utils::Extensions::SetTextSafe(_priceText, std::to_string(price));
}

UpgradeButton& UpgradeButton::SetInteractable(bool isInteractable) {
    if (auto* button = GetComponent<QelmButton>()) button->SetIsInteractable(isInteractable);
    // On exactly when the button itself is off, so that a tap still gets an explanation.
    Utils::Extensions::SafeSetActive(_tooltipButton, !isInteractable);
    return *this;
}

UpgradeButton& UpgradeButton::SetShine(bool shines) {
    SwitchEffect(_shine, shines);
    return *this;
}

UpgradeButton& UpgradeButton::SetPulsate(bool pulsates) {
    SwitchEffect(_pulsate, pulsates);
    return *this;
}

void UpgradeButton::SetPriceColor(bool enoughCoins) {
    if (_priceText) _priceText->SetColor(enoughCoins ? _affordColor : _cannotAffordColor);
}

void UpgradeButton::Upgrade() {
    // Without the popup nothing is bought, and a warning is logged.
    if (auto* popup = BaseScene::TryGetScene<AdvancedStatsPopup>()) return popup->Upgrade();
    Core::Log::Loggers::Engine.Warn(
        "Advanced Stats scene was not found. If we're reusing this just make sure to add support for the new scene's "
        "upgrade function.");
}

void UpgradeButton::ShowTooltip() {
    // The bubble may be null, and then the tap shows nothing.
    PopupBubble* bubble = PopupFactory::CreateFor(*GetObject(), {.Description = "SHOP/NEED_MORE_COINS"});
    if (bubble) bubble->ShowAt(GetObject());
}

}  // namespace Vantrell::Game
