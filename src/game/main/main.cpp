// The game.
#include <csignal>
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <thread>

#include "app/diagnostics/testers_mode.h"
#include "foundation/living_file.h"
#include "foundation/log.h"
#include "foundation/program_folder.h"
#include "foundation/services/profiles.h"
#include "foundation/whole_file.h"
#include "game/start/options.h"
#include "game/start/own_server.h"
#include "game/start/troubles.h"
#include "game/start/wiring.h"
#include "model/config/logger_config.h"
#include "model/config/network_config.h"
#include "platform/device/desktop.h"
#include "platform/device/desktop_services.h"
#include "platform/frame/main_loop.h"

using namespace Vantrell;
using namespace Vantrell::Game;

namespace {

constexpr std::string_view playing = "playing\n", ended = "ended\n";

std::filesystem::path GetSignFile() { return Current<Device>().PersistentFolder() / "playing"; }

// A player has one game at a time: it would end the other's connection, and overwrite what that one remembers. False
// where one is open. A sign that can't be written, as for want of space, keeps nobody from playing.
bool TryBeTheOnlyGame(std::unique_ptr<LivingFile>& sign) try {
    const std::filesystem::path file = GetSignFile();
    for (int tries = 0; LivingFile::Read(file); ++tries) {  // one that was just closed may still be on its way out
        if (tries == 20) return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
    if (ReadWholeFile(file) == playing)
        Core::Log::Loggers::System.Warn("The last game ended without a word: it crashed, or was killed");
    sign = std::make_unique<LivingFile>(file, playing);
    return true;
} catch (const std::system_error&) {
    return true;
}

void Play(const GameOptions& options) {
    GoToProjectFolder();
    LoggerConfig::SetupLoggers();
    std::optional<OwnServer> server;
    if (NetworkConfig::Instance().EntryPointAddress() == "127.0.0.1") {
        // All profiles share one, and so can meet.
        server.emplace(GetProgramFolder() / "local_server", Current<Device>().PersistentFolder() / "server",
                       options.ForTesters);
    }
    if (!options.Profile.empty()) {
        setenv("VANTRELL_HOME", GetProfileFolder(options.Profile).c_str(), true);
    }

    std::unique_ptr<LivingFile> sign;
    const bool isSecond = !TryBeTheOnlyGame(sign);

    Window window(
        {.title = "Vantrell" + (options.Profile.empty() ? "" : " - " + options.Profile), .width = 1280, .height = 720});
    Desktop desktop;
    MemoryPreferences unsaved = desktop.GetPreferences();
    std::optional<Use<Preferences>> useUnsaved;
    if (isSecond) useUnsaved.emplace(unsaved);  // the file belongs to the first game
    const DesktopServices services(options.Link);
    std::optional<Wiring> wiring;  // screens may still use it as the world ends
    World world;
    wiring.emplace(Current<Hooks>());
    if (options.ForTesters) TestersMode::TurnOn();
    const std::function<void()> joinServer = [&] {
        if (server) TellOfServer(server->Join(), joinServer);
    };
    wiring->Start();
    isSecond ? TellOfOtherGame(options) : joinServer();
    if (server) server->KeepAlive();
    const Subscription troubles = TellOfPreferences(desktop.GetPreferences());
    RunInWindow(world, window);
    if (sign) std::ofstream(GetSignFile()) << ended;
}

}  // namespace

int main(int count, char** arguments) try {
    // The log's reader may go away, and a server too: no reason for a game to vanish without a word.
    std::signal(SIGPIPE, SIG_IGN);
    const auto options = GameOptions::Read({count, arguments});
    if (options.WantsHelp) {
        std::cout << GameOptions::Usage;
    } else {
        Play(options);
    }
    return 0;
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
