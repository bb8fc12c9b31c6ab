// What animals and powerups are worth, from races of four bots that each bring another animal. Every animal should win
// about as often as the others, and a powerup should gain its user a little.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "authoring/surveys/race_plan.h"

namespace Vantrell::Authoring {

struct AnimalRecord {
    int races = 0;
    int wins = 0;
};

// Places gained in the six seconds after a use, beyond what a runner in that place gains anyway.
struct PowerupRecord {
    int uses = 0;
    double placesGained = 0;  // on average
};

struct WorthOfRivals {
    std::map<int, AnimalRecord> animals;    // by id
    std::map<int, PowerupRecord> powerups;  // by type, abilities too
};

WorthOfRivals SurveyRivals(const RacePlan& plan);
std::string TellRivals(const WorthOfRivals& worth);

}  // namespace Vantrell::Authoring
