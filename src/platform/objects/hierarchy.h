// Short ways to find components and children, and to set places. Look-ups give null when they find nothing.
#pragma once

#include <string_view>
#include <vector>

#include "platform/objects/scene_object.h"

namespace Vantrell::Utils::Extensions {

template <class T>
T* GetOrAddComponent(SceneObject& object) {
    T* found = object.GetComponent<T>();
    return found ? found : object.AddComponent<T>();
}

// Of each child that has one, active or not; neither the object's own nor those of grandchildren.
template <class T>
std::vector<T*> GetComponentsInImmediateChildren(const Component& obj) {
    std::vector<T*> all;
    for (int i = 0; i < obj.GetObject()->GetChildCount(); ++i) {
        if (T* found = obj.GetObject()->GetChild(i)->GetComponent<T>()) all.push_back(found);
    }
    return all;
}
template <class T>
T* GetComponentInImmediateChildren(const Component& obj) {
    for (int i = 0; i < obj.GetObject()->GetChildCount(); ++i) {
        if (T* found = obj.GetObject()->GetChild(i)->GetComponent<T>()) return found;
    }
    return nullptr;
}
template <class T>
T* TryGetComponentInImmediateChildren(const Component& obj) {
    return GetComponentInImmediateChildren<T>(obj);
}
template <class T>
T* TryGetComponentInChildren(const Component& obj) {
    return obj.GetObject()->GetComponentInChildren<T>();
}
// The object's own counts even while it is inactive.
template <class T>
T* TryGetComponentInParent(const Component& obj, Inactive inactive = Inactive::Skip) {
    T* own = obj.GetComponent<T>();
    return own ? own : obj.GetObject()->GetComponentInParent<T>(inactive);
}
template <class T>
T* TryGetComponentInImmediateParent(const Component& obj) {
    const SceneObject* parent = obj.GetObject()->GetParent();
    return parent ? parent->GetComponent<T>() : nullptr;
}

// A new component of the original's own class, with the fields that this names. They are there when it is created.
Component* CopyComponent(const Component& original, SceneObject& destination);
template <class T>
T* CopyTo(const T& original, SceneObject& destination) {
    return dynamic_cast<T*>(CopyComponent(original, destination));
}

// The place itself or the first below it with this name.
Transform* Find_R(const Transform& t, std::string_view name);
// The last child with this name.
Transform* TryFindImmediateChild(const Transform& t, std::string_view name);
void DestroyChildren(const Transform& t);  // at the end of the frame

void SetPosition_XY(Transform& t, Vector2 xy);
Transform& SetLocalPositionAndRotation(Transform& t, Vector3 localPosition, Quaternion localRotation);
Transform& SetLocalPositionScaleAndRotation(Transform& t, Vector3 localPosition, Vector3 localScale,
                                            Quaternion localRotation);
Transform& ResetLocalPositionRotationScale(Transform& t);

enum class TransformAxis : int { Up, Down, Left, Right, Forward, Backward };
constexpr auto DeclaredNames(TransformAxis) {
    using enum TransformAxis;
    return std::array{std::pair{Up, "Up"},       std::pair{Down, "Down"},       std::pair{Left, "Left"},
                      std::pair{Right, "Right"}, std::pair{Forward, "Forward"}, std::pair{Backward, "Backward"}};
}
// Turns the place so that this axis of it points along the direction in the world.
void SetAxis(Transform& t, TransformAxis axis, Vector3 direction);

// Counter-clockwise.
Vector2 RotateRad(Vector2 v, float radians);
inline Vector2 Rotate(Vector2 v, float degrees) { return RotateRad(v, degrees * DegreesToRadians); }

}  // namespace Vantrell::Utils::Extensions
