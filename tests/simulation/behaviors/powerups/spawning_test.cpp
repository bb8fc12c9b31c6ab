/*
 * Attaches one spawning, throwing or giving behaviour at a time to a bare host and reads the
 * outcome from the race: where SecondWind entities turn up, how fast the host flies, or what the
 * owner holds. Places tell the sources apart, since owner, host and targets stand at different X
 * and the configured offset is added to one of them.
 */
#include "simulation/behaviors/powerups/spawning.h"

#include "powerup_bench.h"

namespace Vantrell::Qelm {

namespace {

// Along the track, in whole units.
std::vector<int> PlacesOfSpawned(PowerupBench& bench) {
    std::vector<int> places;
    for (const PowerupEntity* spawned : bench.Powerups(SecondWind)) {
        EXPECT_EQ(spawned->GetOwner(), &bench.Runner());
        // The host may have been aimed, as in the first test, but its aim must not pass to what it
        // spawns.
        EXPECT_FALSE(spawned->GetInput().HasAim);
        places.push_back(NOX::FixedMath::RoundToInt(spawned->GetPosition(0).X));
    }
    return places;
}

TEST(Spawning, MakesOneForEachTarget) {
    using enum SpawnActionOnTargetConfig::SpawnPosition;
    // Two targets make two entities even where the place does not depend on them. The offset is 1,
    // so the host at 10 gives 11, the owner at 0 gives 1, and targets 3 and 1, at 70 and 50, give
    // 71 and 51 in the order of the list.
    const std::pair<SpawnActionOnTargetConfig::SpawnPosition, std::vector<int>> cases[] = {
        {Self, {11, 11}}, {Owner, {1, 1}}, {Target, {71, 51}}};
    for (const auto& [position, places] : cases) {
        PowerupBench bench;
        PowerupEntity& host = bench.Host(Bare, Units(10, 0), Aimed(90));
        bench.Attach<SpawnActionOnTargetBehavior>(host, SpawnActionOnTargetConfig{SecondWind, position, Units(1, 0)});
        bench.SetTargets(host, {3, 1});
        bench.Step();
        EXPECT_EQ(PlacesOfSpawned(bench), places);
    }
}

TEST(Spawning, HappensOnceAfterItsFrames) {
    PowerupBench bench;
    bench.Attach<SpawnEntityAfterFramesBehavior>(bench.Host(), SpawnEntityAfterFramesConfig{2, SecondWind, {}});
    EXPECT_EQ(bench.Timeline(5, [&] { return PlacesOfSpawned(bench).size() == 1; }), "..xxx");
}

TEST(Spawning, AnswersTheEventsThatItNames) {
    using enum GameplayEvents;
    // The host stands at 10 and the owner at 0. An event of the owner still spawns beside the
    // host, 10 + 2, while a slam spawns beside the owner, 0 + 3.
    constexpr int own = 11, owners = 12, slammed = 3;  // where each of the three spawns
    const struct {
        bool ofOwner;
        GameplayEvents events;
        EventParameter parameter;
        std::vector<int> places;
    } cases[] = {{false, TerrainContact, TerrainContacts::Front, {own}},
                 {false, TerrainContact | Death, {}, {}},
                 {false, OnHit, 7, {own}},
                 {false, OnHit, 8, {}},
                 {false, OnHit, {}, {own}},
                 {false, Pickup, 8, {own}},
                 {true, TerrainContact, TerrainContacts::Below, {owners}},
                 {true, TerrainContact, TerrainContacts::Below | TerrainContacts::Front, {}},
                 {true, OnHit, 8, {}},
                 {true, Pickup, 8, {owners}},
                 {true, Slammed | Jump, {}, {slammed}}};
    // The parameter 7 narrows OnHit but not Pickup, which is answered with 8 as well. Slammed is
    // not among these events, so the last case is answered by the third behaviour alone.
    constexpr GameplayEvents wanted = TerrainContact | OnHit | Pickup;
    for (const auto& [ofOwner, events, parameter, places] : cases) {
        PowerupBench bench;
        PowerupEntity& host = bench.Host(Bare, Units(10, 0));
        bench.Attach<SpawnEntityOnGameplayEventBehavior>(
            host, SpawnEntityOnGameplayEventConfig{wanted, 7, SecondWind, Units(1, 0)});
        bench.Attach<SpawnEntityOnOwnerGameplayEventBehavior>(
            host, SpawnEntityOnOwnerGameplayEventConfig{wanted, TerrainContacts::Below, 7, SecondWind, Units(2, 0)});
        bench.Attach<SpawnEntityOnOwnerSlammedBehavior>(host, SpawnEntityOnOwnerSlammedConfig{SecondWind, Units(3, 0)});
        (ofOwner ? static_cast<Entity&>(bench.Runner()) : host).NotifyGameplayEvent(events, 0, parameter);
        // No step lies between the event and this check, so the spawning has to happen within the
        // notification.
        EXPECT_EQ(PlacesOfSpawned(bench), places) << static_cast<int>(events);
    }
}

TEST(Throw, AddsToTheSpeedOfAnOwnerWhoMovesAlong) {
    using enum ThrowConfig::NoAimHandling;
    // An owner at speed 8 lifts a forward throw from 10 to 12, one at speed 3 leaves it at 10, and
    // a throw against his direction gains nothing. A dropped host takes over his velocity.
    const struct {
        int type;
        ThrowConfig::NoAimHandling onNoAim;
        QelmInput input;
        double ownersSpeed, x, y;
    } cases[] = {{Sawblade, Drop, Aimed(0), 8, 12, 0},
                 {Sawblade, Drop, Aimed(0), 3, 10, 0},
                 {Sawblade, Drop, Aimed(180), 8, -10, 0},
                 {Sawblade, Drop, {}, 8, 8, 0},
                 {Beartrap, Throw, {}, 8, -10, 0},
                 {Bare, Drop, Aimed(180), 8, 8, 0},
                 {Bat, Drop, {}, -8, 0, 10}};  // by its auto-aim
    PowerupBench bench;
    for (const auto& [type, onNoAim, input, ownersSpeed, x, y] : cases) {
        PowerupEntity& host = bench.Host(type, Units(0, 5), input);
        auto& behavior = bench.Attach<ThrowBehavior>(host, ThrowConfig{onNoAim, Units(10), Units(4)});
        bench.Place(0, Units(0, 0.7));
        bench.Step();
        // Set after the step, and followed by a direct update, so that the frame's own movement
        // cannot alter the aim or the owner's speed first. The value 18 means 90 degrees, straight
        // up.
        BodyOf(host).AutoAim = 18;
        bench.State().BodyState.Velocity = Units(ownersSpeed, 0);
        behavior.FixedUpdate(0, false);
        EXPECT_THAT(BodyOf(host).Velocity, IsAbout(x, y)) << type;
    }
}

TEST(GiveOwnerInventory, HandsOutWhatTheOwnerHasChosen) {
    using Source = GiveOwnerInventoryOnSpawnConfig::Mode;
    // In Category mode the Shield is ignored and the loadout is asked instead. It holds only a
    // PunchBox, so Trap yields that and Global yields nothing.
    const std::pair<GiveOwnerInventoryOnSpawnConfig, int> cases[] = {
        {{1, Source::Specific, PowerupCategory::Trap, Shield}, Shield},
        {{1, Source::Category, PowerupCategory::Trap, Shield}, PunchBox},
        {{1, Source::Category, PowerupCategory::Global, Shield}, 0}};
    for (const auto& [config, given] : cases) {
        PowerupBench bench;
        bench.Runner().Outfit.powerupLoadout = {0, 0, 0, PunchBox};
        bench.Attach<GiveOwnerInventoryOnSpawnBehavior>(bench.Host(), config);
        bench.Step(2);
        EXPECT_EQ(bench.State().InventoryState.PowerupID, 0);
        bench.Step();
        EXPECT_EQ(bench.State().InventoryState.PowerupID, given);
    }
}

}  // namespace

}  // namespace Vantrell::Qelm
