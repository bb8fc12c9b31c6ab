/*
 * Checks how status effects are applied, stacked, cancelled and ended, and what they do to a
 * runner. Tests write effects as JSON fields; ConfigWith puts them into a race config under ids
 * from FirstId on, and EffectRace applies them by their index in that list. Results are read from
 * the runner's modifiers, its velocity or its list of effects after a counted number of frames.
 * The frame counts are exact, so a step more or less before an application changes the expected
 * values.
 */
#include "simulation/behaviors/status/status_effects.h"

#include <gmock/gmock.h>

#include "engine/fixed_json.h"
#include "foundation/json/read_json.h"
#include "simulation/behaviors/status/apply_status_effects.h"
#include "simulation/config/powerups/powerup_config.h"
#include "support/log_capture.h"
#include "support/powerup_ids.h"
#include "support/test_race.h"

namespace Vantrell::Qelm {
namespace {

using NOX::FixedMath::ToDouble;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr int FirstId = 200;  // above the shipped effects

// Lasts ten frames unless the fields say otherwise.
StatusEffectConfig MakeEffect(std::string_view fields) {
    // The doubled braces come out as single ones, so the fields end up inside a JSON object.
    auto effect = ReadJson<StatusEffectConfig>(Format("{{{0}}}", fields), "test");
    // Zero stands for a duration that wasn't given, so a test can't ask for an effect of zero
    // frames.
    if (effect.Duration == 0) effect.Duration = 10;
    if (effect.Slow) effect.Slow->FillDerivedFields();
    if (effect.SpeedBoost) effect.SpeedBoost->FillDerivedFields();
    return effect;
}

// Numbers in the JSON are raw fixed point values with 16 bits of fraction: 65536 is 1, so 32768 is
// 0.5 and 131072 in the next line is 2.
constexpr const char* halfSlow = R"("Type": 11, "Slow": {"SlowValue": 32768})";
constexpr const char* doubleJump = R"("Type": 15, "JumpModifier": {"Modifier": 131072})";

std::string With(std::string_view effect, std::string_view more) { return Format("{0}, {1}", effect, more); }

QelmConfig ConfigWith(const std::vector<std::string>& effects) {
    QelmConfig config = ShippedRaceConfig();
    // Catch-up shortens effects on runners who trail, which would upset the exact frame counts.
    // The test that needs it fills it in again.
    config.CatchUpConfig = {};
    for (int id = FirstId; const std::string& fields : effects) {
        StatusEffectConfig effect = MakeEffect(fields);
        // The id follows from the position in the list and replaces whatever the fields say, so
        // index n is found under FirstId + n.
        effect.Id = id;
        config.SetStatusEffect(id++, effect);
    }
    return config;
}

// Two runners at full speed; the effects are numbered from 0.
struct EffectRace : TestRace {
    explicit EffectRace(const QelmConfig& config) : TestRace({.runners = 2, .config = &config}) {
        SkipCountdown();
        Step(60);
    }
    // The config made here is a temporary that is gone once the other constructor returns, so the
    // base has to be done with the pointer by then.
    explicit EffectRace(std::initializer_list<std::string_view> effects)
        : EffectRace(ConfigWith({effects.begin(), effects.end()})) {}

    void Apply(int effect, int runner = 0) {
        // Captures the two numbers by value and looks up runner and effect in the session it is
        // handed, so it works for whichever session and offset Do passes in. The runner is both
        // source and target.
        Do([=](QelmSession& session, int offset) {
            PlayerEntity& target = *session.GetAllPlayers()[runner];
            ApplyStatusEffect(target, target, session.GetConfig().GetStatusEffect(FirstId + effect), offset);
        });
    }
    // Keeps the order of the state's list, on which the tests rely, and names an effect twice if
    // it is stacked. Effects below FirstId are left out.
    std::vector<int> Listed(int runner = 0) {
        std::vector<int> effects;
        for (const int id : State(runner).StatusEffectState.Ids) {
            if (id >= FirstId) effects.push_back(id - FirstId);
        }
        return effects;
    }
    // The factor on jumps in each of the next frames, a digit each.
    std::string JumpFactors(int frames) {
        // Steps before it reads, so the first digit belongs to the frame after the call. Works for
        // whole factors from 0 to 9, as a longer number would shift the digits after it.
        std::string digits;
        for (; frames > 0; --frames) {
            Step();
            digits += ToText(NOX::FixedMath::ToInt(Runner().GetMod<JumpMod>().NormalJumpMultiplier));
        }
        return digits;
    }
    SpeedMod& Speed() { return Runner().GetMod<SpeedMod>(); }
};

// A single application gives two frames of delay and four of effect, 1122221111. With handling 0
// the second one, after 3 frames, runs on its own in digits 6 to 9 and overlaps the first in digit
// 6, where 2 * 2 = 4. With handling 1 after 4 frames the running effect lasts until 4 frames after
// the second application, digit 8, with no new delay. If the first is still delayed, or with
// handling 2, the second changes nothing.
TEST(StatusEffects, ASecondApplicationStacksExtendsOrIsIgnored) {
    const struct {
        std::string_view fields;
        int secondAfter;
        std::string_view factors;
    } cases[] = {
        {R"("Delay": 2, "Duration": 4, "DuplicateHandling": 0)", 3, "1122242221"},
        {R"("Delay": 2, "Duration": 4, "DuplicateHandling": 1)", 4, "1122222211"},
        {R"("Delay": 2, "Duration": 4, "DuplicateHandling": 1)", 1, "1122221111"},  // still delayed
        {R"("Delay": 2, "Duration": 4, "DuplicateHandling": 2)", 3, "1122221111"},
    };
    for (const auto& [fields, secondAfter, factors] : cases) {
        EffectRace race({With(doubleJump, fields)});
        race.Apply(0);
        std::string seen = race.JumpFactors(secondAfter);
        race.Apply(0);
        seen += race.JumpFactors(10 - secondAfter);
        EXPECT_EQ(seen, factors) << fields;
        EXPECT_THAT(race.Listed(), IsEmpty());
    }
}

TEST(StatusEffects, ANewerEffectEndsTheOlderOfItsKindUnlessThatIsStillDelayed) {
    EffectRace race({halfSlow, With(halfSlow, R"("Delay": 5)"), doubleJump});
    // Effect 1 ends effect 0 at once although its own delay has just begun; the jump effect is of
    // another kind and stays.
    for (const int effect : {0, 2, 1}) race.Apply(effect);
    race.Step();
    EXPECT_THAT(race.Listed(), ElementsAre(2, 1));
    // Effect 1 is now the older slow but still delayed, so it remains beside the new one.
    race.Apply(0);
    race.Step();
    EXPECT_THAT(race.Listed(), ElementsAre(2, 1, 0));
}

TEST(StatusEffects, EventsCancelOnlyWhatNamesThem) {
    // Effect 0 names terrain contacts and narrows them to one direction, 1 names another event, 2
    // leaves the field out and 3 names no event at all. The four jump effects stand side by side,
    // unlike slows, which end one another.
    EffectRace race({With(doubleJump, R"("CancelOn": 64, "Contacts": 1)"), With(doubleJump, R"("CancelOn": 16)"),
                     doubleJump, With(doubleJump, R"("CancelOn": 0)")});
    for (const int effect : {0, 1, 2, 3}) race.Apply(effect);
    race.Runner().NotifyGameplayEvent(GameplayEvents::TerrainContact, 0, TerrainContacts::Below);
    EXPECT_THAT(race.Listed(), ElementsAre(0, 1, 2, 3));
    race.Runner().NotifyGameplayEvent(GameplayEvents::TerrainContact, 0, TerrainContacts::Front);
    EXPECT_THAT(race.Listed(), ElementsAre(1, 2, 3));
    // Death ends effect 2, which has no CancelOn of its own. Effects 1 and 3 do have one, without
    // death in it, and survive.
    race.Runner().Kill(0, race.Runner(1).GetId(), EntityType::Player, 0);
    EXPECT_THAT(race.Listed(), ElementsAre(1, 3));

    race.Apply(2);  // to a dead runner
    race.Step();
    EXPECT_THAT(race.Listed(), ElementsAre(1, 3));
}

TEST(StatusEffects, ThoseWhoTrailSufferShorter) {
    QelmConfig config = ConfigWith({With(halfSlow, R"("Duration": 90)"), With(doubleJump, R"("Duration": 90)")});
    config.CatchUpConfig.BehindLeader = {{.Distance = Units(20), .EffectTimer = Units(0.75)}};
    config.CatchUpConfig.EffectTimer.AffectedStatusEffectsToRatios = {{Effect::Slow}};
    EffectRace race(config);
    // Puts runner 0 further behind the leader than the 20 units of the threshold.
    race.Place(1, race.Position(0) + Units(35, 0));
    race.Step();
    race.Apply(0);
    race.Apply(1);
    const IntList& ends = race.State().StatusEffectState.ExpiryFrames;
    // The slow is listed in the ratios and lasts 90 * 0.75 = 67.5 frames, cut to 67. The jump
    // effect isn't listed and keeps its 90. Only the last two entries are compared, as other
    // effects may stand before them.
    EXPECT_THAT(std::span(ends).last(2), ElementsAre(race.Frame() + 67, race.Frame() + 90));
}

TEST(StatusEffects, KindsChangeTheRunner) {
    using Read = double (*)(EffectRace&);
    // These readers have to stay without captures, or they wouldn't convert to the plain function
    // pointer Read.
    const Read acceleration = [](EffectRace& race) { return ToDouble(race.Speed().AccelerationMultiplier); };
    const Read topSpeed = [](EffectRace& race) { return ToDouble(race.Speed().TopSpeedMultiplier); };
    const Read forward = [](EffectRace& race) { return ToDouble(race.Velocity().X); };
    const Read upward = [](EffectRace& race) { return ToDouble(race.Velocity().Y); };
    constexpr const char* boost = R"("Type": 6, "SpeedBoost": {"SpeedBoostValue": 1310720})";
    constexpr const char* idle = R"("Type": 14, "SetIdle": {})";  // keeps the legs out of the velocity
    // Adds half to the acceleration, holds it for 10 frames and lets it fade over 20. After 11
    // frames the factor is 1.5, ten frames later it is halfway down at 1.25, and after 40 frames
    // it is 1.
    constexpr const char* fading = R"("Type": 7, "Duration": 50, "AccelerationMultiplier": {"OverTime": 2,
        "AccelerationIncreasePercentage": 32768, "DecreaseDelay": 10, "OverTimeDuration": 20})";
    // Holds a speed of 20 for three frames after a frame of delay, and half of it is left
    // afterwards: 20 after 4 frames, 10 after 5.
    constexpr const char* dash = R"("Type": 2, "Delay": 1, "Duration": 3, "FixedVelocity": {
        "Direction": {"Source": 3}, "Velocity": 1310720, "VelocityRetentionPercentage": 32768})";
    // Adds 4 to the speed but gives at least the minimum: from 10 a minimum of 12 leads to 14, one
    // of 20 to 20. The shift turns the whole number into a raw fixed point value.
    const auto burst = [](int minimum) {
        return Format(R"("Type": 5, "Delay": 1, "SpeedBurst": {{"Direction": {{"Source": 3}}, "AddedSpeed": 262144,
            "MinimumSpeed": {0}}})",
                      minimum << 16);
    };
    // A change over time has gone one frame less than the race has stepped: a rise from 1 to 2
    // over 8 frames stands at 1 + 2/8 = 1.25 after 3 frames. A modifier of 0.5 on a slow takes
    // away half of its loss, so the top speed is 0.75 instead of 0.5. Of a slow and a boost the
    // one applied later decides the acceleration. The velocity modifier works anew in every frame,
    // from 10 to 5 to 2.5.
    const struct {
        std::vector<std::string> effects;
        int frames;
        Read read;
        double expected;
    } cases[] = {
        {{fading}, 11, acceleration, 1.5},
        {{fading}, 21, acceleration, 1.25},
        {{fading}, 40, acceleration, 1},
        {{R"("Type": 12, "TopSpeedMultiplier": {"TopSpeedIncreasePercentage": 65536, "OverTime": 1,
             "OverTimeDuration": 8})"},
         3,
         topSpeed,
         1.25},
        {{R"("Type": 22, "SpeedModifier": {"Modifier": 32768, "OverTime": 2, "OverTimeDuration": 4})"},
         3,
         topSpeed,
         0.75},
        {{halfSlow, idle}, 3, forward, 5},
        {{halfSlow, R"("Type": 17, "SlowModifier": {"Modifier": 32768})"}, 1, topSpeed, 0.75},
        {{halfSlow}, 1, [](EffectRace& r) { return ToDouble(r.Runner().GetMod<ClimbMod>().ClimbMultiplier); }, 0.75},
        {{halfSlow, boost}, 1, acceleration, 1.5},
        {{boost, halfSlow}, 1, acceleration, 0.75},
        {{boost, idle}, 2, forward, 16.8},
        {{burst(12), idle}, 3, forward, 14},
        {{burst(20), idle}, 3, forward, 20},
        {{dash, idle}, 4, forward, 20},
        {{dash, idle}, 5, forward, 10},
        {{R"("Type": 4, "AdditiveVelocity": {"Direction": {"X": 65536}, "Speed": 1966080, "Accumulative": true})",
          idle},
         4,
         forward,
         16},
        {{R"("Type": 16, "VelocityModifier": {"XPos": 32768})", idle}, 2, forward, 2.5},
        {{R"("Type": 1, "CriticalMoment": {})"}, 5, upward, 0},
    };
    for (const auto& [effects, frames, read, expected] : cases) {
        EffectRace race(ConfigWith(effects));
        // High in the air, so that the ground doesn't interfere, and at a known speed of 10 from
        // which the expected velocities are reckoned.
        race.Place(0, race.Position() + Units(0, 40), Units(10, 0));
        for (int i = 0; i < std::ssize(effects); ++i) race.Apply(i);
        race.Step(frames);
        EXPECT_NEAR(read(race), expected, 0.02) << effects[0] << " after " << frames;
    }
}

TEST(StatusEffects, FlagsLastAsLongAsTheirEffectAlsoUnderRollbacks) {
    EffectRace race(
        {R"("Type": 21, "Freeze": {})", R"("Type": 8, "Stealth": {})", R"("Type": 3, "Invulnerability": {})"});
    // Reads the state afresh at each call, since the race steps in between. Three effects have to
    // raise all five flags.
    const auto flags = [&] {
        const PlayerState& state = race.State();
        return std::vector{state.IdleState.Active, state.BlockInputState.Active, state.ImmortalityState.Active,
                           state.StealthState.Active, state.InvulnerabilityState.Active};
    };
    for (const int effect : {0, 1, 2}) race.Apply(effect);
    race.Step(10);
    // The effects have the default duration of ten frames: still on after the tenth step, off
    // after the eleventh.
    EXPECT_THAT(flags(), testing::Each(true));
    race.Step();
    EXPECT_THAT(flags(), testing::Each(false));
    race.Step(30);
    EXPECT_EQ(race.CheckRollbacks().difference, "");
}

TEST(StatusEffects, UnknownAndFaultyEffectsAreReportedOnceAndDoNothing) {
    EffectRace race(
        {R"("Type": 12, "Delay": 1, "TopSpeedMultiplier": {"TopSpeedIncreasePercentage": 65536, "OverTime": 2})"});
    LogCapture log;
    // Written straight into the state, because there is no config under id 199 that Apply could
    // use.
    race.State().StatusEffectState.Add(199, race.Frame(), 0, 10);
    // Goes through several applications and frames, while the log must hold a single line for each
    // of the two problems. The factor stays at 1 all along.
    for (int i = 0; i < 3; ++i) {
        race.Apply(0);
        race.Step(2);
        EXPECT_EQ(race.Speed().TopSpeedMultiplier, Units(1));
    }
    EXPECT_THAT(log.Lines(), ElementsAre("warning Engine:Couldn't find a status effect of id 199!",
                                         "error Engine:The TopSpeedMultiplier Status Effect [200] is being applied "
                                         "over time but it's duration is set to zero."));
}

TEST(StatusEffects, ADurationBeyondTheLargestFrameWrapsAsOnTheServer) {
    // Added to any frame from 1 on, this duration exceeds the largest int and wraps to a negative
    // frame. The end then lies in the past, so the effect is dropped before it has doubled a jump.
    EffectRace race({With(doubleJump, R"("Delay": 1, "Duration": 2147483647)")});
    race.Apply(0);
    EXPECT_EQ(race.JumpFactors(3), "111");
    EXPECT_THAT(race.Listed(), IsEmpty());
}

TEST(StatusEffects, ATargetThatBlocksIsNotHit) {
    // This target value reaches the caster's owner, runner 0, as well as the runners in its target
    // list.
    EffectRace race({With(doubleJump, R"("Target": 6)"), R"("Type": 3, "Invulnerability": {})"});
    const StatusEffects effects{{race.Config().GetStatusEffect(FirstId)}};
    PowerupEntity& caster = race.Spawn(0, Sawblade, Units(0, 40));
    const auto cast = [&] {
        // Sets the targets anew for each cast, as the race steps between the two.
        caster.GetPowerupState(0).TargetState.Targets = {race.Runner(1).GetId(), 4000};
        effects.Apply(caster, 0);
    };
    cast();
    EXPECT_THAT(race.Listed(0), ElementsAre(0));
    EXPECT_THAT(race.Listed(1), ElementsAre(0));

    race.Apply(1, 1);
    race.Step();
    cast();
    // Runner 0 now has the effect twice. Runner 1 is invulnerable and keeps the one it had; what
    // was applied before the protection isn't taken away.
    EXPECT_THAT(race.Listed(0), ElementsAre(0, 0));
    EXPECT_THAT(race.Listed(1), ElementsAre(0, 1));

    // Removes both copies from the owner but leaves the target alone, though the ids are on its
    // list too.
    RemoveStatusEffects(caster, Targets::Owner, std::array{FirstId, FirstId + 1}, 0);
    EXPECT_THAT(race.Listed(0), IsEmpty());
    EXPECT_THAT(race.Listed(1), ElementsAre(0, 1));
}

// Jump isn't among the configured events and does nothing on either side. For hits, id 7 is asked
// for on both sides, and a hit without a parameter passes. For a pickup the id matters for own
// events but not for the owner's; for terrain contacts the direction matters for the owner's
// events but not for own ones.
TEST(StatusEffects, EventPairsFilterOwnEventsAndThoseOfTheOwnerApart) {
    using enum GameplayEvents;
    const struct {
        GameplayEvents event;
        EventParameter parameter;
        bool own, owners;
    } cases[] = {
        {OnHit, 7, true, true},
        {OnHit, 8, false, false},
        {OnHit, {}, true, true},
        {Pickup, 8, false, true},
        {Jump, {}, false, false},
        {TerrainContact, TerrainContacts::Below, true, true},
        {TerrainContact, TerrainContacts::Front, true, false},
    };
    EffectRace race({doubleJump});
    ApplyStatusEffectOnGameplayEventConfig config{.Delay = 2, .Events = {}};
    config.Events.push_back(
        {{{{race.Config().GetStatusEffect(FirstId)}}}, OnHit | Pickup | TerrainContact, TerrainContacts::Below, 7});
    PowerupEntity& caster = race.Spawn(0, Sawblade, Units(0, 40));
    ApplyStatusEffectOnGameplayEventBehavior onOwn(caster, race.Session(), config);
    ApplyStatusEffectOnOwnerGameplayEventBehavior onOwners(caster, race.Session(), config);
    // Also takes the effect away again, so that the next check isn't answered by an earlier
    // application.
    const auto wasApplied = [&] { return race.State().StatusEffectState.RemoveAll(FirstId) > 0; };

    // Both behaviors have a delay of 2 and have just been made, so these events must be lost.
    onOwn.OnGameplayEvent(OnHit, 0, 7);
    onOwners.OnOwnerGameplayEvent(OnHit, 0, 7);
    EXPECT_FALSE(wasApplied()) << "before the delay is over";
    race.Step(2);
    for (const auto& [event, parameter, own, owners] : cases) {
        onOwn.OnGameplayEvent(event, 0, parameter);
        EXPECT_EQ(wasApplied(), own) << static_cast<int>(event);
        onOwners.OnOwnerGameplayEvent(event, 0, parameter);
        EXPECT_EQ(wasApplied(), owners) << static_cast<int>(event);
    }
}

}  // namespace
}  // namespace Vantrell::Qelm
