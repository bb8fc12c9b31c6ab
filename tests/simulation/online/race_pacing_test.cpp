/*
 * Feeds clock readings and server reports to a RacePacing by hand. It checks how many frames of
 * 33.3 ms are due, how far the client leads and when its clock shifts. The last two tests each
 * keep one object through their steps, so the order of calls decides the results.
 */
#include "simulation/online/race_pacing.h"

#include <cmath>
#include <gtest/gtest.h>

namespace Vantrell::Qelm {

TEST(RacePacing, SkipsWhenAheadAndCatchesUpWhenBehind) {
    // Frame 30 belongs to 1000 ms.
    for (const auto& [stopwatch, due] : {std::pair{932, 0}, {934, 1}, {983, 1}, {984, 2}, {1073, 4}}) {
        // 932 + 50 = 982 ms is more than half a frame before frame 30, so nothing is due, while
        // 984 already gives one frame. A second one has to wait for 1033.3 ms.
        EXPECT_EQ(RacePacing(6).CountFramesDue({.stopwatch = stopwatch, .halfRtt = 50}, 30), due) << stopwatch;
    }
}

TEST(RacePacing, SubmitsInputsEarlierInsteadOfLeadingBeyondItsLimit) {
    RacePacing pacing(6);
    const struct {
        int halfRtt, padding, lead, bufferFrames;
    } steps[] = {{100, 50, 150, 2}, {300, 0, 201, 5}, {220, 0, 220, 5}, {199, 0, 199, 2}};
    // 300 ms is cut to a lead of 201, and three more buffer frames make up the rest. 220 keeps
    // that buffer; 199 brings it back to 2.
    for (const auto& [halfRtt, padding, lead, bufferFrames] : steps) {
        pacing.CountFramesDue({.halfRtt = halfRtt, .msAheadPadding = padding}, 0);
        EXPECT_EQ(pacing.GetTargetMsAhead(), lead);
        EXPECT_EQ(pacing.GetInputBufferFrames(), bufferFrames);
    }
}

TEST(RacePacing, ShiftsItsClockByThreeReportsAndThenWaitsForTheEffect) {
    RacePacing pacing(6);
    const RaceTimes times{.stopwatch = 890, .halfRtt = 50};  // 0.2 frames after frame 28
    pacing.CountFramesDue(times, 28);
    const auto report = [&](float framesAhead, int serverFrame, int count) {
        for (int i = 0; i < count; ++i) pacing.ReceiveFramesAhead(framesAhead, serverFrame);
    };
    const auto shiftAfter = [&](int frames) {
        for (int i = 0; i < frames; ++i) pacing.AdjustTimescaleIfNecessary(times, 28);
        return pacing.GetTimeShift();
    };

    report(5, 20, 2);
    report(NAN, 20, 1);
    EXPECT_EQ(shiftAfter(1), 0);
    report(5, 20, 1);
    EXPECT_EQ(shiftAfter(1), -73);

    // Only reports from server frame 62 on count. The -75 has no weight beside two reports of 1:
    // the clock moves 60 ms, or 1.8 frames, forward.
    report(9, 28 + 33, 3);  // from before the shift could show
    report(1, 28 + 34, 2);
    report(-75, 28 + 34, 1);  // all that a gap in the link held up came at once
    EXPECT_EQ(shiftAfter(33), -73);
    EXPECT_NEAR(shiftAfter(1), -73 + 60, 1);
}

}  // namespace Vantrell::Qelm
