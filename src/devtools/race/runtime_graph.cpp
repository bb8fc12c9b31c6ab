// Three lines that roll through a race, the newest sample of each on the right. A rollback stands out as a red peak.
#include <algorithm>
#include <array>
#include <deque>

#include "platform/art/mesh_builder.h"
#include "platform/canvas/graphic.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "race/driver/game_controller.h"
#include "race/driver/race_connection.h"

namespace Vantrell::Game {

namespace {

struct Channel {
    static constexpr int MaxHistory = 1024;

    // The newest sample goes to the front, so an index into Data is the sample's age. Beyond 1024
    // the oldest is dropped.
    void Feed(float value) {
        Data.push_front(value);
        if (std::ssize(Data) > MaxHistory) Data.pop_back();
    }
    // The share of the height, held at the edges: on a scale from 0 to 400, 200 gives 0.5 and 600
    // gives 1. YMin and YMax must differ.
    float HeightOf(float value) const { return std::clamp((value - YMin) / (YMax - YMin), 0.0f, 1.0f); }

    Vantrell::Color Color;
    float YMin, YMax;
    std::deque<float> Data;
};

}  // namespace

class RuntimeGraph final : public Graphic {
public:
    static const ObjectType<RuntimeGraph> Type;

private:
    void OnLateFrame() override {
        Qelm::QelmSession* session = GameController::GetSession();
        // Subscribes anew only when the session has changed, and lets go when there is none.
        if (session != std::exchange(_session, session))
            _frames = session ? session->OnFrameSimulatedEvent.Subscribe([this](int, int, bool) { ++_computed; })
                              : Subscription();
        const auto* connection = RaceConnection::FindModule();
        // Reads the count and sets it back to 0, so each sample holds the frames simulated since
        // the last one.
        _computedFrames.Feed(std::exchange(_computed, 0));
        _roundTrip.Feed(connection ? static_cast<float>(connection->GetRtt()) : 0);
        _frameTime.Feed(FrameTime::Now().UnscaledStep * 1000);
        MarkLookChanged();
    }

    void Build(MeshBuilder& builder) override {
        constexpr Vector2 dot{3, 3};
        const Rect area = builder.Area;
        for (const Channel* channel : {&_computedFrames, &_roundTrip, &_frameTime}) {
            for (int age = 0; age < std::ssize(channel->Data); ++age) {
                // Age 0 lies on the right edge and age 512 half the width to its left. A short
                // history therefore fills only the right part.
                const Vector2 place{area.Max().X - area.Size.X * age / Channel::MaxHistory,
                                    area.Min.Y + area.Size.Y * channel->HeightOf(channel->Data[age])};
                builder.AddQuad({place - dot * 0.5f, dot}, {}, {.Brush = Brush::Plain}, channel->Color);
            }
        }
    }

    // Starting at -1 lifts the line off the bottom: 0 is drawn at 1/11 of the height.
    Channel _computedFrames{{1, 0, 0, 1}, -1, 10};  // in each displayed one
    Channel _roundTrip{{0, 1, 0, 1}, 0, 400};       // ms
    Channel _frameTime{{0, 0, 1, 1}, 0, 100};       // ms

    const Qelm::QelmSession* _session = nullptr;
    Subscription _frames;
    float _computed = 0;
};

const ObjectType<RuntimeGraph> RuntimeGraph::Type{"RuntimeGraph", Graphic::Type};

}  // namespace Vantrell::Game
