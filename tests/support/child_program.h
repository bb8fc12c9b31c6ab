// One of the project's programs as a process beside the test. Its standard input and output are one stream. It ends by
// itself when that does, and so never outlives the test.
#pragma once

#include <csignal>
#include <cstdio>
#include <filesystem>
#include <gtest/gtest.h>
#include <memory>
#include <optional>
#include <spawn.h>
#include <string>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>
#include <vector>

namespace Vantrell {

class ChildProgram {
public:
    ChildProgram(const std::string& name, std::vector<std::string> arguments) {
        const std::string path = std::filesystem::read_symlink("/proc/self/exe").replace_filename(name);
        arguments.insert(arguments.begin(), path);
        std::vector<char*> words;
        for (std::string& argument : arguments) words.push_back(argument.data());
        words.push_back(nullptr);

        int ends[2];
        EXPECT_EQ(socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends), 0);
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        for (const int stream : {STDIN_FILENO, STDOUT_FILENO})
            posix_spawn_file_actions_adddup2(&files, ends[1], stream);
        EXPECT_EQ(posix_spawn(&_id, path.c_str(), &files, nullptr, words.data(), environ), 0) << path;
        posix_spawn_file_actions_destroy(&files);
        close(ends[1]);
        _stream.reset(fdopen(ends[0], "r"));
    }
    ~ChildProgram() {
        HangUp();
        WaitForItsEnd();
    }

    void Write(std::string_view text) const { send(fileno(_stream.get()), text.data(), text.size(), MSG_NOSIGNAL); }
    std::optional<std::string> ReadLine() {  // nothing once it has ended
        std::string line;
        for (int letter; (letter = std::getc(_stream.get())) != EOF; line += static_cast<char>(letter)) {
            if (letter == '\n') return line;
        }
        return {};
    }

    void HangUp() { _stream.reset(); }
    void Signal(int signal) const { ASSERT_TRUE(_id > 0 && kill(_id, signal) == 0); }
    int WaitForItsEnd() {  // tells its status
        int status = 0;
        if (const pid_t id = std::exchange(_id, 0); id > 0) waitpid(id, &status, 0);
        return status;
    }

private:
    pid_t _id = 0;
    std::unique_ptr<FILE, int (*)(FILE*)> _stream{nullptr, std::fclose};
};

}  // namespace Vantrell
