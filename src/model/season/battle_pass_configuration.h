// All season passes that the client knows.
#pragma once

#include "model/config/config_file.h"

namespace Vantrell::Game {

class BattlePassConfiguration : public ConfigFile {};

}  // namespace Vantrell::Game
