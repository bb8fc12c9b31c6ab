/*
 * Turns a lobby state from the server into a client session, and checks that an inconsistent lobby
 * gives no session and sends the player to the menu with an error. One sound lobby is built and
 * accepted first. Copies of it, each spoiled in a single way, must then be refused.
 */
#include "net/gameserver/lobby.h"

#include <gmock/gmock.h>

#include "model/account/player_account.h"
#include "net/gameserver/scripted_server.h"
#include "support/fresh_model.h"
#include "support/test_race.h"

namespace Vantrell::Qelm::Network {
namespace {

TEST(Lobby, BecomesARaceOrLeadsToTheMenu) {
    QelmConfig config = ShippedRaceConfig();
    config.SetMap(1, FlatTrack());
    Game::FreshModel model;
    model.Log.Allow({"can't be raced"});
    Game::Storage::Account->SetPlayerId("b");

    Game::Match match;
    GameServer::LobbyState sound;
    sound.set_mapid(1);
    for (const char* id : {"a", "b", "c", "d"}) {
        match.matchPlayers.emplace_back().playerId = id;
        auto& entry = *sound.add_players();
        entry.set_playerid(id);
        // The size already includes the new entry, so identities run from 1 to 4.
        entry.set_identity(sound.players_size());
    }
    // A difficulty setting makes the fourth player a bot. 4 is accepted, while 5 is among the
    // faults below.
    sound.mutable_players(3)->set_difficultysetting(4);

    RecordingHost host;
    const auto session = CreateClientSession(sound, match, 7, config, host);
    // Stops the test here on failure, since the session is dereferenced next.
    ASSERT_TRUE(session);
    EXPECT_EQ(session->GetPlayer(session->LocalPlayerId)->PlayerId, "b");
    EXPECT_TRUE(session->GetAllPlayers()[3]->IsBot);

    using Lobby = GameServer::LobbyState;
    // The faults cover an extra player, a difficulty out of range, doubled and unknown ids, the
    // local player "b" missing, an unknown identity and an unknown map.
    void (*const faults[])(Lobby&) = {[](Lobby& lobby) { lobby.add_players()->set_playerid("a"); },
                                      [](Lobby& lobby) { lobby.mutable_players(3)->set_difficultysetting(5); },
                                      [](Lobby& lobby) { lobby.mutable_players(1)->set_playerid("a"); },
                                      [](Lobby& lobby) { lobby.mutable_players(0)->set_playerid("b"); },
                                      [](Lobby& lobby) { lobby.mutable_players(0)->set_playerid("stranger"); },
                                      [](Lobby& lobby) { lobby.mutable_players(1)->set_identity(77); },
                                      [](Lobby& lobby) { lobby.set_mapid(-1); }};
    for (const auto& fault : faults) {
        // A new copy for each round keeps the faults from adding up and hiding one another.
        Lobby lobby = sound;
        fault(lobby);
        host.Calls.clear();
        // The pointer difference is the index of the fault, which names the failing case.
        EXPECT_FALSE(CreateClientSession(lobby, match, 7, config, host)) << &fault - faults;
        EXPECT_THAT(host.Calls, testing::ElementsAre("menu MISC/ERROR_HEADER PRE_GAME/UNKNOWN_ERROR_BODY"));
    }
}

}  // namespace
}  // namespace Vantrell::Qelm::Network
