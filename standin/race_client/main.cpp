// One player of one race, without a screen. README.md beside this folder tells the options.
#include <filesystem>
#include <iostream>

#include "simulation/config/qelm_config.h"
#include "standin/common/match_file.h"
#include "standin/common/program_loop.h"
#include "standin/race/race_client.h"

using namespace Vantrell;
using namespace Vantrell::StandIn;

namespace {

constexpr std::string_view usage =
    "race_client HOST PORT PLAYER TOKEN MATCH [--match FILE] [--hashes] [--speed N] [--stepped]";

// A runtime_error gives an empty result, with which main still starts a client, though without a
// config and a match. Other exceptions pass on to main and end the program with 2.
std::optional<Qelm::QelmConfig> LoadConfig() try {
    return Qelm::QelmConfig::QelmConfigFactory::CreateConfig();
} catch (const std::runtime_error& error) {
    std::cerr << "Listening only, since no race can be run: " << error.what() << '\n';
    return std::nullopt;
}

// The file at the usual place counts only if it is of this match.
std::optional<Game::Match> LoadMatch(const std::string& path, const std::string& matchId,
                                     const Qelm::QelmConfig& config) {
    // A file named by --match is taken as it is, without a look at its MatchId, and a failure to
    // load it isn't caught here.
    if (!path.empty()) return MatchFile::Load(path, config).ToMatch();
    if (!std::filesystem::exists(MatchFile::DefaultPath)) return std::nullopt;
    const auto usual = MatchFile::Load(std::string(MatchFile::DefaultPath), config);
    return usual.MatchId == matchId ? std::optional(usual.ToMatch()) : std::nullopt;
}

// Needs a client that has a driver; main checks that first.
void PrintSummary(const RaceClient& client, const std::string& playerId, bool withHashes) {
    const auto& metrics = client.GetDriver()->GetMetrics();
    PrintLine(Format("player {0} states {1} rollbacks {2} compared {3} differing {4} full {5}", playerId,
                     metrics.receivedFrameCount, metrics.rollbacks, metrics.hashesCompared, metrics.hashMismatches,
                     metrics.resyncsReceived));
    for (const auto& [frame, hash] : client.ConfirmedHashes) {
        // Prints every thirtieth frame: 30 and 60, but not 45.
        if (withHashes && frame % 30 == 0) PrintLine(Format("hash {0} {1} {2:X8}", playerId, frame, hash));
    }
    // Without a result, as when the loop ended early, the lines above are all there is.
    if (!client.Result) return;
    for (const auto& result : client.Result->playerresults()) {
        PrintLine(
            Format("result {0} place {1} frame {2}", result.playerid(), result.placement(), result.finishframe()));
    }
}

}  // namespace

int main(int argc, char** argv) try {
    CommandLine options(argc, argv);
    ProgramLoop loop(options);
    const bool withHashes = options.Flag("--hashes");
    const std::string matchPath = options.Text("--match", "");
    // The words come in the order of the usage text, so words[2] is the player, words[3] the token
    // and words[4] the match.
    const auto& words = options.Words(5, usage);
    const Game::GameServer address{words[0], ParseNumber("PORT", words[1], 1, 65535)};
    const Game::GameServerTarget target{address, words[4]};

    // The client gets a pointer to this config, so it must be declared before the client and
    // thereby outlive it.
    const auto config = LoadConfig();
    RaceClient client({target, words[2], words[3], config ? &*config : nullptr,
                       config ? LoadMatch(matchPath, target.MatchId, *config) : std::nullopt, PrintLine});
    // The status is asked first, so a client that is no longer running doesn't wait for another
    // turn.
    while (client.GetStatus() == RaceClient::Status::Running && loop.WaitForNextTurn(RaceClient::FrameTime)) {
        client.RunFrame();
    }
    client.Quit();
    if (client.GetDriver()) PrintSummary(client, words[2], withHashes);
    // The exit code is 1 for a client that failed, 2 for an exception and 0 otherwise.
    return client.GetStatus() == RaceClient::Status::Failed ? 1 : 0;
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 2;
}
