/*
 * Holds what all looks share: the test for touches and a mesh that is kept until something it
 * depends on changes. Setters raise the look version through Change, and GetMesh compares it,
 * along with rectangle, scale and turning, to what the mesh was last built from. Subclasses fill
 * in Build, which runs only from there.
 */
#include "platform/canvas/graphic.h"

#include "foundation/format.h"
#include "platform/art/mesh_builder.h"
#include "platform/canvas/canvases.h"
#include "platform/layout/layout_element.h"
#include "platform/objects/object_fields.h"

namespace Vantrell {

const ObjectType<Graphic> Graphic::Type{
    "Graphic",
    Field<&Graphic::_color>(),
    Field<&Graphic::_material>(),
    Field<&Graphic::_takesTouches>(),
    Field<&Graphic::_touchMargin>(),
    Operation<&Graphic::SetAlpha>(),
    Operation<&Graphic::SetMaterial>(),
    Operation<&Graphic::SetTakesTouches>(),
    CheckedBy<&Graphic::Check>(),
};

const ObjectType<TouchArea> TouchArea::Type{"TouchArea", Graphic::Type};

void Graphic::Check(JsonMistakes& mistakes) const {
    // GetComponent yields one graphic for the object; any other one reports itself as a mistake.
    const Graphic* first = GetComponent<Graphic>();
    if (first == this) return;
    mistakes.Add("", Format("the object has a look already, and only that is drawn; to change it, say \"{0}\"",
                            first->GetType().GetName()));
}

void Graphic::OnEnable() {
    Canvases::NoteChange();
    MarkLayoutChanged(*this);
}

void Graphic::OnDisable() {
    Canvases::NoteChange();
    MarkLayoutChanged(*this);
}

bool Graphic::IsHitAt(Vector2 localPoint) const {
    if (!GetTransform().GetRect().Grown(_touchMargin).Contains(localPoint)) return false;
    // A shape of its own is asked only within the grown rectangle, so it can narrow the touched
    // area but not widen it.
    if (const auto* shape = GetComponent<HitShape>()) return shape->ContainsTouch(localPoint);
    // With a margin of 10, a point 6 outside the rectangle is a hit without Covers being asked.
    return _touchMargin > 0 || Covers(localPoint);
}

const Mesh& Graphic::GetMesh(float pixelsPerUnit) {
    const Built wanted{_lookVersion, GetTransform().GetRect(), IsSameAtAllScales() ? 1 : pixelsPerUnit, IsTurned()};
    // Stores the new key and compares the old one in one step. The stored version starts at 0 and
    // the look's at 1, so the first call always builds.
    if (std::exchange(_built, wanted) == wanted) return _mesh;
    const auto surfaces = _mesh.Clear();
    MeshBuilder builder(_mesh, wanted.rect, wanted.pixelsPerUnit);
    builder.Tint = _color;
    // A wholly transparent look keeps an empty mesh, though it can still be hit.
    if (_color.A > 0) Build(builder);
    return _mesh;
}

}  // namespace Vantrell
