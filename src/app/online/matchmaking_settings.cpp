/*
 * Gathers who searches and in which mode, and turns that into the request for a matchmaking
 * ticket.
 */
#include "app/online/matchmaking_settings.h"

#include "app/party/party_module.h"
#include "model/account/game_settings.h"
#include "model/account/player_account.h"
#include "model/storage.h"

namespace Vantrell::Game {

MatchmakingSettings MatchmakingSettings::CreateSolo(Qelm::GameMode gameMode) {
    return {gameMode, {Storage::Account->PlayerId()}};
}

// Falls back to the player alone when there is no party, so the list of players isn't left empty
// by a party that has ended.
MatchmakingSettings MatchmakingSettings::CreateParty(Qelm::GameMode gameMode) {
    const Party* party = PartyModule::TryGetParty();
    return party ? MatchmakingSettings{gameMode, party->GetPlayerIds()} : CreateSolo(gameMode);
}

CreateTicketRequest MatchmakingSettings::ToTicketRequest() const {
    // An empty region means that none is preferred, and it is sent as a missing value instead of
    // an empty text.
    const std::string region = Storage::GameSettings->GetMatchmakingRegion();
    return {.playerIds = playerIds,
            .gameMode = gameMode,
            .customGameMapId = customGameMap,
            .customGameBots = customGameBots,
            .preferredRegion = region.empty() ? std::nullopt : std::optional(region),
            .developerOptions = Storage::GameSettings->MatchmakingDeveloperOptions};
}

}  // namespace Vantrell::Game
