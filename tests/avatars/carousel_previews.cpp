/*
 * Stages the animal carousel for two previews: a new player with one animal and a collector with
 * several. The inventory and the animals in storage are filled first, then the scene is loaded and
 * run for one frame.
 */
#include "app/screens/scene_manager.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/storage.h"
#include "support/screens/previews.h"

namespace Vantrell::Game {

namespace {

void OpenCarousel(TestGame& game, std::initializer_list<int> owned, int selected) {
    for (const int id : owned) {
        Storage::Inventory->AddItem(id, 1, false);
        Storage::Animals->AddAnimal(id);
    }
    Storage::Animals->SetAnimal(selected);
    SceneManager::Load(Scene::Animals);
    game.RunFrames(1);
}

void ShowCollector(TestGame& game) {
    Storage::Inventory->AddItem(Items::Coins, 4200, false);
    Storage::Inventory->AddItem(ItemKinds::GetAnimalExperienceProductId(1001), 999, false);
    Storage::Inventory->AddItem(1004, 1, true);
    // 1003 goes in ahead of OpenCarousel so that its level, rank, trophies and hat can be set
    // through the reference before the scene loads.
    Storage::Animals->AddAnimal(1003);
    Qelm::AnimalState& bear = Storage::Animals->Get(1003);
    bear.level = 7;
    bear.rank = 5;
    bear.trophies = 1234;
    bear.SetOutfitItem(Qelm::OutfitIndex::Head, 3003);
    OpenCarousel(game, {1000, 1001, 1003, 1004}, 1003);
}

const Previews carouselPreviews{
    {"Carousel/NewPlayer", [](TestGame& game) { OpenCarousel(game, {1000}, 1000); }},
    {"Carousel/Collector", ShowCollector},
};

}  // namespace

}  // namespace Vantrell::Game
