// The local server as a child of the game. It ends by itself once this is gone and no other game is connected to it.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "model/config/server_ports.h"

namespace Vantrell::Game {

// What a local server says about itself.
struct RunningServer {
    static std::optional<RunningServer> Read(std::string_view notice);
    static std::optional<RunningServer> Find(const std::filesystem::path& dataFolder);  // whoever has started it

    ServerPorts Ports;
    bool ForTesters = false;
};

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
    };
    Start WaitUntilListening();
    bool HasEnded() const;

private:
    std::optional<std::string> ReadLine();  // nothing when it has ended, or stays silent for too long

    int _input = -1, _output = -1;  // our ends of its pipes
};

}  // namespace Vantrell::Game
