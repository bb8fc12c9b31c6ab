/*
 * Runs races between bots with different animals and records each frame's places and the uses of
 * powerups. SurveyRivals first derives from all races what a runner in each place usually gains,
 * then credits every use with what it gained beyond that. This takes two passes, so whole
 * RaceRecords are kept until all races are done. TellRivals prints the averages as two tables.
 */
#include "authoring/surveys/rivals.h"

#include <algorithm>
#include <array>
#include <random>

#include "authoring/bot_race.h"
#include "foundation/format.h"
#include "simulation/config/avatar_config.h"
#include "simulation/entities/powerup_catalogue.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Authoring {

using namespace Qelm;

namespace {

constexpr int runnerCount = QelmSession::MaxNumberOfPlayers;
constexpr int framesOfEffect = 6 * QelmConfig::FramesPerSecond;

struct PowerupUse {
    int frame, runner, type;
};

// Runners are numbered in the order they were created, and frames from the end of the countdown.
struct RaceRecord {
    std::array<int, runnerCount> animals{};
    int winner = 0;
    std::vector<std::array<char, runnerCount>> places;  // in each frame
    std::vector<PowerupUse> uses;

    // First place is 1, so a move from 4 to 2 counts as 2 gained. The frame must not lie beyond
    // LastJudgedFrame.
    int PlacesGained(int frame, int runner) const {
        return places[frame][runner] - places[frame + framesOfEffect][runner];
    }
    // With 1000 frames and an effect of 360 it is 639, as 639 + 360 is the last index. In a race
    // shorter than the effect it is negative, and no frame is judged.
    int LastJudgedFrame() const { return static_cast<int>(places.size()) - framesOfEffect - 1; }
};

// The session only keeps running totals, so a use shows as a total that has grown since the last
// call. The size of places serves as the frame, which is right only before the row of this frame
// is added.
void NoteUses(QelmSession& session, std::map<std::pair<int, int>, int>& known, RaceRecord& record) {
    for (int runner = 0; runner < runnerCount; ++runner) {
        for (const auto& [type, count] : session.GameStats.GetPlayerStats(runner).ActionsUsedById) {
            int& before = known[{runner, type}];
            if (count > before) record.uses.push_back({static_cast<int>(record.places.size()), runner, type});
            before = count;
        }
    }
}

RaceRecord Race(const QelmConfig& config, int map, BotDifficultySetting difficulty, int seed) {
    QelmSession session({.randomSeed = seed, .mapId = map, .isServer = true}, config);
    NOX::NOXRandom random(seed);
    std::mt19937 draw(seed);
    // A copy of the list, from which each drawn animal is removed, so that no two runners share
    // one.
    std::vector<const AvatarConfig*> animals = config.Avatars;
    const BotSetup bot{.Difficulty = difficulty};
    RaceRecord record;
    for (int i = 0; i < runnerCount; ++i) {
        AnimalState animal;
        const auto drawn = animals.begin() + static_cast<int>(draw() % animals.size());
        record.animals[i] = animal.id = (*drawn)->id;
        animals.erase(drawn);
        animal.powerupLoadout = DrawLoadout(config, random);
        session.CreatePlayer(session.GetPlayerSpawnPos(i), animal, false, &bot);
    }
    std::map<std::pair<int, int>, int> counts;
    while (session.NumPlayersFinished == 0 && !session.GameOver()) {
        session.FixedUpdate();
        session.FlushAllEvents();
        session.ClearAllFrameEvents();
        // Places in the countdown aren't recorded.
        if (session.GetFrameCounter() <= session.GetCountdownFrames()) continue;
        NoteUses(session, counts, record);
        auto& places = record.places.emplace_back();
        for (int i = 0; i < runnerCount; ++i)
            places[i] = static_cast<char>(session.GetAllPlayers()[i]->GetRacePosition(0));
    }
    // The runner with the lowest place in the last frame, also if the race ended without a finish.
    record.winner = static_cast<int>(std::ranges::min_element(record.places.back()) - record.places.back().begin());
    return record;
}

// By place, from 1 on.
std::array<double, runnerCount + 1> UsualGains(const std::vector<RaceRecord>& races) {
    // Places start at 1, so index 0 stays unused.
    std::array<double, runnerCount + 1> gains{}, samples{};
    for (const RaceRecord& race : races) {
        // Looks at every tenth frame only.
        for (int frame = 0; frame <= race.LastJudgedFrame(); frame += 10) {
            for (int runner = 0; runner < runnerCount; ++runner) {
                gains[race.places[frame][runner]] += race.PlacesGained(frame, runner);
                ++samples[race.places[frame][runner]];
            }
        }
    }
    // A place without samples gets 0 instead of a division by zero.
    for (size_t place = 0; place < gains.size(); ++place) gains[place] /= std::max(samples[place], 1.0);
    return gains;
}

}  // namespace

WorthOfRivals SurveyRivals(const RacePlan& plan) {
    const std::vector<int> maps = MapsOf(plan, QelmConfig::QelmConfigFactory::CreateConfig());
    // Has its full size before the threads start, so each race writes to its own element and no
    // lock is needed.
    std::vector<RaceRecord> races(plan.Races * maps.size());
    RunRaces(static_cast<int>(races.size()), plan.Threads, [&](const QelmConfig& config, int number) {
        // A round covers all maps at one difficulty. With 5 maps, number 13 is in round 2, on the
        // map at index 3, with seed 14.
        const int round = number / static_cast<int>(maps.size());
        races[number] =
            Race(config, maps[number % maps.size()], static_cast<BotDifficultySetting>(round % 4), number + 1);
    });

    WorthOfRivals worth;
    const auto usual = UsualGains(races);
    for (const RaceRecord& race : races) {
        for (const int animal : race.animals) ++worth.animals[animal].races;
        ++worth.animals[race.animals[race.winner]].wins;
        for (const auto& [frame, runner, type] : race.uses) {
            // Too close to the end to see the whole effect; such a use isn't counted at all.
            if (frame > race.LastJudgedFrame()) continue;
            PowerupRecord& powerup = worth.powerups[type];
            ++powerup.uses;
            // Two places gained where 0.5 are usual add 1.5.
            powerup.placesGained += race.PlacesGained(frame, runner) - usual[race.places[frame][runner]];
        }
    }
    // Turns sums into averages. A record exists only if a use was counted, so it never divides by
    // zero.
    for (auto& [type, powerup] : worth.powerups) powerup.placesGained /= powerup.uses;
    return worth;
}

std::string TellRivals(const WorthOfRivals& worth) {
    const QelmConfig config = QelmConfig::QelmConfigFactory::CreateConfig();
    std::string lines = "animal       races  won, in %\n";
    for (const auto& [id, animal] : worth.animals) {
        lines += Format("{0,-12}{1,6}{2,11:F1}\n", config.GetAvatar(id).name, animal.races,
                        100.0 * animal.wins / animal.races);
    }
    lines += "\npowerup                 uses  places gained\n";
    for (const auto& [type, powerup] : worth.powerups) {
        // A type without a row in the catalogue is printed with a blank name.
        const CatalogueRow* row = FindPowerupType(type);
        lines += Format("{0,-22}{1,6}{2,15:F2}\n", row ? row->name : "", powerup.uses, powerup.placesGained);
    }
    return lines;
}

}  // namespace Vantrell::Authoring
