/*
 * Lets the player try things on a copy of one animal's state and settles that copy at two moments.
 * A change of outfit remembers the owned part of it, and disabling the screen sends it through
 * outfit_commit. Both compare with what the model holds at that moment, and both do nothing for an
 * animal that the player can't use. A small badge finds the same copy through AnimalEditor to show
 * the animal's level.
 */
#include "ui/outfits/outfit_screen.h"

#include "app/online/player_choices.h"
#include "app/services/analytic_call.h"
#include "avatars/players/bars/level_badges.h"
#include "model/items/animals.h"
#include "model/items/outfit.h"
#include "model/messages/animals.h"
#include "model/storage.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"
#include "simulation/player_data/item_terms.h"
#include "ui/loadout/loadout_popup.h"
#include "ui/outfits/outfit_commit.h"

namespace Vantrell::Game {

const ObjectType<AnimalUpgradeOutfit> AnimalUpgradeOutfit::Type{"AnimalUpgradeOutfit",
                                                                BaseScene::Type,
                                                                Field<&AnimalUpgradeOutfit::_titleParams>(),
                                                                Field<&AnimalUpgradeOutfit::_specialPowerup>(),
                                                                Operation<&AnimalUpgradeOutfit::OpenSpecialPowerups>(),
                                                                Operation<&AnimalUpgradeOutfit::TakeLoadout>()};

void AnimalUpgradeOutfit::OnCreate() {
    BaseAnalyticCall::LogEvent("enter_animal_upgrade_outfit");
    const int animalId = ArgumentsOf<OutfitArguments>().AnimalId;
    // Filled before the subscription below, whose handler reads the id from it.
    _newOutfit = animalId > 0 ? Storage::Animals->Get(animalId) : Storage::Animals->GetCurrent();
    if (_titleParams) _titleParams->SetParameter("ANIMAL", NameTermOf(_newOutfit.id));
    _changes = OnOutfitChanged.Subscribe<&AnimalUpgradeOutfit::RememberOutfit>(this);
}

void AnimalUpgradeOutfit::OnStart() {
    Utils::Extensions::SafeSetActive(_specialPowerup, CanEditLoadout(_newOutfit.id));
}

void AnimalUpgradeOutfit::OpenSpecialPowerups() { PowerPopupManager::Load(_newOutfit.id, PowerupCategory::Special); }

void AnimalUpgradeOutfit::TakeLoadout() {
    // Takes the loadout alone; copying the whole state from the model would throw away what is
    // being tried on.
    _newOutfit.powerupLoadout = Storage::Animals->Get(_newOutfit.id).powerupLoadout;
}

bool AnimalUpgradeOutfit::CanDress() const {
    return Storage::Animals->CanUseAnimal(_newOutfit.id, /*includeFreeRotationAnimals=*/true);
}

// What the player owns is shown as worn at once, and so must outlast the game's death.
void AnimalUpgradeOutfit::RememberOutfit() {
    if (!CanDress()) return;
    const Qelm::AnimalState& saved = Storage::Animals->Get(_newOutfit.id);
    // A second copy, so that unowned things stay on the animal on screen while the owned part is
    // remembered.
    Qelm::AnimalState owned = _newOutfit;
    ReplaceNotOwnedAccessoriesWithStart(owned, saved);
    // Once set, it stays set. Say A is saved: putting on B remembers B, and going back to A equals
    // the saved outfit again, but A must still be remembered or B would stand.
    _isRemembered |= !Utils::Extensions::HasSameOutfit(saved, owned);
    if (_isRemembered) RememberChoice(SetAnimalOutfitRequest::For(owned));
}

// Here the working copy itself loses what isn't owned. The free function is called with its
// namespace because this member hides it.
void AnimalUpgradeOutfit::SendOutfit() {
    if (!CanDress()) return;
    const Qelm::AnimalState& saved = Storage::Animals->Get(_newOutfit.id);
    ReplaceNotOwnedAccessoriesWithStart(_newOutfit, saved);
    // Also the old outfit, if another one was remembered in between.
    if (_isRemembered || !Utils::Extensions::HasSameOutfit(saved, _newOutfit))
        Game::SendOutfit(_newOutfit, OutfitRequest::OutfitOnly);
}

// A level's badge that shows the level of the animal that is being dressed.
class SetAnimalLevelText final : public PlayerLevel {
public:
    static const ObjectType<SetAnimalLevelText> Type;

private:
    void OnStart() override {
        // Whichever animal was upgraded, the level of the one being dressed is read again.
        _upgrades = Storage::Animals->OnAnimalUpgraded.Subscribe([this](int) { Show(); });
        Show();
    }
    void Show() {
        // Without an editor the badge stays as it is.
        if (AnimalEditor* editor = AnimalEditor::Find())
            Set(Storage::Animals->GetLevel(editor->GetAnimalState().id), /*canLevelUp=*/false);
    }

    Subscription _upgrades;
};

const ObjectType<SetAnimalLevelText> SetAnimalLevelText::Type{"SetAnimalLevelText", PlayerLevel::Type};

}  // namespace Vantrell::Game
