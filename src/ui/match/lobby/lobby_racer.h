// Somebody who stands in the lobby, whether the account, the party or the match tells of them.
#pragma once

#include <optional>
#include <string>

#include "model/match/match.h"
#include "model/social/party.h"

namespace Vantrell::Game {

struct LobbyRacer {
    static LobbyRacer Self();
    static LobbyRacer Of(const Party::Player& card);
    static LobbyRacer Of(const MatchPlayer& player);

    std::string PlayerId, Username;
    int UsernameCode = 0;
    int Icon = 0;
    Qelm::AnimalState Animal;
    std::string ClanName{};
    std::optional<Game::Emblem> Emblem{};
    bool IsReady = false;
};

}  // namespace Vantrell::Game
