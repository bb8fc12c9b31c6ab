// How fast a time is on each track: races pay a bonus for the fastest of a hundred, of ten and of two. People run about
// as bots of all difficulties do together.
#pragma once

#include <map>
#include <string>

#include "authoring/surveys/race_plan.h"

namespace Vantrell::Authoring {

using FinishTimes = std::map<int, std::map<int, int>>;  // by map: milliseconds by percentile

FinishTimes SurveyFinishTimes(const RacePlan& plan);

// As the server reads them, a line for each map.
std::string WriteFinishTimes(const FinishTimes& times);

}  // namespace Vantrell::Authoring
