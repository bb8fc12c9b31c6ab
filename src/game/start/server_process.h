// The local server as a child of the game. It ends by itself once this is gone and no other game is connected to it.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <sys/types.h>
#include <vector>

namespace Vantrell::Game {

class ServerProcess {
public:
    // Throws std::system_error when the program can't be started.
    ServerProcess(const std::filesystem::path& program, std::vector<std::string> arguments);
    ~ServerProcess();
    ServerProcess(const ServerProcess&) = delete;
    ServerProcess& operator=(const ServerProcess&) = delete;

    struct Start {
        std::string Failure;      // why it doesn't listen; empty if it does
        std::string BrokenWorld;  // the file that it couldn't read and has put aside, if any
        // The world was damaged, and is back: as it was so many seconds ago, or 0 where all of it is the newest.
        std::optional<int64_t> MendedFrom;
    };
    Start WaitUntilListening();
    bool HasEnded() const;

private:
    std::optional<std::string> ReadLine();  // nothing when it has ended, or stays silent for too long

    pid_t _id = 0;
    int _input = -1, _output = -1;  // our ends of its pipes
};

}  // namespace Vantrell::Game
