// Shows one pair of eyes and one mouth of those that a rig has. A clip asks for one by moving its node, such as
// "RigEyesHappy", from X 0 to 1; the largest wins from one half on, so that blending clips never show two or none.
#pragma once

#include "platform/objects/component.h"

namespace Vantrell::Game {

class AnimalFace final : public Component {
public:
    static const ObjectType<AnimalFace> Type;

    void Refresh();  // at once, for a pose that was just evaluated

private:
    struct Expression {
        Ref<Transform> wish;   // none: it is the usual one
        Ref<Transform> shown;  // the bone of its decals
    };

    void OnCreate() override;
    void OnLateFrame() override { Refresh(); }

    std::vector<std::vector<Expression>> _features;
};

}  // namespace Vantrell::Game
