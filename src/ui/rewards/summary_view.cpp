/*
 * Lays the items out as tiles in a centred grid, one after another. Show drops items without a
 * view or product and starts ShowTiles, which clones each item's view, places it by TileGrid and
 * brings in the finish button last. Once _skip is set the pauses end, so the remaining tiles come
 * without delay or sound. Tiles stay in the container until FullReset, which has to come before
 * another Show.
 */
#include "ui/rewards/summary_view.h"

#include <algorithm>

#include "app/audio/ui_sounds.h"
#include "model/store/store_configuration.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {

// Rows of about equal length, each centred, and as many as leave the tiles largest.
class TileGrid {
public:
    TileGrid(int count, Vector2 slot, Vector2 room) : _count(count), _slot(slot) {
        for (int rows = 1; rows <= count; ++rows) {
            // Rounded up: 5 tiles in 2 rows need 3 columns. With slots of 100 by 100 in a room of
            // 400 by 300, the scales for 1, 2 and 3 rows are 0.8, 1.3 and 1, so 2 rows win.
            const int columns = (count + rows - 1) / rows;
            const float scale = std::min({LargestScale, room.X / (slot.X * columns), room.Y / (slot.Y * rows)});
            // A tie keeps the fewer rows. That also rules out a grid with an empty row, since
            // without that row the tiles fit at least as large.
            if (scale <= Scale) continue;
            Scale = scale;
            _rows = rows;
            _columns = columns;
        }
    }

    Vector2 GetPlace(int index) const {
        // In that grid tile 3 begins row 1, which holds 2 tiles: its X is (0 - 0.5) * 100 * 1.3 =
        // -65, and tile 4 lands at 65.
        const int row = index / _columns, inRow = std::min(_columns, _count - row * _columns);
        return {(index % _columns - (inRow - 1) / 2.0f) * _slot.X * Scale,
                ((_rows - 1) / 2.0f - row) * _slot.Y * Scale};
    }

    float Scale = 0;

private:
    static constexpr float LargestScale = 1.3f;

    int _count, _rows = 1, _columns = 1;
    Vector2 _slot;
};

}  // namespace

const ObjectType<ItemReward::SummaryView> ItemReward::SummaryView::Type{
    "RewardSummaryView",
    RewardView::Type,
    Field<&SummaryView::_views>(),
    Required<&SummaryView::_container>(),
    Field<&SummaryView::_slotSize>(),
    Required<&SummaryView::_finishedButton>(),
    Field<&SummaryView::_sequenceDelay>(),
    Field<&SummaryView::_sequenceInterval>(),
};

bool ItemReward::SummaryView::Show(const ItemRewardData& data) {
    std::vector<Entry> entries;
    for (const ItemRewardData::Item& item : data.Items) {
        ViewBase* view = SelectContainer(_views, item.ProductId, " (Summary)");
        if (view && StoreConfiguration::GetProduct(item.ProductId)) entries.push_back({view, item});
    }
    _skip = false;
    _finishedButton->SetActive(false);
    GetObject()->SetActive(true);
    StartRoutine(ShowTiles(std::move(entries)));
    // True even without entries: then only the button appears, after the delay.
    return true;
}

Routine ItemReward::SummaryView::ShowTiles(std::vector<Entry> entries) {
    co_await Pause(_sequenceDelay);
    const int count = static_cast<int>(entries.size());
    const TileGrid grid(count, _slotSize, _container->GetSize());
    for (int i = 0; i < count; ++i) {
        const Product* product = StoreConfiguration::GetProduct(entries[i].Item.ProductId);
        if (!product) continue;
        SceneObject* tile = entries[i].View->GetObject()->Clone(_container->GetObject());
        tile->GetTransform().SetAnchoredPosition({grid.GetPlace(i), 0});
        tile->GetTransform().SetLocalScale({grid.Scale, grid.Scale, 1});
        tile->GetComponent<ViewBase>()->Set(*product, entries[i].Item.Quantity, /*summary=*/true, /*muteSound=*/false);
        if (!_skip) PlayUiSound("CardCommon");
        co_await Pause(_sequenceInterval);
    }
    _finishedButton->SetActive(true);
}

Routine ItemReward::SummaryView::Pause(float seconds) {
    for (float passed = 0; passed < seconds && !_skip; passed += FrameTime::Now().Step) co_await NextFrame();
}

void ItemReward::SummaryView::FullReset() {
    for (SceneObject* tile : _container->GetObject()->GetChildren()) tile->DestroyNow();
}

}  // namespace Vantrell::Game
