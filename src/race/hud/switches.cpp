// Small components that fit the race's displays to the race, the device and the player.
#include "model/account/device_settings.h"
#include "model/storage.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "platform/text/text.h"
#include "race/driver/game_controller.h"
#include "race/driver/race_connection.h"

namespace Vantrell::Game {

// Its object stays away from races of any other mode.
class ActiveInGameMode final : public Component {
public:
    static const ObjectType<ActiveInGameMode> Type;

private:
    void OnEnable() override {
        const GameController* race = GameController::Instance();
        if (!race || race->GetGameMode() != _gameMode) GetObject()->SetActive(false);
    }

    Qelm::GameMode _gameMode = Qelm::GameMode::TwoVsTwo;
};

const ObjectType<ActiveInGameMode> ActiveInGameMode::Type{"ActiveInGameMode", Field<&ActiveInGameMode::_gameMode>()};

// For a player who has flipped the controls, left and right change places among these objects.
class FlippableControls final : public Component {
public:
    static const ObjectType<FlippableControls> Type;

private:
    void OnCreate() override {
        if (!Storage::DeviceSettings->FlipControls) return;
        for (Transform* place : _places) {
            RectangleLayout layout = place->GetLayout();
            layout.AnchorMin.X = 1 - std::exchange(layout.AnchorMax.X, 1 - layout.AnchorMin.X);
            layout.Pivot.X = 1 - layout.Pivot.X;
            layout.AnchoredPosition.X *= -1;
            place->SetLayout(layout);
        }
    }

    std::vector<Ref<Transform>> _places;
};

const ObjectType<FlippableControls> FlippableControls::Type{"FlippableControls", Field<&FlippableControls::_places>()};

// On a label: the round trip of an online race, for a player who has asked for it. A star says that the server wants a
// further lead of more than a frame.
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
