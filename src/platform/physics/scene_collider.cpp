/*
 * Keeps outlines in the object's own coordinates and tells LooseWorld of changes, so that new
 * Box2D lines are built before the next step or ray.
 */
#include "platform/physics/scene_collider.h"

#include <algorithm>

#include "platform/objects/object_fields.h"
#include "platform/physics/loose_world.h"

namespace Vantrell {

const ObjectType<SceneCollider> SceneCollider::Type{
    "SceneCollider",
    Field<&SceneCollider::_outlines>(),
    Field<&SceneCollider::_isTrigger>(),
    CheckedBy<&SceneCollider::Check>(),
};

void SceneCollider::Check(JsonMistakes& mistakes) const {
    if (std::ranges::any_of(_outlines, [](const Outline& outline) { return outline.size() < 2; })) {
        mistakes.Add("_outlines", "an outline needs two points or more");
    }
}

void SceneCollider::SetOutlines(std::vector<Outline> outlines) {
    _outlines = std::move(outlines);
    NoteChange();
}

void SceneCollider::SetBox(Rect box) {
    // An outline isn't closed by itself, so the first corner is repeated as a fifth point to give
    // the fourth side.
    SetOutlines({{box.Min, {box.Max().X, box.Min.Y}, box.Max(), {box.Min.X, box.Max().Y}, box.Min}});
}

void SceneCollider::SetTrigger(bool isTrigger) {
    _isTrigger = isTrigger;
    NoteChange();
}

void SceneCollider::NoteChange() {
    // Otherwise PlaceColliders would find the version of an unmoved transform unchanged and keep
    // the old lines.
    _placeVersion = 0;
    LooseWorld::Get().NoteChange();
}

void SceneCollider::OnEnable() { LooseWorld::Get().Add(*this); }
void SceneCollider::OnDisable() { LooseWorld::Get().Remove(*this); }

std::optional<SceneHit> CastRay(Vector3 origin, Vector3 direction, float length, int layerMask) {
    // Rays run in the XY plane, so a direction along Z alone becomes zero and hits nothing.
    return LooseWorld::Get().Cast(origin, direction.XY(), length, layerMask);
}

}  // namespace Vantrell
