// What would make a powerup do nothing without a word, or too much. The rules are checked on the generated files,
// since those are what the race reads.
#include <set>

#include "authoring/powerups/handed_out_effects.h"
#include "authoring/powerups/powerup_source.h"
#include "engine/fixed_json.h"
#include "engine/physics/collision_layers.h"
#include "foundation/collections/lists.h"
#include "foundation/json/search.h"
#include "foundation/json/write_json.h"
#include "foundation/services/data_files.h"
#include "simulation/entities/powerup_catalogue.h"

namespace Vantrell::Authoring {

using namespace Qelm;
using Utils::Extensions::Contains;

namespace {

using Powerups = OrderedMap<int, PowerupConfig>;
using Effects = OrderedMap<int, StatusEffectConfig>;

// Reports the problems of one record.
struct PowerupFindings {
    // Reports and carries on, so callers must guard later accesses themselves. The place reads
    // like 12.Duration.
    void Require(bool holds, std::string_view field, std::string_view problem) const {
        if (!holds) data.Report(file, Format("{0}.{1}", id, field), problem);
    }

    AuthoredData& data;
    std::string_view file;
    int id;
};

// Null also when the direction comes from another source than the player's input, so callers can
// take any result as aimed. FixedVelocity goes before SpeedBurst if both are set.
const Direction* FindAimedDirection(const StatusEffectConfig& effect) {
    const Direction* direction = effect.FixedVelocity ? &effect.FixedVelocity->Direction
                                 : effect.SpeedBurst  ? &effect.SpeedBurst->Direction
                                                      : nullptr;
    return direction && direction->Source == Direction::InputSource::Input ? direction : nullptr;
}

void CheckEffect(const StatusEffectConfig& effect, const PowerupFindings& findings) {
    // Durations from here on count as lasting for the whole race.
    constexpr int wholeRace = 8191;
    constexpr Effect actInTheirFirstFrame[] = {Effect::SpeedBurst, Effect::FixedVelocity, Effect::SpeedBoost,
                                               Effect::Slow, Effect::SplatModifier};
    // The id stands both as the key and inside the record, and the two must agree.
    findings.Require(effect.Id == findings.id, "Id", "it differs from its key");
    findings.Require(effect.Id >= 1 && effect.Id <= 255, "Id", "ids go from 1 to 255");
    findings.Require(effect.Duration >= 1, "Duration", "it never acts");
    findings.Require(effect.Delay >= 1 || !Contains(actInTheirFirstFrame, effect.Type), "Delay",
                     "this kind loses its first frame without a delay");
    findings.Require(effect.Duration < wholeRace || effect.CancelOn == GameplayEvents::None, "CancelOn",
                     "an effect for the whole race would end at the first of these events");
    findings.Require(effect.FindFault().empty(), "OverTime", effect.FindFault());
    findings.Require(effect.Type != Effect::None, "Type", "it has no kind");
    const Direction* aimed = FindAimedDirection(effect);
    findings.Require(!aimed || aimed->AimConfig, "Direction", "the source Input needs an AimConfig");

    // Visits the field of every kind, and the equality works both ways: a Slow effect without its
    // own field is reported, and so is one that also carries the field of SpeedBurst.
    StatusEffectConfig::KindFields()([&]<class Kind>(const KeyedField<StatusEffectConfig, std::optional<Kind>>& field) {
        const std::optional<Kind>& kind = effect.*field.member;
        findings.Require(kind.has_value() == (Kind::Code == effect.Type), field.key,
                         "an effect has the field of its Type, and no other");
        if constexpr (requires(Kind any) { any.FillDerivedFields(); }) {
            // Derives the fields again on a copy and compares, so a value edited without its
            // dependent fields is found. A kind that is absent uses a default here and is let
            // through by !kind.
            Kind derived = kind.value_or(Kind());
            derived.FillDerivedFields();
            findings.Require(!kind || FirstDifference(*kind, derived).empty(), field.key,
                             "its fields don't follow from its value");
        }
    });
}

void CheckHandedOutEffects(const PowerupConfig& powerup, const Effects& effects, const PowerupFindings& findings) {
    for (const auto& [settings, effect] : HandedOutEffects(powerup)) {
        // The powerup carries a full copy of each effect, which must equal the shared record.
        // contains comes first, because at needs an existing id.
        findings.Require(effects.contains(effect.Id) && FirstDifference(effect, effects.at(effect.Id)).empty(),
                         settings, Format("the effect {0} differs from that in {1}", effect.Id, statusEffectsFile));
        // Compared by name as text, so renaming either field requires a change here too.
        const bool repeats =
            settings == "ApplyStatusEffectEachFrameConfig" || settings == "ApplyStatusEffectOnHitConfig";
        findings.Require(!repeats || effect.DuplicateHandling == DuplicateHandling::Extend, settings,
                         Format("the effect {0} is given again and again, so it must extend", effect.Id));
        const Direction* aimed = FindAimedDirection(effect);
        if (!aimed) continue;
        findings.Require(powerup.CastTime == 0, "CastTime", "an aimed effect reads the aim of the frame before");
        // Both configurations must be present before they are compared; if either is missing, that
        // is reported as well.
        findings.Require(
            aimed->AimConfig && powerup.AimConfig && FirstDifference(*aimed->AimConfig, *powerup.AimConfig).empty(),
            "AimConfig", Format("the effect {0} allows other aims than the controls show", effect.Id));
    }
    if (const auto& removal = powerup.RemoveStatusEffectOnDestroyConfig) {
        const bool areKnown = std::ranges::all_of(removal->StatusEffects, [&](int id) { return effects.contains(id); });
        findings.Require(removal->Target != Targets::None && areKnown, "RemoveStatusEffectOnDestroyConfig",
                         "it needs a Target, and effects that exist");
    }
}

// An index out of range, an empty list or a type without a body counts as not meeting runners, so
// wrong indices end up as findings.
bool MeetsRunners(const CatalogueRow& row, std::span<const int> colliderIndices) {
    return std::ranges::any_of(colliderIndices, [&](int index) {
        return row.body && index >= 0 && index < std::ssize(row.body->colliders) &&
               (row.body->colliders[index].mask & NOX::NOXLayer::HitPlayer) != 0;
    });
}

void CheckTargets(const PowerupConfig& powerup, const CatalogueRow& row, const PowerupFindings& findings) {
    constexpr std::string_view harmless = "no such collider meets runners";
    if (const auto& target = powerup.TargetConfig) {
        findings.Require(target->Duration >= 1, "TargetConfig.Duration", "0 means never");
        findings.Require(
            target->Mode != TargetConfig::TargetingMode::Touching || MeetsRunners(row, target->ColliderIndices),
            "TargetConfig.ColliderIndices", harmless);
    }
    if (const auto& touch = powerup.TargetTouchingConfig)
        findings.Require(MeetsRunners(row, touch->ColliderIndices), "TargetTouchingConfig.ColliderIndices", harmless);
    if (const auto& touch = powerup.KillPlayerOnCountedTouchEntityConfig) {
        // The single index is passed as a span of length one.
        findings.Require(MeetsRunners(row, {&touch->ExclusiveColliderIndex, 1}) && touch->NumFrames <= 30,
                         "KillPlayerOnCountedTouchEntityConfig",
                         "it needs a collider that meets runners, and at most 30 frames");
    }

    const bool kills = powerup.KillTargetsConfig || powerup.KillPlayerOnCountedTouchEntityConfig;
    // Holds in both directions: a killer needs a respawn time, and whoever doesn't kill must not
    // have one.
    findings.Require(kills == (powerup.RespawnTime > 0), "RespawnTime", "it belongs to the entity that kills");
    findings.Require(!powerup.AbilityActiveChargeConfig || kills || powerup.IsProtection, "AbilityActiveChargeConfig",
                     "it belongs to the entity that kills or blocks");
}

void CheckSpawns(const PowerupConfig& powerup, const Powerups& powerups, const PowerupFindings& findings) {
    // A parent below 1 means that there is none.
    findings.Require(powerup.ParentEntityId < 1 || powerups.contains(powerup.ParentEntityId), "ParentEntityId",
                     "there is no such powerup");
    // Serves three kinds of settings that have only EntityType in common; those not set are
    // skipped.
    const auto check = [&](const auto& spawn, std::string_view field) {
        if (!spawn) return;
        const auto spawned = powerups.find(spawn->EntityType);
        findings.Require(spawned != powerups.end(), field, "there is no such EntityType");
        if (spawned == powerups.end()) return;
        // A spawned type must name its parent, unless it is an ability in its own right.
        findings.Require(spawned->second.ParentEntityId > 0 || spawned->second.ConfigType == PowerupConfigType::Ability,
                         field, Format("{0} is spawned, but has no ParentEntityId", spawn->EntityType));
    };
    check(powerup.SpawnActionOnTargetConfig, "SpawnActionOnTargetConfig");
    check(powerup.SpawnEntityOnGameplayEventConfig, "SpawnEntityOnGameplayEventConfig");
    check(powerup.SpawnEntityAfterFramesConfig, "SpawnEntityAfterFramesConfig");

    // A runner who blocks would breed one in every frame, also along a circle of several types.
    std::set<int> chain;
    auto link = powerups.find(powerup.Id);
    // Follows the chain of spawns from this powerup. With 7 spawning 8 and 8 spawning 7, the
    // second step leads back to 7 and is reported. The set ends the walk in circles that don't
    // include the start, such as 6 to 7 to 8 to 7; those are reported when 7 and 8 have their
    // turn.
    while (link != powerups.end() && link->second.SpawnActionOnTargetConfig && chain.insert(link->first).second) {
        const int next = link->second.SpawnActionOnTargetConfig->EntityType;
        findings.Require(next != powerup.Id, "SpawnActionOnTargetConfig", "it spawns its own type on a target");
        link = powerups.find(next);
    }
}

// Generates the files again from their sources and compares them with those on disk.
void CheckSources(AuthoredData& data) { CheckUpToDate(data, GeneratePowerupFiles(data), "powerups"); }

void CheckGeneratedFiles(AuthoredData& data) {
    if (!data.Read(statusEffectsFile)) return;  // which also finds two effects with one id
    DataFiles& files = Current<DataFiles>();
    const auto effects = ReadJson<Effects>(files.Read(statusEffectsFile).value_or(""), statusEffectsFile);
    const Powerups powerups = ReadPowerups(files.Read(powerupsFile).value_or(""), powerupsFile);

    // Entity ids that have a move of their own, kept as text because they are compared as text
    // below. If the file can't be read, the set stays empty and every type with KillTargetsConfig
    // is reported.
    std::set<std::string> moves;
    if (const Json::Node* written = data.Read(runnerMovesFile)) {
        Json::VisitFields(*written, "components.*._triggers.*.EntityId",
                          [&](const std::string&, const std::string& type) { moves.insert(type); });
    }

    for (const auto& [id, effect] : effects) CheckEffect(effect, {data, statusEffectsFile, id});
    // The list of types leads, not the records, so a type without a record is noticed.
    for (const CatalogueRow& row : PowerupTypes()) {
        const PowerupFindings findings{data, powerupsFile, row.type};
        const auto found = powerups.find(row.type);
        // A record whose inner id differs from its key counts as absent. CheckSpawns starts its
        // walk from that id and relies on this.
        const bool exists = found != powerups.end() && found->second.Id == row.type;
        findings.Require(exists, "Id", Format("{0} needs a record with this id", row.name));
        // The remaining checks need the record, so this type ends here and the others go on.
        if (!exists) continue;
        const PowerupConfig& powerup = found->second;
        for (std::string_view missing : powerup.FindMissingSettings())
            findings.Require(false, missing, "the type has this behaviour, so it needs the record");
        findings.Require(!powerup.KillTargetsConfig || moves.contains(ToText(row.type)), "KillTargetsConfig",
                         Format("{0} needs a row for it: who kills with it gloats", runnerMovesFile));
        CheckHandedOutEffects(powerup, effects, findings);
        CheckTargets(powerup, row, findings);
        CheckSpawns(powerup, powerups, findings);
    }
}

}  // namespace

void CheckPowerups(AuthoredData& data) {
    // Each check has its own try, so unreadable sources don't keep the generated files from being
    // checked. Errors other than JsonError reach the caller.
    for (const DataCheck check : {CheckSources, CheckGeneratedFiles}) {
        try {
            check(data);
        } catch (const JsonError& error) {
            data.Problems.push_back(error.what());
        }
    }
}

}  // namespace Vantrell::Authoring
