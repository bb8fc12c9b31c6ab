// The race's configuration must load, and must be one with which a race can be run and finished.
#include <algorithm>
#include <set>

#include "authoring/checks/data_check.h"
#include "authoring/tracks/map_checks.h"
#include "authoring/tracks/track_script.h"
#include "engine/random.h"
#include "simulation/behaviors/rules/drop_rules.h"
#include "simulation/config/avatar_config.h"
#include "simulation/config/config_paths.h"
#include "simulation/config/qelm_config.h"
#include "simulation/player_data/animal_state.h"

namespace Vantrell::Authoring {

using namespace Qelm;
namespace FixedMath = NOX::FixedMath;

namespace {

// Reports the problems of one file, or of one record in it.
struct Findings {
    // Both are references, so a copied Findings still reports into the same data. The
    // configuration must outlive it, as the local one in CheckRaceData does.
    AuthoredData& data;
    const QelmConfig& config;
    std::string_view file;
    std::string record = {};  // with its dot

    // The record is put before the field as it is: "7." and "id" are reported as "7.id". A failed
    // requirement doesn't stop anything, so code that relies on it afterwards needs a guard of its
    // own.
    void Require(bool holds, std::string_view field, std::string_view problem) const {
        if (!holds) data.Report(file, record + std::string(field), problem);
    }
    // The problem is reported against the file that names the id, while the message names the file
    // where the id was looked up.
    void RequirePowerup(int id, std::string_view field) const {
        Require(config.TryGetPowerup(id), field, Format("there is no {0} in {1}", id, ConfigPaths::Powerups));
    }
    void RequireEffect(int id, std::string_view field) const {
        Require(config.TryGetStatusEffect(id), field, Format("there is no {0} in {1}", id, ConfigPaths::StatusEffects));
    }
};

void CheckMaps(const Findings& findings) {
    const std::vector<MapSceneIndex>& scenes = findings.config.GetMapSceneIndices();
    for (const MapHeader& header : findings.config.Maps) {
        // The count must be exactly 1, so a map with two scenes is reported as well as one with
        // none. The loop after this one looks the other way, for scenes whose map doesn't exist.
        findings.Require(std::ranges::count(scenes, header.mapId, &MapSceneIndex::MapId) == 1, ToText(header.mapId),
                         "each map needs one scene");
        CheckMap(findings.data, ConfigPaths::Map(header.mapId), findings.config.GetMap(header.mapId));
    }
    for (const MapSceneIndex& scene : scenes) {
        findings.Require(findings.config.MapExists(scene.MapId), Format("{0}.MapId", scene.MapId),
                         "there is no such map");
    }
}

void CheckAnimal(const AvatarConfig& animal, const Findings& findings) {
    findings.RequirePowerup(animal.ArsenalConfig.Ability, "ArsenalConfig.Ability");
    // These may be absent: an id of 0 or below means that the animal has no such powerup, and only
    // a positive one is looked up. The ability above has no such exception.
    const std::pair<int, std::string_view> optionalPowerups[] = {
        {animal.ArsenalConfig.Passive, "ArsenalConfig.Passive"},
        {animal.SlideConfig.ActionId, "SlideConfig.ActionId"},
        {animal.SlamConfig.ActionId, "SlamConfig.ActionId"},
        {animal.VaultingConfig.VaultId, "VaultingConfig.VaultId"}};
    for (const auto& [id, field] : optionalPowerups) {
        if (id > 0) findings.RequirePowerup(id, field);
    }
    // The effects of the slide are looked up only for an animal that has a slide action, so others
    // may leave these ids unset.
    if (animal.SlideConfig.ActionId > 0) {
        findings.RequireEffect(animal.SlideConfig.StatusEffectId, "SlideConfig.StatusEffectId");
        findings.RequireEffect(animal.SlideConfig.JumpModifierId, "SlideConfig.JumpModifierId");
    }

    // The cosines are stored beside the angles they follow from. A copy is calculated anew and
    // compared as a whole, so changing an angle without its cosines is reported, and the message
    // gives the values to write into the file.
    DetectTerrainConfig derived = animal.TerrainDetectionConfig;
    derived.OnAnglesChanged();
    findings.Require(derived == animal.TerrainDetectionConfig, "TerrainDetectionConfig",
                     Format("the cosines of these tolerances are {0} (ceiling), {1} (ground) and {2} (wall)",
                            derived.CeilingCosine, derived.GroundCosine, derived.WallCosine));
    findings.Require(animal.TerrainDetectionConfig.WallCosine <= FixedMath::Create(0.65),
                     "TerrainDetectionConfig.WallCosine", "above 0.65 the animal feels no wall and never climbs");
    findings.Require(animal.VaultingConfig.HeightTolerance <= FixedMath::Create(0.95), "VaultingConfig.HeightTolerance",
                     "above 0.95 every wall counts as a ledge");
    // Both comparisons are strict: a splat speed equal to the running or falling maximum is
    // reported too.
    findings.Require(animal.SplatSpeed.X > animal.RunBehavior.MaxSpeedDownHill &&
                         animal.SplatSpeed.Y > animal.RunBehavior.MaxFallSpeed,
                     "SplatSpeed", "it must exceed the speeds of running and falling, or every wall and landing kills");
}

// Taken by value, because the record is set anew for each animal in the loop. It is still empty
// for the first requirement, whose field is the bare id.
void CheckAnimals(Findings findings) {
    // The id that a default-constructed AnimalState carries, so this check follows that default if
    // it changes.
    const int firstAnimal = AnimalState().id;
    findings.Require(findings.config.TryGetAvatarConfig(firstAnimal), ToText(firstAnimal),
                     "this animal stands in for unknown ones, and is missing");
    std::set<std::pair<int, int>> talents;
    for (const auto& [id, animal] : findings.config.GetAvatars()) {
        findings.record = Format("{0}.", id);
        // The second member that emplace returns is false when the pair was there already. With
        // the pairs (3, 5), (3, 6) and (3, 5), the first two pass and the third is reported, so
        // the complaint falls on the later animal of the two.
        findings.Require(talents.emplace(animal->ArsenalConfig.Ability, animal->ArsenalConfig.Passive).second,
                         "ArsenalConfig", "another animal has the same ability and the same passive");
        findings.Require(animal->id == id, "id", "it differs from the key");
        CheckAnimal(*animal, findings);
    }
}

void CheckDropTable(const DropTable& table, const std::string& field, const Findings& findings) {
    using enum PowerupCategory;
    // A category that is added to the enum and should be weighed must be added to this list too,
    // or its weight goes unchecked. Special isn't among them.
    for (const PowerupCategory category : {Aggressive, Defensive, Global, Trap, BlueShell, CatchUp}) {
        // A missing weight becomes -1 and fails just like a negative one. A weight of 0 has to be
        // written out.
        findings.Require(table.TryGet(category).value_or(-1) >= 0, Format("{0}.weights.{1}", field, category),
                         "a weight of 0 or more was expected");
    }
    findings.Require(table.Sum() <= NOX::NOXRandom::MaxNumber, field + ".weights", "their sum is too large for a roll");
}

void CheckDropTables(const DropTableSet& set, std::string_view name, size_t places, const Findings& findings) {
    // The pairs hold references, so the tables aren't copied.
    const std::pair<const std::vector<DropTable>&, std::string_view> lists[] = {
        {set.CloseDropTableByPositionIndex, "CloseDropTableByPositionIndex"},
        {set.FarDropTableByPositionIndex, "FarDropTableByPositionIndex"}};
    for (const auto& [tables, list] : lists) {
        // More tables than places are allowed, and the surplus ones are checked like the rest. A
        // list that is too short is reported once, and the tables it does have are still checked.
        findings.Require(tables.size() >= places, Format("{0}.{1}", name, list),
                         Format("a table for each of {0} places was expected", places));
        for (size_t i = 0; i < tables.size(); ++i)
            CheckDropTable(tables[i], Format("{0}.{1}.{2}", name, list, i), findings);
    }
    CheckDropTable(set.CatchUpTable, Format("{0}.CatchUpTable", name), findings);
}

void CheckDrops(const Findings& findings) {
    const DropTableConfig& drops = findings.config.DropTableConfig;
    CheckDropTables(drops.DropTable4vs, "DropTable4vs", 4, findings);
    CheckDropTables(drops.DropTable2v2, "DropTable2v2", 3, findings);
    findings.RequirePowerup(drops.CatchUpPowerup, "CatchUpPowerup");

    const DropRules& rules = drops.Rules;
    // The order matters: the rule must be known to exist before its priorities are looked at.
    findings.Require(rules.BackupCategory && !rules.BackupCategory->Priority.empty(), "Rules.BackupCategory",
                     "without it, the other rules can leave a box nothing to give");
    // The cooldowns belong to a temporary, which the loop keeps alive because it binds directly to
    // a member of it. Without the rule, the entries of a default DropCooldown are used.
    for (const DropCooldown::Entry& entry : rules.DropCooldown.value_or(DropCooldown()).Cooldowns) {
        // The cast makes a negative category a very large number, so this one comparison rejects
        // values on both sides of the range.
        findings.Require(static_cast<unsigned>(entry.Category) < DropTracker::TrackedCategories, "Rules.DropCooldown",
                         Format("the category {0} can't have a cooldown", entry.Category));
    }
    // Generic, so that it takes both rules whatever their types. An absent rule passes, and
    // CatchUp passes without a look at the loadout. Special is refused before the loadout is
    // asked, and for other categories the loadout of a default AnimalState must select a powerup
    // above 0.
    const auto checkGuarantee = [&](const auto& rule, std::string_view field) {
        findings.Require(!rule || rule->GuaranteedDrop == PowerupCategory::CatchUp ||
                             (rule->GuaranteedDrop != PowerupCategory::Special &&
                              AnimalState().powerupLoadout.GetSelectedPowerupForCategory(rule->GuaranteedDrop) > 0),
                         field, "a new player has no powerup of this category");
    };
    checkGuarantee(rules.LeaderEqualizer, "Rules.LeaderEqualizer.GuaranteedDrop");
    checkGuarantee(rules.LeadingGroupEqualizing, "Rules.LeadingGroupEqualizing.GuaranteedDrop");
}

void CheckCatchUp(const Findings& findings) {
    const CatchUpConfig& catchUp = findings.config.CatchUpConfig;
    const auto checkThresholds = [&](const std::vector<CatchUpConfig::Threshold>& thresholds, std::string_view field) {
        // Equal neighbours count as sorted: distances of 0, 10, 10 pass, while 0, 25, 10 fail. An
        // empty list fails too.
        findings.Require(
            !thresholds.empty() && std::ranges::is_sorted(thresholds, {}, &CatchUpConfig::Threshold::Distance), field,
            "thresholds by ascending distance were expected");
    };
    checkThresholds(catchUp.Leader, "Leader");
    checkThresholds(catchUp.BehindLeader, "BehindLeader");
    for (const auto& entry : catchUp.EffectTimer.SpecificEffects)
        findings.RequireEffect(entry.Effect, "EffectTimer.SpecificEffects");
    for (const int id : catchUp.EffectTimer.ExcludedEffects) findings.RequireEffect(id, "EffectTimer.ExcludedEffects");
}

void CheckCamera(const Findings& findings) {
    using enum RaceConfig::EZoomState;
    for (const RaceConfig::EZoomState state : {DEFAULT, COUNTDOWN, RACEEND, SHRINK, DEFAULT_MIDRACE}) {
        findings.Require(findings.config.RaceConfig.GetData(state), "ZoomData",
                         Format("the state {0} is missing", state));
    }
}

}  // namespace

void CheckRaceData(AuthoredData& data) {
    try {
        // Built once and lent to the checks below. If this throws a runtime_error, none of them
        // runs and its message is the only result; if a later step throws, the problems found
        // until then are kept.
        const QelmConfig config = QelmConfig::QelmConfigFactory::CreateConfig();
        CheckMaps({data, config, ConfigPaths::MapScenes});
        CheckAnimals({data, config, ConfigPaths::Avatars});
        CheckDrops({data, config, ConfigPaths::DropTables});
        CheckCatchUp({data, config, ConfigPaths::CatchUp});
        CheckCamera({data, config, ConfigPaths::Race});
        CheckUpToDate(data, GenerateMapFiles(), "maps");
    } catch (const std::runtime_error& error) {
        data.Problems.push_back(error.what());
    }
}

}  // namespace Vantrell::Authoring
