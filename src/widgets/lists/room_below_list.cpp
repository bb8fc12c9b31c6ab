// For scene files: what a list that is shorter than its window has to show below its last row, such as a picture or a
// hint. Its object fills that room, and stays away while there is less than it needs.
//   {"component": "RoomBelowList", "_list": "#list", "_least": 300}
#include "platform/lists/scroller.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

class RoomBelowList final : public Component {
public:
    static const ObjectType<RoomBelowList> Type;

private:
    void OnCreate() override { Fill(0); }
    void OnLateFrame() override {
        if (const float room = _list->GetFreeRoom(); room != _room) Fill(room);
    }

    void Fill(float room) {
        _room = room;
        _content->SetActive(room >= _least);
        GetTransform().SetLayout(
            {.AnchorMin = {0, 0}, .AnchorMax = {1, 0}, .Pivot = {0.5f, 0}, .SizeDelta = {0, room}});
    }

    Ref<Scroller> _list;  // that fills the same parent
    Ref<SceneObject> _content;
    float _least = 0;
    float _room = 0;
};

const ObjectType<RoomBelowList> RoomBelowList::Type{"RoomBelowList", Required<&RoomBelowList::_list>(),
                                                    Required<&RoomBelowList::_content>(),
                                                    Required<&RoomBelowList::_least>()};

}  // namespace Vantrell::Game
