/*
 * Runs a race of bots to its end without showing it and tells the outcome. The options become a
 * setup, RunToTheEnd makes a session of it, adds the bots and steps it until the game is over, and
 * the finished session is then read either as frames or as text. The seed feeds both the session
 * and a second generator for animals and powerups, so one more or one fewer draw, or another order
 * of them, gives another race for the same seed.
 */
#include "authoring/bot_race.h"

#include <algorithm>
#include <climits>
#include <memory>
#include <stdexcept>

#include "foundation/command_line.h"
#include "foundation/text/ordinals.h"
#include "foundation/text/text_files.h"
#include "simulation/config/avatar_config.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/entities/team.h"
#include "simulation/player_data/item_terms.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Authoring {

using namespace Qelm;

// Takes one draw for each category that has powerups and none for an empty one, which keeps what a
// fresh AnimalState has there. A first powerup in an empty category therefore shifts all later
// draws of the same seed.
PowerupLoadout DrawLoadout(const QelmConfig& config, NOX::NOXRandom& random) {
    PowerupLoadout loadout = AnimalState().powerupLoadout;
    for (int place = 0; place <= static_cast<int>(PowerupCategory::Special); ++place) {
        std::vector<int> choices;
        for (const auto& [id, powerup] : config.GetPowerups()) {
            if (powerup->Category == static_cast<PowerupCategory>(place)) choices.push_back(id);
        }
        if (!choices.empty()) loadout[place] = choices[random.NextInt(static_cast<int>(choices.size()))];
    }
    return loadout;
}

namespace {

// A custom game is missing since only a server can end it.
GameMode ReadMode(std::string_view text) {
    if (text == "quickplay") return GameMode::QuickPlay;
    if (text == "elites") return GameMode::Elites;
    if (text == "2v2") return GameMode::TwoVsTwo;
    throw std::runtime_error("--mode takes quickplay, elites or 2v2.");
}

void AddBots(QelmSession& session, const BotRaceSetup& setup) {
    NOX::NOXRandom random(setup.Seed);
    // A copy of the list, as the shuffle must not reorder the one in the configuration. Dealing
    // from a shuffled list also keeps two bots from getting the same entry; with fewer animals
    // than places, at() throws.
    std::vector<const AvatarConfig*> animals = session.GetConfig().Avatars;
    random.ShuffleList(animals);
    const BotSetup bot{.Difficulty = static_cast<BotDifficultySetting>(setup.Difficulty)};
    for (int i = 0; i < QelmSession::MaxNumberOfPlayers; ++i) {
        AnimalState animal;
        animal.id = animals.at(i)->id;
        animal.powerupLoadout = DrawLoadout(session.GetConfig(), random);
        session.CreatePlayer(session.GetPlayerSpawnPos(i), animal, false, &bot);
    }
}

std::unique_ptr<QelmSession> RunToTheEnd(const BotRaceSetup& setup, const QelmConfig& config) {
    auto session = std::make_unique<QelmSession>(
        QelmSession::Setup{.randomSeed = setup.Seed, .mapId = setup.Map, .gameMode = setup.Mode, .isServer = true},
        config);
    session->LocalGameOffline = true;
    AddBots(*session, setup);
    session->TriggerOnSessionReady();
    // There is no limit on frames here, so a mode that doesn't end by itself would keep this loop
    // running forever.
    while (!session->GameOver()) {
        session->FixedUpdate();
        session->FlushAllEvents();
        session->ClearAllFrameEvents();
    }
    return session;
}

std::string TellResult(const QelmSession& session) {
    std::vector<const PlayerEntity*> runners(session.GetAllPlayers().begin(), session.GetAllPlayers().end());
    // Stable, so that runners with equal positions stay in the order of the session and the text
    // is the same each time.
    std::ranges::stable_sort(runners, {}, [](const PlayerEntity* runner) { return runner->GetRacePosition(0); });
    TextsByTerm texts = ReadTexts("en");
    std::string lines;
    for (const PlayerEntity* runner : runners) {
        const PlayerState& state = runner->GetPlayerState(0);
        // Without the cast this would be a division of whole numbers, and the hundredths would be
        // lost.
        const std::string time = Format("{0:F2} s", double(state.FinishFrame) / QelmConfig::FramesPerSecond);
        lines += Format("{0}  {1,-10} {2}{3}\n", Utils::OrdinalIndicator::ToOrdinal(state.RacePosition),
                        texts[NameTermOf(runner->AvatarConfig->id)], state.FinishedRace ? time : "on the way",
                        runner->Team ? Format("  team {0}", runner->Team->Id + 1) : "");
    }
    return lines + Format("hash {0:X8}\n", session.GetHashCode());
}

}  // namespace

BotRaceSetup BotRaceSetup::Read(CommandLine& options) {
    BotRaceSetup setup;
    // The default lies outside the range that is asked for, so the test below can tell a missing
    // option from map 0 or seed 0.
    setup.Map = options.Number("--map", -1, 0, INT_MAX);
    setup.Seed = options.Number("--seed", -1, 0, INT_MAX);
    setup.Mode = ReadMode(options.Text("--mode", "quickplay"));
    setup.Difficulty = options.Number("--difficulty", setup.Difficulty, 0, 3);
    if (setup.Map < 0 || setup.Seed < 0) throw std::runtime_error("A race needs --map and --seed.");
    return setup;
}

// The frames stand in the order of the players, not of the finish. Who didn't finish leaves no
// gap, so an index doesn't tell which bot it was, but the size tells how many arrived.
std::vector<int> RaceBots(const BotRaceSetup& setup, const QelmConfig& config) {
    const auto session = RunToTheEnd(setup, config);
    std::vector<int> frames;
    for (const PlayerEntity* runner : session->GetAllPlayers()) {
        const PlayerState& state = runner->GetPlayerState(0);
        if (state.FinishedRace) frames.push_back(state.FinishFrame);
    }
    return frames;
}

std::string RunBotRace(const BotRaceSetup& setup) {
    const QelmConfig config = QelmConfig::QelmConfigFactory::CreateConfig();
    if (!config.MapExists(setup.Map)) throw std::runtime_error(Format("There is no map {0}.", setup.Map));
    // The session refers to the configuration and lives until the end of this statement, long
    // enough for TellResult to build a text of its own.
    return TellResult(*RunToTheEnd(setup, config));
}

}  // namespace Vantrell::Authoring
