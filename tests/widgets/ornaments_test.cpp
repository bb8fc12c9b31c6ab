/*
 * Checks decorative components over time: turning, swelling, colour changes, particles and a
 * shifting background. Each test clones a template written in JSON, lets game time pass and
 * compares transforms, velocities or colours with the expected state. Clones and materials are
 * also checked for what must remain apart, such as a shared asset that keeps its colour.
 */
#include <gtest/gtest.h>

#include "platform/particles/particle_system.h"
#include "platform/renderers/sprite_renderer.h"
#include "support/screens/test_stage.h"
#include "widgets/ornaments/gradient_shift.h"

namespace Vantrell::Game {
namespace {

TEST(Ornaments, TurnSwellAndChangeColourUntilTheirTimeIsUp) {
    TestStage stage;
    stage.Files["templates/bauble.json"] = R"({"name": "Bauble", "components": [
        {"component": "SpriteRenderer"}, {"component": "Rotate", "_speed": 90}, {"component": "SineScale"},
        {"component": "ColorOverSine"}, {"component": "DestroyAfterSeconds"}],
        "children": [{"name": "Upright", "components": [{"component": "Billboard"}]}]})";
    const Ref<SceneObject> bauble = FindTemplate("Bauble")->Clone();

    // At 90 degrees a second, half a second gives 45, with some room for the length of a frame.
    // The child with the billboard must stay upright while its parent turns, and at this moment
    // the scale stands at 1.25 with no red left.
    stage.RunFor(0.5);
    EXPECT_NEAR(bauble->GetTransform().GetRotation().ToEuler().Z, 45, 4);
    EXPECT_NEAR(bauble->GetChild(0)->GetTransform().GetRotation().Z, 0, 1e-4);
    EXPECT_NEAR(bauble->GetTransform().GetLocalScale().X, 1.25, 0.01);
    EXPECT_NEAR(bauble->GetComponent<SpriteRenderer>()->Color.R, 0, 0.01);

    // After 1.1 seconds in all the object has destroyed itself, which turns the Ref false.
    stage.RunFor(0.6);
    EXPECT_FALSE(bauble);
}

// The speed is drawn from 1 to 9, so two systems agree only if they share a seed. Switching the
// parent off and on must draw a new seed that both share again.
TEST(Ornaments, AStarAndItsGlowFlyAlikeAndElsewhereEachTime) {
    TestStage stage;
    stage.Files["templates/spark.json"] = R"({"name": "Spark", "components": [
        {"component": "SyncParticleRandomSeeds", "SyncRandomizeParticleSystems": ["#star", "#glow"]}], "children": [
        {"name": "Star", "id": "star", "components": [{"component": "ParticleSystem", "_sprites": ["Particles/Star"], "_burst": 1, "_speed": [1, 9]}]},
        {"name": "Glow", "id": "glow", "components": [{"component": "ParticleSystem", "_sprites": ["Particles/Dot"], "_burst": 1, "_speed": [1, 9]}]}]})";
    SceneObject& spark = *FindTemplate("Spark")->Clone();
    // Each burst has one particle, and front needs it to exist, so a frame is run before each
    // reading.
    const auto fly = [&](int child) {
        return spark.GetChild(child)->GetComponent<ParticleSystem>()->GetParticles().front().Velocity;
    };
    stage.RunFrames(1);
    const Vector3 first = fly(0);
    EXPECT_EQ(first, fly(1));
    spark.SetActive(false);
    spark.SetActive(true);
    stage.RunFrames(1);
    EXPECT_EQ(fly(0), fly(1));
    EXPECT_NE(first, fly(0));
}

// The haze takes the new colour but keeps its own alpha of about one half. The sky changes its own
// copy of the material, so the asset stays white for others that use it.
TEST(Ornaments, ABackgroundShiftsAndComesBackWithItsOwnAlpha) {
    TestStage stage;
    stage.Files["assets/dawn.json"] = R"({"asset": "Material", "_shader": "UI/Gradient"})";
    stage.Files["templates/sky.json"] = R"({"name": "Sky", "id": "sky", "rectangle": {},
        "look": {"component": "Shape", "_material": "Dawn"},
        "components": [{"component": "BgGradientShift", "_gradient": "#sky", "_bg": "#haze"}],
        "children": [{"name": "Haze", "id": "haze", "rectangle": {}, "look": {"component": "Shape", "_color": "#FFFFFF80"}}]})";
    SceneObject& sky = *FindTemplate("Sky")->Clone();
    const Graphic& haze = *sky.GetChild(0)->GetComponent<Graphic>();
    const Color before = haze.GetColor();

    sky.GetComponent<BgGradientShift>()->ChangeTo({Color::Black, Color::Black, Color::Black}, Color::Black);
    // Both shifts get 1.1 seconds to finish, since the colours are compared exactly.
    stage.RunFor(1.1);
    EXPECT_EQ(haze.GetColor(), Color::Black.WithAlpha(before.A));
    EXPECT_EQ(sky.GetComponent<Graphic>()->GetMaterial()->GetColor("_ColorTop"), Color::Black);
    EXPECT_EQ(FindAsset<Material>("Dawn")->GetColor("_ColorTop"), Color::White);

    sky.GetComponent<BgGradientShift>()->RestoreDefault();
    stage.RunFor(1.1);
    EXPECT_EQ(haze.GetColor(), before);
}

}  // namespace
}  // namespace Vantrell::Game
