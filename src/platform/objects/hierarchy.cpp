/*
 * Offers shortcuts over objects and their places: copying a component, finding or destroying
 * children, and setting position, rotation and scale. A copy is filled through its type's field
 * list while still dormant. The setters of several values hand on to one another and end at those
 * of Transform.
 */
#include "platform/objects/hierarchy.h"

#include "platform/frame/world.h"
#include "platform/objects/object_fields.h"
#include "platform/objects/object_life.h"

namespace Vantrell::Utils::Extensions {

namespace {

// References in the copy lead where the original's do.
class NoCopies final : public CopiedObjects {
    // FollowCopies replaces a reference only when it gets a copy, so null leaves it as it is.
    Referable* FindCopy(const Referable*) const override { return nullptr; }
};

// Looks along the direction and stays upright.
Quaternion LookAlong(Vector3 direction) {
    // A positive turn around X tips Z downwards, hence the minus: {0, 1, 1} needs a pitch of -45
    // degrees.
    const float pitch = -std::atan2(direction.Y, std::hypot(direction.X, direction.Z));
    // Straight up or down has no yaw. A negated direction can hold negative zeros, for which atan2
    // would give half a turn instead of 0.
    const float yaw = direction.X == 0 && direction.Z == 0 ? 0 : std::atan2(direction.X, direction.Z);
    return Quaternion::FromEuler(Vector3(pitch, yaw) * (1 / DegreesToRadians));
}

}  // namespace

Component* CopyComponent(const Component& original, SceneObject& destination) {
    Component& copy = ObjectLife::AddDormant(destination, original.GetType());
    for (const FieldEntry* field : original.GetType().GetFields()) {
        field->operations->copy(original, copy, field->place, NoCopies());
    }
    // Set before awakening, so that a copy of a disabled component is already disabled when it
    // wakes.
    copy.SetEnabled(original.IsEnabled());
    Current<World>().GetObjectLife().Awaken(copy);
    return &copy;
}

Transform* Find_R(const Transform& t, std::string_view name) {
    SceneObject* found = t.GetObject()->FindByName(name);
    return found ? &found->GetTransform() : nullptr;
}

Transform* TryFindImmediateChild(const Transform& t, std::string_view name) {
    for (int i = t.GetObject()->GetChildCount(); i-- > 0;) {
        SceneObject* child = t.GetObject()->GetChild(i);
        if (child->Name == name) return &child->GetTransform();
    }
    return nullptr;
}

void DestroyChildren(const Transform& t) {
    // Going from last to first keeps the remaining indices valid even if a child leaves the list.
    for (int i = t.GetObject()->GetChildCount(); i-- > 0;) t.GetObject()->GetChild(i)->Destroy();
}

void SetPosition_XY(Transform& t, Vector2 xy) { t.SetPosition({xy, t.GetPosition().Z}); }

Transform& SetLocalPositionAndRotation(Transform& t, Vector3 localPosition, Quaternion localRotation) {
    t.SetLocalPosition(localPosition);
    t.SetLocalRotation(localRotation);
    return t;
}

Transform& SetLocalPositionScaleAndRotation(Transform& t, Vector3 localPosition, Vector3 localScale,
                                            Quaternion localRotation) {
    t.SetLocalScale(localScale);
    return SetLocalPositionAndRotation(t, localPosition, localRotation);
}

Transform& ResetLocalPositionRotationScale(Transform& t) {
    // An empty quaternion has W = 1 and so means no turn, while the scale must be spelled out as
    // ones.
    return SetLocalPositionScaleAndRotation(t, {}, {1, 1, 1}, {});
}

// Left and Down turn the opposite axis to the opposite direction, which comes to the same. Between
// takes the shortest turn and may tilt the object sideways, so Forward and Backward use LookAlong
// instead. A direction of length 0 gives no turn in either case.
void SetAxis(Transform& t, TransformAxis axis, Vector3 direction) {
    constexpr Vector3 up{0, 1, 0}, right{1, 0, 0};
    switch (axis) {
        case TransformAxis::Up:
            return t.SetRotation(Quaternion::Between(up, direction));
        case TransformAxis::Down:
            return t.SetRotation(Quaternion::Between(up, -direction));
        case TransformAxis::Right:
            return t.SetRotation(Quaternion::Between(right, direction));
        case TransformAxis::Left:
            return t.SetRotation(Quaternion::Between(right, -direction));
        case TransformAxis::Forward:
            return t.SetRotation(LookAlong(direction));
        case TransformAxis::Backward:
            return t.SetRotation(LookAlong(-direction));
    }
}

Vector2 RotateRad(Vector2 v, float radians) {
    const float sine = std::sin(radians), cosine = std::cos(radians);
    // Keeps the length: {1, 0} turned by half of pi becomes {0, 1}.
    return {v.X * cosine - v.Y * sine, v.X * sine + v.Y * cosine};
}

}  // namespace Vantrell::Utils::Extensions
