// Rules of the game's economy that go beyond names of things that exist.
#include <algorithm>
#include <filesystem>
#include <functional>
#include <map>
#include <set>

#include "authoring/catalogue.h"
#include "authoring/checks/data_check.h"
#include "foundation/format.h"
#include "foundation/json/document.h"
#include "foundation/services/data_files.h"
#include "model/config/award_configuration.h"
#include "model/config/game_configuration.h"
#include "model/config/quests_configuration.h"
#include "model/config/shipped_configuration.h"
#include "model/store/store_configuration.h"
#include "simulation/config/progression/battle_pass_config.h"

namespace Vantrell::Authoring {

namespace {

using namespace Game;

// Compares the generated files with those on disk first, then looks at the store as the game reads
// it, through Config. That needs the configuration which CheckConfiguration sets up.
void CheckCatalogue(AuthoredData& data) {
    CheckUpToDate(data, CompleteCatalogue(data), "complete");

    const StoreConfiguration& catalogue = Config::Store();
    for (const auto& [id, product] : catalogue.All) {
        if (product.Kind != ProductKind::Powerup) continue;
        // A negative category becomes a huge number here, so the test of the size below catches it
        // before it is used as an index.
        const auto place = static_cast<size_t>(product.Category);
        const auto& ranges = Qelm::AnimalState::PowerupIdRanges;
        if (place >= ranges.size() || id < ranges[place].min || id > ranges[place].max) {
            data.Report(storeFile, Format("Powerups.{0}.Category", id), "the id belongs to another category");
        }
    }
    const AvatarUpgradeConfig& upgrades = catalogue.AnimalUpgradeConfig;
    const struct {
        std::string_view field;
        const std::vector<int>& perLevel;
    } tables[] = {{"CoinCostPerLevel", upgrades.CoinCostPerLevel},
                  {"GemCostPerLevel", upgrades.GemCostPerLevel},
                  {"AnimalXpRequirementsPerLevel", upgrades.AnimalXpRequirementsPerLevel}};
    for (const auto& [field, perLevel] : tables) {
        // No upgrade leads on from the last level, so 10 levels need 9 entries. AddOthers in the
        // catalogue counts the same way, with the first entry for level 2.
        if (std::ssize(perLevel) != GameConfiguration::GetMaxLevel() - 1) {
            data.Report(storeFile, Format("AnimalUpgradeConfig.{0}", field),
                        "one entry for each level but the last was expected");
        }
    }
    const struct {
        std::string_view field;
        const Pricing::PriceTable& prices;
    } prices[] = {{"Animal", catalogue.Prices.Animal},
                  {"MajorAccessory", catalogue.Prices.MajorAccessory},
                  {"MinorAccessory", catalogue.Prices.MinorAccessory},
                  {"Skin", catalogue.Prices.Skin}};
    for (const auto& [field, byRarity] : prices) {
        // Rarities count from 1, so the size is also the last one. A table with 1, 2 and 4 has
        // size 3 but no 3 and is reported, and so is an empty one. The entries between the two
        // ends aren't looked up.
        if (!byRarity.contains(1) || !byRarity.contains(static_cast<int>(byRarity.size()))) {
            data.Report(storeFile, Format("Prices.{0}", field),
                        "the prices of other rarities are those of 1 and of the last");
        }
    }
}

// There the level track shows the ability, and nothing else that the level may bring.
void CheckAbilityLesson(AuthoredData& data) {
    const int level = Config::Store().AnimalLevelUnlockAbility;
    for (const Product* animal : StoreConfiguration::GetProducts(ProductKind::Animal)) {
        const ItemCounts* rewards = StoreConfiguration::TryGetRewardAtLevel(animal->ProductId, level);
        // The whole reward is compared, so a second item, another count or no reward at all is a
        // problem of that animal.
        if (!rewards || *rewards != ItemCounts{{Items::UnlockAnimalAbility, 1}})
            data.Report(storeFile, Format("Animals.{0}.LevelRewards.{1}", animal->ProductId, level),
                        "the ability's lesson was expected, and nothing else (animalLevelUnlockAbility)");
    }
}

// Whoever buys packs of one currency with another and changes them back must not have gained anything.
void CheckTrade(AuthoredData& data) {
    // Keeps the best pack for each pair of currencies, since a player would choose it. A pack with
    // several currencies counts with its full price for each of them.
    std::map<std::pair<int, int>, double> bestRates;  // of what is paid, and what it brings
    for (const auto& [id, product] : Config::Store().All) {
        if (product.Kind != ProductKind::CurrencyPack) continue;
        for (const auto& [currency, amount] : product.Contents) {
            double& best = bestRates[{product.Currency, currency}];
            best = std::max(best, static_cast<double>(amount) / product.Price);
        }
    }
    for (const auto& [trade, rate] : bestRates) {
        const auto back = bestRates.find({trade.second, trade.first});
        // If 1 A buys 10 B and 1 B buys 0.05 A, a round trip leaves 10 * 0.05 = 0.5 and is fine;
        // at 0.2 it would leave 2 and is reported. Such a pair is met from both sides, so there is
        // a line for each of its two currencies.
        if (back == bestRates.end() || rate * back->second < 1) continue;
        data.Report(storeFile, "CurrencyPacks",
                    Format("{0} grows when it is changed into {1} and back", trade.first, trade.second));
    }
}

// Looks first for unlocks that no step has, then walks the steps in their order, as each one is
// compared with the one before.
void CheckRewardRoad(AuthoredData& data) {
    static constexpr struct {
        std::string_view field;
        // A pointer to the member, so that one loop can ask all steps for any of these flags.
        bool RunnersRoadStep::*unlocks;
    } unlocks[] = {{"unlocks2v2", &RunnersRoadStep::Unlocks2V2GameMode},
                   {"unlocksClans", &RunnersRoadStep::UnlocksClans},
                   {"unlocksSlamAbility", &RunnersRoadStep::UnlocksSlamAbility},
                   {"unlocksSpecial", &RunnersRoadStep::UnlocksSpecial},
                   {"unlocksFreeAnimalRotation", &RunnersRoadStep::UnlocksFreeAnimalRotation},
                   {"unlocksRunnerPass", &RunnersRoadStep::UnlocksRunnerPass}};
    const std::vector<RunnersRoadStep>& steps = Config::Awards().RunnersRoad.Steps;
    for (const auto& [field, unlocks] : unlocks) {
        if (std::none_of(steps.begin(), steps.end(), std::mem_fn(unlocks))) {
            data.Report(awardsFile, "runnersRoad.steps", Format("no step has {0}", field));
        }
    }
    int level = 0;
    std::set<std::string> ids;
    for (const RunnersRoadStep& step : steps) {
        const std::string field = Format("runnersRoad.steps ({0})", step.Id);
        if (!ids.insert(step.Id).second) data.Report(awardsFile, field, "another step has this id");
        if (step.GetUnlock() != 0 && step.Reward)
            data.Report(awardsFile, field, "players don't get the reward of a step that unlocks");
        if (!step.HasReward()) data.Report(awardsFile, field, "the step gives nothing");
        // Equal levels are allowed: 3, 3, 5 passes, while in 3, 5, 4 the last step is reported.
        // The comparison then goes on from 4, so one slip doesn't make the following steps wrong
        // as well.
        if (step.AccountLevelRequired < level)
            data.Report(awardsFile, field, "needs a lower level than the step before");
        if (step.AccountLevelRequired > Config::Awards().MaxAccountLevel)
            data.Report(awardsFile, field, "can't be reached");
        level = step.AccountLevelRequired;
    }
}

void CheckRanks(AuthoredData& data) {
    const std::vector<Rank>& ranks = Config::Game().Ranks;
    // Begins with the second rank, as the first has none before it. Both the id and the trophies
    // must rise; equal values are reported, too.
    for (size_t i = 1; i < ranks.size(); ++i) {
        if (ranks[i].Id <= ranks[i - 1].Id || ranks[i].TrophiesRequired <= ranks[i - 1].TrophiesRequired) {
            data.Report(gameFile, Format("Ranks.{0}", i), "must lie above the rank before");
        }
    }
    if (!GameConfiguration::GetEliteRank()) data.Report(gameFile, "Ranks", "no rank is named elite");

    const struct {
        std::string_view field;
        const RankRewardDictionary& brackets;
        // Four runners have 4 places, and a team of two takes one of 4 * 3 / 2 = 6 pairs of them.
        size_t places;  // or pairs of places
    } tables[] = {{"Trophies.quickplay", Config::Game().Trophies.QuickPlay, 4},
                  {"Trophies.2v2", Config::Game().Trophies.TwoVsTwo, 6},
                  {"Medals.2v2", Config::Game().Medals.TwoVsTwo, 6}};
    for (const auto& [field, brackets, places] : tables) {
        if (brackets.empty()) data.Report(gameFile, field, "is missing");
        // Lies below 0, so that a first bracket that goes up to 0 passes.
        int before = -1;
        for (const auto& [upTo, changes] : brackets) {
            if (upTo <= before) data.Report(gameFile, Format("{0}.{1}", field, upTo), "must lie above the one before");
            if (changes.size() != places) {
                data.Report(gameFile, Format("{0}.{1}", field, upTo), Format("{0} numbers were expected", places));
            }
            before = upTo;
        }
    }
}

// With those in baskets.
int CountGems(const ItemCounts& rewards) {
    int gems = 0;
    for (const auto& [id, count] : rewards) {
        const Product* basket = StoreConfiguration::GetProduct(id, ProductKind::LootChest);
        if (id == Items::Gems) gems += count;
        // With 5 gems and two baskets of 10 gems each this comes to 5 + 2 * 10 = 25. A basket
        // inside a basket isn't opened.
        if (basket && basket->Contents.contains(Items::Gems)) gems += count * basket->Contents.at(Items::Gems);
    }
    return gems;
}

void CheckSeasonPasses(AuthoredData& data) {
    const auto tiers = StoreConfiguration::GetProducts(ProductKind::BattlePassTier);
    for (const std::string& file : Current<DataFiles>().List(seasonFolder)) {
        const std::string text = Current<DataFiles>().Read(file).value_or("{}");
        const auto pass = ReadJson<Qelm::BattlePassConfig::BattlePass>(text, file);
        // From -1, the first tier may need a progress of 0, but each further one must need more
        // than that before it.
        int required = -1, row = 0;
        for (const auto& [step, slot] : pass.track) {
            const std::string field = Format("track.{0}", step);
            // The row goes on whether the number fits or not. With tiers 0, 1, 3 and 4, both 3 and
            // 4 are reported, although a single one is missing.
            if (step != row++) data.Report(file, field, "tiers are numbered 0, 1, 2 and so on");
            if (slot.GetRequiredProgress() <= required) data.Report(file, field, "must need more than the tier before");
            required = slot.GetRequiredProgress();
            const int gems = CountGems(slot.GetFreeRewards()) + CountGems(slot.GetPremiumRewards());
            // Otherwise buying a tier would bring in more gems than it costs. Both rewards count
            // together, as an owner of the pass gets both; giving back exactly the price is
            // allowed. The test applies only while tiers are sold for gems.
            if (!tiers.empty() && tiers[0]->Currency == Items::Gems && gems > tiers[0]->Price) {
                data.Report(file, field, Format("gives {0} gems, but {1} buy a tier", gems, tiers[0]->Price));
            }
            if (slot.IsRepeatingTier() && !slot.GetFreeRewards().empty()) {
                data.Report(file, field, "only the premium reward repeats; the free one could never be claimed");
            }
            // What follows reads _repeatingTier, so other tiers must leave before it.
            if (!slot.IsRepeatingTier()) continue;
            const auto& repeats = slot._repeatingTier->ProgressRequirements;
            if (repeats.empty()) data.Report(file, field, "the repeats cost nothing");
            for (const auto& repeat : repeats) {
                // Several repeats of one tier give the same sentence, of which CheckData keeps
                // one.
                if (repeat.ProgressionRequired < 1) data.Report(file, field, "the repeats cost nothing");
            }
        }
        if (pass.startTime >= pass.endTime) data.Report(file, "endTime", "lies before the start");
        // The quests are found by the file's name without folder and ending, so a renamed season
        // needs a new name in quests.json as well. Only the number of quests is compared.
        const auto quests = Config::Quests().BattlePass.find(std::filesystem::path(file).stem().string());
        if (quests == Config::Quests().BattlePass.end() || quests->second.size() != pass.QuestPickers.size()) {
            data.Report(file, "QuestPickers", "Config/Static/quests.json needs as many quests under the file's name");
        }
        int day = 0;
        for (const Qelm::BpQuestPickerDefinition& quest : pass.QuestPickers) {
            // One day without a quest is allowed, two in a row are not. After day 1, day 3 passes,
            // and day 4 is reported for the days 2 and 3. The count starts from day 0, so the
            // first quest may come on day 2 at the latest. The pickers are expected in the order
            // of their days.
            if (quest.day > day + 2)
                data.Report(file, "QuestPickers", Format("no quest comes on day {0} or {1}", day + 1, day + 2));
            day = quest.day;
        }
    }
}

}  // namespace

// An exception ends the remaining checks here, but what the earlier ones reported stays in the
// list. The other checks of the table still run.
void CheckConfiguration(AuthoredData& data) {
    try {
        // Must live until the last check below has returned, as they all read the configuration
        // through Config.
        const Game::ShippedConfiguration configuration;
        CheckCatalogue(data);
        CheckAbilityLesson(data);
        CheckTrade(data);
        CheckRewardRoad(data);
        CheckRanks(data);
        CheckSeasonPasses(data);
    } catch (const std::exception& error) {
        data.Problems.push_back(error.what());
    }
}

}  // namespace Vantrell::Authoring
