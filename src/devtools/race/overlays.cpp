// What a tester lays over a race: the board of figures, sliders that make the connection worse, and buttons that give
// what the runner would have to wait for.
#include "app/diagnostics/debug_display.h"
#include "app/screens/scene_manager.h"
#include "devtools/controls/slider.h"
#include "devtools/race/race_cheats.h"
#include "model/account/dev_settings.h"
#include "model/config/network_config.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "platform/text/text.h"
#include "race/driver/game_controller.h"
#include "race/hud/in_game.h"
#include "race/runner/player.h"

namespace Vantrell::Game {

// The board as two columns, an entry a line.
class DisplayPanel final : public Component {
public:
    static const ObjectType<DisplayPanel> Type;

private:
    // Fills the board at once, since OnLateFrame writes only after a change and a board opened
    // between two changes would show old text or none.
    void OnEnable() override { Show(); }
    void OnLateFrame() override {
        if (DebugDisplay::HasChanged()) Show();
    }

    void Show() {
        std::string keys, values;
        // Both texts grow by one line for each entry, which keeps a key level with its value. A
        // line break inside either would shift all the lines below it.
        for (const auto& [key, value] : DebugDisplay::FetchData()) {
            keys += key + '\n';
            values += value + '\n';
        }
        _field->SetText(keys);
        _data->SetText(values);
    }

    Ref<Text> _field, _data;
};

const ObjectType<DisplayPanel> DisplayPanel::Type{
    "DisplayPanel",
    Required<&DisplayPanel::_field>(),
    Required<&DisplayPanel::_data>(),
};

// What it sets holds until the program ends.
class LatencyPanel final : public Component {
public:
    static const ObjectType<LatencyPanel> Type;

    // Takes over all three sliders at once, whichever was moved, and writes them into the shared
    // network configuration.
    void Update() {
        LagAmount& lag = NetworkConfig::Instance().GameServerLag;
        // The cast drops the fraction: 37.9 becomes 37 ms. Describe reads the stored amount and
        // not the slider, so the label shows what is in force.
        lag.OneWayLatency = static_cast<int>(_owdSlider->GetValue());
        lag.LatencyStandardDeviation = _owdVarianceSlider->GetValue();
        lag.PacketLossRate = _packetLossSlider->GetValue();
        Describe(lag);
    }

private:
    void OnStart() override {
        const LagAmount& lag = NetworkConfig::Instance().GameServerLag;
        // Set without notice, because a slider that calls Update on a change would do so while the
        // other two still hold their own values, and these would overwrite the stored lag.
        _owdSlider->SetValueWithoutNotify(static_cast<float>(lag.OneWayLatency));
        _owdVarianceSlider->SetValueWithoutNotify(lag.LatencyStandardDeviation);
        _packetLossSlider->SetValueWithoutNotify(lag.PacketLossRate);
        Describe(lag);
    }

    void Describe(const LagAmount& lag) {
        _owdText->SetText(Format("Added OWD: {0} ms", lag.OneWayLatency));
        _owdVarianceText->SetText(Format("OWD stddev: {0} ms", lag.LatencyStandardDeviation));
        // The rate is a fraction of one: 0.025 reads "2.5%".
        _packetLossText->SetText(Format("Packet loss: {0:0.0}%", lag.PacketLossRate * 100));
    }

    Ref<Text> _owdText, _owdVarianceText, _packetLossText;
    Ref<Slider> _owdSlider, _owdVarianceSlider, _packetLossSlider;
};

const ObjectType<LatencyPanel> LatencyPanel::Type{
    "LatencyPanel",
    Required<&LatencyPanel::_owdText>(),
    Required<&LatencyPanel::_owdVarianceText>(),
    Required<&LatencyPanel::_packetLossText>(),
    Required<&LatencyPanel::_owdSlider>(),
    Required<&LatencyPanel::_owdVarianceSlider>(),
    Required<&LatencyPanel::_packetLossSlider>(),
    Operation<&LatencyPanel::Update>(),
};

// Opened where no race runs, the overlay begins one without a server, on the tester's track. While it is open, each
// runner shows the hits that the race notes.
class RaceTools final : public Component {
public:
    static const ObjectType<RaceTools> Type;

private:
    void OnStart() override {
        // This also ends the chain begun below: the overlay's scene is loaded a second time over
        // the new race, and there this test finds the race and starts no other.
        if (SceneManager::IsSceneLoaded(Scene::InGame)) return;
        InGame::LoadLocalRace(Storage::DevSettings->MapId);
        // Asks again, because only a race that did open gets the overlay on top. Additive loading
        // keeps the race's scene, which a plain load would replace.
        if (SceneManager::IsSceneLoaded(Scene::InGame))
            SceneManager::Load(GetObject()->GetScene()->GetName(), LoadMode::Additive, false);
    }

    void OnFrame() override {
        // Runs until there are runners: while the list is empty, nothing is added and the next
        // frame tries again. After that it stops for good, so a runner who appears later gets no
        // check.
        if (!_hitChecks.empty()) return;
        for (const Player* runner : Player::GetPlayersList())
            _hitChecks.emplace_back(_hitCheck->Clone(runner->GetObject()));
    }

    // The checks were cloned onto the runners' objects and not onto this one, so they would stay
    // in the race if the overlay did not destroy them. One that is already gone is skipped.
    void OnDestroy() override {
        for (SceneObject* check : _hitChecks) {
            if (check) check->Destroy();
        }
    }

    Ref<SceneObject> _hitCheck;
    std::vector<Ref<SceneObject>> _hitChecks;
};

const ObjectType<RaceTools> RaceTools::Type{"RaceTools", Required<&RaceTools::_hitCheck>()};

class DebugButton final : public Component {
public:
    static const ObjectType<DebugButton> Type;

    void DEBUG_Powerup() { _cheats.DEBUG_GivePowerup(); }
    void DEBUG_ResetAbility() { RaceCheats::DEBUG_ResetAbilityCd(); }
    void DEBUG_ResetSpecial() { RaceCheats::DEBUG_ResetSpecialCd(); }
    void DEBUG_ResetPassive() { RaceCheats::DEBUG_ResetPassiveCd(); }

private:
    // Kept between presses, because DEBUG_GivePowerup remembers its place in the loadout. Each
    // button object counts for itself, while the resets need no memory and are static.
    RaceCheats _cheats;
};

const ObjectType<DebugButton> DebugButton::Type{
    "DebugButton",
    Operation<&DebugButton::DEBUG_Powerup>(),
    Operation<&DebugButton::DEBUG_ResetAbility>(),
    Operation<&DebugButton::DEBUG_ResetSpecial>(),
    Operation<&DebugButton::DEBUG_ResetPassive>(),
};

}  // namespace Vantrell::Game
