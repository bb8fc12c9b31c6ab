/*
 * Runs the main menu from its start: it subscribes to news of the party and of popups, shows what
 * the last race earned, and starts the routine that shows waiting popups one collection after
 * another. Whoever has new popups calls CollectPopupsAgain, which prolongs that routine or starts
 * it again. ConnectMenuToModel gives the model its way to prompts and popups through hooks.
 */
#include "ui/menu/main_menu.h"

#include "app/audio/music.h"
#include "app/online/answer_events.h"
#include "app/online/answers/race_outcomes.h"
#include "app/online/social_server.h"
#include "app/party/party_module.h"
#include "app/screens/scene_manager.h"
#include "app/services/analytic_call.h"
#include "app/services/outside/scene_requests.h"
#include "model/account/player_account.h"
#include "model/account/progression.h"
#include "model/config/application_config.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/hooks.h"
#include "model/items/animals.h"
#include "model/match/game_session_data.h"
#include "model/messages/friends.h"
#include "model/messages/rewards.h"
#include "model/season/battle_pass_state.h"
#include "model/social/direct_messages.h"
#include "model/storage.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "platform/touch/touch_input.h"
#include "simulation/config/progression/progression_tables.h"
#include "ui/account/settings/connect_game_service.h"
#include "ui/account/start/soft_restart.h"
#include "ui/match/lobby/party_renderer.h"
#include "ui/menu/checkers.h"
#include "ui/menu/onboarding/onboarding_prompter.h"
#include "ui/menu/popup_queue.h"
#include "ui/menu/progress/bar_button.h"
#include "widgets/currency/currency_juice.h"

namespace Vantrell::Game {

const ObjectType<MainMenu> MainMenu::Type{
    "MainMenu",
    BaseScene::Type,
    Field<&MainMenu::_partyRenderer>(),
    Field<&MainMenu::_sequencerManager>(),
    Required<&MainMenu::_backFromTicketFlight>(),
    Field<&MainMenu::_runnersRoadButton>(),
    Field<&MainMenu::_runnerPassButton>(),
    Field<&MainMenu::_animalExperienceJuiceFrom>(),
    Field<&MainMenu::_animalExperienceJuiceTo>(),
    Field<&MainMenu::_onAnimalLevelUpFromLastGame>(),
    Operation<&MainMenu::Play>(),
    Operation<&MainMenu::LeaveParty>(),
    Operation<&MainMenu::CancelTicketFlight>(),
    Operation<&MainMenu::OnAnimateOutComplete>(),
    Operation<&MainMenu::OnSoftRestart>(),
};

bool MainMenu::Load(bool additive) { return SceneManager::Load(Scene::MainMenu, additive, false); }

void MainMenu::OnSoftRestart() { SoftRestart::Load(); }

void MainMenu::OnStart() {
    BaseAnalyticCall::LogEvent("enter_main_menu", LogOnce::Yes);
    // The restart takes the place of the menu, so nothing below is subscribed or started.
    if (ApplicationConfig::Instance().FlagDownloadConfig) return SoftRestart::Load();

    AskForLostRace();
    _subscriptions.push_back(PartyModule::OnLeaderMayStart.Subscribe([this] { TryStartPartyGame(); }));
    _subscriptions.push_back(PartyModule::OnLeaderStartedSearch.Subscribe([this] { FollowLeader(); }));
    _subscriptions.push_back(ExternalOpenSceneResolver::OnRequest.Subscribe([this] { CollectPopupsAgain(); }));

    const auto pass = Storage::BattlePass->TryGetActiveBattlePass();
    // Quests are asked for only if a pass is active and the account has unlocked the runner pass.
    if (pass && Storage::Account->HasUnlockedRunnerPass) _quests.Ask(GetBattlePassQuestsRequest{pass->Config.id});
    Storage::DirectMessages->HandleUnclaimedLootChests();

    OnboardingPrompter::Refresh();  // the last race may have completed a step
    OnboardingPrompter::LeadToFirstRace();
    SpawnPostGameRewardsJuice();
    _sceneLoadedAt = TouchInput::Get().PressClock();
    _popupRoutine = StartRoutine(ProcessMainMenuPopupQueue());
    _subscriptions.push_back(MainMenuPopupQueue::OnInserted.Subscribe([this] { CollectPopupsAgain(); }));
    Resume();
}

void MainMenu::Resume() {
    SocialServer::Instance().SendPlayerStateUpdate(PartyModule::InParty() ? PlayerOnlineState::InParty
                                                                          : PlayerOnlineState::Online);
    // Music that is already playing goes on instead of starting over.
    if (!QelmMusicController::IsPlayingMusic())
        QelmMusicController::PlayMainTheme(QelmMusicController::MainThemeStartContext::MainMenu, true);
}

void MainMenu::SpawnPostGameRewardsJuice() {
    Progression& last = *Storage::Progression;
    // A gain above 0 plays the particles, and without one the bar is just refreshed. A scene may
    // leave the button out.
    const auto show = [](BarButton* button, int gain) {
        if (!button) return;
        gain > 0 ? button->PlayRewardParticleAnimation(0, gain) : button->RefreshHard(false);
    };
    // Past the last step there is nothing more to fill. If that step needs level 50, level 50
    // still counts as on the road and 51 as beyond it.
    const bool isBeyondRoad = Storage::Account->CompletedRunnersRoad ||
                              Storage::Account->Level() > Config::Awards().RunnersRoad.LastStepLevelRequirement;
    // The exchange sets the stored gain to 0, so that the next start of the menu doesn't show it
    // again. It is taken even if the road is finished or has no button.
    const int experience = std::exchange(last.LastGameExperienceGained, 0);
    show(_runnersRoadButton, isBeyondRoad ? 0 : experience);
    show(_runnerPassButton, std::exchange(last.LastGamePawTokensGained, 0));
    FlyAnimalExperience(std::exchange(last.LastGameAnimalExperienceGained, 0));
    last.LastGameTrophiesGained = 0;
}

void MainMenu::FlyAnimalExperience(int gain) {
    if (gain < 1 || !_animalExperienceJuiceFrom || !_animalExperienceJuiceTo) return;
    const Animals& animals = *Storage::Animals;
    // True only if this gain made the difference. Say 100 is needed and 30 was gained: at 110 now,
    // 80 before wasn't enough, so it became ready. At 140 now, 110 was enough already.
    const bool becameReady =
        animals.CanLevelUpAnimalDeltaExperience(0) && !animals.CanLevelUpAnimalDeltaExperience(-gain);
    CurrencyJuice::Spawn(*_animalExperienceJuiceFrom, *_animalExperienceJuiceTo, gain,
                         Qelm::StoreConfig::GetGenericAnimalExperienceId(), {}, [becameReady, menu = Ref(this)] {
                             // The menu may be gone by now, so it is held by a Ref and checked.
                             if (becameReady && menu) menu->_onAnimalLevelUpFromLastGame.Raise();
                         });
}

// New mail may bring popups of its own.
void MainMenu::SuccessCallback(const Request*, const Response& response) {
    if (response.As<GetDirectMessageInboxResponse>() && MainMenuPopupQueue::IsMenuAlone()) CollectPopupsAgain();
}

void MainMenu::CollectPopupsAgain() {
    // Set before the routine is looked at: a running one finds it at the end of its pass, a new
    // one at its beginning. Several calls during one pass lead to a single further pass.
    _collectsPopupsAgain = true;
    if (!_popupRoutine.IsRunning()) _popupRoutine = StartRoutine(ProcessMainMenuPopupQueue());
}

Routine MainMenu::ProcessMainMenuPopupQueue() {
    do {
        // The first pass after OnStart normally finds the flag unset and doesn't wait. The flag is
        // cleared before the wait, so a request that comes during the wait or during Run sets it
        // again and brings one more pass.
        if (std::exchange(_collectsPopupsAgain, false)) co_await Until(MainMenuPopupQueue::IsMenuAlone);
        co_await MainMenuPopupQueue::Run(MainMenuPopupQueue::CollectPopupQueue());
    } while (_collectsPopupsAgain);
}

void ConnectMenuToModel(Hooks& hooks) {
    hooks.RefreshOnboardingPrompts = OnboardingPrompter::Refresh;
    hooks.QualifiesForPrompt = [](OnboardingSetting step) {
        return OnboardingPrompter::QualifiesForPrompt(step, false);
    };
    hooks.IsPopupWaiting = MainMenuPopupQueue::IsPriorityInExternallyInsertedActionsList;
    hooks.QueuePopup = [](int priority, std::function<void()> show) {
        // The hook takes the priority first, the queue takes it last.
        MainMenuPopupQueue::InsertActionIntoQueue(std::move(show), priority);
    };

    struct News {
        Subscription roadClaims, links;
    };
    // Kept by the world and not by a menu, so they outlast each visit to it. A second call
    // replaces the whole struct instead of adding to it. Linking an account claims its reward at
    // once, without waiting for the next start of the menu.
    InWorld<News>() = {AnswerEvents::OnRunnersRoadRewardClaimed.Subscribe(OnboardingPrompter::OnClaimRunnersRoadReward),
                       ConnectGameService::OnLinked.Subscribe(CrossPromoChecker::ClaimIfEligible)};
}

}  // namespace Vantrell::Game
