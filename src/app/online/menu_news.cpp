#include "app/online/menu_news.h"

#include "app/screens/scene_manager.h"
#include "model/hooks.h"

namespace Vantrell::Game {

void TellAtMenu(std::function<void()> tell) {
    const bool isThere = SceneManager::IsSceneLoaded(Scene::MainMenu) && !SceneManager::IsSceneLoaded(Scene::PreGame);
    isThere ? tell() : Current<Hooks>().QueuePopup(0, std::move(tell));
}

}  // namespace Vantrell::Game
