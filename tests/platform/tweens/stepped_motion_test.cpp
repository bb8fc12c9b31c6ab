/*
 * Runs the routines that move and scale an object in steps of 0.02 seconds and compares the values
 * they leave on it, then checks the easing curves by themselves. One object runs the routines and
 * another is moved, so the moved one can be destroyed while its routine goes on.
 */
#include "platform/tweens/stepped_motion.h"

#include <gmock/gmock.h>

#include "platform/canvas/canvas_group.h"
#include "support/log_capture.h"
#include "support/screens/test_stage.h"

namespace Vantrell {

namespace {

using namespace Core::Utils::CoroutineUtils;
using testing::ElementsAre;
using testing::FloatNear;

struct SteppedMotion : testing::Test {
    // What is shown after the start and after each fixed step, for as long as the routine runs.
    std::vector<float> Watch(Routine routine, Vector3 (Transform::*get)() const) {
        const RoutineHandle run = Runner->StartRoutine(std::move(routine));
        std::vector<float> seen{(Place.*get)().X};
        // The limit ends the watch if a routine never finishes.
        while (run.IsRunning() && seen.size() < 200) {
            Stage.World.RunFrame(TimeSpan::FromSeconds(1) * 0.02);
            seen.push_back((Place.*get)().X);
        }
        return seen;
    }

    TestStage Stage;
    Component* Runner = SceneObject::Create("Runner")->AddComponent<CanvasGroup>();
    SceneObject* Object = SceneObject::Create("Object");
    Transform& Place = Object->GetTransform();
};

TEST_F(SteppedMotion, WritesOnceAStepAndEndsExactly) {
    // A speed of 10 gives 0.2 in each step of 0.02, and the first step is taken at the start.
    EXPECT_THAT(Watch(MoveFromTo(&Place, {}, {1, 0}, 10), &Transform::GetPosition),
                testing::Pointwise(FloatNear(1e-5f), {0.2f, 0.4f, 0.6f, 0.8f, 1.0f, 1.0f, 1.0f}));
    const auto delayed = Watch(MoveFromTo(&Place, {3, 0}, {4, 0}, 30, 0.09f), &Transform::GetPosition);
    // The object stays at 1, where the last move left it, until the delay of 0.09 is over at the
    // fifth step. Then it goes to 3 + 30 * 0.02 = 3.6, and the next step stops at 4 instead of
    // 4.2.
    EXPECT_THAT(delayed, ElementsAre(1, 1, 1, 1, 1, FloatNear(3.6f, 1e-5f), 4, 4));

    const auto scales =
        Watch(ScaleInCoroutine(Object, 0.01f, 2, {}, {1, 1, 1}, true, {1, 0}), &Transform::GetLocalScale);
    EXPECT_EQ(scales.front(), 1);
    EXPECT_GT(std::ranges::max(scales), 2.2f);
    EXPECT_EQ(scales.back(), 2);
}

TEST_F(SteppedMotion, NoDistanceAtNoSpeedGoesStraightToTheEnd) {
    EXPECT_THAT(Watch(MoveFromTo(&Place, {5, 0}, {5, 0}, 0), &Transform::GetPosition), ElementsAre(5, 5));
}

TEST_F(SteppedMotion, OutlivesItsObject) {
    const LogCapture log;
    const RoutineHandle runs[] = {
        Runner->StartRoutine(MoveFromTo(&Place, {}, {1, 0}, 2)),
        Runner->StartRoutine(MoveFromToAnchored(&Place, {}, {1, 0}, 2)),
        Runner->StartRoutine(ScaleInCoroutine(Object, 0.1f, 2, {}, {1, 0}, false)),
    };
    // The routines belong to the runner, so they must last their full time without writing to the
    // lost object or logging.
    Object->Destroy();
    Stage.RunFrames(10);
    for (const RoutineHandle& run : runs) EXPECT_TRUE(run.IsRunning());
    Stage.RunFrames(15);
    for (const RoutineHandle& run : runs) EXPECT_FALSE(run.IsRunning());
    EXPECT_THAT(log.Lines(), ElementsAre());
}

TEST(SteppedMotionCurves, HitTheirKnownValues) {
    EXPECT_EQ(EaseOut(0, 2, 3, 4), 3);
    EXPECT_EQ(EaseOut(2, 2, 3, 4), 7);
    // The curve swings past its end value of 7 before it settles there.
    EXPECT_NEAR(EaseOut(0.3f, 2, 3, 4), 8.41421f, 1e-4f);
    // One minus 0.5 cubed, and below one minus 0.5 squared.
    EXPECT_EQ(EaseOut(0.5, 3), 0.875f);
    EXPECT_EQ(EaseOut(0.5, 2), 0.75f);
}

}  // namespace

}  // namespace Vantrell
