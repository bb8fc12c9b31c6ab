// Layers and masks of colliders: 32 bits. Two colliders meet when the mask of one holds the layer of the other.
#pragma once

#include <initializer_list>
#include <string>

namespace Vantrell::NOX {

// Bit positions. They count modulo 32, so PlayerSlideBitIndex stands for bit 0.
namespace CollisionBitIndecies {
constexpr int TerrainBitIndex = 1;
constexpr int PlayerBitIndex = 2;
constexpr int PowerUpBitIndex = 4;
constexpr int GameplayBitIndex = 8;
constexpr int CloudsBitIndex = 16;
constexpr int PlayerSlideBitIndex = 32;
}  // namespace CollisionBitIndecies

namespace NOXLayer {

// The shift is unsigned so that index 31 can reach the sign bit, and the mask keeps index 32 from
// being an undefined shift.
constexpr int Bit(int index) { return static_cast<int>(1u << (index & 31)); }
// Takes bit positions, not layers: CreateMask({1, 4}) gives 2 | 16 = 18, while passing
// TerrainLayer, whose value is 2, would set the player's bit. An empty list gives 0.
constexpr int CreateMask(std::initializer_list<int> bitIndices) {
    int mask = 0;
    for (int index : bitIndices) mask |= Bit(index);
    return mask;
}
constexpr int CombineMask(int a, int b) { return a | b; }
// One common bit is enough, and the order of the arguments doesn't matter. HitNothing meets
// nothing.
constexpr bool CheckCollisionBetween(int a, int b) { return (a & b) != 0; }
// The setters return the new value and leave the argument as it was, so the caller has to store
// the result.
constexpr int SetBitFlagTrue(int value, int index) { return value | Bit(index); }
constexpr int SetBitFlagFalse(int value, int index) { return value & ~Bit(index); }
constexpr bool IsBitFlagTrue(int value, int index) { return (value & Bit(index)) != 0; }

constexpr int TerrainLayer = Bit(CollisionBitIndecies::TerrainBitIndex);
constexpr int CloudLayer = Bit(CollisionBitIndecies::CloudsBitIndex);
constexpr int PlayerLayer = Bit(CollisionBitIndecies::PlayerBitIndex);
constexpr int PlayerSlideLayer = Bit(CollisionBitIndecies::PlayerSlideBitIndex);
constexpr int PowerUpLayer = Bit(CollisionBitIndecies::PowerUpBitIndex);
constexpr int GameplayLayer = Bit(CollisionBitIndecies::GameplayBitIndex);

constexpr int HitNothing = 0;
constexpr int HitPlayer = PlayerLayer;
constexpr int HitTerrain = TerrainLayer;
constexpr int HitPlayerPowerups = PlayerLayer | PowerUpLayer;
constexpr int PlayerHitMask = TerrainLayer | CloudLayer | GameplayLayer;
constexpr int PowerupHitMask = TerrainLayer | CloudLayer | GameplayLayer | PowerUpLayer;
// Differs from PowerupHitMask in two bits, not one: CloudLayer is gone and PlayerLayer is added.
constexpr int PowerupNoCloudsHitMask = PlayerLayer | TerrainLayer | GameplayLayer | PowerUpLayer;
constexpr int PowerupSensorHitMask = TerrainLayer | PlayerLayer;
constexpr int TerrainHitMask = TerrainLayer | PlayerLayer | PowerUpLayer;
constexpr int PowerupBoxHitMask = PlayerLayer | PlayerSlideLayer;

// For messages.
std::string ToBin(int value, int length);
std::string LayerName(int layer);
std::string LayerMaskName(int mask);

}  // namespace NOXLayer

}  // namespace Vantrell::NOX
