// What a player has earned by levels or by waiting, and only has to fetch. A clock that was ahead for a while costs
// nothing: what was fetched on a day that is still to come counts as not fetched.
#pragma once

#include <string_view>
#include <vector>

#include "economy/chests.h"
#include "model/messages/rewards.h"

namespace Vantrell::Game::Economy {

Haul ClaimRoadStep(Account& account, std::string_view stepId, const Rules& rules);

// The gem bank fills while the player is away, and a video empties it.
DailyGemBankState GemBank(const Account& account);
DailyRewards VideosLeft(const Account& account);
ItemCounts ClaimGemBank(Account& account);

// Races pay paw tokens out of a buffer that fills with time. Tells when it does so next.
int64_t RefillPawTokens(Account& account);

std::vector<MapPool> MapPools(const Account& account, const Rules& rules);
// Tells the paw tokens. The client adds them to the pass that it has named, so there are none unless that is active.
int ClaimNewMaps(Account& account, Qelm::GameMode mode, int passId, const Rules& rules);

int ClaimElitesTickets(Account& account);  // with those of the windows that were missed; tells how many

}  // namespace Vantrell::Game::Economy
