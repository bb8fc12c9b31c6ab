// The quests of each season, by the name of its file.
#pragma once

#include <string>
#include <vector>

#include "foundation/collections/ordered_map.h"
#include "model/config/config_file.h"
#include "model/season/quests.h"

namespace Vantrell::Game {

class QuestsConfiguration : public ConfigFile {
public:
    OrderedMap<std::string, std::vector<std::vector<Qelm::QuestDefinition>>> BattlePass;

    static constexpr auto Fields() { return FieldList(Field<&QuestsConfiguration::BattlePass>()); }
};

}  // namespace Vantrell::Game
