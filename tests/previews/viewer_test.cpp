/*
 * Runs the viewer as a program of its own and judges it by its exit code and the files it leaves.
 * Temporary folders take all that is written, both the trial scene and the pictures.
 */
#include <fstream>
#include <gtest/gtest.h>
#include <sys/wait.h>

#include "foundation/format.h"
#include "support/temporary_folder.h"

namespace Vantrell {

namespace {

namespace fs = std::filesystem;

int RunViewer(const fs::path& data, const std::string& arguments) {
    // The viewer is expected in the same folder as the running test.
    const fs::path viewer = fs::canonical("/proc/self/exe").replace_filename("viewer");
    const std::string command = Format("VANTRELL_DATA='{0}' '{1}' {2}", data.string(), viewer.string(), arguments);
    const int status = std::system(command.c_str());
    // A viewer that was ended by a signal gives -1, so a crash can't pass for either expected
    // code.
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

TEST(Viewer, EndsWithOneWhenAnErrorWasLogged) {
    const TemporaryFolder data;
    fs::copy("data", data.Path, fs::copy_options::recursive);
    // The misspelt component is the only difference between the two scenes, so the code 1 comes
    // from its error.
    for (const auto& [component, code] : {std::pair{"Canvas", 0}, std::pair{"Canvass", 1}}) {
        std::ofstream(data.Path / "scenes/trial.json")
            << R"({"name": "Trial", "objects": [{"components": [{"component": ")" << component << R"("}]}]})";
        EXPECT_EQ(RunViewer(data.Path, Format("--scene Trial --size 16x9 --shot '{0}/shot.png'", data.Path.string())),
                  code);
    }
}

TEST(Viewer, WritesPreviewsAndTheirSheet) {
    const TemporaryFolder pictures;
    EXPECT_EQ(RunViewer("data", Format("--previews '{0}' --only Gallery/Lists --size 320x180", pictures.Path.string())),
              0);
    EXPECT_TRUE(fs::exists(pictures.Path / "Gallery-Lists.png"));
    EXPECT_TRUE(fs::exists(pictures.Path / "sheet-1.png"));
}

}  // namespace

}  // namespace Vantrell
