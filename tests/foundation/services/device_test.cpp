/*
 * Checks that the device's identifier has 32 characters and is stored in a file in the game's own
 * folder.
 */
#include "foundation/services/device.h"

#include <cstdlib>
#include <fstream>
#include <gtest/gtest.h>

#include "support/temporary_folder.h"

namespace Vantrell {

namespace {

TEST(Device, KeepsItsIdentifierWithTheFilesOfTheGame) {
    const TemporaryFolder folder;
    setenv("VANTRELL_HOME", (folder.Path / "new").c_str(), true);
    // The test doesn't create "new", so this call has to make the folder before it can store the
    // file.
    const std::string identifier = Device::Default().UniqueIdentifier();
    std::string stored;
    std::ifstream(folder.Path / "new" / "device") >> stored;
    unsetenv("VANTRELL_HOME");

    EXPECT_EQ(identifier.size(), 32u);
    EXPECT_EQ(stored, identifier);
}

}  // namespace

}  // namespace Vantrell
