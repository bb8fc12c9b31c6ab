// What an Elites season brought the player. It comes with a message, and the screen of the season's end shows it.
#pragma once

#include <array>
#include <utility>

#include "foundation/json/fields.h"

namespace Vantrell::Game {

enum class ElitesLeagueType : int { None, Friends, Division, Global };

constexpr auto DeclaredNames(ElitesLeagueType) {
    using enum ElitesLeagueType;
    return std::array{std::pair{None, "None"}, std::pair{Friends, "Friends"}, std::pair{Division, "Division"},
                      std::pair{Global, "Global"}};
}

struct ElitesRewardActionData {
    ElitesLeagueType LeagueType = ElitesLeagueType::None;
    int Position = 0;
    int ElitesPoints = 0;
    int Season = 0;  // its number; 0 for the one before the present

    static constexpr auto Fields() {
        return FieldList(Field("elitesLeagueType", &ElitesRewardActionData::LeagueType),
                         Field("position", &ElitesRewardActionData::Position),
                         Field("elitesPoints", &ElitesRewardActionData::ElitesPoints),
                         Field("season", &ElitesRewardActionData::Season));
    }
};

}  // namespace Vantrell::Game
