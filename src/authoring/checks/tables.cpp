// The files of Config/Settings. The game passes over a field that it doesn't know, so a misspelt one is found only
// here.
#include "authoring/checks/data_check.h"
#include "model/config/application_config.h"
#include "model/config/logger_config.h"
#include "model/config/network_config.h"
#include "model/tables/animal_effects.h"
#include "model/tables/animal_stats.h"
#include "model/tables/badge_templates.h"
#include "model/tables/powerup_categorization.h"
#include "model/tables/scene_animation.h"
#include "widgets/sprites/quest_icons.h"

namespace Vantrell::Authoring {

namespace {

// One instance is made for each record type. They share one signature, which lets them stand side
// by side in the array below. The record type must provide File().
template <class Record>
void CheckTable(AuthoredData& data) {
    const std::string file = Record::File();
    const Json::Node* written = data.Read(file);
    if (!written) return data.Report(file, "the whole file", "is missing or no JSON");
    JsonMistakes mistakes;
    // The record itself is thrown away; reading it serves only to gather the mistakes, which are
    // then reported one by one, so a single run shows all that were found in the file.
    mistakes.ReadWithin("", [&] { Json::ReadNew<Record>(*written); });
    for (const auto& [field, problem] : mistakes.Found) data.Report(file, field, problem);
}

using namespace Game;

// A new table is checked once its record type is added here. Problems are reported in this order.
constexpr DataCheck tables[] = {
    CheckTable<AnimalEffectsConfig>,    CheckTable<ApplicationConfig>,     CheckTable<FloatingTextPrefabConfig>,
    CheckTable<GlobalAnimalStatConfig>, CheckTable<LoggerConfig>,          CheckTable<NetworkConfig>,
    CheckTable<NotificationPrefabs>,    CheckTable<PowerupCategorization>, CheckTable<QuestIconsConfig>,
    CheckTable<SceneAnimationConfig>};

}  // namespace

void CheckTables(AuthoredData& data) {
    for (const DataCheck check : tables) check(data);
}

}  // namespace Vantrell::Authoring
