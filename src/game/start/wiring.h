// Joins the rooms into one game for as long as it lives: each fills in what the lower ones ask of it.
// Make it after the world, then Start.
#pragma once

#include "app/services/services_for_model.h"
#include "ui/account/house_video.h"

namespace Vantrell::Game {

class Wiring {
public:
    explicit Wiring(Hooks& hooks);

    void Start();  // opens the first screen

private:
    ServicesForModel _services;
    HouseVideos _videos;
    Subscription _rankingResets;
    std::vector<Subscription> _rewards;
    Subscription _topOffs;
};

}  // namespace Vantrell::Game
