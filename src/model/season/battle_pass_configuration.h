// All season passes that the client knows: one for each file, shipped or downloaded, and each time that one of them
// returns. An experiment may give them other quest days. For the main thread only.
#pragma once

#include "model/config/config_file.h"
#include "model/season/battle_pass.h"

namespace Vantrell::Game {

class ConfigSource;

class BattlePassConfiguration : public ConfigFile {
public:
    static constexpr std::string_view Path = "Dynamic/BattlePass";

    explicit BattlePassConfiguration(const ConfigSource& source);  // throws for a broken file, and an id in two files

    // Null when there is none.
    const BattlePass* GetBattlePass(int battlePassId) const;
    const BattlePass* GetActiveBattlePass(int64_t now) const;  // in Unix milliseconds; of several, the first

private:
    // By id. Those that return are added when they are asked for.
    mutable OrderedMap<int, BattlePass> _battlePassModels;
    std::vector<const BattlePass*> _returning;
};

}  // namespace Vantrell::Game
