// The routers through which the views of a screen see a clan. Each is empty until its data has come.
#pragma once

#include <optional>
#include <vector>

#include "model/social/clan_records.h"
#include "widgets/lists/data_router.h"

namespace Vantrell::Game {

using RoutedClan = std::optional<ClanDetails>;
using RoutedMembers = std::optional<std::vector<ClanMember>>;
using RoutedRunners = std::optional<FriendList>;

using ClanDetailsDataRouter = DataRouter<RoutedClan>;
using ClanMemberDataRouter = DataRouter<RoutedMembers>;
using ClanInviteRunnersRouter = DataRouter<RoutedRunners>;

std::vector<ClanMember> CopyOwnClanMembers();

// Asks for the own clan's details and members, unless what is kept of them is new enough.
void AskForOwnClan(TimeSpan newEnough = TimeSpan::FromMinutes(1));
bool IsNewEnough(std::optional<TimeSpan> askedAt, TimeSpan newEnough);

}  // namespace Vantrell::Game
