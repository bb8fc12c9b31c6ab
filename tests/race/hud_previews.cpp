/*
 * Lists pictures of the race and its display, from the countdown to the finish. Each entry starts
 * a local race in its mode and plays it up to the wanted moment with key presses, taps and changes
 * to the simulation. Entries that show the same scene in two modes share a helper. Unlocks and
 * outfits are set before the race starts, since it is built from them.
 */
#include "model/account/player_account.h"
#include "model/display/race_geometry.h"
#include "model/items/outfit.h"
#include "model/storage.h"
#include "race/hud/indicators.h"
#include "support/race/local_race.h"
#include "support/screens/previews.h"

namespace Vantrell::Game {
namespace {

GameController& StartWithAllControls(TestGame& game, Qelm::GameMode mode) {
    Storage::Account->HasUnlockedSlamAbility = Storage::Account->HasUnlockedSpecial = true;
    return StartLocalRace(game, 1, mode);
}

void ShowFight(TestGame& game, Qelm::GameMode mode) {
    GameController& race = StartWithAllControls(game, mode);
    SkipCountdown(game);
    game.RunFrames(40);
    // Everyone gets an item, and the twenty frames bring it into their hands before the player
    // taps to use it.
    for (Qelm::PlayerEntity* runner : race.Session().GetAllPlayers()) runner->AddInventory(0, 0, 7001);
    game.RunFrames(20);
    game.Tap("Powerup/Base");
    game.RunFrames(25);
    // Given only after the first item has been used, so that the slot is filled again in the
    // picture.
    race.LocalPlayerEntity->AddInventory(0, 0, 7002);
}

// In the air, where wings beat; the two others run.
void ShowMovingClothes(TestGame& game) {
    GameSetup& setup = *FindAsset<GameSetup>(GameSetup::GetName());
    for (const auto& [outfit, item] : {std::pair{&setup.Player.Outfit, 5010},
                                       {&setup.Bots[0].Outfit, 3005},
                                       {&setup.Bots[1].Outfit, 5001},
                                       {&setup.Bots[2].Outfit, 3008}}) {
        // Cleared first, so that each runner wears just the one piece the picture is about.
        Utils::Extensions::ClearOutfit(*outfit);
        Utils::Extensions::SetAccessory(*outfit, item);
    }
    StartLocalRace(game);
    SkipCountdown(game);
    game.RunFrames(30);
    game.Press(Key::Space);
    // Seven frames after the jump the player is still in the air.
    game.RunFrames(7);
}

// As fast as in a race.
void ArriveAtTheFinish(TestGame& game, Qelm::GameMode mode) {
    const GameController& race = StartLocalRace(game, 1, mode);
    SkipCountdown(game);
    // The runners get up to speed first; moved at once, they would cross the line at a crawl.
    game.RunFor(1.5);
    // Eight units before the line, so the finish itself falls within the picture's time.
    PutRunnersAt(game, Utils::MathUtil::ToVector2(race.Session().FinishLinePos) + Vector2(-8, 1));
}

const Previews hudPreviews{
    {"Race/MovingClothes", ShowMovingClothes, 0},
    {"Race/Countdown", [](TestGame& game) { StartWithAllControls(game, Qelm::GameMode::QuickPlay); }, 3.5},
    {"Race/Fight", [](TestGame& game) { ShowFight(game, Qelm::GameMode::QuickPlay); }, 0.8},
    {"Race/Leaving",
     [](TestGame& game) {
         ShowFight(game, Qelm::GameMode::QuickPlay);
         // Pressed last, so the question whether to leave stands over a fight in full swing.
         game.Press(Key::Escape);
     },
     0.8},
    {"Race/Duos",
     [](TestGame& game) {
         ShowFight(game, Qelm::GameMode::TwoVsTwo);
         game.Tap("Chat/Open");
     },
     0.8},
    {"Race/DuosWon", [](TestGame& game) { ArriveAtTheFinish(game, Qelm::GameMode::TwoVsTwo); }, 3},
    {"Race/DuosChat",
     [](TestGame& game) {
         GameController& race = StartLocalRace(game, 1, Qelm::GameMode::TwoVsTwo);
         SkipCountdown(game);
         game.RunFrames(40);
         // Dereferenced at once, so this works only in a mode with teams.
         Qelm::PlayerEntity& mate = *race.Session().GetTeamMate(*race.LocalPlayerEntity);
         mate.AddInventory(0, 0, 7001);
         // Moves the mate far along the track, away from the player, and applies the state so that
         // the new place counts before the next frames run.
         mate.ForceSetPosition(0, {150, 1});
         mate.ApplyStates(0);
         game.RunFrames(20);
         // The indicator hangs on the mate's view and not on its entity, so the view is looked up
         // by id.
         IndicatorManager::Instance()->CreateChatIndicator(*Player::GetPlayer(mate.GetId()), 3);
     },
     0.6},
    {"Race/Finish", [](TestGame& game) { ArriveAtTheFinish(game, Qelm::GameMode::QuickPlay); }, 3},
};

}  // namespace
}  // namespace Vantrell::Game
