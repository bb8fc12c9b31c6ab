/*
 * Starts a program as a child that is joined to the game by two pipes, and follows its start line
 * by line. The constructor keeps the writing end of the child's input and the reading end of its
 * output. WaitUntilListening gathers what ReadLine takes from that output, and HasEnded asks the
 * same pipe whether the far side has closed.
 */
#include "game/start/server_process.h"

#include <fcntl.h>
#include <poll.h>
#include <spawn.h>
#include <sys/wait.h>
#include <system_error>
#include <unistd.h>

namespace Vantrell::Game {

ServerProcess::ServerProcess(const std::filesystem::path& program, std::vector<std::string> arguments) {
    int input[2], output[2];
    // Close-on-exec keeps the game's own ends out of the child. The copies that dup2 makes as its
    // standard input and output don't carry the flag, and so stay open there.
    if (pipe2(input, O_CLOEXEC) != 0 || pipe2(output, O_CLOEXEC) != 0) {
        throw std::system_error(errno, std::generic_category(), "No pipe to the local server");
    }
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_adddup2(&files, input[0], STDIN_FILENO);
    posix_spawn_file_actions_adddup2(&files, output[1], STDOUT_FILENO);
    // Away from the terminal, so that Ctrl-C on this game doesn't end another game's race.
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);

    arguments.insert(arguments.begin(), {program.string(), "--child"});
    std::vector<char*> words;
    // These pointers reach into the strings of arguments, so the program's name has to be inserted
    // before, and nothing may be added after.
    for (std::string& argument : arguments) words.push_back(argument.data());
    words.push_back(nullptr);
    const int error = posix_spawn(&_id, program.c_str(), &files, &attributes, words.data(), environ);

    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    // If the game kept output[1] open, the pipe would still have a writer after the child's end,
    // and HasEnded would stay false.
    for (const int childsEnd : {input[0], output[1]}) close(childsEnd);
    _input = input[1];
    _output = output[0];
    if (error == 0) return;
    for (const int ownEnd : {_input, _output}) close(ownEnd);
    throw std::system_error(error, std::generic_category(), program.string());
}

ServerProcess::~ServerProcess() {
    // Or the system would remember one that has ended for as long as the game runs.
    waitpid(_id, nullptr, HasEnded() ? 0 : WNOHANG);
    close(_input);
    close(_output);
}

std::optional<std::string> ServerProcess::ReadLine() {
    constexpr int patienceMs = 20'000;
    std::string line;
    pollfd output{_output, POLLIN};
    // Reads single bytes, so that nothing behind the line's end is taken from the next call. The
    // patience starts anew with each byte.
    for (char letter = 0; poll(&output, 1, patienceMs) > 0 && read(_output, &letter, 1) == 1; line += letter) {
        if (letter == '\n') return line;
    }
    return {};
}

bool ServerProcess::HasEnded() const {
    pollfd output{_output, POLLIN};
    // Returns at once, because the timeout is 0. POLLHUP is reported without being asked for.
    return poll(&output, 1, 0) > 0 && (output.revents & POLLHUP) != 0;
}

ServerProcess::Start ServerProcess::WaitUntilListening() {
    constexpr std::string_view renewed = "renewed ", mended = "mended ", failed = "failed ";
    Start start;
    while (const auto line = ReadLine()) {
        if (line->starts_with("listening")) return start;
        // Reports are gathered until the program listens: "mended 90" sets MendedFrom to 90. A
        // "failed" line doesn't stop the loop, which then goes on until ReadLine has nothing more.
        if (line->starts_with(renewed)) start.BrokenWorld = line->substr(renewed.size());
        if (line->starts_with(mended)) start.MendedFrom = std::atoll(line->c_str() + mended.size());
        if (line->starts_with(failed)) start.Failure = line->substr(failed.size());
    }
    if (start.Failure.empty()) start.Failure = "local_server is silent";
    return start;
}

}  // namespace Vantrell::Game
