/*
 * Converts the fixed angle across into the matching one from top to bottom and stores it for the
 * world; GameplayCamera applies it.
 */
#include "race/camera/field_of_view_fixer.h"

#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {

struct FixedView {
    float degrees = 10;
};

}  // namespace

const ObjectType<FieldOfViewFixer> FieldOfViewFixer::Type{"FieldOfViewFixer", Required<&FieldOfViewFixer::_camera>(),
                                                          Field<&FieldOfViewFixer::FixedHorizontalFov>()};

float FieldOfViewFixer::FixedFieldOfView() { return InWorld<FixedView>().degrees; }

void FieldOfViewFixer::UpdateFov() {
    const float halfWidth = std::tan(FixedHorizontalFov / 2 * DegreesToRadians);
    // Half the width divided by the aspect is half the height: 22 degrees at an aspect of 0.5 give
    // about 42.5.
    InWorld<FixedView>().degrees = 2 * std::atan(halfWidth / _camera->GetAspect()) / DegreesToRadians;
}

}  // namespace Vantrell::Game
