// The panel from which a trailer is played and recorded, and what makes a recorded runner look played.
#include <algorithm>

#include "app/diagnostics/testers_mode.h"
#include "app/screens/scene_manager.h"
#include "devtools/controls/debug_lines.h"
#include "devtools/controls/option_picker.h"
#include "devtools/race/trailer_setup.h"
#include "platform/device/application.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "race/camera/gameplay_camera.h"
#include "race/controls/gesture.h"
#include "race/driver/game_controller.h"
#include "race/driver/game_setup.h"
#include "race/hud/in_game.h"
#include "simulation/session/replay.h"

namespace Vantrell::Game {

// Moves the controls on the screen as the local runner's recorded input says.
class FakeInput final : public Component {
public:
    static const ObjectType<FakeInput> Type;

private:
    // Compares the runner's current input with that of the frame before. Without a race or an
    // input it returns early and _before stays, so the next change is measured against the last
    // input seen.
    void OnFrame() override {
        using Qelm::QelmInput;
        constexpr std::pair<ControlKind, bool QelmInput::*> buttons[] = {
            {ControlKind::Jump, &QelmInput::Jump},
            {ControlKind::Slam, &QelmInput::SlamButton},
            {ControlKind::Powerup, &QelmInput::Action},
            {ControlKind::Ability, &QelmInput::AbilityButton},
            {ControlKind::Special, &QelmInput::SpecialButton},
        };
        const GameController* race = GameController::Instance();
        const QelmInput* input = race ? race->LocalPlayerEntity->GetInput(0) : nullptr;
        if (!input) return;
        for (const auto& [kind, button] : buttons) {
            VantGesture* gesture = VantGesture::Find(kind);
            if (!gesture) continue;
            // Only a change is passed on, so a held button does not restart its sequence in every
            // frame. Jump going false, true, true, false gives one call with true and one with
            // false.
            if (input->*button != _before.*button) gesture->PlaySequencer(input->*button);
            // The aim can turn while its button stays down, so it is set in every frame and not
            // just on a change; an input without one clears it.
            if (kind == ControlKind::Powerup)
                gesture->FakedAim =
                    input->HasAim ? std::optional(float(input->Aim * QelmInput::AimInterval)) : std::nullopt;
        }
        _before = *input;
    }

    Qelm::QelmInput _before;
};

const ObjectType<FakeInput> FakeInput::Type{"FakeInput"};

// Each take closes all scenes, and opens this one again over the new race.
class TrailerStage final : public Component {
public:
    static const ObjectType<TrailerStage> Type;

    void Play() { BeginTake(false); }
    void Record() { BeginTake(true); }

    // StopRecording reads the input log of the running race, so it has to come before leaving it.
    void Leave() {
        StopRecording();
        GameController::GotoMainMenu();
    }

private:
    struct Take {
        int Follow = 0;
        int LocalPlayer = 0;
        bool IsRecorded = false;
        std::vector<std::string> RawInputs;  // as recorded since the program began, by player
    };
    // Kept in the world and not in the component, which goes with its scene at each take. Empty
    // until the first take.
    static std::optional<Take>& Latest() { return InWorld<std::optional<Take>>(); }

    void OnStart() override {
        if (Latest()) {
            // BeginTake stored one entry per player, so the places match as long as the list of
            // players keeps its length and order.
            for (size_t i = 0; i < _setup->Players.size(); ++i) _setup->Players[i].RawInput = Latest()->RawInputs[i];
        }
        std::vector<OptionPicker::Option> options;
        const std::vector<int> modes = _setup->GetActiveFollowModes();
        for (const int mode : modes)
            options.push_back({mode == TrailerSetup::CameraStandingStill ? "The camera stands still"
                                                                         : _setup->Players[mode].ToString()});
        _follow->SetOptions(std::move(options));
        // The picker counts places in modes, not players: with players 0 and 2 enabled, modes is
        // 0, 2, 99, and following player 2 selects place 1.
        _follow->SelectWithoutNotify(
            static_cast<int>(std::ranges::find(modes, Latest() ? Latest()->Follow : _setup->Follow) - modes.begin()));
        // Without a race underneath, a take begins at once. BeginTake reads the picker, which
        // therefore has to be filled by now. The steps below run when the scene is open over a
        // race.
        if (!SceneManager::IsSceneLoaded(Scene::InGame)) return Play();

        // While recording, the local runner is played by hand, so the controls are faked only in a
        // playback.
        _fakeInput->SetEnabled(Latest() && !Latest()->IsRecorded);
        for (const TrailerPlayerSetup& player : _setup->Players) {
            if (player.Enabled && player.Position)
                CreateLineRenderer(*_marks, 0, player.Name, {1, 0, 1, 1}, true).Points =
                    GetCirclePoints(*player.Position, 1);
        }
    }

    void OnDestroy() override {
        // Filming stays on when a take is what closes this scene, as the race that follows is the
        // one to be filmed.
        if (!_isBeginning) TestersMode::SetFilming(false);
    }

    void OnLateFrame() override {
        GameplayCamera* camera = GameplayCamera::Get();
        if (camera && Latest() && Latest()->Follow == TrailerSetup::CameraStandingStill) camera->CameraFirmness = {};
    }

    void BeginTake(bool isRecorded) {
        // Comes first, so that a recording still running is in the setup before its inputs are
        // copied into the new take.
        StopRecording();
        const std::optional<int> mapId = _setup->FindMapId();
        if (!mapId) return Core::Log::Loggers::Game.Error("There is no track {0}", _setup->Level);
        if (_setup->MismatchingEngineVersion())
            Core::Log::Loggers::Game.Warn("The trailer was made for {0}, and may go otherwise", _setup->EngineVersion);

        const std::vector<int> modes = _setup->GetActiveFollowModes();
        const int follow = modes[_follow->GetIndex()];
        // A standing camera still needs a local player, and gets the first enabled one. With modes
        // 0, 2, 99, place 2 gives Follow 99 and LocalPlayer 0, while place 1 gives 2 for both.
        Take take{follow, follow == TrailerSetup::CameraStandingStill ? modes.front() : follow, isRecorded};
        for (const TrailerPlayerSetup& player : _setup->Players) take.RawInputs.push_back(player.RawInput);
        if (isRecorded)
            Core::Log::Loggers::Game.Info("Record input for player {0}", _setup->Players[take.LocalPlayer].Name);
        Latest() = take;

        // Set before the loading below, since OnDestroy looks at it when this scene is closed.
        _isBeginning = true;
        TestersMode::SetFilming(true);
        InWorld<StagedRace>() = {_setup->CreateSession(take.LocalPlayer, isRecorded), _setup->GetHalfRTT()};
        // A copy of the name, taken while this object surely still has its scene; loading the race
        // closes it.
        const std::string ownScene = GetObject()->GetScene()->GetName();
        InGame::LoadLocalRace(*mapId);
        SceneManager::Load(ownScene, LoadMode::Additive, false);
    }

    // The new input goes to the clipboard too, for the asset's file.
    void StopRecording() {
        const GameController* race = GameController::Instance();
        // The exchange clears the flag, so a second call neither stores nor copies anything. It
        // comes last, so the flag is left alone when there is no race to read from.
        if (!race || !Latest() || !std::exchange(Latest()->IsRecorded, false)) return;
        TrailerPlayerSetup& player = _setup->Players[Latest()->LocalPlayer];
        player.SetInputs(race->LocalPlayerEntity->GetInputLog()->Inputs);
        // OnStart writes these over the setup, so without this line it would bring back the input
        // from before the recording.
        Latest()->RawInputs[Latest()->LocalPlayer] = player.RawInput;
        Current<Application>().CopyToClipboard(player.RawInput);
    }

    Ref<TrailerSetup> _setup;
    Ref<OptionPicker> _follow;
    Ref<FakeInput> _fakeInput;
    Ref<SceneObject> _marks;    // gets a ring where each player begins
    bool _isBeginning = false;  // a take, for which this scene makes way
};

const ObjectType<TrailerStage> TrailerStage::Type{
    "TrailerStage",
    Required<&TrailerStage::_setup>(),
    Required<&TrailerStage::_follow>(),
    Required<&TrailerStage::_fakeInput>(),
    Required<&TrailerStage::_marks>(),
    Operation<&TrailerStage::Play>(),
    Operation<&TrailerStage::Record>(),
    Operation<&TrailerStage::Leave>(),
};

}  // namespace Vantrell::Game
