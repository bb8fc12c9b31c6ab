// Four runners who stand and wait, for trying one behaviour at a time. Runner 0 owns what is spawned, and stands at
// X = 0. It is the countdown, in which nobody runs but everybody can be hit; passives come 230 frames later.
#pragma once

#include <gmock/gmock.h>

#include "simulation/config/powerups/powerup_config.h"
#include "support/log_capture.h"
#include "support/powerup_ids.h"
#include "support/test_race.h"

namespace Vantrell::Qelm {

constexpr int Bare = StartShield;  // has neither body nor behaviours

// The shipped configuration without catch-up, with one powerup changed.
inline QelmConfig Changed(int type, const std::function<void(PowerupConfig&)>& change) {
    QelmConfig config = ShippedRaceConfig();
    config.CatchUpConfig = {};
    PowerupConfig powerup = *config.GetPowerup(type);
    change(powerup);
    config.SetPowerup(type, powerup);
    return config;
}

inline QelmInput Aimed(int degrees) { return {.HasAim = true, .Aim = degrees / 5}; }

MATCHER_P2(IsAbout, x, y, "") { return Vector2D::Distance(arg, Units(x, y)) < Units(0.05); }

class PowerupBench : public TestRace {
public:
    using Places = std::array<double, 3>;

    explicit PowerupBench(Places rivals = {50, 60, 70}, const QelmConfig& config = Changed(Bare, [](auto&) {}),
                          MapConfig map = FlatTrack())
        : TestRace({.runners = 4, .map = std::move(map), .config = &config}) {
        Place(0, Units(0, 0.7));
        for (int rival = 1; rival <= 3; ++rival) Place(rival, Units(rivals[rival - 1], 0.7));
        Step(2);
    }

    // With a wall of 10 units' height that faces the start.
    static MapConfig WalledAt(double x) {
        MapConfig map = FlatTrack();
        auto& points = map.Terrains[0].points;
        points.insert(points.begin() + 1, {Units(x + 1, 0), Units(x + 1, 10), Units(x, 10), Units(x, 0)});
        return map;
    }

    // A powerup of that type, stripped of its behaviours.
    PowerupEntity& Host(int type = Bare, Vector2D position = Units(0, 1), const QelmInput& input = {}) {
        PowerupEntity& host = Spawn(0, type, position, input);
        host.Behaviors.clear();
        return host;
    }

    template <class Kind, class Config>
    Kind& Attach(PowerupEntity& host, Config config) {
        const auto kept = std::make_shared<Config>(std::move(config));
        _configs.push_back(kept);
        Kind& behavior = host.AddBehavior(std::make_unique<Kind>(host, Session(), *kept));
        behavior.SetupBehavior(0);
        return behavior;
    }

    void SetTargets(PowerupEntity& host, const std::vector<int>& runners) {
        IntList& targets = host.GetPowerupState(0).TargetState.Targets;
        targets.clear();
        for (int runner : runners) targets.push_back(Runner(runner).GetId());
    }

    // Runners by their index, others by their type.
    std::vector<int> TargetsOf(const PowerupEntity& powerup) {
        std::vector<int> targets;
        for (int id : powerup.GetPowerupState(0).TargetState.Targets) {
            const PlayerEntity* runner = Session().GetPlayer(id);
            targets.push_back(runner ? runner->PlayerIndex : Session().GetEntity(id)->GetEntityType());
        }
        return targets;
    }

    // A letter for each of the next frames: x where the condition holds after it.
    std::string Timeline(int frames, const std::function<bool()>& condition) {
        std::string marks;
        for (; frames > 0; --frames) {
            Step();
            marks += condition() ? 'x' : '.';
        }
        return marks;
    }

    bool IsDead(int runner) { return State(runner).LifeState.Died; }

private:
    std::vector<std::shared_ptr<const void>> _configs;
};

inline BodyState& BodyOf(const PowerupEntity& powerup) { return powerup.GetPowerupState(0).BodyState; }

}  // namespace Vantrell::Qelm
