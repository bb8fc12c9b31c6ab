// What the local player can do from a profile. Each deed checks its conditions again and does nothing where they fail;
// those that are hard to undo ask first. What came of it is told by the answer.
#pragma once

#include "ui/profile/profile_data.h"

namespace Vantrell::Game::ProfileActions {

void AddFriend(const ProfileData& player);
void ToggleFavoriteFriend(const ProfileData& player);
void RemoveFriend(const ProfileData& player);

void InviteToParty(const ProfileData& player);
void KickFromParty(const ProfileData& player);

void InspectClan(const ProfileData& player);
void InviteToClan(const ProfileData& player);
void PromoteInClan(const ProfileData& player);
void DemoteInClan(const ProfileData& player);
void KickFromClan(const ProfileData& player);
void LeaveClan();

}  // namespace Vantrell::Game::ProfileActions
