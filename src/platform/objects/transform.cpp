/*
 * Keeps an object's place and size relative to its parent, and works out its place in the world
 * when asked. Setters store local values and call Change, which raises the version here and in all
 * descendants; GetMatrix rebuilds its stored matrix once the version has moved on. A rectangle's X
 * and Y are derived from the parent's rectangle at each reading, so a parent's change must reach
 * its children too. Changes of size take a second way, through NoteResize.
 */
#include "platform/objects/transform.h"

#include "platform/objects/scene_object.h"

namespace Vantrell {

Transform* Transform::GetParent() const { return _object._parent ? &_object._parent->_transform : nullptr; }

void Transform::Change() {
    ++_version;
    for (const auto& child : _object._children) child->_transform.Change();
}

// A child whose anchors coincide has its SizeDelta as its size, whatever the parent's, so the walk
// ends there and skips what lies below it.
void Transform::NoteResize() {
    if (!_object._isActive) return;
    _object.NoteShapeChange();
    for (const auto& child : _object._children) {
        Transform& inner = child->_transform;
        if (inner._layout.AnchorMin != inner._layout.AnchorMax) inner.NoteResize();
    }
}

// The version and the stored matrix stay this object's own and Change is not called, so this suits
// a transform whose matrix has not been built yet.
void Transform::CopyFrom(const Transform& original) {
    _position = original._position;
    _rotation = original._rotation;
    _scale = original._scale;
    _isRectangle = original._isRectangle;
    _layout = original._layout;
}

Vector2 Transform::GetAnchorPoint() const {
    const Transform* parent = GetParent();
    if (!parent || !parent->_isRectangle) return {};
    const Rect rect = parent->GetRect();
    // For a parent 200 wide with its pivot at 0.5, Min.X is -100; both anchors at 1 then give -100
    // + 200 * 1 = 100.
    const Vector2 anchor = _layout.AnchorMin + (_layout.AnchorMax - _layout.AnchorMin) * _layout.Pivot;
    return rect.Min + rect.Size * anchor;
}

Vector3 Transform::GetLocalPosition() const {
    return _isRectangle ? Vector3(GetAnchorPoint() + _layout.AnchoredPosition, _position.Z) : _position;
}

void Transform::SetLocalPosition(Vector3 position) {
    if (_isRectangle) _layout.AnchoredPosition = position.XY() - GetAnchorPoint();
    _position = position;
    Change();
}

void Transform::SetLocalRotation(Quaternion rotation) {
    _rotation = rotation;
    Change();
}

void Transform::SetLocalScale(Vector3 scale) {
    _scale = scale;
    Change();
}

const Matrix& Transform::GetMatrix() const {
    if (_matrixVersion != _version) {
        _matrix = Matrix::FromPlace(GetLocalPosition(), _rotation, _scale);
        if (const Transform* parent = GetParent()) _matrix = parent->GetMatrix() * _matrix;
        _matrixVersion = _version;
    }
    return _matrix;
}

Vector3 Transform::GetPosition() const { return GetMatrix().Apply({}); }

Quaternion Transform::GetRotation() const {
    const Transform* parent = GetParent();
    return parent ? parent->GetRotation() * _rotation : _rotation;
}

Vector3 Transform::GetScale() const {
    const Transform* parent = GetParent();
    return parent ? parent->GetScale() * _scale : _scale;
}

void Transform::SetPosition(Vector3 position) {
    const Transform* parent = GetParent();
    SetLocalPosition(parent ? parent->FromWorld(position) : position);
}

void Transform::SetRotation(Quaternion rotation) {
    const Transform* parent = GetParent();
    SetLocalRotation(parent ? parent->GetRotation().Inverse() * rotation : rotation);
}

void Transform::SetLayout(const RectangleLayout& layout) {
    if (_isRectangle && layout == _layout) return;
    // Moving both anchors alike keeps the size. A new pivot counts as a resize, because it shifts
    // the rectangle around its origin.
    const bool isResized = !_isRectangle || layout.SizeDelta != _layout.SizeDelta || layout.Pivot != _layout.Pivot ||
                           layout.AnchorMax - layout.AnchorMin != _layout.AnchorMax - _layout.AnchorMin;
    _layout = layout;
    _isRectangle = true;
    Change();
    if (isResized) NoteResize();
}

Vector2 Transform::GetSize() const {
    const Transform* parent = GetParent();
    if (!parent || !parent->_isRectangle || _layout.AnchorMin == _layout.AnchorMax) return _layout.SizeDelta;
    // A parent 400 wide, anchors from 0.25 to 0.75 and a SizeDelta of -20 give 400 * 0.5 - 20 =
    // 180.
    return parent->GetSize() * (_layout.AnchorMax - _layout.AnchorMin) + _layout.SizeDelta;
}

Rect Transform::GetRect() const {
    const Vector2 size = GetSize();
    return {-(size * _layout.Pivot), size};
}

void Transform::SetSize(Vector2 size) {
    RectangleLayout layout = _layout;
    layout.SizeDelta += size - GetSize();
    SetLayout(layout);
}

void Transform::SetAnchoredPosition(Vector3 position) {
    _layout.AnchoredPosition = position.XY();
    _position.Z = position.Z;
    Change();
}

}  // namespace Vantrell
