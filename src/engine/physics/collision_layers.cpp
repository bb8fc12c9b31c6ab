/*
 * Turns layers and masks into text for messages. Each public lookup hands its own constant table
 * to one shared linear search.
 */
#include "engine/physics/collision_layers.h"

#include <span>

#include "foundation/format.h"

namespace Vantrell::NOX::NOXLayer {

namespace {

struct Name {
    int bits;
    const char* text;
};

constexpr Name layerNames[] = {
    {TerrainLayer, "TerrainLayer"},         {CloudLayer, "CloudLayer"},     {PlayerLayer, "PlayerLayer"},
    {PlayerSlideLayer, "PlayerSlideLayer"}, {PowerUpLayer, "PowerUpLayer"}, {GameplayLayer, "GameplayLayer"},
};

constexpr Name maskNames[] = {
    {HitNothing, "HitNothing"},
    {HitPlayer, "HitPlayer"},
    {HitTerrain, "HitTerrain"},
    {PlayerHitMask, "PlayerHitMask"},
    {PowerupHitMask, "PowerupHitMask"},
    {PowerupNoCloudsHitMask, "PowerupNoCloudsHitMask"},
    {PowerupSensorHitMask, "PowerupSensorHitMask"},
    {TerrainHitMask, "TerrainHitMask"},
};

// Compares whole values, not single bits: a combination without an entry, such as TerrainLayer |
// CloudLayer, gives the prefix followed by the number.
std::string NameOf(int bits, std::span<const Name> names, const char* unknown) {
    for (const Name& name : names)
        if (name.bits == bits) return name.text;
    return unknown + FormatNumber(int64_t{bits});
}

}  // namespace

// The highest bit comes first: ToBin(6, 4) gives "0110". A length of zero or less gives an empty
// string.
std::string ToBin(int value, int length) {
    std::string bits;
    for (int i = length - 1; i >= 0; --i) bits += IsBitFlagTrue(value, i) ? '1' : '0';
    return bits;
}

std::string LayerName(int layer) { return NameOf(layer, layerNames, "Unknown: "); }
std::string LayerMaskName(int mask) { return NameOf(mask, maskNames, "UnknownMask: "); }

}  // namespace Vantrell::NOX::NOXLayer
