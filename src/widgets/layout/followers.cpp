/*
 * Fits objects to what surrounds them. The scaling by screen height and the reversing of a line
 * happen once, on start. The two that follow a target keep a reference, its first size or its last
 * position, and apply the change against that late in each frame. The size limiter works on events
 * instead: it caps the sizes it reports to the layout, and cuts its rectangle when enabled,
 * resized or given another limit.
 */
#include "widgets/layout/followers.h"

#include <algorithm>

#include "platform/canvas/canvas.h"
#include "platform/canvas/mirroring.h"
#include "platform/frame/world.h"
#include "platform/layout/layout.h"
#include "platform/layout/line_layout.h"
#include "platform/objects/object_fields.h"
#include "platform/text/languages.h"

namespace Vantrell::Game {

const ObjectType<RectTransformSizeLimiter> RectTransformSizeLimiter::Type{
    "RectTransformSizeLimiter",
    Field<&RectTransformSizeLimiter::_maxSize>(),
};

const ObjectType<ScaleByHeightExtend> ScaleByHeightExtend::Type{"ScaleByHeightExtend"};

const ObjectType<AnchorRelativeSizeDelta> AnchorRelativeSizeDelta::Type{
    "AnchorRelativeSizeDelta",
    Required<&AnchorRelativeSizeDelta::_target>(),
    Field<&AnchorRelativeSizeDelta::_pivotOffset>(),
    Field<&AnchorRelativeSizeDelta::_framesToWait>(),
    Field<&AnchorRelativeSizeDelta::_preferredSize>(),
};

const ObjectType<AnchorTo> AnchorTo::Type{
    "AnchorTo",
    Required<&AnchorTo::_target>(),
    Field<&AnchorTo::_multiplier>(),
    Field<&AnchorTo::_axis>(),
};

const ObjectType<ReverseArrangementIfRTL> ReverseArrangementIfRTL::Type{"ReverseArrangementIfRTL"};

void RectTransformSizeLimiter::SetMaxSize(Vector2 size) {
    _maxSize = size;
    if (IsWorking()) Limit(_maxSize);
}

LayoutSizes RectTransformSizeLimiter::GetLayoutSizes(Axis axis) {
    const float most = Along(axis, _maxSize);
    // GetWantedSizes may come back to this same element; the flag gives that inner call an empty
    // answer and ends the recursion. The limit is tested first, since an axis without one would
    // otherwise leave the flag set.
    if (most <= 0 || std::exchange(_isAskingOthers, true)) return {};
    const LayoutSizes wanted = GetWantedSizes(*GetObject(), axis);
    _isAskingOthers = false;
    return {std::min(wanted.Minimum, most), std::min(wanted.Preferred, most)};
}

void RectTransformSizeLimiter::Limit(Vector2 most) {
    Transform& place = GetTransform();
    if (!place.IsRectangle()) return;
    if (place.GetLayout().SizeDelta != _sizeDeltaAfterCut) _cut = {};  // somebody has given it a new size
    // The last cut is added back before the limit applies. A width of 500 under a limit of 300
    // leaves a cut of 200; Limit({}) then finds 300 + 200 and restores 500.
    const Vector2 whole = place.GetSize() + _cut;
    const Vector2 size{most.X > 0 ? std::min(whole.X, most.X) : whole.X,
                       most.Y > 0 ? std::min(whole.Y, most.Y) : whole.Y};
    _cut = whole - size;
    place.SetSize(size);
    _sizeDeltaAfterCut = place.GetLayout().SizeDelta;
    MarkLayoutChanged(*this);
}

void ScaleByHeightExtend::OnStart() {
    const Canvas* canvas = Canvas::FindRoot(GetObject());
    if (!canvas) return;
    // 1200 rows against a reference of 1000 give 1.2, while 800 rows still give 1.
    const float scale = std::max(1.0f, Current<World>().Screen.GetSize().Y / canvas->GetReferenceSize().Y);
    GetTransform().SetLocalScale({scale, scale, scale});
}

// OnLateFrame holds back until the last step here has stored the target's size, so the wait
// decides which size counts as a growth of 1.
Routine AnchorRelativeSizeDelta::MeasureTarget() {
    for (int frame = 0; frame < _framesToWait; ++frame) co_await NextFrame();
    co_await EndOfFrame();
    RectangleLayout layout = GetTransform().GetLayout();
    // With both anchors in one point the size no longer follows the parent's. This comes before
    // the size is read as the preferred one.
    layout.AnchorMin = layout.AnchorMax = {0.5f, _pivotOffset};
    GetTransform().SetLayout(layout);
    if (_preferredSize == Vector2()) _preferredSize = GetTransform().GetSize();
    if (_target) _targetStartSize = _target->GetSize();
}

void AnchorRelativeSizeDelta::OnLateFrame() {
    if (!_target || !_targetStartSize) return;
    // A side that started at 0 has no ratio and counts as unchanged. A target gone from 200 to 300
    // turns a preferred 80 into 120.
    const auto growth = [](float now, float start) { return start > 0 ? now / start : 1; };
    GetTransform().SetSize({_preferredSize.X * growth(_target->GetSize().X, _targetStartSize->X),
                            _preferredSize.Y * growth(_target->GetSize().Y, _targetStartSize->Y)});
}

Vector3 AnchorTo::FindTarget() const {
    const SceneObject* parent = GetObject()->GetParent();
    return parent ? parent->GetTransform().FromWorld(_target->GetPosition()) : _target->GetPosition();
}

void AnchorTo::OnLateFrame() {
    if (!_target) return;
    const Vector3 now = FindTarget();
    // The exchange stores the new position as it hands out the old one, so only the way since the
    // last frame counts: from 10 to 14 with a multiplier of 0.5 is a step of 2.
    const Vector3 way = (now - std::exchange(_previous, now)) * _multiplier;
    if (way == Vector3()) return;
    GetTransform().SetLocalPosition(GetTransform().GetLocalPosition() + Vector3(way.X * _axis.X, way.Y * _axis.Y, 0));
}

void ReverseArrangementIfRTL::OnStart() {
    auto* line = GetComponent<LineLayout>();
    // A row in a mirrored canvas is left as it is; a column there is still reversed.
    const bool isMirrored = dynamic_cast<HorizontalLayout*>(line) && IsInMirroredCanvas(GetObject());
    if (line && Languages::Get().IsRightToLeft() && !isMirrored) line->SetReversed(true);
}

}  // namespace Vantrell::Game
