#include "ui/menu/ended_loan.h"

#include "app/screens/modal_dialogue.h"
#include "model/items/animals.h"
#include "model/storage.h"
#include "simulation/player_data/item_terms.h"
#include "ui/outfits/outfit_commit.h"

namespace Vantrell::Game {

namespace {

const int firstAnimal = Qelm::AnimalState().id;

}  // namespace

bool HasChosenLoanEnded() {
    const int chosen = Storage::Animals->LastChosenId();
    return chosen != firstAnimal && !Storage::Animals->CanRaceWith(chosen);
}

void TellOfEndedLoan() {
    if (!HasChosenLoanEnded()) return;  // another has been chosen while this waited
    Animals& animals = *Storage::Animals;
    const int gone = animals.LastChosenId();
    // A login may have brought another one, which the device doesn't remember by itself.
    animals.SetAnimal(animals.CanRaceWith(animals.AnimalId()) ? animals.AnimalId() : firstAnimal);
    SendSelectedAnimal();
    ModalDialogue::Show("ANIMALS/LOAN_ENDED_HEADER", "ANIMALS/LOAN_ENDED_BODY", ModalDialogue::DefaultAcceptButton(),
                        {}, {}, {}, {{"ANIMAL", NameTermOf(gone)}, {"OTHER", NameTermOf(animals.AnimalId())}});
}

}  // namespace Vantrell::Game
