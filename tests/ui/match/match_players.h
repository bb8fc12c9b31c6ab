// A player at the main menu with a party, rivals and maps, all made up.
#pragma once

#include "../menu/menu_players.h"
#include "foundation/time/clock.h"
#include "model/account/game_settings.h"
#include "model/items/animals.h"
#include "model/messages/matchmaking.h"
#include "model/season/game_mode_storage.h"
#include "model/season/map_pool_status.h"
#include "ui/match/modes/game_modes.h"

namespace Vantrell::Game {

// The way to a race server that never answers.
class SilentRaceServer : public Socket::InstantSockets {
public:
    // Makes the server at the first call and hands out the same one after that.
    static SilentRaceServer& Instance() {
        auto& server = InWorld<std::optional<SilentRaceServer>>();
        return server ? *server : server.emplace();
    }

private:
    // Drops whatever the game sends, which is what leaves the race without an answer.
    void OnFrame(int, std::string) override {}
    Use<Socket::Sockets> _use{*this};
};

// The two equal keys mean that the current maps are claimed already; OfferNewMaps changes one of
// them to offer them anew. The time left is 5 hours and 20 minutes.
inline MapPool PoolOf(Qelm::GameMode mode, std::vector<MapPoolGroup> groups) {
    return {mode, "today", "today", 5 * 3600 + 1200, std::move(groups)};
}

// With duos, and with maps for all modes.
inline FakeServers& SignInRacer(TestGame& game, Qelm::GameMode mode = Qelm::GameMode::QuickPlay) {
    using enum Qelm::GameMode;
    FakeServers& server = SignInRegular(game);
    // Called for its effect alone: the server has to exist before a match sends the game to it.
    SilentRaceServer::Instance();
    ConnectMatchToModel(game.Hooks);
    Storage::Animals->GetCurrent() = AnimalWith(1000, 4, 3, 132);
    Storage::Account->HasUnlocked2v2 = true;
    Storage::FeatureFlags = Storage::FeatureFlag::ElitesGameMode;
    Storage::MapPoolStatus->SetCurrentMapPools({PoolOf(QuickPlay, {{2}, {4}}), PoolOf(TwoVsTwo, {{1}, {5}}),
                                                PoolOf(Elites, {{3}}), PoolOf(CustomGame, {{3}, {6}})});
    // The time is in milliseconds, so the week ends three days from now.
    Storage::GameModeStorage->ElitesCycleTimeData.ElitesCycleEndTime = UnixNow() + 3 * 86'400'000;
    // Comes after duos were unlocked, because the settings refuse that mode while it is locked.
    Storage::GameSettings->SetGameMode(mode);
    return server;
}

inline void BecomeElite() {
    // Replaces the animal given at sign-in, so this has to run after SignInRacer.
    Storage::Animals->GetCurrent() = AnimalWith(1000, 10, 10, 1240);
    const int64_t now = UnixNow();
    GameModeStorage& elites = *Storage::GameModeStorage;
    elites.ElitesPlayerCycleState = {5, 5, 320};
    // The window opened a second ago and stays open for 5000 more, well beyond the length of a
    // test.
    elites.ElitesPlayWindow = {now - 1000, now + 5'000'000, now};
    elites.ElitesPlayWindow.SetReceivedTime();
}

// Their names are their ids too.
inline std::vector<MatchPlayer> Rivals() {
    const ClanState acorns{"c1", "Mighty Acorns", Emblem({0, 10, 1, 6, 11, 1, 3, 5})};
    const ClanState moons{"c2", "Night Shift", Emblem({3, 11, 0, 7, 10, 2, 1, 8})};
    // The second rival has no clan, which covers nameplates without one.
    return {{"Bramble", "Bramble", acorns, 12, 10003, AnimalWith(1001, 5, 3, 180)},
            {"dot", "dot", {}, 7, 10005, AnimalWith(1002, 3, 2, 96)},
            {"Clementine", "Clementine", moons, 31, 10008, AnimalWith(1004, 6, 4, 240)}};
}

inline PartyModule::Card CardOfRival(int index, bool isReady = false) {
    // A copy, as the list is gone at the end of this line. The index goes from 0 to 2 and is not
    // checked.
    const MatchPlayer rival = Rivals()[index];
    PartyModule::Card card = FakeServers::CardOf(rival.playerId, rival.username);
    *card.mutable_animalstate() = Utils::Extensions::ToProtoState(rival.state);
    card.set_icon(rival.icon);
    card.set_readytoplay(isReady);
    // Without a clan the field stays unset.
    if (rival.ClanState) card.set_clanname(rival.ClanState->Name);
    return card;
}

inline PartyModule::Card OwnCard() { return FakeServers::CardOf(FakeServers::PlayerId, "Tansy"); }

inline MatchTicket TicketWith(TicketStatus status) {
    // Takes the mode from the settings, so the mode has to be chosen before the ticket is made.
    MatchTicket ticket{"t1", {FakeServers::PlayerId}, Storage::GameSettings->GameMode(), status};
    // A ticket in any other state carries no match.
    if (status != TicketStatus::MatchFound) return ticket;
    ticket.match = {"m1", {"race.test", 9991}, Rivals(), ticket.gameMode};
    // The player joins the three rivals at the front, which makes four in the match.
    ticket.match->matchPlayers.insert(ticket.match->matchPlayers.begin(), {FakeServers::PlayerId, "Tansy"});
    return ticket;
}

inline FakeServers& OpenLobby(TestGame& game, std::vector<PartyModule::Card> party = {},
                              Qelm::GameMode mode = Qelm::GameMode::QuickPlay) {
    FakeServers& server = SignInRacer(game);
    // An empty list means no party at all, not a party without members.
    if (!party.empty()) server.PutInParty(std::move(party));
    Storage::GameSettings->SetGameMode(mode);
    if (mode == Qelm::GameMode::Elites) BecomeElite();
    // Comes last, so the menu opens with the party, mode and animal already in place.
    OpenMenu(game);
    return server;
}

inline void OfferNewMaps() {
    std::vector<MapPool> pools = Storage::MapPoolStatus->GetCurrentMapPools();
    for (MapPool& pool : pools) {
        // Custom games are left out, so their maps stay claimed.
        if (pool.GameMode != Qelm::GameMode::CustomGame) pool.LastClaimedCycleKey = "yesterday";
    }
    // The loop has changed a copy, which has no effect until it is stored.
    Storage::MapPoolStatus->SetCurrentMapPools(pools);
}

// From the open menu until the ticket is asked for.
inline void BeginSearch(TestGame& game, FakeServers& server) {
    game.Tap("PlayButton");
    // The search for elites takes about two seconds longer to ask for its ticket, and answering
    // needs the request to be there.
    game.RunFor(Storage::GameSettings->GameMode() == Qelm::GameMode::Elites ? 2.3 : 0.2);
    // Uses the same ticket id as TicketWith, so the reports that follow belong to this search.
    server.Answer<CreateMatchTicketRequest>(CreateMatchTicketResponse{{"t1"}});
}

// Until the screen has acted on it.
inline void ReportTicket(TestGame& game, FakeServers& server, MatchTicket ticket) {
    // Needs a search that is asking for its ticket, so BeginSearch comes first.
    server.Answer<GetMatchTicketStatusRequest>(GetMatchTicketStatusResponse{std::move(ticket)});
    game.RunFor(1.2);
}

}  // namespace Vantrell::Game
