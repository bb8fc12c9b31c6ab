// Tells what the highlighted powerup does, with its figures, and either offers it or says why the animal can't carry
// it. Of one that is still hidden it only tells the rarity and what it takes to see it.
#pragma once

#include <vector>

#include "platform/text/localized_text.h"
#include "ui/loadout/powerup_element.h"

namespace Vantrell::Game {

class ButtonBuyWithCurrency;
class ButtonsBuyGameplay;

class PowerupInfoPanel final : public Component {
public:
    static const ObjectType<PowerupInfoPanel> Type;

    void UpdateSelectedPowerup(int powerupId);  // 0 for none

private:
    struct FigureRow {
        Ref<SceneObject> Root;
        Ref<LocalizedText> Title, Value;
        static constexpr auto Fields() {
            return FieldList(Field<&FigureRow::Root>(), Field<&FigureRow::Title>(), Field<&FigureRow::Value>());
        }
    };

    void DisplayNoPowerup();
    void DisplayPowerup(const PowerupConfig& powerup);
    void SetRarity(int powerupId);
    void SetFigures(const PowerupConfig* powerup);
    void SetOffer(const PowerupConfig& powerup);
    void SetLockedContainer(PowerupStanding standing, int powerupId);

    Ref<PowerupElement> _icon;
    Ref<LocalizedText> _name, _description, _rarityText;
    Ref<Image> _rarityImage;
    Ref<SpriteAtlas> _bannerAtlas;
    std::vector<FigureRow> _figures;
    Ref<SceneObject> _carried;                      // says that the animal races with it
    Ref<ButtonBuyWithCurrency> _buyGameplayButton;  // opens the confirmation
    Ref<ButtonsBuyGameplay> _confirmPurchasePopup;
    Ref<LocalizedText> _confirmPurchaseNameParamsManager;
    Ref<PowerupElement> _confirmPurchaseIcon;
    Ref<SceneObject> _lockedContainer;
    Ref<LocalizedText> _lockedInformation;
    Ref<SceneObject> _wayToSpecialSlot;
    AuthoredEvent<> _onPreviewPowerup, _onPreviewNoPowerup, _onPreviewHiddenPowerup, _onPreviewLockedPowerup;
};

}  // namespace Vantrell::Game
