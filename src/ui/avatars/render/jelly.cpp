#include "ui/avatars/render/jelly.h"

#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "platform/physics/debris.h"
#include "ui/avatars/render/mesh_to_texture.h"

namespace Vantrell::Game {

const ObjectType<Gib> Gib::Type{"Gib"};
const ObjectType<Jelly> Jelly::Type{"Jelly", Field<&Jelly::_maxScale>(), Field<&Jelly::_speed>()};

void Jelly::OnStart() {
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
    if (_timeout > 0) _timeout -= step;
    auto* picture = GetObject()->GetComponentInChildren<MeshToTexture>();
    if (!picture) return;
    _timer -= step * _speed;

    const Vector3 rest = Vector3(1, 1, 1) * picture->ProjectionZoom;
    Vector3& zoom = picture->ProjectionZoomOverride;
    if (_timer > 0) {
        const float angle = std::numbers::pi_v<float> * (1 - _timer / _maxTimer);
        zoom = rest + Vector3(std::sin(angle), std::cos(angle), 0) * (_maxScale * _timer);
    } else if (zoom != Vector3()) {
        constexpr float keptInAFrame = 0.99f, closeEnough = 0.1f;
        zoom = Mix(rest, zoom, keptInAFrame);
        if ((zoom - rest).Length() < closeEnough) zoom = {};
    }
}

}  // namespace Vantrell::Game
