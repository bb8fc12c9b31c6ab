// The rewards of a season pass. Claims are recorded exactly as the client records them, odd as that is in places.
#pragma once

#include <vector>

#include "economy/chests.h"
#include "model/messages/rewards.h"
#include "model/season/battle_pass_state.h"

namespace Vantrell::Game::Economy {

bool HasUnlockedPass(const Account& account);
const BattlePass& PassWithId(int passId);  // refuses one that is unknown or still to come

Haul ClaimPassReward(Account& account, const ClaimBattlePassRewardRequest& claim, const Rules& rules);
Haul ClaimAllPassRewards(Account& account, int passId, const Rules& rules);

std::vector<BattlePassProgressionContainer> PassProgressions(const Account& account);

}  // namespace Vantrell::Game::Economy
