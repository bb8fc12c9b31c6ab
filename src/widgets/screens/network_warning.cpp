/*
 * Puts a warning over the main menu while the connection is down and takes it away when it
 * returns. A frame system subscribes to the module's update event and asks ShouldLoad each time;
 * Load then opens the screen, and from there OnFrame decides when it closes or offers to quit. The
 * shared state is DontStartBefore, which that system holds for the current world: resuming moves
 * it forward, and a refused RequireConnection sets it back to zero.
 */
#include "widgets/screens/network_warning.h"

#include "app/online/social_server.h"
#include "app/online/social_server_module.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "platform/canvas/safe_setters.h"
#include "platform/frame/world.h"
#include "platform/objects/object_fields.h"
#include "widgets/popups/float_message.h"

namespace Vantrell::Game {

namespace {

constexpr float secondsUntilQuit = 30;
constexpr double secondsToReconnectAfterPause = 2;

// It hears from the module only, so nothing is watched before the game has gone online.
class ConnectionWatch final : public FrameSystem {
public:
    static const FrameSystemType<ConnectionWatch> Type;
    double DontStartBefore = 0;

private:
    // Nothing is done per frame: the system exists so that the world owns the two subscriptions
    // and the time they share.
    void Run(FrameStage) override {}

    Subscription _updates = SocialServerModule::OnUpdated.Subscribe([] {
        if (NetworkWarning::ShouldLoad()) NetworkWarning::Load();
    });
    // Resuming at 100 seconds keeps the warning away until 102, which leaves the connection time
    // to come back.
    Subscription _returns = SocialServerModule::OnResumed.Subscribe(
        [this] { DontStartBefore = FrameTime::Now().SinceLaunch + secondsToReconnectAfterPause; });
};

const FrameSystemType<ConnectionWatch> ConnectionWatch::Type({});

}  // namespace

const ObjectType<NetworkWarning> NetworkWarning::Type{
    "NetworkWarning",
    BaseScene::Type,
    Field<&NetworkWarning::_notice>(),
};

bool NetworkWarning::RequireConnection() {
    if (SocialServer::Instance().IsConnectedAndAuthenticated()) return true;
    // Zero ends a wait left by a resume, so the very next update may open the warning.
    DontStartBefore() = 0;
    if (!SceneManager::IsSceneLoaded(Scene::MainMenu)) FloatMessageScene::Load("MISC/NETWORK_ERROR_QUITTING");
    return false;
}

double& NetworkWarning::DontStartBefore() { return Current<World>().Get<ConnectionWatch>().DontStartBefore; }

// What has come is seen first, since this closes all screens.
bool NetworkWarning::ShouldLoad() {
    return FrameTime::Now().SinceLaunch >= DontStartBefore() && !SocialServer::Instance().IsConnected() &&
           SceneManager::IsSceneLoaded(Scene::MainMenu) && !SceneManager::IsSceneLoaded(Scene::NetworkWarning) &&
           !SceneManager::IsSceneLoaded(Scene::ItemReward);
}

void NetworkWarning::Load() {
    // The list is taken once, before anything is unloaded, and walked from its last entry to its
    // first.
    const std::vector<Scene> screens = SceneManager::GetLoadedScenes();
    for (auto screen = screens.rbegin(); screen != screens.rend(); ++screen) {
        // A dialogue waits below: it may be the one that tells why the race has ended.
        const bool stays = *screen == Scene::MainMenu || *screen == Scene::PreGame || *screen == Scene::InGame ||
                           *screen == Scene::ModalDialogue;
        if (!stays) SceneManager::Unload(*screen);
    }
    SceneManager::Load(Scene::NetworkWarning);
}

void NetworkWarning::Quit() { Current<World>().Quit(); }

void NetworkWarning::OnFrame() {
    if (SocialServer::Instance().IsConnected()) return void(SceneManager::Unload(Scene::NetworkWarning));
    _secondsOffline += FrameTime::Now().Step;
    // The exchange runs only after the time is up and then returns the old flag, so the offer is
    // made once, not on each later frame.
    if (_secondsOffline >= secondsUntilQuit && !std::exchange(_offersToQuit, true)) OfferToQuit();
}

void NetworkWarning::OfferToQuit() {
    ModalDialogue* dialogue = ModalDialogue::ShowInScene(
        "MISC/NETWORK_ERROR_QUITTING", "MISC/NETWORK_ERROR_QUITTING_DESC",
        ModalDialogue::QuitButton("MISC/NETWORK_ERROR_QUITTING_BUTTON", Quit), {}, {}, GetObject()->GetScene());
    if (!dialogue) return;
    dialogue->GetComponent<Canvas>()->SetSortingOrder(GetCanvasSortingOrder() + 1);
    // The notice is hidden only when there is a dialogue to take its place; the early return above
    // leaves it showing.
    Utils::Extensions::SafeSetActive(_notice, false);
}

}  // namespace Vantrell::Game
