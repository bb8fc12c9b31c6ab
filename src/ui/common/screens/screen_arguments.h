// What widgets hand to the screens that they open, which lie in rooms above them. The screen reads the record when it
// is created; it stays until the screen is opened again.
//   OpenScreen(PlayerProfileArguments{.PlayerId = id});
//   const std::string& id = ArgumentsOf<PlayerProfileArguments>().PlayerId;
#pragma once

#include <array>
#include <functional>
#include <string>

#include "app/screens/scene_manager.h"
#include "platform/frame/world_state.h"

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

enum class SocialCategory : int { None, Friends, Inbox };
constexpr auto DeclaredNames(SocialCategory) {
    using enum SocialCategory;
    return std::array{std::pair{None, "None"}, std::pair{Friends, "Friends"}, std::pair{Inbox, "Inbox"}};
}

struct SocialArguments {
    static constexpr Scene Screen = Scene::Friends;
    SocialCategory Category = SocialCategory::None;  // the tab to open
};

template <class Arguments>
const Arguments& ArgumentsOf() {
    return InWorld<Arguments>();
}

template <class Arguments>
bool OpenScreen(Arguments arguments, LoadMode mode = LoadMode::Additive) {
    InWorld<Arguments>() = std::move(arguments);
    return SceneManager::Load(Arguments::Screen, mode);
}

}  // namespace Vantrell::Game
