/*
 * Registers the previews of the testers' menu by name. Each goes through OpenOverMenu, which turns
 * on testers' mode, signs in, loads the main menu and lays the wanted scene over it before tapping
 * its way to a tab.
 */
#include "app/diagnostics/testers_mode.h"
#include "app/screens/scene_manager.h"
#include "model/account/local_experiments.h"
#include "model/messages/test_commands.h"
#include "support/fake_servers.h"
#include "support/screens/previews.h"

namespace Vantrell::Game {

namespace {

FakeServers& OpenOverMenu(TestGame& game, Scene scene, std::initializer_list<const char*> taps = {}) {
    TestersMode::TurnOn();
    FakeServers& server = SignIn();
    SceneManager::Load(Scene::MainMenu, LoadMode::Single);
    game.RunFrames(1);
    SceneManager::Load(scene);
    game.RunFor(0.6);
    for (const char* path : taps) {
        game.Tap(path);
        // Gives a tab time to open, since the next path may lead to something that appears with
        // it.
        game.RunFor(0.4);
    }
    return server;
}

void ShowExperiments(TestGame& game) {
    Experiment experiment{.Id = "rtt_threshold", .Groups = {{0, 0, 50}, {1, 50, 100}}};
    experiment.Groups[1].Parameters["udp_probe_rtt_threshold"] = {"90"};
    FakeServers& server = OpenOverMenu(game, Scene::Experiments);
    // Puts the account into the second group, 50 to 100, on the client's side. The answer below
    // then gives the open screen the experiment to list.
    Storage::Abba->SetExperiments({{experiment.Id, experiment.Groups[1]}});
    server.Answer(RequestTypes::Secure::CheatingGetExperiments, SingleResponse<std::vector<Experiment>>{{experiment}});
    game.RunFor(0.4);
}

const Previews testersMenuPreviews{
    {"Testers/Account", [](TestGame& game) { OpenOverMenu(game, Scene::DevMenu); }},
    {"Testers/Things", [](TestGame& game) { OpenOverMenu(game, Scene::DevMenu, {"ThingsTab"}); }},
    {"Testers/Race",
     [](TestGame& game) {
         OpenOverMenu(game, Scene::DevMenu, {"RaceTab", "Map"});
     }},
    {"Testers/Screens", [](TestGame& game) { OpenOverMenu(game, Scene::DevMenu, {"ScreensTab"}); }},
    {"Testers/Animal", [](TestGame& game) { OpenOverMenu(game, Scene::DevMenu_AnimalState); }},
    {"Testers/Experiments", ShowExperiments},
};

}  // namespace

}  // namespace Vantrell::Game
