// Opens one scene:
//   viewer --scene NAME                              in a window
//   viewer --scene NAME --shot FILE.png --frames N   without a display; the picture after N frames
//   viewer --scene NAME --size 2436x1125             either way on a screen of that size
// or tells what is wrong in the scenes, templates and assets below data/:
//   viewer --check
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <string>

#include "foundation/services/data_files.h"
#include "platform/device/desktop.h"
#include "platform/frame/main_loop.h"
#include "platform/scenes/data_check.h"

using namespace Vantrell;

namespace {

struct Options {
    std::string scene = "Gallery";
    std::string shot;
    int frames = 1;
    int width = 1280, height = 720;
};

bool Read(int count, char** arguments, Options& options) {
    for (int i = 1; i < count; i += 2) {
        const std::string name = arguments[i];
        if (i + 1 == count) return false;
        const char* value = arguments[i + 1];
        if (name == "--scene") {
            options.scene = value;
        } else if (name == "--shot") {
            options.shot = value;
        } else if (name == "--frames") {
            options.frames = std::atoi(value);
        } else if (name == "--size") {
            if (std::sscanf(value, "%dx%d", &options.width, &options.height) != 2) return false;
        } else {
            return false;
        }
    }
    return options.frames > 0 && options.width > 0 && options.height > 0;
}

int Check() {
    if (Current<DataFiles>().List("scenes").empty()) throw std::runtime_error("There are no scenes here");
    const World world;
    const auto mistakes = FindDataMistakes();
    for (const std::string& mistake : mistakes) std::cerr << mistake << '\n';
    return mistakes.empty() ? 0 : 1;
}

}  // namespace

int main(int count, char** arguments) try {
    if (count == 2 && std::string_view(arguments[1]) == "--check") return Check();
    Options options;
    if (!Read(count, arguments, options)) {
        std::cerr
            << "Usage: viewer [--scene NAME] [--size WxH] [--shot FILE.png [--frames N]]\n       viewer --check\n";
        return 2;
    }
    Window window(
        {.title = options.scene, .width = options.width, .height = options.height, .isHidden = !options.shot.empty()});
    std::optional<Desktop> desktop;
    if (options.shot.empty()) desktop.emplace();
    World world;
    world.Scenes.Load(options.scene, LoadMode::Single);
    if (options.shot.empty()) {
        RunInWindow(world, window);
        return 0;
    }
    const Picture picture = TakePicture(world, window, options.frames);
    if (!world.Scenes.Find(options.scene)) return 1;  // the log says why
    std::ofstream file(options.shot, std::ios::binary);
    file << picture.ToPng();
    if (!file.flush()) throw std::runtime_error("The picture can't be written to " + options.shot);
    return 0;
} catch (const std::exception& exception) {
    std::cerr << exception.what() << '\n';
    return 1;
}
