// Rescues runners that have fallen through the track: they stand still at the last powerup box that they have passed.
#pragma once

#include "simulation/behaviors/behavior.h"

namespace Vantrell::Qelm {

class FallThroughTeleport : public SessionBehavior {
public:
    static constexpr Fixed BoxBehindPadding = NOX::FixedMath::Create(5);  // a nearer box doesn't count
    static constexpr Fixed FinishLineOffset =
        NOX::FixedMath::Create(-30);  // who has finished may fall this much further

    using SessionBehavior::SessionBehavior;

    void FixedUpdate(int offset, bool inRewind) override;

private:
    Vector2D GetFallbackPosition(Fixed x, int offset) const;
};

}  // namespace Vantrell::Qelm
