#include "model/social/party.h"

#include <algorithm>

#include "model/account/player_account.h"
#include "model/hooks.h"
#include "model/social/foreign_name.h"
#include "model/storage.h"

namespace Vantrell::Game {

namespace {

void CleanNames(Party::Player& player) {
    player.set_username(WithoutTags(player.username()));
    player.set_clanname(WithoutTags(player.clanname()));
}

}  // namespace

Party::Party(std::string address, std::string partyId, std::vector<Player> players, Qelm::GameMode gameMode)
    : PartyServerAddress(std::move(address)),
      PartyId(std::move(partyId)),
      GameMode(gameMode),
      Players(std::move(players)) {
    Players.ForEach(CleanNames);
}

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

void Party::AddPlayer(Player player) {
    CleanNames(player);
    Players.Add(std::move(player));
}

bool Party::ChangePlayer(std::string_view playerId, const std::function<void(Player&)>& change) {
    const Player* member = GetPlayer(playerId);
    if (!member) return false;
    Players.ForEach([&](Player& player) {
        if (&player != member) return;
        change(player);
        CleanNames(player);
    });
    return true;
}

bool ChangeOwnLobbyCard(const std::function<void(Party::Player&)>& change) {
    Party* party = Current<Hooks>().CurrentParty();
    const std::string& playerId = Storage::Account->PlayerId();
    if (!party || !party->ChangePlayer(playerId, change)) return false;
    Current<Hooks>().SendLobbyState(*party->GetPlayer(playerId));
    return true;
}

}  // namespace Vantrell::Game
