// What the main menu's big button starts: the search, bent by what a tester has switched on (DevSettings).
#pragma once

#include <vector>

#include "model/match/match.h"
#include "platform/objects/asset.h"

namespace Vantrell::Game {

void PlaySolo();
void PlayParty();  // for its leader

// The race servers that a tester can force, by DevSettings::ServerId. The first stands for a race without any.
class DeveloperServers final : public Asset {
public:
    static const ObjectType<DeveloperServers> Type;
    static const DeveloperServers& Instance();

    std::vector<GameServer> serverAddresses;
};

}  // namespace Vantrell::Game
