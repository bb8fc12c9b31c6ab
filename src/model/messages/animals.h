// Which animal races, what it wears and carries, and its level. Screens change the model first and the server confirms;
// only a new level waits for the answer.
#pragma once

#include <vector>

#include "model/items/item_counts.h"
#include "model/messages/message.h"
#include "simulation/player_data/animal_state.h"

namespace Vantrell::Game {

struct SelectAnimalRequest {
    static constexpr auto RequestType = RequestTypes::Normal::SelectAnimalMessage;
    int AnimalId = 0;
    static constexpr auto Fields() { return FieldList(Field("a", &SelectAnimalRequest::AnimalId)); }
};
struct SelectAnimalResponse {};

struct SetOutfitRequest {
    static constexpr auto RequestType = RequestTypes::Normal::SetOutfitMessage;
    // The values go in by position, so their order must follow that of the members below: outfit,
    // id, selection, swappable. The last three are all int, and a swap among them would compile
    // without a word: id 7 and selection 2 would become animal 2 with selection 7.
    static SetOutfitRequest For(const Qelm::AnimalState& animal) {
        return {animal.outfit, animal.id, animal.powerupSelection, animal.swappablePowerup};
    }
    std::vector<int> Outfit;
    int AnimalId = 0;
    int PowerUpSelection = 0;
    int SwappablePowerup = 0;
    static constexpr auto Fields() {
        return FieldList(Field("s", &SetOutfitRequest::Outfit), Field("a", &SetOutfitRequest::AnimalId),
                         Field("p", &SetOutfitRequest::PowerUpSelection),
                         Field("sp", &SetOutfitRequest::SwappablePowerup));
    }
};
struct SetOutfitResponse {};

struct SetAnimalOutfitRequest {
    static constexpr auto RequestType = RequestTypes::Normal::SetAnimalOutfitMessage;
    // Here the id comes before the outfit, the other way round from SetOutfitRequest, while the
    // keys a and s mean the same in both.
    static SetAnimalOutfitRequest For(const Qelm::AnimalState& animal) { return {animal.id, animal.outfit}; }
    int AnimalId = 0;
    std::vector<int> Outfit;
    static constexpr auto Fields() {
        return FieldList(Field("a", &SetAnimalOutfitRequest::AnimalId), Field("s", &SetAnimalOutfitRequest::Outfit));
    }
};
struct SetAnimalOutfitResponse {};

struct SetAnimalPowerupsRequest {
    static constexpr auto RequestType = RequestTypes::Normal::SetAnimalPowerupsMessage;
    static SetAnimalPowerupsRequest For(const Qelm::AnimalState& animal) { return {animal.id, animal.powerupLoadout}; }
    int AnimalId = 0;
    // The whole loadout travels under p, the key that SetOutfitRequest has for a single number, so
    // a p can be read only by knowing which message it is in.
    Qelm::PowerupLoadout PowerupLoadout;
    static constexpr auto Fields() {
        return FieldList(Field("a", &SetAnimalPowerupsRequest::AnimalId),
                         Field("p", &SetAnimalPowerupsRequest::PowerupLoadout));
    }
};
struct SetAnimalPowerupsResponse {};

struct LevelUpAnimalRequest {
    static constexpr auto RequestType = RequestTypes::Normal::LevelUpAnimalMessage;
    int AnimalId = 0;
    // The level to reach, not the number of steps: an animal that goes from 4 to 5 has 5 here, not
    // 1.
    int TargetLevel = 0;
    int CurrencyType = 0;  // the item id of coins or gems
    static constexpr auto Fields() {
        return FieldList(Field("animalId", &LevelUpAnimalRequest::AnimalId),
                         Field("targetLevel", &LevelUpAnimalRequest::TargetLevel),
                         Field("currencyType", &LevelUpAnimalRequest::CurrencyType));
    }
};
// Gains and costs come apart, but both are ItemCounts: exchanging the two keys would still
// compile, and would book the price as a reward.
struct LevelUpAnimalResponse {
    ItemCounts Rewards;
    ItemCounts Costs;
    static constexpr auto Fields() {
        return FieldList(Field("a", &LevelUpAnimalResponse::Rewards), Field("b", &LevelUpAnimalResponse::Costs));
    }
};

}  // namespace Vantrell::Game
