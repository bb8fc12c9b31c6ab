#include "model/config/game_configuration.h"

namespace Vantrell::Game {

const Rank* GameConfiguration::GetEliteRank() {
    for (const Rank& rank : Config::Game().Ranks) {
        if (rank.Name == ELITE_RANK_NAME) return &rank;
    }
    return nullptr;
}

}  // namespace Vantrell::Game
