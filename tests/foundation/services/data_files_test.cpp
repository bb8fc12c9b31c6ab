/*
 * Checks access to the game's data files by their path inside one folder, first on disk and then
 * with an in-memory replacement. Callers get the service through `Current<DataFiles>()` in both
 * cases. Paths that lead out of the folder must give nothing and leave a line in the log.
 */
#include "foundation/services/data_files.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>

#include "support/log_capture.h"
#include "support/memory_files.h"

namespace Vantrell {

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Optional;

// Builds a small tree on disk for a test and removes it afterwards. secret.txt lies beside the
// data folder, so it exists but must stay out of reach.
class DataFolder : public testing::Test {
protected:
    DataFolder() {
        Write("data/Config/b.json", "{}\r\n");
        Write("data/Config/a.json", "");
        Write("data/Config/Static/deeper.json", "");
        Write("secret.txt", "secret");
        setenv("VANTRELL_DATA", (_root / "data").c_str(), 1);
    }
    ~DataFolder() override {
        // The variable must not point later tests to a folder that is gone.
        unsetenv("VANTRELL_DATA");
        std::filesystem::remove_all(_root);
    }

    // The process number keeps test runs at the same time from deleting each other's files.
    const std::filesystem::path _root = testing::TempDir() + "data_files_" + std::to_string(getpid());

private:
    void Write(const char* path, const char* content) {
        std::filesystem::create_directories((_root / path).parent_path());
        // Binary mode keeps "\r\n" as it is on any platform. The stream is a temporary, so the
        // file is closed and complete when the statement ends.
        std::ofstream(_root / path, std::ios::binary) << content;
    }
};

TEST_F(DataFolder, ReadsAndListsFilesByTheirPathInside) {
    DataFiles& files = Current<DataFiles>();
    EXPECT_THAT(files.Read("Config/b.json"), Optional(std::string("{}\r\n")));
    EXPECT_EQ(files.Read("Config/c.json"), std::nullopt);
    // A folder isn't a file, so reading it gives nothing.
    EXPECT_EQ(files.Read("Config"), std::nullopt);
    // Sorted by name, although b.json was written first, and without going into Static.
    EXPECT_THAT(files.List("Config"), ElementsAre("Config/a.json", "Config/b.json"));
    EXPECT_THAT(files.List("Nowhere"), IsEmpty());
    EXPECT_THAT(files.ListFolders("Config"), ElementsAre("Config/Static"));
}

TEST_F(DataFolder, RefusesPathsThatLeaveIt) {
    LogCapture log;
    DataFiles& files = Current<DataFiles>();
    EXPECT_EQ(files.Read("../secret.txt"), std::nullopt);
    // Starts inside the folder and leaves it only with the second "..", so a look at the beginning
    // isn't enough.
    EXPECT_EQ(files.Read("Config/../../secret.txt"), std::nullopt);
    EXPECT_EQ(files.Read((_root / "secret.txt").string()), std::nullopt);
    EXPECT_THAT(files.List(".."), IsEmpty());
    // Three reads and one listing were refused, with one line for each.
    EXPECT_EQ(log.Lines().size(), 4u);
}

TEST(MemoryFiles, StandInForTheFolder) {
    // Creating the object is enough to make it the current `DataFiles`.
    MemoryFiles files({{"Config/a.json", "{}"}, {"Config/Static/b.json", ""}, {"c.json", ""}});
    EXPECT_THAT(Current<DataFiles>().Read("Config/a.json"), Optional(std::string("{}")));
    EXPECT_THAT(Current<DataFiles>().List("Config"), ElementsAre("Config/a.json"));
    EXPECT_THAT(Current<DataFiles>().List(""), ElementsAre("c.json"));
}

}  // namespace

}  // namespace Vantrell
