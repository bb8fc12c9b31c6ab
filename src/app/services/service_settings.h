// What the outside services know the game by, and the addresses of its pages on the web: assets/services/settings.json.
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
    std::string PrivacyUrl, TermsUrl, HelpUrl, SupportUrl;
};

}  // namespace Vantrell::Game
