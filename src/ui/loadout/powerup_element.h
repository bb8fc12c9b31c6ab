// A powerup wherever a screen shows one: icon, name, price and marks on the colour of its category. Every part is
// optional, and what locked, hidden and owned look like is up to the template, which follows the five events.
// It is about the animal that its screen shows (animals/shown_animal.h).
#pragma once

#include <vector>

#include "platform/canvas/image.h"
#include "platform/objects/authored_event.h"
#include "platform/text/text.h"
#include "ui/loadout/loadout_rules.h"

namespace Vantrell::Game {

class PowerupElement : public Component {
public:
    static const ObjectType<PowerupElement> Type;

    void Init(const PowerupConfig& powerup, bool locked);  // takes the powerup's category
    // Keeps its own category. Without a powerup it is an empty place.
    virtual void Refresh(const PowerupConfig* powerup, int unlockedAtLevel, bool locked);

    int GetPowerupId() const;  // 0 for none
    PowerupCategory GetCategory() const { return _category; }

    virtual void SetSelectedHighlight(bool highlighted);
    void SetEquipped();
    void SetNotification();
    void RemoveNotification();

    virtual void ShowTooltip_Powerup();  // of a locked place the other
    void ShowTooltip_Locked();

protected:
    virtual bool IsNew() const { return IsNewPowerup(GetPowerupId()); }
    void SetBackground();
    void SetIcon(int powerupId, bool hasEnoughPowerups);
    void SetLocked(bool locked) { (locked ? _onLocked : _onOwned).Raise(); }

    const PowerupConfig* Powerup = nullptr;
    PowerupCategory _category = PowerupCategory::None;
    std::vector<Ref<Image>> _icons;
    Ref<Image> _background;

private:
    void ShowEmptyPlace();
    std::string GetNameTerm() const;
    void ShowBubble(const std::string& descriptionTerm);
    void SetName(bool hasEnoughPowerups);
    void SetPrice(bool hasEnoughPowerups);
    void SetRequiredPowerupOwnedCount();

    Ref<SceneObject> _selectedHighlight, _notification, _equippedIcon;
    Ref<SceneObject> _powerupOwnedCount;  // with a text: how many more the player has to own
    std::vector<Ref<Text>> _powerupNames, _prices;
    Ref<Sprite> _questionMark;
    AuthoredEvent<> _onOwned, _onLocked;
    AuthoredEvent<> _onEnoughPowerupsToUnlock, _onEnoughPowerupsToReveal, _onNotEnoughPowerupsToReveal;

    int UnlockedAtLevel = 0;
    bool _isLocked = false;
};

// Its category's colour for cards; null for a category without one.
Sprite* GetPowerupBackground(PowerupCategory category);

}  // namespace Vantrell::Game
