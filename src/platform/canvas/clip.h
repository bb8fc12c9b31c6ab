// What is below this object is seen and touched only within its rectangle. The object's own look is not clipped.
// Of clips within clips the innermost one has round corners and soft edges; the others cut straight.
#pragma once

#include "platform/objects/component.h"

namespace Vantrell {

class Clip final : public Component {
public:
    static const ObjectType<Clip> Type;

    float Radius = 0;    // of the corners
    float Softness = 0;  // the width over which things fade out towards the edge
    float Inset = 0;     // from the rectangle, such as the width of a border; negative leaves room for shadows

    Rect GetArea() const;
    float GetRadius() const;  // as far as the area has room for it
    bool Contains(Vector2 localPoint) const;

private:
    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace Vantrell
