// The client without screens: four bots race. On a terminal the race is drawn; elsewhere it is told in plain lines.
// The last line is "hash" and the hash of the final state, which is the same on every machine.
#include <chrono>
#include <iostream>
#include <thread>

#include "foundation/services/chance.h"
#include "foundation/text/ordinals.h"
#include "play/race_strip.h"
#include "simulation/config/qelm_config.h"
#include "simulation/session/terrain.h"

using namespace Vantrell;
using namespace Vantrell::Play;
using Qelm::QelmConfig;

namespace {

// Run steps through a longer countdown without showing it, so at most this much of it is seen.
constexpr int ShownCountdownFrames = 3 * QelmConfig::FramesPerSecond;

// Fills in the map and seed that the user left out. Chance draws from maps whose pool is above 0,
// while a map named by the user merely has to exist. With nothing on offer the map stays unset,
// and the check at the end throws for that too.
void LeaveTheRestToChance(Options& options, const QelmConfig& config) {
    std::vector<int> offered;
    for (const Qelm::MapHeader& map : config.Maps) {
        if (map.mapPool > 0) offered.push_back(map.mapId);
    }
    if (!options.Map && !offered.empty()) options.Map = offered[Current<Chance>().Next(std::ssize(offered))];
    if (!options.Seed) options.Seed = Current<Chance>().Next(NOX::NOXRandom::MaxNumber);
    if (!options.Map || !config.MapExists(*options.Map)) {
        throw std::invalid_argument(Format("There is no map {0}.", options.Map));
    }
}

// Steps the race for as long as show says so.
void Run(BotRace& race, const Options& options, auto show) {
    using Frames = std::chrono::duration<int64_t, std::ratio<1, QelmConfig::FramesPerSecond>>;
    while (race.FramesSinceStart() < -ShownCountdownFrames) race.Step();
    // Taken after the silent part of the countdown, so that the schedule starts with the first
    // shown frame.
    const auto begin = std::chrono::steady_clock::now();
    // show comes before the test for the end, so the state after the last step is still shown,
    // with the remarks it brought.
    for (Frames shown{}; show() && !race.IsOver(); ++shown) {
        // Waits for a point in time, not for a span: a slow frame shortens the next waits, and
        // delays don't add up.
        if (!options.Fast) std::this_thread::sleep_until(begin + shown);
        race.Step();
    }
}

// The terminal is given back when this returns, before the result is printed. The strip lives as
// long as the loop because its view glides from frame to frame.
void Watch(BotRace& race, const Options& options) {
    Terminal terminal;
    RaceStrip strip;
    Run(race, options, [&] {
        terminal.Show(strip.Draw(race, terminal.Columns(), terminal.Rows()));
        return !terminal.WasInterrupted();
    });
}

void Tell(BotRace& race, const Options& options) {
    // Lives outside the lambda, so that each call goes on after the last remark told.
    size_t told = 0;
    Run(race, options, [&] {
        for (; told < race.Remarks().size(); ++told) {
            const BotRace::Remark& remark = race.Remarks()[told];
            std::cout << Format("{0,6}  {1}", SecondsText(remark.Frame), remark.Text) << std::endl;
        }
        return true;
    });
}

void PrintResult(const BotRace& race) {
    std::cout << '\n';
    for (const Qelm::PlayerEntity* runner : race.Standing()) {
        const Qelm::PlayerState& state = runner->GetPlayerState(0);
        std::cout << Format("{0}  {1,-10} {2}{3}\n", Utils::OrdinalIndicator::ToOrdinal(state.RacePosition),
                            runner->Name, state.FinishedRace ? SecondsText(state.FinishFrame) + " s" : "on the way",
                            runner->Team ? Format("  team {0}", runner->Team->Id + 1) : "");
    }
    std::cout << Format("hash {0:X8}\n", race.Session().GetHashCode());
}

}  // namespace

// Exits with 0 after a full race, 130 after an interrupted one, 2 for a wrong argument and 1 for
// other errors. The handler for invalid_argument must come first, since the one for std::exception
// would catch it as well.
int main(int count, char** arguments) try {
    Options options = Options::Read(std::vector<std::string_view>(arguments + 1, arguments + count));
    const QelmConfig config = QelmConfig::QelmConfigFactory::CreateConfig();
    LeaveTheRestToChance(options, config);

    BotRace race(options, config);
    std::cout << Format("{0}: ./play {1}", race.Title(), options) << std::endl;
    if (Terminal::IsPresent() && !options.Fast) {
        Watch(race, options);
    } else {
        Tell(race, options);
    }
    PrintResult(race);
    // The race can still be open here if Watch was interrupted; 130 is the shell's usual 128 plus
    // 2 for SIGINT.
    return race.IsOver() ? 0 : 130;
} catch (const std::invalid_argument& mistake) {
    std::cerr << mistake.what() << "\n\n" << Usage;
    return 2;
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
