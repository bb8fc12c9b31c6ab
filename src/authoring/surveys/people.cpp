/*
 * Simulates races of a ScriptedPerson against bots and counts those that the person wins.
 * SurveyPeople asks WinsOfPeople for each cell of its table, and that spreads the races over
 * threads, where PersonWins plays one from start to end.
 */
#include "authoring/surveys/people.h"

#include <atomic>
#include <random>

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
    // Drawn, since seeds that follow each other go from map to map.
    animal.id = config.Avatars[std::mt19937(seed)() % config.Avatars.size()]->id;
    const BotSetup bot{.Difficulty = difficulty};
    // The animal stays the same, but each runner draws another loadout. Only the first gets no bot
    // setup, as the person steers it.
    for (int i = 0; i < QelmSession::MaxNumberOfPlayers; ++i) {
        animal.powerupLoadout = DrawLoadout(config, random);
        session.CreatePlayer(session.GetPlayerSpawnPos(i), animal, false, i == 0 ? nullptr : &bot);
    }
    PlayerEntity& runner = *session.GetAllPlayers().front();
    ScriptedPerson person(style, session, runner, seed);
    // The person decides by the state after the last frame, and the input has to be there before
    // FixedUpdate plays the next. The first finish settles the race.
    while (session.NumPlayersFinished == 0 && !session.GameOver()) {
        runner.AddInput(person.Press(), false, session.GetFrameCounter());
        session.FixedUpdate();
        session.FlushAllEvents();
        session.ClearAllFrameEvents();
    }
    // A race can also end by GameOver with nobody at the finish, so leading isn't enough.
    return runner.HasFinishedRace(0) && runner.GetRacePosition(0) == 1;
}

}  // namespace

int WinsOfPeople(const RacePlan& plan, PlayStyle style, BotDifficultySetting difficulty) {
    const std::vector<int> maps = MapsOf(plan, QelmConfig::QelmConfigFactory::CreateConfig());
    const int races = plan.Races * static_cast<int>(maps.size());
    std::atomic<int> wins = 0;
    RunRaces(races, plan.Threads, [&](const QelmConfig& config, int number) {
        // The seeds don't depend on style or difficulty, so all cells of the table are based on
        // the same maps and seeds.
        wins += PersonWins(config, maps[number % maps.size()], style, difficulty, number + 1);
    });
    // Rounds to the nearest whole percent: 2 wins in 3 races give 403 / 6 = 67.
    return races == 0 ? 0 : (wins * 200 + races) / (races * 2);
}

std::string SurveyPeople(const RacePlan& plan) {
    constexpr std::pair<std::string_view, PlayStyle> styles[] = {
        {"blind", PlayStyle::Blind}, {"beginner", PlayStyle::Beginner}, {"fair", PlayStyle::Fair}};
    using enum BotDifficultySetting;
    std::string lines = "won, in %     Easy  Medium    Hard  Expert\n";
    for (const auto& [name, style] : styles) {
        lines += Format("{0,-10}", name);
        for (const BotDifficultySetting difficulty : {Easy, Medium, Hard, Expert})
            lines += Format("{0,8}", WinsOfPeople(plan, style, difficulty));
        lines += '\n';
    }
    return lines;
}

}  // namespace Vantrell::Authoring
