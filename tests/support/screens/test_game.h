// The fixture for screens: a stage and a new player, with one clock, the shipped files and the real texts.
//   TestGame game;
//   Storage::Account->SetLevel(3);
//   game.Open("Shop");
//   game.Tap("Deals/Buy");
#pragma once

#include "support/fresh_player.h"
#include "support/screens/test_stage.h"

namespace Vantrell::Game {

// The player comes first, so that the model outlives the screens.
class TestGame : public FreshPlayer, public TestStage {
public:
    TestGame() { Begin(Files); }
};

}  // namespace Vantrell::Game
