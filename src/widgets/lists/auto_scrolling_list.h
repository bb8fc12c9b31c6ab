// A recycling list of records that keep coming, such as a chat: the newest is the last, and the list follows it unless
// the player has scrolled away from the end.
//   class Feed final : public AutoScrollingList<ClanEvent> {
//       void OnStart() override { Follow(Storage::Clan->Events); }
//       void UpdateViewsHolder(RowView& view) override { Show(view, _data[view.ItemIndex]); }
//   // Feed::Type{"Feed", AnyAutoScrollingList::Type, ...};
#pragma once

#include "foundation/collections/object_id_sorted_list.h"
#include "platform/lists/row_models.h"

namespace Vantrell::Game {

// What doesn't depend on the kind of record.
class AnyAutoScrollingList : public RecyclingList {
public:
    static const ObjectType<AnyAutoScrollingList> Type;

    void OnWheel(Vector2 notches) override;

protected:
    void OnCreate() override { ShowLoadingIndicator(true); }
    void OnLateFrame() override;
    void OnResize() override;
    void OnItemsSet();
    void OnItemInserted();

private:
    void ShowLoadingIndicator(bool isShown);

    Ref<SceneObject> _loadingIndicator;  // shown while there are no rows
    bool _autoScrollOnNew = true;
};

template <Utils::IHasObjectIdAndDate Model>
class AutoScrollingList : public AnyAutoScrollingList {
protected:
    // Shows these records from now on. They must outlive the list.
    void Follow(Utils::ObjectIdSortedList<Model>& records) {
        _records = &records;
        _sets = records.OnSet.Subscribe([this] { SetData(); });
        _inserts = records.OnInsert.Subscribe([this](int index, const Model& model) { InsertData(index, model); });
        SetData();
    }

    // Replaces all rows, and jumps to the last.
    virtual void SetData() {
        if (!_records) return;
        _data.Reset(*_records);
        OnItemsSet();
    }

    void InsertData(int index, const Model& model) {
        _data.Insert(std::min(index, _data.GetCount()), model);  // a list that skips SetData has fewer rows
        OnItemInserted();
    }

    RowModels<Model> _data{*this};

private:
    const std::vector<Model>* _records = nullptr;
    Subscription _sets, _inserts;
};

}  // namespace Vantrell::Game
