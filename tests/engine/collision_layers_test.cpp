/*
 * Pins the numeric values and printed names of layers and masks, and how the bit helpers treat
 * positions beyond 31.
 */
#include "engine/physics/collision_layers.h"

#include <gtest/gtest.h>

namespace Vantrell::NOX::NOXLayer {

namespace {

TEST(NOXLayer, HasTheMasksThatTheServerHas) {
    // A mask is a sum of bits: 65794 is 65536 + 256 + 2, and 22 is 16 + 4 + 2. Two of the
    // constants have no name of their own and print as a number.
    const struct {
        int mask;
        int value;
        const char* name;
    } cases[] = {
        {HitNothing, 0, "HitNothing"},
        {HitPlayer, 4, "HitPlayer"},
        {HitTerrain, 2, "HitTerrain"},
        {HitPlayerPowerups, 20, "UnknownMask: 20"},
        {PlayerHitMask, 65794, "PlayerHitMask"},
        {PowerupHitMask, 65810, "PowerupHitMask"},
        {PowerupNoCloudsHitMask, 278, "PowerupNoCloudsHitMask"},
        {PowerupSensorHitMask, 6, "PowerupSensorHitMask"},
        {TerrainHitMask, 22, "TerrainHitMask"},
        {PowerupBoxHitMask, 5, "UnknownMask: 5"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(c.mask, c.value) << c.name;
        EXPECT_EQ(LayerMaskName(c.mask), c.name);
    }
    EXPECT_EQ(LayerName(PlayerSlideLayer), "PlayerSlideLayer");
    EXPECT_EQ(LayerName(3), "Unknown: 3");
}

TEST(NOXLayer, CountsBitsModulo32) {
    // 33 counts as bit 1, so the result is 1 + 2.
    EXPECT_EQ(CreateMask({CollisionBitIndecies::PlayerSlideBitIndex, 33}), 3);
    EXPECT_EQ(SetBitFlagFalse(SetBitFlagTrue(0, 31), 63), 0);
    // The first digit is bit 32, which counts as bit 0 of -2 and is therefore 0.
    EXPECT_EQ(ToBin(-2, 33), "011111111111111111111111111111110");
    EXPECT_EQ(ToBin(5, 4), "0101");
}

}  // namespace

}  // namespace Vantrell::NOX::NOXLayer
