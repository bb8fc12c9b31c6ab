// What widgets hand to the screens that they open, which lie in rooms above them.
#pragma once

#include <functional>
#include <string>

#include "app/screens/open_screen.h"

namespace Vantrell::Game {

struct RankUpArguments {
    static constexpr Scene Screen = Scene::RankUp;
    int OldRank = 0, NewRank = 0;
    bool IsTeamRankUp = false;
    bool ReachedEliteForFirstTime = false;
    std::string AnimalName, DuoPartnerName;
};

struct AnimalDetailsArguments {
    static constexpr Scene Screen = Scene::AnimalDetails;
    int AnimalInFocus = 0;
    bool OpenAdvancedStats = false;
};

struct PlayerProfileArguments {
    static constexpr Scene Screen = Scene::PlayerProfile;
    std::string PlayerId;
    bool OpenedFromLeaderboards = false;
    std::function<void()> DefaultBackAction;
};

}  // namespace Vantrell::Game
