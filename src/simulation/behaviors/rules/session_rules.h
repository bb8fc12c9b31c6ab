// The rules of a race that belong to no single entity: places, rescue, the finish, and what boxes may give.
#pragma once

#include <memory>
#include <vector>

#include "simulation/behaviors/behavior.h"

namespace Vantrell::Qelm {

// For the session's game mode, in the order in which they run. TwoVsTwo draws from the session's random numbers here.
// The session then calls SetupBehavior(0) of each.
std::vector<std::unique_ptr<SessionBehavior>> CreateSessionRules(QelmSession& session);

}  // namespace Vantrell::Qelm
