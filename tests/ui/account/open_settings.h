// The settings, with all that an operator can allow.
#pragma once

#include "app/screens/scene_manager.h"
#include "support/fake_servers.h"
#include "support/screens/test_game.h"

namespace Vantrell::Game {

// On a server that lets players choose their region and see their ping.
inline FakeServers& OpenSettings(TestGame& game) {
    AuthenticationResponse account = YoungAccount();
    account.Experiments = ReadJson<std::vector<ExperimentDTO>>(
        R"([{"group": {"parameters": {"allow_network_info": true,
            "allow_region_selection": true, "allow_region_selection_ui": true}}}])",
        "a test");
    FakeServers& server = SignIn(account);
    SceneManager::Load(Scene::Settings);
    game.RunFrames(12);
    return server;
}

}  // namespace Vantrell::Game
