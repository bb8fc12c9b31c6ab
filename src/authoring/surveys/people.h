// How often people win against three bots, by how they play and how good the bots are. A race should be kind to
// beginners and still reward care: who presses buttons blindly must not win by it.
#pragma once

#include <string>

#include "authoring/surveys/race_plan.h"
#include "simulation/entities/player_entity.h"

namespace Vantrell::Authoring {

enum class PlayStyle {
    Blind,     // presses everything again and again
    Beginner,  // jumps when it gets stuck, and throws at times
    Fair,      // jumps at walls, thorns and pits, but overlooks one in seven; aims at who runs ahead
};

// In % of the races.
int WinsOfPeople(const RacePlan& plan, PlayStyle style, Qelm::BotDifficultySetting difficulty);

std::string SurveyPeople(const RacePlan& plan);  // a table of all styles and difficulties

}  // namespace Vantrell::Authoring
