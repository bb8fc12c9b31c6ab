/*
 * Checks how a party keeps its players in order and reports changes, and the exact bytes of a
 * heartbeat sent to the party server.
 */
#include "model/social/party.h"

#include <gmock/gmock.h>

namespace Vantrell::Game {

namespace {

Party::Player Player(std::string id) {
    Party::Player player;
    player.set_playerid(std::move(id));
    return player;
}

TEST(Party, KnowsItsMembersInTheirOrder) {
    Party party("host", "p", {Player("a"), Player("b"), Player("c")}, Qelm::GameMode::TwoVsTwo);
    int changes = 0;
    const auto followed = party.Players.OnChangedEvent.Subscribe([&] { ++changes; });
    // The first player in the list leads, whatever the first constructor argument says.
    EXPECT_TRUE(party.IsLeader("a"));
    EXPECT_TRUE(party.ChangePlayer("b", [](Party::Player& player) { player.set_level(7); }));
    // An unknown id changes nothing and raises no event, so the count below stays at 1.
    EXPECT_FALSE(party.ChangePlayer("x", [](Party::Player&) {}));
    EXPECT_EQ(party.GetPlayer("b")->level(), 7);
    EXPECT_EQ(party.GetPlayer("c")->level(), 0);
    EXPECT_EQ(changes, 1);

    EXPECT_TRUE(party.RemovePlayer("a"));
    EXPECT_FALSE(party.RemovePlayer("a"));
    EXPECT_THAT(party.GetPlayerIds(), testing::ElementsAre("b", "c"));
    // The others move up when a player leaves; an id that is gone gives -1.
    EXPECT_EQ(party.GetPlayerIndex("a"), -1);
}

// The server reads these bytes.
TEST(PartyNetworking, WritesOnlyWhatIsSet) {
    PartyServer::PartyServerMessage heartbeat;
    heartbeat.set_type(PartyServer::HEARTBEAT);
    // In the protobuf format 0x08 stands for field 1 as a varint, and 0x02 is its value. Fields
    // that are not set take no bytes.
    EXPECT_EQ(heartbeat.SerializeAsString(), "\x08\x02");
}

}  // namespace

}  // namespace Vantrell::Game
