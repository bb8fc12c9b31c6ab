// Whatever a file names must exist where it belongs: items in the catalogue, texts among the texts, and so on.
#include <set>
#include <span>

#include "authoring/checks/data_check.h"
#include "foundation/format.h"
#include "foundation/json/document.h"
#include "foundation/json/search.h"
#include "foundation/services/data_files.h"
#include "foundation/text/text_files.h"

namespace Vantrell::Authoring {

namespace {

// Fields of a file, as Json::VisitFields names them.
struct Place {
    std::string_view file;  // ends with / for all files of a folder
    std::string_view fields;
};
using Places = std::span<const Place>;

constexpr std::string_view quests = "Config/Static/quests.json";
constexpr std::string_view seasons = "Config/Dynamic/BattlePass/";
constexpr std::string_view animalStats = "Config/Settings/AnimalStatGlobals.json";
constexpr std::string_view categories = "Config/Settings/PowerupCategoryInfo.json";
constexpr std::string_view menuAnimation = "Config/Settings/SceneAnimationConfig.json";
constexpr std::string_view avatars = "Config/Static/avatars.json";
constexpr std::string_view racePowerups = "Config/Static/powerups.json";
constexpr std::string_view maps = "Config/Static/maps.json";

// The spans below pick rows by position, Animals at 0 up to Currency at 8, so a new row belongs
// after these and before the last one. Moving a row would silently check hats against glasses, for
// example.
constexpr Place catalogue[] = {
    {storeFile, "Animals.#"},       {storeFile, "Skins.#"},          {storeFile, "Hats.#"},
    {storeFile, "Glasses.#"},       {storeFile, "Chests.#"},         {storeFile, "Feet.#"},
    {storeFile, "PodiumEffects.#"}, {storeFile, "WinAnimations.#"},  {storeFile, "Currency.#"},
    {storeFile, "CurrencyPacks.#"}, {storeFile, "Icons.#"},          {storeFile, "AnimalIcons.#"},
    {storeFile, "SkinIcons.#"},     {storeFile, "LootChests.#"},     {storeFile, "Powerups.#"},
    {storeFile, "BattlePasses.#"},  {storeFile, "BattlePassTier.#"}, {storeFile, "Others.#"}};
constexpr Places items = catalogue;
// Leaves out just the last row, so whatever stands last needs no texts.
constexpr Places itemsWithTexts = items.first(items.size() - 1);  // the others are ways to buy these
// Views into the catalogue, not copies. KnownValues tells targets apart by address and length,
// which works because the arrays behind them are constants that live as long as the program.
constexpr Places animals = items.subspan(0, 1), skins = items.subspan(1, 1), hats = items.subspan(2, 1),
                 glasses = items.subspan(3, 1), chests = items.subspan(4, 1), feet = items.subspan(5, 1),
                 podiumEffects = items.subspan(6, 1), winAnimations = items.subspan(7, 1),
                 currencies = items.subspan(8, 1);
// Only the English texts are consulted. CheckReference recognises this array by its address, so
// references to texts must point to it and not to an equal one.
constexpr Place terms[] = {{"texts/en/", "#"}};
constexpr Place seasonPasses[] = {{seasons, "id"}};
constexpr Place ranks[] = {{gameFile, "Ranks.*.Id"}};
constexpr Place animatedAnimals[] = {{menuAnimation, "AnimatorMap.*.AnimalId"}};
constexpr Place racingAnimals[] = {{avatars, "#"}};
constexpr Place racingPowerups[] = {{racePowerups, "#"}};
constexpr Place moves[] = {{runnerMovesFile, "components.*._triggers.*.EntityId"}};

// Each value found at "from" must be among the values at "to", after it was put into "as". A
// season with the id 12 is looked up as PASS_SEASONS/SEASON_TITLE_12; the default pattern leaves
// the value as it is.
constexpr struct {
    Place from;
    Places to;
    std::string_view as = "{0}";  // how the value is written there
} references[] = {
    {{storeFile, "*.*.Contents.#"}, items},
    {{storeFile, "*.*.Costs.#"}, currencies},
    {{storeFile, "*.*.Currency"}, currencies},
    {{storeFile, "*.*.ItemReq"}, items},
    {{storeFile, "*.*.BattlePassId"}, seasonPasses},
    {{storeFile, "Skins.*.AnimalId"}, animals},
    {{storeFile, "Animals.*.LevelRewards.*.#"}, items},
    {{storeFile, "AnimalUpgradeConfig.AnimalExperienceCurrencyType"}, currencies},
    {{storeFile, "ShopCategoryConfig.Categories.Static.*.Products.*"}, items},
    {{storeFile, "Animals.#"}, racingAnimals},
    {{storeFile, "Powerups.#"}, racingPowerups},

    {{awardsFile, "runnersRoad.steps.*.reward.#"}, items},
    {{awardsFile, "runnersRoad.steps.*.customLocalizedText"}, terms},
    {{awardsFile, "referral.*.rewards.*.reward.#"}, items},
    {{awardsFile, "adPlacements.*.reward.#"}, items},
    {{awardsFile, "gameModeConfigs.elitesConfig.rewardCollection.*.*.reward.#"}, items},
    {{awardsFile, "CrossPromoRewards.guaranteedRewards.#"}, items},
    {{awardsFile, "CrossPromoRewards.masterLevelRewards.*.#"}, items},
    {{awardsFile, "CrossPromoRewards.prestigeRewards.*.#"}, items},

    {{gameFile, "RankUpRewards.*.Id"}, ranks},
    {{gameFile, "RankUpRewards.*.Reward.#"}, items},
    {{gameFile, "RankUpRewardTeams.*.Id"}, ranks},
    {{gameFile, "RankUpRewardTeams.*.Reward.#"}, items},
    {{gameFile, "MaxDuosRankUpRewards.#"}, ranks},
    {{quests, "BattlePass.*.*.*.resourceId"}, items},
    {{quests, "BattlePass.*.*.*.mods.RandomAnimal"}, animals},

    {{avatars, "*.ArsenalConfig.Ability"}, moves},  // an empty row for one that nobody sees
    {{maps, "#"}, terms, "MAPS/MAP_{0}"},
    {{animalStats, "*.LocalizationTerm"}, terms},
    {{animalStats, "*.SuffixTerm"}, terms},
    {{categories, "*.LocalizationTermOverride"}, terms},
    {{menuAnimation, "AnimatorMap.*.AnimalId"}, animals},
    {{storeFile, "Animals.#"}, animatedAnimals},

    {{seasons, "id"}, terms, "PASS_SEASONS/SEASON_TITLE_{0}"},
    {{seasons, "track.*.freeRewards.#"}, items},
    {{seasons, "track.*.premiumRewards.#"}, items},
    {{seasons, "introPopup.FlyingRewardItems.*"}, items},
    {{seasons, "introPopup.*.AnimalId"}, animals},
    {{seasons, "introPopup.*.SkinId"}, skins},
    {{seasons, "introPopup.*.HatId"}, hats},
    {{seasons, "introPopup.*.EyewearId"}, glasses},
    {{seasons, "introPopup.*.ChestId"}, chests},
    {{seasons, "introPopup.*.FeetId"}, feet},
    {{seasons, "introPopup.*.PodiumEffectId"}, podiumEffects},
    {{seasons, "introPopup.*.WinAnimationId"}, winAnimations},

    // What no product names, nobody could ever get.
    {{"assets/objects/accessories/head/", "Id"}, hats},
    {{"assets/objects/accessories/face/", "Id"}, glasses},
    {{"assets/objects/accessories/body/", "Id"}, chests},
    {{"assets/objects/accessories/feet/", "Id"}, feet},
    {{"assets/objects/podiumeffects/", "Id"}, podiumEffects},
    {{"assets/objects/winanimations/", "Id"}, winAnimations},
};

std::vector<std::string> FilesOf(const Place& place) {
    // The slash that marks a folder is cut off before listing. A single file is returned without a
    // look at whether it exists, so callers must be ready for Read to return null.
    if (place.file.ends_with('/')) return Current<DataFiles>().List(place.file.substr(0, place.file.size() - 1));
    return {std::string(place.file)};
}

// Collects the values of a target when it is first asked for and keeps them, since many references
// share a target such as the items or the texts. It lives for one run of CheckReferences and holds
// a reference to the data.
class KnownValues {
public:
    explicit KnownValues(AuthoredData& data) : _data(data) {}

    // Null for a file that isn't there: whoever reads it reports that.
    const std::set<std::string>* At(Places places) {
        // try_emplace inserts only when the key is new, and the flag it returns decides whether
        // the files are scanned. An empty result is kept as well, so a file that couldn't be read
        // isn't scanned again for the same target.
        const auto entry = _values.try_emplace({places.data(), places.size()});
        std::set<std::string>& known = entry.first->second;
        if (entry.second) {
            for (const Place& place : places) {
                for (const std::string& file : FilesOf(place)) {
                    const Json::Node* node = _data.Read(file);
                    if (!node) continue;
                    Json::VisitFields(*node, place.fields, [&](const std::string&, const std::string& value) {
                        // TERM#one and TERM#other both become TERM, which is how references name
                        // it. Without a # the search gives npos and the whole value is taken.
                        known.insert(value.substr(0, value.find('#')));  // a text may have plural forms
                    });
                }
            }
        }
        // The pointer stays valid while further targets are added, because a std::map doesn't move
        // its entries. An empty set gives null too, and the caller then checks nothing against it.
        return known.empty() ? nullptr : &known;
    }

private:
    AuthoredData& _data;
    // The length is part of the key because items and animals begin at the same address: they are
    // 18 rows and 1 row of the catalogue.
    std::map<std::pair<const Place*, size_t>, std::set<std::string>> _values;
};

void CheckReference(AuthoredData& data, KnownValues& known, const Place& from, Places to, std::string_view as) {
    const std::set<std::string>* values = known.At(to);
    // Without known values every reference would be reported, burying the one problem that
    // matters.
    if (!values) return;
    for (const std::string& file : FilesOf(from)) {
        const Json::Node* node = data.Read(file);
        if (!node) continue;
        Json::VisitFields(*node, from.fields, [&](const std::string& field, const std::string& value) {
            const std::string name = Format(as, value);
            // The exceptions are tested on the raw value and not on the name. Otherwise a 0 would
            // turn into a name such as MAPS/MAP_0 and be looked up like any other.
            if (value == "0" || value.empty() || values->contains(name)) return;  // 0 stands for nothing
            // Texts are spread over many files, so the one where this term belongs is worked out
            // from its name. For other targets the file or folder of the first place is named,
            // which suits the catalogue, as its rows share one file.
            const std::string home = to.data() == terms ? TextFileOf("en", name) : std::string(to.front().file);
            data.Report(file, field, Format("there is no {0} in {1}", name, home));
        });
    }
}

}  // namespace

void CheckReferences(AuthoredData& data) {
    // One cache serves both loops, so the English texts are gathered only once.
    KnownValues known(data);
    for (const auto& [from, to, as] : references) CheckReference(data, known, from, to, as);
    for (const Place& place : itemsWithTexts) {
        // A product with the id 12 needs both PRODUCTS/12 and PRODUCTS/12_DESC.
        for (const std::string_view as : {"PRODUCTS/{0}", "PRODUCTS/{0}_DESC"}) {
            CheckReference(data, known, place, terms, as);
        }
    }
}

}  // namespace Vantrell::Authoring
