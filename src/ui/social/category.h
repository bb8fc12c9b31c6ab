// A page that a tab shows or hides.
#pragma once

#include "platform/objects/component.h"

namespace Vantrell::Game {

class Category : public Component {
public:
    static const ObjectType<Category> Type;

    void SetActive(bool active);

protected:
    // Before the object is switched, and also if it is so already: a page begins afresh each time.
    virtual void OnShow() {}
    virtual void OnHide() {}
};

}  // namespace Vantrell::Game
