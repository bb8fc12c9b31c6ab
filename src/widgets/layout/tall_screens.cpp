// For scene files: what a screen does with its room where it is taller than 16:9, as on a tablet.
//   {"component": "GrowingArea", "_content": "#window", "_width": 160}
//   {"component": "TallArrangement", "_fromHeight": 1050,
//    "_places": [{"_target": "#news", "_anchorMin": [0, 0], "_anchorMax": [1, 0.5], "_size": [0, -40]}]}
#include <algorithm>
#include <utility>
#include <vector>

#include "platform/canvas/canvas.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

// Its rectangle is "$whole". It covers its parent with units of its own, which grow with the canvas's height, so that
// what lies in it becomes larger instead of standing in an empty screen.
class GrowingArea final : public Component {
public:
    static const ObjectType<GrowingArea> Type;

private:
    void OnEnable() override { Grow(); }
    void OnResize() override { Grow(); }

    void Grow() {
        const Canvas* canvas = Canvas::FindRoot(GetObject());
        const SceneObject* parent = GetObject()->GetParent();
        if (!canvas || !parent) return;
        const Vector2 room = parent->GetTransform().GetSize();
        const float taller = canvas->GetTransform().GetSize().Y / canvas->GetReferenceSize().Y;
        const float width = std::max(1.0f, _width + (_content ? _content->GetSize().X : 0));
        const float scale = std::max(1.0f, std::min({taller, room.X / width, _most}));

        RectangleLayout layout = GetTransform().GetLayout();
        layout.SizeDelta = room * (1 / scale - 1);
        GetTransform().SetLayout(layout);
        GetTransform().SetLocalScale({scale, scale, 1});
    }

    float _width = 0;         // units that must remain from side to side,
    Ref<Transform> _content;  // and room for this, if any
    float _most = 1.3f;
};

const ObjectType<GrowingArea> GrowingArea::Type{
    "GrowingArea",
    Field<&GrowingArea::_width>(),
    Field<&GrowingArea::_content>(),
    Field<&GrowingArea::_most>(),
};

struct TallPlace {
    Ref<Transform> _target;
    Vector2 _anchorMin{0.5f, 0.5f}, _anchorMax{0.5f, 0.5f};
    Vector2 _position, _size;
    float _scale = 1;  // of what its scale is otherwise

    static constexpr auto Fields() {
        using P = TallPlace;
        return FieldList(Field<&P::_target>(), Field<&P::_anchorMin>(), Field<&P::_anchorMax>(), Field<&P::_position>(),
                         Field<&P::_size>(), Field<&P::_scale>());
    }
};

// Gives objects other places and sizes while its own rectangle is at least that high.
class TallArrangement final : public Component {
public:
    static const ObjectType<TallArrangement> Type;

private:
    void OnEnable() override { Arrange(); }
    void OnResize() override { Arrange(); }

    void Arrange() {
        const bool isTall = GetTransform().GetSize().Y >= _fromHeight;
        if (std::exchange(_isTall, isTall) == isTall) return;
        _usual.resize(_places.size());
        for (size_t i = 0; i < _places.size(); ++i) {
            const TallPlace& place = _places[i];
            if (!place._target) continue;
            Transform& target = *place._target;
            if (isTall) _usual[i] = target.GetLayout();
            target.SetLayout(isTall ? RectangleLayout{place._anchorMin, place._anchorMax, _usual[i].Pivot,
                                                      place._position, place._size}
                                    : _usual[i]);
            target.SetLocalScale(target.GetLocalScale() * (isTall ? place._scale : 1 / place._scale));
        }
    }

    float _fromHeight = 0;
    std::vector<TallPlace> _places;
    std::vector<RectangleLayout> _usual;
    bool _isTall = false;
};

const ObjectType<TallArrangement> TallArrangement::Type{
    "TallArrangement",
    Required<&TallArrangement::_fromHeight>(),
    Required<&TallArrangement::_places>(),
};

}  // namespace Vantrell::Game
