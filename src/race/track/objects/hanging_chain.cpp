// For templates: beside a tiled sprite that stands on a level object. It ends at the ceiling, wherever the object is,
// or goes on out of the picture where there is none.
#include <optional>

#include "platform/objects/object_fields.h"
#include "platform/physics/scene_collider.h"
#include "platform/renderers/sprite_renderer.h"

namespace Vantrell::Game {

class HangingChain final : public Component {
public:
    static const ObjectType<HangingChain> Type;

private:
    void OnStart() override {
        _chain = GetComponent<SpriteRenderer>();
        const Vector3 foot = GetTransform().GetPosition();
        constexpr float beyondObject = 0.5f;
        if (const auto ceiling =
                CastRay(foot + Vector3(0, beyondObject, 0), {0, 1}, _chain->Size->Y, MaskOf(TerrainLayer)))
            _ceiling = ceiling->Point.Y;
    }

    void OnLateFrame() override {
        if (_ceiling) _chain->Size->Y = *_ceiling - GetTransform().GetPosition().Y;
    }

    Ref<SpriteRenderer> _chain;
    std::optional<float> _ceiling;
};

const ObjectType<HangingChain> HangingChain::Type{"HangingChain"};

}  // namespace Vantrell::Game
