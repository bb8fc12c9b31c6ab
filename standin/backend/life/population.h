// New accounts, and the residents: ordinary accounts without a token, with which a new world begins. Search, profiles,
// boards and clan pages need no word about them.
#pragma once

#include <string>
#include <vector>

#include "standin/backend/state/world.h"

namespace Vantrell::Game::Backend {

void Populate(World& world);                   // with those who aren't there yet
void PlayResidentsDay(World& world, int day);  // they win trophies and medals
// All that they have won by then in the Elites' week. It grows with the hours in which the track is open.
void RaceResidentsInElites(World& world, int64_t now);

Player& OpenAccount(World& world, const std::string& name);
void Welcome(World& world, Player& newcomer);  // with a gift
// Two residents who would like to be friends.
std::vector<std::string> DrawStrangers(const World& world, const Player& newcomer);

}  // namespace Vantrell::Game::Backend
