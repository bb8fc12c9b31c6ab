/*
 * Finds what an animal gains at a level by trying the sources in order: the animal itself at level
 * 1, its ability at the configured level, then the store's rewards.
 */
#include "ui/economy/customise/level_reward.h"

#include "model/store/store_configuration.h"
#include "simulation/config/avatar_config.h"
#include "simulation/config/qelm_config.h"

namespace Vantrell::Game {

LevelReward GetLevelReward(int animalId, int level) {
    using enum LevelReward::Kind;
    if (level == 1) return {Avatar, animalId};

    const Qelm::AvatarConfig* avatar = Config::QelmConfig().TryGetAvatarConfig(animalId);
    if (avatar && level == Config::Store().AnimalLevelUnlockAbility) return {Ability, avatar->ArsenalConfig.Ability};

    const ItemCounts* rewards = StoreConfiguration::TryGetRewardAtLevel(animalId, level);
    if (!rewards) return {};
    // Only the first entry counts, so a list that is found mustn't be empty.
    const auto [id, amount] = *rewards->begin();
    return {ItemKinds::IsCurrency(id) ? Currency : ItemKinds::IsSkin(id) ? Avatar : Accessory, id, amount};
}

}  // namespace Vantrell::Game
