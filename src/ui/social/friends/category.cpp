/*
 * Runs a category's show or hide hook before its object is switched, and can switch off an
 * object's direct children; a null target is ignored.
 */
#include "ui/social/friends/category.h"

#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<Category> Category::Type{"Category", Operation<&Category::HideChildren>()};

void Category::SetActive(bool active) {
    active ? OnShow() : OnHide();
    GetObject()->SetActive(active);
}

void Category::HideChildren(SceneObject* target) {
    for (int index = target ? target->GetChildCount() : 0; index-- > 0;) target->GetChild(index)->SetActive(false);
}

}  // namespace Vantrell::Game
