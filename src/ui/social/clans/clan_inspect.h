// The page of any clan, over the screen that opened it: its details, its members, and the way to join it.
#pragma once

#include <string>

#include "app/screens/open_screen.h"
#include "ui/social/clans/clan_routers.h"

namespace Vantrell::Game {

struct ClanInspectArguments {
    static constexpr Scene Screen = Scene::Inspect_Clan;
    std::string ClanToInspect;
};

class ClanInspect final : public BaseScene {
public:
    static void Load(std::string clanId) { OpenScreen(ClanInspectArguments{std::move(clanId)}); }
};

}  // namespace Vantrell::Game
