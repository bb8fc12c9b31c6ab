// An evening in the real game with its local server, painted by the driver that needs no graphics card.
// A screen's time is the processor time of the main thread in its longest frame until it stands over the main menu,
// when nothing of it was loaded before. Memory is the program's, with the server in it.
#include <algorithm>
#include <benchmark/benchmark.h>
#include <fstream>
#include <unistd.h>

#include "app/screens/scene_manager.h"
#include "foundation/services/data_files.h"
#include "journeys/journey.h"
#include "model/account/player_account.h"
#include "model/items/item_kinds.h"
#include "platform/scenes/data_reader.h"
#include "platform/sound/speaker.h"
#include "platform/window/window.h"
#include "support/clocks.h"

namespace Vantrell::Game {

namespace {

// Plays through the game and reports the longest frame of each screen and of a race, and how
// memory grows over twenty races. Main lists the screens, brings a single Evening to the main
// menu, and registers benchmarks that share it; they run in the order of their registration, so
// the screens are opened before the races. Open, Race and PaintRace start from the main menu and
// lead back to it, which lets them follow each other. Their drawn frames go through Paint, which
// switches the picture on, times the frames and switches it off again.
constexpr int framesUntilItStands = 30;

// What isn't opened from the menu, or not by players.
constexpr Scene otherScenes[] = {Scene::Loading,
                                 Scene::Onboarding001,
                                 Scene::MainMenu,
                                 Scene::PreGame,
                                 Scene::InGame,
                                 Scene::InGame_Onboarding,
                                 Scene::PostGame,
                                 Scene::SoftRestart,
                                 Scene::SoftRestartRequest,
                                 Scene::Gdpr,
                                 Scene::ScheduledDeletion,
                                 Scene::ModalDialogue,
                                 Scene::DevMenu,
                                 Scene::DevMenu_AnimalState,
                                 Scene::TestGlowPerformance,
                                 Scene::Experiments,
                                 Scene::FocusOverlay,
                                 Scene::FloatMessage};

double GetMegabytes() {
    size_t all = 0, resident = 0;
    // The second number is the count of pages in memory: 50,000 pages of 4,096 bytes are 204.8
    // megabytes.
    std::ifstream("/proc/self/statm") >> all >> resident;
    return double(resident) * double(sysconf(_SC_PAGESIZE)) / 1e6;
}

class Evening {
public:
    Evening() {
        _game->Resize(1280, 720);
        _game.BeginAsNewPlayer();
        _game.EditAccount([](Backend::Player& player) {
            player.Level = 12;
            for (const int currency : {Items::Coins, Items::Gems}) player.Inventory[currency] = 5000;
        });
        // The account was changed behind the running game, so the game starts again with the new
        // level and currencies. The size is then set once more.
        _game.StartAgain();
        _game->Resize(1280, 720);
        _game.WaitForMainMenu();
        Paint(framesUntilItStands);
    }

    // The longest frame, in milliseconds.
    double Open(Scene scene, int frames = framesUntilItStands) {
        SceneManager::Load(scene);
        const double longest = Paint(frames);
        SceneManager::Unload(scene);
        // Two more frames after the unloading, so that its work doesn't fall into the next
        // measurement.
        Paint(2);
        return longest;
    }

    void Race() {
        _game.StartRace();
        Paint(framesUntilItStands);
        // Runs with the picture off, as Paint has left it, so only the start and the results of
        // this race are drawn.
        _game.RunRace();
        SeeResults();
    }

    // The longest frame from the countdown to the finish, in milliseconds.
    double PaintRace() {
        const std::unique_ptr<Speaker> speaker = OpenSpeaker();
        const Use<Speaker> useSpeaker{*speaker};
        _game.StartRace();
        // The result is dropped on purpose: the frames in which the race comes up don't count
        // towards the longest.
        Paint(framesUntilItStands);
        double longest = 0;
        for (int frame = 0; !_game.Sees("Exit/Results"); ++frame) {
            const auto kind = frame % 2 == 0 ? InputEvent::Kind::KeyDown : InputEvent::Kind::KeyUp;
            // Space goes down in frame 0 and up in frame 1, then again in 14 and 15; the letter
            // follows in 0 and 1, 40 and 41. Both periods are even, so a press always begins with
            // KeyDown.
            if (frame % 14 < 2) _game->World.AddInput({.kind = kind, .key = Key::Space});
            if (frame % 40 < 2) _game->World.AddInput({.kind = kind, .letter = U'd'});
            longest = std::max(longest, Paint(1));
        }
        SeeResults();
        return longest;
    }

private:
    void SeeResults() {
        _game->Tap("Exit/Results");
        _game.WaitUntil("the results", [] { return SceneManager::IsSceneLoaded(Scene::PostGame); });
        Paint(framesUntilItStands);
        // Loaded in place of everything else, so the next call finds the menu whatever the results
        // have shown.
        SceneManager::Load(Scene::MainMenu, LoadMode::Single);  // past the ranks and rewards that come up by chance
        _game.WaitForMainMenu();
        Paint(framesUntilItStands);
    }

    double Paint(int frames) {
        double longest = 0;
        _game->World.Screen.HasPicture = _game->World.Screen.IsLive = true;
        while (frames-- > 0) {
            // Processor time of this thread alone: waiting and the work of other threads are left
            // out. Present comes after the reading and isn't in it either.
            const double start = GetMilliseconds(CLOCK_THREAD_CPUTIME_ID);
            _game->RunFrames(1);
            longest = std::max(longest, GetMilliseconds(CLOCK_THREAD_CPUTIME_ID) - start);
            _window.Present();
        }
        // Off again, so that the frames run while waiting for a screen cost no drawing.
        _game->World.Screen.HasPicture = false;
        return longest;
    }

    Window _window{{.title = "Bench", .width = 1280, .height = 720, .isHidden = true}};
    Journey _game;
};

std::vector<std::pair<Scene, std::string>> ListScreens() {
    std::vector<std::pair<Scene, std::string>> screens;
    for (const auto& [scene, name] : DeclaredNames(Scene())) {
        const std::string file = DataPath("scenes", SceneManager::ToSceneName(scene));
        // Leaves out scenes that are declared but have no file to load. The list of exceptions is
        // checked first, so their files aren't even read.
        if (std::ranges::count(otherScenes, scene) == 0 && Current<DataFiles>().Read(file))
            screens.emplace_back(scene, name);
    }
    return screens;
}

}  // namespace

}  // namespace Vantrell::Game

int main(int count, char** arguments) {
    using namespace Vantrell::Game;
    benchmark::Initialize(&count, arguments);
    // With false, a driver that is already set in the environment stays. It has to be set before
    // anything opens the sound.
    setenv("ALSOFT_DRIVERS", "null", false);  // all the work for sound, also where nothing can play it
    const auto screens = ListScreens();
    Evening evening;
    // Taken over the main menu, before any screen was opened, as the mark that the later figures
    // are compared with.
    const double atStart = GetMegabytes();
    for (const auto& [scene, name] : screens) {
        // One iteration, because a second opening would find the screen's files loaded. The scene
        // is copied into the function, which runs long after this pass of the loop.
        benchmark::RegisterBenchmark(("Open/" + name).c_str(),
                                     [&, scene = scene](benchmark::State& state) {
                                         // Open tells milliseconds and the library takes seconds:
                                         // 45 becomes 0.045.
                                         for (auto _ : state) state.SetIterationTime(evening.Open(scene) / 1000);
                                     })
            ->Iterations(1)
            ->UseManualTime()
            ->Unit(benchmark::kMillisecond);
    }
    benchmark::RegisterBenchmark("RaceFrames",
                                 [&](benchmark::State& state) {
                                     for (auto _ : state) state.SetIterationTime(evening.PaintRace() / 1000);
                                 })
        ->Iterations(1)
        ->Repetitions(3)
        ->UseManualTime()
        ->Unit(benchmark::kMillisecond);
    benchmark::RegisterBenchmark("TwentyRaces",
                                 [&](benchmark::State& state) {
                                     state.counters["MB_00"] = atStart;
                                     int races = 0;
                                     for (auto _ : state) {
                                         evening.Race();
                                         // Eight frames are enough here, as the screens are opened
                                         // for what they leave in memory and their times aren't
                                         // used.
                                         for (const auto& [scene, name] : screens) evening.Open(scene, 8);
                                         // Writes MB_05, MB_10, MB_15 and MB_20, next to MB_00
                                         // from the start.
                                         if (++races % 5 == 0)
                                             state.counters[Vantrell::Format("MB_{0:00}", races)] = GetMegabytes();
                                     }
                                 })
        ->Iterations(20)
        ->Unit(benchmark::kSecond);
    // Must run before main returns, as the registered functions refer to its local variables.
    benchmark::RunSpecifiedBenchmarks();
}
