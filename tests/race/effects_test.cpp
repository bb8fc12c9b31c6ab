/*
 * Checks what can be seen and heard of a runner's effects by changing the simulation's state,
 * running frames and then reading the scene and the recorded sounds. One fixture offers the
 * player's runner and a rival in a local race, and another makes the passives rest before a race
 * begins. The last one shows a single view of a session that is rewound and replayed, where
 * effects must neither repeat nor outlive a wrong guess. Views follow the state only when a frame
 * runs, so each change needs at least one frame before it can be checked.
 */
#include <algorithm>
#include <gmock/gmock.h>
#include <set>

#include "app/audio/audio_pool.h"
#include "avatars/render/mesh_to_texture.h"
#include "model/account/device_settings.h"
#include "model/config/config.h"
#include "platform/particles/particle_system.h"
#include "platform/renderers/line_renderer.h"
#include "platform/renderers/radial_sprite.h"
#include "race/camera/gameplay_camera.h"
#include "race/effects/splat.h"
#include "race/effects/status_effects.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/entities/powerup_catalogue.h"
#include "support/race/runner_effects.h"
#include "support/recorded_speaker.h"
#include "support/screens/test_screen.h"
#include "support/test_race.h"

namespace Vantrell::Game {
namespace {

constexpr int Frozen = 62, Stealth = 21, Dash = 29, Slimed = 67, Honeyed = 60;

// Counts from the moment the speaker was made, so a test sees the sounds of its whole race and not
// just those since its last step.
int64_t TimesHeard(const RecordedSpeaker& speaker, std::string_view clip) {
    return std::ranges::count_if(speaker.Sounds, [&](const auto& sound) { return sound.IsOf(clip); });
}

StatusEffectX& StatusOf(const Qelm::PlayerEntity& runner) {
    return *PartOf(runner, "StatusEffects").GetComponent<StatusEffectX>();
}

class RunnerEffects : public testing::Test {
protected:
    static ParticleSystem& Particles(const Qelm::PlayerEntity& runner, std::string_view name) {
        return *PartOf(runner, name).GetComponent<ParticleSystem>();
    }
    // Alpha tells how visible the runner is: 0 hidden, 0.5 half seen, 1 solid. The colour is the
    // flash laid over it, with black for none.
    static Color IntensityOf(const Qelm::PlayerEntity& runner) {
        return Player::GetPlayer(runner.GetId())->GetPicture().GetIntensity();
    }

    // Declared before the game, so it is already recording when the race starts and outlives it.
    // The references below need range to be built before them.
    RecordedSpeaker speaker;
    TestGame game;
    PowerupRange range{WithAllControls(game)};
    Qelm::PlayerEntity& own = range.Own();
    Qelm::PlayerEntity& rival = range.Rival();
};

TEST_F(RunnerEffects, EveryStatusEffectIsSeenAlsoInLowQualityAndWhatRivalsCauseIsHeard) {
    Storage::DeviceSettings->SetPerformanceQuality(false);
    const auto& table = FindAsset<StatusEffectVisuals>("Race/StatusEffects")->Visuals;
    // Walks the configuration and not the table of visuals, so a status effect that was added
    // without visuals fails here.
    for (const auto& [id, config] : range.Session().GetConfig().GetStatusEffects()) {
        // Names the effect in the message of a failure inside the loop.
        SCOPED_TRACE(config->DisplayName);
        const auto entry = std::ranges::find_if(table, [wanted = id](const IdToVisuals& visuals) {
            return std::ranges::count(visuals.StatusEffectIds, wanted) > 0;
        });
        ASSERT_NE(entry, table.end());
        EXPECT_TRUE(entry->Vfx || !entry->OnCreated.Vfx.empty());
        // Reads as a condition: an effect aimed at a target must have a sound, while for others it
        // is optional.
        EXPECT_TRUE(config->Target != Qelm::Targets::Target || !entry->OnCreated.AudioTags.empty());

        // Puts the runners back to the same spot, so that the distance run in earlier rounds
        // doesn't matter.
        PutRunnersAt(game, {10, 0.7f});
        GiveStatusEffect(own, id);
        // An effect shows only after its delay, so one more frame is needed to see it.
        game.RunFrames(config->Delay + 1);
        EXPECT_TRUE(StatusOf(own).IsShown(id));
        EXPECT_TRUE(PartOf(own, "Shown").GetComponentInChildren<Renderer>());
        // Taking the state away is enough; the view has to drop the effect on the next frame by
        // itself.
        own.GetPlayerState(0).StatusEffectState.Clear();
        game.RunFrames(1);
        EXPECT_FALSE(StatusOf(own).IsShown(id));
    }
}

TEST_F(RunnerEffects, AStatusEffectWaitsForItsDelay) {
    GiveStatusEffect(own, Honeyed);
    game.RunFrames(1);
    // One frame is still within the delay, the second is past it.
    EXPECT_FALSE(StatusOf(own).IsShown(Honeyed));
    game.RunFrames(1);
    EXPECT_TRUE(StatusOf(own).IsShown(Honeyed));
}

TEST_F(RunnerEffects, ARingTellsHowLongARunnerStaysSlow) {
    GiveStatusEffect(own, Slimed);
    game.RunFrames(own.GetSession().GetConfig().GetStatusEffect(Slimed).Duration / 2);
    const auto streams = PartOf(own, "StatusEffects").GetComponentsInChildren<ParticleSystem>();
    const auto ring =
        std::ranges::find(streams, "TimeLeft", [](ParticleSystem* system) { return system->GetObject()->Name; });
    ASSERT_NE(ring, streams.end());
    // The ring is a single particle whose remaining life stands for the time left. After half the
    // duration about half of it must remain.
    ASSERT_EQ((*ring)->GetParticleCount(), 1);
    const Particle& particle = (*ring)->GetParticles().front();
    EXPECT_NEAR(particle.RemainingLife / particle.Life, 0.5, 0.1);
}

TEST_F(RunnerEffects, DropsFallForAsLongAsTheRainLastsAlsoWhenThatIsProlonged) {
    constexpr int soaked = 64;
    GiveStatusEffect(own, soaked);
    game.RunFrames(4);
    // Searches again on each call, since the stream may be replaced and a kept pointer would then
    // dangle.
    const auto findDrops = [&]() -> ParticleSystem* {
        for (ParticleSystem* stream : PartOf(own, "Shown").GetComponentsInChildren<ParticleSystem>()) {
            if (stream->GetObject()->Name == "Stream") return stream;
        }
        return nullptr;
    };
    ASSERT_TRUE(findDrops());
    const float seconds = findDrops()->Duration;
    game.RunFrames(30);
    EXPECT_GT(findDrops()->GetTime(), 0.9f);
    // The rain is the only effect given, so it has the first slot. Thirty more frames are one
    // second, which the stream's duration must grow by.
    own.GetPlayerState(0).StatusEffectState.ExpiryFrames[0] += 30;
    game.RunFrames(2);
    EXPECT_NEAR(findDrops()->Duration, seconds + 1, 0.01);
    // The stream had run for over 0.9 seconds; a time near zero shows that it began anew with the
    // longer duration.
    EXPECT_LT(findDrops()->GetTime(), 0.2f);
}

// No passive of the catalogue rests, so all are made to.
class RestingPassives : public testing::Test {
protected:
    // Writes through const into the configuration and catalogue that races read, so it has to
    // happen before a race starts. That is why the test makes its range itself.
    RestingPassives() {
        constexpr Qelm::CooldownConfig cooldown{.StartingCooldown = 60, .Cooldown = 60};
        for (const auto& [id, powerup] : Config::QelmConfig().GetPowerups()) {
            if (!Change(id, Qelm::StateKind::Passive)) continue;
            const_cast<Qelm::PowerupConfig&>(*powerup).PassiveCooldownConfig = cooldown;
        }
    }
    // The catalogue outlives the fixture, so the kind of its rows is set again for the tests that
    // come after.
    ~RestingPassives() override {
        for (const auto& [id, powerup] : Config::QelmConfig().GetPowerups()) Change(id, Qelm::StateKind::Powerup);
    }

    // Returns false and changes nothing for an unknown type or one that isn't passive, which the
    // constructor uses to skip it.
    static bool Change(int type, Qelm::StateKind state) {
        auto* row = const_cast<Qelm::CatalogueRow*>(Qelm::FindPowerupType(type));
        if (!row || !row->IsPassive()) return false;
        row->state = state;
        return true;
    }

    TestGame game;
};

TEST_F(RestingPassives, FillARingOverThePlayersOwnRunner) {
    const PowerupRange range(game);
    const SceneObject& ring = PartOf(range.Own(), "Rest");
    EXPECT_TRUE(ring.IsActive());
    // The cooldown lasts 60 frames, so 0.6 means that about 36 have passed. Sixty more are sure to
    // fill the ring.
    EXPECT_NEAR(ring.GetComponent<RadialSprite>()->GetFill(), 0.6, 0.1);
    game.RunFrames(60);
    EXPECT_EQ(ring.GetComponent<RadialSprite>()->GetFill(), 1);
    EXPECT_FALSE(PartOf(range.Rival(), "Rest").IsActive());
}

TEST_F(RunnerEffects, ASlamShakesTheCamera) {
    JumpAndSlam(game, range);
    game.RunFrames(1);
    EXPECT_GT(Particles(own, "Slam").GetParticleCount(), 0);
    // Asks the shake itself for its offset, so the camera's own movement can't be mistaken for it.
    EXPECT_NE(GameplayCamera::GetCameraShakeOffsetter()->GetVerticalOffset(0.02f), 0);
    EXPECT_EQ(TimesHeard(speaker, "Race/Slam"), 1);
}

TEST_F(RunnerEffects, AKnockedOutRunnerIsHiddenAndComesBackFlashing) {
    CrashIntoWall(own);
    game.RunFrames(2);
    EXPECT_EQ(IntensityOf(own).A, 0);
    EXPECT_TRUE(PartOf(own, "Dazed").IsActive());

    while (own.IsDead(0)) game.RunFrames(1);
    // The view needs a frame or two after the runner is alive to show it again.
    game.RunFrames(2);
    EXPECT_EQ(IntensityOf(own).A, 1);
    EXPECT_GT(IntensityOf(own).R, 0);
    EXPECT_FALSE(PartOf(own, "Dazed").IsActive());
    EXPECT_EQ(TimesHeard(speaker, "Race/KnockedOut"), 1);
    EXPECT_EQ(TimesHeard(speaker, "Race/Respawn"), 1);

    while (Player::GetPlayer(own.GetId())->IsRespawning()) game.RunFrames(1);
    // Only when the respawn is over does the flash end and the runner look as before.
    EXPECT_EQ(IntensityOf(own), Color::Black);
}

TEST_F(RunnerEffects, ARivalLandsHalfAsLoudBesideThePlayer) {
    // Placed at a height of 4, so that both runners fall and land within the second and a half
    // that follows.
    PutRunnersAt(game, {10, 4});
    game.RunFor(1.5);
    std::set<float> volumes;
    for (const RecordedSpeaker::Sound& sound : speaker.Sounds) {
        if (sound.IsOf("Race/Land") || sound.IsOf("Race/Land2") || sound.IsOf("Race/Land3"))
            volumes.insert(sound.Settings.Volume);
    }
    // The set drops repeats and sorts, so however many landings there were, exactly two volumes
    // may remain, with 0.175 half of 0.35.
    EXPECT_THAT(volumes, testing::ElementsAre(0.175f, 0.35f));
}

TEST_F(RunnerEffects, NothingGivesASneakingRivalAway) {
    for (Qelm::PlayerEntity* runner : {&own, &rival}) GiveStatusEffect(*runner, Stealth);
    game.RunFrames(20);
    // Players still see their own sneaking runner at half strength, while a rival vanishes
    // altogether.
    EXPECT_EQ(IntensityOf(own).A, 0.5f);
    EXPECT_EQ(IntensityOf(rival).A, 0);
    // Hiding the body is not enough: dust or a trail would show where the rival runs, so each
    // renderer among its effects is checked.
    for (const Renderer* renderer : PartOf(rival, "Effects").GetComponentsInChildren<Renderer>()) {
        EXPECT_FALSE(renderer->IsSeenBy(Camera::GetMain())) << renderer->GetObject()->GetPath();
    }
}

TEST_F(RunnerEffects, OnlyHighQualityHasDustAndDebris) {
    EXPECT_TRUE(Particles(own, "RunningDust").IsPlaying());
    Storage::DeviceSettings->SetPerformanceQuality(false);
    game.RunFrames(1);
    EXPECT_FALSE(Particles(own, "RunningDust").IsPlaying());

    PartOf(own, "Splat").GetComponent<SplatEffect>()->ActivateBones(1000);
    EXPECT_FALSE(FindObject("Tuft"));
    CrashIntoWall(own);
    game.RunFrames(6);
    // The marks of a crash belong to the effects that stay in low quality.
    EXPECT_GT(Particles(own, "Marks").GetParticleCount(), 0);

    Storage::DeviceSettings->SetPerformanceQuality(true);
    // The same call as before, now with debris, which proves that the quality setting held it
    // back.
    PartOf(own, "Splat").GetComponent<SplatEffect>()->ActivateBones(1000);
    EXPECT_TRUE(FindObject("Tuft"));
}

TEST_F(RunnerEffects, ASplatWithoutMarksLeavesNone) {
    game.Files["templates/bare.json"] = R"({"name": "Bare", "place": {"position": [24, 1, 0]}, "components": [
        {"component": "ScorchEffect", "_directionData": [{"Dir": [0, -1]}]}]})";
    auto& scorch = *FindTemplate("Bare")->Clone()->GetComponent<ScorchEffect>();
    // Read after the clone, which changes the hierarchy itself. An unchanged version afterwards
    // means that the splat made no object.
    const int64_t version = SceneObject::GetHierarchyVersion();
    scorch.Activate(0);
    scorch.ActivateBones(1000);
    EXPECT_EQ(SceneObject::GetHierarchyVersion(), version);
}

TEST_F(RunnerEffects, OnlyThePlayersOwnRunnerIsMarked) {
    EXPECT_TRUE(PartOf(own, "Own").IsActive());
    EXPECT_FALSE(PartOf(rival, "Indicator").GetComponentInChildren<Renderer>());
}

TEST_F(RunnerEffects, EnemyMeansNeitherThePlayerNorItsTeam) {
    game.Files["templates/foe.json"] = R"({"name": "Foe", "children": [{"name": "Horns", "id": "horns"}],
        "components": [{"component": "EffectWhile", "_conditions": ["Enemy"], "_targets": ["#horns"]}]})";
    // Both runners get the same template, so only the condition can make the horns differ.
    for (const Qelm::PlayerEntity* runner : {&own, &rival}) FindTemplate("Foe")->Clone(&PartOf(*runner, "Effects"));
    game.RunFrames(2);
    EXPECT_FALSE(PartOf(own, "Horns").IsActive());
    EXPECT_TRUE(PartOf(rival, "Horns").IsActive());
}

TEST_F(RunnerEffects, TheGuidePointsWhereTheStickAims) {
    own.GetPlayerState(0).InventoryState.PowerupID = 7001;
    game.RunFrames(2);
    // The drag points at atan(62 / 60), about 45.9 degrees, and the aim snaps to steps of five,
    // which gives the 45 below.
    HoldStick(game, ControlKind::Powerup, {60, 62});
    const SceneObject& guide = PartOf(own, "Guide");
    EXPECT_TRUE(guide.IsActive());
    EXPECT_NEAR(guide.GetTransform().GetRotation().ToEuler().Z, 45, 0.1);

    game.TouchUp({});
    game.RunFrames(2);
    EXPECT_FALSE(guide.IsActive());
}

TEST_F(RunnerEffects, AHeldSpecialShowsItsReachAfterAMoment) {
    // A special that still rests would show no reach, so its cooldown is ended first.
    own.GetPlayerState(0).SpecialState.EndCooldownFrame = 0;
    game.RunFrames(2);
    HoldStick(game, ControlKind::Special, {});
    const SceneObject& reach = PartOf(own, "Reach");
    // Not yet there just after the touch, so a quick tap doesn't flash it; eight frames later it
    // is.
    EXPECT_FALSE(reach.IsActive());
    game.RunFrames(8);
    EXPECT_TRUE(reach.IsActive());
    EXPECT_NEAR(reach.GetComponent<LineRenderer>()->Points.at(0).Y, 0.4 - 5.2, 0.01);
}

TEST_F(RunnerEffects, TheReachOfASpecialShowsWhileItRestsIfItsTemplateAllowsThat) {
    // The object is called Ahead and its part Area, so the search for Reach further down still
    // finds the one that the runner already had.
    game.Files["templates/reach.json"] = R"({"name": "Ahead", "components": [
        {"component": "ActionAimPreview", "_area": "#area", "_outline": "#area", "_fill": "#fill"}], "children": [
        {"name": "Area", "id": "area", "active": false, "components": [{"component": "LineRenderer"}], "children": [
            {"name": "Fill", "id": "fill", "components": [{"component": "MeshRenderer"}]}]}]})";
    FindTemplate("Reach")->Clone(&PartOf(own, "Effects"));
    // Far beyond any frame this test gets to, so the special rests throughout.
    own.GetPlayerState(0).SpecialState.EndCooldownFrame = 100000;
    game.RunFrames(2);
    HoldStick(game, ControlKind::Special, {});
    game.RunFrames(8);
    EXPECT_TRUE(PartOf(own, "Area").IsActive());
    EXPECT_FALSE(PartOf(own, "Reach").IsActive());
}

TEST_F(RunnerEffects, ConfettiWaitsForTheServerAndFallsOnce) {
    game.RunFrames(30);
    EXPECT_FALSE(Particles(own, "Confetti").IsPlaying());
    // Both runners are confirmed at once, to show that only the player's own gets confetti and
    // that its sound comes once.
    own.ServerConfirmedDone = rival.ServerConfirmedDone = true;
    game.RunFrames(40);
    EXPECT_TRUE(Particles(own, "Confetti").IsPlaying());
    EXPECT_FALSE(Particles(rival, "Confetti").IsPlaying());
    EXPECT_EQ(TimesHeard(speaker, "Ui/Confetti"), 1);
}

TEST(AfterImages, TrailADashAndFade) {
    TestScreen<TestGame> screen(320, 180);
    const PowerupRange range(screen.Stage);
    GiveStatusEffect(range.Own(), Dash);
    for (int frame = 0; frame < 7; ++frame) screen.TakePicture();
    // Counts only the renderers that are working, so images that have faded and been switched off
    // are left out even if their objects remain.
    const auto countImages = [&] {
        const auto meshes = PartOf(range.Own(), "Effects").GetComponentsInChildren<MeshRenderer>();
        return std::ranges::count_if(meshes, &MeshRenderer::IsWorking);
    };
    EXPECT_GT(countImages(), 1);
    screen.Stage.RunFrames(30);
    EXPECT_EQ(countImages(), 0);
}

// A rival's view in a session with a history, which no driver runs.
class RolledBackEffects : public testing::Test {
protected:
    RolledBackEffects() {
        // No local race is started here, so the fixture asks for the audio pooler itself and ties
        // the view to its runner and session by hand.
        QelmAudioPooler::GetAudioSourcePooler();
        race.SkipCountdown();
        // Thirty steps of history leave room for the rewinds of 25 frames in the tests.
        race.Step(30);
        Player& view = *FindTemplate("Race/Runner")->Clone()->GetComponent<Player>();
        view.SetEntity(&race.Runner());
        view.SetSession(&race.Session());
        game.RunFrames(1);
    }

    // Each round steps once, goes back and replays the same number of frames, and only then lets
    // the view look. The session gains one frame per round, but with 25 rolled back the view gets
    // the same events again and again.
    void Run(int frames, int framesRolledBack = 0) {
        for (; frames > 0; --frames) {
            race.Step();
            race.Session().Rewind(framesRolledBack);
            race.Session().FastForward(framesRolledBack);
            game.RunFrames(1);
        }
    }

    RecordedSpeaker speaker;
    Qelm::TestRace race;
    TestGame game;
};

TEST_F(RolledBackEffects, AStatusEffectBeginsAndEndsOnce) {
    GiveStatusEffect(race.Runner(), Frozen);
    // The effect is put straight into the state and a replay wouldn't give it again. After 26
    // frames a rewind of 25 no longer reaches back before it.
    Run(26);
    const int made = PartOf(race.Runner(), "Shown").GetChildCount();
    Run(40, 25);  // also across its thaw

    EXPECT_EQ(TimesHeard(speaker, "Race/Frozen"), 1);
    EXPECT_EQ(TimesHeard(speaker, "Race/Thawed"), 1);
    EXPECT_FALSE(StatusOf(race.Runner()).IsShown(Frozen));
    // The same number of children as before the rollbacks, so no replay has left another copy
    // behind.
    EXPECT_EQ(PartOf(race.Runner(), "Shown").GetChildCount(), made);
}

TEST_F(RolledBackEffects, AWrongGuessIsTakenAway) {
    GiveStatusEffect(race.Runner(), Frozen);
    Run(3);
    EXPECT_TRUE(StatusOf(race.Runner()).IsShown(Frozen));
    // Four frames after the effect was given, a rewind of 8 goes back before it and the replay
    // runs without it, so the view has to take it off.
    Run(1, 8);
    EXPECT_FALSE(StatusOf(race.Runner()).IsShown(Frozen));
}

TEST_F(RolledBackEffects, ASlamLandsOnce) {
    race.Press(0, {.Jump = true});
    Run(8, 25);
    race.Press(0, {.SlamButton = true});
    // Long enough for the landing to be replayed many times, yet its sound may come only once.
    Run(50, 25);
    EXPECT_EQ(TimesHeard(speaker, "Race/Slam"), 1);
}

}  // namespace
}  // namespace Vantrell::Game
