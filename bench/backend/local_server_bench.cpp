// What the local server carries, over the machine's own sockets and with its data in a file. Its clients live in the
// same process and take turns with it; only the time of the server's turns counts. Start it in the project's folder.
#include <benchmark/benchmark.h>
#include <list>
#include <numeric>
#include <thread>

#include "backend/wire_player.h"
#include "model/config/shipped_configuration.h"
#include "model/messages/leaderboards.h"
#include "model/messages/purchases.h"
#include "standin/backend/local_server.h"
#include "standin/race/race_client.h"
#include "support/temporary_folder.h"
#include "support/test_clock.h"

namespace Vantrell::Game::Backend {

namespace {

// Measures the server's own work for purchases, races, leaderboards, starts and the copying of its
// data. Bench keeps the server and its clients on two socket loops in one thread; Turn runs the
// server's loop and update under a stopwatch, then the clients' loop outside it, and adds the
// seconds to Worked. Players get Turn as a callback, so the server moves on while they wait for an
// answer. The benchmarks report a difference of Worked, the result of a single Turn or the time of
// a start, as manual time.
class Bench {
public:
    Bench() { Start(); }

    void Start() {
        Settings settings = Settings::Load();
        settings.Ports = Ports::Any();
        settings.DataFolder = _folder.Path;
        settings.ObeysTesters = true;
        // The server's sockets are the current ones only until this function returns. Then the
        // clients' are again, so players added later don't land on the server's loop, whose time
        // is counted.
        const Use<Socket::Sockets> forTheServer(*_serversSockets);
        Server.reset();
        Server.emplace(settings, Config::QelmConfig());
    }

    // As many as a server takes, each as far as one of the residents. One in ten has raced among the Elites.
    void FillWithAccounts() {
        World& world = Server->GetWorld();
        world.Transact([&] {
            // Copied first, because the loop below adds to the same table that is being read here.
            std::vector<Player> residents;
            for (const auto& [id, player] : world.Players.All()) residents.push_back(player);
            for (size_t number = residents.size(); number < 10'000; ++number) {
                // Goes round the residents: with 40 of them, number 85 is a copy of resident 5.
                Player player = residents[number % residents.size()];
                player.Id = Format("{0}", number);
                player.IsResident = false;
                player.ClanId.clear();
                // Number 120 gets 120 points and 121 gets none, so no two of the new accounts
                // share a score above zero.
                player.Elites.ElitesPoints = number % 10 == 0 ? static_cast<int>(number) : 0;
                world.Players.EditOrAdd(player.Id) = player;
            }
        });
    }

    // Tells the seconds that the server has needed.
    double Turn() {
        // Before the colons, Clock is the class and not the member of that name. The stopwatch
        // thus runs on real time, while the member holds the time that the benchmarks set.
        const TimeSpan start = Clock::Default().Steady();
        _serversSockets->RunFor({});
        Server->Update();
        const double seconds = (Clock::Default().Steady() - start).TotalSeconds();
        // Comes after the seconds are taken, so the clients' share of the work isn't in them.
        _clientsSockets->RunFor({});
        Worked += seconds;
        return seconds;
    }

    WirePlayer& AddPlayer() {
        WirePlayer& player = _players.emplace_back(Server->GetPorts(), [this] { Turn(); });
        // Enough gems that the purchases of a long run don't use them up. A tester's request like
        // this one needs ObeysTesters, which Start sets.
        player.Code(AddItemsRequest{player.AsTester(), {{Items::Gems, 1'000'000'000}}});
        return player;
    }

    TestClock Clock{DateTime(2026, 3, 4, 12)};
    double Worked = 0;

private:
    const ShippedConfiguration _shipped;
    TemporaryFolder _folder;
    const std::unique_ptr<Socket::SocketLoop> _serversSockets = Socket::SocketLoop::Create();
    const std::unique_ptr<Socket::SocketLoop> _clientsSockets = Socket::SocketLoop::Create();
    const Use<Socket::Sockets> _forTheClients{*_clientsSockets};
    // A list, because callers keep the reference from AddPlayer while more players are added; a
    // vector would move them.
    std::list<WirePlayer> _players;

public:
    // Declared last, so it is destroyed first, while its sockets and its data folder still exist.
    std::optional<LocalServer> Server;
};

// Each is saved and answered before the next is sent.
void Purchase(benchmark::State& state) {
    Bench bench;
    WirePlayer& buyer = bench.AddPlayer();
    for (auto _ : state) {
        // Ask runs as many turns as the answer needs. The difference of Worked is the server's
        // part of them.
        const double before = bench.Worked;
        buyer.Ask<PurchaseItemResponse>(PurchaseItemRequest{9001});
        state.SetIterationTime(bench.Worked - before);
    }
    state.SetItemsProcessed(state.iterations());
}

// Whole races of one player and three bots, which begin a turn apart. A purchase is sent in every turn, so its answer
// takes as long as that turn.
void AHundredRaces(benchmark::State& state) {
    constexpr int races = 100, turnsAFrame = 16;
    const TimeSpan turnTime = StandIn::RaceClient::FrameTime * (1.0 / turnsAFrame);
    for (auto _ : state) {
        Bench bench;
        WirePlayer& buyer = bench.AddPlayer();
        std::vector<StandIn::RaceClient::Setup> setups;
        for (int race = 0; race < races; ++race) {
            WirePlayer& player = bench.AddPlayer();
            const CreateTicketRequest wish{.playerIds = {player.PlayerId}, .developerOptions = {{.skipWait = true}}};
            const std::string ticket = player.Ask<CreateMatchTicketResponse>(CreateMatchTicketRequest{wish}).TicketId();
            const auto status = player.Ask<GetMatchTicketStatusResponse>(GetMatchTicketStatusRequest{ticket});
            // Throws if the ticket has no match yet. It is asked for only once, which relies on
            // skipWait.
            const Match match = status.MatchTicket->match.value();
            setups.push_back(
                {{match.gameServer, match.matchId}, player.PlayerId, player.AuthToken, &Config::QelmConfig(), match});
        }

        std::list<StandIn::RaceClient> racers;
        std::vector<double> turns;
        // Drops the work for accounts, gems and tickets, so that only the races count.
        bench.Worked = 0;
        while (bench.Server->HasRaces()) {
            // One racer joins per turn until all hundred run, which spreads their starts over a
            // hundred turns.
            if (racers.size() < races) racers.emplace_back(setups[racers.size()]);
            // Sent without waiting for the answer, as Ask would run turns of its own. What has
            // come in is thrown away, or it would pile up over the race.
            buyer.Line->SendFrame(Request(PurchaseItemRequest{9001}).Serialize());
            buyer.Line->Unread.clear();
            // Race time moves by a sixteenth of a frame however long the turn really takes, so the
            // races run as fast as the machine can.
            bench.Clock.Advance(turnTime);
            turns.push_back(bench.Turn());
            size_t number = turns.size();
            for (StandIn::RaceClient& racer : racers) {
                // Each racer has a frame once in 16 turns, and neighbours have theirs in different
                // turns. In turn 16 these are the racers 0, 16 and so on to 96, in turn 17 the
                // racers 15, 31 and so on to 95, so a turn has six or seven once all run.
                if (number++ % turnsAFrame == 0) racer.RunFrame();
            }
        }
        state.SetIterationTime(bench.Worked);
        state.counters["finished"] = static_cast<double>(
            std::ranges::count_if(racers, [](auto& racer) { return racer.PlayerStats.has_value(); }));
        // Keeps the turns of the first 50 seconds of race time. The races must last longer than
        // that, or resize would fill up with zeros.
        turns.resize(static_cast<size_t>(50 / turnTime.TotalSeconds()));  // while all of them run
        // Seconds of work per second of race: 5 seconds of work would give 0.1.
        state.counters["share_of_a_core"] = std::accumulate(turns.begin(), turns.end(), 0.0) / 50;
        // The three figures below are read by position, so they need the turns in order: of 3,200
        // turns, the median is at 1600 and the 99th percentile at 3168.
        std::ranges::sort(turns);
        state.counters["answer_ms_median"] = turns[turns.size() / 2] * 1000;
        state.counters["answer_ms_99"] = turns[turns.size() * 99 / 100] * 1000;
        state.counters["answer_ms_worst"] = turns.back() * 1000;
    }
}

void StartOfTenThousandAccounts(benchmark::State& state) {
    Bench bench;
    bench.FillWithAccounts();
    for (auto _ : state) {
        // Start would end the old server too, but then its shutdown would be on the stopwatch. The
        // folder stays, so the new server starts with the accounts of the old one.
        bench.Server.reset();
        const TimeSpan start = Clock::Default().Steady();
        bench.Start();
        state.SetIterationTime((Clock::Default().Steady() - start).TotalSeconds());
    }
}

void LeaderboardOfTenThousandAccounts(benchmark::State& state) {
    Bench bench;
    bench.FillWithAccounts();
    WirePlayer& player = bench.AddPlayer();
    for (auto _ : state) {
        const double before = bench.Worked;
        player.Ask<LeaderboardPlayerResponse>(Request(Normal::GetGlobalLeaderboard, LeaderboardRequest{}));
        state.SetIterationTime(bench.Worked - before);
    }
}

void ElitesWeekOfTenThousandAccountsEnds(benchmark::State& state) {
    Bench bench;
    for (auto _ : state) {
        bench.FillWithAccounts();
        // Only the test's clock jumps. The one turn after it is what gets measured.
        bench.Clock.Set(bench.Clock.UtcNow() + TimeSpan::FromDays(7));
        state.SetIterationTime(bench.Turn());
    }
}

// The turn in which the thread that writes it gets all rows.
void CopyOfTenThousandAccounts(benchmark::State& state) {
    Bench bench;
    bench.FillWithAccounts();
    World& world = bench.Server->GetWorld();
    for (auto _ : state) {
        world.Transact([&] { ++world.Players.Edit(world.Players.All().begin()->first).Level; });
        bench.Clock.Advance(TimeSpan::FromMinutes(16));
        state.SetIterationTime(bench.Turn());
        // Real time, as the test's clock doesn't give another thread time to work. With manual
        // time the pause isn't counted.
        std::this_thread::sleep_for(std::chrono::seconds(1));
    }
}

BENCHMARK(CopyOfTenThousandAccounts)->UseManualTime()->Iterations(5)->Unit(benchmark::kMillisecond);
BENCHMARK(StartOfTenThousandAccounts)->UseManualTime()->Iterations(10)->Unit(benchmark::kMillisecond);
BENCHMARK(LeaderboardOfTenThousandAccounts)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(ElitesWeekOfTenThousandAccountsEnds)->UseManualTime()->Iterations(5)->Unit(benchmark::kMillisecond);
BENCHMARK(Purchase)->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK(AHundredRaces)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace

}  // namespace Vantrell::Game::Backend
