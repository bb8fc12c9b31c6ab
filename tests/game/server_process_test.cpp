/*
 * Checks that a server process can tell its own kind from another program on the same port. A
 * small stranger takes a port and answers callers there from its own thread. The server is first
 * started for this port while the stranger holds it, which must fail with the address in the
 * message, and then again after the stranger has gone.
 */
#include "game/start/server_process.h"

#include <gmock/gmock.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

#include "foundation/format.h"
#include "support/temporary_folder.h"

namespace Vantrell::Game {
namespace {

// Another program that answers whoever calls, in its own words.
class Stranger {
public:
    Stranger() {
        const int yes = 1;
        setsockopt(_socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);  // who comes after it gets the port at once
        // Port 0 leaves the choice to the kernel; getsockname below finds out which one it was.
        sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        EXPECT_EQ(bind(_socket, reinterpret_cast<sockaddr*>(&address), size), 0);
        EXPECT_EQ(listen(_socket, 1), 0);
        getsockname(_socket, reinterpret_cast<sockaddr*>(&address), &size);
        Port = ntohs(address.sin_port);
        // Comes last, since the thread accepts on a socket that must already be listening.
        _answering = std::thread([this] { Answer(); });
    }
    ~Stranger() {
        // The order matters: shutdown makes the waiting accept fail, which ends the thread's loop,
        // and the descriptor is closed after the thread has let go of it.
        shutdown(_socket, SHUT_RDWR);
        _answering.join();
        close(_socket);
    }

    int Port = 0;

private:
    void Answer() const {
        for (int caller; (caller = accept(_socket, nullptr, nullptr)) >= 0; close(caller)) {
            // The text is 28 bytes long. Without MSG_NOSIGNAL a caller that has already hung up
            // could end the whole test by SIGPIPE.
            send(caller, "HTTP/1.1 400 Bad Request\r\n\r\n", 28, MSG_NOSIGNAL);
        }
    }

    const int _socket = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    std::thread _answering;
};

TEST(ServerProcess, IsToldFromAStrangerOnItsPort) {
    const TemporaryFolder folder;
    const auto start = [&](int port) {
        return ServerProcess(std::filesystem::read_symlink("/proc/self/exe").replace_filename("local_server"),
                             {"--any-ports", "--entry-port", ToText(port), "--data", folder.Path});
    };
    int port = 0;
    {
        // The inner block ends the stranger, which frees the port for the second start.
        const Stranger stranger;
        port = stranger.Port;
        EXPECT_FALSE(ServerProcess::Answers(port));
        EXPECT_THAT(start(port).WaitUntilListening().Failure, testing::HasSubstr(Format("127.0.0.1:{0}", port)));
    }
    EXPECT_FALSE(ServerProcess::Answers(port));
    ServerProcess server = start(port);
    EXPECT_EQ(server.WaitUntilListening().Failure, "");
    EXPECT_TRUE(ServerProcess::Answers(port));
}

}  // namespace
}  // namespace Vantrell::Game
