/*
 * Keeps the serialized answers to requests that gave a player something, so that a login can
 * repeat them. IsWorthKeeping picks them by type, KeepAnswer appends them under their sequence
 * number and device, and RepeatAnswers prunes and returns them by the same two marks.
 */
#include "standin/backend/accounts/kept_answers.h"

#include "model/messages/friends.h"
#include "model/messages/rewards.h"

namespace Vantrell::Game::Backend {

namespace {

template <class... Records>
bool IsOneOf(const Response& answer) {
    return (answer.As<Records>() || ...);
}

}  // namespace

bool IsWorthKeeping(const Response& answer) {
    return answer.Success() && answer.SequenceNumber > 0 &&
           IsOneOf<PurchaseItemResponse, ApplyProductResponse, LevelUpAnimalResponse, ClaimBattlePassRewardResponse,
                   ClaimAllBattlePassRewardsResponse, ClaimRunnersRoadRewardResponse, ClaimDirectMessageResponse,
                   ClaimDailyRewardResponse>(answer);
}

void KeepAnswer(Player& player, const Response& answer) {
    constexpr size_t mostKept = 20;  // more than a client ever waits for at once
    player.KeptAnswers.push_back({answer.SequenceNumber, player.Keys.Device, {answer.Serialize()}});
    // The front is the oldest. The limit is for the account, so all its devices share the 20
    // places.
    if (player.KeptAnswers.size() > mostKept) player.KeptAnswers.erase(player.KeptAnswers.begin());
}

std::vector<RawJson> RepeatAnswers(Player& player, const std::vector<int>& numbers) {
    const auto isItsOwn = [&](const KeptAnswer& one) { return one.Device == player.Keys.Device; };
    // Asked for 7 while this device has 5 and 7 and another has 6, it drops 5, returns 7 and
    // leaves 6. What is returned also stays, in case this login gets lost too.
    std::erase_if(player.KeptAnswers,
                  [&](const KeptAnswer& one) { return isItsOwn(one) && std::ranges::count(numbers, one.Number) == 0; });
    std::vector<RawJson> answers;
    for (const KeptAnswer& one : player.KeptAnswers) {
        if (isItsOwn(one)) answers.push_back(one.Answer);
    }
    return answers;
}

}  // namespace Vantrell::Game::Backend
