// Which animal a widget shows. Widgets serve several screens, so they ask instead of being told: it is that of the
// newest open screen that is about one animal, and the selected one where there is none.
#pragma once

#include <optional>
#include <vector>

#include "app/screens/base_scene.h"
#include "foundation/event.h"
#include "simulation/player_data/animal_state.h"

namespace Vantrell::Game {

// A screen about one animal. The details screen shows it as the model has it.
class AnimalScene : public BaseScene {
public:
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }
    virtual Qelm::AnimalState& GetAnimalState() = 0;
};

// One whose GetAnimalState is a working copy, which it commits on closing (outfits/outfit_commit.h).
class AnimalEditor : public AnimalScene {
public:
    static AnimalEditor* Find();  // the newest that is open; null when there is none

    void SetOutfit(std::vector<int> outfit);

    Event<> OnOutfitChanged;
};

// Not to be kept: it lies in the model or in a screen.
Qelm::AnimalState& GetShownAnimal();

// For widgets that only work on the details screen: its animal. Without that screen it logs an error and gives none.
std::optional<int> TryGetAnimalInFocus();

// Friends see the player online again, or in the party. For screens that told them something else.
void ReportBackInMenu();

}  // namespace Vantrell::Game
