/*
 * Checks that an EffectsTrigger plays and stops particle systems by the parameters of the animator
 * beside it. The fixture writes a small animation and a template into the test stage, clones the
 * template and binds the followers to its animator. Each call of PlaysAt then sets both
 * parameters, runs one frame and reads the result.
 */
#include "avatars/motion/effects_trigger.h"

#include <gtest/gtest.h>

#include "support/screens/test_stage.h"

namespace Vantrell::Game {
namespace {

class AnEffectsTrigger : public testing::Test {
protected:
    AnEffectsTrigger() {
        stage.Files["animations/paced.anim"] = "float Pace\nbool OnGround\nclip Idle 1\n0: . x 1\n";
        // The first list asks for a Pace above 0.5. The second stops the sparks if either of its
        // conditions holds. Death is no parameter of the paced animation, so a condition on it
        // must not count as 0, or the sparks would stop in every case.
        stage.Files["templates/shoes.json"] = R"({"name": "Shoes", "components": [
            {"component": "Animator", "_controller": "Paced"},
            {"component": "EffectsTrigger", "Setups": [{"ParticleSystems": ["#sparks"], "ConditionLists": [
                {"Conditions": [{"Name": "Pace", "Comparison": "Greater", "Value": 0.5}]},
                {"Type": "Stop", "Condition": "Any", "Conditions": [{"Name": "OnGround", "Value": 0}, {"Name": "Death", "Value": 0}]}]}]}],
            "children": [{"name": "Sparks", "id": "sparks", "components": [
                {"component": "ParticleSystem", "_sprites": ["Particles/Dot"], "_loops": true, "_playsOnAwake": false}]}]})";
        shoes = FindTemplate("Shoes")->Clone();
        AnimatorFollower::BindAll(*shoes->GetComponent<Animator>());
    }

    bool PlaysAt(float pace, bool isOnGround) {
        shoes->GetComponent<Animator>()->SetFloat("Pace", pace);
        shoes->GetComponent<Animator>()->SetBool("OnGround", isOnGround);
        stage.RunFrames(1);
        return shoes->GetComponentInChildren<ParticleSystem>()->IsPlaying();
    }

    TestStage stage;
    SceneObject* shoes = nullptr;
};

TEST_F(AnEffectsTrigger, FollowsTheAnimatorAndRatherStopsThanPlays) {
    // The comparison is strict, so exactly 0.5 does not start the sparks.
    EXPECT_FALSE(PlaysAt(0.5f, true));
    EXPECT_TRUE(PlaysAt(0.6f, true));
    EXPECT_TRUE(PlaysAt(0, true));  // nothing says stop
    // Both lists are met here, and the stop wins.
    EXPECT_FALSE(PlaysAt(0.6f, false));

    shoes->GetComponent<EffectsTrigger>()->EnabledRequirement = [] { return false; };
    EXPECT_FALSE(PlaysAt(0.6f, true));
}

TEST_F(AnEffectsTrigger, ControlsTheSystemsOfTheRigThatItIsMergedTo) {
    // The rig starts without a trigger, and its Sparks has the name but is given no id. After the
    // merge the setup has to point at this system, not at the one of the shoes.
    SceneObject& rig = *SceneObject::Create("Rig");
    auto* sparks = SceneObject::Create("Sparks", &rig)->AddComponent<ParticleSystem>();
    shoes->GetComponent<EffectsTrigger>()->MergeTo(rig);
    EXPECT_EQ(rig.GetComponent<EffectsTrigger>()->Setups.at(0).ParticleSystems.at(0).Get(), sparks);
}

}  // namespace
}  // namespace Vantrell::Game
