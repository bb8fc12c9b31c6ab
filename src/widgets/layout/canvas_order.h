// Lifts the canvas beside it above the one around it, once, when it starts.
#pragma once

#include "platform/objects/component.h"

namespace Vantrell::Game {

class SetCanvasOrderOffsetFromParent final : public Component {
public:
    static const ObjectType<SetCanvasOrderOffsetFromParent> Type;
    int SortingOrderOffset = 0;

private:
    void OnStart() override;
    void Check(JsonMistakes& mistakes) const;
};

}  // namespace Vantrell::Game
