// Players with a few powerups, and the ways to their screens.
#pragma once

#include "model/items/animals.h"
#include "model/store/store_configuration.h"
#include "ui/customize/customize.h"
#include "ui/loadout/loadout_popup.h"
#include "ui/menu/menu_players.h"

namespace Vantrell::Game {

constexpr int Sparks = 105;

inline void GivePowerups(std::initializer_list<int> powerupIds) {
    for (const int id : powerupIds) Storage::Inventory->AddItem(id, 1, false);
    Animals::ResetPowerupsNotOwned(Storage::Animals->GetCurrent());
}

// Has six powerups beyond the first three, of which the Party Balloon is new, and sparks for another.
inline FakeServers& SignInCollector(TestGame& game) {
    FakeServers& server = SignInRegular(game);
    GivePowerups({7002, 7003, 7100, 7300, 7303});
    Storage::Inventory->AddItem(7102, 1, true);
    Storage::Inventory->AddItem(Sparks, 140, false);
    return server;
}

// All steps of the introduction are done but these, and the player has sparks.
inline FakeServers& SignInPupil(TestGame& game, std::initializer_list<OnboardingSetting> openSteps) {
    FakeServers& server = SignInRegular(game);
    for (const OnboardingSetting step : openSteps) Storage::Account->SetIsOnboardingStepCompleted(step, false);
    Storage::Inventory->AddItem(Sparks, 60, false);
    return server;
}

inline void OpenLoadout(TestGame& game, PowerupCategory category = PowerupCategory::Aggressive, int animalId = 1000) {
    PowerPopupManager::Load(animalId, category);
    game.RunFor(0.6);
}

// The fox is at this level and has the experience for the next; a rabbit carries other powerups.
inline FakeServers& SignInTrainer(TestGame& game, int level) {
    FakeServers& server = SignInCollector(game);
    Storage::Animals->GetCurrent().level = level;
    Storage::Inventory->AddItems({{1001, 1}, {3000, 1}, {3003, 1}, {Items::Coins, 2000}}, false);
    Storage::Inventory->AddItem(ItemKinds::GetAnimalExperienceProductId(1000),
                                StoreConfiguration::GetAnimalExperienceRequiredToLevel(level) + 70, false);
    Storage::Animals->AddAnimal(1001);
    Storage::Animals->Get(1001).powerupLoadout = {7003, 7102, 0, 7200, 7401, 0, 0};
    return server;
}

inline void OpenCustomize(TestGame& game, Customize::Tab tab) {
    Customize::Load(0, tab, /*additive=*/true);
    game.RunFor(1);
}

inline void OpenLevels(TestGame& game) {
    Storage::Animals->SetSeenAnimalPath(1000);
    OpenCustomize(game, Customize::Tab::Level);
}

}  // namespace Vantrell::Game
