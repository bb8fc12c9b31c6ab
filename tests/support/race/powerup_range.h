// A flat stretch of a race on the screen, where powerups are set off at will:
//   PowerupRange range(game);
//   range.Use(7001, range.Rival());
#pragma once

#include "simulation/config/qelm_config.h"
#include "support/race/local_race.h"

namespace Vantrell::Game {

class PowerupRange {
public:
    // The player runs ahead of the first rival by so much; the other two are far behind.
    explicit PowerupRange(TestGame& game, float lead = 5, int mapId = 1) : _game(game) {
        StartLocalRace(game, mapId);
        SkipCountdown(game);
        game.RunFrames(25);             // until all run at full speed
        const Vector2 start{28, 0.7f};  // behind the place where easy bots jump for nothing
        for (Qelm::PlayerEntity* runner : Session().GetAllPlayers()) Put(*runner, {-8, 0.7f});
        Put(Own(), start);
        Put(Rival(), start - Vector2(lead, 0));
        game.RunFrames(10);
    }

    Qelm::QelmSession& Session() const { return *GameController::GetSession(); }
    Qelm::PlayerEntity& Own() const { return *Session().GetAllPlayers()[0]; }
    Qelm::PlayerEntity& Rival() const { return *Session().GetAllPlayers()[1]; }

    // As if the runner had just used it; it appears so far from where it would. Takes one frame.
    Qelm::PowerupEntity& Use(int type, Qelm::PlayerEntity& owner, Vector2 aside = {},
                             std::optional<int> aim = {}) const {
        const Qelm::QelmInput input{.HasAim = aim.has_value(), .Aim = aim.value_or(0)};
        const auto place = Qelm::PowerupEntity::GetPowerupSpawnPos(owner.GetPlayerState(0),
                                                                   *Session().GetConfig().GetPowerup(type), input);
        Qelm::PowerupEntity& powerup =
            *Session().CreatePowerup(0, type, place + NOX::Vector2D(aside.X, aside.Y), owner.GetId(), input);
        owner.OnUsePowerup(0, powerup.GetId(), {});
        _game.RunFrames(1);
        return powerup;
    }

private:
    static void Put(Qelm::PlayerEntity& runner, Vector2 place) {
        runner.ForceSetPosition(0, {place.X, place.Y});
        runner.ApplyStates(0);
    }

    TestGame& _game;
};

}  // namespace Vantrell::Game
