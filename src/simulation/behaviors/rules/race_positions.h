// The places of the runners after each frame, and for how long the front of the field has been far ahead, which the
// drop rules answer.
#pragma once

#include <vector>

#include "simulation/behaviors/behavior.h"

namespace Vantrell::Qelm {

// A runner that has finished keeps its place; the others take the places behind those.
class GatherRacePositionsBehavior : public SessionBehavior {
public:
    using SessionBehavior::SessionBehavior;

    void FixedUpdate(int offset, bool /*inRewind*/) override { GatherRacePositions(offset); }
    void GatherRacePositions(int offset) override;

private:
    std::vector<PlayerEntity*> _stillRacing;  // scratch
};

// Counts SessionState::FirstPlaceFarFrames.
class LeaderTracker : public SessionBehavior {
public:
    using SessionBehavior::SessionBehavior;

    void FixedUpdate(int offset, bool inRewind) override;
};

// Counts SessionState::LeadingGroupFrames: the first two, in TwoVsTwo as a team, are far ahead of the third.
class LeadingGroupTracker : public SessionBehavior {
public:
    using SessionBehavior::SessionBehavior;

    void FixedUpdate(int offset, bool inRewind) override;
};

// The best placed runner that has not finished; null when there is none.
PlayerEntity* FindLeader(QelmSession& session, int offset);

}  // namespace Vantrell::Qelm
