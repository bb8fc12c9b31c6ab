#include "platform/drawing/lines_in_time.h"

#include <gtest/gtest.h>

namespace Vantrell {
namespace {

TEST(LinesInTime, ASlowMachinePaintsAsManyAsItCanAndStaysWithThem) {
    for (const auto& [pixelsInTime, windowLines, fewest, most] :
         {std::tuple{9e6f, 1080, 1080, 1080}, {1.5e6f, 1080, 780, 920}, {1.5e6f, 2160, 780, 920}, {1e5f, 1080, 480, 480},
          {1e5f, 400, 400, 400}}) {
        LinesInTime lines;
        lines.Note(0, windowLines);
        int changes = 0;
        for (int frame = 1; frame < 900; ++frame) {
            const int before = lines.Get();
            const float pixels = before * before * 16.0f / 9;
            lines.Note(frame % 10 ? pixels / pixelsInTime : 5, windowLines);  // now and then one is late for another reason
            changes += frame > 450 && lines.Get() != before;
        }
        EXPECT_GE(lines.Get(), fewest) << windowLines;
        EXPECT_LE(lines.Get(), most) << windowLines;
        EXPECT_EQ(changes, 0) << windowLines;
    }
}

}  // namespace
}  // namespace Vantrell
