// Who races what, and how fast others have been. Matchmaking makes the first, or a person writes it as JSON.
#pragma once

#include <map>
#include <optional>

#include "model/match/match.h"

namespace Vantrell::Qelm {
struct QelmConfig;
}

namespace Vantrell::StandIn {

// What the player has before the race. The statistics after it name totals, so without this they name none.
struct PlayerProgress {
    int Level = 1;
    int Experience = 0;  // within the level
    int AnimalExperience = 0;
    int AnimalExperienceDoublers = 0;

    static constexpr auto Fields() {
        return FieldList(Field("level", &PlayerProgress::Level), Field("experience", &PlayerProgress::Experience),
                         Field("animalExperience", &PlayerProgress::AnimalExperience),
                         Field("animalExperienceDoublers", &PlayerProgress::AnimalExperienceDoublers));
    }
};

struct MatchFile {
    struct Player {
        bool IsHuman() const { return !Token.empty(); }

        std::string Id;
        std::string Token;   // none for a bot
        int Difficulty = 0;  // 0 to 3; also of the bot that stands in for a human who doesn't come
        Qelm::AnimalState Animal;
        std::optional<PlayerProgress> Progress;

        static constexpr auto Fields() {
            return FieldList(Field("id", &Player::Id), Field("token", &Player::Token),
                             Field("difficulty", &Player::Difficulty), Field("animal", &Player::Animal),
                             Field("progress", &Player::Progress));
        }
    };

    static constexpr std::string_view DefaultPath = "standin/match.json";

    // Throws std::runtime_error, which names file and field.
    static MatchFile Load(const std::string& path, const Qelm::QelmConfig& config);

    // The loop of an endless map follows the local player, and a server has none.
    static bool CanBeHosted(int mapId, const Qelm::QelmConfig& config);
    Game::Match ToMatch() const;  // what matchmaking would tell the players

    std::string MatchId;
    int MapId = 1;
    Qelm::GameMode Mode = Qelm::GameMode::QuickPlay;
    int64_t Seed = 0;
    std::string Address = "127.0.0.1";
    int Port = 9991;
    std::string ReplayId;         // of a race that is kept; clients then record their player's touches
    std::vector<Player> Players;  // in a race of teams, the first two against the others

    static constexpr auto Fields() {
        return FieldList(Field("matchId", &MatchFile::MatchId), Field("mapId", &MatchFile::MapId),
                         Field("mode", &MatchFile::Mode), Field("seed", &MatchFile::Seed),
                         Field("address", &MatchFile::Address), Field("port", &MatchFile::Port),
                         Field("replayId", &MatchFile::ReplayId), Field("players", &MatchFile::Players));
    }
};

// By map and percentile, in milliseconds.
struct FinishTimes : std::map<int, std::map<int, int>> {
    static constexpr std::string_view DefaultPath = "standin/finish_times.json";
    static FinishTimes Load(std::string_view path = DefaultPath);  // throws likewise
};

}  // namespace Vantrell::StandIn
