/*
 * Plays short races frame by frame and checks casting, the charge for kills and blocks, and what
 * becomes of powerups when something happens to their owner. Buttons are pressed through the race,
 * while traps, shields and blasts are spawned straight where they are needed. Results are read
 * from the runner's state, the list of powerups and GameStats. A test that needs other settings
 * changes a copy of the shipped configuration and passes its address to the race, so the copy is
 * declared first.
 */
#include <gmock/gmock.h>

#include "courses.h"
#include "simulation/config/avatar_config.h"
#include "simulation/config/powerups/powerup_config.h"
#include "support/log_capture.h"
#include "support/powerup_ids.h"

namespace Vantrell::Qelm {
namespace {

using testing::Each;
using testing::HasSubstr;

// In the raw units of the simulation's fixed-point numbers, like PassiveChargeRate.raw, so that
// the two can be divided to get a number of frames.
constexpr int FullCharge = 65536;

// A cast is set off by the release, not by the press. The step after the press simulates the frame
// in which the button is up again.
void Tap(TestRace& race, const QelmInput& buttons, int runner = 0) {
    race.Press(runner, buttons);
    race.Step();
}

// Kills and blocks are then the only source of charge.
QelmConfig WithoutPassiveCharge() {
    // The avatar is a copy as well, so the change has no effect until SetAvatar puts it back.
    QelmConfig config = ShippedRaceConfig();
    AvatarConfig fox = config.GetAvatar(1000);
    fox.AbilityChargeConfig.PassiveChargeRate = 0;
    config.SetAvatar(1000, fox);
    return config;
}

int RewardOf(const QelmConfig& config, int type) {
    // The amount is a percentage: 25 would give 65536 * 25 / 100 = 16384.
    return FullCharge * config.GetPowerup(type)->AbilityActiveChargeConfig->Amount / 100;
}

TEST(Casting, APowerupComesItsCastTimeAfterTheReleaseWithTheAimHeldLast) {
    TestRace race;
    RunUpToSpeed(race);
    race.Give(0, Sawblade);
    race.Press(0, {.Action = true, .HasAim = true, .Aim = 3}, 10);
    // The aim changes in the last frame before the release, so the ten frames with 3 must not
    // count.
    race.Press(0, {.Action = true, .HasAim = true, .Aim = 9});
    const int castTime = race.Config().GetPowerup(Sawblade)->CastTime;
    race.Step(castTime - 1);
    // This press has no aim and comes while the cast is under way. It must neither change the aim
    // of 9 nor lead to a second use, which is why the uses are counted only 30 frames later.
    race.Press(0, {.Action = true});  // its release falls into the frame of the cast
    EXPECT_TRUE(race.Powerups(Sawblade).empty());

    race.Step();
    ASSERT_EQ(race.Powerups(Sawblade).size(), 1u);
    EXPECT_EQ(race.Powerups(Sawblade)[0]->GetInput().Aim, 9);
    EXPECT_EQ(race.State().InventoryState.PowerupID, 0);
    race.Step(30);
    EXPECT_EQ(race.Session().GameStats.GetPlayerStats(0).PowerupsUsed, 1);
    // Rewinding in every frame from 350 on must give the same race.
    EXPECT_EQ(race.CheckRollbacks({.every = 1, .from = 350}).difference, "");
}

TEST(Casting, AnAbilityChargesByItselfAndCostsAllOfIt) {
    TestRace race;
    race.SkipCountdown();
    // Stops three frames short of the time that a full charge takes, so the release comes too
    // early and nothing is cast.
    race.Step(FullCharge / race.Runner().AvatarConfig->AbilityChargeConfig.PassiveChargeRate.raw - 3);
    Tap(race, {.AbilityButton = true});
    EXPECT_TRUE(race.Powerups(SecondWind).empty());
    race.Step(10);
    // Ten more frames would bring more than is missing, but the charge stops at exactly full.
    EXPECT_EQ(race.State().ChargeState.Charge, FullCharge);

    Tap(race, {.AbilityButton = true});
    EXPECT_EQ(race.Powerups(SecondWind).size(), 1u);
    EXPECT_EQ(race.State().ChargeState.Charge, 0);
    EXPECT_EQ(race.Session().GameStats.GetPlayerStats(0).AbilitiesUsed, 1);
}

TEST(Casting, ASpecialWaitsForItsCooldowns) {
    QelmConfig config = ShippedRaceConfig();
    PowerupConfig special = *config.GetPowerup(Shockwave);
    // Without a cast time the use is counted in the frame of the release, so the frames below show
    // the cooldowns alone.
    special.CastTime = 0;
    special.SpecialCooldownConfig = {.StartingCooldown = 20, .Cooldown = 50};
    config.SetPowerup(Shockwave, special);
    AnimalState animal;
    animal.powerupLoadout.SetSelectedPowerupForCategory(PowerupCategory::Special, Shockwave);
    TestRace race({.animals = {animal}, .config = &config});

    // A release in 320 falls into the starting cooldown and one in 322 is taken. From there the 50
    // frames last through 372, so the next use succeeds in 374. Two frames is the closest that
    // taps can follow each other.
    for (const auto& [releaseFrame, uses] : {std::pair(320, 0), {322, 1}, {372, 1}, {374, 2}}) {
        race.StepTo(releaseFrame - 1);
        Tap(race, {.SpecialButton = true});
        EXPECT_EQ(race.Session().GameStats.GetPlayerStats(0).SpecialsUsed, uses) << releaseFrame;
    }
}

TEST(Casting, WhatTheConfigurationLacksIsNotCast) {
    LogCapture log;
    QelmConfig config = ShippedRaceConfig();
    AvatarConfig fox = config.GetAvatar(1000);
    fox.ArsenalConfig.Ability = 0;
    config.SetAvatar(1000, fox);
    TestRace race({.bots = 1, .config = &config});
    RunUpToSpeed(race);
    race.Spawn(0, Beartrap, Units(-20, 1));  // the bot looks for a protection
    // The configuration has no powerup 7093. Person and bot both hold it, and the race has to go
    // on without a use, a hit or a log line about anything else.
    for (const int runner : {0, 1}) race.Give(runner, 7093);
    race.Runner(0).OnHit(0, race.Runner(1).GetId(), nullptr);
    Tap(race, {.Action = true});
    race.Step(20);

    EXPECT_EQ(race.Session().GameStats.GetPlayerStats(0).ActionsUsed, 0);
    EXPECT_EQ(race.Session().GameStats.GetPlayerStats(1).Hits, 0);
    EXPECT_THAT(log.Lines(), Each(HasSubstr("7093")));
}

TEST(Charge, AKillGivesChargeAndCountsForThePowerupThatWasThrown) {
    const QelmConfig config = WithoutPassiveCharge();
    TestRace race({.runners = 2, .config = &config});
    RunUpToSpeed(race);
    race.Spawn(0, ImpactGrenadeBlast, race.Position(1));
    race.Step(5);

    ASSERT_TRUE(race.Runner(1).IsDead(0));
    EXPECT_EQ(race.State(0).ChargeState.Charge, RewardOf(config, ImpactGrenadeBlast));
    const auto& thrower = race.Session().GameStats.GetPlayerStats(0);
    // The charge comes from the configuration of the blast, but the statistics name the grenade
    // that it belongs to.
    EXPECT_EQ(thrower.KillsByAction.Get(ImpactGrenade), 1);
    EXPECT_EQ(thrower.HitsByAction.Get(ImpactGrenade), 1);
    EXPECT_EQ(race.Session().GameStats.GetPlayerStats(1).Deaths, 1);
}

TEST(Charge, AShieldIsRewardedOnceForEachAttacker) {
    const QelmConfig config = WithoutPassiveCharge();
    TestRace race({.runners = 2, .config = &config});
    RunUpToSpeed(race);
    PowerupEntity& trap = race.Spawn(1, Beartrap, Units(-20, 1));
    // Without a shield the trap is not blocked, so the successes below are due to the shields.
    EXPECT_FALSE(race.Runner().TryBlock(trap, 0));

    for (int shields = 1; shields <= 2; ++shields) {
        race.Spawn(0, Shield, race.Position());
        race.Step(2);
        EXPECT_TRUE(race.Runner().TryBlock(trap, 0));
        race.Step(2);
        // The second shield blocks the same trap again. It counts as another block, but the charge
        // stays at a single reward.
        EXPECT_EQ(race.State().ChargeState.Charge, RewardOf(config, Shield));
        EXPECT_EQ(race.Session().GameStats.GetPlayerStats(0).BlocksByAction.Get(Shield), shields);
    }
}

TEST(Charge, TheListOfRewardedAttackersStaysShortEnoughToSend) {
    TestRace race;
    for (int id = 1; id <= 200; ++id) EXPECT_TRUE(race.Runner().TryAddBlockedChargeId(id, 0));
    // The list keeps 127 of the 200 ids. The latest, 200, is still known and refused, while 1 has
    // been pushed out and is accepted like a new one.
    EXPECT_EQ(race.State().ChargeState.BlockIds.size(), 127u);
    EXPECT_FALSE(race.Runner().TryAddBlockedChargeId(200, 0));
    EXPECT_TRUE(race.Runner().TryAddBlockedChargeId(1, 0));
}

TEST(OwnedPowerups, OfThreeThatDieWithTheirOwnerTheSecondLivesOnAsOnTheServer) {
    TestRace race;
    RunUpToSpeed(race);
    std::vector<PowerupEntity*> owned;
    for (int i = 0; i < 3; ++i) owned.push_back(&race.Spawn(0, ElectricalDischarge, race.Position()));
    race.Runner().Kill(0, 0, EntityType::Unknown, 0);
    // The order of spawning decides: the first and the third go, and the second stays. Removing
    // all three alike would part the client from the server.
    EXPECT_EQ(race.Powerups(ElectricalDischarge), std::vector{owned[1]});
}

TEST(OwnedPowerups, AllHearOfTheFinishEvenWhenTheyEndAtIt) {
    QelmConfig config = ShippedRaceConfig();
    PowerupConfig balloon = *config.GetPowerup(BalloonBurst);
    // Each balloon ends at the very event that is being announced, so the owner's list shrinks
    // during the round. Still none may be passed over, unlike at a death.
    balloon.DestroyOnGameplayEventConfig->Events = GameplayEvents::Finish;
    config.SetPowerup(BalloonBurst, balloon);
    TestRace race({.config = &config});
    RunUpToSpeed(race);
    for (int i = 0; i < 3; ++i) race.Spawn(0, BalloonBurst, race.Position());
    race.Runner().OnFinishedRace(0, 1);
    EXPECT_TRUE(race.Powerups(BalloonBurst).empty());
}

TEST(Balloon, ClearsATrapButThrowsNobodyIntoTheSky) {
    // Returns the greatest height within 90 frames. From rest the burst must lift the runner above
    // 3, and for one who already rises at 24 it must not add so much that 22 is reached.
    const auto highestAfterCast = [](double upwardSpeed) {
        TestRace race;
        race.SkipCountdown();
        race.Place(0, Units(0, 0.7), Units(10, upwardSpeed));
        race.Spawn(0, BalloonBurst, race.Position());
        Fixed highest;
        for (int frame = 0; frame < 90; ++frame, race.Step()) highest = std::max(highest, race.Position().Y);
        return NOX::FixedMath::ToFloat(highest);
    };
    EXPECT_GT(highestAfterCast(0), 3);
    EXPECT_LT(highestAfterCast(24), 22);
}

}  // namespace
}  // namespace Vantrell::Qelm
