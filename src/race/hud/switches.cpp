// Small components that fit the race's displays to the race, the device and the player.
#include "model/account/device_settings.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "race/driver/game_controller.h"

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

}  // namespace Vantrell::Game
