/*
 * Fills the parts of one powerup display and tells its template through events which state it is
 * in. Refresh is the way in: it stores the powerup, level and lock, sets what depends on the
 * category or the shown animal, then either stops at an empty place or fills in icon, name, price
 * and counts. The tooltips later read those stored values, so they describe whatever was refreshed
 * last.
 */
#include "ui/loadout/powerup_element.h"

#include "foundation/text/terms.h"
#include "model/items/inventory.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "model/tables/powerup_categorization.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/player_data/item_terms.h"
#include "ui/animals/shown_animal.h"
#include "widgets/popups/popup_factory.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

using namespace Utils::Extensions;

const ObjectType<PowerupElement> PowerupElement::Type{
    "PowerupElement",
    Field<&PowerupElement::_category>(),
    Field<&PowerupElement::_icons>(),
    Field<&PowerupElement::_background>(),
    Field<&PowerupElement::_selectedHighlight>(),
    Field<&PowerupElement::_notification>(),
    Field<&PowerupElement::_equippedIcon>(),
    Field<&PowerupElement::_powerupOwnedCount>(),
    Field<&PowerupElement::_powerupNames>(),
    Field<&PowerupElement::_prices>(),
    Field<&PowerupElement::_questionMark>(),
    Field<&PowerupElement::_onOwned>(),
    Field<&PowerupElement::_onLocked>(),
    Field<&PowerupElement::_onEnoughPowerupsToUnlock>(),
    Field<&PowerupElement::_onEnoughPowerupsToReveal>(),
    Field<&PowerupElement::_onNotEnoughPowerupsToReveal>(),
    Operation<&PowerupElement::ShowTooltip_Powerup>(),
};

void PowerupElement::Init(const PowerupConfig& powerup, bool locked) {
    // Has to be set before Refresh, which takes the background and the equipped mark from
    // _category.
    _category = powerup.Category;
    Refresh(&powerup, 0, locked);
}

void PowerupElement::Refresh(const PowerupConfig* powerup, int unlockedAtLevel, bool locked) {
    Powerup = powerup;
    UnlockedAtLevel = unlockedAtLevel;
    _isLocked = locked;
    // These three also apply to an empty place, so they run before the null check. The functions
    // after it read Powerup without testing it.
    SetBackground();
    SetNotification();
    SetEquipped();
    if (!powerup) return ShowEmptyPlace();

    const bool isRevealed = HasEnoughPowerupsToReveal(powerup->Id);
    SetIcon(powerup->Id, isRevealed);
    SetName(isRevealed);
    SetPrice(isRevealed);
    // Raises owned or locked before the events about powerup counts, so a template's response to
    // the counts comes last.
    SetLocked(locked);
    SetRequiredPowerupOwnedCount();
}

// Raises the locked event whatever Refresh was given, but leaves _isLocked alone. An empty place
// refreshed with locked false therefore looks locked and still opens the ordinary tooltip, about
// its category.
void PowerupElement::ShowEmptyPlace() {
    for (Image* icon : _icons) icon->SetSprite(_questionMark);
    SetName(false);
    SetLocked(true);
}

int PowerupElement::GetPowerupId() const { return Powerup ? Powerup->Id : 0; }

void PowerupElement::SetBackground() { SetSpriteSafe(_background, GetPowerupBackground(_category)); }

void PowerupElement::SetIcon(int powerupId, bool hasEnoughPowerups) {
    for (Image* icon : _icons) {
        icon->SetSprite(QelmSpriteMapper::Instance().GetPowerupIcon(powerupId));
        icon->SetEnabled(hasEnoughPowerups);
    }
}

void PowerupElement::SetName(bool hasEnoughPowerups) {
    const std::string term = NameTermOf(GetPowerupId());
    const std::string name = hasEnoughPowerups ? TryApplyTranslation(term) : term;
    // A name equal to its term means there is nothing to show: the powerup isn't revealed yet, or
    // the lookup gave the term back. The label is blanked so that no raw term appears.
    for (Text* label : _powerupNames) label->SetText(name == term ? "" : name);
}

void PowerupElement::SetPrice(bool hasEnoughPowerups) {
    // For a powerup that isn't purchasable the labels keep the text they had.
    if (!IsPurchasablePowerup(Powerup->Id)) return;
    const int price = StoreConfiguration::GetProduct(Powerup->Id)->Price;
    for (Text* label : _prices) label->SetText(hasEnoughPowerups ? std::to_string(price) : "");
}

void PowerupElement::SetRequiredPowerupOwnedCount() {
    const int missing = CountMissingPowerups(Powerup->Id);
    if (_powerupOwnedCount) {
        _powerupOwnedCount->SetActive(missing > 0);
        SetTextSafe(_powerupOwnedCount->GetComponentInChildren<Text>(), std::to_string(missing));
    }
    // Exactly one of three events goes out. If 2 are missing for the purchase, the reveal count
    // decides between the other two; with 0 missing the reveal count isn't asked.
    if (missing == 0) return _onEnoughPowerupsToUnlock.Raise();
    (HasEnoughPowerupsToReveal(Powerup->Id) ? _onEnoughPowerupsToReveal : _onNotEnoughPowerupsToReveal).Raise();
}

void PowerupElement::SetSelectedHighlight(bool highlighted) { SafeSetActive(_selectedHighlight, highlighted); }

void PowerupElement::SetEquipped() {
    const int carried = GetShownAnimal().powerupLoadout.GetSelectedPowerupForCategory(_category);
    SafeSetActive(_equippedIcon, Powerup && Powerup->Id == carried);
}

// An animal whose loadout can't be edited shows no badge, even for a new powerup.
void PowerupElement::SetNotification() { SafeSetActive(_notification, CanEditLoadout(GetShownAnimal().id) && IsNew()); }

void PowerupElement::RemoveNotification() {
    // A badge that isn't showing leaves the inventory untouched, which spares a save on each
    // tooltip.
    if (!_notification || !_notification->IsActiveSelf()) return;
    Storage::Inventory->RemoveItemNotification(GetPowerupId(), /*save=*/true);
    // Asks IsNew again instead of just hiding the badge: a tab clears only the powerup it carries
    // and stays marked while another of its category is new.
    SetNotification();
}

void PowerupElement::ShowTooltip_Powerup() {
    // A locked place keeps its notification, since the player hasn't seen the powerup's
    // description yet.
    if (_isLocked) return ShowTooltip_Locked();
    RemoveNotification();
    ShowBubble(GetNameTerm() + "_DESC");
}

void PowerupElement::ShowTooltip_Locked() { ShowBubble("CUSTOMIZE/UNLOCKED_AT_LEVEL"); }

// An empty place tells what belongs there.
std::string PowerupElement::GetNameTerm() const {
    return Powerup ? NameTermOf(Powerup->Id)
                   : PowerupCategorization::GetPowerupCategoryInfo(_category).LocalizationTerm();
}

void PowerupElement::ShowBubble(const std::string& descriptionTerm) {
    PopupBubble* bubble =
        PopupFactory::CreateFor(*GetObject(), {.Title = GetNameTerm(), .Description = descriptionTerm});
    // Both kinds of tooltip get the LEVEL value, though it was passed to Refresh for the locked
    // one.
    if (bubble) bubble->SetDescriptionParam("LEVEL", std::to_string(UnlockedAtLevel)).ShowAt(GetObject());
}

Sprite* GetPowerupBackground(PowerupCategory category) {
    const CategoryInfo* info = PowerupCategorization::TryGetPowerupCategoryInfo(category);
    return info ? FindAsset<Sprite>(info->UiPowerupPowerupBackground) : nullptr;
}

}  // namespace Vantrell::Game
