/*
 * Holds the fixed table of powerup types and creates the entity that belongs to a type number.
 * Each row joins a number and a name to a kind of snapshot, an ordered list of behaviour recipes
 * and, for many types, a body plan put together by small helpers. The recipes tie a behaviour
 * class to its optional settings in PowerupConfig. The table is built and sorted by type on first
 * use, and lookups search it by halves, so they depend on that sorting. Creation looks up the row
 * first and then picks the entity class from it.
 */
#include "simulation/entities/powerup_catalogue.h"

#include <algorithm>

#include "simulation/behaviors/powerups/aim.h"
#include "simulation/behaviors/powerups/auto_aim.h"
#include "simulation/behaviors/powerups/forces.h"
#include "simulation/behaviors/powerups/lifetime.h"
#include "simulation/behaviors/powerups/motion.h"
#include "simulation/behaviors/powerups/spawning.h"
#include "simulation/behaviors/powerups/targeting.h"
#include "simulation/behaviors/status/apply_status_effects.h"

namespace Vantrell::Qelm {

namespace {

using namespace NOX::NOXLayer;

// Turns a behaviour class and a member of PowerupConfig into a recipe of three parts: the name of
// the settings, a test whether a config has them, and a function that creates the behaviour. The
// member is a template argument and not a captured value, so the lambdas capture nothing and the
// recipe can be a compile-time constant.
template <class Kind, auto member>
constexpr BehaviorRecipe Recipe(std::string_view settingsName) {
    return {settingsName, [](const PowerupConfig& config) { return (config.*member).has_value(); },
            [](PowerupEntity& powerup, const PowerupConfig& config) -> std::unique_ptr<EntityBehavior> {
                const auto& settings = config.*member;
                // One set of defaults exists for each kind of recipe and lives until the program
                // ends. It steps in when the config leaves the settings out, so a behaviour can be
                // created either way.
                static const std::remove_cvref_t<decltype(*settings)> defaults{};
                // Both arms of the choice are constant objects of the same type, so the
                // constructor is given the settings themselves and not a temporary copy.
                return std::make_unique<Kind>(powerup, powerup.GetSession(), settings ? *settings : defaults);
            }};
}

// The string repeats the name of the member by hand, here and in the recipes below. The compiler
// does not compare the two, so rename them together. Life comes first in each row that has it, and
// only the passive rows go without.
constexpr auto Life =
    Recipe<PowerupLifeEntityBehavior, &PowerupConfig::PowerupLifeEntityConfig>("PowerupLifeEntityConfig");
// Stands directly behind Life in each row that uses it. Some rows, such as Stealth and PhaseDash,
// aim without throwing anything.
constexpr auto Aim = Recipe<AimBehavior, &PowerupConfig::AimConfig>("AimConfig");
constexpr auto AutoAim = Recipe<AutoAimBehavior, &PowerupConfig::AutoAimConfig>("AutoAimConfig");
// Comes directly after Aim in each row that has it, so the aim has had its turn before the throw
// in the same frame.
constexpr auto Throw = Recipe<ThrowBehavior, &PowerupConfig::ThrowConfig>("ThrowConfig");
// Used by the three sawblades and ElektroHammer, where it directly follows Throw.
constexpr auto Motor =
    Recipe<PhysicsBodyMotorBehavior, &PowerupConfig::PhysicsBodyMotorConfig>("PhysicsBodyMotorConfig");
constexpr auto Drag = Recipe<PhysicsBodyDragBehavior, &PowerupConfig::PhysicsBodyDragConfig>("PhysicsBodyDragConfig");
// Rows list this before the behaviours that deal with targets, such as Kill, Push and
// DestroyOnTarget. Behaviours run in row order, so a new row should keep it in front of them.
constexpr auto Target = Recipe<TargetBehavior, &PowerupConfig::TargetConfig>("TargetConfig");
// Takes the place of Target in LeapStomp_Push, again in front of Push.
constexpr auto TargetTouching =
    Recipe<TargetTouchingBehavior, &PowerupConfig::TargetTouchingConfig>("TargetTouchingConfig");
// Takes the place of Target in LineTargetPull, the one row without a body that goes on to
// PullOrPush.
constexpr auto TargetInCone =
    Recipe<TargetPlayersWithAimConeEntityBehavior, &PowerupConfig::TargetPlayersWithAimConeEntityConfig>(
        "TargetPlayersWithAimConeEntityConfig");
// Stands behind Target in each row that has it. Where Push is also listed, as in HoverBomb_AoE,
// Kill runs before it.
constexpr auto Kill = Recipe<KillTargetsBehavior, &PowerupConfig::KillTargetsConfig>("KillTargetsConfig");
// HippoCharge uses this in place of Kill, while HippoCharge_Kill has the plain Kill with a sensor
// of the same size.
constexpr auto KillOnCountedTouch =
    Recipe<KillPlayerOnCountedTouchEntityBehavior, &PowerupConfig::KillPlayerOnCountedTouchEntityConfig>(
        "KillPlayerOnCountedTouchEntityConfig");
// Each row with Push has Target or TargetTouching somewhere before it.
constexpr auto Push =
    Recipe<ApplyForceToTargetsBehavior, &PowerupConfig::ApplyForceToTargetsConfig>("ApplyForceToTargetsConfig");
constexpr auto PullOrPush = Recipe<PullOrPushTargetsEntityBehavior, &PowerupConfig::PullOrPushTargetsEntityConfig>(
    "PullOrPushTargetsEntityConfig");
// Its place differs between rows: Shockwave runs it before Target, Magnet only after Target and
// Push. Moving it within a row changes what the others find when their turn comes.
constexpr auto FollowOwner =
    Recipe<FollowOwnerEntityBehavior, &PowerupConfig::FollowOwnerEntityConfig>("FollowOwnerEntityConfig");
constexpr auto FollowTarget =
    Recipe<FollowTargetEntityBehavior, &PowerupConfig::FollowTargetEntityConfig>("FollowTargetEntityConfig");
// Directly follows FollowTarget in all five rows that have it, so it can correct the position in
// the same frame in which that was set.
constexpr auto ClampToFinish =
    Recipe<ClampToFinishLineBehavior, &PowerupConfig::ClampToFinishLineConfig>("ClampToFinishLineConfig");
constexpr auto AlignWithOwner = Recipe<AlignWithOwnerVelocityBehavior, &PowerupConfig::AlignWithOwnerVelocityConfig>(
    "AlignWithOwnerVelocityConfig");
constexpr auto Rotate =
    Recipe<RotateToDirectionBehavior, &PowerupConfig::RotateToDirectionConfig>("RotateToDirectionConfig");
constexpr auto Flip =
    Recipe<PowerupFlipSelfEntityBehavior, &PowerupConfig::PowerupFlipSelfEntityConfig>("PowerupFlipSelfEntityConfig");
// Each row with this also lists DestroyOnEvent and SpawnOnEvent, both further back, so they get
// their turn after the terrain was looked at.
constexpr auto DetectTerrain =
    Recipe<DetectTerrainBehavior, &PowerupConfig::DetectTerrainConfig>("DetectTerrainConfig");
// ElektroHammer runs this before SpawnOnTarget and ElektroHammer_AoE after it, so the two rows are
// no pattern for one another.
constexpr auto DestroyOnTarget =
    Recipe<DestroyOnTargetBehavior, &PowerupConfig::DestroyOnTargetConfig>("DestroyOnTargetConfig");
// Always listed behind Kill or KillOnCountedTouch, and so it can react to a kill in the frame in
// which it happens.
constexpr auto DestroyOnKill =
    Recipe<DestroyOnKillBehavior, &PowerupConfig::DestroyOnKillConfig>("DestroyOnKillConfig");
constexpr auto DestroyOnEvent = Recipe<DestroyOnGameplayEventBehavior, &PowerupConfig::DestroyOnGameplayEventConfig>(
    "DestroyOnGameplayEventConfig");
// Has settings of its own, apart from those of DestroyOnEvent, so moving a row from one to the
// other also means moving its settings in the config.
constexpr auto DestroyOnOwnerEvent =
    Recipe<DestroyOnOwnerGameplayEventBehavior, &PowerupConfig::DestroyOnOwnerGameplayEventConfig>(
        "DestroyOnOwnerGameplayEventConfig");
constexpr auto DieOnTarget = Recipe<DieOnTargetBehavior, &PowerupConfig::DieOnTargetConfig>("DieOnTargetConfig");
constexpr auto DieOnOwnerContact =
    Recipe<DieOnOwnerTerrainContactBehavior, &PowerupConfig::DieOnOwnerTerrainContactConfig>(
        "DieOnOwnerTerrainContactConfig");
constexpr auto DieWithOwner = Recipe<DieWithOwnerBehavior, &PowerupConfig::DieWithOwnerConfig>("DieWithOwnerConfig");
constexpr auto SpawnOnTarget =
    Recipe<SpawnActionOnTargetBehavior, &PowerupConfig::SpawnActionOnTargetConfig>("SpawnActionOnTargetConfig");
constexpr auto SpawnOnEvent =
    Recipe<SpawnEntityOnGameplayEventBehavior, &PowerupConfig::SpawnEntityOnGameplayEventConfig>(
        "SpawnEntityOnGameplayEventConfig");
constexpr auto SpawnAfterFrames = Recipe<SpawnEntityAfterFramesBehavior, &PowerupConfig::SpawnEntityAfterFramesConfig>(
    "SpawnEntityAfterFramesConfig");
// Comes before RemoveEffects in each row that lists both.
constexpr auto EffectOnSpawn = Recipe<ApplyStatusEffectOnSpawnBehavior, &PowerupConfig::ApplyStatusEffectOnSpawnConfig>(
    "ApplyStatusEffectOnSpawnConfig");
// Stands behind Target or TargetInCone wherever it is used, as in SlowField_AoE and
// LineTargetPull.
constexpr auto EffectEachFrame =
    Recipe<ApplyStatusEffectEachFrameBehavior, &PowerupConfig::ApplyStatusEffectEachFrameConfig>(
        "ApplyStatusEffectEachFrameConfig");
constexpr auto EffectOnFrame = Recipe<ApplyStatusEffectOnFrameBehavior, &PowerupConfig::ApplyStatusEffectOnFrameConfig>(
    "ApplyStatusEffectOnFrameConfig");
// Each row that has this lists Push earlier, so the force comes before the effect within a frame.
constexpr auto EffectOnHit = Recipe<ApplyStatusEffectOnHitBehavior, &PowerupConfig::ApplyStatusEffectOnHitConfig>(
    "ApplyStatusEffectOnHitConfig");
constexpr auto EffectOnKill = Recipe<ApplyStatusEffectOnKillBehavior, &PowerupConfig::ApplyStatusEffectOnKillConfig>(
    "ApplyStatusEffectOnKillConfig");
constexpr auto EffectOnEvent =
    Recipe<ApplyStatusEffectOnGameplayEventBehavior, &PowerupConfig::ApplyStatusEffectOnGameplayEventConfig>(
        "ApplyStatusEffectOnGameplayEventConfig");
constexpr auto EffectOnOwnerEvent =
    Recipe<ApplyStatusEffectOnOwnerGameplayEventBehavior, &PowerupConfig::ApplyStatusEffectOnOwnerGameplayEventConfig>(
        "ApplyStatusEffectOnOwnerGameplayEventConfig");
constexpr auto EffectOnOwnerKill =
    Recipe<ApplyStatusEffectOnOwnerKillBehavior, &PowerupConfig::ApplyStatusEffectOnOwnerKillConfig>(
        "ApplyStatusEffectOnOwnerKillConfig");
constexpr auto EffectOnOwnerPickup =
    Recipe<ApplyStatusEffectOnOwnerPickupBehavior, &PowerupConfig::ApplyStatusEffectOnOwnerPickupConfig>(
        "ApplyStatusEffectOnOwnerPickupConfig");
constexpr auto EffectOnOwnerRespawn =
    Recipe<ApplyStatusEffectOnOwnerRespawnBehavior, &PowerupConfig::ApplyStatusEffectOnOwnerRespawnConfig>(
        "ApplyStatusEffectOnOwnerRespawnConfig");
// HippoCharge_Kill has this without EffectOnSpawn. There it is paired with EffectOnKill instead.
constexpr auto RemoveEffects =
    Recipe<RemoveStatusEffectOnDestroyBehavior, &PowerupConfig::RemoveStatusEffectOnDestroyConfig>(
        "RemoveStatusEffectOnDestroyConfig");

// A number of the table, cut off toward zero when this file is compiled.
struct Decimal {
    // Being consteval, this accepts only constants and leaves no floating-point arithmetic for run
    // time, so the table holds the same fixed-point values wherever the program runs. It is not
    // explicit, which lets the rows hold plain numbers.
    consteval Decimal(double number) : value(NOX::FixedMath::Create(number)) {}
    Fixed value;
};

// The extent is measured from the middle of the body, in the order left, right, bottom, top.
struct Outline {
    ColliderPlan::Shape shape;
    NOX::BoundingBox2D extent;
};

// A circle is kept as the square around it. Circle(5.2, 0.4) reaches from -5.2 to 5.2 sideways and
// from -4.8 to 5.6 in height, apart from rounding.
Outline Circle(Decimal radius, Decimal centreY = 0) {
    const Fixed r = radius.value;
    return {ColliderPlan::Shape::Circle, {-r, r, centreY.value - r, centreY.value + r}};
}
// Takes the four edges, so it need not lie around the middle. The sensor of PunchBox, from -2.1 to
// 0.1, is 2.2 wide with its centre at -1.
Outline Rectangle(Decimal left, Decimal right, Decimal bottom, Decimal top) {
    return {ColliderPlan::Shape::Rectangle, {left.value, right.value, bottom.value, top.value}};
}
// Takes half sizes and lies evenly around the middle: Box(1, 20) is 2 wide and 40 high. Its shape
// is marked as Box, so it is not the same plan as a Rectangle with equal edges.
Outline Box(Decimal halfWidth, Decimal halfHeight) {
    return {ColliderPlan::Shape::Box, {-halfWidth.value, halfWidth.value, -halfHeight.value, halfHeight.value}};
}

// Thrown types often pair this with a Sensor of another size and mask. ImpactGrenade has a solid
// circle of 0.5 for the terrain and a sensor of 1 for players.
ColliderPlan Solid(Outline outline, int mask) { return {outline.shape, outline.extent, false, PowerUpLayer, mask}; }
// Differs from Solid in the flag alone, so the mask still decides what it responds to.
ColliderPlan Sensor(Outline outline, int mask) { return {outline.shape, outline.extent, true, PowerUpLayer, mask}; }
// Belongs to no layer and has a mask for nothing, so the body has an outline that takes part in no
// contact. Magnet uses it.
ColliderPlan Untouchable(Outline outline) { return {outline.shape, outline.extent, true, 0, HitNothing}; }

// Moved by the physics.
BodyPlan Falling(Decimal friction, Decimal gravityScale, Decimal restitution, Decimal mass,
                 std::vector<ColliderPlan> colliders) {
    // Fields that are not named keep the defaults of BodyPlan. A gravityScale of 0, as for
    // HoverBomb, gives a body that the physics moves without pulling it down.
    return {.friction = friction.value,
            .gravityScale = gravityScale.value,
            .restitution = restitution.value,
            .mass = mass.value,
            .colliders = std::move(colliders)};
}
// Put in its place by a behaviour in every frame.
BodyPlan Carried(Decimal gravityScale, Decimal restitution, ColliderPlan sensor) {
    // Friction and mass are left at their defaults here, unlike in Area, which sets its mass to
    // zero.
    return {
        .gravityScale = gravityScale.value, .restitution = restitution.value, .kinematic = true, .colliders = {sensor}};
}
// Without any mass.
BodyPlan Area(ColliderPlan sensor) { return {.mass = 0, .inertia = 0, .kinematic = true, .colliders = {sensor}}; }

// Works on its own copy of the plan, so it can be wrapped around the result of any helper.
// Beartrap wraps a Falling body and BaseballBat an Area.
BodyPlan Rotating(BodyPlan body) {
    body.rotating = true;
    return body;
}

// Each type number may occur once, since a lookup returns a single row. Rows may be added in any
// place because PowerupTypes sorts them, but the order of behaviours within a row is part of how
// the type plays. A row that ends after its behaviours gets the default body.
std::vector<CatalogueRow> BuildCatalogue() {
    using State = StateKind;
    // Type, name, snapshot, behaviours in the order in which they run, body.
    // clang-format off
    return {
        // Thrown, and their blasts.
        {7001, "Sawblade", State::Sawblade, {Life, Aim, Throw, Motor, Target, Kill},
         Falling(0, 6, 0.4, 1, {Solid(Circle(0.9), HitTerrain), Sensor(Circle(0.7), PowerupNoCloudsHitMask)})},
        {7002, "ImpactGrenade", State::Powerup,
         {Life, Aim, Throw, Target, DetectTerrain, DestroyOnTarget, DestroyOnEvent, SpawnOnEvent},
         Falling(0.75, 6, 0.01, 1, {Solid(Circle(0.5), HitTerrain), Sensor(Circle(1), HitPlayer)})},
        {7003, "SlowGrenade", State::Powerup,
         {Life, Aim, Throw, Target, DetectTerrain, DestroyOnTarget, DestroyOnEvent, SpawnOnEvent},
         Falling(0.75, 6, 0.01, 1, {Solid(Circle(0.5), HitTerrain), Sensor(Circle(1), HitPlayer)})},
        {7004, "SawbladeMega", State::Sawblade, {Life, Aim, Throw, Motor, Target, Kill},
         Falling(0, 6, 0.2, 1.25, {Solid(Circle(1.4), HitTerrain), Sensor(Circle(1.2), PowerupNoCloudsHitMask)})},
        {7005, "TimedBounceGrenade", State::Powerup, {Life, Aim, Throw, Target, DestroyOnTarget, SpawnOnEvent},
         Falling(0.3, 5, 0.8, 1, {Solid(Circle(0.5), HitTerrain), Sensor(Circle(1), HitPlayer)})},
        {7006, "PushGrenade", State::Powerup, {Life, Aim, Throw, DetectTerrain, DestroyOnEvent, SpawnOnEvent},
         Falling(0.3, 6, 0.6, 1, {Solid(Circle(0.5), HitTerrain)})},
        {7007, "SawbladeSpeed", State::Sawblade, {Life, Aim, Throw, Motor, Target, Kill},
         Falling(0, 6, 0.5, 0.5, {Solid(Circle(0.8), HitTerrain), Sensor(Circle(0.6), PowerupNoCloudsHitMask)})},
        {7008, "ElektroHammer", State::Powerup,
         {Life, Aim, Throw, Motor, Target, Kill, DetectTerrain, DestroyOnTarget, DestroyOnEvent, SpawnOnTarget,
          SpawnOnEvent},
         Falling(0.75, 0, 0, 1, {Solid(Circle(0.5), HitTerrain), Sensor(Circle(1), HitPlayer)})},
        {7095, "ElektroHammer_AoE", State::Powerup, {Life, Target, Kill, SpawnOnTarget, DestroyOnTarget},
         Area(Sensor(Circle(4), HitPlayer))},
        {7096, "PushGrenade_AoE", State::Powerup, {Life, Target, Push, EffectOnHit},
         Area(Sensor(Circle(3.7), HitPlayer))},
        {7097, "TimedBounceGrenade_AoE", State::Powerup, {Life, Target, Kill, Push},
         Area(Sensor(Circle(3.3), HitPlayer))},
        {7098, "SlowGrenade_AoE", State::Powerup, {Life, Target, EffectEachFrame},
         Area(Sensor(Circle(3.5), HitPlayer))},
        {7099, "ImpactGrenadeAoE", State::Powerup, {Life, Target, Kill},
         Area(Sensor(Circle(3), HitPlayer))},

        // Shields and balloons.
        {7100, "Shield", State::Shield, {Life, EffectOnSpawn, FollowOwner, DestroyOnOwnerEvent}},
        {7101, "ShieldAcc", State::Shield, {Life, EffectOnSpawn, FollowOwner, DestroyOnOwnerEvent}},
        {7102, "Balloon", State::Shield, {Life, EffectOnSpawn, DestroyOnOwnerEvent}},
        {7103, "ShieldTopSpeed", State::Shield, {Life, EffectOnSpawn, FollowOwner, DestroyOnOwnerEvent}},
        {7104, "BalloonBurst", State::Shield, {Life, EffectOnSpawn, EffectOnOwnerEvent, DestroyOnEvent}},
        {7105, "ShieldBurst", State::Shield,
         {Life, FollowOwner, EffectOnSpawn, EffectOnOwnerEvent, DestroyOnOwnerEvent}},
        {7106, "ShieldJump", State::Shield,
         {Life, FollowOwner, EffectOnSpawn, EffectOnOwnerEvent, DestroyOnOwnerEvent}},

        // Traps.
        {7200, "Beartrap", State::Beartrap, {Life, Aim, Throw, Target, Kill, Flip},
         Rotating(Falling(0.9, 6, 0.01, 1,
             {Solid(Rectangle(-0.9, 0.9, -0.7, 0.3), PlayerHitMask), Sensor(Box(0.5, 0.6), HitPlayer)}))},
        {7201, "PunchBox", State::Punchbox, {Life, Aim, Throw, Target, Push, Flip, EffectOnHit},
         Rotating(Falling(0.9, 6, 0.01, 1,
             {Solid(Rectangle(-0.7, 0.7, -0.7, 0.5), PlayerHitMask),
              Sensor(Rectangle(-2.1, 0.1, -0.7, 0.5), HitPlayerPowerups)}))},
        {7202, "HoverBomb", State::Powerup, {Life, Aim, Throw, Drag, Target, DieOnTarget, SpawnOnTarget},
         Falling(0, 0, 0.5, 1, {Solid(Circle(1), PlayerHitMask), Sensor(Circle(0.6), HitPlayer)})},
        {7299, "HoverBomb_AoE", State::Powerup, {Life, Target, Kill, Push},
         Area(Sensor(Circle(3), HitPlayer))},

        // Against everybody.
        {7300, "Magnet", State::Magnet, {Life, Target, Push, FollowOwner, EffectOnHit},
         Carried(1, 0, Untouchable(Circle(1)))},
        {7301, "LightningStorm", State::Lightning, {Life, Target, Kill, FollowOwner}},
        {7302, "FreezeStorm", State::Lightning, {Life, Target, EffectOnFrame}},
        {7303, "SlowStorm", State::Lightning, {Life, Target, EffectOnFrame, FollowOwner}},

        // Against the leader, and what they drop.
        {7400, "Anvil", State::Powerup, {Life, Target, FollowTarget, ClampToFinish, SpawnOnEvent}},
        {7401, "SkyBeam", State::Powerup, {Life, Target, FollowTarget, ClampToFinish, SpawnOnEvent}},
        {7402, "HomingMissile", State::Powerup, {Life, Target, FollowTarget, ClampToFinish, SpawnOnEvent}},
        {7403, "SlowField", State::Powerup, {Life, Target, FollowTarget, ClampToFinish, SpawnOnEvent}},
        {7404, "Meteorite", State::Powerup, {Life, Target, FollowTarget, ClampToFinish, SpawnOnEvent}},
        {7495, "Meteorite_Projectile", State::Powerup, {Life, Aim, Throw, Target, Kill},
         Rotating(Falling(0.4, 6, 0.2, 1, {Solid(Circle(1), PlayerHitMask), Sensor(Circle(0.6), HitPlayer)}))},
        {7496, "SlowField_AoE", State::Powerup, {Life, Target, EffectEachFrame},
         Area(Sensor(Rectangle(-0.6, 0.6, -14.5, 15.5), HitPlayer))},
        {7497, "HomingMissile_AoE", State::Powerup, {Life, Target, Kill, Push},
         Area(Sensor(Circle(5.7), HitPlayer))},
        {7498, "SkyBeamAoE", State::Powerup, {Life, Target, Kill},
         Area(Sensor(Box(1, 20), HitPlayer))},
        {7499, "Anvil_Projectile", State::Powerup, {Life, Aim, Throw, Target, Kill},
         Rotating(Falling(0.75, 6, 0, 1, {Solid(Box(1, 0.75), PlayerHitMask), Sensor(Box(0.7, 0.45), HitPlayer)}))},

        // Specials.
        {7500, "Shockwave", State::Powerup, {Life, FollowOwner, Target, Push, EffectOnHit},
         Area(Sensor(Circle(5.2, 0.4), HitPlayerPowerups))},
        {7501, "ElectricalDischarge", State::Lightning, {Life, FollowOwner, Target, Kill, DieWithOwner},
         Area(Sensor(Circle(3.2), PowerupSensorHitMask))},
        {7502, "BaseballBat", State::Powerup, {Life, Aim, AutoAim, Rotate, FollowOwner, Target, Push, EffectOnHit},
         Rotating(Area(Sensor(Rectangle(0, 7, -0.8, 0.8), HitPlayerPowerups)))},
        {7503, "Pullwave", State::Powerup, {Life, FollowOwner, Target, Push, EffectOnHit},
         Area(Sensor(Rectangle(-7, 7, -1.9, 1.1), HitPlayerPowerups))},
        {7504, "LineTargetPull", State::Powerup, {Life, FollowOwner, TargetInCone, PullOrPush, EffectEachFrame}},

        // Abilities.
        {7600, "Speed", State::Powerup, {Life, EffectOnSpawn}},
        {7601, "Stealth", State::Powerup, {Life, Aim, EffectOnSpawn}},
        {7602, "BunnyLeap", State::BunnyLeap,
         {Life, EffectOnSpawn, DieOnOwnerContact, DestroyOnOwnerEvent, RemoveEffects, EffectOnEvent}},
        {7603, "SpeedBurst", State::Powerup, {Life, Aim, EffectOnSpawn}},
        {7604, "Pounce", State::Powerup,
         {Life, Aim, EffectOnSpawn, Target, FollowOwner, AlignWithOwner, DieOnOwnerContact, Kill, DestroyOnKill,
          DestroyOnOwnerEvent, RemoveEffects},
         Carried(1, 0, Sensor(Rectangle(-0.75, 1.75, -0.6, 1.6), HitPlayer))},
        {7605, "HippoCharge", State::Powerup,
         {Life, EffectOnSpawn, FollowOwner, Target, KillOnCountedTouch, DestroyOnKill, RemoveEffects, EffectOnKill,
          DestroyOnOwnerEvent},
         Carried(0, 1, Sensor(Rectangle(-0.25, 2.75, -0.6, 1.6), HitPlayer))},
        {7606, "PhaseDash", State::Powerup, {Life, Aim, EffectOnSpawn, DieOnOwnerContact, RemoveEffects}},
        {7607, "SlowSpeed", State::Powerup, {Life, EffectOnSpawn, Target, FollowOwner, EffectEachFrame, EffectOnFrame},
         Area(Sensor(Circle(3.7), HitPlayer))},
        {7608, "NoseDive", State::Powerup,
         {Life, EffectOnSpawn, DieOnOwnerContact, Target, FollowOwner, Push, DestroyOnTarget, RemoveEffects},
         Area(Sensor(Circle(1), HitPlayer))},
        {7609, "LeapStomp", State::Powerup, {Life, EffectOnSpawn, DieOnOwnerContact, RemoveEffects, SpawnOnEvent}},
        {7797, "LeapStomp_Push", State::Powerup, {Life, FollowOwner, EffectOnSpawn, TargetTouching, Push, EffectOnHit},
         Falling(0, 1, 0, 1, {Sensor(Rectangle(-5, 5, -0.8, 1.8), HitPlayerPowerups)})},
        {7798, "HippoCharge_Kill", State::Powerup,
         {Life, FollowOwner, Target, Kill, DestroyOnKill, RemoveEffects, EffectOnKill, DestroyOnOwnerEvent},
         Carried(0, 1, Sensor(Rectangle(-0.25, 2.75, -0.6, 1.6), HitPlayer))},
        {7799, "Pounce_Kill", State::Powerup, {Life, Target, AlignWithOwner, Kill, DestroyOnOwnerEvent},
         Carried(1, 0, Sensor(Rectangle(0.5, 2.5, -1, 2), HitPlayer))},

        // Passives.
        {7800, "PickupBurst", State::Powerup, {EffectOnOwnerPickup}},
        {7801, "KillStealth", State::Powerup, {EffectOnOwnerRespawn}},
        {7802, "RapidRecovery", State::Powerup, {EffectOnOwnerRespawn}},
        {7803, "BurstRespawn", State::Powerup, {EffectOnOwnerRespawn}},
        {7804, "Bloodlust", State::Powerup, {EffectOnOwnerKill}},
        {7805, "SlamPull", State::Powerup, {EffectOnSpawn}},
        {7806, "PickupInvul", State::Powerup, {EffectOnOwnerPickup}},
        {7807, "BurstSpeedpad", State::Powerup, {EffectOnOwnerEvent}},
        {7808, "StartShield", State::Powerup, {}},

        // The catch-up powerup, and what a runner's own moves create.
        {7994, "CatchUpSpeed", State::Powerup, {Life, EffectOnSpawn}},
        {7995, "VaultAbility", State::Powerup, {Life, EffectOnSpawn}},
        {7996, "SlamAbility", State::Powerup,
         {Life, EffectOnSpawn, DestroyOnOwnerEvent, RemoveEffects, EffectOnOwnerEvent}},
        {7997, "SlideJumpAbility", State::Powerup,
         {Life, EffectOnSpawn, EffectOnOwnerEvent, DestroyOnOwnerEvent, RemoveEffects}},
        {7998, "SlideAbility", State::Powerup,
         {Life, EffectOnSpawn, DestroyOnOwnerEvent, RemoveEffects, SpawnAfterFrames}},
    };
    // clang-format on
}

}  // namespace

std::span<const CatalogueRow> PowerupTypes() {
    // Built by the first call and never changed afterwards, so the span and pointers to its rows
    // stay valid while the program runs. C++ guarantees that only one thread does the building.
    static const std::vector<CatalogueRow> rows = [] {
        std::vector<CatalogueRow> written = BuildCatalogue();
        // FindPowerupType searches by halves and would miss rows if these were out of order.
        std::ranges::sort(written, {}, &CatalogueRow::type);
        return written;
    }();
    return rows;
}

const CatalogueRow* FindPowerupType(int type) {
    const std::span<const CatalogueRow> rows = PowerupTypes();
    const auto found = std::ranges::lower_bound(rows, type, {}, &CatalogueRow::type);
    // The search stops at the first type that is not smaller, which need not be the one wanted:
    // 7009 ends at 7095 and gives null. A number above the last row ends at rows.end(), so that
    // test has to come before the row is read.
    return found != rows.end() && found->type == type ? &*found : nullptr;
}

// Gives null for a number that is not in the table, so the caller has to check the result. The
// entity receives the type number and not the row.
std::unique_ptr<PowerupEntity> CreatePowerupEntity(QelmSession& session, int type, int id, int frameCreated,
                                                   int ownerId, const QelmInput& input) {
    const CatalogueRow* row = FindPowerupType(type);
    if (!row) return nullptr;
    // Asked before the kind of snapshot, because a passive row is marked as State::Powerup and
    // would otherwise become an ordinary PowerupEntity.
    if (row->IsPassive()) return std::make_unique<PassiveEntity>(session, type, id, frameCreated, ownerId, input);
    // Punchbox is the one kind of snapshot with an entity class of its own here. Sawblades,
    // shields, traps and the rest share PowerupEntity and differ by their rows.
    if (row->state == StateKind::Punchbox)
        return std::make_unique<PunchBoxEntity>(session, type, id, frameCreated, ownerId, input);
    return std::make_unique<PowerupEntity>(session, type, id, frameCreated, ownerId, input);
}

}  // namespace Vantrell::Qelm
