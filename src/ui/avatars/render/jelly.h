// For the pieces into which powerups break: one wobbles when it bumps into something, once a second at most. Its Debris
// lies beside this.
#pragma once

#include "foundation/event.h"
#include "platform/objects/component.h"

namespace Vantrell::Game {

class Jelly final : public Component {
public:
    static const ObjectType<Jelly> Type;

    void Boing(float duration) { _maxTimer = _timer = _speed * duration; }

private:
    void OnStart() override;
    void OnFrame() override;

    float _maxScale = 0.1f;  // of the wobble, for each unit of the timer
    float _speed = 10;       // such units a second
    float _maxTimer = 0, _timer = 0;
    float _timeout = 0;  // seconds
    Vector3 _rest;       // its scale
    Subscription _contacts;
};

}  // namespace Vantrell::Game
