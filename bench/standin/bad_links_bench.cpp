// How an online race bears a bad link. The races run in memory on a clock of their own, so every run counts the same.
// Start it in the project's folder.
#include <benchmark/benchmark.h>

#include "model/config/shipped_configuration.h"
#include "standin/local_race.h"

namespace Vantrell::StandIn {
namespace {

SingleRace::Setup MatchOver(const NetworkShape& link) {
    SingleRace::Setup setup = ShippedMatch();
    setup.Shape = link;
    for (MatchFile::Player& player : setup.Match.Players) player.Token = player.Id + "-token";
    return setup;
}

void JoinAll(LocalRace& race, const SingleRace::Setup& setup) {
    for (const MatchFile::Player& player : setup.Match.Players) race.Join(player.Id);
    race.RunUntil([&] { return race.Server.GetRace(); });
}

// All datagrams are held for some seconds and then arrive at once, as after a gap in a radio. What reaches the server
// too late once that is over is the clients' own fault.
void StalledLink(benchmark::State& state) {
    const Game::ShippedConfiguration shipped;
    const auto length = static_cast<double>(state.range(0));
    int worst = 0;
    for (auto _ : state) {
        // The clients ping every 2.5 s, so it matters when the gap begins.
        for (double begin = 15; begin < 17.5; begin += 0.5) {
            const auto setup = MatchOver({.Delay = 40, .Jitter = 20});
            LocalRace race(setup);
            JoinAll(race, setup);
            race.RunFor(begin);
            race.Network.HoldsDatagramsUntil = race.Clock.Steady() + TimeSpan::FromSeconds(length);
            race.RunFor(length + 0.2);
            std::map<size_t, int> missingBefore;
            const auto& humans = race.Server.GetRace()->GetHumans();
            for (const auto& human : humans) missingBefore[human.Seat] = human.Remote.GetRunner().MissingInputs;
            race.RunFor(12);
            for (const auto& human : humans)
                worst = std::max(worst, human.Remote.GetRunner().MissingInputs - missingBefore[human.Seat]);
        }
    }
    state.counters["late_inputs"] = worst;
}
BENCHMARK(StalledLink)->Arg(1)->Arg(2)->Arg(5)->Iterations(1)->Unit(benchmark::kMillisecond);

// Inputs of the others are missing, or a full state is still to put the client right.
bool RacesOnGuesses(const RaceClient& client) {
    const Qelm::QelmSession* session = client.GetSession();
    if (!session || client.Result || session->GetFrameCounter() < session->GetCountdownFrames()) return false;
    const Qelm::RollbackDriver& driver = *client.GetDriver();
    return !driver.IsInStep() || driver.GetMaxServerFrameConsumed() > session->GetInputHorizon() + 1;
}

void LossyLink(benchmark::State& state) {
    const Game::ShippedConfiguration shipped;
    const double loss = static_cast<double>(state.range(0)) / 100;
    int longest = 0;  // in frames
    int fullStates = 0;
    for (auto _ : state) {
        for (uint32_t seed = 1; seed <= 10; ++seed) {
            const auto setup = MatchOver({.Loss = loss, .Delay = 40, .Jitter = 20, .Seed = seed});
            LocalRace race(setup);
            JoinAll(race, setup);
            const HostedRace& hosted = *race.Server.GetRace();
            std::map<const RaceClient*, int> framesOnGuesses;
            while (!hosted.IsOver()) {
                race.RunFrame();
                for (const RaceClient& client : race.Clients) {
                    int& frames = framesOnGuesses[&client];
                    frames = RacesOnGuesses(client) ? frames + 1 : 0;
                    longest = std::max(longest, frames);
                }
            }
            for (const auto& human : hosted.GetHumans()) fullStates += human.Remote.GetFullStatesSent();
        }
    }
    state.counters["seconds_on_guesses"] = longest / 30.0;
    state.counters["full_states"] = fullStates;
}
BENCHMARK(LossyLink)->Arg(10)->Arg(20)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Vantrell::StandIn
