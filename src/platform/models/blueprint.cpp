/*
 * Finds bones, works out their place and size at rest by climbing to the root, and throws decal
 * points onto shells.
 */
#include "platform/models/blueprint.h"

#include <algorithm>

namespace Vantrell {

int Blueprint::FindBone(std::string_view name) const {
    const auto found = std::ranges::find(Bones, name, &Bone::Name);
    return found == Bones.end() ? -1 : static_cast<int>(found - Bones.begin());
}

Vector3 Blueprint::GetPlace(int bone) const {
    // Sizes above a bone scale its offset: 2 under a parent of size 0.5 lies 1 away. Parent -1
    // ends the climb at the origin.
    return bone < 0 ? Vector3() : GetPlace(Bones[bone].Parent) + Bones[bone].Offset * GetSize(Bones[bone].Parent);
}

float Blueprint::GetSize(int bone) const { return bone < 0 ? 1 : GetSize(Bones[bone].Parent) * Bones[bone].OwnSize; }

std::string NameOnSide(std::string name, bool isLeft) {
    std::ranges::replace(name, '*', isLeft ? 'L' : 'R');
    return name;
}

std::optional<Vector3> FindPlaceOn(const Shell& shell, const Decal& decal, Vector2 point) {
    constexpr float wellOutside = 100;
    return shell.Body.Trace(decal.Origin + decal.Aim * Vector3(point, wellOutside), decal.Aim * Vector3(0, 0, -1));
}

}  // namespace Vantrell
