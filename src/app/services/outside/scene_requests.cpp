/*
 * Turns the scene names that come with notifications and links into queued actions. A name is
 * checked against a fixed list, mapped to the screen that holds it and wrapped in a closure; then
 * OnRequest is raised for whoever empties the queue. Whether the player may see the screen is
 * decided when the action runs, not when it is queued.
 */
#include "app/services/outside/scene_requests.h"

#include <algorithm>

#include "app/screens/open_screen.h"
#include "foundation/log.h"
#include "model/account/player_account.h"
#include "model/season/battle_pass_state.h"
#include "model/storage.h"

namespace Vantrell::Game {

namespace {

// Those that a player can walk to from the main menu, and that need nothing handed to them.
constexpr Scene LinkableScenes[] = {
    Scene::Animals,       Scene::Customize,     Scene::Leaderboards, Scene::Shop,
    Scene::Shop_GemVault, Scene::Social,        Scene::Settings,     Scene::LanguageSelect,
    Scene::LinkDevice,    Scene::Credits,       Scene::SetUsername,  Scene::GameModes,
    Scene::PlayerProfile, Scene::RunnersRoad,   Scene::Support,      Scene::ConnectGameService,
    Scene::RateApp,       Scene::PawTokenChest, Scene::Pass,         Scene::PassUpgrade,
    Scene::PassIntro,     Scene::LeagueInfo,    Scene::Friends,      Scene::FriendReferralReward,
    Scene::Chat,          Scene::Inbox,         Scene::Clans,        Scene::Clans_Info,
};

// Some names stand for a part of another screen.
Scene WhereToFind(Scene scene) {
    // The result goes through OpenRequestedScene, so a request for the chest is bound by the same
    // conditions as the pass itself.
    if (scene == Scene::PawTokenChest) return Scene::Pass;  // which is what paw tokens fill
    if (scene == Scene::Clans_Info) return Scene::Clans;
    return scene == Scene::Social ? Scene::Friends : scene;
}

// Kept in the world state, so that all requests share one queue.
struct RequestedScenes {
    std::deque<ExternalOpenSceneResolver::Action> actions;
};

// Requests that the account does not allow yet are dropped without a message. The state is read
// here, so something unlocked while the action was waiting counts.
void OpenRequestedScene(Scene scene) {
    if (scene == Scene::Shop_GemVault) return void(OpenScreen(ShopArguments{ShopScrollTarget::Gems}));
    if (scene == Scene::Inbox) return void(OpenScreen(SocialArguments{SocialCategory::Inbox}));
    if (scene == Scene::Pass || scene == Scene::PassIntro || scene == Scene::PassUpgrade) {
        const auto pass = Storage::BattlePass->TryGetActiveBattlePass();
        if (!Storage::Account->HasUnlockedRunnerPass || !pass) return;
        // With the premium pass already owned there is nothing to upgrade.
        if (scene == Scene::PassUpgrade && pass->Progression.HasPremium()) return;
    }
    if (scene == Scene::Clans && !Storage::Account->HasUnlockedClans) return;
    SceneManager::Load(scene);
}

void RequestScene(std::string_view sceneId, std::string_view kindOfSource, std::string_view source) {
    if (auto action = ExternalOpenSceneResolver::SceneIdToAction(sceneId)) {
        // Queued before the event is raised, so that a listener finds the action there. Requests
        // keep their order of arrival.
        ExternalOpenSceneResolver::ActionQueue().push_back(std::move(action));
        return ExternalOpenSceneResolver::OnRequest.Raise();
    }
    Core::Log::Loggers::Scene.Info("Failed to open scene from a {0}: {1}\n{2}", kindOfSource, sceneId, source);
}

}  // namespace

void ExternalOpenSceneResolver::OpenSceneFromDeepLink(std::string_view notification, std::string_view sceneId) {
    RequestScene(sceneId, "Notification DeepLink", notification);
}

void ExternalOpenSceneResolver::OpenSceneFromDynamicLink(std::string_view dynamicLink, std::string_view sceneId) {
    RequestScene(sceneId, "Dynamic Link", dynamicLink);
}

ExternalOpenSceneResolver::Action ExternalOpenSceneResolver::SceneIdToAction(std::string_view sceneId) {
    const std::optional<Scene> scene = SceneManager::TryGetScene(sceneId);
    // An unknown name and a scene outside the list both give an empty function, which RequestScene
    // tests for and logs.
    if (!scene || std::ranges::count(LinkableScenes, *scene) == 0) return {};
    // The scene is mapped now and stored by value, so the action does not depend on the text it
    // came from.
    return [scene = WhereToFind(*scene)] { OpenRequestedScene(scene); };
}

std::deque<ExternalOpenSceneResolver::Action>& ExternalOpenSceneResolver::ActionQueue() {
    return InWorld<RequestedScenes>().actions;
}

}  // namespace Vantrell::Game
