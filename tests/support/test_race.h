// A race for a test, in one line: the shipped configuration, and a flat track unless another is asked for.
//   TestRace race({.runners = 2});
//   race.SkipCountdown();
//   race.Press(0, {.Jump = true});
//   race.Step(10);
//   EXPECT_GT(race.State(0).BodyState.Position.Y, Units(2));
//   EXPECT_EQ(race.CheckRollbacks().difference, "");
// It is an authority that counts down 300 frames like a client, keeps a history and records its inputs.
#pragma once

#include <array>
#include <optional>

#include "simulation/config/map_config.h"
#include "support/race_comparison.h"

namespace Vantrell::Qelm {

constexpr Fixed Units(double units) { return NOX::FixedMath::Create(units); }
constexpr Vector2D Units(double x, double y) { return {Units(x), Units(y)}; }

// Loaded once. Copy it to change something.
inline const QelmConfig& ShippedRaceConfig() {
    static const QelmConfig config = QelmConfig::QelmConfigFactory::CreateConfig();
    return config;
}

// Level ground at height 0, from 30 before the start at X = 0 to 100 behind the finish. Its one box hangs out of reach:
// it keeps the runners from having the entity id 0, which stands for nobody.
inline MapConfig FlatTrack(int length = 400) {
    MapConfig map;
    map.Terrains.emplace_back().points = {Units(length + 100, 0), Units(-30, 0)};
    map.StartPosition = Units(0, 0.7);
    map.FinishPosition = Units(length, 0);
    map.FallThroughTeleportLineY = Units(-20);
    map.PowerupBoxes = {Units(-25, 50)};
    return map;
}

struct TestRaceSetup {
    int runners = 1;  // they come first, and press what the test says
    int bots = 0;
    BotDifficultySetting difficulty = BotDifficultySetting::Expert;
    std::vector<AnimalState> animals = {};  // of runners and bots in turn; the default animal for the rest
    int mapId = 0;                          // of the configuration; 0 for the map below
    MapConfig map = FlatTrack();
    GameMode mode = GameMode::QuickPlay;
    int64_t seed = 7;
    const QelmConfig* config = nullptr;  // is copied; the shipped one when null
    int localRunner = -1;
    bool isClient = false;  // bots are then plain runners that wait for inputs
};

class TestRace {
public:
    explicit TestRace(TestRaceSetup setup = {}) : _config(setup.config ? *setup.config : ShippedRaceConfig()) {
        if (setup.mapId == 0) _config.SetMap(0, std::move(setup.map));
        _session.emplace(QelmSession::Setup{setup.seed, setup.mapId, setup.mode, !setup.isClient, true}, _config);
        _session->SetIsReplay();
        _session->RecordReplay();
        setup.animals.resize(setup.runners + setup.bots);
        const BotSetup bot{!setup.isClient, setup.difficulty};
        for (int i = 0; i < std::ssize(setup.animals); ++i) {
            PlayerEntity& runner = _session->CreatePlayer(_session->GetPlayerSpawnPos(i), setup.animals[i],
                                                          i == setup.localRunner, i < setup.runners ? nullptr : &bot);
            if (runner.IsLocalPlayer) _session->LocalPlayerId = runner.GetId();
        }
    }

    QelmSession& Session() { return *_session; }
    const QelmConfig& Config() const { return _config; }
    int Frame() const { return _session->GetFrameCounter(); }  // the next to be simulated
    PlayerEntity& Runner(int index = 0) { return *_session->GetAllPlayers().at(index); }
    PlayerState& State(int index = 0) { return Runner(index).GetPlayerState(0); }  // until the next step
    Vector2D Position(int index = 0) { return State(index).BodyState.Position; }
    Vector2D Velocity(int index = 0) { return State(index).BodyState.Velocity; }

    // The living ones, oldest first; of every type for 0.
    std::vector<PowerupEntity*> Powerups(int type = 0) {
        auto powerups = _session->GetActiveSpatialPowerups();
        std::erase_if(powerups, [&](const PowerupEntity* powerup) {
            return powerup->ScheduledForDeletion(0) || (type != 0 && powerup->GetEntityType() != type);
        });
        return powerups;
    }

    void Hold(int runner, const QelmInput& buttons) { _held.at(runner) = buttons; }
    void Release(int runner) { Hold(runner, {}); }
    // Holds the buttons for so many frames, and steps through them. The next frame sees them released.
    void Press(int runner, const QelmInput& buttons, int frames = 1) {
        Hold(runner, buttons);
        Step(frames);
        Release(runner);
    }

    void Step(int frames = 1) {
        for (; frames > 0; --frames) {
            for (PlayerEntity* runner : _session->GetAllPlayers()) {
                if (runner->IsBot || runner->GetInputInQueueWithFrame(Frame())) continue;
                QelmInput input = _held[runner->PlayerIndex];
                input.Frame = static_cast<int16_t>(Frame());
                runner->AddInput(input, false, Frame());
            }
            _session->FixedUpdate();
        }
    }
    void StepTo(int frame) { Step(frame - Frame()); }
    void SkipCountdown() { StepTo(_session->GetCountdownFrames() + 1); }  // buttons count from the next frame on
    // Whether it came true in time.
    bool StepUntil(const std::function<bool()>& condition, int maxFrames = 3000) {
        for (; !condition(); --maxFrames) {
            if (maxFrames == 0) return false;
            Step();
        }
        return true;
    }
    bool StepToEnd(int maxFrames = 3000) {
        return StepUntil([&] { return _session->GameOver(); }, maxFrames);
    }

    // Changes the race now, in a way that CheckRollbacks can repeat: the change reaches entities only through the
    // session and the offset that it is given.
    void Do(RaceChange change) { _changes.emplace(Frame(), std::move(change))->second(*_session, 0); }
    void Place(int runner, Vector2D position, Vector2D velocity = {}) {
        Do([=](QelmSession& session, int offset) {
            PlayerEntity& player = *session.GetAllPlayers().at(runner);
            player.GetPlayerState(offset).BodyState.Position = position;
            player.GetPlayerState(offset).BodyState.Velocity = velocity;
            player.ApplyStates(offset);
        });
    }
    void Give(int runner, int powerupType) {  // into its hand
        Do([=](QelmSession& session, int offset) {
            session.GetAllPlayers().at(runner)->GetPlayerState(offset).InventoryState.PowerupID = powerupType;
        });
    }
    PowerupEntity& Spawn(int owner, int powerupType, Vector2D position, const QelmInput& input = {}) {
        const int id = _session->GetState(0).EntityIdGenerator;
        Do([=](QelmSession& session, int offset) {
            session.CreatePowerup(offset, powerupType, position, session.GetAllPlayers().at(owner)->GetId(), input);
        });
        return *_session->GetPowerup(id);
    }

    // Runs all that has happened so far again, with and without rollbacks.
    RollbackReport CheckRollbacks(RollbackPlan plan = {}) const {
        return Qelm::CheckRollbacks(*_session, plan, _changes);
    }

private:
    QelmConfig _config;
    std::optional<QelmSession> _session;
    std::array<QelmInput, QelmSession::MaxNumberOfPlayers> _held;
    RaceChanges _changes;
};

}  // namespace Vantrell::Qelm
