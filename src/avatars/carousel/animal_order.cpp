/*
 * Builds the carousel's list from the configured avatars, the store's products and the player's
 * stored state, and sorts it in place by one of several keys.
 */
#include "avatars/carousel/animal_order.h"

#include <algorithm>

#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "simulation/config/avatar_config.h"
#include "simulation/config/qelm_config.h"

namespace Vantrell::Game {

std::vector<AvatarModel> GetAvatarModels() {
    std::vector<AvatarModel> models;
    for (const Qelm::AvatarConfig* avatar : Config::QelmConfig().Avatars) {
        const Product* product = StoreConfiguration::GetProduct(avatar->id, ProductKind::Animal);
        if (!product || product->Hidden) continue;
        const Qelm::AnimalState& state = Storage::Animals->Get(avatar->id);
        const int required = GameConfiguration::GetTrophiesRequiredToRankUp(state.rank);
        // With 100 trophies required and 80 owned this is 20.
        models.push_back({state, product->ExcludeFromOffers, required - state.trophies});
    }
    return models;
}

void SortAvatars(std::vector<AvatarModel>& models, AvatarSortBy order) {
    // Keys sort upwards, so a minus sign puts the largest first: 300 becomes -300 and goes before
    // -100. Where the second value is 0, equal rows keep the order that they had.
    std::ranges::stable_sort(models, {}, [order](const AvatarModel& model) -> std::pair<int, int> {
        switch (order) {
            case AvatarSortBy::MostTrophies:
                return {model.State.trophies, 0};
            case AvatarSortBy::LeastTrophies:
                return {-model.State.trophies, 0};
            case AvatarSortBy::ClosestToNextRank:
                return {model.TrophiesToNextRank, 0};
            case AvatarSortBy::AnimalLevel:
                return {-model.State.level, 0};
            case AvatarSortBy::AnimalId:
                break;
        }
        // False sorts before true, so animals that are excluded from offers come last, and each
        // group goes by id.
        return {model.IsExcludedFromOffers, model.State.id};
    });
}

}  // namespace Vantrell::Game
