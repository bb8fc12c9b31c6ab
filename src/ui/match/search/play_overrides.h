// What the main menu's big button starts: the search, bent by what a tester has switched on (DevSettings).
// The switches outlast the program, so they count only while it runs for a tester.
#pragma once

#include <string>
#include <vector>

#include "foundation/format.h"
#include "model/match/match.h"
#include "platform/objects/asset.h"

namespace Vantrell::Game {

void PlaySolo();
void PlayParty();  // for its leader

struct ServerAddress : GameServer {
    std::string ToString() const { return Address.empty() ? Name : Format("{0}: {1}:{2}", Name, Address, Port); }

    std::string Name;
    static constexpr auto Fields() { return FieldList(Field("name", &ServerAddress::Name), GameServer::Fields()); }
};

// The race servers that a tester can force, by DevSettings::ServerId. The first stands for a race without any.
class DeveloperServers final : public Asset {
public:
    static const ObjectType<DeveloperServers> Type;
    static const DeveloperServers& Instance();

    std::vector<ServerAddress> serverAddresses;
};

}  // namespace Vantrell::Game
