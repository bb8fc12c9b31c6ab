/*
 * Registers named previews of the loadout and customize screens, each with a function that signs
 * in a suitable player, opens a screen and taps until the wanted state shows. Looking and
 * InDetails build such functions for states that differ only in their values. Other entries call
 * ShowPreview first and add a tap, so a change to an early preview carries over to those built on
 * it.
 */
#include "support/screens/previews.h"
#include "ui/loadout/collectors.h"
#include "widgets/screens/screen_arguments.h"

namespace Vantrell::Game {

namespace {

auto Looking(PowerupCategory category, const char* option) {
    // Copies its captures because the function runs long after Looking has returned. The option is
    // a bare pointer, so callers must pass text that lives on, such as the literals below.
    return [=](TestGame& game) {
        SignInCollector(game);
        OpenLoadout(game, category);
        game.TapAndSettle(option);
    };
}

// The details of the fox at this level.
auto InDetails(int level, const char* button) {
    return [=](TestGame& game) {
        SignInTrainer(game, level);
        OpenScreen(AnimalDetailsArguments{1000});
        game.RunFor(0.6);
        game.Tap(button);
    };
}

const Previews loadoutPreviews{
    {"Loadout/Typical", Looking(PowerupCategory::Aggressive, "7002")},
    {"Loadout/Secret", Looking(PowerupCategory::BlueShell, "7404")},
    {"Loadout/SpecialLocked", Looking(PowerupCategory::Special, "7502")},
    {"Loadout/Empty",
     [](TestGame& game) {
         SignInRegular(game);
         OpenLoadout(game, PowerupCategory::Global);
     }},
    {"Loadout/Lesson",
     [](TestGame& game) {
         SignInPupil(game, {OnboardingSetting::PurchaseFirstPowerup});
         OpenLoadout(game);
         game.TapAndSettle("Defence");
     }},
    {"Loadout/Buying",
     [](TestGame& game) {
         // Lesson, Buying and Confirm form a chain: the tab is tapped in the first, the powerup in
         // the second and Buy in the third. Renaming one of them breaks the next.
         ShowPreview("Loadout/Lesson", game);
         game.TapAndSettle("7100");
     }},
    {"Loadout/Confirm",
     [](TestGame& game) {
         ShowPreview("Loadout/Buying", game);
         // Taps without settling, unlike the steps before it.
         game.Tap("Panel/Buy");
     }},
    {"Loadout/LevelsInDetails", InDetails(8, "Growth/NextReward")},
    {"Loadout/LessonInDetails", InDetails(2, "Owned/LevelUp")},
    {"Customize/Look",
     [](TestGame& game) {
         SignInTrainer(game, 2);
         OpenCustomize(game, Customize::Tab::Look);
     }},
    {"Customize/Powers",
     [](TestGame& game) {
         SignInTrainer(game, 2);
         OpenCustomize(game, Customize::Tab::Animal);
     }},
    {"Customize/Spares",
     [](TestGame& game) {
         // Needs the Powers preview to end on the Animal tab, where the Spare button is.
         ShowPreview("Customize/Powers", game);
         game.Tap("Spare");
     }},
    {"Customize/Levels",
     [](TestGame& game) {
         SignInTrainer(game, 5);
         OpenLevels(game);
     }},
    {"Customize/AbilityLesson",
     [](TestGame& game) {
         SignInTrainer(game, 2);
         OpenLevels(game);
         game.Tap("Level3/Upgrade");
     }},
    {"Customize/Tour",
     [](TestGame& game) {
         SignInTrainer(game, 1);
         OpenCustomize(game, Customize::Tab::Level);
     },
     6},
    {"Customize/Upgrade",
     [](TestGame& game) {
         ShowPreview("Customize/Levels", game);
         // The Levels preview signs in at level 5, which makes level 6 the next one to buy.
         game.Tap("Level6/Upgrade");
     }},
};

}  // namespace

}  // namespace Vantrell::Game
