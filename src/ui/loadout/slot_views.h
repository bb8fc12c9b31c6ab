// What other screens show of a loadout without changing it: the row of its places, the special slot, the badge on the
// way to the loadout screen, and the fixed loadout of an animal on loan. Their templates are Loadout/Button, which
// has the first three and follows the loadout screen by itself, Loadout/SpecialSlot and Loadout/Fixed.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/text/localized_text.h"
#include "simulation/player_data/animal_state.h"
#include "ui/loadout/powerup_element.h"

namespace Vantrell::Game {

bool HasNewPowerup(const std::function<bool(PowerupCategory)>& isOfInterest);
int GetSpecialSlotLevel();  // of the player, at which the reward road opens that slot

// The badge on a button that opens the loadout screen.
class PowerPopupButton final : public Component {
public:
    static const ObjectType<PowerPopupButton> Type;
    void RefreshNotification();

private:
    void OnStart() override { RefreshNotification(); }

    Ref<SceneObject> _notification;
    bool _showNormalPowerupNotifications = true, _showSpecialPowerupNotifications = true;
};

// The special slot of the shown animal: locked, empty, or with its powerup.
class SpecialPowerupButtonLook final : public Component {
public:
    static const ObjectType<SpecialPowerupButtonLook> Type;
    void SetSpecialButton();

private:
    void OnStart() override { SetSpecialButton(); }

    Ref<Image> _powerupIcon, _powerupBackground;
    Ref<SceneObject> _locked;
    Ref<Text> _lockedLevel;
    Ref<Sprite> _emptyButtonBackgroundSprite, _unlockedBackgroundSprite, _unlockedIconSprite;
};

// The shown animal's loadout, an element for each place in the order of the categories.
class PowerupView final : public Component {
public:
    static const ObjectType<PowerupView> Type;

    void InitializePowerups();

private:
    void OnStart() override;

    std::vector<Ref<PowerupElement>> _powerupElements;
    Ref<SpecialPowerupButtonLook> _specialSlot;  // instead of a last element, or over it
    Subscription _upgrades;
};

struct FARTLoadoutSlot {
    void SetSlot(int powerupId) const;  // 0 hides it

    Ref<SceneObject> _root;
    Ref<Image> _icon, _background;
    Ref<LocalizedText> _title, _description;

    static constexpr auto Fields() {
        using Self = FARTLoadoutSlot;
        return FieldList(Field<&Self::_root>(), Field<&Self::_icon>(), Field<&Self::_background>(),
                         Field<&Self::_title>(), Field<&Self::_description>());
    }
};

// What an animal of the free rotation races with.
class FARTLoadout final : public Component {
public:
    static const ObjectType<FARTLoadout> Type;

    void SetLoadOut(const Qelm::PowerupLoadout& loadout);
    void SetDescription(int slotIndex) { _descriptionSlot.SetSlot(Qelm::EntryOrZero(_loadout, slotIndex)); }

private:
    std::vector<FARTLoadoutSlot> _slots;  // in the order of the categories
    FARTLoadoutSlot _descriptionSlot;
    Ref<SceneObject> _specialPlace;  // has room for the last slot, or for the lock over it
    Ref<SceneObject> _lockedSpecialContainer;
    Ref<Text> _lockedLevel;

    Qelm::PowerupLoadout _loadout;
};

}  // namespace Vantrell::Game
