/*
 * Tells a piece of news at once or queues it as a popup, with one popup waiting for each subject
 * at most.
 */
#include "app/online/menu_news.h"

#include <map>
#include <memory>

#include "app/screens/scene_manager.h"
#include "model/hooks.h"
#include "platform/frame/world_state.h"

namespace Vantrell::Game {

namespace {

using Telling = std::function<void()>;

struct WaitingNews {
    std::map<std::string, std::weak_ptr<Telling>> bySubject;  // each lives as long as its popup
};

}  // namespace

void TellAtMenu(const std::string& subject, std::function<void()> tell) {
    auto& waiting = InWorld<WaitingNews>().bySubject;
    // The queued popup alone owns its text. Once it is gone its entry has expired, and the subject
    // may be told again.
    std::erase_if(waiting, [](const auto& news) { return news.second.expired(); });
    if (waiting.contains(subject)) return;
    const bool isMenuAlone = SceneManager::IsSceneLoaded(Scene::MainMenu) && SceneManager::GetLoadedScenesCount() == 1;
    // Nothing is noted here, so a later call tells the same subject again.
    if (isMenuAlone) return tell();
    const auto popup = std::make_shared<Telling>(std::move(tell));
    waiting[subject] = popup;
    Current<Hooks>().QueuePopup(0, [popup] { (*popup)(); });
}

}  // namespace Vantrell::Game
