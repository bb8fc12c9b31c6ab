// Made-up profiles and boards, and the screens opened on them.
#pragma once

#include "model/social/clans.h"
#include "model/social/friends_state.h"
#include "support/fake_servers.h"
#include "support/screens/test_game.h"
#include "ui/progression/leaderboards/leaderboards.h"
#include "ui/progression/profile/player_profile.h"

namespace Vantrell::Game {

inline const ClanState puddleJumpers{"c1", "Puddle Jumpers", Emblem({1, 2, 1, 5, 3, 7, 2, 9})};

inline GetPlayerProfileResponse BramblesProfile(ClanRank rank = ClanRank::Recruiter) {
    GetPlayerProfileResponse profile{"Bramble",     42,   120, 11003, 14,  AnimalWith(1003, 6, 5, 412),
                                     puddleJumpers, rank, 86,  230,   910, 468,
                                     782,           120,  35};
    profile.SelectedAnimal.SetOutfitItem(Qelm::OutfitIndex::Head, 3003);
    profile.Animals = {AnimalWith(1007, 10, 3, 150), profile.SelectedAnimal, AnimalWith(1000, 4, 4, 220)};
    return profile;
}

inline GetPlayerProfileResponse TansysProfile() {
    return {.PlayerName = "Tansy", .PlayerNameCode = 4711, .PlayerExperience = 10, .AccountLevel = 1, .Animals = {{}}};
}

inline void BefriendBramble() {
    Storage::Friends->Friends.Add(std::make_shared<Friend>(Friend{.PlayerId = "bramble", .Username = "Bramble"}));
}

inline void OpenProfile(TestGame& game, FakeServers& server, const std::string& playerId,
                        GetPlayerProfileResponse profile) {
    PlayerProfile::Load(playerId);
    game.RunFrames(2);
    server.Answer<GetPlayerProfileRequest>(std::move(profile));
    game.RunFrames(12);
}

// The player "p0" leads, and Tansy has the place `ownRank`, or none for -1.
inline LeaderboardPlayerResponse BoardOf(int count, int ownRank, int topRating = 2960) {
    const char* names[] = {"OldThunder", "Whirlwind", "Flint", "NoBrakes", "WWWWWWWWWWWWWWW", "Sorrel", "Ember"};
    LeaderboardPlayerResponse board;
    board.SecondsRemaining = 12 * 86400 + 5 * 3600;
    board.Highlight.emplace().rank = ownRank;
    for (int i = 0; i < std::max(count, ownRank); ++i) {
        LeaderboardPlayerRow row{{},         Format("p{0}", i), names[i % 7], i, topRating - i * topRating / 150,
                                 40 - i / 4, 11000 + i % 12};
        row.clanName = i % 3 == 2 ? "" : "Golden Burrow";
        if (i + 1 == ownRank) {
            row.rowId = FakeServers::PlayerId;
            row.username = "Tansy";
            board.Highlight->row = row;
        }
        if (i < count) board.PlayerList.push_back(row);
    }
    if (count > 0) board.Details = {AnimalWith(1001, 9, 8, 1), "p0"};
    return board;
}

inline GetDuosLeaderboardResponse BoardOfTeams() {
    GetDuosLeaderboardResponse board;
    board.SecondsRemaining = 4000;
    board.TeamList = {{{}, "t0", 412, "Maple", "", "Ricochet", ""},
                      {{}, "t1", 380, "WWWWWWWWWWWWWWW", "", "WWWWWWWWWWWWWWW", ""},
                      {{}, "t2", 95, "Pickle", "", "Noodle", ""}};
    board.Details = {{AnimalWith(1003, 1, 1, 0), "maple"}, {AnimalWith(1004, 1, 1, 0), "ricochet"}, 0};
    board.Highlight.emplace().rank = -1;
    return board;
}

inline FakeServers& OpenBoards(TestGame& game) {
    FakeServers& server = SignIn();
    Leaderboards::Load(true);
    game.RunFrames(12);
    return server;
}

// On a server that lets players choose their region and see their ping.
inline FakeServers& OpenSettings(TestGame& game) {
    AuthenticationResponse account = YoungAccount();
    account.Experiments = ReadJson<std::vector<ExperimentDTO>>(
        R"([{"group": {"parameters": {"allow_network_info": true,
            "allow_region_selection": true, "allow_region_selection_ui": true}}}])",
        "a test");
    FakeServers& server = SignIn(account);
    SceneManager::Load(Scene::Settings);
    game.RunFrames(12);
    return server;
}

}  // namespace Vantrell::Game
