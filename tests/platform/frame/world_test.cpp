/*
 * Checks the order of a frame's stages, how time is counted, and how posted work reaches the main
 * thread. For the order, a component and a frame system write into one shared list whatever is
 * called, and the test compares that list with the expected one. The other tests move the stage's
 * clock or post functions, and then run single frames to see the effect.
 */
#include "platform/frame/world.h"

#include <gmock/gmock.h>
#include <thread>

#include "platform/frame/routine.h"
#include "platform/objects/object_fields.h"
#include "support/log_capture.h"
#include "support/screens/test_stage.h"

namespace Vantrell {

namespace {

std::vector<std::string> happened;

// Runs at every stage, after what the world does there itself.
class Witness final : public FrameSystem {
public:
    static const FrameSystemType<Witness> Type;
    void Run(FrameStage stage) override {
        // The stage's number picks the name, so the names must stand in the order of FrameStage.
        constexpr const char* names[] = {"input",   "scenes",     "start",  "fixed step", "frame", "routines",
                                         "animate", "late frame", "layout", "draw",       "end",   "destroy"};
        if (isWatching) happened.push_back(names[static_cast<int>(stage)]);
    }
    // Only the test that reads the list turns this on, and only for its one frame.
    static inline bool isWatching = false;
};
const FrameSystemType<Witness> Witness::Type({FrameStage::Input, FrameStage::Scenes, FrameStage::Start,
                                              FrameStage::FixedStep, FrameStage::Frame, FrameStage::Routines,
                                              FrameStage::Animate, FrameStage::LateFrame, FrameStage::Layout,
                                              FrameStage::Draw, FrameStage::EndOfFrame, FrameStage::Destroy});

class Busy final : public Component {
public:
    static const ObjectType<Busy> Type;

private:
    static void Note(const char* what) { happened.push_back(what); }
    void OnCreate() override {
        Note("OnCreate");
        // The routine waits through two stages of the same frame, which shows where in the frame
        // each kind of wait ends.
        StartRoutine(Work());
    }
    void OnStart() override { Note("OnStart"); }
    void OnFixedStep() override { Note("OnFixedStep"); }
    void OnFrame() override { Note("OnFrame"); }
    void OnLateFrame() override { Note("OnLateFrame"); }
    void OnDestroy() override { Note("OnDestroy"); }
    Routine Work() {
        co_await NextFixedStep();
        Note("after a fixed step");
        co_await EndOfFrame();
        Note("after the end of the frame");
        // Takes effect only at the frame's destroy stage, so "end" comes before OnDestroy in the
        // list.
        GetObject()->Destroy();
    }
};
const ObjectType<Busy> Busy::Type{"Busy"};

TEST(World, AFramePassesItsStagesInOrder) {
    TestStage stage;
    // A little less than the frame's 1/30 of a second, so exactly one fixed step fits into the
    // frame.
    stage.World.Time.FixedStep = 0.03f;
    stage.Files["scenes/busy.json"] = R"({"objects": [{"name": "Busy", "components": [{"component": "Busy"}]}]})";
    stage.World.Scenes.Load("Busy", LoadMode::Additive);
    stage.World.Post([] { happened.push_back("posted"); });
    // Loading only asks for the scene. Its objects are created within the frame, so OnCreate
    // appears after this clearing.
    happened.clear();
    Witness::isWatching = true;
    stage.RunFrames(1);
    Witness::isWatching = false;
    EXPECT_THAT(happened, testing::ElementsAre("posted", "input", "OnCreate", "scenes", "OnStart", "start",
                                               "OnFixedStep", "after a fixed step", "fixed step", "OnFrame", "frame",
                                               "routines", "animate", "OnLateFrame", "late frame", "layout", "draw",
                                               "after the end of the frame", "end", "OnDestroy", "destroy"));
}

TEST(World, TimeSpentPausedNeverArrivesAsOneHugeFrame) {
    TestStage stage;
    const FrameTime& time = stage.World.Time;
    stage.RunFrames(1);
    EXPECT_NEAR(time.Step, 1 / 30.0f, 1e-6);
    stage.World.Time.Scale = 0.5f;
    stage.World.Pause();
    // This hour passes between Pause and Resume and must not count, so the next step is 1/30
    // again, and 1/60 at half speed.
    stage.Clock.Advance(TimeSpan::FromHours(1));
    stage.World.Resume();
    stage.RunFrames(1);
    EXPECT_NEAR(time.UnscaledStep, 1 / 30.0f, 1e-6);
    EXPECT_NEAR(time.Step, 1 / 60.0f, 1e-6);
    stage.Clock.Advance(TimeSpan::FromHours(1));  // the machine slept, and nobody told us
    stage.RunFrames(1);
    // Without a pause the hour does count, but the step is cut to the longest one allowed.
    EXPECT_FLOAT_EQ(time.UnscaledStep, FrameTime::LongestStep);
    EXPECT_EQ(time.FrameCount, 3);
}

TEST(World, OtherThreadsHandTheirWorkToTheNextFrame) {
    TestStage stage;
    const auto here = std::this_thread::get_id();
    bool isDone = false;
    std::thread([&] {
        stage.World.Post([&] {
            isDone = true;
            EXPECT_EQ(std::this_thread::get_id(), here);
        });
    }).join();
    // The thread has ended and its work is posted, yet nothing has run: Post only queues, and the
    // next frame runs it on this thread.
    EXPECT_FALSE(isDone);
    stage.RunFrames(1);
    EXPECT_TRUE(isDone);
}

TEST(World, PostedWorkThatFailsEndsOnlyItself) {
    TestStage stage;
    LogCapture log;
    bool isDone = false;
    // Posted first, so the second piece of work shows that the failure doesn't stop the queue.
    // Over two frames it must be logged only once, so it isn't tried again.
    stage.World.Post([] { throw std::runtime_error("no such screen any more"); });
    stage.World.Post([&] { isDone = true; });
    stage.RunFrames(2);
    EXPECT_TRUE(isDone);
    EXPECT_THAT(log.Lines(), testing::ElementsAre(testing::HasSubstr("no such screen any more")));
}

}  // namespace

}  // namespace Vantrell
