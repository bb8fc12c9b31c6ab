/*
 * Reads the server's two written files and the finish times, and checks the world's rules before
 * anyone uses them. Each check names the file and the field.
 */
#include "standin/backend/settings.h"

#include "standin/common/written_file.h"

namespace Vantrell::Game::Backend {

using StandIn::CheckField;

WorldRules WorldRules::Load(std::string_view path) {
    auto rules = StandIn::ReadWrittenFile<WorldRules>(path);
    const auto isDifficulty = [](int number) { return number >= 0 && number <= 3; };
    CheckField(rules.Economy.LeagueCycleDays > 0, path, "economy.leagueCycleDays", "must be at least 1");
    CheckField(rules.Economy.MapPoolsADay > 0, path, "economy.mapPoolsADay", "must be at least 1");
    CheckField(!rules.BotDifficultyByRank.empty() && std::ranges::all_of(rules.BotDifficultyByRank, isDifficulty), path,
               "botDifficultyByRank", "numbers from 0 to 3 were expected");
    // The larger number counts: two clans still need four names, and six clans need six.
    CheckField(rules.Residents.Names.size() >= std::max<size_t>(4, rules.Residents.Clans.size()), path,
               "residents.names", "four are needed to fill a race, and one for each clan");
    CheckField(rules.Residents.MostTrophies > 0, path, "residents.mostTrophies", "must be at least 1");
    const auto& chatLines = rules.Residents.ChatLines;
    // With no languages at all this is true as well, which is why English is asked for separately.
    const bool hasLines = std::ranges::none_of(chatLines, [](const auto& language) { return language.second.empty(); });
    CheckField(chatLines.contains("English") && hasLines, path, "residents.chatLines",
               "at least one in English and in each other language was expected");
    return rules;
}

Settings Settings::Load(std::string_view path) {
    auto settings = StandIn::ReadWrittenFile<Settings>(path);
    // The rules come from their own default path, whichever path the settings were read from. They
    // aren't among the Fields, so the file read above can't fill them.
    settings.Rules = WorldRules::Load();
    settings.FinishTimes = StandIn::FinishTimes::Load();
    return settings;
}

}  // namespace Vantrell::Game::Backend
