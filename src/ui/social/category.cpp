/*
 * Runs the page's show or hide hook first, then switches its object to match.
 */
#include "ui/social/category.h"

#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<Category> Category::Type{"Category"};

void Category::SetActive(bool active) {
    active ? OnShow() : OnHide();
    GetObject()->SetActive(active);
}

}  // namespace Vantrell::Game
