// Components whose object takes its size, place or direction from something else.
#pragma once

#include <optional>

#include "platform/frame/routine.h"
#include "platform/layout/layout_element.h"

namespace Vantrell::Game {

// Keeps its rectangle from growing beyond a size, be it by its anchors or by its content. 0 is no limit.
class RectTransformSizeLimiter final : public Component, public LayoutElement {
public:
    static const ObjectType<RectTransformSizeLimiter> Type;

    Vector2 MaxSize() const { return _maxSize; }
    void SetMaxSize(Vector2 size);

    LayoutSizes GetLayoutSizes(Axis axis) override;
    int GetLayoutPriority() const override { return 2; }  // over WantedSize

private:
    void OnEnable() override { Limit(_maxSize); }
    void OnDisable() override { Limit({}); }
    void OnResize() override { Limit(_maxSize); }
    void Limit(Vector2 most);

    Vector2 _maxSize;
    Vector2 _cut, _sizeDeltaAfterCut;  // to give back when there is no need for it any more
    bool _isAskingOthers = false;
};

// Grows its object on a screen that has more rows of pixels than the canvas's reference size.
class ScaleByHeightExtend final : public Component {
public:
    static const ObjectType<ScaleByHeightExtend> Type;

private:
    void OnStart() override;
};

// Grows and shrinks in proportion to its target, from the moment at which that has found its size.
class AnchorRelativeSizeDelta final : public Component {
public:
    static const ObjectType<AnchorRelativeSizeDelta> Type;

private:
    void OnStart() override { StartRoutine(MeasureTarget()); }
    void OnLateFrame() override;
    Routine MeasureTarget();

    Ref<Transform> _target;
    float _pivotOffset = 0;  // the height of its anchors
    int _framesToWait = 1;
    Vector2 _preferredSize;  // none: the size that it has then
    std::optional<Vector2> _targetStartSize;
};

// Moves along with its target, by a multiple of that one's way. It measures in its parent's units, so that a window of
// another size is no way.
class AnchorTo final : public Component {
public:
    static const ObjectType<AnchorTo> Type;

private:
    void OnStart() override { _previous = FindTarget(); }
    void OnLateFrame() override;
    Vector3 FindTarget() const;

    Ref<Transform> _target;
    float _multiplier = 1;
    Vector3 _axis{1, 1, 1};
    Vector3 _previous;
};

// Turns the row or column beside it round in a language that runs from right to left.
class ReverseArrangementIfRTL final : public Component {
public:
    static const ObjectType<ReverseArrangementIfRTL> Type;

private:
    void OnStart() override;
};

}  // namespace Vantrell::Game
