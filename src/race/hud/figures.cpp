// Labels with the figures of a race: how long the way to the server is, and how fast the display.
#include "model/account/device_settings.h"
#include "model/storage.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "platform/text/text.h"
#include "race/driver/race_connection.h"

namespace Vantrell::Game {

// The round trip of an online race, for a player who has asked for it. A star says that the server wants a further lead
// of more than a frame.
class LatencyDisplay final : public Component {
public:
    static const ObjectType<LatencyDisplay> Type;

private:
    void OnLateFrame() override {
        const auto* module = RaceConnection::FindModule();
        if (!module || !Storage::DeviceSettings->NetworkInfo()) return GetObject()->Destroy();
        const int64_t rtt = module->GetRtt();
        const char* color = rtt > 200 ? "red" : rtt > 100 ? "yellow" : "green";
        GetComponent<Text>()->SetText(
            Format("<color={0}>{1}ms{2}</color>", color, rtt, module->GetMsAheadPadding() >= 34 ? "*" : ""));
    }
};

const ObjectType<LatencyDisplay> LatencyDisplay::Type{"LatencyDisplay"};

class FrameRate final : public Component {
public:
    static const ObjectType<FrameRate> Type;

private:
    void OnLateFrame() override {
        const float fps = 1 / std::max(FrameTime::Now().UnscaledStep, 0.001f);
        Text& label = *Ref(GetComponent<Text>());
        label.SetText(Format("FPS {0:0.00}", fps));
        label.SetColor(fps < 20 ? Color{1, 0, 0, 1} : fps < 25 ? Color{1, 0.92f, 0.02f, 1} : Color::White);
    }
};

const ObjectType<FrameRate> FrameRate::Type{"FrameRate"};

}  // namespace Vantrell::Game
