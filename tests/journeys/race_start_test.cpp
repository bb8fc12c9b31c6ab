// From the main menu into a race, against the real local server.
#include <gmock/gmock.h>

#include "app/online/social_server.h"
#include "app/online/social_server_module.h"
#include "app/screens/scene_manager.h"
#include "model/match/game_session_data.h"
#include "model/messages/sign_in.h"
#include "race/driver/game_controller.h"
#include "support/screens/test_game.h"
#include "support/test_server.h"

namespace Vantrell::Game {

namespace {

class RaceStart : public testing::Test {
protected:
    RaceStart() {
        game.Device.Version = Device::Default().AppVersion();
        game.Clock.Set(DateTime(2026, 5, 17, 12));
        ConnectOnlineToModel(game.Hooks);
        SocialServerModule::Instance();
        SocialServer::Instance().PostSecureRequest(RegisterRequest{.DeviceId = "this device"});
        Run(0.1);
        SocialServerModule::Instance().Initialize();
        Run(1);
        SceneManager::Load(Scene::MainMenu, LoadMode::Single);
        Run(1);
    }
    // The connections must end while their network is still there.
    ~RaceStart() override {
        SceneManager::Load(Scene::Credits, LoadMode::Single);
        SocialServerModule::Restart();
        Run(6);
    }

    // Gives the seconds that have passed.
    double Run(double seconds, const std::function<bool()>& until = {}) {
        int frame = 0;
        for (; frame < seconds * TestGame::FramesPerSecond && !(until && until()); ++frame) {
            game.RunFrames(1);
            server.Update();
        }
        return static_cast<double>(frame) / TestGame::FramesPerSecond;
    }

    TestGame game;
    TestServer server{game.Clock};
};

TEST_F(RaceStart, TheCountdownBeginsWithinFiveSeconds) {
    game.Tap("PlayButton");
    const double seconds = Run(20, [] { return GameController::Instance() != nullptr; });
    RecordProperty("seconds", std::to_string(seconds));
    ASSERT_LT(seconds, 4.6);
    EXPECT_FALSE(Storage::GameSessionData->LocalGame);

    Run(12);
    EXPECT_EQ(SceneManager::GetLoadedScenes(), std::vector{Scene::InGame});
    EXPECT_LT(GameController::Instance()->GetFramesToStart(), 0);
}

}  // namespace

}  // namespace Vantrell::Game
