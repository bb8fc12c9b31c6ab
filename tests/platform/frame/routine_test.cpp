/*
 * Checks how routines, which are coroutines owned by a component, wait, fail and end. A test
 * starts one on a Runner, lets the stage run some frames and reads from a shared text or from the
 * handle how far it has come. Starting runs a routine up to its first wait at once, and the frames
 * carry it on from there. The text and whatever else a routine refers to must outlive it.
 */
#include "platform/frame/routine.h"

#include <gmock/gmock.h>

#include "platform/objects/object_fields.h"
#include "support/log_capture.h"
#include "support/screens/test_stage.h"

namespace Vantrell {

namespace {

class Runner final : public Component {
public:
    static const ObjectType<Runner> Type;
};
const ObjectType<Runner> Runner::Type{"Runner"};

class RoutineTest : public testing::Test {
protected:
    Runner* AddRunner() { return SceneObject::Create("Runner")->AddComponent<Runner>(); }

    // Writes a letter before and after each wait.
    Routine Write(std::string& text, RoutineWait wait) {
        text += 'a';
        co_await std::move(wait);
        text += 'b';
    }

    TestStage _stage;
    Runner* _runner = AddRunner();
    std::string _text;
};

TEST_F(RoutineTest, WaitsAsLongAsItWasTold) {
    bool isReady = false;
    const auto ready = [&] { return isReady; };
    struct {
        const char* name;
        RoutineWait wait;
        int frames;
    } cases[] = {
        {"next frame", NextFrame(), 1},      {"no time", Seconds(0), 1},
        {"time", Seconds(0.2f), 12},  // the world runs at half speed
        {"real time", RealSeconds(0.2f), 6}, {"condition", Until(ready), 3},
        {"end of frame", EndOfFrame(), 1},   {"fixed step", NextFixedStep(), 1},
    };
    // A frame takes 1/30 of a second. At half speed the world moves 1/60, so 0.2 seconds take 12
    // frames, but only 6 in real time.
    _stage.World.Time.Scale = 0.5f;
    for (auto& [name, wait, frames] : cases) {
        isReady = false;
        _text.clear();
        const RoutineHandle handle = _runner->StartRoutine(Write(_text, std::move(wait)));
        EXPECT_EQ(_text, "a") << name;
        int passed = 0;
        for (; handle.IsRunning() && passed < 100; ++passed) {
            // Becomes true just before the third frame, hence the 3 for the condition. The limit
            // of 100 keeps a routine that never ends from hanging the test.
            isReady = passed == 2;
            _stage.RunFrames(1);
        }
        EXPECT_EQ(_text, "ab") << name;
        EXPECT_EQ(passed, frames) << name;
    }
}

Routine Fail() {
    co_await NextFrame();
    throw std::runtime_error("out of breath");
}

// The first failure is caught here, which shows that it passes through co_await. The second leaves
// the routine and ends it, so "never" is not written and one line goes to the log.
Routine Outer(std::string& text) {
    try {
        co_await Fail();
    } catch (const std::exception& exception) {
        text = exception.what();
    }
    co_await Fail();
    text = "never";
}

TEST_F(RoutineTest, AnExceptionReachesTheOuterRoutineAndThenTheLog) {
    LogCapture log;
    _runner->StartRoutine(Outer(_text));
    const RoutineHandle other = _runner->StartRoutine(Write(_text, Seconds(10)));
    _stage.RunFrames(3);
    EXPECT_EQ(_text, "out of breath");
    EXPECT_EQ(log.Lines().size(), 1u);
    EXPECT_TRUE(other.IsRunning());
}

TEST_F(RoutineTest, EndsWithItsObject) {
    struct {
        const char* name;
        std::function<void(Runner&, RoutineHandle&)> end;
    } cases[] = {
        {"stopped", [](Runner&, RoutineHandle& handle) { handle.Stop(); }},
        {"all stopped", [](Runner& runner, RoutineHandle&) { runner.StopAllRoutines(); }},
        {"deactivated", [](Runner& runner, RoutineHandle&) { runner.GetObject()->SetActive(false); }},
        {"destroyed", [](Runner& runner, RoutineHandle&) { runner.GetObject()->DestroyNow(); }},
        {"component destroyed", [](Runner& runner, RoutineHandle&) { runner.DestroyNow(); }},
    };
    for (const auto& [name, end] : cases) {
        // From inside, the routine is ended while its own code is still running. It must then get
        // safely to its next wait and never go on from there.
        for (const bool fromInside : {false, true}) {
            Runner* runner = AddRunner();
            const auto left = std::make_shared<int>();  // shows whether the routine's own things are let go
            RoutineHandle handle;
            // Parameters are copied into the routine, so the count of left returns to 1 only when
            // the routine and all it holds are destroyed.
            const auto run = []([[maybe_unused]] auto left, auto act) -> Routine {
                co_await NextFrame();
                act();
                co_await NextFrame();
                ADD_FAILURE() << "went on";
            };
            handle = runner->StartRoutine(run(left, std::function<void()>([&, &end = end] {
                                                  if (fromInside) end(*runner, handle);
                                              })));
            if (!fromInside) end(*runner, handle);
            _stage.RunFrames(3);
            EXPECT_FALSE(handle.IsRunning()) << name;
            EXPECT_EQ(left.use_count(), 1) << name;
        }
    }
}

TEST_F(RoutineTest, WhatARoutineLetsGoMayStopItOnceMore) {
    RoutineHandle handle;
    // Destroying the routine destroys its pointer, whose deleter calls Stop again while the first
    // Stop is still at work. The deleter frees nothing, as thing lives on the stack.
    const auto stop = [&](const int*) { handle.Stop(); };
    const auto wait = [](std::unique_ptr<int, std::function<void(const int*)>>) -> Routine { co_await Seconds(10); };
    int thing = 0;
    handle = _runner->StartRoutine(wait({&thing, stop}));
    handle.Stop();
    EXPECT_FALSE(handle.IsRunning());
}

TEST_F(RoutineTest, AComponentThatIsGoneStartsNone) {
    LogCapture log;
    _runner->DestroyNow();
    // Not even the letter before the wait is written, as a routine's code doesn't run until it is
    // started.
    EXPECT_FALSE(_runner->StartRoutine(Write(_text, NextFrame())).IsRunning());
    EXPECT_EQ(_text, "");
    EXPECT_EQ(log.Lines().size(), 1u);
}

TEST_F(RoutineTest, WaitsForTheResultOfATask) {
    const TaskSource<std::string> source;
    const auto ask = [](Task<std::string> task, std::string& text) -> Routine { text = co_await Result(task); };
    _runner->StartRoutine(ask(source.GetTask(), _text));
    // An unfinished task keeps the routine waiting for any number of frames. Its result arrives in
    // the frame after Complete.
    _stage.RunFrames(2);
    EXPECT_EQ(_text, "");
    source.Complete("answer");
    _stage.RunFrames(1);
    EXPECT_EQ(_text, "answer");
}

}  // namespace

}  // namespace Vantrell
