// Authored animations: what steps do, when, and what happens when they get in each other's way.
#include "widgets/sequencer/sequencer.h"

#include <gmock/gmock.h>

#include "platform/objects/object_fields.h"
#include "platform/tweens/look_tweens.h"
#include "support/log_capture.h"
#include "support/screens/test_stage.h"

namespace Vantrell::Core {

namespace {

using testing::ElementsAre;
using namespace Vantrell::Utils::Extensions;

// Records what the events of a sequencer call and in which frame. A note reads "A@8" for A in
// frame 8, so one list shows both order and timing.
class Witness final : public Component {
public:
    static const ObjectType<Witness> Type;
    void Note(const std::string& what) { Notes.push_back(Format("{0}@{1}", what, FrameTime::Now().FrameCount)); }
    std::vector<std::string> Notes;
};
// Listing the operation is what lets a scene file call Note by name with a text as its argument.
const ObjectType<Witness> Witness::Type{"Witness", Operation<&Witness::Note>()};

// Gives the field for one event. Noting("OnStart", "A") makes a list with a single call of Note on
// Host, with the argument "A". The text is not escaped, so it must hold no quotes.
std::string Noting(const std::string& event, const std::string& what) {
    return '"' + event + R"(": [{"target": "#host", "operation": "Note", "argument": ")" + what + "\"}]";
}
// Gives one whole step on Panel. The easing is linear so that half the time means half the way,
// and more has a default because a comma stands before it.
std::string StepOnPanel(const std::string& action, const std::string& more = R"("Timing": {})") {
    return R"({"Target": "#panel", "Actions": [{"Ease": "Linear", )" + action + "}], " + more + "}";
}
// Without a Direction the given value is where the scale starts, so this grows from 0 to the scale
// the panel has.
const std::string Grow = R"("Action": "Scale", "Scale": [0, 0, 1])";

struct Sequencers : testing::Test {
    // Each text is the fields of one sequencer on "Host". The first frame has run afterwards.
    void Open(const std::vector<std::string>& sequencers) {
        std::string components = R"({"component": "Witness"}, {"component": "SequencerManager"})";
        // Each entry brings its own leading comma, which works because the two components above
        // come first.
        for (const std::string& fields : sequencers) components += R"(, {"component": "Sequencer", )" + fields + "}";
        // Mark lies outside Host, 40 units up, as a goal for moves. Group has both an Image and a
        // CanvasGroup, so a test can see which of them a fade takes.
        Stage.Files["scenes/show.json"] = R"({"name": "Show", "objects": [
            {"name": "Mark", "id": "mark", "place": {"position": [0, 40, 0]}},
            {"name": "Host", "id": "host", "components": [)" +
                                          components + R"(], "children": [
                {"name": "Panel", "id": "panel", "rectangle": {}, "look": {"component": "Image"}},
                {"name": "Group", "id": "group", "rectangle": {}, "look": {"component": "Image"},
                 "components": [{"component": "CanvasGroup"}]}]}]})";
        // Replaces the scene before it, so Open may be called again within a test. Pointers from
        // the earlier scene are invalid then, which is why they are all fetched anew below.
        Stage.World.Scenes.Load("Show", LoadMode::Single);
        Stage.RunFrames(1);
        Host = Stage.Find("Host");
        Panel = Stage.Find("Panel");
        // In the order in which the texts were given, so All[0] is the first.
        All = Host->GetComponents<Sequencer>();
    }
    float Scale() const { return Panel->GetTransform().GetLocalScale().X; }
    const std::vector<std::string>& Notes() const { return Host->GetComponent<Witness>()->Notes; }

    TestStage Stage;
    LogCapture Log;
    SceneObject *Host = nullptr, *Panel = nullptr;
    std::vector<Sequencer*> All;
};

TEST_F(Sequencers, EachActionMovesItsValue) {
    // These look the panel up at each call, since every case opens a new scene with a new panel.
    const auto image = [&] { return Panel->GetComponent<Image>(); };
    // The height of a point one unit to the right of the panel's origin. It follows a move, and it
    // shows a turn as well: 1 at 90 degrees and 0 again at 180.
    const auto y = [&] { return Panel->GetTransform().ToWorld({1, 0}).Y; };
    const struct {
        std::string action;
        std::function<float()> read;
        float halfway, end;
    } cases[] = {
        {Grow, [&] { return Scale(); }, 0.5f, 1},
        {Grow + R"(, "Direction": "To")", [&] { return Scale(); }, 0.5f, 0},
        {R"("Action": "Fade", "Alpha": 0.5)", [&] { return image()->GetColor().A; }, 0.75f, 1},
        {R"("Action": "Color", "Color": "#00FF00", "Direction": "To")", [&] { return image()->GetColor().R; }, 0.5f, 0},
        {R"("Action": "Fill", "Amount": 0.2, "Direction": "To")", [&] { return image()->GetFillAmount(); }, 0.6f, 0.2f},
        {R"("Action": "MoveRelative", "Position": [0, 10, 0])", y, 5, 0},
        {R"("Action": "MoveToObject", "Target": "#mark", "Direction": "To")", y, 20, 40},
        {R"("Action": "Rotate", "Rotation": [0, 0, 180], "Direction": "To")", y, 1, 0},
        {R"("Action": "Punch", "Control": "Scale", "Strength": [0.5, 0, 0])", [&] { return Scale(); }, 1.5f, 1},
        {R"("Action": "Hide")", [&] { return Panel->IsActive() ? 1.0f : 0.0f; }, 0, 0},
    };
    // A second has 30 frames, and a step lasts one second unless told otherwise. Open has run 1
    // frame, so 14 more make 15, halfway, and another 15 make 30, the end. Hide acts at once, yet
    // its step still takes the full second.
    for (const auto& [action, read, halfway, end] : cases) {
        Open({R"("Steps": [)" + StepOnPanel(action) + "]"});
        Stage.RunFrames(14);
        EXPECT_NEAR(read(), halfway, 0.001f) << action;
        EXPECT_TRUE(All[0]->IsPlaying());
        Stage.RunFrames(15);
        EXPECT_NEAR(read(), end, 0.001f) << action;
        EXPECT_FALSE(All[0]->IsPlaying());
    }
    // None of the cases may have logged anything.
    EXPECT_THAT(Log.Lines(), ElementsAre());
}

TEST_F(Sequencers, AWayEndsWhereItsGoalIsByThen) {
    Open({R"("Steps": [)" + StepOnPanel(R"("Action": "MoveToObject", "Target": "#mark", "Direction": "To")") + "]"});
    Stage.Find("Mark")->GetTransform().SetLocalPosition({0, 70, 0});  // as when the window changes its size
    // With the frame from Open this is just past the end. The panel must land on 70, so the goal
    // is not fixed at the start.
    Stage.RunFrames(31);
    EXPECT_NEAR(Panel->GetTransform().GetPosition().Y, 70, 0.001f);
}

TEST_F(Sequencers, StepsFormGroupsThatFollowEachOther) {
    const auto step = [](const std::string& name, const std::string& timing) {
        return StepOnPanel(R"("Action": "Show")", R"("Timing": {)" + timing + "}, " + Noting("OnStart", name));
    };
    Open({R"("Delay": 0.25, "Steps": [)" + step("A", "") + "," + step("B", R"("Flow": "Join", "Duration": 2)") + "," +
          step("C", "") + "," + step("D", R"("Flow": "Insert", "Delay": 0.5)") + "]"});
    // A and B start together after 0.25 seconds, which is 7.5 frames and so frame 8. C waits for
    // the longer of the two, B with 2 seconds: 2.25 seconds are 67.5 frames, so frame 68. D is
    // noted one second after C: 97.5 frames, so frame 98.
    Stage.RunFrames(120);
    EXPECT_THAT(Notes(), ElementsAre("A@8", "B@8", "C@68", "D@98"));
}

TEST_F(Sequencers, PlayingAgainFirstCompletesAllOfTheManager) {
    const auto sequencer = [](const std::string& tag) {
        return R"("PlayOnEnable": false, "SequencerManager": "#host", "SequenceTag": ")" + tag + R"(", "Steps": [)" +
               StepOnPanel(Grow, Noting("OnComplete", tag)) + "]";
    };
    Open({sequencer("In"), sequencer("Out")});
    const SequencerManager& manager = *Host->GetComponent<SequencerManager>();
    EXPECT_FALSE(IsAnyPlaying(manager));
    // The first play starts at frame 1. At frame 6 "IN" completes it before playing it anew, which
    // notes "In@6"; at frame 11 "out" completes that run and plays the other. The spelling in
    // capitals or small letters doesn't matter to this call.
    for (const char* tag : {"in", "IN", "out"}) {
        All[0]->PlaySequenceWithTag(tag);
        EXPECT_EQ(Scale(), 0);
        Stage.RunFrames(5);
    }
    EXPECT_TRUE(IsAnyPlaying(manager) && IsAnyPlayingOnGameObject(manager));
    // Completes Out five frames after its start, hence "Out@16", and leaves the scale at its end.
    CompleteSequencersOnGameObject(manager);
    EXPECT_EQ(Scale(), 1);
    EXPECT_THAT(Notes(), ElementsAre("In@6", "In@11", "Out@16"));
    EXPECT_EQ(TryGetSequencerWithTag(manager, "Out"), All[1]);
    // Unlike playing by tag, this lookup does tell small letters from capitals.
    EXPECT_FALSE(TryGetSequencerWithTag(manager, "out"));
    // A destroyed sequencer has to leave the manager's list. All[0] must not be used after this.
    All[0]->DestroyNow();
    EXPECT_EQ(manager.Sequencers.size(), 1u);
}

TEST_F(Sequencers, ItsEndMayCompleteItAgainOrPlayItAnew) {
    // At its end the sequencer asks to be completed, notes it and plays again. Completing must not
    // run the same end a second time, or the note would appear twice.
    Open({R"("SequencerManager": "#host", "Steps": [)" + StepOnPanel(Grow, R"("OnComplete": [
              {"target": "#host", "operation": "CompleteSequencers"},
              {"target": "#host", "operation": "Note", "argument": "end"},
              {"target": "#host", "operation": "Play"}])") +
          "]"});
    // Frame 45 is reached, and the second run began at frame 30, so it is halfway.
    Stage.RunFrames(44);
    EXPECT_NEAR(Scale(), 0.5f, 0.001f);
    // Play completes the current run first, which gives "end@45", and then starts from the
    // beginning.
    All[0]->Play();
    Stage.RunFrames(15);
    EXPECT_NEAR(Scale(), 0.5f, 0.001f);
    EXPECT_THAT(Notes(), ElementsAre("end@30", "end@45"));
}

TEST_F(Sequencers, DisablingEndsAnEndlessOneAfterItsFirstLoopAndEnablingPlaysIt) {
    Open({R"("Loops": -1, "LoopType": "Yoyo", "Steps": [)" + StepOnPanel(Grow) + "]"});
    // At frame 51 the second loop is on its way back to 0. Disabling must not leave it there but
    // set the end of the first loop, which is 1.
    Stage.RunFrames(50);
    Host->SetActive(false);
    EXPECT_EQ(Scale(), 1);
    EXPECT_FALSE(All[0]->IsPlaying());
    Host->SetActive(true);
    EXPECT_EQ(Scale(), 0);
}

TEST_F(Sequencers, OneThatHidesItsOwnObjectEndsWhole) {
    // The first step switches off the object that carries the sequencer. The rest is then
    // completed at once, so the scale is set and the end noted in frame 1 already.
    Open({R"("Steps": [{"Target": "#host", "Actions": [{"Action": "Hide"}]},)" +
          StepOnPanel(Grow, Noting("OnComplete", "end")) + "]"});
    EXPECT_FALSE(Host->IsActive());
    EXPECT_EQ(Scale(), 1);
    EXPECT_THAT(Notes(), ElementsAre("end@1"));
}

TEST_F(Sequencers, SetupShowsTheBeginningAndWaits) {
    // Setup puts the start value in place without playing, so the group is transparent even after
    // 40 frames.
    Open(
        {R"("PlayOnEnable": false, "SetupOnStart": true, "Steps": [{"Target": "#group", "Actions": [{"Action": "Fade"}]}])"});
    Stage.RunFrames(40);
    const SceneObject* group = Stage.Find("Group");
    EXPECT_EQ(group->GetComponent<CanvasGroup>()->GetAlpha(), 0);
    // The fade takes the CanvasGroup when there is one and leaves the colour of the Image alone.
    EXPECT_EQ(group->GetComponent<Image>()->GetColor().A, 1);
    All[0]->Play();
    Stage.RunFrames(30);
    EXPECT_EQ(group->GetComponent<CanvasGroup>()->GetAlpha(), 1);
}

TEST_F(Sequencers, OthersArePlayedOncePerPlayAndMistakesAreTold) {
    const auto playing = [](const std::string& tag) {
        return R"({"Target": "#host", "Timing": {"Loops": 3, "Duration": 0.1},
                   "Actions": [{"Action": "Sequencer", "SequencerTag": ")" +
               tag + "\"}]}";
    };
    // The empty step gives the warning. The other two repeat three times, yet "Out" is played once
    // and the missing "out" is told once. Here the tag must match to the letter.
    Open({R"("Steps": [{}, )" + playing("Out") + "," + playing("out") + "]",
          R"("PlayOnEnable": false, "SequenceTag": "Out", "Steps": [)" + StepOnPanel(Grow, Noting("OnStart", "out")) +
              "]"});
    Stage.RunFrames(40);
    EXPECT_THAT(Notes(), ElementsAre("out@2"));
    EXPECT_THAT(Log.Lines(), ElementsAre("warning Animation:Host in scene Show - Sequencer Step has no target object",
                                         "error Animation:Sequencer with tag out missing!"));
}

TEST_F(Sequencers, AStepsFlagsAndListFollowEachOther) {
    Open({R"("Steps": [])"});
    Step step = All[0]->CreateStep();
    // A step holds its actions twice, as a list and as flags in Action. After changing the list,
    // ParamsChanged brings the flags in line.
    step.Actions = {ActionParams::For(TweenAction::Scale), ActionParams::For(TweenAction::Punch)};
    step.ParamsChanged();
    EXPECT_EQ(step.ToString(), "Host: Scale, Punch");
    EXPECT_TRUE(step.HasFrom() && !step.HasTo());

    // The other way round: the flags are changed and ActionsChanged rebuilds the list. Scale is
    // dropped, Punch stays and Hide is added.
    step.Action = static_cast<TweenAction>(static_cast<int>(TweenAction::Punch) | static_cast<int>(TweenAction::Hide));
    step.ActionsChanged();
    EXPECT_THAT(step.Actions, ElementsAre(testing::Field(&ActionParams::Action, TweenAction::Punch),
                                          testing::Field(&ActionParams::Action, TweenAction::Hide)));
    // Of the actions used here only Scale had a start value to give, and it is gone.
    EXPECT_FALSE(step.HasFrom());
    EXPECT_TRUE(step.Actions[0].Uses("Ease") && !step.Actions[0].Uses("Direction") && !step.Actions[1].Uses("Ease"));
}

}  // namespace

}  // namespace Vantrell::Core
