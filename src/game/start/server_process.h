// The local server as a child of the game. It ends by itself once this is gone and no other game is connected to it.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace Vantrell::Game {

class ServerProcess {
public:
    static bool Answers(int port);  // something on this machine listens there

    // Throws std::system_error when the program can't be started.
    ServerProcess(const std::filesystem::path& program, std::vector<std::string> arguments);
    ~ServerProcess();
    ServerProcess(const ServerProcess&) = delete;
    ServerProcess& operator=(const ServerProcess&) = delete;

    // Its first line, which tells its ports. Empty when it has ended, or stays silent for too long.
    std::string WaitUntilListening();

private:
    int _input = -1, _output = -1;  // our ends of its pipes
};

}  // namespace Vantrell::Game
