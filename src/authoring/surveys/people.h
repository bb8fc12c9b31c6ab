// How often people win against three bots, by how they play and how good the bots are. A race should be kind to
// beginners and still reward care: who presses buttons blindly must not win by it.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "authoring/surveys/race_plan.h"
#include "simulation/entities/player_entity.h"

namespace Vantrell::Authoring {

enum class PlayStyle {
    Blind,     // presses everything again and again
    Beginner,  // jumps when it gets stuck, and throws at times
    Fair,      // jumps at walls, thorns and pits, but overlooks one in seven; aims at who runs ahead
};
inline constexpr std::array playStyles = {PlayStyle::Blind, PlayStyle::Beginner, PlayStyle::Fair};
inline constexpr int difficultyCount = 4;

struct WinsOfPeople {
    int races = 0;
    std::array<std::array<int, difficultyCount>, playStyles.size()> wins{};  // by style, then by difficulty

    int Percent(PlayStyle style, Qelm::BotDifficultySetting difficulty) const;
};

WinsOfPeople SurveyPeople(const RacePlan& plan);
std::string TellPeople(const WinsOfPeople& wins);

}  // namespace Vantrell::Authoring
