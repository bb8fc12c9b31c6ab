// What the player's party can offer somebody. Every button that invites says so before the tap, and works for
// PartyOffer::Invite alone. Who is offline can be invited too, since a server may reach their device.
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "foundation/event.h"

namespace Vantrell::Game {

enum class PartyOffer { Invite, IsUnderWay, IsSent, IsMember, IsFull };

// Of a friend, or a member of the player's clan.
PartyOffer GetPartyOffer(std::string_view playerId);
bool IsOnline(std::string_view playerId);

std::string_view ToLocalizationTerm(PartyOffer offer);  // what the button says
std::vector<Subscription> FollowPartyOffers(const std::function<void()>& onChange);

}  // namespace Vantrell::Game
