#include "foundation/services/profiles.h"

#include <gmock/gmock.h>

#include "foundation/services/device.h"
#include "support/temporary_folder.h"

namespace Vantrell {
namespace {

struct DeviceWithFolder : Device {
    std::string UniqueIdentifier() override { return {}; }
    int SystemMemoryInMegabytes() override { return 0; }
    std::string AppVersion() override { return {}; }
    std::filesystem::path PersistentFolder() override { return Folder; }

    std::filesystem::path Folder;
};

TEST(Profiles, WhoWasInvitedInvitesOthersToTheSameMachine) {
    const TemporaryFolder folder;
    DeviceWithFolder device;
    const Use<Device> use(device);
    device.Folder = folder.Path;
    EXPECT_EQ(ReserveProfile(), "friend1");
    // From here on the caller is friend1. The next profile must still lie in the first folder's
    // "profiles", not nested within friend1, and must skip the number already taken.
    device.Folder = GetProfileFolder("friend1");
    EXPECT_EQ(ReserveProfile(), "friend2");
    EXPECT_EQ(GetProfileFolder("friend2"), folder.Path / "profiles/friend2");
}

}  // namespace
}  // namespace Vantrell
