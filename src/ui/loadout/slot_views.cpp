/*
 * Shows loadouts outside the loadout screen, reading the model and never writing to it.
 * PowerupView and SpecialPowerupButtonLook share GetShownLoadout, which picks between the animal's
 * own loadout and the one a tryout event lends it. FARTLoadout instead shows the loadout it is
 * handed and keeps a copy for later descriptions. All of them take the special slot's lock from
 * the account and its level from the award configuration, so they have to be called again when
 * either changes.
 */
#include "ui/loadout/slot_views.h"

#include <algorithm>

#include "foundation/log.h"
#include "model/account/player_account.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/season/events.h"
#include "model/storage.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/player_data/item_terms.h"
#include "ui/animals/shown_animal.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

using namespace Utils::Extensions;

namespace {

// An animal on loan brings its own.
Qelm::PowerupLoadout GetShownLoadout() {
    const Qelm::AnimalState animal = GetShownAnimal();
    const auto tryout = Storage::Events->IsAnimalIdOnTryout(animal.id);
    // The event's loadout counts only while the player can't edit the animal. Someone who owns an
    // animal that is also on tryout sees their own choice.
    if (!tryout || CanEditLoadout(animal.id)) return animal.powerupLoadout;
    return std::ranges::find(tryout->animals, animal.id, &Qelm::LiveEvents::TryoutAnimal::animalId)->powerupLoadout;
}

}  // namespace

bool HasNewPowerup(const std::function<bool(PowerupCategory)>& isOfInterest) {
    return std::ranges::any_of(Storage::Inventory->GetPendingItemNotifications().ToArray(), [&](const auto& status) {
        // Notifications cover other items too; those find no powerup and are skipped before the
        // category is asked for.
        const PowerupConfig* powerup = FindPowerup(status.ItemId);
        return powerup && IsNewPowerup(powerup->Id) && isOfInterest(powerup->Category);
    });
}

int GetSpecialSlotLevel() { return Config::Awards().RunnersRoad.GetAccountLevelToUnlockSpecial(); }

const ObjectType<PowerPopupButton> PowerPopupButton::Type{
    "PowerPopupButton",
    Required<&PowerPopupButton::_notification>(),
    Field<&PowerPopupButton::_showNormalPowerupNotifications>(),
    Field<&PowerPopupButton::_showSpecialPowerupNotifications>(),
    Operation<&PowerPopupButton::RefreshNotification>(),
};

void PowerPopupButton::RefreshNotification() {
    // The special category follows one flag and all others the second, so a button can leave the
    // special slot's news to another badge.
    _notification->SetActive(HasNewPowerup([this](PowerupCategory category) {
        return category == PowerupCategory::Special ? _showSpecialPowerupNotifications
                                                    : _showNormalPowerupNotifications;
    }));
}

const ObjectType<SpecialPowerupButtonLook> SpecialPowerupButtonLook::Type{
    "SpecialPowerupButtonLook",
    Required<&SpecialPowerupButtonLook::_powerupIcon>(),
    Required<&SpecialPowerupButtonLook::_powerupBackground>(),
    Required<&SpecialPowerupButtonLook::_locked>(),
    Field<&SpecialPowerupButtonLook::_lockedLevel>(),
    Field<&SpecialPowerupButtonLook::_emptyButtonBackgroundSprite>(),
    Field<&SpecialPowerupButtonLook::_unlockedBackgroundSprite>(),
    Field<&SpecialPowerupButtonLook::_unlockedIconSprite>(),
    Operation<&SpecialPowerupButtonLook::SetSpecialButton>(),
};

void SpecialPowerupButtonLook::SetSpecialButton() {
    const bool isOpen = Storage::Account->HasUnlockedSpecial;
    const int powerupId = GetShownLoadout().Special();
    _locked->SetActive(!isOpen);
    SetTextSafe(_lockedLevel, std::to_string(GetSpecialSlotLevel()));
    // A locked slot takes the empty background and hides its icon. An open one always shows an
    // icon: the powerup's, or the unlocked sprite while the id is 0.
    _powerupBackground->SetSprite(isOpen ? _unlockedBackgroundSprite : _emptyButtonBackgroundSprite);
    _powerupIcon->GetObject()->SetActive(isOpen);
    _powerupIcon->SetSprite(powerupId ? QelmSpriteMapper::Instance().GetPowerupIcon(powerupId)
                                      : _unlockedIconSprite.Get());
}

const ObjectType<PowerupView> PowerupView::Type{
    "PowerupView",
    Required<&PowerupView::_powerupElements>(),
    Field<&PowerupView::_specialSlot>(),
    Operation<&PowerupView::InitializePowerups>(),
};

void PowerupView::OnStart() {
    InitializePowerups();
    // The upgraded animal's id is ignored: any upgrade redraws the row for the animal that is
    // shown.
    _upgrades = Storage::Animals->OnAnimalUpgraded.Subscribe([this](int) { InitializePowerups(); });
}

void PowerupView::InitializePowerups() {
    const Qelm::PowerupLoadout loadout = GetShownLoadout();
    for (int place = 0; place < std::ssize(_powerupElements); ++place) {
        PowerupElement& element = *_powerupElements[place];
        const bool isLocked =
            element.GetCategory() == PowerupCategory::Special && !Storage::Account->HasUnlockedSpecial;
        // The level ends up in the locked place's tooltip; open places pass 1. An entry of 0 finds
        // no powerup and becomes an empty place.
        element.Refresh(FindPowerup(Qelm::EntryOrZero(loadout, place)), isLocked ? GetSpecialSlotLevel() : 1, isLocked);
    }
    if (_specialSlot) _specialSlot->SetSpecialButton();

    // The special slot counts as one more place, and min keeps the start of the search within the
    // loadout. With 4 entries, 3 elements and a special slot give 4 and nothing is left to check;
    // without the slot, entry 3 is checked and a powerup there logs the warning. With 4 elements
    // and the slot, 5 is cut to 4.
    const size_t places = std::min(_powerupElements.size() + (_specialSlot ? 1 : 0), loadout.size());
    if (std::any_of(loadout.begin() + places, loadout.end(), FindPowerup))
        Core::Log::Loggers::Scene.Warn("Not enough powerup slots to fit all available powerups for this animal.");
}

void FARTLoadoutSlot::SetSlot(int powerupId) const {
    const PowerupConfig* powerup = FindPowerup(powerupId);
    SafeSetActive(_root, powerup);
    // The root is already hidden, so the parts inside may keep their old content.
    if (!powerup) return;
    SetSpriteSafe(_icon, QelmSpriteMapper::Instance().GetPowerupIcon(powerupId));
    SetSpriteSafe(_background, GetPowerupBackground(powerup->Category));
    if (_title) _title->SetTerm(NameTermOf(powerupId));
    if (_description) _description->SetTerm(DescriptionTermOf(powerupId));
}

const ObjectType<FARTLoadout> FARTLoadout::Type{
    "FARTLoadout",
    Required<&FARTLoadout::_slots>(),
    Field<&FARTLoadout::_descriptionSlot>(),
    Required<&FARTLoadout::_specialPlace>(),
    Required<&FARTLoadout::_lockedSpecialContainer>(),
    Required<&FARTLoadout::_lockedLevel>(),
    Operation<&FARTLoadout::SetDescription>(),
};

void FARTLoadout::SetLoadOut(const Qelm::PowerupLoadout& loadout) {
    // Stored before SetDescription(0) below, which reads _loadout, as do later calls that pick
    // another slot.
    _loadout = loadout;
    for (int place = 0; place < std::ssize(_slots); ++place) _slots[place].SetSlot(Qelm::EntryOrZero(loadout, place));
    const bool isLocked = !Storage::Account->HasUnlockedSpecial;
    // Hidden only if the slot is open and the animal brings no special powerup; a locked slot
    // needs the room for its lock.
    _specialPlace->SetActive(isLocked || loadout.Special() != 0);
    _lockedSpecialContainer->SetActive(isLocked);
    _lockedLevel->SetText(std::to_string(GetSpecialSlotLevel()));
    // Starts on the first place, so a description from an earlier loadout doesn't linger. If that
    // place is 0, the description is hidden.
    SetDescription(0);
}

}  // namespace Vantrell::Game
