// The blob of shade on the ground below its object. It shrinks as that rises, and only high quality has it.
#pragma once

#include <functional>

#include "platform/physics/scene_collider.h"
#include "platform/renderers/sprite_renderer.h"

namespace Vantrell::Game {

class Dropshadow final : public Component {
public:
    static const ObjectType<Dropshadow> Type;

    // It shows while all of them hold. Below a runner's view it begins with two: alive, and not in stealth.
    std::vector<std::function<bool()>> EnabledFunctions;

private:
    void OnCreate() override;
    void OnStart() override;
    void OnLateFrame() override;

    Ref<SpriteRenderer> _shadowSprite;
    float _halfWidth = 1.75f;  // it is narrower where the ground ends within this
    float _rayCastLength = 4;
    Vector3 _offsetFromRaycastHit;
    int _layerMask = MaskOf(TerrainLayer);
    Color _targetColor{0, 0, 0, 0.3f};

    float _fadeIn = 0;
};

}  // namespace Vantrell::Game
