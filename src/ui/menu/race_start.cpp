// From the press on the big button to the search for a race, and back when that fails.
#include "app/audio/music.h"
#include "app/online/social_server.h"
#include "app/party/party_module.h"
#include "app/screens/scene_manager.h"
#include "model/account/game_settings.h"
#include "model/account/player_account.h"
#include "model/season/game_mode_storage.h"
#include "model/storage.h"
#include "platform/touch/touch_input.h"
#include "ui/match/lobby/party_renderer.h"
#include "ui/match/search/play_overrides.h"
#include "ui/match/search/pre_game.h"
#include "ui/menu/ended_loan.h"
#include "ui/menu/main_menu.h"
#include "ui/menu/onboarding/onboarding_prompter.h"
#include "widgets/button/qelm_button.h"
#include "widgets/screens/network_warning.h"

namespace Vantrell::Game {

namespace {

// Waiting times after the scene has loaded, on the press clock. A press at 0.5 passes for a calm
// player, but is ignored after hammering, as 0.5 is below 1.5.
constexpr double DeafAfterStart = 0.1, DeafToHammering = 1.5;

}  // namespace

// A check that fails returns before any of the three ways (party, Elites, solo) is taken.
void MainMenu::Play() {
    // Who hammers through the results must not start a race: the button lies where "Continue" was.
    const TouchInput& input = TouchInput::Get();
    const double isOpenFor = input.PressClock() - _sceneLoadedAt;
    if (isOpenFor < (input.HasHammeredSince(_sceneLoadedAt) ? DeafToHammering : DeafAfterStart)) return;
    if (SceneManager::IsSceneLoaded(Scene::SetUsername)) return;
    if (!NetworkWarning::RequireConnection()) return;
    if (HasChosenLoanEnded()) return TellOfEndedLoan();

    if (PartyModule::InParty()) {
        Play_Party();
    } else if (Storage::GameSettings->GameMode() == Qelm::GameMode::Elites) {
        // The routine is kept so that CancelTicketFlight can stop it. It calls AnimOut itself, a
        // second later, so this branch must not.
        _ticketFlight = StartRoutine(Play_Elites());
    } else {
        PlaySolo();
        AnimOut();
    }

    constexpr OnboardingSetting step = OnboardingSetting::KeepPlayingToLevelAnimal;
    if (OnboardingPrompter::QualifiesForPrompt(step)) Storage::Account->SetIsOnboardingStepCompleted(step, true);
}

void MainMenu::Play_Party() {
    // The press toggles: a second one withdraws the readiness.
    PartyModule::Instance().ChangeOwnCard([](PartyModule::Card& card) { card.set_readytoplay(!card.readytoplay()); });
    TouchInput::Get().KeepDoublePressFrom(*GetObject());  // it would take that back
    TryStartPartyGame();
}

// True means that the menu is already on its way out. TryStartGame is asked for the leader only,
// as the first test ends the line for the others.
bool MainMenu::TryStartPartyGame() {
    if (!PartyModule::IsPartyLeader() || !PartyModule::Instance().TryStartGame()) return false;
    PlayParty();
    AnimOut();
    return true;
}

void MainMenu::FollowLeader() {
    PreGame::Load({});
    AnimOut();
}

// Timeline: at 0 the buttons go dead and the way back appears, at 1 second the menu moves out, at
// 2 the way back goes and the search begins. Up to then the flight can be cancelled.
Routine MainMenu::Play_Elites() {
    if (!ElitesUtils::IsEligibleToPlay(true)) co_return;
    OnElitesPlayButtonPressedEvent.Raise();
    // This only locks the buttons. The animation itself is played by AnimOut after the first wait.
    SetButtonsOfAnim("AnimOut", false);
    _backFromTicketFlight->SetActive(true);
    co_await Seconds(1);
    AnimOut();
    co_await Seconds(1);
    _backFromTicketFlight->SetActive(false);
    PlaySolo();
}

void MainMenu::CancelTicketFlight() {
    // Stopped first, so that PlaySolo is not reached any more. The stopped routine cannot hide its
    // own back button either, which is why the next line does it.
    _ticketFlight.Stop();
    _backFromTicketFlight->SetActive(false);
    OnMatchmakingFailed();
}

void MainMenu::LeaveParty() {
    if (PartyModule::InParty()) PartyModule::Instance().LeaveParty();
}

void MainMenu::AnimOut() {
    PlayAnim("AnimOut", false);
    QelmMusicController::StopMainTheme(false);
    if (_partyRenderer) _partyRenderer->SetSearching(true);
}

void MainMenu::OnAnimateOutComplete() {
    // Without a loaded search scene there is nobody to tell.
    if (auto* search = TryGetScene<PreGame>()) search->OnAnimateOutComplete();
}

void MainMenu::AnimIn() {
    PlayAnim("AnimIn", true);
    if (_partyRenderer) _partyRenderer->SetSearching(false);
    OnAnimInEvent.Raise();
}

void MainMenu::OnMatchmakingFailed() {
    AnimIn();
    Resume();
}

PartyCharacterRendererManager* MainMenu::GetPartyCharacterRendererManager() const { return _partyRenderer; }

// The buttons are set before the animation starts. For a tag without a sequencer nothing plays and
// the buttons keep their state.
void MainMenu::PlayAnim(std::string_view tag, bool interactable) {
    if (Core::Sequencer* sequencer = SetButtonsOfAnim(tag, interactable)) sequencer->Play();
}

// All buttons that the animation of that tag moves. Gives that animation, or null.
Core::Sequencer* MainMenu::SetButtonsOfAnim(std::string_view tag, bool interactable) {
    auto* sequencer = _sequencerManager ? Utils::Extensions::TryGetSequencerWithTag(*_sequencerManager, tag) : nullptr;
    if (!sequencer) return nullptr;
    for (const Core::Step& step : sequencer->Steps) {
        // A step may have no target. A button below the targets of two steps is set twice, to the
        // same value.
        if (!step.Target) continue;
        for (QelmButton* button : step.Target->GetComponentsInChildren<QelmButton>())
            button->SetIsInteractable(interactable);
    }
    return sequencer;
}

}  // namespace Vantrell::Game
