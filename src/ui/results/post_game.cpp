/*
 * Carries a finished race into the results screen and enters its gains. Load keeps the results in
 * GameSessionData, OnCreate takes them from there, settles the race and puts the earned
 * progression in place, and OnStart then hands them to the listeners of OnOpenedEvent. The static
 * getters read from the open screen, so the views need no reference to it.
 */
#include "ui/results/post_game.h"

#include "app/audio/music.h"
#include "app/online/answers/race_outcomes.h"
#include "app/party/party_module.h"
#include "app/screens/scene_manager.h"
#include "model/match/game_session_data.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "race/driver/game_controller.h"
#include "ui/menu/main_menu.h"
#include "ui/results/ranks/rank_rewards.h"

namespace Vantrell::Game {

namespace {

void TellPartyOfReturn() {
    if (!PartyModule::InParty()) return;
    PartyModule::Instance().UnReady();
    PartyModule::Instance().ShowOwnTrophies();
}

}  // namespace

const ObjectType<PostGame> PostGame::Type{"PostGame", BaseScene::Type, Required<&PostGame::_nothingEarned>(),
                                          Operation<&PostGame::GoToMenu>()};

bool PostGame::Load(Results results, bool additive) {
    std::shared_ptr<Results>& kept = Storage::GameSessionData->Results;
    // Stored before the scene is loaded, because OnCreate looks for them there.
    kept = std::make_shared<Results>(std::move(results));
    return SceneManager::Load(Scene::PostGame, additive, false);
}

const Results* PostGame::GetResults() {
    const PostGame* screen = TryGetScene<PostGame>();
    return screen ? screen->_results.get() : nullptr;
}

const ProgressionStats* PostGame::GetProgression() {
    const Results* results = GetResults();
    // A custom game pays nothing, even if its results carry a progression.
    const bool pays = Storage::GameSessionData->GetGameMode() != Qelm::GameMode::CustomGame;
    return pays && results && results->Progression ? &*results->Progression : nullptr;
}

bool PostGame::HasTeamResult() {
    const PostGame* screen = TryGetScene<PostGame>();
    return screen && screen->_hasTeamResult;
}

void PostGame::OnCreate() {
    GameSessionData& race = *Storage::GameSessionData;
    if (!race.Results) return;
    // Both pointers share one object, so the Progression assigned through race.Results below is
    // also what _results shows.
    _results = race.Results;
    _hasTeamResult = race.TeamResultProgression && race.Playing2V2AsPremadeTeam;
    if (!race.LocalGame) SettleRace();
    race.Results->Progression = race.Earned;  // instead of the made-up figures of a race without a server
    if (race.Earned && race.GetMatch()) CountRaceOutcomeAsSeen(race.GetMatch()->matchId);
    // Reads the progression, as GetProgression does, so both must follow the assignment above.
    AwaitRankScreens(*_results);
    _nothingEarned->SetActive(!GetProgression());
    TellPartyOfReturn();
    QelmMusicController::PlayMainTheme(QelmMusicController::MainThemeStartContext::PostGame, false);
}

// Without results there is nothing to show, and the screen leaves at once.
void PostGame::OnStart() { _results ? OnOpenedEvent.Raise(*_results) : GoToMenu(); }

void PostGame::GoToMenu() {
    if (!GameController::TryRaceAgain()) MainMenu::Load(false);
}

}  // namespace Vantrell::Game
