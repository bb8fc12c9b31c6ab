/*
 * Registers pictures of a runner at the start of a race and of one holding or aiming a powerup,
 * for which Aiming hands over the powerup and drags the stick by the wanted offset.
 */
#include "support/race/local_race.h"
#include "support/screens/previews.h"

namespace Vantrell::Game {
namespace {

auto Aiming(int powerupId, Vector2 way) {
    return [=](TestGame& game) {
        GameController& race = StartLocalRace(game);
        SkipCountdown(game);
        race.LocalPlayerEntity->AddInventory(0, 0, powerupId);
        game.RunFrames(25);
        const Vector2 stick = game.PlaceOf("Powerup/Base");
        // Down and move fall in separate frames, so the game sees a drag.
        game.TouchDown(stick);
        game.RunFrames(1);
        game.TouchMove(stick + way);
    };
}

const Previews runnerPreviews{
    {"Race/OnTheMarks", [](TestGame& game) { StartLocalRace(game); }, 4.4},
    {"Race/AimingAhead", Aiming(7002, {60, 25}), 0.5},
    {"Race/AimingBack", Aiming(7002, {-60, 10}), 0.5},
    {"Race/AimingASaw", Aiming(7001, {60, 1}), 0.5},
    {"Race/HoldingAMagnet", Aiming(7300, {0, 0}), 0.5},
};

}  // namespace
}  // namespace Vantrell::Game
