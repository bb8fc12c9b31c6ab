// What one write of a runner's animation looks at. A rival's jumps, climbs and powerups are read from a round trip ago,
// where they are known instead of guessed; where it is and whether it lives is read from the present.
#pragma once

#include <algorithm>

#include "simulation/entities/player_entity.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Game {

struct AnimationMoment {
    static constexpr int LongestOffset = 28;  // the snapshot before it is the oldest there is

    AnimationMoment(Qelm::PlayerEntity& runner, int roundTripFrames)
        : Runner(runner),
          Session(runner.GetSession()),
          Frame(std::max(Session.GetFrameCounter() - 1, 0)),
          Offset(runner.IsLocalPlayer ? 0 : std::clamp(roundTripFrames, 0, LongestOffset)),
          DelayedFrame(Frame - Offset),
          Delayed(runner.GetPlayerState(Offset)),
          Current(runner.GetPlayerState(0)),
          Floats(runner.GetAnimation()->Floats),
          Toggles(runner.GetAnimation()->Toggles),
          Triggers(runner.GetAnimation()->Triggers) {}

    // The stamp is no part of what is compared, sent or read by the race.
    void ShowHit(float x, float y) const { Delayed.NonSerialized_TriggerHit(x, y, Session.GetFrameCounter()); }

    Qelm::PlayerEntity& Runner;
    const Qelm::QelmSession& Session;
    const int Frame;  // the last that was simulated
    const int Offset;
    const int DelayedFrame;
    Qelm::PlayerState& Delayed;
    const Qelm::PlayerState& Current;

    Qelm::PlayerAnimationData::FloatParameters& Floats;
    Qelm::PlayerAnimationData::ToggleParameters& Toggles;
    Qelm::PlayerAnimationData::TriggerParameters& Triggers;
};

}  // namespace Vantrell::Game
