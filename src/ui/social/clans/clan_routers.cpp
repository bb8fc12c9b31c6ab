#include "ui/social/clans/clan_routers.h"

#include "model/social/clans.h"
#include "model/storage.h"

namespace Vantrell::Game {

std::vector<ClanMember> CopyOwnClanMembers() {
    std::vector<ClanMember> members;
    for (const auto& member : Storage::Clan->ClanMembers) members.push_back(*member);
    return members;
}

}  // namespace Vantrell::Game
