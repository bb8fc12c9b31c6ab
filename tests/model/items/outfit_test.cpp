/*
 * Checks how accessories are put into an animal's outfit, a list of ids with a position for each
 * place, how two animals are compared by it, and what of an animal's state comes back from the
 * party message.
 */
#include "model/items/outfit.h"

#include <gmock/gmock.h>

#include "foundation/json/read_json.h"
#include "protocol/PartyNetworking.pb.h"
#include "support/log_capture.h"

namespace Vantrell::Game {

namespace {

using namespace Utils::Extensions;
using Qelm::AnimalState;

TEST(Outfit, EachThingHasItsPlace) {
    LogCapture log;
    AnimalState state;
    for (const int id : {2001, 3001, 4001, 5001, 6001, 1005, 34009}) SetAccessory(state, id);
    SetAccessory(state, AccessoryIndex::WinAnimation, 37001);
    SetAccessory(state, AccessoryIndex::Invalid, 9);
    // The 0 is the place that was never filled. Neither 1005, 34009 nor the 9 under Invalid gets
    // into the list.
    EXPECT_THAT(state.outfit, testing::ElementsAre(2001, 3001, 4001, 5001, 6001, 0, 37001));
    EXPECT_EQ(GetAccessory(state, AccessoryIndex::Animal), 1000);
    EXPECT_EQ(GetAccessory(state, AccessoryIndex::Chest), 5001);
    EXPECT_EQ(log.Lines().size(), 2u);

    AnimalState other = state;
    // A podium effect counts neither as another outfit nor as a reason to build the mesh anew;
    // clearing the outfit does call for a new mesh.
    SetAccessory(other, AccessoryIndex::PodiumEffect, 34001);
    EXPECT_FALSE(HasSameOutfit(state, other) || RequireMeshRebuild(state, &other));
    ClearOutfit(other);
    EXPECT_TRUE(HasSameOutfit(other, {}) && RequireMeshRebuild(state, &other));
}

// Neither card has an outfit to compare, so the id has to make the difference.
TEST(Outfit, AnimalsThatComeWithoutAnOutfitAreStillToldApart) {
    Qelm::Network::PartyServer::AnimalState card;
    card.set_id(1001);
    const AnimalState before = FromProtoState(card);
    EXPECT_TRUE(HasSameOutfit(before, FromProtoState(card)));
    card.set_id(1002);
    EXPECT_FALSE(HasSameOutfit(before, FromProtoState(card)));
}

TEST(Outfit, APartySeesAllButThePowerups) {
    const auto seen = ReadJson<AnimalState>(
        R"({"id": 1003, "level": 4, "trophies": 50, "rank": 2, "powerupSelection": 1, "outfit": [2001, 3001]})",
        "test");
    AnimalState own = seen;
    own.swappablePowerup = 7002;
    own.powerupLoadout = {7003};
    EXPECT_EQ(FromProtoState(ToProtoState(own)), seen);
    EXPECT_EQ(ToProtoState(own).poweruploadout_size(), 0);
}

}  // namespace

}  // namespace Vantrell::Game
