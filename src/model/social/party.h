// The party that the player is in, as its server describes it. The first player leads.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "foundation/collections/callback_list.h"
#include "protocol/PartyNetworking.pb.h"
#include "simulation/config/game_mode.h"

namespace Vantrell::Game {

namespace PartyServer = Qelm::Network::PartyServer;

struct CustomGameSettings {
    int CustomMapId = -1;  // none is chosen
    bool BotsEnabled = false;
    bool AllowPowerUps = true;
};

class Party {
public:
    using Player = PartyServer::PlayerLobbyState;

    Party(std::string address, std::string partyId, std::vector<Player> players, Qelm::GameMode gameMode)
        : PartyServerAddress(std::move(address)),
          PartyId(std::move(partyId)),
          GameMode(gameMode),
          Players(std::move(players)) {}

    int Count() const { return Players.Count(); }
    int GetPlayerIndex(std::string_view playerId) const;  // -1 for who isn't a member
    const Player* GetPlayer(std::string_view playerId) const;
    std::vector<std::string> GetPlayerIds() const;
    bool IsLeader(std::string_view playerId) const { return GetPlayerIndex(playerId) == 0; }

    // Changes a member's card and tells who follows the players. False for who isn't a member.
    bool ChangePlayer(std::string_view playerId, auto&& change) {
        const int index = GetPlayerIndex(playerId);
        if (index < 0) return false;
        int position = 0;
        Players.ForEach([&](Player& player) {
            if (position++ == index) change(player);
        });
        return true;
    }
    bool RemovePlayer(std::string_view playerId) {
        return Players.Remove([&](const Player& player) { return player.playerid() == playerId; });
    }

    void ToggleBotsEnabled() { CustomGameSettings.BotsEnabled = !CustomGameSettings.BotsEnabled; }
    void SetCustomGameMap(int mapId) { CustomGameSettings.CustomMapId = mapId; }

    std::string PartyServerAddress;
    std::string PartyId;
    Game::CustomGameSettings CustomGameSettings;
    Qelm::GameMode GameMode;
    Utils::CallbackList<Player> Players;  // in the party's order
};

}  // namespace Vantrell::Game
