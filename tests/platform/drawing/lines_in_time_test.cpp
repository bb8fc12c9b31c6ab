/*
 * Feeds made-up frame times, as shares of the time allowed, into LinesInTime and checks how many
 * lines it settles on.
 */
#include "platform/drawing/lines_in_time.h"

#include <gtest/gtest.h>

namespace Vantrell {
namespace {

TEST(LinesInTime, ASlowMachinePaintsAsManyAsItCanAndStaysWithThem) {
    const struct {
        float pixelsInTime;
        int windowLines, fewest, most;
    } cases[] = {{9e6f, 1080, 1080, 1080},
                 {1.5e6f, 1080, 780, 920},
                 {1.5e6f, 2160, 780, 920},
                 {1e5f, 1080, 480, 480},
                 {1e5f, 400, 400, 400}};
    for (const auto& [pixelsInTime, windowLines, fewest, most] : cases) {
        LinesInTime lines;
        lines.Note(0, windowLines);
        int changes = 0;
        for (int frame = 1; frame < 900; ++frame) {
            const int before = lines.Get();
            // A wide picture of 16 by 9: 1.5 million pixels in time allow about 918 lines, hence
            // the limits 780 and 920.
            const float pixels = before * before * 16.0f / 9;
            // One slow frame in ten must not drag the lines down.
            const bool isLateAnyway = frame % 10 == 0;
            lines.Note(isLateAnyway ? 5 : pixels / pixelsInTime, windowLines);
            // Counts only after frame 450, when the number should have settled.
            changes += frame > 450 && lines.Get() != before;
        }
        EXPECT_GE(lines.Get(), fewest) << windowLines;
        EXPECT_LE(lines.Get(), most) << windowLines;
        EXPECT_EQ(changes, 0) << windowLines;
    }
}

TEST(LinesInTime, AfterASlowMomentTheNextRaceGetsItsLinesBack) {
    LinesInTime lines;
    const auto run = [&](float share) {
        for (int frame = 0; frame < 300; ++frame) lines.Note(share, 1080);
    };
    run(0.1f);
    for (int frame = 0; frame < 15; ++frame) lines.Note(2, 1080);
    const int slow = lines.Get();
    // Quick frames alone don't bring all lines back. Only after DareMore does the same run reach
    // 1080.
    run(0.1f);
    EXPECT_LT(lines.Get(), 1080);
    lines.DareMore();
    EXPECT_GE(lines.Get(), slow);
    run(0.1f);
    EXPECT_EQ(lines.Get(), 1080);
}

}  // namespace
}  // namespace Vantrell
