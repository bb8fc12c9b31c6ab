/*
 * Checks what a powerup entity decides for itself: how it is built from its catalogue row, where
 * it starts, whom it may hit and when a contact counts as new. Where one behaviour is on trial,
 * Host supplies an entity stripped of its own, and the test writes the target list by hand in
 * place of a targeting behaviour.
 */
#include "powerup_bench.h"
#include "simulation/behaviors/powerups/targeting.h"
#include "simulation/entities/powerup_catalogue.h"

namespace Vantrell::Qelm {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

TEST(PowerupCatalogue, BuildsEachTypeFromItsRow) {
    PowerupBench bench;
    const LogCapture log;
    for (const CatalogueRow& row : PowerupTypes()) {
        PowerupEntity& powerup = bench.Spawn(1, row.type, Units(3, 4));
        EXPECT_EQ(powerup.ToString(), Format("{0}Entity[{1}]", row.name, powerup.GetId()));
        EXPECT_EQ(powerup.Behaviors.size(), row.behaviors.size());
        EXPECT_EQ(powerup.GetBody() != nullptr, row.body.has_value());
        // Types 7800 to 7899 are the passives: integer division by 100 gives 78 for just these.
        EXPECT_EQ(dynamic_cast<PassiveEntity*>(&powerup) != nullptr, row.type / 100 == 78);
        EXPECT_EQ(powerup.GetBodyPosition(0), Units(3, 4));
    }
    EXPECT_THAT(log.Lines(), testing::IsEmpty());

    const auto& wave = static_cast<NOX::NOXCircleCollider&>(*bench.Powerups(Shockwave)[0]->FindCollider(0));
    EXPECT_EQ(wave.Radius.raw, 340787);
    EXPECT_EQ(wave.Offset(), Vector2D(Fixed(), Fixed::FromRaw(26214)));
    EXPECT_EQ(bench.Powerups(Beartrap)[0]->GetBody()->GetInertia(), Units(1));
}

TEST(PowerupEntity, GoesOnWithoutARecordARowOrAnOwner) {
    LogCapture log;
    log.Allow({"unhandled createpower", "who is no runner"});
    PowerupBench bench({50, 60, 70}, Changed(Sawblade, [](auto& c) { c.ThrowConfig.reset(); }));
    // The gap is reported while the race is set up, before any Sawblade is spawned.
    EXPECT_THAT(log.Lines(), ElementsAre(HasSubstr("7001 has no ThrowConfig")));
    EXPECT_EQ(bench.Spawn(0, Sawblade, Units(0, 2)).Behaviors.size(), 6u);
    EXPECT_TRUE(bench.Spawn(0, 7999, {}).Behaviors.empty());
    PowerupEntity* orphan = bench.Session().CreatePowerup(0, Sawblade, {}, 99, {});
    EXPECT_TRUE(orphan->Behaviors.empty());
    bench.Step(5);
    orphan->Kill(0, -1, 0, 0);
}

TEST(PowerupEntity, StartsBesideItsOwnerOnTheSideOfTheThrow) {
    // Aims are kept in steps of 5 degrees, so 90 and 95 are neighbours, 18 and 19. The borders 90
    // and 270 still count as forwards. Without an aim the type decides, and a Shield stays centred
    // even with one.
    const std::tuple<int, QelmInput, int> cases[] = {
        {Sawblade, Aimed(90), 1}, {Sawblade, Aimed(95), -1}, {Sawblade, Aimed(265), -1}, {Sawblade, Aimed(270), 1},
        {Sawblade, {}, 1},        {Beartrap, {}, -1},        {Shield, Aimed(180), 0}};
    for (const auto& [type, input, x] : cases)
        EXPECT_EQ(PowerupEntity::GetPowerupSpawnPos({}, *ShippedRaceConfig().GetPowerup(type), input), Vector2D(x, 1));
}

TEST(PowerupEntity, SparesARunnerWhoHasBlockedForAsLongAsTheContactLasts) {
    PowerupBench bench;
    bench.Spawn(1, Shield, {});
    PowerupEntity& blade = bench.Host(ImpactGrenadeBlast);
    bench.Attach<KillTargetsBehavior>(blade, KillTargetsConfig());
    bench.SetTargets(blade, {1});
    bench.Step(6);
    EXPECT_FALSE(bench.IsDead(1));
    EXPECT_FALSE(bench.Runner(1).IsInvulnerable(0));  // the shield is spent
    const std::vector<FrameEvent> events = bench.Session().GetFrameEventsForEntity(blade);
    ASSERT_EQ(events.size(), 1u);
    EXPECT_EQ(events[0].Reaction, FrameEvent::ReactionFlags::Blocked);

    // One frame with an empty list ends the contact, so the next touch is a new one and meets no
    // shield.
    bench.SetTargets(blade, {});
    bench.Step();
    bench.SetTargets(blade, {1});
    bench.Step();
    EXPECT_TRUE(bench.IsDead(1));
}

TEST(PowerupEntity, HitsNobodyInItsFirstFrameAndKillsNoImmortal) {
    PowerupBench bench;
    PowerupEntity& powerup = bench.Host();
    EXPECT_FALSE(powerup.CanKillPlayer(0, bench.Runner(1), false));
    bench.Step();
    bench.State(1).ImmortalityState.Active = true;
    // The last argument decides whether immortality counts: true spares the immortal runner, false
    // does not.
    EXPECT_FALSE(powerup.CanKillPlayer(0, bench.Runner(1), true));
    EXPECT_TRUE(powerup.CanKillPlayer(0, bench.Runner(1), false));
}

TEST(PunchBox, SoundsOnlyWhenItBumpsIntoSomethingNew) {
    PowerupBench bench;
    auto& box = static_cast<PunchBoxEntity&>(bench.Spawn(0, PunchBox, Units(20, 3)));
    const std::array<Vector2D, 2> points;
    const auto bump = [&](int collider, int runner) {
        box.OnCollision(0, *box.FindCollider(collider), *bench.Runner(runner).MainCollider, points, 0, {});
        return box.PlayCollisionSound;
    };
    // A braced list is evaluated from left to right, so the bumps happen in this order. The silent
    // touch of runner 2 by collider 1 does not use up the sound that collider 0 then makes.
    EXPECT_THAT((std::vector{bump(0, 1), bump(0, 1), bump(1, 2), bump(0, 2)}), ElementsAre(true, false, false, true));
}

}  // namespace

}  // namespace Vantrell::Qelm
