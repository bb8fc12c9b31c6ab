// Pays a race into an account, and writes the statistics that tell the client about it.
// Ranks never fall. Chests that come with one stay shut: the client opens them later.
#pragma once

#include "economy/account.h"
#include "economy/race_outcome.h"
#include "economy/rules.h"
#include "protocol/GameNetworking.pb.h"

namespace Vantrell::Game::Economy {

using PlayerStats = Qelm::Network::GameServer::PostGamePlayerStatsMessage;
using TeamStats = Qelm::Network::GameServer::PostGameTeamStatsMessage;

// Once for both, before either of them is settled.
TeamStats SettleTeam(TeamStanding& team, const RaceOutcome& race);
PlayerStats SettleRace(Account& account, const RaceOutcome& race, const Rules& rules, const TeamStats* team = nullptr);

// For who leaves before the finish.
void ForfeitRace(Account& account, Qelm::GameMode mode, int animalId);
void ForfeitRace(TeamStanding& team);  // when both have

}  // namespace Vantrell::Game::Economy
