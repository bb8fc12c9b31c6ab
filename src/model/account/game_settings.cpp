/*
 * Changes the game mode and passes the news on to the party, the listeners and the stored
 * preferences, and keeps the region with the shortest round trip. The region and its round trip
 * belong together, so each access to them holds the same lock. Matchmaking then weighs that region
 * against the player's own choice, as far as the device settings allow one.
 */
#include "model/account/game_settings.h"

#include "model/account/device_settings.h"
#include "model/account/experiments.h"
#include "model/account/player_account.h"
#include "model/hooks.h"
#include "model/social/party.h"
#include "model/storage.h"

namespace Vantrell::Game {

void GameSettings::SetGameMode(Qelm::GameMode gameMode) {
    if (gameMode == GameMode()) return;
    // The new mode is handed over because _gameMode still holds the old one here. Listeners are
    // called only after it is stored, so GameMode() agrees with what they are told.
    TellParty(gameMode);
    _gameMode.Set(gameMode);
    OnGameModeChanged.Raise(gameMode);
    if (gameMode == Qelm::GameMode::Elites) WritePreference(HasHadElitesSelectedKey, true);
    Current<Preferences>().Save();
    Current<Hooks>().RefreshElitesNotification();
}

void GameSettings::TellParty(Qelm::GameMode gameMode) const {
    const Party* party = Current<Hooks>().CurrentParty();
    if (!party || !party->IsLeader(Storage::Account->PlayerId())) return;
    PartyServer::SetGameMode message;
    message.set_gamemode(static_cast<PartyServer::GameMode>(gameMode));
    message.set_custommap(CurrentLevel);
    message.set_usebots(UseBots);
    message.set_allowpowerups(UsePowerUps);
    Current<Hooks>().SendPartyGameMode(message);
}

void GameSettings::ResetPreferredRegion() {
    std::lock_guard lock(_regionLock);
    // Only the time is forgotten, so the old region remains readable while the next answer, being
    // below the largest int, replaces it.
    _preferredRegionRtt = std::numeric_limits<int>::max();
}

bool GameSettings::TrySetPreferredRegion(std::string region, int rtt) {
    std::lock_guard lock(_regionLock);
    // With 40 stored, 55 and another 40 are refused and 30 is taken. While no region is known, any
    // time is accepted.
    if (!_preferredRegion.empty() && rtt >= _preferredRegionRtt) return false;
    _preferredRegion = std::move(region);
    _preferredRegionRtt = rtt;
    return true;
}

std::string GameSettings::PreferredRegion() const {
    std::lock_guard lock(_regionLock);
    return _preferredRegion;
}

int GameSettings::PreferredRegionRtt() const {
    std::lock_guard lock(_regionLock);
    return _preferredRegionRtt;
}

int GameSettings::PreferredRegionRttThreshold() { return Experiments::UdpProbeRttThreshold(); }

std::string GameSettings::GetMatchmakingRegion() const {
    if (!DeviceSettings::AllowRegionSelection()) return {};
    const std::string& chosen = Storage::DeviceSettings->PreferredRegion;
    // Without the selection UI a choice stored earlier is ignored, and the probed region counts.
    return DeviceSettings::AllowRegionSelectionUi() && !chosen.empty() ? chosen : PreferredRegion();
}

}  // namespace Vantrell::Game
