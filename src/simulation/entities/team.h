// Two runners who win and lose together, in TwoVsTwo.
#pragma once

#include <vector>

namespace Vantrell::Qelm {

class PlayerEntity;

struct QelmTeam {
    int Id;
    std::vector<PlayerEntity*> Players;

    static bool OnLocalPlayerTeam(const PlayerEntity& runner);
};

int TeamIdOf(const PlayerEntity& runner);  // -1 without a team

}  // namespace Vantrell::Qelm
