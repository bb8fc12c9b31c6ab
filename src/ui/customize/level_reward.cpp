/*
 * Works out which single reward stands for a level, from fixed rules first and the store's
 * catalogue after them, and puts its name on a label.
 */
#include "ui/customize/level_reward.h"

#include "model/store/store_configuration.h"
#include "platform/text/localized_text.h"
#include "simulation/config/avatar_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/player_data/item_terms.h"

namespace Vantrell::Game {

LevelReward GetLevelReward(int animalId, int level) {
    using enum LevelReward::Kind;
    if (level == 1) return {Avatar, animalId};

    const Qelm::AvatarConfig* avatar = Config::QelmConfig().TryGetAvatarConfig(animalId);
    // Comes before the catalogue, so at this level the lesson hides whatever else the level
    // brings.
    if (avatar && level == Config::Store().AnimalLevelUnlockAbility) return {Ability, avatar->ArsenalConfig.Ability};

    const ItemCounts* rewards = StoreConfiguration::TryGetRewardAtLevel(animalId, level);
    if (!rewards) return {};
    const auto [id, amount] = *rewards->begin();
    return {ItemKinds::IsCurrency(id) ? Currency : ItemKinds::IsSkin(id) ? Avatar : Accessory, id, amount};
}

void ShowName(const LevelReward& reward, LocalizedText& label) {
    using enum LevelReward::Kind;
    const std::string name = reward.Is == Error ? "" : NameTermOf(reward.ProductId);
    label.SetTerm(reward.Is == Ability ? "CUSTOMIZE/ABILITY_LESSON" : name);
    // The lesson's text has a gap for the ability's name, so the name goes in as a parameter and
    // not as the term.
    if (reward.Is == Ability) label.SetParameter("ABILITY", name);
}

}  // namespace Vantrell::Game
