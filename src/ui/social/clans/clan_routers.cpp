/*
 * Copies the own clan's members out of the model, and queues the requests that renew its details
 * and members unless they were asked for a short while ago.
 */
#include "ui/social/clans/clan_routers.h"

#include "app/online/social_server.h"
#include "foundation/time/clock.h"
#include "model/messages/clans.h"
#include "model/social/clans.h"
#include "model/storage.h"

namespace Vantrell::Game {

std::vector<ClanMember> CopyOwnClanMembers() {
    std::vector<ClanMember> members;
    for (const auto& member : Storage::Clan->ClanMembers) members.push_back(*member);
    return members;
}

bool IsNewEnough(std::optional<TimeSpan> askedAt, TimeSpan newEnough) {
    return askedAt && Current<Clock>().Steady() - *askedAt < newEnough;
}

// Together, since the members' trophies add up to the clan's.
void AskForOwnClan(TimeSpan newEnough) {
    Clans& clan = *Storage::Clan;
    if (!clan.IsInClan() || (clan.MyClanDetails && IsNewEnough(clan.DetailsAskedAt, newEnough))) return;
    // The time of asking counts, not that of the answer. With the default of one minute, a call 40
    // seconds later asks nothing if details are at hand, but asks again if there are none yet.
    clan.DetailsAskedAt = Current<Clock>().Steady();
    SocialServer::Instance().QueueRequest(GetClanDetailsRequest::CreateGetMyClanDetails());
    SocialServer::Instance().QueueRequest(GetClanMembersRequest());
}

}  // namespace Vantrell::Game
