// The quests of a season pass. Its quest days take the entries of all pools in their order, and one objective of a day
// is enough to complete it.
#pragma once

#include <optional>
#include <vector>

#include "economy/account.h"
#include "economy/race_outcome.h"
#include "model/season/battle_pass.h"
#include "model/season/quests.h"
#include "protocol/GameNetworking.pb.h"

namespace Vantrell::Game::Economy {

// By quest day; nothing for those that aren't open yet.
std::vector<std::optional<Qelm::BpQuestEntry>> Quests(const Account& account, const BattlePass& pass);

struct RaceGains {
    int Trophies = 0, Medals = 0;
    int MedalsHeld = 0;
};

// After the race has been paid. Adds the patches to its statistics, and tells how many days it has completed.
int AdvanceQuests(Account& account, const BattlePass& pass, const RaceOutcome& race, const RaceGains& gains,
                  Qelm::Network::GameServer::PostGamePlayerStatsMessage& stats);

}  // namespace Vantrell::Game::Economy
