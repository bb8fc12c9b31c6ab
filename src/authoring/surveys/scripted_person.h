// Somebody who plays by what the screen shows, as people of different skill do.
#pragma once

#include <random>

#include "authoring/surveys/people.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Authoring {

// Press is to be called once for each frame, as it moves the random numbers and the memory of
// obstacles and jumps on. Session and runner are only referred to and must outlive the person.
class ScriptedPerson {
public:
    ScriptedPerson(PlayStyle style, const Qelm::QelmSession& session, const Qelm::PlayerEntity& runner, int seed)
        : _style(style), _session(session), _runner(runner), _random(seed) {}

    Qelm::QelmInput Press();  // for the next frame

private:
    void PressBlindly(Qelm::QelmInput& input) const;
    void PlayAsABeginner(Qelm::QelmInput& input);
    void PlayFairly(Qelm::QelmInput& input);

    bool IsStuck() const;
    bool SeesWall() const;
    bool SeesThorns() const;
    bool SeesPit() const;
    bool HasTarget() const;
    // True with a chance of one in the given number, which must not be 0. Each call uses up a
    // draw.
    bool OnceIn(int frames) { return static_cast<int>(_random() % frames) == 0; }
    // Negative during the countdown.
    int Frame() const { return _session.GetFrameCounter() - _session.GetCountdownFrames(); }

    const PlayStyle _style;
    const Qelm::QelmSession& _session;
    const Qelm::PlayerEntity& _runner;
    std::mt19937 _random;
    bool _sawObstacle = false;
    bool _overlooksObstacle = false;
    // Starting at 0, it also holds back the first jump of the careful styles for ten frames.
    int _lastJump = 0;
};

}  // namespace Vantrell::Authoring
