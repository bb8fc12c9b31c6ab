/*
 * Gathers the popups that are due and runs them one at a time. CollectPopupQueue joins the
 * inserted actions, the checks in popupChecks and at most one requested scene, then sorts them by
 * priority. Run waits until the menu is alone before each and after the last. Inserted actions
 * stay in the world's InsertedPopups and are queued by number only, so they remain there until
 * their turn comes.
 */
#include "ui/menu/popup_queue.h"

#include <algorithm>

#include "app/screens/modal_dialogue.h"
#include "app/screens/open_screen.h"
#include "foundation/log.h"
#include "foundation/text/unicode.h"
#include "model/account/app_state.h"
#include "model/account/device_settings.h"
#include "model/account/player_account.h"
#include "model/items/inventory.h"
#include "model/items/item_kinds.h"
#include "model/season/battle_pass_state.h"
#include "model/social/direct_messages.h"
#include "model/storage.h"
#include "platform/device/mobile_services.h"
#include "platform/frame/world.h"
#include "platform/touch/touch_input.h"
#include "ui/account/change_username.h"
#include "ui/menu/ended_loan.h"
#include "ui/menu/onboarding/onboarding_prompter.h"
#include "ui/results/ranks/rank_rewards.h"

namespace Vantrell::Game {

namespace {

using Priorities = MainMenuPopupElement::Priorities;

struct InsertedPopup {
    // Counts up from 1 and names the popup for as long as it waits; an index would shift when
    // another is erased.
    int number = 0;
    int priority = 0;
    std::function<void()> show;
    std::string playerId;  // whom it is for
};

struct InsertedPopups {
    std::vector<InsertedPopup> waiting;
    int lastNumber = 0;
};

// What a restart or a race keeps from being shown waits for the next visit.
void ShowInserted(int number) {
    std::vector<InsertedPopup>& waiting = InWorld<InsertedPopups>().waiting;
    const auto popup = std::ranges::find(waiting, number, &InsertedPopup::number);
    // Collecting twice queues the same number twice, and the second one ends here. So does one
    // that was dropped because the player changed.
    if (popup == waiting.end()) return;
    // Moved out and erased before the call, since the action may insert a popup itself, and a
    // growing vector would invalidate the iterator.
    const std::function<void()> show = std::move(popup->show);
    waiting.erase(popup);
    show();
}

bool HasSeasonEnded() {
    const auto pass = Storage::BattlePass->TryGetActiveBattlePass();
    return pass && pass->Config.HasEnded();
}

void OfferFlippedControls() {
    using Option = ModalDialogue::Option;
    // Set before the dialogue opens, so it counts as seen whatever the answer is.
    Storage::AppState->HasSeenFlippedControlPopup.Set(true);
    ModalDialogue::Show("MISC/FLIPPED_CONTROLS_POPUP_HEADER", "MISC/FLIPPED_CONTROLS_POPUP_DESC",
                        Option("MISC/YES", MainMenuPopupQueue::SetFlippedControls), Option("MISC/NO"));
}

bool IsNameDue() {
    // The step is asked first and may be completed by that, even for a player without the item.
    return OnboardingPrompter::QualifiesForPrompt(OnboardingSetting::SetUsername) &&
           Storage::Inventory->HasItem(Items::NameChange);
}

// Only for who knows the season before; the others see it when they first open the pass.
bool IsPassIntroDue() {
    const BattlePassState& passes = *Storage::BattlePass;
    const auto pass = passes.TryGetActiveBattlePass();
    // Relies on consecutive ids: the intro of pass 5 needs pass 4 to have been seen.
    return pass && !passes.HasSeenBattlePassIntro(pass->Config.id) && Storage::Account->HasUnlockedRunnerPass &&
           passes.HasSeenBattlePass(pass->Config.id - 1);
}

bool IsCompensationWaiting() {
    return Storage::DirectMessages->Messages.Contains([](const DirectMessages::Message& message) {
        return message->HasUnclaimedReward() &&
               ToLowerAscii(message->Subject).find("compensation") != std::string::npos;
    });
}

// Each row that is due adds one popup. Rows of equal priority, such as the three of
// MainMenuOnEnterEvents, run in the order they have here. The fields are plain function pointers,
// so a lambda in a row can't capture anything.
constexpr struct {
    int priority;
    bool (*isDue)();
    void (*show)();
} popupChecks[] = {
    {Priorities::NewBPSeasonSoftRestart, HasSeasonEnded, [] { SceneManager::Load(Scene::SoftRestartRequest); }},
    {Priorities::Notification, Notifications::HasNotificationToActOn,
     [] { Notifications::CheckClickedNotification(); }},
    {Priorities::FlipController, [] { return Storage::AppState->ShouldShowFlippedControlModalDialogue(); },
     OfferFlippedControls},
    {Priorities::OnboardingUsername, IsNameDue, ChangeUsername::Load},
    {Priorities::MainMenuOnEnterEvents, HasChosenLoanEnded, TellOfEndedLoan},
    {Priorities::MainMenuOnEnterEvents, [] { return IsRankUntold(RankKind::Animal); },
     [] { SceneManager::Load(Scene::AnimalRankedUp); }},
    {Priorities::MainMenuOnEnterEvents, [] { return IsRankUntold(RankKind::Team); },
     [] { SceneManager::Load(Scene::TeamRankedUp); }},
    {Priorities::BattlePassIntro, IsPassIntroDue, [] { SceneManager::Load(Scene::PassIntro); }},
    {Priorities::RateTheApp,
     [] { return Current<StoreReview>().IsAvailable() && Storage::AppState->ShouldShowRateApp(); }, RateApp::Load},
    {Priorities::FirstPatchCompensation, IsCompensationWaiting,
     [] { OpenScreen(SocialArguments{SocialCategory::Inbox}); }},
};

}  // namespace

void MainMenuPopupQueue::InsertActionIntoQueue(std::function<void()> action, int priority) {
    InsertedPopups& popups = InWorld<InsertedPopups>();
    // The player is noted so that the popup can be dropped if another account is in use when the
    // queue is collected.
    popups.waiting.push_back({++popups.lastNumber, priority, std::move(action), Storage::Account->PlayerId()});
    OnInserted.Raise();
}

bool MainMenuPopupQueue::IsPriorityInExternallyInsertedActionsList(int priority) {
    // Compares the priority as it was given: a popup inserted with 0 is found under 0, not under
    // 850.
    return std::ranges::count(InWorld<InsertedPopups>().waiting, priority, &InsertedPopup::priority) > 0;
}

std::vector<MainMenuPopupElement> MainMenuPopupQueue::CollectPopupQueue() {
    std::vector<InsertedPopup>& waiting = InWorld<InsertedPopups>().waiting;
    // Popups for another player are erased for good, before anything is queued.
    std::erase_if(waiting, [](const auto& popup) { return popup.playerId != Storage::Account->PlayerId(); });
    std::vector<MainMenuPopupElement> popups;
    for (const InsertedPopup& inserted : waiting) {
        // Only the number is bound; the action stays in the waiting list, so a queue that is
        // dropped before it has run doesn't lose it.
        popups.push_back({inserted.priority == 0 ? Priorities::MainMenuOnEnterEvents : inserted.priority,
                          std::bind_front(ShowInserted, inserted.number)});
    }
    for (const auto& check : popupChecks) {
        if (check.isDue()) popups.push_back({check.priority, check.show});
    }
    // Takes one request per collection and leaves the others for later ones. The action is moved
    // out before pop_front destroys its element.
    if (auto& requested = ExternalOpenSceneResolver::ActionQueue(); !requested.empty()) {
        popups.push_back({Priorities::ExternalSceneOpen, std::move(requested.front())});
        requested.pop_front();
    }
    // Stable and descending: at 850 the inserted popups come before those of the table, because
    // they were added first.
    std::ranges::stable_sort(popups, std::greater(), &MainMenuPopupElement::Priority);
    return popups;
}

// The list is taken by value, so it lives as long as the routine, across all its waits.
Routine MainMenuPopupQueue::Run(std::vector<MainMenuPopupElement> popups) {
    for (const MainMenuPopupElement& popup : popups) {
        co_await Until(IsMenuAlone);
        try {
            TouchInput::Get().NoteOpening();
            // An exception ends only this popup: it is logged, and the loop goes on with the next.
            popup.OnSelect();
        } catch (const std::exception& exception) {
            Core::Log::Loggers::Scene.Error("A popup of the main menu failed", exception);
        }
    }
    // The routine ends once the last popup is closed; with an empty list it ends without waiting.
    if (!popups.empty()) co_await Until(IsMenuAlone);
}

// A screen is on record from when it is asked for, and among the world's scenes until it is really gone.
bool MainMenuPopupQueue::IsMenuAlone() {
    return SceneManager::GetLoadedScenesCount() <= 1 && Current<World>().Scenes.GetAll().size() <= 1;
}

void MainMenuPopupQueue::SetFlippedControls() { Storage::DeviceSettings->FlipControls.Set(true); }

}  // namespace Vantrell::Game
