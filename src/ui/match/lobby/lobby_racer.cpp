/*
 * Turns three descriptions of a racer, the local player's own storage, a party card and a match
 * player, into one LobbyRacer value. A party card of the local player is answered by Self, so that
 * storage speaks for them. The match route makes no such check, so its callers have to deal with
 * the local player themselves.
 */
#include "ui/match/lobby/lobby_racer.h"

#include "app/party/party_module.h"
#include "model/account/player_account.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/items/outfit.h"
#include "model/social/clans.h"
#include "model/storage.h"

namespace Vantrell::Game {

namespace {

// Without a clan the name stays empty and the emblem unset, which keeps the banner hidden.
LobbyRacer InClan(LobbyRacer racer, const std::optional<ClanState>& clan) {
    if (!clan) return racer;
    racer.ClanName = clan->Name;
    racer.Emblem = clan->Emblem;
    return racer;
}

}  // namespace

LobbyRacer LobbyRacer::Self() {
    const PlayerAccount& me = *Storage::Account;
    const Party* party = PartyModule::TryGetParty();
    // No party, or a party without the player's card, counts as not ready.
    const Party::Player* card = party ? party->GetPlayer(me.PlayerId()) : nullptr;
    return InClan({.PlayerId = me.PlayerId(),
                   .Username = me.Username(),
                   .UsernameCode = me.UsernameCode(),
                   .Icon = Storage::Inventory->Icons.ActiveIcon(),
                   .Animal = Storage::Animals->GetCurrent(),
                   .IsReady = card && card->readytoplay()},
                  Storage::Clan->State);
}

LobbyRacer LobbyRacer::Of(const Party::Player& card) {
    if (card.playerid() == Storage::Account->PlayerId()) return Self();
    // An empty badge means no emblem at all, not an emblem made of nothing.
    const std::vector<int> badge(card.clanbadge().begin(), card.clanbadge().end());
    return {.PlayerId = card.playerid(),
            .Username = card.username(),
            .UsernameCode = card.usernamecode(),
            .Icon = card.icon(),
            .Animal = Utils::Extensions::FromProtoState(card.animalstate()),
            .ClanName = card.clanname(),
            .Emblem = badge.empty() ? std::nullopt : std::optional(Game::Emblem(badge)),
            .IsReady = card.readytoplay()};
}

LobbyRacer LobbyRacer::Of(const MatchPlayer& player) {
    // These values go by position, so they depend on the order of LobbyRacer's fields. IsReady
    // keeps its false.
    return InClan({player.playerId, player.username, player.usernameCode, player.icon, player.state}, player.ClanState);
}

}  // namespace Vantrell::Game
