/*
 * Fits rectangles to the part of the screen that stays uncovered, or lets them out of it again.
 * SafeArea sets its anchors when created and again when its poll finds the screen turned.
 * NegateSafeArea works once, when created: it makes two corner offsets from the margins and hands
 * them to the virtual Set, which grows the rectangle in the base class and changes a padding in
 * the derived ones.
 */
#include "widgets/layout/safe_area.h"

#include "foundation/log.h"
#include "platform/canvas/canvas.h"
#include "platform/layout/layout_group.h"
#include "platform/lists/recycling_list.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {

// The first offset holds left and bottom, the second right and top. Signs are kept and fractions
// dropped towards zero: -40.7 on the left takes 40 off that padding.
Padding WithOffsets(Padding padding, Vector2 offsetMin, Vector2 offsetMax) {
    padding.Left += std::trunc(offsetMin.X);
    padding.Right += std::trunc(offsetMax.X);
    padding.Top += std::trunc(offsetMax.Y);
    padding.Bottom += std::trunc(offsetMin.Y);
    return padding;
}

}  // namespace

const ObjectType<SafeArea> SafeArea::Type{"SafeArea", Field<&SafeArea::_axis>()};

const ObjectType<NegateSafeArea> NegateSafeArea::Type{
    "NegateSafeArea",
    Field<&NegateSafeArea::Left>(),
    Field<&NegateSafeArea::Right>(),
    Field<&NegateSafeArea::Top>(),
    Field<&NegateSafeArea::Bottom>(),
};

const ObjectType<PadLayoutGroupBySafeArea> PadLayoutGroupBySafeArea::Type{"PadLayoutGroupBySafeArea",
                                                                          NegateSafeArea::Type};

const ObjectType<PadScrollListBySafeArea> PadScrollListBySafeArea::Type{
    "PadScrollListBySafeArea",
    NegateSafeArea::Type,
    Field<&PadScrollListBySafeArea::_horizontalAxis>(),
    Field<&PadScrollListBySafeArea::_verticalAxis>(),
};

void SafeArea::OnCreate() {
    Refresh();
    StartRoutine(FollowOrientation());
}

Routine SafeArea::FollowOrientation() {
    for (;;) {
        co_await RealSeconds(OrientationPollInterval);
        if (Current<World>().Screen.Orientation != _orientation) Refresh();
    }
}

void SafeArea::Refresh() {
    using Core::Log::Loggers;
    const ScreenArea& screen = Current<World>().Screen;
    // Stored before the early returns, so that a failed attempt and its warning come again only
    // after another turn, not with each poll.
    _orientation = screen.Orientation;
    if (!GetTransform().IsRectangle()) {
        return Loggers::Scene.Warn("Tried to set screen safe area but object had no Rect Transform.");
    }
    if (!Canvas::FindRoot(GetObject())) {
        return Loggers::Scene.Warn("Tried to set screen safe area but had no Canvas to work with.");
    }

    // Anchors are shares of the parent, hence the division. A safe area from 100 to 1900 on a
    // width of 2000 gives 0.05 and 0.95; an axis that was not chosen spans 0 to 1.
    const auto toAnchor = [&](Vector2 pixel, float edge) {
        return Vector2(_axis == Axis::Vertical ? edge : pixel.X / screen.GetSize().X,
                       _axis == Axis::Horizontal ? edge : pixel.Y / screen.GetSize().Y);
    };
    RectangleLayout layout = GetTransform().GetLayout();
    layout.AnchorMin = toAnchor(screen.GetSafeArea().Min, 0);
    layout.AnchorMax = toAnchor(screen.GetSafeArea().Max(), 1);
    GetTransform().SetLayout(layout);
}

void NegateSafeArea::OnCreate() {
    const Canvas* canvas = Canvas::FindRoot(GetObject());
    if (!canvas) return;
    const ScreenArea& screen = Current<World>().Screen;
    // Each side gets half of the covered pixels, in canvas units: 2000 wide with 1800 uncovered
    // and a scale factor of 2 gives 200 * 0.25 = 50.
    const Vector2 inset = (screen.GetSize() - screen.GetSafeArea().Size) * (0.5f / canvas->GetScaleFactor());
    Set({Left ? -inset.X : 0, Bottom ? -inset.Y : 0}, {Right ? inset.X : 0, Top ? inset.Y : 0});
}

void NegateSafeArea::Set(Vector2 offsetMin, Vector2 offsetMax) {
    if (!GetTransform().IsRectangle()) return;
    RectangleLayout layout = GetTransform().GetLayout();
    const Vector2 growth = offsetMax - offsetMin;
    layout.SizeDelta = layout.SizeDelta + growth;
    // SizeDelta grows the rectangle around its pivot, so the pivot has to move too. Offsets of -50
    // and 0 with a pivot of 0.5 add 50 to the width and move it by -50 + 25 = -25: the left edge
    // goes out by 50, the right one stays.
    layout.AnchoredPosition =
        layout.AnchoredPosition + offsetMin + Vector2(growth.X * layout.Pivot.X, growth.Y * layout.Pivot.Y);
    GetTransform().SetLayout(layout);
}

void PadLayoutGroupBySafeArea::Set(Vector2 offsetMin, Vector2 offsetMax) {
    auto* group = GetComponent<LayoutGroup>();
    // The offsets go on top of the present padding, so a second call would add them twice.
    if (group) group->SetPadding(WithOffsets(group->GetPadding(), offsetMin, offsetMax));
}

void PadScrollListBySafeArea::Set(Vector2 offsetMin, Vector2 offsetMax) {
    auto* list = GetComponent<RecyclingList>();
    if (!list) return;
    // Only the sign of a factor counts, not its size. The default -1 for the left edge makes an
    // offset of -50 into 50 more padding.
    const auto turned = [](float offset, float factor) { return factor < 0 ? -offset : offset; };
    list->SetPadding(WithOffsets(list->GetPadding(),
                                 {turned(offsetMin.X, _horizontalAxis.X), turned(offsetMin.Y, _verticalAxis.X)},
                                 {turned(offsetMax.X, _horizontalAxis.Y), turned(offsetMax.Y, _verticalAxis.Y)}));
}

}  // namespace Vantrell::Game
