/*
 * Registers the previews of the developers' tools by name. OpenTool turns on testers' mode, opens
 * a scene and taps through it, and OpenOverRace builds on it for the tools that lie over a running
 * race.
 */
#include "app/diagnostics/debug_display.h"
#include "app/diagnostics/testers_mode.h"
#include "support/race/local_race.h"
#include "support/screens/previews.h"

namespace Vantrell::Game {

namespace {

void OpenTool(TestGame& game, std::string_view scene, std::initializer_list<const char*> taps = {}, int frames = 20) {
    TestersMode::TurnOn();
    game.Open(scene);
    game.RunFrames(frames);
    for (const char* path : taps) {
        game.TapAndSettle(path);
    }
}

void OpenOverRace(TestGame& game, std::initializer_list<const char*> taps) {
    OpenTool(game, "RaceTools", {}, 3);
    // Without this the 45 frames below would be spent on the countdown and not on the race.
    SkipCountdown(game);
    game.RunFrames(45);
    // These taps aren't settled one by one as in OpenTool; the 15 frames below serve all of them
    // together.
    for (const char* path : taps) game.Tap(path);
    game.RunFrames(15);
}

void DropBodies(TestGame& game) {
    OpenTool(game, "Physics", {"Ground", "Options/3 Wedge"});
    const Vector2 screen = game.World.Screen.GetSize();
    for (int i = 0; i < 6; ++i) {
        // The first two bodies are of the kind chosen at the start, the other four are turning
        // boxes. They are dropped side by side, from 0.4 to 0.6 of the screen's width.
        if (i == 2) {
            game.Tap("Kind");
            game.Tap("Options/Turning box");
        }
        game.TapAt({screen.X * (0.4f + 0.04f * i), screen.Y * 0.7f});
        game.RunFrames(20);
    }
}

void ShowFigures(TestGame& game) {
    // Each of these keys gets the value 12 before the race and its board are opened.
    for (const char* key : {"RTT ", "RTT/2 Padding:", "UDP in ", "UDP out", "Desyncs", "RewindHorizon"})
        DebugDisplay::DisplayData(key, 12);
    OpenOverRace(game, {"BoardTab"});
    game.RunFrames(60);
}

const Previews toolPreviews{
    {"Tools/AvatarStage",
     [](TestGame& game) {
         OpenTool(game, "AvatarStage", {"Cape", "Actions/Walk"});
     }},
    {"Tools/Screenshots",
     [](TestGame& game) {
         OpenTool(game, "Screenshots", {"Slot", "Options/Hats", "Items/3003"});
     }},
    {"Tools/Aim", [](TestGame& game) { OpenTool(game, "AimConstraints", {"Portrait/Switch"}); }},
    {"Tools/Physics", DropBodies},
    {"Tools/Glow", [](TestGame& game) { OpenTool(game, "TestGlowPerformance"); }},
    {"Tools/Drops", [](TestGame& game) { OpenOverRace(game, {}); }},
    {"Tools/Bodies", [](TestGame& game) { OpenOverRace(game, {"PhysicsTab"}); }},
    {"Tools/Figures", ShowFigures},
    {"Tools/Lag",
     [](TestGame& game) {
         OpenOverRace(game, {"LagTab", "Delay"});
     }},
    {"Tools/Trailer", [](TestGame& game) { OpenTool(game, "Trailer", {}, 75); }},
};

}  // namespace

}  // namespace Vantrell::Game
