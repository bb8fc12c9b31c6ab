// What the main menu shows before it leaves the player alone: screens and dialogues that are due by the model, and
// those that others have queued meanwhile. They come one after another, the highest priority first.
#pragma once

#include <functional>
#include <vector>

#include "app/services/outside/notifications.h"
#include "app/services/outside/scene_requests.h"
#include "foundation/event.h"
#include "platform/frame/routine.h"
#include "ui/account/rate_app.h"

namespace Vantrell::Game {

struct MainMenuPopupElement {
    struct Priorities {
        static constexpr int NewBPSeasonSoftRestart = 975;
        static constexpr int Notification = Notifications::PopupPriority;
        static constexpr int ExternalSceneOpen = ExternalOpenSceneResolver::PopupPriority;
        static constexpr int FlipController = 930;
        static constexpr int OnboardingUsername = 900;
        static constexpr int MainMenuOnEnterEvents = 850;
        static constexpr int GlobalElitesRewards = 820;
        static constexpr int DivisionElitesRewards = 810;
        static constexpr int BattlePassIntro = 800;
        static constexpr int RateTheApp = RateApp::PopupPriority;
        static constexpr int FirstPatchCompensation = 749;
    };

    int Priority = 0;
    std::function<void()> OnSelect;
};

class MainMenuPopupQueue {
public:
    // It waits until it is shown, also through a race or a restart. Priority 0 is kept as 0 and runs as
    // MainMenuOnEnterEvents.
    static void InsertActionIntoQueue(std::function<void()> action, int priority);
    static bool IsPriorityInExternallyInsertedActionsList(int priority);
    static inline Event<> OnInserted;  // for a menu that is open, though a search may lie over it

    // In the order in which they are to run: also all inserted ones, and the first screen that a link asked for.
    static std::vector<MainMenuPopupElement> CollectPopupQueue();

    // Each waits until the screens that the one before has opened are closed.
    static Routine Run(std::vector<MainMenuPopupElement> popups);
    static bool IsMenuAlone();

    static void SetFlippedControls();
};

}  // namespace Vantrell::Game
