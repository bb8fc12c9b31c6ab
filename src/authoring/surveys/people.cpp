#include "authoring/surveys/people.h"

#include "authoring/bot_race.h"
#include "authoring/surveys/scripted_person.h"
#include "foundation/format.h"
#include "simulation/config/avatar_config.h"

namespace Vantrell::Authoring {

using namespace Qelm;

namespace {

// All four run with the same animal, and the person stands first, as in every race against bots.
bool PersonWins(const QelmConfig& config, int map, PlayStyle style, BotDifficultySetting difficulty, int seed) {
    QelmSession session({.randomSeed = seed, .mapId = map, .isServer = true}, config);
    NOX::NOXRandom random(seed);
    AnimalState animal;
    animal.id = config.Avatars[seed % config.Avatars.size()]->id;
    const BotSetup bot{.Difficulty = difficulty};
    for (int i = 0; i < QelmSession::MaxNumberOfPlayers; ++i) {
        animal.powerupLoadout = DrawLoadout(config, random);
        session.CreatePlayer(session.GetPlayerSpawnPos(i), animal, false, i == 0 ? nullptr : &bot);
    }
    PlayerEntity& runner = *session.GetAllPlayers().front();
    ScriptedPerson person(style, session, runner, seed);
    while (session.NumPlayersFinished == 0 && !session.GameOver()) {
        runner.AddInput(person.Press(), false, session.GetFrameCounter());
        session.FixedUpdate();
        session.FlushAllEvents();
        session.ClearAllFrameEvents();
    }
    return runner.HasFinishedRace(0) && runner.GetRacePosition(0) == 1;
}

}  // namespace

int WinsOfPeople::Percent(PlayStyle style, BotDifficultySetting difficulty) const {
    const int won = wins[static_cast<size_t>(style)][static_cast<size_t>(difficulty)];
    return races == 0 ? 0 : (won * 200 + races) / (races * 2);
}

WinsOfPeople SurveyPeople(const RacePlan& plan) {
    const std::vector<int> maps = MapsOf(plan, QelmConfig::QelmConfigFactory::CreateConfig());
    const int racesInACell = plan.Races * static_cast<int>(maps.size());
    const int cells = static_cast<int>(playStyles.size()) * difficultyCount;
    std::vector<char> won(racesInACell * cells);
    RunRaces(static_cast<int>(won.size()), plan.Threads, [&](const QelmConfig& config, int number) {
        const int cell = number / racesInACell, race = number % racesInACell;
        won[number] = PersonWins(config, maps[race % maps.size()], playStyles[cell / difficultyCount],
                                 static_cast<BotDifficultySetting>(cell % difficultyCount), race + 1);
    });

    WinsOfPeople result{.races = racesInACell};
    for (int number = 0; number < std::ssize(won); ++number) {
        const int cell = number / racesInACell;
        result.wins[cell / difficultyCount][cell % difficultyCount] += won[number];
    }
    return result;
}

std::string TellPeople(const WinsOfPeople& wins) {
    static constexpr std::array<std::string_view, playStyles.size()> names = {"blind", "beginner", "fair"};
    std::string lines = Format("won of {0} races, in %   Easy  Medium    Hard  Expert\n", wins.races);
    for (const PlayStyle style : playStyles) {
        lines += Format("{0,-24}", names[static_cast<size_t>(style)]);
        for (int difficulty = 0; difficulty < difficultyCount; ++difficulty) {
            lines += Format("{0,8}", wins.Percent(style, static_cast<BotDifficultySetting>(difficulty)));
        }
        lines += '\n';
    }
    return lines;
}

}  // namespace Vantrell::Authoring
