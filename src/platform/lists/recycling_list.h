// A list or grid of any length that only has views for the items in sight. A screen derives its own from it, tells it
// how many items there are (row_models.h does that for a vector) and fills in how views are made and filled:
//   std::unique_ptr<RowView> CreateViewsHolder(int) override { return MakeView(*_rowTemplate); }
//   void UpdateViewsHolder(RowView& view) override {
//       view.Root->GetComponent<FriendRow>()->Show(_data[view.ItemIndex]);
//   }
// A row reaches across the viewport and is as long as its root rectangle after filling, so one with FitToContent has a
// length of its own. With "_cellSize" it is a grid instead: lines of equal cells, as many as fit or as "_cellsPerLine"
// says.
#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "platform/layout/padding.h"
#include "platform/lists/line_sizes.h"
#include "platform/lists/scroller.h"

namespace Vantrell {

// Holds one copy of a row's template.
class RowView {
public:
    virtual ~RowView() = default;
    virtual void CollectViews() {}  // Root is there: the time to look up its parts

    Ref<SceneObject> Root;
    int ItemIndex = -1;
};

class RecyclingList : public Scroller {
public:
    static const ObjectType<RecyclingList> Type;

    // To be called after the models have changed, and not while a view is being filled. The views in sight are filled
    // again. Items that come or go before those in sight don't move these.
    int GetItemCount() const { return _itemCount; }
    void ResetItems(int count);
    void InsertItems(int index, int count);
    void RemoveItems(int index, int count);
    void Refresh();

    // Brings the point `itemPivot` of an item to the point `viewportPivot` of the viewport, as far as the ends allow.
    // Both are fractions from the start.
    void ScrollTo(int index, float viewportPivot = 0, float itemPivot = 0);
    void SmoothScrollTo(int index, float seconds, float viewportPivot = 0, float itemPivot = 0,
                        std::function<void()> onDone = {});
    double GetOffsetFor(int index, float viewportPivot, float itemPivot) const;

    std::vector<RowView*> GetVisibleViews() const;  // by index
    RowView* FindView(int index) const;             // null while it is out of sight
    // The one for which ScrollTo has the shortest way; null in an empty list.
    RowView* FindNearestView(float viewportPivot, float itemPivot) const;

    const Padding& GetPadding() const { return _padding; }
    void SetPadding(const Padding& padding);

protected:
    virtual std::unique_ptr<RowView> CreateViewsHolder(int itemIndex) = 0;
    virtual void UpdateViewsHolder(RowView& view) = 0;
    // Whether a view that is free may show that item; for lists with several kinds of rows.
    virtual bool IsRecyclable(const RowView&, int /*itemIndex*/) const { return true; }

    template <class View = RowView, class... Arguments>
    std::unique_ptr<View> MakeView(const SceneObject& rowTemplate, Arguments&&... arguments) {
        auto view = std::make_unique<View>(std::forward<Arguments>(arguments)...);
        view->Root = rowTemplate.Clone(GetViewport().GetObject());
        static_cast<RowView&>(*view).CollectViews();
        return view;
    }

    void OnLateFrame() override;

private:
    using Line = std::vector<std::unique_ptr<RowView>>;
    class FillingScope;

    double GetContentSize() const override { return _sizes.GetTotal() + _padding.Total(GetDirection()); }
    void ShowContent() override;

    bool IsGrid() const { return _cellSize.X > 0 && _cellSize.Y > 0; }
    float GetRoomAcross() const;
    int CountCellsPerLine() const;
    int CountLines() const { return (_itemCount + _perLine - 1) / _perLine; }
    int GetLastLine() const { return _firstLine + static_cast<int>(_lines.size()) - 1; }
    double GetSightStart() const { return -GetContentStart() - _padding.AtStart(GetDirection()); }
    void ChangeItems(int index, int change);
    void FreeAllLines();

    void FitLinesToViewport();
    void FollowRowSizes();
    void FreeLinesOutOfSight();
    void AddLinesInSight();
    Line FillLine(int line);
    std::unique_ptr<RowView> TakeView(int index);
    void Free(Line& line);
    void PlaceAcross(const RowView& view) const;
    float GetLength(const RowView& view) const;

    Padding _padding;
    float _spacing = 0;
    Vector2 _cellSize;
    int _cellsPerLine = 0;

    int _itemCount = 0;
    int _perLine = 1;
    float _roomAcross = 0;  // that the lines in sight were made for
    LineSizes _sizes;
    std::deque<Line> _lines;  // those in sight
    int _firstLine = 0;
    std::vector<std::unique_ptr<RowView>> _freeViews;
    bool _isCurrent = false;
    bool _isFilling = false;
};

}  // namespace Vantrell
