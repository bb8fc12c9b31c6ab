// Players with a few animals and things to wear, and the ways to their screens.
#pragma once

#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/messages/animals.h"
#include "model/messages/purchases.h"
#include "model/season/events.h"
#include "ui/animals/details_screen.h"
#include "ui/menu/menu_players.h"

namespace Vantrell::Game {

constexpr int Fox = 1000, Rabbit = 1001, Cheetah = 1002, Bear = 1003, Boar = 1005, Raccoon = 1006, Penguin = 1007,
              Hippo = 1008, Chameleon = 1011;

inline void GiveExperience(int animalId, int amount) {
    Storage::Inventory->AddItem(ItemKinds::GetAnimalExperienceProductId(animalId), amount, false);
}

inline Qelm::AnimalState& Adopt(int animalId, int level = 1) {
    Storage::Inventory->AddItem(animalId, 1, false);
    Storage::Animals->AddAnimal(animalId);
    Storage::Animals->Get(animalId).level = level;
    return Storage::Animals->Get(animalId);
}

// For three days, to a player who may borrow.
inline void LendAnimal(int animalId) {
    const auto loan = std::make_shared<Qelm::LiveEvents::AnimalTryoutEvent>();
    loan->key = "loan";
    loan->endTime = (Current<Clock>().UtcNow() + TimeSpan::FromHours(76)).UnixMilliseconds();
    loan->animals.push_back({animalId, Qelm::AnimalState().powerupLoadout});
    Storage::Events->SetEvents({loan});
    Storage::Account->HasUnlockedFreeAnimalRotation = true;
    Storage::Animals->AddAnimal(animalId);
}

// Races with the fox, and has a bear of level 5 in a hat that is ready for the next, and a shelf of hats.
inline FakeServers& SignInKeeper(TestGame& game) {
    FakeServers& server = SignInRegular(game);
    Storage::Inventory->AddItem(Items::Coins, 4000, false);
    for (const int look : {3000, 3001, 3002, 3003, 3005, 3008, 4000, 5003, 34001, 37001})
        Storage::Inventory->AddItem(look, 1, false);
    Storage::Inventory->AddItem(3006, 1, true);
    Storage::Inventory->AddItem(6001, 1, true);
    GiveExperience(Fox, 10);
    GiveExperience(Bear, 262);
    Qelm::AnimalState& bear = Adopt(Bear, 5);
    bear.rank = GameConfiguration::GetRankFromTrophies(bear.trophies = 412);
    bear.SetOutfitItem(Qelm::OutfitIndex::Head, 3003);
    return server;
}

inline void OpenDetails(TestGame& game, int animalId, std::initializer_list<std::string_view> taps = {}) {
    AnimalUpgrade::Load(animalId);
    game.Settle();
    for (const std::string_view path : taps) game.TapAndSettle(path);
}

}  // namespace Vantrell::Game
