// Coming and going in a clan, and what its members see of it. Every change is an event in its feed, from which their
// clients follow it.
#pragma once

#include <string>
#include <vector>

#include "standin/backend/state/world.h"

namespace Vantrell::Game::Backend {

Clan& FoundClan(World& world, Player& founder, const std::string& name, const Emblem& emblem);
JoinClanSync JoinClan(World& world, Clan& clan, Player& player);
// A leader is followed by the next in rank; the last member takes the clan along.
void LeaveClan(World& world, Player& player);
void KickFromClan(World& world, Clan& clan, Player& member, const Player& by);
void AnnounceMembers(World& world, const Player& player);  // to the player's clan: a new name or picture
void ChangeRank(World& world, Clan& clan, const Player& member, ClanRank rank);

void RecordEvent(World& world, Clan& clan, ClanEventType type, std::vector<ForeignName> arguments);
void RecordChat(World& world, Clan& clan, const Player& from, std::string text);

int RatingOf(const World& world, const Clan& clan);
std::vector<ClanMember> MembersOf(const World& world, const Clan& clan);  // the best first
ClanDetails DetailsOf(const World& world, const Clan& clan);
std::vector<ClanInviteDetails> InvitationsOf(const World& world, const Player& player);

}  // namespace Vantrell::Game::Backend
