// Who is friends with whom, and who is online. Each change tells everybody whose client has to know.
#pragma once

#include "foundation/time/clock.h"
#include "standin/backend/state/world.h"

namespace Vantrell::Game::Backend {

inline int64_t ThisHour() { return UnixNow() / 3'600'000; }
PlayerOnlineState PresenceOf(const World& world, const Player& player);  // a resident's changes with the hour
void AnnouncePresence(World& world, const Player& player);               // to friends and clan
void TellWhoIsOnline(World& world, const Player& player);                // of those
void AnnounceCard(World& world, const Player& player);                   // to friends: a new name, icon or clan

Friend AsFriend(const World& world, const Player& player);

// These throw a Refusal.
void AskForFriendship(World& world, Player& from, Player& to);  // two who ask each other are friends
void Befriend(World& world, Player& a, Player& b);

void EndFriendship(World& world, Player& a, Player& b);

}  // namespace Vantrell::Game::Backend
