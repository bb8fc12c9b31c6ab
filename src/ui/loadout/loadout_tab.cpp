/*
 * Draws one category's place from the shown animal's loadout and passes a tap on to the screen
 * around it. ShowLoadout reads the model afresh, lets the base class draw the powerup, then lays
 * the special slot's lock over the result. SelectCategory reports outwards: first its event, then
 * the popup, then the lesson.
 */
#include "ui/loadout/loadout_tab.h"

#include <utility>

#include "model/account/player_account.h"
#include "model/storage.h"
#include "model/tables/powerup_categorization.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "ui/loadout/loadout_popup.h"
#include "ui/loadout/loadout_prompts.h"
#include "ui/loadout/slot_views.h"

namespace Vantrell::Game {

using namespace Utils::Extensions;

const ObjectType<PowerupElement_Loadout> PowerupElement_Loadout::Type{
    "PowerupElement_Loadout",
    PowerupElement::Type,
    Required<&PowerupElement_Loadout::_categoryTitleLocalize>(),
    Field<&PowerupElement_Loadout::_selectedPointer>(),
    Field<&PowerupElement_Loadout::_lockedBackground>(),
    Field<&PowerupElement_Loadout::_lockedLevelText>(),
    Field<&PowerupElement_Loadout::_highlight>(),
    Field<&PowerupElement_Loadout::_onTabChanged>(),
    Field<&PowerupElement_Loadout::_onChanged>(),
    Operation<&PowerupElement_Loadout::SelectCategory>(),
};

void PowerupElement_Loadout::ShowLoadout() {
    const int before = GetPowerupId();
    // The tab never passes itself as locked; an empty place still raises the locked event through
    // the base class.
    Refresh(FindPowerup(GetShownAnimal().powerupLoadout.GetSelectedPowerupForCategory(_category)), 0, false);
    _categoryTitleLocalize->SetTerm(PowerupCategorization::GetPowerupCategoryInfo(_category).LocalizationTerm());
    // The exchange comes first so that the first showing is always recorded but never raises
    // _onChanged. Going from powerup 0 to 12 later does raise it.
    if (std::exchange(_hasShown, true) && GetPowerupId() != before) _onChanged.Raise();

    const bool isLocked = _category == PowerupCategory::Special && !Storage::Account->HasUnlockedSpecial;
    SafeSetActive(_lockedBackground, isLocked);
    SetTextSafe(_lockedLevelText, std::to_string(GetSpecialSlotLevel()));
    for (Image* icon : _icons) icon->GetObject()->SetActive(!isLocked);
    if (_background) _background->GetObject()->SetActive(!isLocked);
}

void PowerupElement_Loadout::SelectCategory() {
    if (_onTabChanged) _onTabChanged->Raise();
    if (auto* popup = GetObject()->GetComponentInParent<PowerPopupManager>()) popup->UpdateSelectedCategory(_category);
    AdvanceLessonAtTab(*this);
}

void PowerupElement_Loadout::SetSelectedHighlight(bool highlighted) {
    PowerupElement::SetSelectedHighlight(highlighted);
    SafeSetActive(_selectedPointer, highlighted);
    _highlight.SetHighlight(highlighted);
}

bool PowerupElement_Loadout::IsNew() const {
    // Asks about the whole category instead of the carried powerup, so the base class's
    // SetNotification lights the badge for any new option behind this tab.
    return HasNewPowerup([this](PowerupCategory category) { return category == _category; });
}

}  // namespace Vantrell::Game
