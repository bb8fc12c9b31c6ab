// What reaching a level brings an animal, as the level track and the upgrade preview show it: the first of its rewards.
#pragma once

namespace Vantrell {
class LocalizedText;
}

namespace Vantrell::Game {

struct LevelReward {
    enum class Kind {
        Avatar,   // the animal itself at level 1, later a skin
        Ability,  // a lesson about the animal's own, which it has from the start
        Currency,
        Accessory,  // and whatever else there is
        Error,      // the catalogue has nothing for that level
    };

    Kind Is = Kind::Error;
    int ProductId = 0;
    int Amount = 1;

    bool operator==(const LevelReward&) const = default;
};

LevelReward GetLevelReward(int animalId, int level);
void ShowName(const LevelReward& reward, LocalizedText& label);

}  // namespace Vantrell::Game
