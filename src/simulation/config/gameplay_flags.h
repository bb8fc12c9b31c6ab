// Sets of flags that configuration files name and that behaviours ask about.
#pragma once

#include <array>
#include <concepts>
#include <utility>

namespace Vantrell::Qelm {

// What entities tell about themselves while the race runs.
enum class GameplayEvents {
    // Apart from None, each value is a single bit, so a set is the sum of its members: Death |
    // Jump is 1 + 8 = 9. A new event needs a bit that is still free.
    None = 0,
    Death = 1,
    Finish = 2,
    Force = 4,
    Jump = 8,
    Pickup = 16,
    Slam = 32,
    TerrainContact = 64,
    UseAction = 128,
    Jelly = 256,
    Mushroom = 512,
    SpeedPad = 1024,
    OnKill = 2048,
    Slammed = 4096,
    Respawn = 8192,
    OnHit = 16384,
    Slide = 32768,
    OnBlock = 65536,
    OnTarget = 131072,
};

// The sides on which something touches the terrain.
enum class TerrainContacts { None = 0, Front = 1, Behind = 2, Above = 4, Below = 8, All = -1 };

// Whom a runner's effect includes. Friends exist in TwoVsTwo only.
enum class EntityFilters { None = 0, Enemy = 1, Friendly = 2, Owner = 4, Powerups = 8 };

// Invulnerable includes a shield.
enum class PlayerConditions { None = 0, Dead = 1, Finished = 2, Invulnerable = 4, Stealth = 8, All = -1 };

// Who gets a status effect, seen from the entity that hands it out.
enum class Targets { None = 0, Self = 1, Owner = 2, Target = 4 };

// The unnamed argument only selects the overload by its type, and its value is ignored. The array
// takes its length from the pairs, so an enumerator without a pair here still compiles but has no
// name in the list.
constexpr auto DeclaredNames(GameplayEvents) {
    using enum GameplayEvents;
    return std::array{std::pair{None, "None"},           std::pair{Death, "Death"},
                      std::pair{Finish, "Finish"},       std::pair{Force, "Force"},
                      std::pair{Jump, "Jump"},           std::pair{Pickup, "Pickup"},
                      std::pair{Slam, "Slam"},           std::pair{TerrainContact, "TerrainContact"},
                      std::pair{UseAction, "UseAction"}, std::pair{Jelly, "Jelly"},
                      std::pair{Mushroom, "Mushroom"},   std::pair{SpeedPad, "SpeedPad"},
                      std::pair{OnKill, "OnKill"},       std::pair{Slammed, "Slammed"},
                      std::pair{Respawn, "Respawn"},     std::pair{OnHit, "OnHit"},
                      std::pair{Slide, "Slide"},         std::pair{OnBlock, "OnBlock"},
                      std::pair{OnTarget, "OnTarget"}};
}

constexpr auto DeclaredNames(TerrainContacts) {
    using enum TerrainContacts;
    // All is listed beside the single sides. Its value -1 has every bit set, so it isn't equal to
    // the four sides together, which make 15.
    return std::array{std::pair{None, "None"},   std::pair{Front, "Front"}, std::pair{Behind, "Behind"},
                      std::pair{Above, "Above"}, std::pair{Below, "Below"}, std::pair{All, "All"}};
}

constexpr auto DeclaredNames(EntityFilters) {
    using enum EntityFilters;
    return std::array{std::pair{None, "None"}, std::pair{Enemy, "Enemy"}, std::pair{Friendly, "Friendly"},
                      std::pair{Owner, "Owner"}, std::pair{Powerups, "Powerups"}};
}

constexpr auto DeclaredNames(PlayerConditions) {
    using enum PlayerConditions;
    return std::array{std::pair{None, "None"},         std::pair{Dead, "Dead"},
                      std::pair{Finished, "Finished"}, std::pair{Invulnerable, "Invulnerable"},
                      std::pair{Stealth, "Stealth"},   std::pair{All, "All"}};
}

constexpr auto DeclaredNames(Targets) {
    using enum Targets;
    return std::array{std::pair{None, "None"}, std::pair{Self, "Self"}, std::pair{Owner, "Owner"},
                      std::pair{Target, "Target"}};
}

// Keeps the operators below away from other types in this namespace. A new set of flags must be
// added here before it can be combined or asked about.
template <class T>
concept GameplayFlags = std::same_as<T, GameplayEvents> || std::same_as<T, TerrainContacts> ||
    std::same_as<T, EntityFilters> || std::same_as<T, PlayerConditions> || std::same_as<T, Targets>;

template <GameplayFlags Flags>
constexpr Flags operator|(Flags a, Flags b) {
    // An enum class has no bit operators of its own, hence the way through int. The result may be
    // a value without an enumerator, such as 9 for Death | Jump, which is valid because the
    // underlying type is int.
    return static_cast<Flags>(static_cast<int>(a) | static_cast<int>(b));
}
template <GameplayFlags Flags>
constexpr Flags operator&(Flags a, Flags b) {
    return static_cast<Flags>(static_cast<int>(a) & static_cast<int>(b));
}
// One shared flag is enough: 9 (Death, Jump) and 40 (Jump, Slam) share 8, so the answer is true.
// When either side is None it is false.
template <GameplayFlags Flags>
constexpr bool HasAny(Flags set, Flags of) {
    return (set & of) != Flags::None;
}
// Every flag of the second set must be in the first: 9 & 40 is 8, not 40, so the answer is false.
// Asking for None is true for any set.
template <GameplayFlags Flags>
constexpr bool HasAll(Flags set, Flags of) {
    return (set & of) == of;
}

}  // namespace Vantrell::Qelm
