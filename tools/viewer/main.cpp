// Shows screens without the game around them, for a player who exists only in memory, and checks the files below data/.
// It ends with 1 when an error was logged or a mistake found.
#include <atomic>
#include <cstdio>
#include <fstream>
#include <iostream>
#include <iterator>

#include "contact_sheet.h"
#include "foundation/command_line.h"
#include "foundation/log.h"
#include "foundation/program_folder.h"
#include "platform/frame/main_loop.h"
#include "platform/scenes/data_check.h"
#include "platform/sound/speaker.h"
#include "platform/text/languages.h"
#include "platform/touch/keyboard.h"
#include "support/screens/layout_check.h"
#include "support/screens/previews.h"
#include "support/screens/test_screen.h"

using namespace Vantrell;
using namespace Vantrell::Game;

namespace {

constexpr std::string_view usage = R"(Usage:
  viewer --preview NAME | --scene NAME   in a window, which shows at once what is saved below data/. The keys End and
                                         Home lead to the next preview and the one before. Or, with
      --shot FILE.png                    as a picture, without a display
      --tap PATH                         after this tap; may be given several times
      --frames N                         that pass after a scene opens and after each tap; 45
  viewer --previews FOLDER               pictures of all previews, and contact sheets of twelve
      --only TEXT                        of those whose names contain this
  viewer --list                          the names of the previews
  viewer --check                         what is wrong in the files below data/
Whatever is shown takes --size WxH and --language CODE. Pictures come with what the layout check finds in them.
)";

// As seen from where the viewer was started; it then goes to the project's folder.
std::string PathOf(const std::string& name) { return name.empty() ? name : std::filesystem::absolute(name).string(); }

struct Options {
    explicit Options(CommandLine& words)
        : preview(words.Text("--preview")),
          scene(words.Text("--scene")),
          shot(PathOf(words.Text("--shot"))),
          folder(PathOf(words.Text("--previews"))),
          only(words.Text("--only")),
          language(words.Text("--language", Languages::English)),
          frames(words.Number("--frames", 45, 0, 100'000)) {
        while (const auto tap = words.Find("--tap")) taps.push_back(*tap);
        const std::string size = words.Text("--size", "1280x720");
        char end = 0;
        // The %c catches whatever follows the height, so "1280x720p" gives 3 matches and is
        // refused.
        const bool isSize = std::sscanf(size.c_str(), "%dx%d%c", &width, &height, &end) == 2 && width > 0 && height > 0;
        const int subjects = !preview.empty() + !scene.empty() + !folder.empty();
        words.Words(0, usage);
        if (!isSize || subjects != 1) throw std::invalid_argument(std::string(usage));
    }

    std::string preview, scene, shot, folder, only, language;
    std::vector<std::string> taps;
    int frames;
    int width = 0, height = 0;
};

// Receives the log for as long as it lives, prints each line to the error stream and counts the
// errors, from which main gets its result. The count is atomic, so that lines may come from
// several threads.
class CountingLog : public Core::Log::LogSink {
public:
    CountingLog() { Core::Log::SetLogSink(this); }
    ~CountingLog() override { Core::Log::SetLogSink(nullptr); }

    void Write(Core::Log::Severity severity, std::string_view line) override {
        constexpr const char* prefixes[] = {"", "warning: ", "error: "};
        // The prefixes stand in the order of the severities' values. The line is put together
        // first and goes out in one piece.
        std::cerr << prefixes[static_cast<int>(severity)] + std::string(line) + '\n';
        Errors += severity == Core::Log::Severity::Error;
    }

    std::atomic<int> Errors = 0;
};

// Brings the game to the state to be shown: the language first, then the preview or the scene,
// then the taps, each with frames to settle before the next.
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

// The moment of the last change below data/.
auto FindNewest() {
    auto newest = std::filesystem::file_time_type::min();
    std::error_code gone;  // since the folder was read
    for (const auto& entry : std::filesystem::recursive_directory_iterator("data", gone)) {
        // A file that has vanished gives the least time there is, which leaves the maximum as it
        // was.
        newest = std::max(newest, entry.last_write_time(gone));
    }
    return newest;
}

std::string FindNeighbour(const std::string& preview, int step) {
    const std::vector<std::string> names = Previews::GetNames();
    // The added size keeps a step back from going below 0: of 5 names, the first has 0 - 1 + 5 =
    // 4, the last, before it.
    const auto place = std::ranges::find(names, preview) - names.begin() + step + std::ssize(names);
    return names[place % std::ssize(names)];
}

// True when there is something else to show: something was saved, or a key asked for another preview.
bool ShowOnce(Options& options, Window& window) {
    // Taken before anything opens, so that a file saved meanwhile counts as a change.
    const auto shown = FindNewest();
    bool hasMore = false;
    TestGame game;
    game.Resize(window.GetWidth(), window.GetHeight());
    // Only changes the options and sets hasMore; the watch then ends this run, and the next one
    // opens the new preview. The taps belonged to the preview before and are dropped.
    const Subscription keys = Keyboard::Get().OnKey.Subscribe([&](Keyboard::AnyKey key, bool isDown) {
        const int step = key == Key::End ? 1 : key == Key::Home ? -1 : 0;
        if (!isDown || step == 0 || options.preview.empty()) return;
        options.preview = FindNeighbour(options.preview, step);
        options.taps.clear();
        window.SetTitle(options.preview);
        std::cout << options.preview << std::endl;
        hasMore = true;
    });
    int frames = 0;
    // Posts itself again after each look, until there is more to show. The folder is searched only
    // on each 30th turn, while a key is answered on the next one.
    const std::function<void()> watch = [&] {
        if (++frames % 30 == 0) hasMore |= FindNewest() != shown;
        if (hasMore) return game.World.Quit();
        game.World.Post(watch);
    };
    try {
        // A failure is logged and the run goes on, so that the next save can put it right. The
        // viewer still ends with 1.
        Open(options, game);
    } catch (const std::exception& mistake) {  // of a file that is half written, perhaps
        Core::Log::Loggers::System.Error(options.preview + options.scene, mistake);
    }
    watch();
    game.Clock.RunAt(1);
    RunInWindow(game.World, window);
    return hasMore;
}

void ShowInWindow(Options options) {
    if (!options.preview.empty()) Previews::Find(options.preview);
    Window window({.title = options.preview + options.scene, .width = options.width, .height = options.height});
    const auto speaker = OpenSpeaker();
    const Use<Speaker> useSpeaker(*speaker);
    // The window and the speaker stay open from one run to the next; only the game is built anew.
    // A run that ends with nothing more to show ends the loop.
    while (ShowOnce(options, window)) {
    }
}

void Write(const Picture& picture, const std::filesystem::path& path) {
    std::ofstream file(path, std::ios::binary);
    file << picture.ToPng();
    // Writing may fail only when the buffer is emptied, and the destructor would keep quiet about
    // it. A file that couldn't be opened is caught here too.
    if (!file.flush()) throw std::runtime_error("The picture can't be written to " + path.string());
}

Picture Shoot(const Options& options) {
    TestScreen<TestGame> screen(options.width, options.height);
    Open(options, screen.Stage);
    const Picture picture = screen.TakePicture();
    Write(picture, options.shot);
    // These go to the error stream and past the log, so they don't change the exit code. The check
    // comes while the screen still exists.
    for (const std::string& mistake : FindLayoutMistakes()) {
        std::cerr << options.preview << options.scene << ": " << mistake << '\n';
    }
    return picture;
}

void ShootPreviews(Options options) {
    const std::filesystem::path folder = options.folder;
    auto names = Previews::GetNames();
    // An empty text is found in any name, and so keeps them all.
    std::erase_if(names, [&](const std::string& name) { return name.find(options.only) == name.npos; });
    if (names.empty()) throw std::runtime_error("No preview has a name with " + options.only);
    std::filesystem::create_directories(folder);

    // 30 previews make sheets of 12, 12 and 6.
    for (size_t first = 0; first < names.size(); first += PicturesOnASheet) {
        std::vector<NamedPicture> pictures;
        // The name is a copy, as its slashes become dashes for the file, while options.preview
        // keeps them for opening the preview.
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
        // Previews that failed are missing from the sheet. If all did, there is none, as
        // MakeContactSheet takes its proportions from the first picture. The screens of Shoot are
        // gone by now, which MakeContactSheet demands.
        if (!pictures.empty()) Write(MakeContactSheet(pictures), sheet);
    }
}

void Check() {
    const TestGame game;
    // Without this, a folder that has no scenes could pass the check.
    if (Current<DataFiles>().List("scenes").empty()) throw std::runtime_error("There are no scenes here");
    std::string mistakes;
    for (const std::string& mistake : FindDataMistakes()) mistakes += (mistakes.empty() ? "" : "\n") + mistake;
    if (!mistakes.empty()) throw std::runtime_error(mistakes);
}

}  // namespace

// The log is gone before the handler below runs, which therefore prints its message itself and
// returns 1.
int main(int count, char** arguments) try {
    CountingLog log;
    CommandLine words(count, arguments);
    const bool checks = words.Flag("--check"), lists = words.Flag("--list");
    if (words.Flag("--help")) {
        std::cout << usage;
    } else if (checks || lists) {
        words.Words(0, usage);
        GoToProjectFolder();
        if (checks) Check();
        if (lists) std::ranges::copy(Previews::GetNames(), std::ostream_iterator<std::string>(std::cout, "\n"));
    } else {
        // Comes before the change of folder, as relative paths are resolved here against the one
        // the viewer was started in.
        const Options options(words);
        GoToProjectFolder();
        if (!options.folder.empty()) {
            ShootPreviews(options);
        } else if (!options.shot.empty()) {
            Shoot(options);
        } else {
            ShowInWindow(options);
        }
    }
    return log.Errors > 0 ? 1 : 0;
} catch (const std::exception& exception) {
    std::cerr << exception.what() << '\n';
    return 1;
}
