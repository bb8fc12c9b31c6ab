// Holds what the reward screen has shown against what the server has given since the program's start: each thing once,
// in its number. Left aside is what another screen counts up or celebrates by itself.
//   Journey game;
//   const RevealCheck reveals(game);
//   ...
//   reveals.CompareWithWhatCame();  // on a screen where nothing keeps the reward screen from opening
#pragma once

#include "app/online/social_server_module.h"
#include "journeys/journey.h"
#include "ui/rewards/item_reward.h"

namespace Vantrell::Game {

class RevealCheck {
public:
    explicit RevealCheck(Journey& game) : _game(game) {}

    // Once the player has seen all that is still to be revealed. Tells how many kinds of things there were, and begins
    // anew.
    int CompareWithWhatCame() const;

private:
    void Watch() const;  // in each frame, and for what a dying server has answered since
    void Count(const UnpackOperation& seen) const;

    Journey& _game;
    const Subscription _frames = SocialServerModule::OnUpdated.Subscribe([this] { Watch(); });
    const Subscription _deaths = _game.OnServerDies.Subscribe([this] { Watch(); });
    const Subscription _cards = ItemReward::OnSeen.Subscribe([this](const UnpackOperation& seen) { Count(seen); });
};

}  // namespace Vantrell::Game
