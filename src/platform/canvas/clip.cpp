/*
 * Works out the area that a clip leaves visible and touchable, and has the layers sorted again
 * when a clip starts or stops working.
 */
#include "platform/canvas/clip.h"

#include <algorithm>

#include "platform/canvas/canvases.h"
#include "platform/objects/object_fields.h"

namespace Vantrell {

const ObjectType<Clip> Clip::Type{
    "Clip",
    Field("_radius", &Clip::Radius),
    Field("_softness", &Clip::Softness),
    Field("_inset", &Clip::Inset),
};

void Clip::OnEnable() { Canvases::NoteChange(); }
void Clip::OnDisable() { Canvases::NoteChange(); }

Rect Clip::GetArea() const {
    const Rect area = GetTransform().GetRect().Grown(-Inset);
    // An inset of 60 on a width of 100 would leave -20; the size stops at zero instead.
    return {area.Min, Vector2::Max(area.Size, {})};
}

float Clip::GetRadius() const {
    const Vector2 size = GetArea().Size;
    // An area of 40 by 20 turns a radius of 15 into 10.
    return std::min({Radius, size.X / 2, size.Y / 2});
}

bool Clip::Contains(Vector2 localPoint) const { return GetArea().Contains(localPoint, GetRadius()); }

}  // namespace Vantrell
