// Made-up profiles, and the screen opened on them.
#pragma once

#include "model/social/clans.h"
#include "model/social/friends_state.h"
#include "support/fake_servers.h"
#include "support/screens/test_game.h"
#include "ui/profile/player_profile.h"

namespace Vantrell::Game {

// Shared by the player's own clan and by profiles, so that both count as the same clan. Reports
// refer to it by the id "c1".
inline const ClanState puddleJumpers{"c1", "Puddle Jumpers", Emblem({1, 2, 1, 5, 3, 7, 2, 9})};

inline GetPlayerProfileResponse BramblesProfile(ClanRank rank = ClanRank::Recruiter) {
    // The values go in by position, so their order has to follow the fields of the response.
    GetPlayerProfileResponse profile{"Bramble",     42,   120, 11003, 14,  AnimalWith(1003, 6, 5, 412),
                                     puddleJumpers, rank, 86,  230,   910, 468,
                                     782,           120,  35};
    // Set before the list below copies the animal, so that the copy wears it too.
    profile.SelectedAnimal.SetOutfitItem(Qelm::OutfitIndex::Head, 3003);
    profile.Animals = {AnimalWith(1007, 10, 3, 150), profile.SelectedAnimal, AnimalWith(1000, 4, 4, 220)};
    return profile;
}

inline GetPlayerProfileResponse TansysProfile() {
    return {.PlayerName = "Tansy", .PlayerNameCode = 4711, .PlayerExperience = 10, .AccountLevel = 1, .Animals = {{}}};
}

// Changes just the local friend list and sends nothing. The id has to match the one the profile is
// opened with.
inline void BefriendBramble() {
    Storage::Friends->Friends.Add(std::make_shared<Friend>(Friend{.PlayerId = "bramble", .Username = "Bramble"}));
}

// Opens a profile and answers its request. An empty id stands for the player's own.
inline void OpenProfile(TestGame& game, FakeServers& server, const std::string& playerId,
                        GetPlayerProfileResponse profile) {
    PlayerProfile::Load(playerId);
    // Gives the screen time to send its request, which must be there before it can be answered.
    game.RunFrames(2);
    server.Answer<GetPlayerProfileRequest>(std::move(profile));
    game.RunFrames(12);
}

}  // namespace Vantrell::Game
