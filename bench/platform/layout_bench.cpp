// What layouts, tweens and lists cost in a frame: at rest, and while they work.
#include <benchmark/benchmark.h>

#include "platform/frame/world.h"
#include "platform/layout/line_layout.h"
#include "platform/layout/wanted_size.h"
#include "platform/lists/recycling_list.h"
#include "platform/objects/object_fields.h"
#include "platform/tweens/place_tweens.h"

namespace Vantrell {

namespace {

const TimeSpan Frame = TimeSpan::FromSeconds(1) * (1 / 30.0);

SceneObject* MakeRectangle(SceneObject* parent, Vector2 size) {
    SceneObject* object = SceneObject::Create("Rectangle", parent);
    object->GetTransform().SetLayout({.SizeDelta = size});
    return object;
}

// Ten cells side by side; gives the last one.
WantedSize* FillRow(SceneObject& row) {
    row.AddComponent<HorizontalLayout>()->SetChildSizes(Axis::Horizontal, ChildSizes::Fill);
    WantedSize* cell = nullptr;
    for (int i = 0; i < 10; ++i) cell = MakeRectangle(&row, {10, 10})->AddComponent<WantedSize>();
    return cell;
}

// 2,200 rectangles in one tree of groups.
WantedSize* MakeTable() {
    SceneObject* table = MakeRectangle(nullptr, {1000, 1000});
    table->AddComponent<VerticalLayout>()->SetChildSizes(Axis::Horizontal, ChildSizes::Fill);
    WantedSize* cell = nullptr;
    for (int i = 0; i < 200; ++i) cell = FillRow(*MakeRectangle(table, {10, 10}));
    return cell;
}

void LayoutAtRest(benchmark::State& state) {
    World world;
    MakeTable();
    world.RunFrame(Frame);
    for (auto _ : state) world.RunFrame(Frame);
}
BENCHMARK(LayoutAtRest)->Unit(benchmark::kMicrosecond);

void LayoutWithOneChange(benchmark::State& state) {
    World world;
    WantedSize* cell = MakeTable();
    for (auto _ : state) {
        cell->SetMinimum(Axis::Horizontal, static_cast<float>(world.Time.FrameCount % 50));
        world.RunFrame(Frame);
    }
}
BENCHMARK(LayoutWithOneChange)->Unit(benchmark::kMicrosecond);

void ThousandTweens(benchmark::State& state) {
    World world;
    for (int i = 0; i < 1000; ++i) {
        TweenScale(MakeRectangle(nullptr, {})->GetTransform(), {}, 1).SetLoops(Tween::Forever, LoopType::Yoyo);
    }
    for (auto _ : state) world.RunFrame(Frame);
}
BENCHMARK(ThousandTweens)->Unit(benchmark::kMicrosecond);

class LongList final : public RecyclingList {
public:
    static const ObjectType<LongList> Type;
    Ref<SceneObject> Row;

private:
    std::unique_ptr<RowView> CreateViewsHolder(int) override { return MakeView(*Row); }
    void UpdateViewsHolder(RowView&) override {}
};
const ObjectType<LongList> LongList::Type{"LongList", RecyclingList::Type};

// A new row in every frame.
void ScrollTenThousandRows(benchmark::State& state) {
    World world;
    auto* list = MakeRectangle(nullptr, {1000, 1000})->AddComponent<LongList>();
    list->Row = MakeRectangle(nullptr, {100, 100});
    FillRow(*list->Row);
    list->ResetItems(10000);
    for (auto _ : state) {
        list->ScrollTo(static_cast<int>(world.Time.FrameCount % 9000));
        world.RunFrame(Frame);
    }
}
BENCHMARK(ScrollTenThousandRows)->Unit(benchmark::kMicrosecond);

}  // namespace

}  // namespace Vantrell
