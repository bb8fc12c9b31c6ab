// The spare powerup of an animal, which it borrows from the loadout of another of the player's animals. The choice goes
// into the shown animal; the customisation screen sends it with the outfit.
#pragma once

#include <functional>
#include <vector>

#include "platform/lists/row_models.h"
#include "platform/text/localized_text.h"
#include "ui/loadout/powerup_element.h"

namespace Vantrell::Game {

class PopupWindow;
class QelmButton;

// What the player's other animals carry, each once and by id.
std::vector<const PowerupConfig*> GetHotSwapPowerups(int animalId);

// The place of the spare. A tap opens the selector.
class PowerupElement_Swappable final : public PowerupElement {
public:
    static const ObjectType<PowerupElement_Swappable> Type;
    void ShowTooltip_Powerup() override;

private:
    void OnEnable() override;
    void OnDisable() override { _changes.End(); }
    void SetSwappable(int powerupId);

    Ref<SceneObject> _empty;
    Ref<PopupWindow> _powerupSelector;

    Subscription _changes;
};

// A powerup's icon on the button that it has in a race.
class PowerupPreview final : public Component {
public:
    static const ObjectType<PowerupPreview> Type;
    void Refresh(const PowerupConfig& powerup);

private:
    Ref<Image> _background, _icon;
};

class PowerupListElement final : public Component {
public:
    static const ObjectType<PowerupListElement> Type;

    // The active one is the spare already, and can't be chosen.
    void Refresh(const PowerupConfig& powerup, bool isActive, std::function<void()> onClick);
    void OnClick();

private:
    Ref<PowerupPreview> _preview;
    Ref<LocalizedText> _name, _description;
    Ref<QelmButton> _button;

    std::function<void()> _onClickEvent;
};

class PowerupSelectorList final : public RecyclingList {
public:
    static const ObjectType<PowerupSelectorList> Type;

private:
    void OnEnable() override { Populate(); }
    std::unique_ptr<RowView> CreateViewsHolder(int) override { return MakeView(*_row); }
    void UpdateViewsHolder(RowView& view) override;
    void Populate();
    void OnPowerupClicked(int powerupId);

    Ref<SceneObject> _row;
    Ref<SceneObject> _empty;  // says that there is nothing to choose
    Ref<PopupWindow> _popup;

    RowModels<const PowerupConfig*> _data{*this};
};

}  // namespace Vantrell::Game
