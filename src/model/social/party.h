// The party that the player is in, as its server describes it. The first player leads.
#pragma once

#include <functional>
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

struct PartyServerTarget {
    std::string Address;
    int Port = 0;
    std::string PartyId;
};

class Party {
public:
    using Player = PartyServer::PlayerLobbyState;

    // Names lose their rich-text tags as they come in: here, in AddPlayer and in ChangePlayer.
    Party(std::string address, std::string partyId, std::vector<Player> players, Qelm::GameMode gameMode);

    auto begin() const { return Players.begin(); }
    auto end() const { return Players.end(); }
    int Count() const { return Players.Count(); }
    int GetPlayerIndex(std::string_view playerId) const;  // -1 for who isn't a member
    const Player* GetPlayer(std::string_view playerId) const;
    std::vector<std::string> GetPlayerIds() const;
    bool IsLeader(std::string_view playerId) const { return GetPlayerIndex(playerId) == 0; }

    void AddPlayer(Player player);
    // Changes a member's card and tells who follows the players. False for who isn't a member.
    bool ChangePlayer(std::string_view playerId, const std::function<void(Player&)>& change);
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

// Changes the player's own card and sends it to the others. False outside a party.
bool ChangeOwnLobbyCard(const std::function<void(Party::Player&)>& change);

}  // namespace Vantrell::Game
