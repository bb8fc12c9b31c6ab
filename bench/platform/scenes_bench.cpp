// How long a screen takes to open, and what its objects cost in a frame in which nothing happens.
#include <benchmark/benchmark.h>

#include "foundation/services/data_files.h"
#include "platform/frame/world.h"
#include "platform/objects/object_fields.h"

namespace Vantrell {

namespace {

class Widget final : public Component {
public:
    static const ObjectType<Widget> Type;

private:
    std::string _text;
    float _seconds = 0;
    Color _color;
    Ref<SceneObject> _target;
    AuthoredEvent<> _onClick;
};
const ObjectType<Widget> Widget::Type{
    "Widget",
    Field<&Widget::_text>(),
    Field<&Widget::_seconds>(),
    Field<&Widget::_color>(),
    Field<&Widget::_target>(),
    Field<&Widget::_onClick>(),
};

// One scene with as many objects as asked for, ten below each root.
class OneScene : public DataFiles {
public:
    explicit OneScene(int64_t count) {
        _json = R"({"objects": [)";
        for (int64_t i = 0; i < count; ++i) {
            const std::string id = std::to_string(i);
            if (i % 10 == 0) _json += std::string(i > 0 ? "]}," : "") + R"({"name": "Group", "children": [)";
            if (i % 10 > 0) _json += ',';
            _json += R"({"name": "Widget", "id": ")" + id +
                     R"(", "rectangle": {"position": [10, 20], "size": [200, 80]},
                "components": [{"component": "Widget", "_text": "SHOP/TITLE", "_seconds": 0.5, "_color": "#FFAA00",
                    "_target": "#)" +
                     id + R"(", "_onClick": [{"target": "#)" + id + R"(", "operation": "SetActive"}]}]})";
        }
        _json += "]}]}";
    }
    std::optional<std::string> Read(std::string_view) override { return _json; }
    std::vector<std::string> List(std::string_view) override { return {}; }
    std::vector<std::string> ListFolders(std::string_view) override { return {}; }

private:
    std::string _json;
    Use<DataFiles> _use{*this};
};

void OpenScene(benchmark::State& state) {
    const OneScene files(state.range(0));
    World world;
    for (auto _ : state) {
        world.Scenes.Load("Screen", LoadMode::Single);
        world.RunFrame();
    }
}
BENCHMARK(OpenScene)->Arg(200)->Arg(2000)->Unit(benchmark::kMicrosecond);

void QuietFrame(benchmark::State& state) {
    const OneScene files(state.range(0));
    World world;
    world.Scenes.Load("Screen", LoadMode::Single);
    for (auto _ : state) world.RunFrame();
}
BENCHMARK(QuietFrame)->Arg(2000)->Unit(benchmark::kMicrosecond);

}  // namespace

}  // namespace Vantrell
