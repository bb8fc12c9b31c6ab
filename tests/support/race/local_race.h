// A race on the screen in one line, for tests and previews:
//   GameController& race = StartLocalRace(game, 1);
//   SkipCountdown(game);
//   PutRunnersAt(game, {120, 8});
#pragma once

#include "platform/objects/asset.h"
#include "race/driver/game_controller.h"
#include "race/driver/game_setup.h"
#include "race/hud/in_game.h"
#include "support/screens/test_game.h"

namespace Vantrell::Game {

inline GameController& StartLocalRace(TestGame& game, int mapId = 1, Qelm::GameMode mode = Qelm::GameMode::QuickPlay) {
    FindAsset<GameSetup>(GameSetup::GetName())->Mode = mode;
    InGame::LoadLocalRace(mapId);
    game.RunFrames(2);
    return *Ref(GameController::Instance());
}

inline void SkipCountdown(TestGame& game) { game.RunFrames(GameController::Instance()->GetFramesToStart() + 1); }

// The local runner there, the others a little ahead. Views and camera need a few frames to follow.
inline void PutRunnersAt(TestGame& game, Vector2 place) {
    for (Qelm::PlayerEntity* runner : GameController::GetSession()->GetAllPlayers()) {
        runner->ForceSetPosition(0, {place.X, place.Y});
        runner->ApplyStates(0);
        place.X += 2.5f;
    }
    game.RunFrames(1);
}

}  // namespace Vantrell::Game
