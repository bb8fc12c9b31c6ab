// Where an answer opens or feeds a screen of a higher room. The model has changed by the time one of these is raised.
// Who opens a screen follows its event from the start of the game; an open screen follows those that refresh it.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/event.h"
#include "model/messages/authentication.h"
#include "model/messages/leagues.h"
#include "model/messages/purchases.h"

namespace Vantrell::Game {

// What the end of a league's cycle took away, and the paw tokens that make up for it.
struct RankingResetData {
    int NewLegendaryTrophies = 0;
    int NewLegendaryMedals = 0;
    OrderedMap<int, int> ResetTrophiesAnimals;  // the new legendary trophies, by animal
    std::vector<DuosResetCompensation> DuosResetTeams;
    int TrophyCompensation = 0;
    int MedalCompensation = 0;
    int64_t TimeUntilNextCycle = 0;  // in seconds
};

struct AnswerEvents {
    // For the reward screen: what was opened, one after the other, and whether a summary follows.
    static inline Event<const std::vector<UnpackOperation>&, bool> OnRewards;
    // Its answer has come, and a reward screen that was opened ahead for it has nothing to wait for.
    static inline Event<const Request&> OnNothingToReveal;
    // It got lost, and a login has told since that the server hasn't carried it out. Whoever is still owed it asks
    // again.
    static inline Event<const Request&> OnNeverCarriedOut;

    static inline Event<const RankingResetData&> OnRankingReset;
    static inline Event<> OnRunnersRoadRewardClaimed;  // for the introduction's prompts

    static inline Event<> OnOffersReplaced;
    static inline Event<> OnClanDetailsChanged;
    static inline Event<> OnClanMembersChanged;
};

// Purchases and logins. An open screen that shows what the player owns shows it anew.
inline bool MayChangeBelongings(const Response& answer) {
    return answer.As<PurchaseItemResponse>() || answer.As<AuthenticationResponse>();
}

}  // namespace Vantrell::Game
