/*
 * Lets the shown animal take its spare powerup from what the other animals carry. The slot opens a
 * selector, whose list is gathered anew each time it is enabled. A tap on a row writes the id into
 * the shown animal and then raises an event in the storage, and by that event the slot redraws
 * itself. The slot and the list never speak to each other directly: the shown animal is the state
 * that they share.
 */
#include "ui/customize/hot_swap.h"

#include <set>
#include <utility>

#include "model/items/animals.h"
#include "model/items/item_kinds.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/player_data/item_terms.h"
#include "ui/animals/shown_animal.h"
#include "widgets/popups/popup_window.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

// The set gives the order and drops duplicates: if the others carry 8, 3 and 3, the result is 3,
// 8. Only the loadout of the given animal is passed over, so a powerup that it carries itself is
// still offered when another one carries it too.
std::vector<const PowerupConfig*> GetHotSwapPowerups(int animalId) {
    std::set<int> carried;
    for (const auto& [id, other] : Storage::Animals->AnimalStates()) {
        if (id != animalId) carried.insert(other.powerupLoadout.begin(), other.powerupLoadout.end());
    }
    std::vector<const PowerupConfig*> powerups;
    for (const int id : carried) {
        // Ids without a config are dropped here, so the list holds no null pointer.
        // UpdateViewsHolder relies on that and dereferences without a check.
        if (ItemKinds::IsPowerup(id) && FindPowerup(id)) powerups.push_back(FindPowerup(id));
    }
    return powerups;
}

const ObjectType<PowerupElement_Swappable> PowerupElement_Swappable::Type{
    "PowerupElement_Swappable",
    PowerupElement::Type,
    Required<&PowerupElement_Swappable::_empty>(),
    Field<&PowerupElement_Swappable::_powerupSelector>(),
};

// The event tells only of later changes, so the present spare is read first. It is raised for
// whichever animal was changed, hence the comparison of ids.
void PowerupElement_Swappable::OnEnable() {
    SetSwappable(GetShownAnimal().swappablePowerup);
    _changes = Storage::Animals->OnAnimalSwappablePowerupChanged.Subscribe([this](int animalId, int powerupId) {
        if (animalId == GetShownAnimal().id) SetSwappable(powerupId);
    });
}

// An id without a config counts as no spare. Init is skipped then, and the marker for the empty
// place is all that changes.
void PowerupElement_Swappable::SetSwappable(int powerupId) {
    const PowerupConfig* powerup = FindPowerup(powerupId);
    _empty->SetActive(!powerup);
    if (powerup) Init(*powerup, /*locked=*/false);
}

void PowerupElement_Swappable::ShowTooltip_Powerup() {
    if (!_powerupSelector) return;
    RemoveNotification();
    _powerupSelector->Open();
}

const ObjectType<PowerupPreview> PowerupPreview::Type{
    "PowerupPreview",
    Required<&PowerupPreview::_background>(),
    Required<&PowerupPreview::_icon>(),
};

void PowerupPreview::Refresh(const PowerupConfig& powerup) {
    const auto graphics = QelmSpriteMapper::Instance().GetPowerupButtonGraphics(powerup);
    _background->SetSprite(graphics.Button.Normal);
    _icon->SetSprite(graphics.Icon);
}

const ObjectType<PowerupListElement> PowerupListElement::Type{
    "PowerupListElement",
    Required<&PowerupListElement::_preview>(),
    Required<&PowerupListElement::_name>(),
    Required<&PowerupListElement::_description>(),
    Required<&PowerupListElement::_button>(),
    Operation<&PowerupListElement::OnClick>(),
};

// Rows are recycled, so everything that depends on the powerup is set anew, including the click
// handler, which replaces that of the powerup shown before.
void PowerupListElement::Refresh(const PowerupConfig& powerup, bool isActive, std::function<void()> onClick) {
    GetObject()->Name = std::to_string(powerup.Id);
    _preview->Refresh(powerup);
    _name->SetTerm(NameTermOf(powerup.Id));
    _description->SetTerm(DescriptionTermOf(powerup.Id));
    _button->SetIsInteractable(!isActive);
    _onClickEvent = std::move(onClick);
}

void PowerupListElement::OnClick() {
    if (_onClickEvent) _onClickEvent();
}

const ObjectType<PowerupSelectorList> PowerupSelectorList::Type{
    "PowerupSelectorList",
    RecyclingList::Type,
    Required<&PowerupSelectorList::_row>(),
    Required<&PowerupSelectorList::_empty>(),
    Required<&PowerupSelectorList::_popup>(),
};

void PowerupSelectorList::Populate() {
    _data.Reset(GetHotSwapPowerups(GetShownAnimal().id));
    _empty->SetActive(_data.GetCount() == 0);
    SetNormalizedPosition(1);
}

void PowerupSelectorList::UpdateViewsHolder(RowView& view) {
    const PowerupConfig& powerup = *_data[view.ItemIndex];
    // The handler outlives this call, so it keeps its own copy of the id.
    view.Root->GetComponent<PowerupListElement>()->Refresh(powerup, powerup.Id == GetShownAnimal().swappablePowerup,
                                                           [this, id = powerup.Id] { OnPowerupClicked(id); });
}

void PowerupSelectorList::OnPowerupClicked(int powerupId) {
    Qelm::AnimalState& animal = GetShownAnimal();
    // The exchange stores the new id before anybody is told, and returns the old one. With spare
    // 4, a tap on 7 returns 4 and raises the event; if 7 was the spare already, nothing is raised.
    // The popup closes either way.
    if (std::exchange(animal.swappablePowerup, powerupId) != powerupId)
        Storage::Animals->NotifySwappablePowerupChanged(animal.id, powerupId);
    _popup->Close();
}

}  // namespace Vantrell::Game
