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
    EXPECT_THAT(phone.Calls, testing::ElementsAre("open https://example.org", "open mailto:a@example.org"));
}

TEST(Chance, PointsFillCircleAndSphereEvenly) {
    int inHalfCircle = 0, inHalfSphere = 0;
    for (int i = 0; i < 8000; ++i) {
        const float flat = RandomInUnitCircle().Length(), round = RandomInUnitSphere().Length();
        ASSERT_LE(std::max(flat, round), 1.0001f);
        inHalfCircle += flat < 0.5f;
        inHalfSphere += round < 0.5f;
    }
    EXPECT_NEAR(inHalfCircle, 2000, 400);
    EXPECT_NEAR(inHalfSphere, 1000, 300);
}

}  // namespace
}  // namespace Vantrell
