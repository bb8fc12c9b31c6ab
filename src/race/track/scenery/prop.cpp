#include "platform/objects/object_fields.h"
#include "race/track/scenery/scenery_renderer.h"

namespace Vantrell::Game {

// A sprite that stands on its object's place and is too large to be painted when it comes into sight.
class Prop final : public SceneryRenderer {
public:
    static const ObjectType<Prop> Type;

private:
    void KeepSprites() override { Keep(_sprite, 1.4f); }  // start and finish are seen from near
    void Compose(Rect) override {
        if (_sprite) AddSprite({.Look = _sprite, .Scale = 1}, GetWorldPosition().XY(), _haze);
    }

    Ref<Sprite> _sprite;
    Color _haze;
};

const ObjectType<Prop> Prop::Type{"Prop", SceneryRenderer::Type, Required<&Prop::_sprite>(), Field<&Prop::_haze>()};

}  // namespace Vantrell::Game
