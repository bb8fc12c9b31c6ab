// What a player earns over time: the season pass and its quests, the reward road, each day's gems and paw tokens, new
// maps.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "model/account/progression.h"
#include "model/messages/message.h"
#include "model/messages/purchases.h"
#include "model/season/map_pool_status.h"
#include "model/season/quests.h"
#include "model/social/friends_state.h"

namespace Vantrell::Game {

// Points at one reward by pass, slot and track. Slot 3 of the premium track in pass 12 goes out
// with "a" as 12, "b" as 3 and "c" as true, next to the product in "d".
struct ClaimBattlePassRewardRequest {
    static constexpr auto RequestType = RequestTypes::Normal::ClaimBattlePassReward;
    int BattlePassId = 0;
    int SlotToClaim = 0;
    bool IsPremium = false;
    int RewardProductId = 0;
    static constexpr auto Fields() {
        return FieldList(Field("a", &ClaimBattlePassRewardRequest::BattlePassId),
                         Field("b", &ClaimBattlePassRewardRequest::SlotToClaim),
                         Field("c", &ClaimBattlePassRewardRequest::IsPremium),
                         Field("d", &ClaimBattlePassRewardRequest::RewardProductId));
    }
};
struct ClaimBattlePassRewardResponse {
    ItemCounts RewardMap;
    std::vector<UnpackOperation> UnpackOperations;  // any means that the tier's reward was a chest
    static constexpr auto Fields() {
        return FieldList(Field("a", &ClaimBattlePassRewardResponse::RewardMap),
                         Field("b", &ClaimBattlePassRewardResponse::UnpackOperations));
    }
};

// Sends no slots, only the pass, so the device learns what was claimed from the answer alone.
struct ClaimAllBattlePassRewardsRequest {
    static constexpr auto RequestType = RequestTypes::Normal::ClaimAllBattlePassRewards;
    int BattlePassId = 0;
    static constexpr auto Fields() { return FieldList(Field("a", &ClaimAllBattlePassRewardsRequest::BattlePassId)); }
};
// Has the keys of the single claim's answer, but nothing in it says which slot an operation came
// from; UnpackedProductId is all there is to go by.
struct ClaimAllBattlePassRewardsResponse {
    ItemCounts RewardMap;
    std::vector<UnpackOperation> UnpackOperations;
    static constexpr auto Fields() {
        return FieldList(Field("a", &ClaimAllBattlePassRewardsResponse::RewardMap),
                         Field("b", &ClaimAllBattlePassRewardsResponse::UnpackOperations));
    }
};

struct GetBattlePassQuestsRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetBattlePassQuests;
    int BattlePassId = 0;
    static constexpr auto Fields() {
        // The id goes under its full name here, while both claims above send it as "a". Keys
        // belong to each record separately and can't be carried over.
        return FieldList(Field("battlePassId", &GetBattlePassQuestsRequest::BattlePassId));
    }
};
struct GetBattlePassQuestsResponse {
    // The position is the day, so entries that are absent must keep their place. With three
    // entries of which the second is absent, the third is at index 2; filtering out the gap would
    // move it to index 1, a day too early.
    std::vector<std::optional<Qelm::BpQuestEntry>> QuestEntries;  // by day; absent where it isn't open yet
    static constexpr auto Fields() { return FieldList(Field("a", &GetBattlePassQuestsResponse::QuestEntries)); }
};

// The reward road

struct GetRunnersRoadStatusRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetRunnersRoadStatus;
};
// The claimed ids are strings of the same kind as the Id that a claim sends, so a step can be
// looked up here before it is claimed.
struct GetRunnersRoadStatusResponse {
    std::vector<std::string> CurrentlyClaimedRunnerRoadIds;
    std::vector<RunnersRoadFriendStatus> FriendStatuses;
    int BestTrophyCount = 0;
    static constexpr auto Fields() {
        return FieldList(Field("a", &GetRunnersRoadStatusResponse::CurrentlyClaimedRunnerRoadIds),
                         Field("b", &GetRunnersRoadStatusResponse::FriendStatuses),
                         Field("c", &GetRunnersRoadStatusResponse::BestTrophyCount));
    }
};

struct ClaimRunnersRoadRewardRequest {
    static constexpr auto RequestType = RequestTypes::Normal::ClaimRunnersRoadReward;
    std::string Id;  // of the step
    static constexpr auto Fields() { return FieldList(Field("a", &ClaimRunnersRoadRewardRequest::Id)); }
};
struct ClaimRunnersRoadRewardResponse {
    ItemCounts Reward;
    // The same list as in GetRunnersRoadStatusResponse, but under "b", since "a" is the reward
    // here.
    std::vector<std::string> CurrentlyClaimedRunnerRoadIds;
    static constexpr auto Fields() {
        return FieldList(Field("a", &ClaimRunnersRoadRewardResponse::Reward),
                         Field("b", &ClaimRunnersRoadRewardResponse::CurrentlyClaimedRunnerRoadIds));
    }
};

// Each day

struct ClaimDailyRewardRequest {
    static constexpr auto RequestType = RequestTypes::Normal::ClaimDailyReward;
    // The braces fill the first member that isn't static, which is Type. A new member placed
    // before it would take the value instead.
    static ClaimDailyRewardRequest CreateClaimGemVideo() { return {RewardType::GemVideo}; }
    static ClaimDailyRewardRequest CreateClaimReward(RewardType type);  // an unknown one is logged, and is Invalid
    // CreateClaimReward relies on this default: its empty braces yield a request that names no
    // reward, and not a claim for some real one.
    RewardType Type = RewardType::Invalid;
    static constexpr auto Fields() { return FieldList(Field("rewardType", &ClaimDailyRewardRequest::Type)); }
};
struct ClaimDailyRewardResponse {
    ItemCounts RewardMap;
    // Not optional, unlike the member of the same key in UpdateDailyGemBankLoginResponse, so there
    // is no empty state to test for here.
    DailyRewards RewardsRemaining;
    static constexpr auto Fields() {
        return FieldList(Field("rewards", &ClaimDailyRewardResponse::RewardMap),
                         Field("rewardsRemaining", &ClaimDailyRewardResponse::RewardsRemaining));
    }
};

struct UpdateDailyGemBankLoginRequest {
    static constexpr auto RequestType = RequestTypes::Normal::UpdateDailyGemBankLogin;
};
struct UpdateDailyGemBankLoginResponse {
    // What is absent stays as it was.
    std::optional<DailyGemBankState> Bank;
    // Each of the two is to be checked by itself, since one may be present without the other.
    std::optional<DailyRewards> RewardsRemaining;
    static constexpr auto Fields() {
        return FieldList(Field("bank", &UpdateDailyGemBankLoginResponse::Bank),
                         Field("rewardsRemaining", &UpdateDailyGemBankLoginResponse::RewardsRemaining));
    }
};

struct RefreshPawTokenBufferRequest {
    static constexpr auto RequestType = RequestTypes::Normal::RefreshPawTokenBuffer;
};
struct RefreshPawTokenBufferResponse {
    int NewBuffer = 0;
    // Needs 64 bits: present-day values are around 1.7 trillion, while a 32-bit int ends at
    // 2,147,483,647. It is a point in time and not a duration, so the wait is this minus the
    // current time in the same unit.
    int64_t NewTimerMillis = 0;  // the next refill, in Unix milliseconds
    static constexpr auto Fields() {
        return FieldList(Field("a", &RefreshPawTokenBufferResponse::NewBuffer),
                         Field("b", &RefreshPawTokenBufferResponse::NewTimerMillis));
    }
};

struct RefreshNewMapsRequest {
    static constexpr auto RequestType = RequestTypes::Normal::RefreshNewMaps;
};
struct RefreshNewMapsResponse {
    std::vector<MapPool> Status;
    static constexpr auto Fields() { return FieldList(Field("a", &RefreshNewMapsResponse::Status)); }
};

struct ClaimNewMapsRequest {
    static constexpr auto RequestType = RequestTypes::Normal::ClaimNewMaps;
    // The type is written with its namespace because the member takes the same name. The default
    // is a real mode, so a claim that leaves it unset is a claim for QuickPlay, and not an invalid
    // one as with ClaimDailyRewardRequest.
    Qelm::GameMode GameMode = Qelm::GameMode::QuickPlay;
    int BattlePassId = 0;
    static constexpr auto Fields() {
        return FieldList(Field("a", &ClaimNewMapsRequest::GameMode), Field("b", &ClaimNewMapsRequest::BattlePassId));
    }
};
// Repeats the mode, so the answer can be handled without its request. It brings the state of the
// pools along as well, in the same form as RefreshNewMapsResponse.
struct ClaimNewMapsResponse {
    Qelm::GameMode ModeClaimed = Qelm::GameMode::QuickPlay;
    // Means nothing without RewardCurrencyId, which comes separately under "d"; the two have to be
    // read together.
    int RewardAmount = 0;
    std::vector<MapPool> NewMapPoolStatusAfterClaim;
    int RewardCurrencyId = 0;
    static constexpr auto Fields() {
        return FieldList(Field("a", &ClaimNewMapsResponse::ModeClaimed),
                         Field("b", &ClaimNewMapsResponse::RewardAmount),
                         Field("c", &ClaimNewMapsResponse::NewMapPoolStatusAfterClaim),
                         Field("d", &ClaimNewMapsResponse::RewardCurrencyId));
    }
};

// For having played another of our games.
struct ClaimCrossPromotionRequest {
    static constexpr auto RequestType = RequestTypes::Normal::ClaimOxaCrossPromo;
};
struct ClaimCrossPromotionResponse {
    // The struct only lends the enum a scope: the value is written ErrorCodes::NotEligible, yet
    // still compares with an int without a cast, which an enum class wouldn't allow.
    struct ErrorCodes {
        enum : int { NotEligible = 4 };
    };
    int Prestige = 0;
    int MasterLevel = 0;
    static constexpr auto Fields() {
        return FieldList(Field("a", &ClaimCrossPromotionResponse::Prestige),
                         Field("b", &ClaimCrossPromotionResponse::MasterLevel));
    }
};

}  // namespace Vantrell::Game
