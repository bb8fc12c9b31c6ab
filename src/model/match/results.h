// How a race ended: who came in when, with which animal, and what the player has earned. It is made once, when the
// player leaves the race; only the progression is filled in later, as the results screen opens.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "model/match/race_rewards.h"
#include "simulation/config/map_header.h"
#include "simulation/player_data/animal_state.h"

namespace Vantrell::Qelm {
class QelmSession;
}

namespace Vantrell::Game {

struct Results {
    using ProgressionStats = Game::ProgressionStats;

    struct Result {
        struct PlayerInfo {
            std::string PlayerId;  // empty in a race without a server
            std::string Username;
            int Code = 0;
            std::string ClanName;  // empty without a clan
            int EntityId = 0;
            int Icon = 0;
            int Marks = 0;
            // The animal, and how far it had come at the start.
            Qelm::AnimalState Outfit;
            int Level = 0, Rank = 0, Trophies = 0;
            bool IsOwn = false;  // in a race without a server
        };

        bool IsLocalPlayer() const;
        int GetTeamId() const;  // the match lists team mates side by side

        PlayerInfo Player;
        int Frame = 0;         // of the finish; below 1 for who has none
        int Placement = 0;     // 1 is the winner
        int TeamOverride = 0;  // the team of who isn't in the match
    };

    Results(std::optional<ProgressionStats> progression, Qelm::QelmTheme theme, std::vector<Result> results);

    // From the server's result, which GameSessionData must hold.
    static Results CreateOnlineResults(const Qelm::QelmSession& race);
    // Without it: as things stood in the last frame that the server has confirmed.
    static Results CreateOnlinePartiallyCompleteResults(const Qelm::QelmSession& race);
    // With the runners as the race names them, and made-up figures and progression.
    static Results CreateOfflineResults(const Qelm::QelmSession& race);

    // Who isn't in the match has the name and the animal of its runner.
    static Result::PlayerInfo GetPlayerInfo(const std::string& playerId, int entityId, const Qelm::QelmSession& race);
    static Qelm::QelmTheme GetMapTheme(const Qelm::QelmSession& race);

    int Count() const { return static_cast<int>(RaceResults.size()); }
    const Result& Item(int index) const { return RaceResults.at(index); }
    auto begin() const { return RaceResults.begin(); }
    auto end() const { return RaceResults.end(); }
    const Result* GetLocalPlayerResult() const;  // null when there is none

    // Two against two. Teams are 0 and 1; what needs the local player gives nothing without one.
    static bool IsDuosGame();
    std::vector<Result> GetTeam(int teamId) const;
    std::optional<int> GetLocalPlayerTeamId() const;
    std::vector<Result> GetLocalPlayerTeam() const;
    // A team has the time of its slower member, and none while one is still on the way.
    static int GetTimeFrame(const std::vector<Result>& racers);
    int GetLocalTeamTimeFrame() const;
    // The team of the last of four loses. With fewer racers nobody has won.
    std::optional<int> GetWinningTeamId() const;

    std::optional<ProgressionStats> Progression;
    Qelm::QelmTheme Theme;
    std::string Look;                 // of a track that isn't dressed as its theme
    std::vector<Result> RaceResults;  // the winner first
};

}  // namespace Vantrell::Game
