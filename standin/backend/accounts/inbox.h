// Messages from the game to a player, and the rewards for invitations that come in them.
#pragma once

#include <string_view>

#include "model/messages/friends.h"
#include "standin/backend/state/world.h"

namespace Vantrell::Game::Backend {

// Its texts are the terms DIRECT_MESSAGES/TOPIC_SUBJECT, _BODY and _HIGHLIGHT.
void SendMessage(World& world, Player& to, std::string_view topic, ItemCounts reward,
                 std::optional<DirectMessageAction> action = {});

// Sends what is newly due, and tells how all steps stand.
GetReferralStatusResponse SettleReferrals(World& world, Player& player);

}  // namespace Vantrell::Game::Backend
