// Hosts one race and ends after it. README.md beside this folder tells the options.
#include <iostream>

#include "model/config/shipped_configuration.h"
#include "standin/common/program_loop.h"
#include "standin/race/single_race.h"

using namespace Vantrell;
using namespace Vantrell::StandIn;

namespace {

constexpr std::string_view usage =
    "race_server [--match FILE] [--finish-times FILE] [--port N] [--tcp-port N] [--loss 0.1] [--dup 0.05] [--delay MS] "
    "[--jitter MS] [--seed N] [--snapshots] [--testers] [--hashes] [--speed N] [--stepped]";

// The files are loaded before the ports are read, since the port of the match file is the default
// for --port.
SingleRace::Setup ReadSetup(CommandLine& options, const Qelm::QelmConfig& config) {
    SingleRace::Setup setup;
    setup.Match = MatchFile::Load(options.Text("--match", MatchFile::DefaultPath), config);
    setup.FinishTimes = FinishTimes::Load(options.Text("--finish-times", FinishTimes::DefaultPath));
    // Set in the match and not in UdpPort, because SingleRace overwrites UdpPort with the port of
    // the match. With 7000 in the file and --port 8000 it is 8000 that counts.
    setup.Match.Port = options.Number("--port", setup.Match.Port, 0, 65535);
    setup.TcpPort = options.Number("--tcp-port", setup.TcpPort, 0, 65535);
    // Loss and duplication are fractions from 0 to 1, so 0.1 is a tenth. Without options all is
    // zero except the seed, which is 1.
    setup.Shape = {options.Number("--loss", 0.0, 0.0, 1.0), options.Number("--dup", 0.0, 0.0, 1.0),
                   options.Number("--delay", 0, 0, 60'000), options.Number("--jitter", 0, 0, 60'000),
                   options.Number("--seed", 1u, 0u, UINT32_MAX)};
    if (options.Flag("--snapshots")) setup.Detail = Qelm::RemotePlayer::Detail::InputsAndSnapshots;
    setup.ObeysTesters = options.Flag("--testers");
    options.Words(0, usage);
    return setup;
}

// The lines for the humans are printed even if the race was cut short; the results need a race
// that is over.
void PrintSummary(const HostedRace& race, bool withHashes) {
    for (const HostedRace::Human& human : race.GetHumans()) {
        const Qelm::PlayerEntity& runner = human.Remote.GetRunner();
        PrintLine(Format("player {0} states {1} uploads {2} dropped {3} missing {4} full {5} place {6} frame {7}",
                         runner.PlayerId, human.StatesSent, human.Uploads, human.UploadsDropped, runner.MissingInputs,
                         human.Remote.GetFullStatesSent(), runner.GetRacePosition(0),
                         runner.GetPlayerState(0).FinishFrame));
        // Starts at frame 30, unlike the client, which would also print a frame 0. With 100 hashes
        // it prints 30, 60 and 90, with 30 or fewer none.
        for (size_t frame = 30; withHashes && frame < human.Hashes.size(); frame += 30) {
            PrintLine(Format("hash {0} {1} {2:X8}", runner.PlayerId, frame, human.Hashes[frame]));
        }
    }
    if (!race.IsOver()) return;
    for (const Qelm::PlayerEntity* runner : race.GetSession().GetAllPlayers()) {
        PrintLine(Format("result {0} place {1} frame {2}", runner->PlayerId, runner->GetRacePosition(0),
                         runner->GetPlayerState(0).FinishFrame));
    }
}

}  // namespace

int main(int argc, char** argv) try {
    CommandLine options(argc, argv);
    ProgramLoop loop(options);
    const bool withHashes = options.Flag("--hashes");
    // Built before the configuration is asked for and kept until main ends, after the server that
    // uses it is gone.
    const Game::ShippedConfiguration shipped;
    const Qelm::QelmConfig& config = Game::Config::QelmConfig();
    // A port that is taken throws here, which ends the program with 2.
    SingleRace server(ReadSetup(options, config), config);
    // The ports are asked of the server and not of the options, so the line tells what it reports
    // itself.
    PrintLine(Format("listening udp {0} tcp {1}", server.UdpPort(), server.TcpPort()));

    while (!server.IsDone() && loop.WaitForNextTurn(TimeSpan::FromMilliseconds(2))) server.Update();
    server.Close();
    // There is no race to sum up if the loop ended before the start.
    if (server.GetRace()) PrintSummary(*server.GetRace(), withHashes);
    return 0;
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 2;
}
