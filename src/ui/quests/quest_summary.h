// After a race: the quest days that it has advanced, and behind them those that are nearest to their goal.
#pragma once

#include <vector>

#include "protocol/GameNetworking.pb.h"
#include "ui/quests/quest_card.h"

namespace Vantrell::Game {

struct QuestSummaryCard {
    int Day = 0;  // its index among the pass's quests
    QuestGains Gains;

    bool operator==(const QuestSummaryCard&) const = default;
};

// Completed days come first. What the server says of days or objectives that the player doesn't have is passed over.
std::vector<QuestSummaryCard> SummarizeQuests(const std::vector<BattlePassState::QuestDay>& days,
                                              const Qelm::Network::GameServer::PostGamePlayerStatsMessage& race,
                                              int minimum);

}  // namespace Vantrell::Game
