// Opens a screen of a higher room with arguments. The screen reads the record when it is created; it stays until the
// screen is opened again. The records that this room needs are here, those of widgets in screen_arguments.h.
//   OpenScreen(ShopArguments{ShopScrollTarget::Gems});
//   const ShopScrollTarget target = ArgumentsOf<ShopArguments>().ScrollTarget;
#pragma once

#include <array>

#include "app/screens/scene_manager.h"
#include "platform/frame/world_state.h"

namespace Vantrell::Game {

enum class SocialCategory : int { None, Friends, Inbox };
constexpr auto DeclaredNames(SocialCategory) {
    using enum SocialCategory;
    return std::array{std::pair{None, "None"}, std::pair{Friends, "Friends"}, std::pair{Inbox, "Inbox"}};
}

struct SocialArguments {
    static constexpr Scene Screen = Scene::Friends;
    SocialCategory Category = SocialCategory::None;  // the tab to open
};

enum class ShopScrollTarget : int { None, DailyDeal, Accessories, Skins, Gems, PawTokenDoubler, Offers, Coins };
constexpr auto DeclaredNames(ShopScrollTarget) {
    using enum ShopScrollTarget;
    return std::array{
        std::pair{None, "None"},     std::pair{DailyDeal, "DailyDeal"}, std::pair{Accessories, "Accessories"},
        std::pair{Skins, "Skins"},   std::pair{Gems, "Gems"},           std::pair{PawTokenDoubler, "PawTokenDoubler"},
        std::pair{Offers, "Offers"}, std::pair{Coins, "Coins"}};
}

struct ShopArguments {
    static constexpr Scene Screen = Scene::Shop;
    ShopScrollTarget ScrollTarget = ShopScrollTarget::None;
};

struct ScheduledDeletionArguments {
    static constexpr Scene Screen = Scene::ScheduledDeletion;
    int64_t SecondsRemaining = 0;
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
