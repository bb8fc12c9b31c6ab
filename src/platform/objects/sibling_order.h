// Orders components by the places of their objects among their siblings, which is the order in which they are drawn.
#pragma once

#include "platform/objects/scene_object.h"

namespace Vantrell::Utils {

struct SiblingIndexComparer {
    bool operator()(const Component* x, const Component* y) const {
        return x->GetObject()->GetSiblingIndex() < y->GetObject()->GetSiblingIndex();
    }
};

struct InverseSiblingIndexComparer {
    bool operator()(const Component* x, const Component* y) const { return SiblingIndexComparer()(y, x); }
};

}  // namespace Vantrell::Utils
