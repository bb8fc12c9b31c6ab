// Does things to the runners of a race on the screen that would otherwise take a powerup or a mishap.
#pragma once

#include "model/account/player_account.h"
#include "race/controls/gesture.h"
#include "race/runner/player.h"
#include "simulation/behaviors/status/status_effects.h"
#include "simulation/config/effects/status_effect_config.h"
#include "support/race/powerup_range.h"
#include "support/race/tutorial.h"

namespace Vantrell::Game {

// For a race that is still to begin.
inline TestGame& WithAllControls(TestGame& game) {
    Storage::Account->HasUnlockedSlamAbility = Storage::Account->HasUnlockedSpecial = true;
    return game;
}

inline void GiveStatusEffect(Qelm::PlayerEntity& runner, int id) {
    Qelm::ApplyStatusEffect(runner, runner, runner.GetSession().GetConfig().GetStatusEffect(id), 0);
}

inline void CrashIntoWall(Qelm::PlayerEntity& runner) {
    runner.GetPlayerState(0).LifeState.Splat = true;
    runner.Kill(0, runner.GetId(), runner.GetEntityType(), 0);
}

// The player jumps and slams; this returns with the impact.
inline void JumpAndSlam(TestGame& game, const PowerupRange& range) {
    game.Press(Key::Space);
    game.RunFrames(8);
    PressLetter(game, 's');
    for (int frame = 0; frame < 60 && range.Own().GetPlayerState(0).SlamState.EndFrame == 0; ++frame) game.RunFrames(1);
}

// A finger goes down on the stick, moves by so many pixels, and stays.
inline void HoldStick(TestGame& game, ControlKind stick, Vector2 by) {
    const Vector2 base = Ref(VantGesture::Find(stick))->GetBasePosition().XY();
    game.TouchDown(base);
    game.RunFrames(1);
    game.TouchMove(base + by);
    game.RunFrames(1);
}

inline SceneObject& PartOf(const Qelm::PlayerEntity& runner, std::string_view name) {
    return *Ref(Player::GetPlayer(runner.GetId())->GetObject()->FindByName("Effects")->FindByName(name));
}

}  // namespace Vantrell::Game
