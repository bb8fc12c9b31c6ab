/*
 * Shows a long list with views for just the lines in sight, and reuses those that scroll out.
 * _lines is an unbroken run that begins at _firstLine; views outside it wait in _freeViews.
 * ShowContent brings this run in step with the offset and the viewport, and OnLateFrame calls it
 * when something no longer matches. Lines that weren't filled yet count with an estimate in
 * _sizes, so filling one can move the lines after it, and the offset is corrected where that would
 * make the content jump. Changes to the items free the lines first and then go through Refresh.
 */
#include "platform/lists/recycling_list.h"

#include <algorithm>
#include <stdexcept>

#include "foundation/log.h"
#include "platform/layout/layout.h"
#include "platform/layout/layout_group.h"
#include "platform/objects/object_fields.h"
#include "platform/touch/touch_input.h"

namespace Vantrell {

const ObjectType<RecyclingList> RecyclingList::Type{
    "RecyclingList",
    Scroller::Type,
    Field<&RecyclingList::_padding>(),
    Field<&RecyclingList::_spacing>(),
    Field<&RecyclingList::_cellSize>(),
    Field<&RecyclingList::_cellsPerLine>(),
};

// Items

void RecyclingList::FreeAllLines() {
    if (_isFilling)
        throw std::logic_error("A list's items can't change while it fills a view: " + GetObject()->GetPath());
    // Freed views stay active until ShowContent has finished, so one that is taken again in the
    // same pass isn't switched off in between.
    for (Line& line : _lines) Free(line);
    _lines.clear();
}

void RecyclingList::Refresh() {
    FreeAllLines();
    // Settles waiting layouts first, since the viewport's size decides which lines are needed.
    if (IsWorking()) RebuildLayoutNow(*GetObject());
    // Twice at most: the rows that are filled may turn out shorter than was thought.
    for (int i = 0; i < 2; ++i) {
        // During a drag the offset may stay out of range; pulling it back would work against the
        // finger.
        if (!IsDragging()) ShiftOffset(KeepInRange(GetOffset()) - GetOffset());
        ShowContent();
        if (GetOffset() == KeepInRange(GetOffset())) break;
    }
}

void RecyclingList::ResetItems(int count) {
    FreeAllLines();
    // What was measured is the best guess for as many items as before, and keeps the same ones in sight.
    if (std::exchange(_itemCount, std::max(count, 0)) != count) _sizes.Reset(CountLines());
    Refresh();
}

void RecyclingList::InsertItems(int index, int count) {
    // An index equal to the count is allowed and appends.
    if (index < 0 || count < 0 || index > _itemCount) throw std::out_of_range("No such place in the list");
    ChangeItems(index, count);
}

void RecyclingList::RemoveItems(int index, int count) {
    if (index < 0 || count < 0 || index + count > _itemCount) throw std::out_of_range("No such items in the list");
    ChangeItems(index, -count);
}

// A positive change inserts, a negative one removes.
void RecyclingList::ChangeItems(int index, int change) {
    TouchInput::Get().KeepDoublePressFrom(*GetObject());
    // In a grid a change moves items from line to line, so the sizes can't simply be shifted.
    // Below this point a line is one item.
    if (IsGrid()) return ResetItems(_itemCount + change);
    // Comes before the renumbering, so that the views just in sight are among the free ones and
    // get their new index too.
    FreeAllLines();
    const int firstKept = index + std::max(-change, 0);
    for (const auto& view : _freeViews) {
        // Removing 2 items at index 3 makes firstKept 5: a view of item 4 gets -1, as its item is
        // gone, and one of item 6 becomes 4. TakeView then finds the same view for the same item.
        if (view->ItemIndex >= index) view->ItemIndex = view->ItemIndex < firstKept ? -1 : view->ItemIndex + change;
    }
    // Asked while _sizes still has the old lines. If the change lies wholly above what is in
    // sight, the offset moves along: two rows of 50 removed with spacing 10 shift it by -120. At
    // offset 0 nothing shifts, so rows inserted at the top come into sight.
    const bool isBeforeSight = GetOffset() > 0 && _sizes.GetStart(firstKept) <= GetSightStart();
    const double before = _sizes.GetTotal();
    change > 0 ? _sizes.Insert(index, change) : _sizes.Remove(index, -change);
    _itemCount += change;
    if (isBeforeSight) ShiftOffset(_sizes.GetTotal() - before);
    Refresh();
}

void RecyclingList::SetPadding(const Padding& padding) {
    _padding = padding;
    ShowContent();
}

std::vector<RowView*> RecyclingList::GetVisibleViews() const {
    std::vector<RowView*> views;
    for (const Line& line : _lines) {
        for (const auto& view : line) views.push_back(view.get());
    }
    return views;
}

RowView* RecyclingList::FindView(int index) const {
    const std::vector<RowView*> views = GetVisibleViews();
    const auto found = std::ranges::find(views, index, &RowView::ItemIndex);
    return found == views.end() ? nullptr : *found;
}

RowView* RecyclingList::FindNearestView(float viewportPivot, float itemPivot) const {
    const std::vector<RowView*> views = GetVisibleViews();
    // Offsets are kept in range, so near the ends several views can be equally far; the first of
    // them wins.
    const auto nearest = std::ranges::min_element(views, {}, [&](const RowView* view) {
        return std::abs(GetOffsetFor(view->ItemIndex, viewportPivot, itemPivot) - GetOffset());
    });
    return nearest == views.end() ? nullptr : *nearest;
}

// Scrolling

double RecyclingList::GetOffsetFor(int index, float viewportPivot, float itemPivot) const {
    // Without items the clamp below would have an upper bound of -1, under its lower one.
    if (_itemCount == 0) return 0;
    const int line = std::clamp(index, 0, _itemCount - 1) / _perLine;
    // A line at 100 with size 40, padding 10 and both pivots 0.5 has its point at 130; in a
    // viewport of 200 that gives offset 30.
    const double point = _padding.AtStart(GetDirection()) + _sizes.GetStart(line) + _sizes.GetSize(line) * itemPivot;
    return KeepInRange(point - GetViewportSize() * viewportPivot);
}

void RecyclingList::ScrollTo(int index, float viewportPivot, float itemPivot) {
    // The target is handed on as a function and not as a number, because GetOffsetFor answers
    // differently once estimated lines have been measured.
    JumpTo([=, this] { return GetOffsetFor(index, viewportPivot, itemPivot); });
}

void RecyclingList::SmoothScrollTo(int index, float seconds, float viewportPivot, float itemPivot,
                                   std::function<void()> onDone) {
    GlideTo([=, this] { return GetOffsetFor(index, viewportPivot, itemPivot); }, seconds, std::move(onDone));
}

// Keeping the views in step

void RecyclingList::OnLateFrame() {
    Scroller::OnLateFrame();
    bool isCurrent = _isCurrent && _roomAcross == GetRoomAcross();
    // A row can change its length by itself, for instance with its text. The front view speaks for
    // its line: outside a grid it is the only one, and cells in a grid are equally long.
    for (int line = _firstLine; isCurrent && line <= GetLastLine(); ++line) {
        isCurrent = GetLength(*_lines[line - _firstLine].front()) == _sizes.GetSize(line);
    }
    if (!isCurrent) ShowContent();
}

void RecyclingList::ShowContent() {
    // A call from within FillLine ends here and leaves _isCurrent false, so the next OnLateFrame
    // makes up for it.
    _isCurrent = IsWorking() && !_isFilling;
    if (!_isCurrent) return;
    // The order matters. Lines that no longer fit the viewport go first, then sizes are brought up
    // to date, as the tests for sight rest on them. Freeing before adding lets the new lines reuse
    // views. It is done again afterwards because a filled row may be longer than estimated and
    // push others out.
    FitLinesToViewport();
    FollowRowSizes();
    FreeLinesOutOfSight();
    AddLinesInSight();
    FreeLinesOutOfSight();

    for (int line = _firstLine; line <= GetLastLine(); ++line) {
        // Subtracted as double and only then narrowed, so rows far down a long list keep their
        // exact places.
        const auto position = static_cast<float>(_sizes.GetStart(line) - GetSightStart());
        for (const auto& view : _lines[line - _firstLine]) {
            SetChildAlongAxis(*view->Root, GetDirection(), position, _sizes.GetSize(line));
        }
    }
    // Last, as a row that hears of it may change the items, and with them these views.
    for (size_t i = 0; i < _freeViews.size(); ++i) _freeViews[i]->Root->SetActive(false);
}

float RecyclingList::GetRoomAcross() const {
    const Axis across = Across(GetDirection());
    return Along(across, GetViewport().GetSize()) - _padding.Total(across);
}

int RecyclingList::CountCellsPerLine() const {
    if (!IsGrid()) return 1;
    if (_cellsPerLine > 0) return _cellsPerLine;
    const float stride = std::max(Along(Across(GetDirection()), _cellSize) + _spacing, 1.0f);
    // The last cell needs no gap after it, hence the added spacing: three cells of 100 with gaps
    // of 10 just fit into 320, as 330 / 110 is 3. The small extra keeps rounding from losing that
    // third cell.
    return std::max(static_cast<int>((GetRoomAcross() + _spacing + 0.001f) / stride), 1);
}

void RecyclingList::FitLinesToViewport() {
    _sizes.SetSpacing(_spacing);
    // PlaceAcross runs when a line is filled, so another width means filling the lines again.
    if (std::exchange(_roomAcross, GetRoomAcross()) != GetRoomAcross()) FreeAllLines();
    if (std::exchange(_perLine, CountCellsPerLine()) != CountCellsPerLine()) {
        FreeAllLines();
        // With another number of cells per line, a line number stands for other items, so the old
        // sizes are worthless.
        _sizes.Reset(CountLines());
    }
}

void RecyclingList::FollowRowSizes() {
    for (int line = _firstLine; line <= GetLastLine(); ++line) {
        _sizes.SetSize(line, GetLength(*_lines[line - _firstLine].front()));
    }
}

void RecyclingList::FreeLinesOutOfSight() {
    // A line that merely touches the edge is out of sight: with sight from 100 to 400, one ending
    // at 100 goes, and so does one beginning at 400. AddLinesInSight draws the same border, so the
    // two don't undo each other.
    while (!_lines.empty() && _sizes.GetEnd(_firstLine) <= GetSightStart()) {
        Free(_lines.front());
        _lines.pop_front();
        ++_firstLine;
    }
    while (!_lines.empty() && _sizes.GetStart(GetLastLine()) >= GetSightStart() + GetViewportSize()) {
        Free(_lines.back());
        _lines.pop_back();
    }
}

// Rows have hooks of their own. While it lasts, they can't change the items.
class RecyclingList::FillingScope {
public:
    explicit FillingScope(bool& isFilling) : _isFilling(isFilling) { _isFilling = true; }
    // Also runs when an exception leaves FillLine; otherwise the list would refuse changes from
    // then on.
    ~FillingScope() { _isFilling = false; }

private:
    bool& _isFilling;
};

// One by one, outwards from those that are there: only a filled row knows how much room is left for the next.
void RecyclingList::AddLinesInSight() {
    if (_itemCount == 0) return;
    if (_lines.empty()) {
        // Without an estimate the starts say nothing about where the offset lies, so measuring
        // begins with the first line.
        _firstLine = _sizes.HasEstimate() ? _sizes.FindLineAt(GetSightStart()) : 0;
        _lines.push_back(FillLine(_firstLine));
    }
    while (GetLastLine() + 1 < _sizes.GetCount() &&
           _sizes.GetStart(GetLastLine() + 1) < GetSightStart() + GetViewportSize()) {
        _lines.push_back(FillLine(GetLastLine() + 1));
    }
    while (_firstLine > 0 && _sizes.GetEnd(_firstLine - 1) > GetSightStart()) {
        const double before = _sizes.GetStart(_firstLine);
        _lines.push_front(FillLine(_firstLine - 1));
        // A line above that was estimated at 50 and measures 80 pushes those in sight down by 30;
        // the offset grows by as much, so they seem to stand still. _firstLine must still be the
        // old one here.
        if (GetLargestOffset() > 0) ShiftOffset(_sizes.GetStart(_firstLine) - before);
        --_firstLine;
    }
}

RecyclingList::Line RecyclingList::FillLine(int line) {
    const FillingScope filling(_isFilling);
    Line views;
    for (int index = line * _perLine; index < std::min((line + 1) * _perLine, _itemCount); ++index) {
        RowView& view = *views.emplace_back(TakeView(index));
        // Set before PlaceAcross, which derives the cell from ItemIndex.
        if (std::exchange(view.ItemIndex, index) != index) TouchInput::Get().KeepDoublePressFrom(*view.Root);
        PlaceAcross(view);
        try {
            view.Root->SetActive(true);
            UpdateViewsHolder(view);
        } catch (const std::exception& exception) {
            // A failing row is logged and keeps its place, so the rest of the list still appears.
            Core::Log::Loggers::Engine.Error(Format("Row {0} of {1} failed", index, GetObject()->GetPath()), exception);
        }
    }
    // The width across is set by now, so a height that follows from it comes out right. Cells have
    // a fixed size and needn't wait for their layout.
    if (!IsGrid()) RebuildLayoutNow(*views.front()->Root);
    _sizes.SetSize(line, GetLength(*views.front()));
    return views;
}

// An item gets the view that showed it before, if that is free: what plays or is pressed in it goes on.
std::unique_ptr<RowView> RecyclingList::TakeView(int index) {
    const auto fits = [&](const auto& view) { return IsRecyclable(*view, index); };
    auto found =
        std::ranges::find_if(_freeViews, [&](const auto& view) { return view->ItemIndex == index && fits(view); });
    // Second choice is any free view that suits the item; only without one is a new view made.
    if (found == _freeViews.end()) found = std::ranges::find_if(_freeViews, fits);
    if (found == _freeViews.end()) return CreateViewsHolder(index);
    std::unique_ptr<RowView> view = std::move(*found);
    _freeViews.erase(found);
    return view;
}

void RecyclingList::Free(Line& line) {
    for (auto& view : line) _freeViews.push_back(std::move(view));
}

// The cells of a line stand in the middle.
void RecyclingList::PlaceAcross(const RowView& view) const {
    const Axis across = Across(GetDirection());
    const float size = IsGrid() ? Along(across, _cellSize) : _roomAcross;
    const float stride = size + _spacing;
    // Three cells of 100 with gaps of 10 in a room of 340 leave a margin of 10, so item 4, in
    // column 1, stands at 120 plus padding. A last line with fewer cells keeps the same columns.
    // Outside a grid the margin is 0.
    const float margin = (_roomAcross + _spacing - stride * static_cast<float>(_perLine)) / 2;
    const float position = _padding.AtStart(across) + margin + stride * static_cast<float>(view.ItemIndex % _perLine);
    SetChildAlongAxis(*view.Root, across, position, size);
}

float RecyclingList::GetLength(const RowView& view) const {
    // Never negative, as SetSize stores it that way too; otherwise OnLateFrame would find a
    // difference each time.
    return std::max(Along(GetDirection(), IsGrid() ? _cellSize : view.Root->GetTransform().GetSize()), 0.0f);
}

}  // namespace Vantrell
