/*
 * Registers the box outline and fits the parts below it to its size when they are created.
 */
#include "race/track/objects/box_outline.h"

#include "platform/objects/object_fields.h"
#include "platform/physics/scene_collider.h"
#include "platform/renderers/sprite_renderer.h"

namespace Vantrell::Game {

const ObjectType<BoxOutline> BoxOutline::Type{"BoxOutline", Field<&BoxOutline::Size>(), Field<&BoxOutline::Center>()};
const ObjectType<FitToBox> FitToBox::Type{"FitToBox", Field<&FitToBox::_anchor>(), Field<&FitToBox::_stretch>()};

void FitToBox::OnCreate() {
    const BoxOutline* box = GetObject()->GetComponentInParent<BoxOutline>(Inactive::Include);
    if (!box) return;
    // The offset is added to the position the part already has, so a second run would move it
    // again. With a box of 4 by 2, an anchor of (0, -0.5) moves it by (0, -1).
    GetTransform().SetLocalPosition(GetTransform().GetLocalPosition() + box->Size * _anchor);
    if (auto* sprite = GetComponent<SpriteRenderer>()) sprite->Size = sprite->GetRect().Size + box->Size * _stretch;
    if (auto* collider = GetComponent<SceneCollider>()) collider->SetBox({box->Size * -0.5f, box->Size});
}

}  // namespace Vantrell::Game
