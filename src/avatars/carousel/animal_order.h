// The rows of the carousel, and the orders in which they can stand.
#pragma once

#include <vector>

#include "model/store/product.h"
#include "simulation/player_data/animal_state.h"

namespace Vantrell::Game {

// The first two are named for what stands at the right end.
enum class AvatarSortBy : int { MostTrophies, LeastTrophies, ClosestToNextRank, AnimalLevel, AnimalId };
constexpr auto DeclaredNames(AvatarSortBy) {
    using enum AvatarSortBy;
    return std::array{std::pair{MostTrophies, "MostTrophies"}, std::pair{LeastTrophies, "LeastTrophies"},
                      std::pair{ClosestToNextRank, "ClosestToNextRank"}, std::pair{AnimalLevel, "AnimalLevel"},
                      std::pair{AnimalId, "AnimalId"}};
}

struct AvatarModel {
    Qelm::AnimalState State;
    bool IsExcludedFromOffers = false;
    int TrophiesToNextRank = 0;
};

// Every animal that the catalogue shows, owned or not.
std::vector<AvatarModel> GetAvatarModels();
void SortAvatars(std::vector<AvatarModel>& models, AvatarSortBy order);

}  // namespace Vantrell::Game
