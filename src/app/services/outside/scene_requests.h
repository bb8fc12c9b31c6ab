// Screens that a link or a push message asks for. They wait for the main menu, which takes one at each visit and those
// that come meanwhile, so that nothing from outside interrupts a race or the start. A screen's conditions count when
// its turn has come.
#pragma once

#include <deque>
#include <functional>
#include <string_view>

#include "foundation/event.h"

namespace Vantrell::Game {

class ExternalOpenSceneResolver {
public:
    using Action = std::function<void()>;
    static constexpr int PopupPriority = 940;  // in the main menu's queue

    // The screen goes by its name in any letter case, or by its number. The first text only serves the log.
    static void OpenSceneFromDeepLink(std::string_view notification, std::string_view sceneId);
    static void OpenSceneFromDynamicLink(std::string_view dynamicLink, std::string_view sceneId);

    static Action SceneIdToAction(std::string_view sceneId);  // empty for what a link may not open
    static inline Event<> OnRequest;
    static std::deque<Action>& ActionQueue();  // the oldest first; outlasts soft restarts
};

}  // namespace Vantrell::Game
