#include "support/race/powerup_range.h"
#include "support/screens/previews.h"

namespace Vantrell::Game {
namespace {

struct Staging {
    float Lead = 7;  // of the player
    bool IsOwn = false;
    bool IsRunning = false;
    bool IsShielded = false;
    Vector2 Aside{};
};

// Unless it is the player's own, the rival sets it off. The picture is taken so many frames later.
Preview InAction(std::string name, int type, int frames, Staging staging = {}) {
    const auto open = [=](TestGame& game) {
        const PowerupRange range(game, staging.Lead);
        range.Hold(!staging.IsRunning);
        if (staging.IsRunning) game.RunFrames(15);
        if (staging.IsShielded) range.Use(7100, range.Own());
        range.Use(type, staging.IsOwn ? range.Own() : range.Rival(), staging.Aside);
        game.RunFrames(frames);
    };
    return {"Powerups/" + name, open, 0};
}

constexpr Staging ownRun{.IsOwn = true, .IsRunning = true}, ahead{.Lead = -9}, near{.Lead = 3};
constexpr Staging atPlayer{.Aside = {8.5f, 0}};

const Previews powerupPreviews{
    InAction("Thrown/Saw", 7001, 7, {.IsOwn = true}),
    InAction("Thrown/SawHits", 7001, 9),
    InAction("Thrown/SawBlocked", 7001, 11, {.IsShielded = true}),
    InAction("Thrown/SawEnds", 7007, 96, {.Aside = {-30, 0}}),
    InAction("Thrown/MegaSaw", 7004, 6, {.Lead = 10}),
    InAction("Thrown/SpeedSaw", 7007, 5, {.Lead = 10}),
    InAction("Thrown/Grenade", 7002, 7),
    InAction("Thrown/HoneyPot", 7003, 7),
    InAction("Thrown/Bouncer", 7005, 7),
    InAction("Thrown/WindBomb", 7006, 7),
    InAction("Thrown/Hammer", 7008, 4, {.Lead = 10}),
    InAction("Thrown/HammerHits", 7008, 9),

    InAction("Areas/Blast", 7099, 4, atPlayer),
    InAction("Areas/BouncerBlast", 7097, 9, atPlayer),
    InAction("Areas/HoverBombBlast", 7299, 2, ahead),
    InAction("Areas/MissileBlast", 7497, 4, atPlayer),
    InAction("Areas/Thunderclap", 7095, 5, ahead),
    InAction("Areas/Gust", 7096, 5, atPlayer),
    InAction("Areas/Honey", 7098, 25, {.Aside = {8.5f, -1}}),
    InAction("Areas/SlimeWall", 7496, 20, {.Aside = {12, 0}}),
    InAction("Areas/Trap", 7200, 25, ahead),
    InAction("Areas/TrapSnaps", 7200, 24, {.Lead = -2}),
    InAction("Areas/PunchBox", 7201, 25, ahead),
    InAction("Areas/PunchBoxHits", 7201, 19, {.Lead = -3.5f}),

    InAction("Guards/Shield", 7100, 10, ownRun),
    InAction("Guards/QuickShield", 7101, 10, ownRun),
    InAction("Guards/FastShield", 7103, 10, ownRun),
    InAction("Guards/BurstShield", 7105, 10, ownRun),
    InAction("Guards/JumpShield", 7106, 10, ownRun),
    InAction("Guards/Balloon", 7102, 20, ownRun),
    InAction("Guards/BurstBalloon", 7104, 77, {.IsOwn = true}),
    InAction("Guards/HoverBomb", 7202, 25, ahead),
    InAction("Guards/Magnet", 7300, 14, {.Lead = 10}),
    InAction("Guards/Lightning", 7301, 20),
    InAction("Guards/LightningStrikes", 7301, 47),
    InAction("Guards/Snow", 7302, 24),

    InAction("Hunters/SnowFreezes", 7302, 33),
    InAction("Hunters/Rain", 7303, 24),
    InAction("Hunters/Anvil", 7400, 30),
    InAction("Hunters/AnvilFalls", 7400, 66),
    InAction("Hunters/SkyEye", 7401, 30),
    InAction("Hunters/SkyBeam", 7401, 63),
    InAction("Hunters/Missile", 7402, 50),
    InAction("Hunters/Slime", 7403, 22),
    InAction("Hunters/Meteorite", 7404, 30),
    InAction("Hunters/MeteoriteFalls", 7404, 68),
    InAction("Hunters/Shockwave", 7500, 5, near),
    InAction("Hunters/Discharge", 7501, 10, {.IsOwn = true}),

    InAction("Skills/Bat", 7502, 4, {.Lead = 5}),
    InAction("Skills/Tide", 7503, 5, {.Lead = 5, .IsOwn = true}),
    InAction("Skills/Lasso", 7504, 7, {.IsOwn = true}),
    InAction("Skills/Speed", 7600, 15, ownRun),
    InAction("Skills/Stealth", 7601, 6, ownRun),
    InAction("Skills/Leap", 7602, 10, ownRun),
    InAction("Skills/SpeedBurst", 7603, 8, ownRun),
    InAction("Skills/Pounce", 7604, 6, {.Lead = 10}),
    InAction("Skills/Charge", 7605, 10, {.Lead = 10, .IsRunning = true}),
    InAction("Skills/PhaseDash", 7606, 6, ownRun),
    InAction("Skills/Aura", 7607, 25, ownRun),
    InAction("Skills/NoseDive", 7608, 6, {.IsOwn = true}),
    InAction("Skills/Stomp", 7797, 6, {.IsOwn = true}),
    InAction("Skills/CatchUp", 7994, 15, ownRun),
    InAction("Skills/Slide", 7998, 12, ownRun),
};

}  // namespace
}  // namespace Vantrell::Game
