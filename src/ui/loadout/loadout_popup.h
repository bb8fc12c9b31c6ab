// The screen on which the player chooses an animal's powerups: a tab for each place of the loadout, the options for the
// chosen place, and a panel about one of them. A choice goes into the model at once; the entry point gets the whole
// loadout when the screen closes.
#pragma once

#include <vector>

#include "platform/scenes/vant_event.h"
#include "platform/text/localized_text.h"
#include "ui/animals/shown_animal.h"
#include "ui/loadout/loadout_rules.h"

namespace Vantrell::Game {

class PowerupElement_Loadout;
class PowerupInfoPanel;
class PowerupOptionsList;

struct LoadoutArguments {
    static constexpr Scene Screen = Scene::AnimalDetails_Loadout;
    int AnimalId = 0;  // none: the selected one
    PowerupCategory CategoryToOpen = PowerupCategory::Aggressive;
};

class PowerPopupManager final : public AnimalScene {
public:
    static const ObjectType<PowerPopupManager> Type;

    static void Load(int animalId, PowerupCategory category);
    Scene GetScene() const override { return Scene::AnimalDetails_Loadout; }
    bool FullScreenBlocker() const override { return _fullScreenBlocker; }
    Qelm::AnimalState& GetAnimalState() override;

    PowerupCategory SelectedCategory() const { return _selectedCategory; }
    void UpdateSelectedCategory(PowerupCategory category);
    void OnClickPowerupOption(const PowerupConfig& powerup);
    void OnClickLockedInfo();  // shows the way to the special slot

private:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;
    void SuccessCallback(const Request* request, const Response& response) override;
    void Equip(int powerupId);
    void Select(int powerupId);

    Ref<LocalizedText> _title, _categoryDescription;
    Ref<PowerupInfoPanel> _powerupInfoPanel;
    Ref<PowerupOptionsList> _powerupOptionsList;
    std::vector<Ref<PowerupElement_Loadout>> _powerupCategoryButtons;
    Ref<Core::Utils::Events::VantEvent> _closeAnimalPowerPopupEvent;
    bool _fullScreenBlocker = true;

    int _animalId = 0;
    PowerupCategory _selectedCategory = PowerupCategory::Aggressive;
    int _selectedPowerupId = 0;  // that the panel is about; it needn't be the player's
};

}  // namespace Vantrell::Game
