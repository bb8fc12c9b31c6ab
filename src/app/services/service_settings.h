// What the outside services know the game by: assets/services/settings.json.
#pragma once

#include <string>
#include <vector>

#include "platform/objects/asset.h"

namespace Vantrell::Game {

class ServiceSettings final : public Asset {
public:
    static const ObjectType<ServiceSettings> Type;
    static const ServiceSettings& Get() { return *Ref(FindAsset<ServiceSettings>("Services/Settings")); }

    std::string InviteAddress, LinkDomain, BundleId, StoreId;
    std::string AdAppKey;
    std::vector<std::string> AdChildDirectedKeys;  // one for each network of advertisers
};

}  // namespace Vantrell::Game
