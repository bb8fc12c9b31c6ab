// Shows screens without the game around them, for a player who exists only in memory, and checks the files below data/.
// It ends with 1 when an error was logged or a mistake found.
#include <atomic>
#include <cstdio>
#include <fstream>
#include <iostream>

#include "contact_sheet.h"
#include "foundation/log.h"
#include "platform/frame/main_loop.h"
#include "platform/scenes/data_check.h"
#include "platform/sound/speaker.h"
#include "platform/text/languages.h"
#include "support/screens/layout_check.h"
#include "support/screens/previews.h"
#include "support/screens/test_screen.h"

using namespace Vantrell;
using namespace Vantrell::Game;

namespace {

constexpr std::string_view usage = R"(Usage:
  viewer --preview NAME | --scene NAME   in a window; or, with
      --shot FILE.png                    as a picture, without a display
      --tap PATH                         after this tap; may be given several times
      --frames N                         that pass after a scene opens and after each tap; 45
  viewer --previews FOLDER               pictures of all previews, and contact sheets of twelve
      --only TEXT                        of those whose names contain this
  viewer --list                          the names of the previews
  viewer --check                         what is wrong in the files below data/
Whatever is shown takes --size WxH and --language CODE. Pictures come with what the layout check finds in them.
)";

struct Options {
    std::string preview, scene, shot, folder, only;
    std::string language{Languages::English};
    std::vector<std::string> taps;
    int frames = 45;
    int width = 1280, height = 720;
};

std::optional<Options> ReadOptions(std::span<char*> arguments) {
    Options options;
    const std::map<std::string_view, std::string*> texts{
        {"--preview", &options.preview}, {"--scene", &options.scene}, {"--shot", &options.shot},
        {"--previews", &options.folder}, {"--only", &options.only},   {"--language", &options.language}};
    for (; arguments.size() >= 2; arguments = arguments.subspan(2)) {
        const std::string_view name = arguments[0];
        const char* value = arguments[1];
        if (texts.contains(name)) {
            *texts.at(name) = value;
        } else if (name == "--tap") {
            options.taps.push_back(value);
        } else if (name == "--frames") {
            if (std::sscanf(value, "%d", &options.frames) != 1) return {};
        } else if (name != "--size" || std::sscanf(value, "%dx%d", &options.width, &options.height) != 2) {
            return {};
        }
    }
    const int subjects = !options.preview.empty() + !options.scene.empty() + !options.folder.empty();
    if (!arguments.empty() || subjects != 1 || options.frames < 0 || options.width < 1 || options.height < 1) return {};
    return options;
}

class CountingLog : public Core::Log::LogSink {
public:
    CountingLog() { Core::Log::SetLogSink(this); }
    ~CountingLog() override { Core::Log::SetLogSink(nullptr); }

    void Write(Core::Log::Severity severity, std::string_view line) override {
        constexpr const char* prefixes[] = {"", "warning: ", "error: "};
        std::cerr << prefixes[static_cast<int>(severity)] + std::string(line) + '\n';
        Errors += severity == Core::Log::Severity::Error;
    }

    std::atomic<int> Errors = 0;
};

void Open(const Options& options, TestGame& game) {
    if (!Languages::Get().SetLanguage(options.language)) {
        throw std::runtime_error("There is no language " + options.language);
    }
    if (options.scene.empty()) {
        ShowPreview(options.preview, game);
    } else {
        game.Open(options.scene);
        if (!game.World.Scenes.Find(options.scene)) throw std::runtime_error(options.scene + " didn't open");
        game.RunFrames(options.frames);
    }
    for (const std::string& path : options.taps) {
        game.Tap(path);
        game.RunFrames(options.frames);
    }
}

void ShowInWindow(const Options& options) {
    Window window({.title = options.preview + options.scene, .width = options.width, .height = options.height});
    const auto speaker = OpenSpeaker();
    const Use<Speaker> useSpeaker(*speaker);
    TestGame game;
    game.Resize(window.GetWidth(), window.GetHeight());
    Open(options, game);
    game.Clock.RunAt(1);
    RunInWindow(game.World, window);
}

void Write(const Picture& picture, const std::filesystem::path& path) {
    std::ofstream file(path, std::ios::binary);
    file << picture.ToPng();
    if (!file.flush()) throw std::runtime_error("The picture can't be written to " + path.string());
}

Picture Shoot(const Options& options) {
    TestScreen<TestGame> screen(options.width, options.height);
    Open(options, screen.Stage);
    const Picture picture = screen.TakePicture();
    Write(picture, options.shot);
    for (const std::string& mistake : FindLayoutMistakes()) {
        std::cerr << options.preview << options.scene << ": " << mistake << '\n';
    }
    return picture;
}

void ShootPreviews(Options options) {
    const std::filesystem::path folder = options.folder;
    auto names = Previews::GetNames();
    std::erase_if(names, [&](const std::string& name) { return name.find(options.only) == name.npos; });
    if (names.empty()) throw std::runtime_error("No preview has a name with " + options.only);
    std::filesystem::create_directories(folder);

    for (size_t first = 0; first < names.size(); first += PicturesOnASheet) {
        std::vector<NamedPicture> pictures;
        for (std::string name : std::span(names).subspan(first, std::min(PicturesOnASheet, names.size() - first))) {
            options.preview = name;
            std::ranges::replace(name, '/', '-');
            options.shot = folder / (name + ".png");
            try {
                pictures.push_back({options.preview, Shoot(options)});
            } catch (const std::exception& exception) {  // the others are still worth seeing
                Core::Log::Loggers::System.Error(options.preview, exception);
            }
        }
        const auto sheet = folder / Format("sheet-{0}.png", first / PicturesOnASheet + 1);
        if (!pictures.empty()) Write(MakeContactSheet(pictures), sheet);
    }
}

void Check() {
    const TestGame game;
    if (Current<DataFiles>().List("scenes").empty()) throw std::runtime_error("There are no scenes here");
    std::string mistakes;
    for (const std::string& mistake : FindDataMistakes()) mistakes += (mistakes.empty() ? "" : "\n") + mistake;
    if (!mistakes.empty()) throw std::runtime_error(mistakes);
}

}  // namespace

int main(int count, char** arguments) try {
    CountingLog log;
    const std::string_view command = count == 2 ? arguments[1] : "";
    const auto options = ReadOptions(std::span(arguments, count).subspan(1));
    if (command == "--check") {
        Check();
    } else if (command == "--list") {
        for (const std::string& name : Previews::GetNames()) std::cout << name << '\n';
    } else if (!options) {
        std::cerr << usage;
        return 2;
    } else if (!options->folder.empty()) {
        ShootPreviews(*options);
    } else if (!options->shot.empty()) {
        Shoot(*options);
    } else {
        ShowInWindow(*options);
    }
    return log.Errors > 0 ? 1 : 0;
} catch (const std::exception& exception) {
    std::cerr << exception.what() << '\n';
    return 1;
}
