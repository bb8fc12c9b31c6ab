/*
 * Checks that a version is accepted only as three non-negative numbers between dots, and that two
 * of the six bad texts leave a log line.
 */
#include "simulation/session/engine_version.h"

#include <gtest/gtest.h>

#include "support/log_capture.h"

namespace Vantrell::Qelm {

TEST(EngineVersion, IsExactlyThreeNumbersFromZeroOn) {
    const LogCapture log;
    EXPECT_TRUE(EngineVersion::ValidEngineVersion(EngineVersion::Version));
    for (const char* text : {"", "2.4", "2.4.2.1", "2.-1.0", "2.x.0", "2.4."}) {
        EXPECT_FALSE(EngineVersion::ValidEngineVersion(text)) << text;
    }
    EXPECT_EQ(log.Lines().size(), 2u);
}

}  // namespace Vantrell::Qelm
