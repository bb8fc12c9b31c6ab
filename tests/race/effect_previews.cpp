/*
 * Lists pictures of the effects around a runner. Each entry does one deed in a race with all
 * controls and then runs a fixed number of frames, so the picture catches the effect at the same
 * moment each time. After is the common base; Under gives status effects to the player and a
 * rival, and Reach holds the special's stick.
 */
#include "support/race/runner_effects.h"
#include "support/screens/previews.h"

namespace Vantrell::Game {
namespace {

// The picture is taken so many frames after the deed.
Preview After(std::string name, int frames, std::function<void(TestGame&, const PowerupRange&)> deed) {
    // Captures by value, because the preview runs this long after the arguments of After are gone.
    const auto open = [=](TestGame& game) {
        deed(game, PowerupRange(WithAllControls(game), -7));
        game.RunFrames(frames);
    };
    return {"Effects/" + name, open, 0};
}

Preview Under(std::string name, int own, int rivals, int frames = 9) {
    return After("Status/" + name, frames, [=](TestGame&, const PowerupRange& range) {
        GiveStatusEffect(range.Own(), own);
        GiveStatusEffect(range.Rival(), rivals);
    });
}

Preview Reach(std::string name, int special) {
    return After("Aim/" + name, 10, [=](TestGame& game, const PowerupRange& range) {
        range.Own().Outfit.powerupLoadout.SetSelectedPowerupForCategory(Qelm::PowerupCategory::Special, special);
        // Ends the cooldown at once, and the two frames let the stick notice it before it is held.
        range.Own().GetPlayerState(0).SpecialState.EndCooldownFrame = 0;
        game.RunFrames(2);
        HoldStick(game, ControlKind::Special, {});
    });
}

// At the first wall, with nobody near.
void Crash(TestGame& game, const PowerupRange& range) {
    // The others are held back so that the player reaches the wall alone.
    for (Qelm::PlayerEntity* runner : range.Session().GetAllPlayers())
        runner->OnboardingForceStop = !runner->IsLocalPlayer;
    // Gives up after 600 frames, 20 seconds of simulation, so a track without a wall can't hang
    // the preview.
    for (int frame = 0; frame < 600 && !range.Own().GetPlayerState(0).WallInFront; ++frame) game.RunFrames(1);
    game.RunFrames(2);
    CrashIntoWall(range.Own());
}

// The frame counts pick the moment: the same crash is shown after 4 frames and again after 22, and
// effect 62 after 9 and after 37.
const Previews effectPreviews{
    {"Effects/Moves/Start", [](TestGame& game) { game.RunFrames(StartLocalRace(game).GetFramesToStart() - 50); }, 0},
    After("Moves/Jump", 5, [](TestGame& game, const PowerupRange&) { game.Press(Key::Space); }),
    After("Moves/Slam", 3, JumpAndSlam),
    After("Moves/Crash", 4, Crash),
    After("Moves/KnockedOut", 22, Crash),
    After("Moves/Respawn", 5,
          [](TestGame& game, const PowerupRange& range) {
              // The respawn takes as long as it takes, so the five frames are counted from the
              // moment the runner is alive again.
              Crash(game, range);
              while (range.Own().IsDead(0)) game.RunFrames(1);
          }),
    After("Moves/Confetti", 45, [](TestGame&, const PowerupRange& range) { range.Own().ServerConfirmedDone = true; }),

    After("Aim/Throw", 5,
          [](TestGame& game, const PowerupRange& range) {
              range.Own().GetPlayerState(0).InventoryState.PowerupID = 7002;
              game.RunFrames(2);
              HoldStick(game, ControlKind::Powerup, {70, 40});
          }),
    Reach("Shockwave", 7500),
    Reach("Bat", 7502),

    Under("HasteAndGrip", 20, 82, 16),
    Under("BurstAndLongBreath", 83, 85, 6),
    Under("DashAndLeap", 29, 22, 7),
    Under("Shields", 86, 1),
    Under("SpringAndFloat", 6, 11),
    Under("Stealth", 21, 21),
    Under("ImmortalAndSliding", 28, 43),
    Under("HoneyAndSlime", 60, 67),
    Under("FrozenAndDizzy", 62, 61),
    Under("ThawAndRain", 62, 64, 37),
    Under("HeavyAndDragged", 65, 66, 4),
};

}  // namespace
}  // namespace Vantrell::Game
