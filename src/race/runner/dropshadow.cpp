/*
 * Casts a ray down from the object each frame and lays the shadow sprite where it hits, turned to
 * the ground's normal and sized by the distance. The conditions in EnabledFunctions are asked
 * first, so a single failing one saves the rays and hides the sprite. OnStart adds the runner's
 * own conditions when a Player is found above it; an empty list counts as wanted.
 */
#include "race/runner/dropshadow.h"

#include <algorithm>

#include "model/account/device_settings.h"
#include "model/storage.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "race/runner/player.h"

namespace Vantrell::Game {

const ObjectType<Dropshadow> Dropshadow::Type{
    "Dropshadow",
    Required<&Dropshadow::_shadowSprite>(),
    Field<&Dropshadow::_halfWidth>(),
    Field<&Dropshadow::_rayCastLength>(),
    Field<&Dropshadow::_offsetFromRaycastHit>(),
    Field<&Dropshadow::_layerMask>(),
    Field<&Dropshadow::_targetColor>(),
};

void Dropshadow::OnCreate() {
    _shadowSprite->SetEnabled(false);
    if (!Storage::DeviceSettings->PerformanceQuality()) GetObject()->SetActive(false);
}

void Dropshadow::OnStart() {
    if (const Player* runner = GetObject()->GetComponentInParent<Player>())
        EnabledFunctions.push_back([runner] { return runner->IsAlive() && runner->NotInStealth(); });
}

void Dropshadow::OnLateFrame() {
    constexpr float runnerRadius = 0.7f, fadeInPerSecond = 5;
    const auto groundBelow = [&](float ahead) {
        return CastRay(GetTransform().GetPosition() + Vector3(ahead, 0), {0, -1}, _rayCastLength, _layerMask);
    };
    const bool isWanted = std::ranges::all_of(EnabledFunctions, [](const auto& holds) { return holds(); });
    const std::optional<SceneHit> ground = isWanted ? groundBelow(0) : std::nullopt;
    _shadowSprite->SetEnabled(ground.has_value());
    // Full after 0.2 seconds with ground in reach; one frame without it starts again from 0.
    _fadeIn = ground ? std::min(_fadeIn + FrameTime::Now().Step * fadeInPerSecond, 1.0f) : 0;
    if (!ground) return;

    // With the default ray of 4, the shadow has its full size up to a distance of 0.875, half of
    // it at 1.375, and none from 1.875 on.
    const float height = std::clamp(ground->Distance - runnerRadius - runnerRadius / _rayCastLength, 0.0f, 1.0f);
    const float scale = (groundBelow(_halfWidth) ? 1 : 0.6f) * (1 - height);
    Transform& shadow = _shadowSprite->GetTransform();
    shadow.SetPosition(ground->Point + _offsetFromRaycastHit);
    shadow.SetRotation(Quaternion::Between({0, 1, 0}, ground->Normal));
    shadow.SetLocalScale({scale, scale, scale});
    _shadowSprite->Color = _targetColor.WithAlpha(_targetColor.A * _fadeIn);
}

}  // namespace Vantrell::Game
