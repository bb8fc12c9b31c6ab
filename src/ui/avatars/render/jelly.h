// For the pieces into which powerups break.
#pragma once

#include "foundation/event.h"
#include "platform/objects/component.h"

namespace Vantrell::Game {

// Marks a piece, which speed pads then push.
class Gib final : public Component {
public:
    static const ObjectType<Gib> Type;
};

// Beside a Debris: the MeshToTexture below it wobbles when the piece bumps into something, once a second at most.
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
    Subscription _contacts;
};

}  // namespace Vantrell::Game
