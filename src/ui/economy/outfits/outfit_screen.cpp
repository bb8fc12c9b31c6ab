/*
 * Sets up the screen on which an animal is dressed, and sends the result. OnCreate takes a working
 * copy of the animal's state, and SendOutfit hands that copy to CommitOutfit together with the
 * stored state. A small badge class shows the level of the animal in the editor.
 */
#include "ui/economy/outfits/outfit_screen.h"

#include "app/services/analytic_call.h"
#include "model/items/animals.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"
#include "simulation/player_data/item_terms.h"
#include "ui/economy/outfits/outfit_commit.h"
#include "ui/players/bars/level_badges.h"

namespace Vantrell::Game {

const ObjectType<AnimalUpgradeOutfit> AnimalUpgradeOutfit::Type{"AnimalUpgradeOutfit", BaseScene::Type,
                                                                Field<&AnimalUpgradeOutfit::_titleParams>()};

void AnimalUpgradeOutfit::OnCreate() {
    BaseAnalyticCall::LogEvent("enter_animal_upgrade_outfit");
    const int animalId = ArgumentsOf<OutfitArguments>().AnimalId;
    // An id of 0 or less means that the caller named no animal, and the current one is taken.
    _newOutfit = animalId > 0 ? Storage::Animals->Get(animalId) : Storage::Animals->GetCurrent();
    if (_titleParams) _titleParams->SetParameter("ANIMAL", NameTermOf(_newOutfit.id));
}

void AnimalUpgradeOutfit::SendOutfit() {
    // Animals of the free rotation may be dressed too; for one that can't be used nothing is sent.
    if (!Storage::Animals->CanUseAnimal(_newOutfit.id, /*includeFreeRotationAnimals=*/true)) return;
    CommitOutfit(_newOutfit, Storage::Animals->Get(_newOutfit.id), OutfitRequest::OutfitOnly);
}

// A level's badge that shows the level of the animal that is being dressed.
class SetAnimalLevelText final : public PlayerLevel {
public:
    static const ObjectType<SetAnimalLevelText> Type;

private:
    void OnStart() override {
        // Without an editor the badge keeps what the scene gave it.
        if (AnimalEditor* editor = AnimalEditor::Find()) Set(editor->GetAnimalState().level, /*canLevelUp=*/false);
    }
};

const ObjectType<SetAnimalLevelText> SetAnimalLevelText::Type{"SetAnimalLevelText", PlayerLevel::Type};

}  // namespace Vantrell::Game
