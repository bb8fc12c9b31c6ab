// For people who change the files below data/.
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

#include "authoring/bot_race.h"
#include "authoring/catalogue.h"
#include "authoring/checks/data_check.h"
#include "authoring/days_of_play.h"
#include "authoring/powerups/powerup_source.h"
#include "authoring/surveys/finish_times.h"
#include "authoring/surveys/people.h"
#include "authoring/surveys/rivals.h"
#include "authoring/tracks/track_script.h"
#include "foundation/command_line.h"
#include "foundation/format.h"
#include "foundation/json/read_json.h"
#include "foundation/program_folder.h"
#include "foundation/text/value_text.h"
#include "foundation/whole_file.h"
#include "model/config/shipped_configuration.h"

using namespace Vantrell;

namespace {

// Besides being printed, this is handed to options.Words by the commands, so a new command or
// option needs a line here as well as a branch in main.
constexpr const char* usage =
    "author check      tells what is wrong with the files below data/\n"
    "author complete   adds what follows from the animals and products that are written\n"
    "author maps       writes the scenes and maps of data/Config/Authored/tracks.txt\n"
    "author powerups   writes the race's powerups and status effects from data/Config/Authored\n"
    "author days       plays the first months of two players, and the first year of a third\n"
    "author race --map N --seed N [--mode quickplay|elites|2v2] [--difficulty 0-3]\n"
    "                  lets four bots race, and tells their times and the hash of the end\n"
    "author times [--map N] [--races N] [--threads N]\n"
    "                  lets bots race, and writes which finish times earn a bonus\n"
    "author people [--map N] [--races N] [--threads N]\n"
    "                  tells how often people win against bots, by how they play\n"
    "author rivals [--map N] [--races N] [--threads N]\n"
    "                  tells how often each animal wins, and what each powerup gains";

// The result is the exit code of the program: 0 if the list is empty, otherwise 1.
int Tell(const std::vector<std::string>& problems) {
    for (const std::string& problem : problems) std::printf("%s\n", problem.c_str());
    std::printf("%zu problems\n", problems.size());
    return problems.empty() ? 0 : 1;
}
int Check() { return Tell(Authoring::CheckData()); }

// Replaces a file in one step: the text goes into a draft in the same folder, which then takes the
// name of the old file. On failure the old file stays as it was, and the caller gets false after
// the message.
bool Write(const std::string& name, std::string_view text) {
    std::error_code failure;  // which the next line tells
    std::filesystem::create_directories(std::filesystem::path(name).parent_path(), failure);
    const std::string draft = name + ".draft";  // so that no file is ever half written
    // The stream stays open until the whole condition is done, so without the flush the draft
    // could be renamed while part of the text is still in memory. If the writing fails, the rename
    // is skipped.
    if (std::ofstream(draft) << text << std::flush && std::rename(draft.c_str(), name.c_str()) == 0) return true;
    std::remove(draft.c_str());
    std::fprintf(stderr, "%s can't be written\n", name.c_str());
    return false;
}

// Stops at the first file that can't be written, and those before it stay written. Otherwise the
// exit code is that of the check which follows, so a command that wrote everything can still end
// with 1.
int WriteAndCheck(std::span<const Authoring::GeneratedFile> files) {
    // If the variable isn't set, the files go below data/ in the project folder.
    const char* folder = std::getenv("VANTRELL_DATA");
    for (const auto& [path, text] : files) {
        if (!Write(Format("{0}/{1}", folder ? folder : "data", path), text)) return 1;
    }
    return Check();
}

int Complete() {
    Authoring::AuthoredData data;
    const auto files = Authoring::CompleteCatalogue(data);
    // The problems are gathered while the catalogue is completed, so they can only be asked for
    // afterwards. If there are any, they are told and no file is written.
    return data.Problems.empty() ? WriteAndCheck(files) : Tell(data.Problems);
}

int GeneratePowerups() {
    Authoring::AuthoredData data;
    return WriteAndCheck(Authoring::GeneratePowerupFiles(data));
}

// Coins, gems and sparks are what is left in the evening, and "missing" is the price of all that they could still buy.
void PlayDays() {
    // This isn't named again below, but it is made before the first day is played and lives until
    // the last plan is done.
    const Game::ShippedConfiguration configuration;
    // The longer plans print fewer lines: each day for the first player, each seventh for the
    // second and each twenty-eighth for the third.
    const struct {
        const Authoring::PlayerHabits& habits;
        int days, daysALine;
    } plans[] = {
        {Authoring::ordinaryPlayer, 120, 1}, {Authoring::eagerPlayer, 365, 7}, {Authoring::faithfulPlayer, 365, 28}};
    for (const auto& [habits, days, daysALine] : plans) {
        std::printf("%s player: %d races a day, %d days a week\n", std::string(habits.name).c_str(), habits.racesADay,
                    habits.daysAWeek);
        std::puts(
            "day level animal trophies season tier earned  coins  gems sparks  missing: coins sparks  "
            "animals powerups looks  new");
        for (const auto& day : Authoring::PlayFirstDays(habits, days)) {
            // The last day is printed even if it doesn't fit the step: 365 days by 28 give the
            // days 28, 56 and so on up to 364, and then 365.
            if (day.day % daysALine != 0 && day.day != days) continue;
            // The widths here follow the headings above the loop, so a new column has to be added
            // in both places.
            std::printf("%3d %5d %6d %8d %6d %4d %6d %6d %5d %6d %15d %6d %8d %8d %5d  %s\n", day.day, day.accountLevel,
                        day.bestAnimalLevel, day.trophies, day.season, day.seasonTier, day.coinsEarned, day.coins,
                        day.gems, day.sparks, day.coinsWanted, day.sparksWanted, day.animals, day.powerups, day.looks,
                        Utils::Extensions::ToSpacedCsv(day.news).c_str());
        }
    }
}

void Race(CommandLine& options) {
    // The options are read first and Words is called after that; the other commands with options
    // of their own keep the same order.
    const auto setup = Authoring::BotRaceSetup::Read(options);
    options.Words(0, usage);
    std::fputs(Authoring::RunBotRace(setup).c_str(), stdout);
}

int MeasureTimes(CommandLine& options) {
    // This path is relative to the project folder and, unlike those in WriteAndCheck, doesn't
    // follow VANTRELL_DATA.
    const std::string file = "standin/finish_times.json";
    const auto plan = Authoring::RacePlan::Read(options, 60);
    options.Words(0, usage);
    // The earlier times are the starting point, so measuring a single map replaces only its entry
    // and keeps the rest. A file that isn't there yet counts as an empty object.
    auto times = ReadJson<Authoring::FinishTimes>(ReadWholeFile(file).value_or("{}"), file);
    for (const auto& [map, measured] : Authoring::SurveyFinishTimes(plan)) times[map] = measured;
    return Write(file, Authoring::WriteFinishTimes(times)) ? 0 : 1;
}

// The survey is only printed and changes no file, as with CompareRivals below.
void AskPeople(CommandLine& options) {
    const auto plan = Authoring::RacePlan::Read(options, 40);
    options.Words(0, usage);
    std::fputs(Authoring::SurveyPeople(plan).c_str(), stdout);
}

void CompareRivals(CommandLine& options) {
    const auto plan = Authoring::RacePlan::Read(options, 600);
    options.Words(0, usage);
    std::fputs(Authoring::TellRivals(Authoring::SurveyRivals(plan)).c_str(), stdout);
}

}  // namespace

// The handler belongs to the whole function, so an exception from any command, or from reading the
// command line, ends as a message and exit code 1.
int main(int argc, char** argv) try {
    // This has to come first, because the commands use paths relative to that folder.
    GoToProjectFolder();
    const std::string command = argc > 1 ? argv[1] : "";
    // Leaves out the program's name and the command. With four arguments in argv the last two
    // remain; with the name alone, both ends are argv + 1 and the range is empty.
    CommandLine options({argv + std::min(argc, 2), argv + argc});
    if (command == "race") {
        Race(options);
    } else if (command == "times") {
        return MeasureTimes(options);
    } else if (command == "people") {
        AskPeople(options);
    } else if (command == "rivals") {
        CompareRivals(options);
    } else if (command == "days") {
        options.Words(0, usage);
        PlayDays();
    } else {
        // None of these commands has options, so Words is called before any of them starts to
        // write.
        options.Words(0, usage);
        if (command == "check") return Check();
        if (command == "complete") return Complete();
        if (command == "maps") return WriteAndCheck(Authoring::GenerateMapFiles());
        if (command == "powerups") return GeneratePowerups();
        // Reached without a command, with an unknown one or with --help. Only the last counts as
        // success; the others give 2, to tell them from the 1 of a failed command.
        std::puts(usage);
        return command == "--help" ? 0 : 2;
    }
    return 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
