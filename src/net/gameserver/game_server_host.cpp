/*
 * Supplies the default answers for the race connection and the probes. Each method hands its call
 * on to the player's stored model, the configuration, the remote configuration or the event hooks,
 * and the class keeps no state of its own. Values are fetched anew at each call, so what one
 * caller stores through a setter is there for a later connection to find. The methods are virtual,
 * so a host can replace single ones and keep the rest.
 */
#include "net/gameserver/game_server_host.h"

#include "model/account/game_settings.h"
#include "model/account/network_status.h"
#include "model/account/player_account.h"
#include "model/config/client_settings_configuration.h"
#include "model/config/config.h"
#include "model/config/network_config.h"
#include "model/match/game_session_data.h"
#include "model/remote_config.h"
#include "model/storage.h"

namespace Vantrell::Qelm::Network {

using Game::Storage;

void GameServerHost::LogEvent(std::string_view name, Game::AnalyticsParameters parameters) {
    Current<Game::Hooks>().LogEvent(name, std::move(parameters));
}

std::string GameServerHost::PlayerId() { return Storage::Account->PlayerId(); }
std::string GameServerHost::AuthToken() { return Storage::Account->AuthToken(); }
void GameServerHost::StartGameWatch(TimeSpan receivedAt, int64_t extraMs) {
    Storage::GameSessionData->StartGameWatch(receivedAt, extraMs);
}

// This switch sends GameServerModule::Connect to TCP at once, whereas ForceTcpConnection counts
// there only while the last UDP probe has failed.
bool GameServerHost::TesterForcesTcp() { return Game::NetworkConfig::Instance().ForceTcpFallback; }
bool GameServerHost::ForceTcpConnection() { return Storage::GameSettings->ForceTcpConnection(); }
void GameServerHost::SetForceTcpConnection(bool force) { Storage::GameSettings->SetForceTcpConnection(force); }
bool GameServerHost::LastUdpProbeSuccessful() { return Storage::GameSettings->LastUdpProbeSuccessful; }
// Storing true lets the next Connect try UDP again, even if ForceTcpConnection is still set.
void GameServerHost::SetLastUdpProbeSuccessful(bool successful) {
    Storage::GameSettings->LastUdpProbeSuccessful = successful;
}
int GameServerHost::LastGameAddedRTT() { return Storage::NetworkStatus->LastGameAddedRTT; }
// Written at each Connect with half the old value, and during a race whenever the server asks for
// more.
void GameServerHost::SetLastGameAddedRTT(int rtt) { Storage::NetworkStatus->LastGameAddedRTT.Set(rtt); }

bool GameServerHost::AllowRTTPadding() { return Game::QelmRemoteConfig::AllowRTTPadding(); }
const Game::LagAmount* GameServerHost::SimulatedLag() {
    const auto& config = Game::NetworkConfig::Instance();
    // Null is how Connect learns that it should build the plain UDP client instead of the lagging
    // one. Otherwise the pointer leads to a member of the configuration, so the caller owns
    // nothing.
    return config.FakeLag ? &config.GameServerLag : nullptr;
}

Game::ServerPorts GameServerHost::Ports() { return Game::NetworkConfig::Instance().Ports; }
std::string GameServerHost::DefaultEchoHost() { return Game::NetworkConfig::Instance().DefaultEchoHost; }
std::vector<std::pair<std::string, std::string>> GameServerHost::GetEchoUrls() {
    return Game::Config::ClientSettings().GetEchoUrls();
}
int GameServerHost::EchoRttNumberOfSamples() { return Game::Config::ClientSettings().EchoRttNumberOfSamples; }
int GameServerHost::PreferredRegionRttThreshold() { return Game::GameSettings::PreferredRegionRttThreshold(); }
void GameServerHost::ResetPreferredRegion() { Storage::GameSettings->ResetPreferredRegion(); }
void GameServerHost::TrySetPreferredRegion(const std::string& region, int rtt) {
    Storage::GameSettings->TrySetPreferredRegion(region, rtt);
}
std::string GameServerHost::PreferredRegion() { return Storage::GameSettings->PreferredRegion(); }
int GameServerHost::PreferredRegionRtt() { return Storage::GameSettings->PreferredRegionRtt(); }

}  // namespace Vantrell::Qelm::Network
