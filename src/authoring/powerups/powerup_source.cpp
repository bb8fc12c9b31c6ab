/*
 * Turns the two authored JSON files into the texts of the two generated ones. GeneratePowerupFiles
 * reads the effects first, since SourceReader looks them up by name and copies them into the
 * powerups. Every record is read field by field and then passed to Complete, which fills in what
 * follows from it. A fault deep inside a record travels up as a Mistake that gains a step of its
 * path at each level, until ReadEntries makes a JsonError of it. Attributes are added once all
 * powerups are there, because they also draw on the parts that a powerup spawns.
 */
#include "authoring/powerups/powerup_source.h"

#include <algorithm>
#include <sstream>

#include "authoring/powerups/handed_out_effects.h"
#include "engine/fixed_json.h"
#include "foundation/collections/lists.h"
#include "foundation/json/document.h"
#include "foundation/json/write_json.h"
#include "simulation/entities/powerup_catalogue.h"
#include "simulation/input/aim.h"

namespace Vantrell::Authoring {

using namespace Qelm;
using Json::Node;
using SimulationExtensions::NormalizeAngle;

namespace {

constexpr std::string_view authoredPowerups = "Config/Authored/powerups.json";
constexpr std::string_view authoredEffects = "Config/Authored/statusEffects.json";

using EffectsByName = OrderedMap<std::string, StatusEffectConfig>;

// Used only inside this unit. It isn't a std::exception, so Within needs a clause for each of the
// two. The path is empty when the value itself is at fault.
struct Mistake {
    std::string problem;
    std::string path = {};
};

// Puts the step in front of the path while the error passes through. A fault in element 1 of the
// list A in the entry B becomes "1", then "A.1", then "B.A.1". Other exceptions turn into a
// Mistake at the innermost step they meet.
void Within(const std::string& step, auto read) {
    try {
        read();
    } catch (const Mistake& mistake) {
        throw Mistake{mistake.problem, mistake.path.empty() ? step : step + "." + mistake.path};
    } catch (const std::exception& error) {
        throw Mistake{error.what(), step};
    }
}

int TypeNamed(std::string_view name) {
    const auto row = std::ranges::find(PowerupTypes(), name, &CatalogueRow::name);
    if (row == PowerupTypes().end()) throw Mistake{Format("there is no powerup {0}", name)};
    return row->type;
}

// What follows from what was written.
void Complete(auto& record) {
    // The general case: records without FillDerivedFields need nothing. The overloads below take
    // precedence for their own types.
    if constexpr (requires { record.FillDerivedFields(); }) record.FillDerivedFields();
}
void Complete(DetectTerrainConfig& terrain) { terrain.OnAnglesChanged(); }
void Complete(AimConfig& aim) {
    using enum AimConfig::ConstraintMode;
    // B is derived from A and replaces a written one. With A at 30 degrees, Inverted gives 210,
    // the opposite direction, and Mirror gives 150, left and right swapped, both before they are
    // normalized.
    if (aim.Mode == Inverted) aim.B = {aim.A.Arc, NormalizeAngle(aim.A.Rotation + 180)};
    if (aim.Mode == Mirror) aim.B = {aim.A.Arc, NormalizeAngle(180 - aim.A.Rotation)};
}
void Complete(StatusEffectConfig& effect) {
    // The kind isn't written as a field of its own: it follows from which settings are present. If
    // several are, the last one in the order of KindFields wins.
    StatusEffectConfig::KindFields()([&]<class Kind>(const KeyedField<StatusEffectConfig, std::optional<Kind>>& field) {
        if (effect.*field.member) effect.Type = Kind::Code;
    });
}
void Complete(PowerupConfig& powerup) {
    // A raycast gets its own copy of the powerup's aim, in place of any that was written there.
    if (powerup.TargetConfig && powerup.TargetConfig->Mode == TargetConfig::TargetingMode::Raycast)
        powerup.TargetConfig->Direction.AimConfig = std::make_shared<AimConfig>(powerup.GetOrCreateAimConfig());
    // Settings without content carry no figures, so those that the powerup reports as missing can
    // be supplied here. Missing settings of other types are left alone.
    ForEachField<PowerupConfig>([&]<class Value>(const KeyedField<PowerupConfig, Value>& field) {
        if constexpr (std::is_same_v<Value, std::optional<NoSettings>>) {
            if (Utils::Extensions::Contains(powerup.FindMissingSettings(), field.key))
                (powerup.*field.member).emplace();
        }
    });
}

// Reads the records of the race as people write them.
class SourceReader {
public:
    explicit SourceReader(const EffectsByName& effects) : _effects(effects) {}

    // Fields that aren't written keep the value the record came with.
    template <IsRecord Record>
    void Read(const Node& node, Record& record) const {
        if (!node.is_object()) throw Mistake{"an object was expected"};
        // Goes through what is written rather than through the fields, so that a misspelt name is
        // found instead of being ignored.
        for (const auto& entry : node.items()) {
            bool isKnown = false;
            ForEachField<Record>([&](const auto& field) {
                if (field.key != entry.key()) return;
                isKnown = true;
                Within(entry.key(), [&] { ReadField(field.key, entry.value(), record.*field.member); });
            });
            if (!isKnown) throw Mistake{"there is no such field", entry.key()};
        }
        // Comes last, when nested records have been read and completed by their own calls.
        Complete(record);
    }

private:
    void ReadField(std::string_view, const Node& node, auto& value) const { Read(node, value); }
    // These two fields are written as the name of a powerup and stored as its type. The key isn't
    // passed on to Read, so this doesn't reach an int inside an optional.
    void ReadField(std::string_view key, const Node& node, int& value) const {
        if (key != "EntityType" && key != "ParentEntityId") return Json::Read(node, value);
        value = TypeNamed(Json::ReadText(node));
    }
    // Here only the ids of the named effects are kept, while the overload for StatusEffects takes
    // the effects themselves.
    void ReadField(std::string_view key, const Node& node, std::vector<int>& ids) const {
        if (key != "StatusEffects") return Json::Read(node, ids);
        for (const StatusEffectConfig& effect : EffectsNamed(node)) ids.push_back(effect.Id);
    }
    void ReadField(std::string_view, const Node& node, StatusEffects& list) const { list.Effects = EffectsNamed(node); }

    void Read(const Node& node, Fixed& value) const { value = NOX::FixedMath::Create(Json::ReadNew<double>(node)); }

    void Read(const Node& node, Vector2D& value) const {
        if (!node.is_array() || node.size() != 2) throw Mistake{"[x, y] was expected"};
        Read(node[0], value.X);
        Read(node[1], value.Y);
    }

    template <GameplayFlags Flags>
    void Read(const Node& node, Flags& flags) const {
        // Starts from None, so that no flag of a default survives. "A|B" sets both; the text
        // between bars is looked up as it stands, spaces included.
        flags = Flags::None;
        std::istringstream names(Json::ReadText(node));
        for (std::string name; std::getline(names, name, '|');) flags = flags | Json::ReadEnum<Flags>(name);
    }

    template <class T>
    void Read(const Node& node, std::optional<T>& value) const {
        // Emplaced before the read: even an empty object makes the setting present, with the
        // defaults of T.
        Read(node, value.emplace());
    }

    void Read(const Node& node, std::shared_ptr<const AimConfig>& value) const {
        // Filled while it can still be changed, then handed over as const.
        const auto aim = std::make_shared<AimConfig>();
        Read(node, *aim);
        value = aim;
    }

    template <class T>
    void Read(const Node& node, std::vector<T>& list) const {
        if (!node.is_array()) throw Mistake{"a list was expected"};
        // The size is taken before the element is added, so in a list that starts out empty the
        // step is the element's index.
        for (const Node& element : node) Within(ToText(list.size()), [&] { Read(element, list.emplace_back()); });
    }

    // The fallback for what no other overload fits better, such as plain numbers and text.
    template <class T>
    void Read(const Node& node, T& value) const {
        Json::Read(node, value);
    }

    // Keeps the order of the names; one that is listed twice gives two copies.
    std::vector<StatusEffectConfig> EffectsNamed(const Node& names) const {
        std::vector<StatusEffectConfig> effects;
        for (const std::string& name : Json::ReadNew<std::vector<std::string>>(names)) {
            if (!_effects.contains(name)) throw Mistake{Format("there is no effect {0} in {1}", name, authoredEffects)};
            effects.push_back(_effects.at(name));
        }
        return effects;
    }

    // Refers to the caller's map, which must outlive the reader.
    const EffectsByName& _effects;
};

void ReadEntries(AuthoredData& data, std::string_view file, auto readEntry) {
    const Node* entries = data.Read(file);
    if (!entries) throw JsonError(Format("{0}: the whole file: it is missing or no JSON", file));
    try {
        for (const auto& entry : entries->items()) Within(entry.key(), [&] { readEntry(entry.key(), entry.value()); });
    } catch (const Mistake& mistake) {
        throw JsonError(Format("{0}: {1}: {2}", file, mistake.path, mistake.problem));
    }
}

// How long it goes on working: its wait for a victim, or its longest effect that isn't for the whole race. Without a
// TargetConfig it holds on to one target, whose effect is renewed until the powerup ends.
int DurationOf(const PowerupConfig& powerup) {
    const auto& targeting = powerup.TargetConfig;
    const auto& life = powerup.PowerupLifeEntityConfig;
    // Three ways to wait for a victim: as a trap, by touching in each frame, or by following the
    // owner with a targeting time of 60 frames or more. A Delay of 30 and a Duration of 300 then
    // make 330 frames.
    const bool waits = powerup.Category == PowerupCategory::Trap || powerup.ApplyStatusEffectEachFrameConfig ||
                       (powerup.FollowOwnerEntityConfig && targeting && targeting->Duration >= 60);
    int frames = waits && targeting ? targeting->Delay + targeting->Duration : 0;
    for (const auto& [settingsName, effect] : HandedOutEffects(powerup)) {
        if (effect.CancelOn == GameplayEvents::None || effect.Type == Effect::SplatModifier) continue;
        const bool isRenewed = settingsName == "ApplyStatusEffectEachFrameConfig" && !targeting && life;
        // With a Lifetime of 300, a Delay of 10 and an effect of 60 frames, renewal adds 289 and
        // the whole lasts 349.
        const int renewedFor = isRenewed ? life->Lifetime - 1 - effect.Delay : 0;
        frames = std::max(frames, effect.Duration + renewedFor);
    }
    return frames;
}

// The figures that the screens show are taken from the settings, those of what it spawns included.
void AddAttributes(PowerupConfig& powerup, const OrderedMap<int, PowerupConfig>& all) {
    // Written attributes take precedence, and a spawned part gets none, since its figures count
    // for its parent.
    if (powerup.UpgradeAttributes || powerup.ParentEntityId > 0) return;
    int duration = 0, knockOut = 0;
    for (const auto& [type, part] : all) {
        // Only the powerup and its direct parts pass; parts of parts don't.
        if (type != powerup.Id && part.ParentEntityId != powerup.Id) continue;
        duration = std::max(duration, DurationOf(part));
        knockOut = std::max(knockOut, part.RespawnTime);
    }
    const std::pair<const char*, int> figures[] = {
        {"CUSTOMIZE/ATT_DURATION", duration},
        {"CUSTOMIZE/ATT_KNOCKOUT", knockOut},
        {"CUSTOMIZE/ATT_COOLDOWN", powerup.SpecialCooldownConfig ? powerup.SpecialCooldownConfig->Cooldown : 0}};
    // Emplaced even if no figure follows, which leaves an empty list.
    std::vector<UpgradeAttribute>& attributes = powerup.UpgradeAttributes.emplace().UpgradeAttributes;
    for (const auto& [term, frames] : figures) {
        if (frames <= 1) continue;  // a push is over at once
        UpgradeAttribute& attribute = attributes.emplace_back();
        attribute.Display = UpgradeAttribute::DisplayType::Seconds;
        // The value stays in frames, although it is to be displayed as seconds.
        attribute.Value.json = ToText(frames);
        attribute.Term = term;
    }
}

// A line for each record. Defaults are written too: the server's reader needn't share those of nested records.
std::string WriteById(const auto& records) {
    std::string text = "{";
    // The key is the record's Id, not that of the map, because effects are mapped by name. A text
    // longer than the opening brace means that a record precedes and a comma is due.
    for (const auto& [key, record] : records)
        text += Format("{0}\n  \"{1}\": {2}", text.size() > 1 ? "," : "", record.Id, WriteJson(record, Omit::Absent));
    return text + "\n}\n";
}

}  // namespace

std::array<GeneratedFile, 2> GeneratePowerupFiles(AuthoredData& data) {
    EffectsByName effects;
    // Made while the map is still empty; it sees the effects that are added below.
    const SourceReader reader(effects);
    ReadEntries(data, authoredEffects, [&](const std::string& name, const Node& node) {
        // Set before the read, so it serves as a default that the entry can replace.
        effects[name].DisplayName = name;
        reader.Read(node, effects[name]);
    });

    OrderedMap<int, PowerupConfig> powerups;
    ReadEntries(data, authoredPowerups, [&](const std::string& name, const Node& node) {
        PowerupConfig& powerup = powerups[TypeNamed(name)];
        // Id and name are set first, so that they are there when Complete runs at the end of the
        // read.
        powerup.Id = TypeNamed(name);
        powerup.name = name;
        reader.Read(node, powerup);
    });
    // Needs a loop of its own, since a powerup may stand before its parts in the file.
    for (auto& [type, powerup] : powerups) AddAttributes(powerup, powerups);

    return {{{std::string(powerupsFile), WriteById(powerups)}, {std::string(statusEffectsFile), WriteById(effects)}}};
}

}  // namespace Vantrell::Authoring
