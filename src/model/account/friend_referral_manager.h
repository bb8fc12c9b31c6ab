// Friends whom the player has invited, and the rewards for them.
#pragma once

namespace Vantrell::Game {

class FriendReferralManager {};

}  // namespace Vantrell::Game
