// An invisible area that tells bots what the track needs of them. Its bans hold while a bot is inside; its chances to
// jump and to slam are offered to each bot once in a race.
#pragma once

#include "simulation/behaviors/track/track_behavior.h"

namespace Vantrell::Qelm {

class BotEntity;

class GameplayAIEntityBehavior : public TrackBehavior {
public:
    using TrackBehavior::TrackBehavior;

    void FixedUpdate(int offset, bool inRewind) override;

private:
    void OnTouch(Entity& other, const NOX::NOXCollider& /*otherCollider*/, int /*offset*/) override {
        NoteTouch(other);
    }
    void ApplyDataToBotState(BotEntity& bot) const;
};

}  // namespace Vantrell::Qelm
