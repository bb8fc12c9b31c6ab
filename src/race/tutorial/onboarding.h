// The tutorial race. While it exists, camera, input and effects keep things simple.
#pragma once

#include "platform/objects/component.h"

namespace Vantrell::Game {

class Onboarding final : public Component {
public:
    static const ObjectType<Onboarding> Type;
    static Onboarding* Instance();  // null outside the tutorial

private:
    void OnCreate() override;
};

}  // namespace Vantrell::Game
