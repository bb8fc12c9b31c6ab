// A value that changes from frame to frame, such as gravity during a jump. Before and after its frames it holds the
// value of the nearer end.
#pragma once

#include <algorithm>
#include <vector>

#include "engine/fixed.h"
#include "foundation/json/fields.h"

namespace Vantrell::Qelm {

struct Curve {
    std::vector<NOX::Fixed> Frames = std::vector<NOX::Fixed>(1);

    int Length() const { return static_cast<int>(Frames.size()); }
    NOX::Fixed Evaluate(int frame) const {
        return Frames.empty() ? NOX::Fixed() : Frames[std::clamp(frame, 0, Length() - 1)];
    }

    static constexpr auto Fields() { return FieldList(Field<&Curve::Frames>()); }
};

}  // namespace Vantrell::Qelm
