// Where an object is, seen from its parent. Everything in a canvas is a rectangle as well.
// A rectangle hangs on the parent's rectangle: its anchors are fractions of the parent's size, and its own size is what
// lies between them plus SizeDelta. The pivot, a fraction of its own size, is its origin. So the X and Y of its local
// position follow from the anchors; Z, rotation and scale are those of any object.
#pragma once

#include "platform/objects/geometry.h"
#include "platform/objects/ref.h"

namespace Vantrell {

class SceneObject;

struct RectangleLayout {
    Vector2 AnchorMin{0.5f, 0.5f}, AnchorMax{0.5f, 0.5f};
    Vector2 Pivot{0.5f, 0.5f};
    Vector2 AnchoredPosition{};  // from the anchors to the pivot
    Vector2 SizeDelta{};         // the size beyond the distance of the anchors

    bool operator==(const RectangleLayout&) const = default;
};

class Transform final : public Referable {
public:
    SceneObject* GetObject() const { return &_object; }

    Vector3 GetLocalPosition() const;
    Quaternion GetLocalRotation() const { return _rotation; }
    Vector3 GetLocalScale() const { return _scale; }
    void SetLocalPosition(Vector3 position);
    void SetLocalRotation(Quaternion rotation);
    void SetLocalScale(Vector3 scale);

    // In the world.
    Vector3 GetPosition() const;
    Quaternion GetRotation() const;
    Vector3 GetScale() const;  // as good as it can be told below parents that are turned and stretched
    void SetPosition(Vector3 position);
    void SetRotation(Quaternion rotation);
    const Matrix& GetMatrix() const;  // from here to the world
    Vector3 ToWorld(Vector3 localPoint) const { return GetMatrix().Apply(localPoint); }
    Vector3 FromWorld(Vector3 worldPoint) const { return GetMatrix().Inverse().Apply(worldPoint); }

    bool IsRectangle() const { return _isRectangle; }
    const RectangleLayout& GetLayout() const { return _layout; }
    void SetLayout(const RectangleLayout& layout);  // makes it a rectangle
    Rect GetRect() const;                           // around the pivot, in local coordinates
    Vector2 GetSize() const;
    void SetSize(Vector2 size);  // changes SizeDelta; anchors stay
    Vector3 GetAnchoredPosition() const { return {_layout.AnchoredPosition, _position.Z}; }
    void SetAnchoredPosition(Vector3 position);

    // Grows with each change of the place or size in the world, also when a parent changed. What is drawn or laid out
    // from it is current as long as this stays the same.
    int64_t GetVersion() const { return _version; }

private:
    friend class ObjectLife;
    friend class SceneObject;
    explicit Transform(SceneObject& object) : _object(object) {}
    void CopyFrom(const Transform& original);
    void Change();
    void NoteResize();  // of this rectangle, and of the children that stretch with it
    Transform* GetParent() const;
    Vector2 GetAnchorPoint() const;  // in the parent's coordinates

    SceneObject& _object;
    Vector3 _position;  // of a rectangle only Z counts
    Quaternion _rotation;
    Vector3 _scale{1, 1, 1};
    bool _isRectangle = false;
    RectangleLayout _layout;
    Vector2 _toldSize;  // the last that the components heard of
    int64_t _version = 1;
    mutable int64_t _matrixVersion = 0;
    mutable Matrix _matrix;
};

}  // namespace Vantrell
