#include "foundation/services/device.h"

#include <cstdlib>
#include <fstream>
#include <gtest/gtest.h>

namespace Vantrell {

namespace {

TEST(Device, KeepsItsIdentifierWithTheFilesOfTheGame) {
    std::string name = (std::filesystem::temp_directory_path() / "vantrell-XXXXXX").string();
    const std::filesystem::path folder = mkdtemp(name.data());
    setenv("VANTRELL_HOME", (folder / "new").c_str(), true);
    const std::string identifier = Device::Default().UniqueIdentifier();
    std::string stored;
    std::ifstream(folder / "new" / "device") >> stored;
    unsetenv("VANTRELL_HOME");
    std::filesystem::remove_all(folder);

    EXPECT_EQ(identifier.size(), 32u);
    EXPECT_EQ(stored, identifier);
}

}  // namespace

}  // namespace Vantrell
