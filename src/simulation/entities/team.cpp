/*
 * Answers questions about a runner's team; a runner whose Team is null gets false and -1.
 */
#include "simulation/entities/team.h"

#include <algorithm>

#include "simulation/entities/player_entity.h"

namespace Vantrell::Qelm {

bool QelmTeam::OnLocalPlayerTeam(const PlayerEntity& runner) {
    return runner.Team && std::ranges::any_of(runner.Team->Players, &Entity::IsLocalPlayer);
}

int TeamIdOf(const PlayerEntity& runner) { return runner.Team ? runner.Team->Id : -1; }

}  // namespace Vantrell::Qelm
