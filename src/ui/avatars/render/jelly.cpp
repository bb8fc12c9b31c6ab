/*
 * Wobbles the scale of a piece after a contact: the contact starts a timer through Boing, and
 * OnFrame runs it down.
 */
#include "ui/avatars/render/jelly.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "platform/physics/debris.h"

namespace Vantrell::Game {

const ObjectType<Jelly> Jelly::Type{"Jelly", Field<&Jelly::_maxScale>(), Field<&Jelly::_speed>()};

void Jelly::OnStart() {
    _rest = GetTransform().GetLocalScale();
    auto* piece = GetComponent<Debris>();
    if (!piece) return;
    _contacts = piece->OnContact.Subscribe([this](SceneObject&) {
        if (_timeout > 0) return;
        _timeout = 1;
        Boing(0.5f);
    });
}

void Jelly::OnFrame() {
    const float step = FrameTime::Now().Step;
    _timeout -= step;
    if (_timer <= 0) return;
    // Stopping at exactly zero makes the last wobble zero too, which puts the piece back at its
    // resting scale.
    _timer = std::max(_timer - step * _speed, 0.0f);
    // The angle goes from 0 to pi while the swing shrinks with the timer. Boing(0.5f) at speed 10
    // sets the timer to 5; halfway, at 2.5, the sine is 1 and the width is 1 + 0.1 * 2.5 = 1.25
    // times its rest.
    const float angle = std::numbers::pi_v<float> * (1 - _timer / _maxTimer);
    const Vector3 wobble = Vector3(std::sin(angle), std::cos(angle)) * (_maxScale * _timer);
    GetTransform().SetLocalScale(_rest * (Vector3(1, 1, 1) + wobble));
}

}  // namespace Vantrell::Game
