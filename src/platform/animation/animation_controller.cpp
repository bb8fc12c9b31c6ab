#include "platform/animation/animation_controller.h"

#include <algorithm>

#include "platform/animation/controller_reader.h"
#include "platform/objects/object_fields.h"

namespace Vantrell {

const ObjectType<AnimationController> AnimationController::Type{"AnimationController", LoadedBy{&ReadController}};

int AnimationController::FindClip(std::string_view name) const {
    const auto found = std::ranges::find(Clips, name, &Motion::Name);
    return found == Clips.end() ? -1 : static_cast<int>(found - Clips.begin());
}

bool ControllerTransition::Condition::HoldsFor(float value) const {
    switch (Asks) {
        case Test::Equal:
            return value == Value;
        case Test::Unequal:
            return value != Value;
        case Test::Less:
            return value < Value;
        case Test::Greater:
            return value > Value;
        case Test::AtMost:
            return value <= Value;
        case Test::AtLeast:
            return value >= Value;
    }
    return false;
}

// It falls from 1 to 0 on the way to each other clip's place, and the lowest of these counts. Along one parameter
// that is plain interpolation between neighbours.
float ControllerState::GetShare(size_t ingredient, Vector2 place) const {
    const Vector2 own = Clips[ingredient].Place;
    float share = 1;
    for (const Ingredient& other : Clips) {
        const Vector2 way = other.Place - own;
        if (way != Vector2()) share = std::min(share, 1 - Vector2::Dot(place - own, way) / Vector2::Dot(way, way));
    }
    return std::max(share, 0.0f);
}

}  // namespace Vantrell
