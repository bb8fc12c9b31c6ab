/*
 * Checks that an AnimalState survives the way through bits and through JSON, and that its lists
 * may be shorter than the places they stand for. An outfit is a plain list whose index gives the
 * kind of item, with 0 for nothing, so reading past its end has to give 0 as well. Random animals
 * are drawn through a Chance, which the tests replace by one with a known outcome.
 */
#include "simulation/player_data/animal_state.h"

#include <gmock/gmock.h>

#include "foundation/json/read_json.h"
#include "foundation/json/write_json.h"

namespace Vantrell::Qelm {

namespace {

using testing::ElementsAre;

TEST(AnimalState, ComesBackFromItsBits) {
    AnimalState state;
    state.id = 1003;
    state.level = 7;
    state.rank = 2;
    state.swappablePowerup = -1;
    state.outfit = {2001, 3002, 0, 0, 6001};
    NOX::NOXBitStream stream;
    state.Encode(stream);
    // Each number takes 32 bits. This outfit has five entries and the default one seven, so a
    // default state takes two numbers more, 22 instead of 20.
    EXPECT_EQ(stream.GetBitIndex(), 20 * 32);
    stream.Reset();
    EXPECT_EQ(AnimalState::Decode(stream), state);

    stream.Reset();
    AnimalState().Encode(stream);
    EXPECT_EQ(stream.GetBitIndex(), 22 * 32);
}

TEST(AnimalState, EndsAtOnceWhereAListIsLongerThanItsMessage) {
    NOX::NOXBitStream stream;
    // The last number is read as the length of a list, two billion entries of which none follows.
    // Decoding has to stop with the stream's error when the bits run out.
    for (const int value : {1000, 1, 0, 0, 2000000000}) stream.WriteInt32(value);
    stream.Reset();
    EXPECT_THROW(AnimalState::Decode(stream), NOX::BitStreamError);
}

TEST(AnimalState, ReplacesItsListsByThoseOfAMessage) {
    const auto state = ReadJson<AnimalState>(R"({"id":1002,"outfit":[2001,3002],"powerupLoadout":[7003]})", "test");
    // The default lists are longer, so entries that were added to them or written over their start
    // would show up here.
    EXPECT_THAT(state.outfit, ElementsAre(2001, 3002));
    EXPECT_THAT(state.powerupLoadout, ElementsAre(7003));
    EXPECT_EQ(ReadJson<AnimalState>(WriteJson(state), "test"), state);
}

TEST(AnimalState, WearsNothingWhereItsOutfitEnds) {
    AnimalState state;
    state.outfit = {2001};
    state.powerupLoadout = {7003};
    EXPECT_EQ(state.Skin(), 2001);
    EXPECT_EQ(state.Head(), 0);
    EXPECT_EQ(state.WinAnimation(), 0);
    EXPECT_EQ(state.powerupLoadout.Special(), 0);
    EXPECT_EQ(state.powerupLoadout.GetSelectedPowerupForCategory(PowerupCategory::None), 0);

    state.SetOutfitItem(OutfitIndex::Eyewear, 4001);
    // Eyewear has index 2, so the skipped place at index 1 is filled with 0. EnsureOutfitSize then
    // fills up to seven places.
    EXPECT_THAT(state.outfit, ElementsAre(2001, 0, 4001));
    state.EnsureOutfitSize();
    EXPECT_THAT(state.outfit, ElementsAre(2001, 0, 4001, 0, 0, 0, 0));

    std::set<int> items;
    state.AddOutfitToSet(items);
    // Empty places don't get into the set. 1000 does, although it isn't part of the outfit.
    EXPECT_THAT(items, ElementsAre(1000, 2001, 4001));
}

TEST(AnimalState, IsDressedByASeasonPass) {
    const AnimalState state(IntroPopupOutfit{.SkinId = 2004, .WinAnimationId = 37001});
    EXPECT_EQ(state.id, 1000);
    EXPECT_THAT(state.outfit, ElementsAre(2004, 0, 0, 0, 0, 0, 37001));
}

// Always draws the highest number, or always the lowest.
struct OneSidedChance : Chance {
    explicit OneSidedChance(bool high) : high(high) {}
    int Next(int count) override { return high ? count - 1 : 0; }
    bool high;
};

TEST(AnimalState, IsRandomAmongTheGivenAnimals) {
    OneSidedChance high(true), low(false);
    const std::vector animals{1001, 1005}, specials{7500, 7501};
    AnimalState state = AnimalState::GenerateRandom(animals, 10, specials, high);
    EXPECT_EQ(state.id, 1005);
    EXPECT_EQ(state.level, 10);
    EXPECT_EQ(state.powerupLoadout.Special(), 7501);

    state = AnimalState::GenerateRandom(animals, 10, specials, low);
    EXPECT_EQ(state.id, 1001);
    EXPECT_EQ(state.level, 1);
    // The lowest draw means no special at all, even though two are on offer.
    EXPECT_EQ(state.powerupLoadout.Special(), 0);

    // Without animals to choose from the result is the default state, not an error.
    EXPECT_EQ(AnimalState::GenerateRandom({}, 10, specials, high), AnimalState());
}

TEST(ItemIdIndices, TellTheKindOfAProduct) {
    // Numbers below 1000 are grouped by hundreds, so 150 belongs to 100. Larger ones are grouped
    // by thousands, so 7403 belongs to 7000.
    EXPECT_EQ(ItemIdIndices::GetCategoryCode(150), 100);
    EXPECT_EQ(ItemIdIndices::GetCategoryCode(999), 900);
    EXPECT_EQ(ItemIdIndices::GetCategoryCode(7403), 7000);
    EXPECT_EQ(ItemIdIndices::ToCategoryName(7403), "Powerups");
    EXPECT_EQ(ItemIdIndices::ToCategoryName(10005), "Misc");
    EXPECT_EQ(ItemIdIndices::GetAnimalExperienceProductId(1003), 8003);
}

}  // namespace

}  // namespace Vantrell::Qelm
