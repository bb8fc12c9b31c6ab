// Everything that the game talks to. README.md beside this folder tells the options.
#include <iostream>
#include <poll.h>
#include <sys/resource.h>
#include <unistd.h>

#include "foundation/living_file.h"
#include "model/config/server_notice.h"
#include "model/config/shipped_configuration.h"
#include "standin/backend/local_server.h"
#include "standin/common/program_loop.h"

using namespace Vantrell;
using namespace Vantrell::Game::Backend;

namespace {

constexpr std::string_view usage =
    "local_server [--data FOLDER] [--testers] [--child] [--settings FILE] [--entry-port N] [--http-port N] "
    "[--party-port N] [--udp-port N] [--tcp-port N] [--any-ports] [--speed N] [--stepped]";

Settings ReadSettings(CommandLine& options) {
    Settings settings = Settings::Load(options.Text("--settings", Settings::DefaultPath));
    if (options.Flag("--any-ports")) settings.Ports = Ports::Any();
    // Comes after the file and --any-ports, so a port named on the command line wins over both:
    // --any-ports --http-port 8080 fixes that one and leaves the others as they are.
    for (const auto& [name, port] : Ports::Names()) {
        settings.Ports.*port = options.Number(Format("--{0}-port", name), settings.Ports.*port, 0, 65535);
    }
    settings.DataFolder = options.Text("--data", "");
    if (settings.DataFolder.empty()) settings.DataFolder = Device::Default().PersistentFolder() / "server";
    settings.ObeysTesters = options.Flag("--testers");
    options.Words(0, usage);
    return settings;
}

// Each takes a file, and many systems grant a program no more than 1024 until it asks.
void AllowForManyConnections() {
    rlimit files{};
    if (getrlimit(RLIMIT_NOFILE, &files) != 0) return;
    // A program may raise its soft limit up to the hard one without special rights. If that fails,
    // the server starts with the limit it has.
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
}

// A game's own server takes free ports where another program has taken its own.
std::unique_ptr<LocalServer> Open(Settings settings, bool isChild) try {
    return std::make_unique<LocalServer>(settings, Game::Config::QelmConfig());
} catch (const std::system_error& error) {
    // Only a child whose address is in use tries again. The second attempt has Ports::Any, so if
    // that fails too, the error goes on to main and the recursion ends.
    if (!isChild || settings.Ports == Ports::Any() || error.code() != std::errc::address_in_use) throw;
    settings.Ports = Ports::Any();
    return Open(settings, isChild);
}

// Doesn't wait: with a timeout of 0, poll returns at once, and read is reached only if poll
// reports something. Input that arrives is thrown away; zero bytes or an error count as the end.
bool HasInputEnded() {
    pollfd input{STDIN_FILENO, POLLIN};
    char ignored[64];
    return poll(&input, 1, 0) > 0 && read(STDIN_FILENO, ignored, sizeof ignored) <= 0;
}

}  // namespace

int main(int argc, char** argv) try {
    CommandLine options(argc, argv);
    StandIn::ProgramLoop loop(options);
    const bool isChild = options.Flag("--child");
    const Settings settings = ReadSettings(options);
    const Game::ShippedConfiguration shipped;
    AllowForManyConnections();
    // Declared before the server, so it is destroyed after it, also when an exception ends main.
    std::optional<LivingFile> notice;  // until the world is free for another server
    // Subscribed before the server opens, so that a rescue during opening is told as well. A copy
    // half a second old is told as 1, because 0 is kept for a rescue whose FromCopy isn't above
    // zero.
    const Subscription damage = World::OnRescued.Subscribe([](const Database::Rescue& rescue) {
        const int64_t age = rescue.FromCopy > 0 ? std::max<int64_t>(1, rescue.AgeOfCopy.TotalSeconds()) : 0;
        StandIn::PrintLine(rescue.IsAllLost() ? "renewed " + rescue.Aside.string() : Format("mended {0}", age));
    });
    const std::unique_ptr<LocalServer> server = Open(settings, isChild);
    // Asks the server for its ports, since Open may have switched to others in its own copy of the
    // settings.
    const std::string line = Game::ServerNotice{settings.Address, server->GetPorts(), settings.ObeysTesters}.Write();
    notice.emplace(settings.DataFolder / Game::ServerNotice::FileName, line + '\n');
    StandIn::PrintLine(line);

    while (loop.WaitForNextTurn(TimeSpan::FromMilliseconds(server->IsInAHurry() ? 2 : 25))) {
        server->Update();
        // A race that a crash has left is still to be booked.
        if (isChild && server->IsIdle() && !server->HasRaces() && HasInputEnded()) break;
    }
    server->Close();
    return 0;
} catch (const std::exception& error) {
    // The locals of main are already destroyed here, the notice among them.
    const auto* file = dynamic_cast<const std::filesystem::filesystem_error*>(&error);
    const std::string reason = file ? Format("{0}: {1}", file->path1().string(), file->code().message()) : error.what();
    std::cerr << reason << '\n';
    StandIn::PrintLine("failed " + reason);
    return 2;
}
