/*
 * Checks services on a desktop, where accounts are missing and a recorded phone notes calls
 * instead of making them, and the spread of random points.
 */
#include <gmock/gmock.h>

#include "platform/objects/random_points.h"
#include "support/log_capture.h"
#include "support/recorded_phone.h"

namespace Vantrell {
namespace {

TEST(MobileServices, ADesktopFailsWhatItIsAskedForInsteadOfLettingItWait) {
    EXPECT_FALSE(Current<GameAccounts>().IsAvailable());
    EXPECT_THROW(Current<GameAccounts>().SignIn().Result(), ServiceUnavailable);
}

TEST(Application, OpensOnlyAddressesOfTheWebAndOfMail) {
    RecordedPhone phone;
    LogCapture log;
    for (const char* address : {"https://example.org", "file:///etc/passwd", "--help", "mailto:a@example.org"}) {
        Current<Application>().OpenAddress(address);
    }
    // The other two, a local file and a command-line option, must not reach the system.
    EXPECT_THAT(phone.Calls, testing::ElementsAre("open https://example.org", "open mailto:a@example.org"));
}

TEST(Chance, PointsFillACircleEvenly) {
    int inHalfCircle = 0;
    for (int i = 0; i < 8000; ++i) {
        const float distance = RandomInUnitCircle().Length();
        ASSERT_LE(distance, 1.0001f);
        inHalfCircle += distance < 0.5f;
    }
    // Half the radius holds a quarter of the area, so 2000 of 8000.
    EXPECT_NEAR(inHalfCircle, 2000, 400);
}

}  // namespace
}  // namespace Vantrell
