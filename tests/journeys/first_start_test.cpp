// A desktop's first start and its later ones, against the real local server.
#include <gmock/gmock.h>

#include "app/online/social_server_module.h"
#include "app/screens/scene_manager.h"
#include "app/services/game_service.h"
#include "model/account/player_account.h"
#include "platform/device/desktop_services.h"
#include "support/screens/test_game.h"
#include "support/test_server.h"
#include "ui/account/start/loading.h"
#include "ui/account/start/soft_restart.h"

namespace Vantrell::Game {

namespace {

TEST(FirstStart, RegistersAnAccountThatTheDesktopFindsAgainAfterAWipe) {
    const DesktopServices desktop;
    TestGame game;
    TestServer server(game.Clock);
    game.Device.Version = Device::Default().AppVersion();
    for (const std::string scene : {"mainmenu", "onboarding001", "ingame_onboarding"})
        game.Files["scenes/" + scene + ".json"] = R"({"objects": []})";
    // Game and server share this thread and take turns frame by frame. Without the update nothing
    // that the game sends would be answered.
    const auto run = [&](int seconds) {
        for (int frame = 0; frame < seconds * TestGame::FramesPerSecond; ++frame) {
            game.RunFrames(1);
            server.Update();
        }
    };

    Loading::Load(false);
    run(1);
    // A first start stops at the consent; after it the player is led into the tutorial, not to the
    // main menu.
    game.Tap("Gdpr/Accept");
    run(2);
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::InGame_Onboarding));
    EXPECT_TRUE(Storage::Account->HasLinkedGoogleId && GameService::Instance().IsValid());
    // Kept from before the wipe, to tell the same account from a newly registered one.
    const std::string playerId = Storage::Account->PlayerId();

    // The mark alone deletes nothing yet; the restart acts on it. Afterwards the main menu has to
    // come instead of the tutorial, as for a player who is known.
    game.Preferences.SetInt("MarkPlayerPrefsForDeletion", 1);
    SoftRestart::Load();
    run(2);
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::MainMenu));
    EXPECT_EQ(Storage::Account->PlayerId(), playerId);

    SocialServerModule::Restart();  // while the network is still there
    // Gives the restart time to finish while game and server both still exist.
    run(6);
}

}  // namespace

}  // namespace Vantrell::Game
