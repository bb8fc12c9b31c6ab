/*
 * Tests the step queue of LagProgressBar and the glow of BarFlash on two bars built from one
 * template. Steps are queued first and run by Begin, which can take a completion; actions and
 * completions append to one string, so its text tells what ran and in which order. Time moves when
 * the stage runs frames, so whatever is checked straight after a call must have happened inside
 * it.
 */
#include <gmock/gmock.h>

#include "widgets/bars/bar_flash.h"
#include "widgets/bars/lag_progress_bar.h"
#include "widgets/canvas_scene.h"

namespace Vantrell::Game {

namespace {

class Bars : public testing::Test {
protected:
    Bars() {
        OpenCanvasWith(stage, R"({"template": "Widgets/ProgressBar", "name": "Upper"},
                                 {"template": "Widgets/ProgressBar", "name": "Lower"})");
        bar = stage.Find("Upper")->GetComponent<LagProgressBar>();
        other = stage.Find("Lower")->GetComponent<LagProgressBar>();
        // The 100 is the cap shown after the slash in the label. The lower bar isn't initialized,
        // as it serves to show what must not spread from one bar to the other.
        bar->Initialize(0, 100, 0, 0, 0);
    }

    LagProgressBar::Action Note(std::string what) {
        return [=, this] { notes += what; };
    }
    std::string Label() const { return bar->Text()->GetText(); }
    float GlowOf(LagProgressBar* which) const {
        return which->GetObject()->FindById("glow")->GetComponent<Graphic>()->GetMaterial()->GetFloat("_FlashAmount");
    }

    TestStage stage;
    LagProgressBar *bar, *other;
    std::string notes;
};

TEST_F(Bars, StepsThatTakeNoTimeRunInsideBegin) {
    // With nothing queued, Begin returns false and drops its completion, so "never" doesn't turn
    // up in the notes.
    EXPECT_FALSE(bar->Begin(Note("never")));
    // The one-second wait takes no time because its condition returns false, and the fill takes
    // none because SetDuration changes the step queued last.
    bar->QueueAction(Note("a")).QueueWait(0).QueueWait(1, [] { return false; }).QueueFill(0.5f, 50).SetDuration(0);
    EXPECT_TRUE(bar->QueueAction(Note("b")).Begin(Note("!")));
    EXPECT_EQ(notes, "ab!");
    EXPECT_EQ(Label(), "50 / 100");
    EXPECT_TRUE(bar->IsFinished());
}

TEST_F(Bars, WhatAnActionQueuesRunsBeforeTheCompletion) {
    bar->QueueAction(
        [this] { EXPECT_FALSE(bar->QueueWait(0.2f).QueueAction(Note("chained")).Begin(Note("ignored"))); });
    bar->Begin(Note("!"));
    EXPECT_EQ(notes, "");
    stage.RunFor(0.3);
    EXPECT_EQ(notes, "chained!");
}

TEST_F(Bars, TheFillFollowsItsCurveAndTheLabelTheTime) {
    bar->QueueFill(1, 150).SetEase(Ease::InQuad).Begin();
    EXPECT_GT(bar->FillAmount(), 0) << "the first update is part of Begin";
    stage.RunFrames(14);
    // Begin made the first update and 14 frames follow, so 15 updates have passed. That is half
    // the time, and InQuad turns 0.5 into 0.5 * 0.5 = 0.25.
    EXPECT_NEAR(bar->FillAmount(), 0.25f, 0.001f);
    // The value doesn't follow the curve: half the time gives half of the cap of 100, not half of
    // 150. The 150 appears at the end.
    EXPECT_NEAR(bar->Value, 50, 1) << "it counts towards the cap";
    stage.RunFrames(16);
    EXPECT_EQ(Label(), "150 / 100");
}

TEST_F(Bars, AModifierChangesTheLastStepOfAnyBar) {
    bar->QueueWait(0.1f);
    other->QueueWait(0.1f);
    // This is now the step queued last among both bars, so the two seconds set through the upper
    // bar go to the lower one.
    bar->SetDuration(2).Begin();
    other->Begin();
    stage.RunFor(1);
    EXPECT_TRUE(bar->IsFinished());
    EXPECT_TRUE(other->IsActive());
}

TEST_F(Bars, EachWayToEndAQueueAppliesItsShareOfTheSteps) {
    // Stop and Clear apply just the running fill, which leaves 40. Each Advance finishes one fill,
    // after which the action and the completion run at once. Complete(false) applies all steps but
    // holds the completion back until Resume.
    const struct {
        const char* way;
        std::function<void()> end;
        const char *label, *notes;
    } cases[] = {
        {"Stop", [this] { bar->Stop(); }, "40 / 100", ""},
        {"Advance", [this] { bar->Advance().Advance(); }, "80 / 100", "a!"},
        {"Complete", [this] { bar->Complete(false); }, "80 / 100", "a"},
        {"Complete and resume", [this] { bar->Complete(false).Resume(); }, "80 / 100", "a!"},
        {"Clear", [this] { bar->Clear().Resume(); }, "40 / 100", ""},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.way);
        // The row before may have left a completion waiting, as Complete(false) does, so the queue
        // is cleared before the bar goes back to 0.
        bar->Clear().Initialize(0, 100, 0, 0, 0);
        notes.clear();
        bar->QueueFill(0.4f, 40).QueueFill(0.8f, 80).QueueAction(Note("a")).Begin(Note("!"));
        each.end();
        EXPECT_EQ(Label(), each.label);
        EXPECT_EQ(notes, each.notes);
        EXPECT_TRUE(bar->IsFinished());
    }
}

TEST_F(Bars, AHiddenBarIsCompletedInsteadOfBegun) {
    bar->GetObject()->SetActive(false);
    EXPECT_FALSE(bar->QueueFill(0.7f, 70).Begin(Note("ignored")));
    EXPECT_EQ(Label(), "70 / 100");
    EXPECT_EQ(notes, "");
}

TEST_F(Bars, ANewFlashSilencesTheOneBeforeAndOtherBarsStayDark) {
    BarFlash& flash = *bar->GetComponent<BarFlash>();
    flash.Flash(0.5f, 0.5f, 0, Note("first"));
    flash.Flash(1, 0.2f, 0.2f, Note("second"));
    flash.ForceComplete();
    // Three frames still lie within the delay, and the four after them reach past it.
    stage.RunFrames(3);
    EXPECT_EQ(GlowOf(bar), 0) << "the delay isn't skipped";
    stage.RunFrames(4);
    EXPECT_EQ(notes, "second");
    EXPECT_EQ(GlowOf(bar), 1);
    EXPECT_EQ(GlowOf(other), 0);

    flash.QuickFlash();
    stage.RunFor(0.7);
    EXPECT_EQ(GlowOf(bar), 0);
}

}  // namespace

}  // namespace Vantrell::Game
