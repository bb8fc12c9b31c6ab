/*
 * Joins the tabs, the options and the info panel around one animal and one selected powerup.
 * Opening a category rebuilds the options and picks a powerup to show; a tap equips first and
 * selects second; a purchase equips, rebuilds and then acts like a tap. All of them end in Select,
 * which redraws the three parts from the model. Changes to a loadout that may be edited are
 * remembered at each step and sent when the screen is destroyed.
 */
#include "ui/loadout/loadout_popup.h"

#include "app/online/player_choices.h"
#include "app/screens/open_screen.h"
#include "app/services/analytic_call.h"
#include "model/account/player_account.h"
#include "model/config/award_configuration.h"
#include "model/items/animals.h"
#include "model/messages/animals.h"
#include "model/messages/purchases.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "model/tables/powerup_categorization.h"
#include "platform/objects/object_fields.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/player_data/item_terms.h"
#include "ui/loadout/info_panel.h"
#include "ui/loadout/loadout_options.h"
#include "ui/loadout/loadout_tab.h"
#include "ui/menu/onboarding/onboarding_prompter.h"
#include "ui/road/runners_road.h"

namespace Vantrell::Game {

const ObjectType<PowerPopupManager> PowerPopupManager::Type{
    "PowerPopupManager",
    BaseScene::Type,
    Required<&PowerPopupManager::_title>(),
    Required<&PowerPopupManager::_categoryDescription>(),
    Required<&PowerPopupManager::_powerupInfoPanel>(),
    Required<&PowerPopupManager::_powerupOptionsList>(),
    Required<&PowerPopupManager::_powerupCategoryButtons>(),
    Required<&PowerPopupManager::_closeAnimalPowerPopupEvent>(),
    Field<&PowerPopupManager::_fullScreenBlocker>(),
    Operation<&PowerPopupManager::OnClickLockedInfo>(),
};

void PowerPopupManager::Load(int animalId, PowerupCategory category) {
    OpenScreen(LoadoutArguments{animalId, category});
}

Qelm::AnimalState& PowerPopupManager::GetAnimalState() { return Storage::Animals->Get(_animalId); }

void PowerPopupManager::OnCreate() {
    const int asked = ArgumentsOf<LoadoutArguments>().AnimalId;
    // Settled once for the life of the screen, so the loadout edited and the one sent at the end
    // belong to the same animal even if another gets selected meanwhile.
    _animalId = ItemKinds::IsAnimal(asked) ? asked : Storage::Animals->AnimalId();
    BaseAnalyticCall::LogEvent("enter_animal_upgrade_powerups");
}

void PowerPopupManager::OnStart() {
    _title->SetParameter("ANIMAL", NameTermOf(_animalId));
    UpdateSelectedCategory(ArgumentsOf<LoadoutArguments>().CategoryToOpen);
}

void PowerPopupManager::OnDestroy() {
    // Sends the whole loadout, whether or not anything was changed. For an animal whose loadout
    // can't be edited nothing is sent, but the event is raised all the same.
    if (CanEditLoadout(_animalId)) SendChoice(SetAnimalPowerupsRequest::For(GetAnimalState()));
    _closeAnimalPowerPopupEvent->Raise();
}

void PowerPopupManager::UpdateSelectedCategory(PowerupCategory category) {
    _selectedCategory = category;
    _categoryDescription->SetTerm(PowerupCategorization::GetPowerupCategoryInfo(category).LocalizationTerm() + "_DESC");
    // The list must be rebuilt before the lines below, which take its first powerup and highlight
    // one of its options.
    _powerupOptionsList->DisplayOptions(category);
    for (PowerupElement_Loadout* tab : _powerupCategoryButtons)
        tab->SetSelectedHighlight(tab->GetCategory() == category);

    const int carried = GetAnimalState().powerupLoadout.GetSelectedPowerupForCategory(category);
    // The carried powerup comes first, then the first option, but neither is selected unless the
    // player has it. With an empty place and a first option still to be bought, Select gets 0 and
    // the panel shows no powerup.
    const int first = FindPowerup(carried) ? carried : _powerupOptionsList->GetFirstPowerupId();
    Select(HasPowerup(first) ? first : 0);
}

// Changes only what is shown, not the loadout. The tabs read the loadout afresh here, so a change
// to it must be made before this call.
void PowerPopupManager::Select(int powerupId) {
    _selectedPowerupId = powerupId;
    for (PowerupElement_Loadout* tab : _powerupCategoryButtons) tab->ShowLoadout();
    _powerupInfoPanel->UpdateSelectedPowerup(powerupId);
    _powerupOptionsList->UpdateHighlightedPowerup(powerupId);
}

void PowerPopupManager::Equip(int powerupId) {
    // What is remembered next is the loadout as it stands after the attempt, whether or not the
    // powerup went in.
    TryEquipPowerup(_animalId, powerupId);
    if (CanEditLoadout(_animalId)) RememberChoice(SetAnimalPowerupsRequest::For(GetAnimalState()));
}

void PowerPopupManager::OnClickPowerupOption(const PowerupConfig& powerup) {
    Equip(powerup.Id);
    // Runs even if the powerup couldn't be equipped, so a tap on one that isn't owned brings up
    // its offer or the reason against it.
    Select(powerup.Id);
}

void PowerPopupManager::OnClickLockedInfo() {
    // The way leads on only from the special tab and only while that slot is locked; otherwise the
    // tap does nothing.
    if (Storage::Account->HasUnlockedSpecial || _selectedCategory != PowerupCategory::Special) return;
    OpenScreen(RunnersRoadArguments{Config::Awards().RunnersRoad.GetUnlockSpecialStepIndex()});
}

void PowerPopupManager::SuccessCallback(const Request*, const Response& response) {
    const auto* purchase = response.As<PurchaseItemResponse>();
    // Other answers and an empty reward map give 0. Only the first entry of the map is looked at.
    const int bought = purchase && !purchase->RewardMap.empty() ? purchase->RewardMap.begin()->first : 0;
    if (!ItemKinds::IsPowerup(bought)) return;

    // The next lesson may be due at once, and begins at its tab.
    OnboardingPrompterManager::NextStep(GetObject()->GetScene(), 0);

    // Equipped here already because the player may have changed tabs while waiting for the answer.
    // The bought powerup is then not among the options and ClickPowerup finds nothing.
    Equip(bought);
    _powerupOptionsList->DisplayOptions(_selectedCategory);  // one more is owned, which may reveal others
    // The rebuilt options carry no highlight yet. Either the click selects the bought powerup, or
    // the former selection is put back on the new cells.
    if (!_powerupOptionsList->ClickPowerup(bought)) Select(_selectedPowerupId);
}

}  // namespace Vantrell::Game
