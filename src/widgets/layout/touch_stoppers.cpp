// For scene files: looks that show nothing and keep touches from the buttons around and behind them. An area that
// passes its touches on to its parents is a TouchArea; an Image lets them through its clear parts with "_hitAlpha".
#include "platform/canvas/canvas.h"
#include "platform/canvas/graphic.h"
#include "platform/objects/object_fields.h"
#include "platform/touch/pointer_handlers.h"

namespace Vantrell::Game {

class InvisibleRaycastTargetSelectable : public Graphic, public PointerHandler {
public:
    static const ObjectType<InvisibleRaycastTargetSelectable> Type;

private:
    void Build(MeshBuilder&) override {}
};

const ObjectType<InvisibleRaycastTargetSelectable> InvisibleRaycastTargetSelectable::Type{
    "InvisibleRaycastTargetSelectable", Graphic::Type};

class RadialInvisibleRaycastTarget final : public InvisibleRaycastTargetSelectable {
public:
    static const ObjectType<RadialInvisibleRaycastTarget> Type;
    float Radius = 100;  // pixels around the pivot

private:
    bool Covers(Vector2 localPoint) const override {
        return (LocalToScreen(GetTransform(), localPoint) - LocalToScreen(GetTransform())).Length() < Radius;
    }
};

const ObjectType<RadialInvisibleRaycastTarget> RadialInvisibleRaycastTarget::Type{
    "RadialInvisibleRaycastTarget",
    InvisibleRaycastTargetSelectable::Type,
    Field<&RadialInvisibleRaycastTarget::Radius>(),
};

}  // namespace Vantrell::Game
