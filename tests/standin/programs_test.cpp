// race_server and race_client as processes that talk over the machine's own sockets. The test steps their clocks in
// turn, so however slow a process is, no time passes for the others meanwhile.
#include <algorithm>
#include <functional>
#include <gmock/gmock.h>
#include <list>

#include "foundation/format.h"
#include "support/child_program.h"

namespace Vantrell::StandIn {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::IsSupersetOf;
using Lines = std::vector<std::string>;

// A child process driven in lockstep over its input and output. It gets a number of milliseconds,
// works through them, prints its lines and then "waiting"; until that word comes, the test does
// not go on. The constructor already waits for the first one, so what the program prints at its
// start can be read at once.
class Program : public ChildProgram {
public:
    Program(const std::string& name, Lines arguments) : ChildProgram(name, WithItsClock(std::move(arguments))) {
        ReadUntilItWaits();
    }

    void Step(double milliseconds) {
        // Does nothing once the program has ended, so callers can go on stepping everybody without
        // asking who is left.
        if (ExitStatus) return;
        Write(Format("{0}\n", milliseconds));
        ReadUntilItWaits();
    }

    Lines LinesWith(std::string_view start) const {
        Lines lines;
        std::ranges::copy_if(Output, std::back_inserter(lines),
                             [&](const auto& line) { return line.starts_with(start); });
        return lines;
    }

    Lines Output;
    std::optional<int> ExitStatus;

private:
    static Lines WithItsClock(Lines arguments) {
        arguments.insert(arguments.end(), {"--stepped", "--hashes"});
        return arguments;
    }

    void ReadUntilItWaits() {
        // No further line means that the output was closed, so the process is ending and its exit
        // status can be collected. "waiting" itself is not kept in Output.
        while (const auto line = ReadLine()) {
            if (line == "waiting") return;
            Output.push_back(*line);
        }
        ExitStatus = WaitForItsEnd();
    }
};

class Programs : public testing::Test {
protected:
    void Start(Lines network) {
        // Port 0 lets the system choose, so tests running side by side do not collide. The server
        // must be up first, because the clients need the port from its first line.
        network.insert(network.end(), {"--port", "0", "--tcp-port", "0"});
        server.emplace("race_server", network);
        int port = 0;
        ASSERT_EQ(std::sscanf(server->Output.at(0).c_str(), "listening udp %d", &port), 1);
        for (const std::string player : {"ann", "ben"}) {
            clients.emplace_back("race_client", Lines{"127.0.0.1", ToText(port), player, player + "-token", "local"});
        }
    }

    // Whether that came about within the longest race.
    bool RunUntil(const std::function<bool()>& condition) {
        constexpr double frameTime = 1000.0 / 30;
        for (int frame = 0; frame < 10'000 && !condition(); ++frame) {
            // Two server steps of 16.7 ms for each client step of 33.3 ms, so all clocks have
            // moved equally far when a round ends.
            for (int turn = 0; turn < 2; ++turn) server->Step(frameTime / 2);
            for (Program& client : clients) client.Step(frameTime);
        }
        return condition();
    }

    void RaceAndCompare() {
        ASSERT_TRUE(RunUntil([&] { return server->ExitStatus && std::ranges::all_of(clients, HasEnded); }));
        EXPECT_EQ(server->ExitStatus, 0);
        ASSERT_EQ(server->LinesWith("result").size(), 4u);
        for (const Program& client : clients) {
            EXPECT_EQ(client.ExitStatus, 0);
            EXPECT_EQ(client.LinesWith("result"), server->LinesWith("result"));
            const Lines own = client.LinesWith("hash"), servers = server->LinesWith("hash");
            EXPECT_GT(own.size(), servers.size() / clients.size() * 8 / 10);
            for (const std::string& hash : own) ASSERT_THAT(servers, Contains(hash));
            // At least one rollback and no differing hash: agreement counts only if there was
            // something to correct.
            EXPECT_THAT(client.LinesWith("player"), Contains(testing::ContainsRegex("rollbacks [1-9].* differing 0 ")));
        }
    }

    static bool HasEnded(const Program& program) { return program.ExitStatus.has_value(); }

    std::optional<Program> server;
    std::list<Program> clients;
};

TEST_F(Programs, AgreeOnARaceOverABadNetwork) {
    Start({"--delay", "60", "--jitter", "40", "--loss", "0.1", "--dup", "0.05"});
    RaceAndCompare();
}

TEST_F(Programs, AClientThatIsTerminatedSaysGoodbye) {
    Start({});
    Program &ann = clients.front(), &ben = clients.back();
    // Ben is ended only once he has heard from the running race, so that ann has somebody to lose.
    ASSERT_TRUE(RunUntil([&] { return !ben.LinesWith("received SERVER_STATE").empty(); }));
    ben.Signal(SIGTERM);
    int frames = 0;
    // Counts how often the condition is asked, once per frame. If the news never comes, it stops
    // at 151, which the next check rejects; 150 frames are 5 s.
    RunUntil([&] { return ++frames > 150 || !ann.LinesWith("received DISCONNECTED").empty(); });
    EXPECT_LE(frames, 150) << "long before the server would have noticed a silence";
    EXPECT_EQ(ben.ExitStatus, 0);
    EXPECT_THAT(ben.LinesWith("state"), IsSupersetOf({"state udp Connected", "state udp Disconnected"}));
    EXPECT_THAT(ben.Output, testing::Each(testing::Not(HasSubstr("ben-token"))));
}

}  // namespace
}  // namespace Vantrell::StandIn
