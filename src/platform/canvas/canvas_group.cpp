/*
 * Combines the enabled groups from an object upwards into one alpha and one interactable flag, and
 * tells Canvases when a group is switched on or off.
 */
#include "platform/canvas/canvas_group.h"

#include "platform/canvas/canvases.h"
#include "platform/objects/object_fields.h"

namespace Vantrell {

namespace {

// A group that ignores its parents is visited before the walk ends, so it still counts itself.
void ForEachGroup(const SceneObject* object, auto visit) {
    for (; object; object = object->GetParent()) {
        const auto* group = object->GetComponent<CanvasGroup>();
        if (!group || !group->IsEnabled()) continue;
        visit(*group);
        if (group->IgnoresParentGroups()) return;
    }
}

}  // namespace

const ObjectType<CanvasGroup> CanvasGroup::Type{
    "CanvasGroup",
    Field<&CanvasGroup::_alpha>(),
    Field<&CanvasGroup::_takesTouches>(),
    Field<&CanvasGroup::_isInteractable>(),
    Field<&CanvasGroup::_ignoresParentGroups>(),
    Operation<&CanvasGroup::SetAlpha>(),
    Operation<&CanvasGroup::SetTakesTouches>(),
    Operation<&CanvasGroup::SetInteractable>(),
};

// Layers list only working groups, so the list changes here; a new alpha needs no such note, as
// UpdateGroups reads it afresh.
void CanvasGroup::OnEnable() { Canvases::NoteChange(); }
void CanvasGroup::OnDisable() { Canvases::NoteChange(); }

// Two groups of 0.5 give 0.25; no group gives 1.
float GetGroupAlpha(const SceneObject& object) {
    float alpha = 1;
    ForEachGroup(&object, [&](const CanvasGroup& group) { alpha *= group.GetAlpha(); });
    return alpha;
}

bool IsInteractableInGroups(const SceneObject& object) {
    bool isInteractable = true;
    ForEachGroup(&object, [&](const CanvasGroup& group) { isInteractable &= group.IsInteractable(); });
    return isInteractable;
}

}  // namespace Vantrell
