/*
 * Describes pictures of powerups in action, each as a name and a function that brings a test game
 * to the moment to be shown. InAction stages a single powerup between the player and a rival, and
 * Brawl stages many at once on a given map. Both build a PowerupRange, use the powerups in order
 * and run a fixed number of frames, so that number decides which moment the picture catches. The
 * list at the end gathers them all under names that begin with Powerups.
 */
#include "support/race/powerup_range.h"
#include "support/screens/previews.h"

namespace Vantrell::Game {
namespace {

// What differs between one picture and the next, with defaults for the usual case. Designated
// initializers must follow the order of these fields, so moving a field breaks the entries that
// name several.
struct Staging {
    // A negative lead puts the player behind, so -9 leaves the rival nine units in front.
    float Lead = 5;  // of the player
    // Decides who uses the powerup; a shield asked for below goes to the player in either case.
    bool IsOwn = false;
    bool IsShielded = false;
    Vector2 Aside{};
    // No value and 0 are different things: with 0 an aim is given, as in the picture of the lasso
    // that catches.
    std::optional<int> Aim{};
};

// Unless it is the player's own, the rival sets it off. The picture is taken so many frames later.
Preview InAction(std::string name, int type, int frames, Staging staging = {}) {
    // Captures copies, because the function runs long after InAction has returned and its
    // parameters are gone.
    const auto open = [=](TestGame& game) {
        const PowerupRange range(game, staging.Lead);
        // The shield comes before the powerup and no frame passes in between, so both start in the
        // same frame and the shield is there before anything can hit.
        if (staging.IsShielded) range.Use(7100, range.Own());
        range.Use(type, staging.IsOwn ? range.Own() : range.Rival(), staging.Aside, staging.Aim);
        game.RunFrames(frames);
    };
    return {"Powerups/" + name, open, 0};
}

// Much at once, against the background of a theme.
Preview Brawl(std::string name, int mapId) {
    // Works in two waves. The slower powerups get 8 frames before the two saws and grenades are
    // thrown, and 5 more pass for all, so the first wave is seen after 13 frames and the second
    // after 5.
    const auto open = [=](TestGame& game) {
        const PowerupRange range(game, 7, mapId);
        range.Use(7200, range.Rival(), {22, 0});
        range.Use(7202, range.Rival(), {32, 4});
        range.Use(7098, range.Rival(), {31, -1});
        range.Use(7400, range.Rival());
        range.Use(7101, range.Own());
        range.Use(7600, range.Rival());
        game.RunFrames(8);
        range.Use(7001, range.Rival());
        range.Use(7002, range.Own());
        game.RunFrames(5);
    };
    return {"Powerups/Brawl/" + name, open, 0};
}

// Stagings shared by many pictures. In the one called ahead it is the rival who is in front,
// because the lead of the player is negative.
constexpr Staging own{.IsOwn = true}, ahead{.Lead = -9}, near{.Lead = 3}, far{.Lead = 8};
// Keeps the default lead of 5 and changes only the offset handed to Use.
constexpr Staging atPlayer{.Aside = {7, 0}};

// The same type often appears twice with other frames or another staging, to show two moments of
// its life: 7400 hangs above its target after 30 frames and comes down by 67. When the timing or
// speed of a powerup changes, its number of frames here has to follow, or the picture shows a
// different moment than its name says.
const Previews powerupPreviews{
    InAction("Thrown/Saw", 7001, 12, own),
    InAction("Thrown/SawHits", 7001, 16),
    InAction("Thrown/SawBlocked", 7001, 18, {.IsShielded = true}),
    InAction("Thrown/SawEnds", 7007, 96, {.Aside = {-36, 0}}),
    InAction("Thrown/MegaSaw", 7004, 14, far),
    InAction("Thrown/SpeedSaw", 7007, 5, far),
    InAction("Thrown/Grenade", 7002, 5, far),
    InAction("Thrown/HoneyPot", 7003, 5, far),
    InAction("Thrown/Bouncer", 7005, 6, far),
    InAction("Thrown/WindBomb", 7006, 5, far),
    InAction("Thrown/Hammer", 7008, 4, far),
    InAction("Thrown/HammerHits", 7008, 12),

    InAction("Areas/Blast", 7099, 4, atPlayer),
    InAction("Areas/BouncerBlast", 7097, 6, atPlayer),
    InAction("Areas/HoverBombBlast", 7299, 2, ahead),
    InAction("Areas/MissileBlast", 7497, 4, atPlayer),
    InAction("Areas/Thunderclap", 7095, 5, ahead),
    InAction("Areas/Gust", 7096, 3, atPlayer),
    InAction("Areas/Honey", 7098, 20, {.Aside = {18, -1}}),
    InAction("Areas/HoneyOnASlope", 7098, 56, {.Aside = {44, 0.5f}}),
    InAction("Areas/SlimeWall", 7496, 20, {.Aside = {19, 0}}),
    InAction("Areas/Trap", 7200, 18, {.Lead = -14}),
    InAction("Areas/TrapSnaps", 7200, 23, {.Lead = -10}),
    InAction("Areas/PunchBox", 7201, 18, {.Lead = -14}),
    InAction("Areas/PunchBoxHits", 7201, 25, ahead),

    InAction("Guards/Shield", 7100, 10, own),
    InAction("Guards/QuickShield", 7101, 10, own),
    InAction("Guards/FastShield", 7103, 10, own),
    InAction("Guards/BurstShield", 7105, 10, own),
    InAction("Guards/JumpShield", 7106, 10, own),
    InAction("Guards/Balloon", 7102, 20, own),
    InAction("Guards/BurstBalloon", 7104, 77, own),
    InAction("Guards/HoverBomb", 7202, 18, {.Lead = -16}),
    InAction("Guards/Magnet", 7300, 10, far),
    InAction("Guards/Lightning", 7301, 20),
    InAction("Guards/LightningStrikes", 7301, 47),
    InAction("Guards/Snow", 7302, 24),

    InAction("Hunters/SnowFreezes", 7302, 33),
    InAction("Hunters/Rain", 7303, 24),
    InAction("Hunters/Anvil", 7400, 30),
    InAction("Hunters/AnvilFalls", 7400, 67),
    InAction("Hunters/SkyEye", 7401, 30),
    InAction("Hunters/SkyBeam", 7401, 63),
    InAction("Hunters/Missile", 7402, 62),
    InAction("Hunters/Slime", 7403, 22),
    InAction("Hunters/Meteorite", 7404, 30),
    InAction("Hunters/MeteoriteFalls", 7404, 68),
    InAction("Hunters/Shockwave", 7500, 5, near),
    InAction("Hunters/Discharge", 7501, 10, ahead),

    InAction("Skills/Bat", 7502, 4, {.Lead = 5}),
    InAction("Skills/Tide", 7503, 5, {.Lead = 5, .IsOwn = true}),
    InAction("Skills/Lasso", 7504, 7, own),
    InAction("Skills/LassoCatches", 7504, 5, {.Lead = -7, .IsOwn = true, .Aim = 0}),
    InAction("Skills/Speed", 7600, 15, own),
    InAction("Skills/Stealth", 7601, 6, own),
    InAction("Skills/Leap", 7602, 10, own),
    InAction("Skills/SpeedBurst", 7603, 8, own),
    InAction("Skills/Pounce", 7604, 6, {.Lead = -4}),
    InAction("Skills/Charge", 7605, 10, ahead),
    InAction("Skills/PhaseDash", 7606, 6, own),
    InAction("Skills/Aura", 7607, 25, own),
    InAction("Skills/AuraSlows", 7607, 6, {.Lead = 2}),
    InAction("Skills/NoseDive", 7608, 1, own),
    InAction("Skills/Stomp", 7797, 6, own),
    InAction("Skills/BearPaw", 7798, 10, ahead),
    InAction("Skills/DirtToss", 7799, 6, ahead),
    InAction("Skills/CatchUp", 7994, 15, own),
    InAction("Skills/Slide", 7998, 12, own),

    InAction("Traces/Fluff", 7004, 21),
    InAction("Traces/Feathers", 7001, 50),
    InAction("Traces/Scorch", 7008, 50),
    InAction("Traces/Puddle", 7303, 60),
    InAction("Traces/Honey", 7098, 60, {.Aside = {12, -1}}),
    InAction("Traces/NoCloudOverAShield", 7301, 20, {.IsShielded = true}),

    Brawl("Forest", 1),
    Brawl("Candy", 3),
    Brawl("Clouds", 5),
};

}  // namespace
}  // namespace Vantrell::Game
