// For scene files: lift the canvas beside them above the one around it, or above the newest screen.
#include "widgets/layout/canvas_order.h"

#include "app/screens/base_scene.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {

// Does the work for both components. Without a canvas beside the component nothing happens;
// otherwise overriding is switched on, if need be, before the order is set.
void SortCanvasAt(const Component& beside, int order) {
    auto* canvas = beside.GetComponent<Canvas>();
    if (!canvas) return;
    if (!canvas->OverridesSorting()) canvas->SetOverridesSorting(true);
    canvas->SetSortingOrder(order);
}

}  // namespace

void SetCanvasOrderOffsetFromParent::OnStart() {
    // The search starts at the parent, so that the canvas to be lifted is not taken for the one
    // around it. An order of 200 there and an offset of 5 give 205.
    const SceneObject* parent = GetObject()->GetParent();
    const Canvas* around = parent ? parent->GetComponentInParent<Canvas>() : nullptr;
    if (around) SortCanvasAt(*this, around->GetSortingOrder() + SortingOrderOffset);
}

void SetCanvasOrderOffsetFromParent::Check(JsonMistakes& mistakes) const {
    // The upper end is excluded: a range of 100 would allow offsets from 0 to 99.
    if (SortingOrderOffset >= 0 && SortingOrderOffset < BaseScene::SortingOrderRangePerScene) return;
    mistakes.Add("SortingOrderOffset", "it reaches into the orders of another screen");
}

const ObjectType<SetCanvasOrderOffsetFromParent> SetCanvasOrderOffsetFromParent::Type{
    "SetCanvasOrderOffsetFromParent",
    Field<&SetCanvasOrderOffsetFromParent::SortingOrderOffset>(),
    CheckedBy<&SetCanvasOrderOffsetFromParent::Check>(),
};

// Works the order out again in each frame, so it keeps up when another screen becomes the topmost,
// where the component above settles its order once.
class SetCanvasOrderToTopmostScene final : public Component {
public:
    static const ObjectType<SetCanvasOrderToTopmostScene> Type;
    int SortingOrderOffset = 0;

private:
    void OnFrame() override { SortCanvasAt(*this, BaseScene::GetTopmostSceneSortingOrder() + SortingOrderOffset); }
};

const ObjectType<SetCanvasOrderToTopmostScene> SetCanvasOrderToTopmostScene::Type{
    "SetCanvasOrderToTopmostScene",
    Field<&SetCanvasOrderToTopmostScene::SortingOrderOffset>(),
};

}  // namespace Vantrell::Game
