/*
 * Checks the animation language and the Animator that plays it, from key times and easing up to
 * state machines, layers and error messages. A test writes the text of a file into an AnimatedRig,
 * which loads it as a controller for a small skeleton, then steps the time by hand and reads the
 * parts' transforms. A text may hold clips alone or add parameters, layers and states. An update
 * looks at transitions before it moves time on, so a state that reaches its end is left by the
 * next update, even one of 0 seconds.
 */
#include "platform/animation/animator.h"

#include <gmock/gmock.h>

#include "foundation/format.h"
#include "platform/animation/parameter_cache.h"
#include "platform/canvas/canvas_group.h"
#include "platform/objects/object_fields.h"
#include "platform/renderers/sprite_renderer.h"
#include "platform/scenes/data_check.h"
#include "support/screens/test_stage.h"

namespace Vantrell {
namespace {

using testing::ElementsAre;

// Collects what clips call. Naming the operations in Type is what lets a clip find Note and Take;
// Heard then shows the calls in their order.
class ClipListener final : public Component {
public:
    static const ObjectType<ClipListener> Type;
    void Note(const std::string& word) { Heard += word; }
    void Take(SceneObject* object) { Heard += object->Name; }

    std::string Heard;
};
const ObjectType<ClipListener> ClipListener::Type{"ClipListener", Operation<&ClipListener::Note>(),
                                                  Operation<&ClipListener::Take>()};

// Hips, which rest at a height of 1, carry Spine and two legs; Spine carries Head.
struct AnimatedRig {
    explicit AnimatedRig(const std::string& text) {
        // The text has to be in place before FindAsset looks for "Test" below.
        stage.Files["animations/test.anim"] = text;
        SceneObject* hips = SceneObject::Create("Hips", root);
        hips->GetTransform().SetLocalPosition({0, 1});
        SceneObject::Create("Head", SceneObject::Create("Spine", hips));
        for (const char* leg : {"LegL", "LegR"}) SceneObject::Create(leg, hips);
        animator.SetController(FindAsset<AnimationController>("Test"));
    }
    Transform& operator[](std::string_view part) const { return root->FindByName(part)->GetTransform(); }
    float X(std::string_view part) const { return (*this)[part].GetLocalPosition().X; }
    Vector3 Turn(std::string_view part) const { return (*this)[part].GetLocalRotation().ToEuler(); }
    // Steps the time and names the state that the layer is heading for: during a fade the next
    // one, otherwise the current one. GetCurrentState still gives the old state until a fade ends.
    std::string_view After(float seconds, int layer = 0) {
        animator.Update(seconds);
        return (animator.IsInTransition(layer) ? animator.GetNextState(layer) : animator.GetCurrentState(layer)).Name;
    }

    // Must stay the first member, as root and animator are created on this stage and it has to
    // outlive them.
    TestStage stage;
    SceneObject* root = SceneObject::Create("Rig");
    Animator& animator = *root->AddComponent<Animator>();
};

TEST(Clips, LeadFromKeyToKey) {
    // Linear goes from 2 to 4 in 2 s, so at 0.5 s it is at 2.5. InQuad gives 0.5 * 0.5 * 4 = 1.
    // Without a named ease a key is approached smoothly: at a quarter, 3/16 - 2/64 = 0.15625 of 4
    // is 0.625. A loop leads from its last key to its first: 5.5 s is 1.5 s into a round of 2,
    // halfway back from 4 to 2, hence 3.
    const struct {
        const char* clip;
        float time, x;
    } cases[] = {
        {"clip A 2 Linear\n 0: Head x 2\n 100%: Head x 4", 0.5f, 2.5f},
        {"clip A 2 Linear\n 1: Head x 4", 0.5f, 2},  // from rest
        {"clip A 2 Linear\n 1: Head x 4", 9, 4},
        {"clip A 2\n 1 InQuad: Head x 4", 0.5f, 1},
        {"clip A 2\n 1 Step: Head x 4", 0.9f, 0},
        {"clip A 2\n 1: Head x 4", 0.25f, 0.625f},
        {"clip A 3\n 1: Head x 1\n 2: Head x 2\n 3: Head x 3", 1.25f, 1.25f},  // flows through
        {"clip A 3\n 1: Head x 5\n 3: Head x 5", 1.5f, 5},                     // and never beyond
        {"clip A 2 loop Linear\n 0: Head x 2\n 1: Head x 4", 5.5f, 3},
        {"clip A 4 loop Linear\n 1: Head x 2\n 3: Head x 6", 0, 4},
        {"clip A 2 Linear\n 0: Head x 4\n 1: Hips x 1\n 2: rest", 1, 2},
        {"pose P: Hips x 1,\n Head x 8\nclip A 2\n 0: P .25", 1, 2},
        {"clip A 2\n 0: Head x 3\n 1: Head x 1\n 2: like 0%  // again", 2, 3},
    };
    // A part that a key doesn't mention is led past it to its next key, as Head from 4 to rest in
    // the case with Hips. A number after a pose scales it: .25 of 8 is 2.
    for (const auto& [clip, time, x] : cases) {
        AnimatedRig rig(clip);
        rig.animator.Update(time);
        EXPECT_NEAR(rig.X("Head"), x, 1e-4) << clip;
    }
}

TEST(Clips, CountFromRestAndMirror) {
    AnimatedRig rig("clip A 2\n 0: Hips y .5 s 2, Leg* 20 z 1, Tail 5\n 1: LegL 10 0 30\n 2: mirror 1");
    rig.animator.Update(0);
    // Positions are added to rest, 1 + .5. Leg* sets both legs, and the right one gets z with the
    // opposite sign, while its turn of 20 keeps its sign.
    EXPECT_EQ(rig["Hips"].GetLocalPosition(), Vector3(0, 1.5f, 0));
    EXPECT_EQ(rig["Hips"].GetLocalScale(), Vector3(2, 2, 2));
    EXPECT_EQ(rig["LegR"].GetLocalPosition().Z, -1);
    EXPECT_NEAR(rig.Turn("LegR").Z, 20, 1e-3);
    rig.animator.Update(2);
    // Mirroring gives the right leg what the left one had at 1 s, with the turn about X reversed
    // and the one about Z unchanged.
    EXPECT_LT((rig.Turn("LegR") - Vector3(-10, 0, 30)).Length(), 1e-3);
    // A part that the skeleton lacks is reported here and doesn't stop the rest of the clip.
    EXPECT_THAT(rig.animator.FindMissingParts(), ElementsAre("Tail"));

    const int64_t version = rig["LegR"].GetVersion();
    // The clip is over after 2 s and doesn't loop, so further frames compute the same pose and
    // must not write it.
    rig.stage.RunFrames(3);
    EXPECT_EQ(rig["LegR"].GetVersion(), version) << "what stands still isn't touched";
    rig.animator.Rebind();
    EXPECT_EQ(rig["Hips"].GetLocalScale(), Vector3(1, 1, 1));
}

TEST(Clips, FindTheSideAnywhereInAName) {
    const AnimatedRig rig("pose P: RigLLeg1 5, RigRibs 5, ArmR/HandR 5\nclip A 1\n 0: mirror P");
    // The rig has none of these parts, so the list shows the names after mirroring. L and R change
    // places in the middle of a name and in both parts of a path, but the R of Ribs is no side,
    // since a small letter follows.
    EXPECT_THAT(rig.animator.FindMissingParts(), ElementsAre("ArmL/HandL", "RigRLeg1", "RigRibs"));
}

TEST(Clips, ColourFadeAndSwitch) {
    AnimatedRig rig(
        "clip A 2 Linear\n 0: Head #000000 alpha 1, Hips alpha 0\n"
        " 2: Head #FF0000 alpha 0, Hips alpha 1, LegL on");
    // The components are added after the controller was set, and the clip must still find them.
    const auto* sprite = rig["Head"].GetObject()->AddComponent<SpriteRenderer>();
    const auto* group = rig["Hips"].GetObject()->AddComponent<CanvasGroup>();
    rig.animator.Update(0.5f);
    // A quarter of the way: red has risen to 0.25 and alpha has fallen to 0.75.
    EXPECT_EQ(sprite->Color, (Color{0.25f, 0, 0, 0.75f}));
    EXPECT_EQ(group->GetAlpha(), 0.25f);
    // A part that a later key turns on is off until that key.
    EXPECT_FALSE(rig["LegL"].GetObject()->IsActive());
    rig.animator.Update(1.5f);
    EXPECT_TRUE(rig["LegL"].GetObject()->IsActive());
}

TEST(Clips, MakeEachCallOnceInARound) {
    // Head has no listener, so the call addressed to it goes nowhere and is no error.
    AnimatedRig rig("clip A 1 loop\n 0: Note(a), Head.Note(nobody)\n .5: Take(Test/Dust)\nclip B 1\n 1: Note(end)");
    rig.stage.Files["templates/test/dust.json"] = R"({"name": "D"})";
    const auto* listener = rig.root->AddComponent<ClipListener>();
    // Eight steps make two full rounds. The step that lands on 2 s leaves the call at the start of
    // the third round to the step after it, and by then B is playing; so "a" is heard twice.
    for (int i = 0; i < 8; ++i) rig.animator.Update(0.25f);
    rig.animator.Play("B");
    for (int i = 0; i < 8; ++i) rig.animator.Update(0.25f);
    // B doesn't loop: its call at the very end is made once, however long it stays there. "D" is
    // the name inside the template, not that of its file.
    EXPECT_EQ(listener->Heard, "aDaDend");
}

// Two layers listen to the same trigger, Hop. A state plays the clip of its own name unless a
// colon names another or nothing; a transition can start from several states, from a tag such as
// Air, or from any state. One without a condition, like that of Jump, waits for the end of the
// clip.
constexpr const char* hopper = R"(
float Pace
bool Dead OnGround = 1
trigger Hop "Be hit"
layer Base fade 0
any -> Death if Dead
any -> Hit if "Be hit"
state Idle
  -> Run if Pace > .5 OnGround fade 1
state Run speed Pace
  -> Idle if Pace <= .5
Idle Run -> Jump if Hop
state Jump tag Air: Idle
  -> Fall
state Fall tag Air: nothing
Air -> Idle if !OnGround or Pace = 7
state Hit: Run
  -> Idle at 50%
state Death: nothing
layer Echo fade 0
state Default: nothing
  -> Heard if Hop
state Heard: nothing
clip Idle 2
0: Head x 0
clip Run 1 loop
0: Head x 8
)";

TEST(Animator, FollowsItsTransitions) {
    AnimatedRig rig(hopper);
    Animator& animator = rig.animator;
    EXPECT_EQ(rig.After(1), "Idle");
    animator.SetFloat("Pace", 2);
    EXPECT_EQ(rig.After(0.25f), "Run");
    EXPECT_TRUE(animator.GetCurrentState().IsName("Idle"));
    // The fade takes 1 s and a quarter of it has passed, so Head has a quarter of the 8 that Run
    // asks for.
    EXPECT_EQ(rig.X("Head"), 2);
    rig.After(0.75f);
    EXPECT_FALSE(animator.IsInTransition());
    // Run has the speed of Pace: 1 s at speed 2 is two rounds of its clip of 1 s. The count goes
    // on past 1 in a loop.
    EXPECT_EQ(animator.GetCurrentState().NormalizedTime, 2);

    animator.SetTrigger(ParameterHash("Hop"));
    EXPECT_EQ(rig.After(1.5f), "Jump");
    EXPECT_TRUE(animator.GetCurrentState().IsTag("Air"));
    EXPECT_EQ(animator.GetCurrentState().ClipName, "Idle");
    // Jump borrows the clip of 2 s from Idle and reaches its end with this step; the next update,
    // of 0 s, moves on to Fall.
    EXPECT_EQ(rig.After(0.5f), "Jump");
    EXPECT_EQ(rig.After(0), "Fall");
    animator.SetFloat("Pace", 7);
    EXPECT_EQ(rig.After(0), "Idle");

    EXPECT_EQ(rig.After(0.1f), "Run");
    animator.SetBool("Dead", true);
    EXPECT_EQ(rig.After(0.5f), "Death") << "in the middle of a fade";
    animator.SetTrigger("Be hit");
    // Dead is still set, and its transition comes before the one for "Be hit", so Hit isn't
    // entered. Death isn't entered anew either: its time goes on from 0.5 to 1, counted in seconds
    // as it has no clip.
    EXPECT_EQ(rig.After(0.5f), "Death");
    EXPECT_EQ(animator.GetCurrentState().NormalizedTime, 1);
}

TEST(Animator, HasTheParametersOfTheControllerThatItPlays) {
    using Utils::Extensions::HasParameter;
    AnimatedRig rig(hopper);
    rig.stage.Files["animations/other.anim"] = "float Height\nlayer Base\nstate Rest: nothing";
    EXPECT_TRUE(HasParameter(rig.animator, "Pace"));
    // The answer must follow a change of controller, so nothing remembered from the old one may be
    // used.
    rig.animator.SetController(FindAsset<AnimationController>("Other"));
    EXPECT_FALSE(HasParameter(rig.animator, "Pace"));
    EXPECT_TRUE(HasParameter(rig.animator, "Height"));
    rig.animator.SetController(nullptr);
    EXPECT_FALSE(HasParameter(rig.animator, "Height"));
}

TEST(Animator, KeepsATriggerUntilItIsUsed) {
    AnimatedRig rig(hopper);
    Animator& animator = rig.animator;
    animator.SetTrigger("Hop");
    EXPECT_EQ(rig.After(0), "Jump");
    // Both layers see the trigger in the same update; it is used up after all of them have looked,
    // not by the first.
    EXPECT_EQ(animator.GetCurrentState(1).Name, "Heard");
    EXPECT_FALSE(animator.GetBool("Hop"));

    animator.SetTrigger("Hop");
    rig.After(0.1f);
    // Neither Jump nor Heard has a transition for Hop, so the trigger stays set until it is reset.
    EXPECT_TRUE(animator.GetBool("Hop"));
    animator.ResetTrigger("Hop");
    // The second time Hit is already playing and is entered anew: its time is 0.3 again, not 0.6.
    for (int i = 0; i < 2; ++i) {
        animator.SetTrigger("Be hit");
        EXPECT_EQ(rig.After(0.3f), "Hit");
        EXPECT_FLOAT_EQ(animator.GetCurrentState().NormalizedTime, 0.3f);
    }
    // 0.6 is past the 50% at which Hit may be left, but the update that gets there still ends in
    // Hit.
    EXPECT_EQ(rig.After(0.3f), "Hit");
    EXPECT_EQ(rig.After(0), "Idle");
}

TEST(Animator, MixesClipsAndLayers) {
    AnimatedRig rig(R"(
float U V
state Move by U V: Still 0 0, Ahead 1 0, Up 0 1
layer Upper weight 0 mask Spine except Head
state Far
layer Extra additive weight 0
state Far
clip Still 1
clip Ahead 3
0: Hips x 4, Spine x 4, Head x 4
clip Up 1
0: Hips x -4
clip Far 1
0: Hips x 10, Spine x 10, Head x 10)");
    // U and V mix the clips by their points: U .25 is a quarter of Ahead, so 4 becomes 1, and U 5
    // is held at the outermost clip. Upper covers Spine without Head: at weight 0.5 Spine is
    // halfway from 4 to 10. Extra has no mask and adds: half of 10 on top of 4, 10 and 4 gives 9,
    // 15 and 9.
    const struct {
        float u, v, upper, extra;
        Vector3 hipsSpineHead;
    } cases[] = {
        {0.25f, 0, 0, 0, {1, 1, 1}}, {5, 0, 0, 0, {4, 4, 4}},    {0, 1, 0, 0, {-4, 0, 0}},
        {1, 0, 1, 0, {4, 10, 4}},    {1, 0, 0.5f, 0, {4, 7, 4}}, {1, 0, 1, 0.5f, {9, 15, 9}},
    };
    for (const auto& [u, v, upper, extra, expected] : cases) {
        rig.animator.SetFloat("U", u);
        rig.animator.SetFloat("V", v);
        rig.animator.SetLayerWeight(rig.animator.GetLayerIndex("Upper"), upper);
        rig.animator.SetLayerWeight(2, extra);
        // A step of 0 s applies the new weights without moving time.
        rig.animator.Update(0);
        EXPECT_EQ(Vector3(rig.X("Hips"), rig.X("Spine"), rig.X("Head")), expected) << u << ' ' << v << ' ' << upper;
    }
    rig.animator.SetFloat("U", 0.5f);
    // The length is mixed as well: half of 1 s and half of 3 s.
    EXPECT_EQ(rig.animator.GetCurrentState().Length, 2);
}

TEST(Animator, ASomersaultFadesTheShortWay) {
    AnimatedRig rig("state Flip\n -> Stand fade 1\nstate Stand: nothing\nclip Flip 1\n 1: Hips -340");
    rig.After(1);
    rig.After(0.5f);
    // -340 degrees is the same turn as 20, so halfway to rest is 10; fading the plain number would
    // give -170.
    EXPECT_NEAR(rig.Turn("Hips").Z, 10, 1e-3);
}

TEST(Animator, PlaysOtherClipsWithoutLosingItsPlace) {
    AnimatedRig rig(hopper);
    rig.stage.Files["animations/other.anim"] = "use Test\nclip Run 4\n 0: Hips x 3";
    const auto* other = FindAsset<AnimationController>("Other");
    // The file takes over all of Test, layers included, and its own Run replaces the one of that
    // name, so there are still two clips.
    EXPECT_EQ(other->Clips.size(), 2);
    EXPECT_EQ(other->Layers.size(), 2);

    rig.animator.SetFloat("Pace", 1);
    ASSERT_TRUE(rig.animator.Play("Base.Run", Animator::AnyLayer, 0.25f));
    rig.animator.Update(0);
    // Override returns false for a name that the controller has no clip for.
    EXPECT_FALSE(rig.animator.Override("Swim", nullptr));
    EXPECT_TRUE(rig.animator.Override("Run", FindAsset<AnimationClip>("Other/Run")));
    rig.animator.Update(1);
    // The place is kept as a fraction: from .25, 1 s of the new 4 s adds another .25. With the old
    // clip of 1 s it would have been 1.25.
    EXPECT_EQ(rig.animator.GetCurrentState().NormalizedTime, 0.5f);
    EXPECT_EQ(rig.animator.FindClip("Run")->Length, 4);
    EXPECT_EQ(Vector2(rig.X("Hips"), rig.X("Head")), Vector2(3, 0));
    // Taking the overrides away shows at once, without an update; Hips, which the old Run doesn't
    // move, returns to rest.
    rig.animator.SetOverrides({});
    EXPECT_EQ(Vector2(rig.X("Hips"), rig.X("Head")), Vector2(0, 8));
}

TEST(Animator, RunsWithTheWorldAndBeginsAnewAfterItWasInactive) {
    for (const bool keepsState : {false, true}) {
        AnimatedRig rig(hopper);
        rig.animator.KeepsState = keepsState;
        rig.animator.Speed = 2;
        rig.stage.RunFrames(TestStage::FramesPerSecond / 2);
        rig.root->SetActive(false);
        rig.stage.RunFrames(5);
        // Half a second at speed 2 is 1 s, half of the clip of 2 s. The frames while inactive add
        // nothing.
        EXPECT_NEAR(rig.animator.GetCurrentState().NormalizedTime, keepsState ? 0.5 : 0, 1e-3);
    }
}

TEST(Animator, PlaysBackItsLastSteps) {
    AnimatedRig rig("clip A 10 Linear\n 10: Head x 10");
    rig.animator.StartRecording(3);
    // Five steps are made and three are kept, those at 3, 4 and 5 s, so the recording starts at 3.
    for (int i = 0; i < 5; ++i) rig.animator.Update(1);
    rig.animator.StartPlayback();
    rig.animator.SetPlaybackTime(rig.animator.GetRecorderStartTime());
    // During playback the frames of the world don't move the time on.
    rig.stage.RunFrames(2);
    EXPECT_FLOAT_EQ(rig.X("Head"), 3);
}

TEST(AnimationFiles, MistakesAreToldByLine) {
    // The second text is what the message must contain after the name of the file. Take is known
    // because ClipListener offers it, so that case fails at the asset and not at the operation.
    const std::pair<const char*, const char*> cases[] = {
        {"clip A 1\n 2: Head 5", "line 2: this time lies outside of the clip"},
        {"clip A 1\n 0: Head 5 Hips 3", "line 2: x, y, z,"},
        {"clip A 1\n 0 OutQuadd: Head 5", "line 2: an ease or \":\" was expected, not \"OutQuadd\""},
        {"pose Crouch: Hips 1\nclip A 1\n 0: Crouh", "line 3: Crouh is no pose"},
        {"clip A 1\n 0: Explode()", "line 2: no class has an operation Explode"},
        {"clip A 1\n 0: Take(Nowhere)", "line 2: there is no asset Nowhere"},
        {"clip A 1\nclip A 2", "line 2: the file has a clip of this name already"},
        {"state Idle", "line 1: there is no clip Idle"},
        {"clip A 1\nstate A\n -> B", "line 3: there is no state B"},
        {"bool Jump\nclip A 1\nstate A\n -> A if Jum", "line 4: there is no parameter Jum"},
        {"use Nothing", "line 1: there is no file animations/nothing.anim"},
    };
    TestStage stage;
    // One file for each mistake, named by its index, as reading one may end at its first mistake.
    for (size_t i = 0; i < std::size(cases); ++i) stage.Files[Format("animations/{0}.anim", i)] = cases[i].first;
    // Nothing is wrong with this clip by itself. That Tail is missing shows when it is checked
    // against the object that plays it, whose child is spelled Tial.
    stage.Files["animations/wag.anim"] = "clip Wag 1\n 0: Tail 5";
    stage.Files["templates/wagger.json"] =
        R"({"components": [{"component": "Animator", "_controller": "Wag"}], "children": [{"name": "Tial"}]})";
    const auto mistakes = FindDataMistakes();
    for (size_t i = 0; i < std::size(cases); ++i) {
        // The slash keeps the name of file 0 from being found in that of file 10.
        EXPECT_THAT(mistakes, testing::Contains(testing::HasSubstr(Format("/{0}.anim: {1}", i, cases[i].second))));
    }
    EXPECT_THAT(mistakes, testing::Contains(testing::HasSubstr("the object has no part Tail")));
}

}  // namespace
}  // namespace Vantrell
