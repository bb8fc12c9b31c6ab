/*
 * Puts messages into a player's stored inbox and pays the rewards for invitations through them.
 * SettleReferrals counts the guests, compares each configured step with the ids already paid, and
 * turns every newly reached step into one SendMessage call. The paid ids are kept in the player's
 * Referrals, so settling can run at each login without paying a step twice.
 */
#include "standin/backend/accounts/inbox.h"

#include "foundation/time/clock.h"
#include "model/config/config.h"

namespace Vantrell::Game::Backend {

void SendMessage(World& world, Player& to, std::string_view topic, ItemCounts reward,
                 std::optional<DirectMessageAction> action) {
    if (to.IsResident) return;
    const auto term = [&](std::string_view part) { return Format("DIRECT_MESSAGES/{0}_{1}", topic, part); };
    // New messages go to the front, so the list runs from newest to oldest.
    to.Inbox.insert(to.Inbox.begin(), {NewObjectId(), false, UnixNow(), term("SUBJECT"), term("BODY"),
                                       term("HIGHLIGHT"), std::move(reward), false, std::move(action)});
    // Past 100, all messages without an unclaimed reward go at once, whatever their age: of 101
    // with 30 unclaimed, 30 stay. Unclaimed ones are kept even if they alone exceed 100.
    constexpr size_t kept = 100;
    if (to.Inbox.size() > kept) std::erase_if(to.Inbox, std::not_fn(&DirectMessage::HasUnclaimedReward));
    if (world.Sessions.contains(to.Id)) {
        world.Tell(to.Id, Normal::GetDirectMessageInbox, GetDirectMessageInboxResponse{to.Inbox});
    }
}

GetReferralStatusResponse SettleReferrals(World& world, Player& player) {
    const AwardConfiguration::ReferralConfig& steps = Config::Awards().Referral;
    Referrals& referrals = player.Referrals;
    const auto settle = [&](const auto& step, bool isReached, std::vector<int>& paid, std::string_view topic) {
        if (isReached && std::ranges::count(paid, step.Id) == 0) {
            paid.push_back(step.Id);
            SendMessage(world, player, topic, step.Rewards);
        }
        // Read after the payment, so a step reached just now is already told as paid.
        const bool isPaid = std::ranges::count(paid, step.Id) > 0;
        return AwardConfiguration::ReferralReward{step.Id, isPaid, isPaid};
    };

    // An invitation counts once its guest has earned the first reward for it.
    GetReferralStatusResponse status;
    const int level = steps.Invitee.Rewards.empty() ? 0 : steps.Invitee.Rewards.front().LevelRequirement;
    for (const std::string& id : referrals.Invitees) {
        const Player* guest = world.Players.Find(id);
        ++status.InvitedTotal;
        // An invitee whose account isn't found still counts in the total, but not as completed.
        status.InvitedCompleted += guest && guest->Level >= level;
    }
    for (const auto& step : steps.Referent.Rewards) {
        const bool isReached = status.InvitedCompleted >= step.Invited;
        status.ReferentRewards.push_back(settle(step, isReached, referrals.PaidAsReferent, "REFERENT"));
    }
    for (const auto& step : steps.Invitee.Rewards) {
        const bool isReached = !referrals.InvitedBy.empty() && player.Level >= step.LevelRequirement;
        status.InviteeRewards.push_back(settle(step, isReached, referrals.PaidAsInvitee, "INVITEE"));
    }
    return status;
}

}  // namespace Vantrell::Game::Backend
