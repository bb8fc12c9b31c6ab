// What a race costs the server. Whole races run over the machine's own sockets, with real clients in the same process;
// only the processor time of the server's turns counts, with its calls into the system. Start it in the project's
// folder.
#include <benchmark/benchmark.h>
#include <ctime>

#include "standin/local_race.h"

namespace Vantrell::StandIn {
namespace {

double ProcessorSeconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

void HostARace(benchmark::State& state, int humans, Qelm::RemotePlayer::Detail detail) {
    const Qelm::QelmConfig& config = Qelm::ShippedRaceConfig();
    SingleRace::Setup setup = ShippedMatch();
    setup.Match.Port = setup.TcpPort = 0;
    setup.Shape.Delay = 30;
    setup.Detail = detail;
    for (int seat = 0; seat < std::ssize(setup.Match.Players); ++seat) {
        setup.Match.Players[seat].Token = seat < humans ? "token" : "";
    }

    double worked = 0, raced = 0, bytes = 0;
    for (auto _ : state) {
        TestClock clock;
        const auto serversSockets = Socket::SocketLoop::Create(), clientsSockets = Socket::SocketLoop::Create();
        const Use<Socket::Sockets> forTheServer(*serversSockets);
        SingleRace server(setup, config);
        const Use<Socket::Sockets> forTheClients(*clientsSockets);
        std::list<RaceClient> clients;
        for (int seat = 0; seat < humans; ++seat) {
            clients.emplace_back(RaceClient::Setup{{{setup.Match.Address, server.UdpPort()}, setup.Match.MatchId},
                                                   setup.Match.Players[seat].Id,
                                                   "token",
                                                   &config,
                                                   setup.Match.ToMatch()});
        }

        const double workedBefore = worked;
        for (int frame = 0; frame < 10'000 && !server.IsDone(); ++frame) {
            clock.Advance(RaceClient::FrameTime);
            const double start = ProcessorSeconds();
            serversSockets->RunFor({});
            server.Update();
            worked += ProcessorSeconds() - start;
            clientsSockets->RunFor({});
            for (RaceClient& client : clients) client.RunFrame();
        }
        state.SetIterationTime(worked - workedBefore);
        raced += server.GetRace()->GetSession().GetFrameCounter() / 30.0;
        bytes += static_cast<double>(server.GetBytesSent());
    }
    state.counters["races_per_core"] = raced / worked;
    state.counters["bytes_per_s_and_player"] = bytes / raced / humans;
}

using enum Qelm::RemotePlayer::Detail;
BENCHMARK_CAPTURE(HostARace, FourHumans, 4, Inputs)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(HostARace, OneHumanThreeBots, 1, Inputs)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(HostARace, FourHumansWithSnapshots, 4, InputsAndSnapshots)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Vantrell::StandIn
