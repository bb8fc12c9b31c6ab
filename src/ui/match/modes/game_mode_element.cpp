/*
 * Draws one entry of the list of game modes and acts on its tap. Refresh works out from storage
 * whether the mode is hidden, coming soon, locked or open, and lets ShowLock or ShowPool fill in
 * the details. A tap leads to a hint about unlocking, to a claim or to the selection of the mode.
 * A claim only sends a request and disables the button; OnClaimed and OnClaimRefused each call
 * Refresh, which sets the button again.
 */
#include "ui/match/modes/game_mode_element.h"

#include "app/audio/ui_sounds.h"
#include "app/online/social_server.h"
#include "app/party/party_module.h"
#include "model/account/game_settings.h"
#include "model/account/player_account.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/hooks.h"
#include "model/items/animals.h"
#include "model/messages/rewards.h"
#include "model/season/battle_pass_state.h"
#include "model/season/game_mode_storage.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/match/modes/game_modes.h"
#include "ui/road/runners_road.h"
#include "widgets/popups/float_message.h"

namespace Vantrell::Game {

namespace {

using Qelm::GameMode;

// In a party its shared mode counts, even if the player's own setting differs.
GameMode GetActiveMode() {
    return PartyModule::InParty() ? PartyModule::GetGameMode() : Storage::GameSettings->GameMode();
}

}  // namespace

const ObjectType<GameModeElement> GameModeElement::Type{
    "GameModeElement",
    Field<&GameModeElement::_gameMode>(),
    Required<&GameModeElement::_highlighted>(),
    Required<&GameModeElement::_timerContainer>(),
    Required<&GameModeElement::_pawTokenContainer>(),
    Required<&GameModeElement::_lockedContainer>(),
    Required<&GameModeElement::_comingSoonContainer>(),
    Required<&GameModeElement::_buttonContainer>(),
    Field<&GameModeElement::_mapPools>(),
    Required<&GameModeElement::_timer>(),
    Required<&GameModeElement::_elitesNewSeasonStartedText>(),
    Required<&GameModeElement::_unlockSubText>(),
    Required<&GameModeElement::_claim>(),
    Operation<&GameModeElement::OnTap>(),
};

// Elites needs an elite animal, and two against two needs the account's flag, for which the level
// alone is not enough. Other modes are never locked.
bool GameModeElement::IsLocked(GameMode gameMode) {
    if (gameMode == GameMode::Elites) return !Storage::Animals->HasEliteAnimal();
    return gameMode == GameMode::TwoVsTwo && !Storage::Account->HasUnlocked2v2;
}

void GameModeElement::OnStart() {
    _modeChanges = Storage::GameSettings->OnGameModeChanged.Subscribe([this](GameMode) { ShowHighlight(); });
    Refresh();
}

// A message loaded by a tap doesn't outlast the entry.
void GameModeElement::OnDestroy() { SceneManager::Unload(Scene::FloatMessage); }

void GameModeElement::Refresh() {
    const MapPool* pool = Storage::MapPoolStatus->TryGetMapPoolForGameMode(_gameMode);
    GetObject()->SetActive(pool && Storage::MapPoolStatus->IsGameModeActive(_gameMode));
    // Beyond this point the pool is known to exist, which ShowPool relies on when it is
    // dereferenced.
    if (!GetObject()->IsActiveSelf()) return;

    // Exactly one of these three is true. Elites before its release is coming soon even for a
    // player without an elite animal, and then not locked as well.
    const bool isComingSoon = _gameMode == GameMode::Elites && !ElitesUtils::IsGameModeReleased();
    const bool isLocked = !isComingSoon && IsLocked(_gameMode);
    const bool isOpen = !isComingSoon && !isLocked;
    const bool isClaimable = isOpen && IsClaimable();
    // A locked entry stays pressable, because its tap explains how to unlock it. This also ends
    // the block that Claim sets.
    GetComponent<QelmButton>()->SetIsInteractable(!isComingSoon);
    _comingSoonContainer->SetActive(isComingSoon);
    _lockedContainer->SetActive(isLocked);
    _buttonContainer->SetActive(isOpen);
    _pawTokenContainer->SetActive(isClaimable);

    const ElitesPlayerCycleState& elites = Storage::GameModeStorage->ElitesPlayerCycleState;
    const bool isElites = _gameMode == GameMode::Elites;
    const bool isOver = Storage::GameModeStorage->ElitesCycleTimeData.LastElitesPlayWindowClosedThisCycle();
    const bool isNewSeason = isElites && isClaimable && elites.ElitesPoints < 1 && !isOver;
    _elitesNewSeasonStartedText->GetObject()->SetActive(isNewSeason);
    // In Elites the timer gives way only to the season text, in other modes to the token. Elites
    // with a claim and 0 points in an open cycle shows the text; with 5 points it shows timer and
    // token together.
    _timerContainer->SetActive(isOpen && !isNewSeason && (isElites || !isClaimable));

    if (isLocked) ShowLock();
    if (isOpen) ShowPool(*pool);
    ShowHighlight();
}

void GameModeElement::ShowLock() {
    if (_gameMode != GameMode::TwoVsTwo) return _unlockSubText->SetTerm("GAME_MODE/WIN_MORE_TROPHIES");
    const int level = Config::Awards().RunnersRoad.GetAccountLevelToUnlock2v2();
    _unlockSubText->SetParameter("AMOUNT", level);
    // At the required level the unlock still has to be claimed on the road. If that level were 10,
    // a player at 9 would read the level, and one at 10 the call to claim.
    _unlockSubText->SetTerm(Storage::Account->Level() >= level ? "GAME_MODE/CLAIM_IN_RUNNERS_ROAD"
                                                               : "GAME_MODE/UNLOCKS_AT_LEVEL");
}

void GameModeElement::ShowPool(const MapPool& pool) {
    // Views beyond the pool's groups get null: with four views and three groups, the last one
    // does.
    for (size_t index = 0; index < _mapPools.size(); ++index)
        _mapPools[index]->Show(index < pool.Groups.size() ? &pool.Groups[index] : nullptr);
    _timer->SetSecondsRemaining(Storage::MapPoolStatus->GetPoolSecondsLeft(pool));
}

void GameModeElement::ShowHighlight() { _highlighted->SetActive(GetActiveMode() == _gameMode); }

// The reward is for the season pass. Between seasons there is nothing to claim, and the mode must still be open.
bool GameModeElement::IsClaimable() const {
    // Looked up again, as a tap can come long after the last Refresh.
    const MapPool* pool = Storage::MapPoolStatus->TryGetMapPoolForGameMode(_gameMode);
    return pool && pool->HasClaimableNewMaps() && !_cannotClaim && Storage::BattlePass->TryGetActiveBattlePass();
}

void GameModeElement::OnTap() {
    // Claiming goes before selecting, so the first tap on an entry with new maps doesn't change
    // the mode.
    if (!IsLocked(_gameMode)) return IsClaimable() ? Claim() : Select();
    if (_gameMode != GameMode::TwoVsTwo) return FloatMessageScene::Load("GAME_MODE/WIN_MORE_TROPHIES");
    // A negative index means that there is no such step, and the road opens without one.
    const int step = Config::Awards().RunnersRoad.GetUnlock2v2StepIndex();
    // The list of modes closes only if the road could be opened.
    if (OpenScreen(RunnersRoadArguments{step < 0 ? std::nullopt : std::optional(step)}))
        SceneManager::Unload(Scene::GameModes);
}

void GameModeElement::Select() {
    // The mode belongs to the whole party, so a member who doesn't lead gets a message instead.
    if (PartyModule::InParty() && !PartyModule::IsPartyLeader())
        return FloatMessageScene::Load("GAME_MODE/PARTY_MEMBER_TRY_CHANGE_MODE");
    // Tapping the active mode changes nothing and leaves the list open.
    if (GetActiveMode() == _gameMode) return;
    Storage::GameSettings->SetGameMode(_gameMode);
    SceneManager::Unload(Scene::GameModes);
}

void GameModeElement::Claim() {
    SocialServer& server = SocialServer::Instance();
    // Without a connection nothing is sent, and the button stays usable for another try.
    if (!server.IsConnectedAndAuthenticated()) return;
    // Keeps a second tap from sending the same claim while the first is under way.
    GetComponent<QelmButton>()->SetIsInteractable(false);
    // The pass may be dereferenced because OnTap has just asked IsClaimable, which requires one.
    server.SendRequest(ClaimNewMapsRequest{_gameMode, Storage::BattlePass->TryGetActiveBattlePass()->Config.id});
}

void GameModeElement::OnClaimed() {
    Refresh();
    _claim->Play();
    PlayUiSound("ClaimMinor");
    if (_gameMode != GameMode::Elites) return;
    WritePreference("HAS_CLAIMED_ELITES_GAME_MODE", 1);
    Current<Hooks>().RefreshElitesNotification();
}

void GameModeElement::OnClaimRefused() {
    // Set before Refresh, which reads it through IsClaimable. The token disappears, and the next
    // tap selects the mode instead of repeating the claim.
    _cannotClaim = true;
    Refresh();
}

}  // namespace Vantrell::Game
