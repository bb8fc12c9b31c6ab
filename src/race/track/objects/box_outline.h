// The shape of a level object in the race, and how its look follows that shape, so that one template serves all sizes.
#pragma once

#include "platform/objects/component.h"

namespace Vantrell::Game {

class BoxOutline final : public Component {
public:
    static const ObjectType<BoxOutline> Type;

    Vector2 Size{1, 1};
    Vector2 Center;
};

// On a part below a box outline: moves it and sizes its sprite, once, by shares of the box's size. A collider beside
// it gets the size of the box.
class FitToBox final : public Component {
public:
    static const ObjectType<FitToBox> Type;

private:
    void OnCreate() override;

    Vector2 _anchor;   // (0, -0.5) leads from the middle of the box to its floor
    Vector2 _stretch;  // is added to the size that its sprite renderer has
};

}  // namespace Vantrell::Game
