#include "model/social/party.h"

#include <algorithm>

namespace Vantrell::Game {

int Party::GetPlayerIndex(std::string_view playerId) const {
    const auto player = std::find_if(Players.begin(), Players.end(),
                                     [&](const Player& player) { return player.playerid() == playerId; });
    return player == Players.end() ? -1 : static_cast<int>(player - Players.begin());
}

const Party::Player* Party::GetPlayer(std::string_view playerId) const {
    const int index = GetPlayerIndex(playerId);
    return index < 0 ? nullptr : &Players[index];
}

std::vector<std::string> Party::GetPlayerIds() const {
    std::vector<std::string> ids;
    for (const Player& player : Players) ids.push_back(player.playerid());
    return ids;
}

}  // namespace Vantrell::Game
