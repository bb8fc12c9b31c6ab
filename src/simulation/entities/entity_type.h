// The kinds of entities. They travel in 13 bits and lie in configuration files, so the numbers are fixed.
#pragma once

namespace Vantrell::Qelm::EntityType {

inline constexpr int Unknown = 0;
inline constexpr int Player = 1;  // bots too
inline constexpr int Terrain = 2;
inline constexpr int Gameplay = 3;
inline constexpr int PowerupBox = 4;
inline constexpr int Bot = 5;  // no entity has it

// Powerups, abilities and passives; powerup_catalogue.h lists them.
inline constexpr int POWERUPS = 7000;
inline constexpr int LAST_POWERUP = 7999;

constexpr bool IsPowerupType(int type) { return type >= POWERUPS && type <= LAST_POWERUP; }
// The two ends of the range are only markers.
constexpr bool IsSpatialPowerupType(int type) { return type > POWERUPS && type < LAST_POWERUP; }

}  // namespace Vantrell::Qelm::EntityType
