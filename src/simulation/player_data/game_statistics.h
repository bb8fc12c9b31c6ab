// What each runner did in a race: counted where the race is decided, and read by quests and result screens.
#pragma once

#include <utility>
#include <vector>

namespace Vantrell::Qelm {

// Counts by the type of an action or entity, in the order of their first use. The race goes on counting without
// allocating: a runner has ArsenalCount actions, and there is room for what they spawn.
class CountsById {
public:
    static constexpr int ArsenalCount = 8;

    CountsById() { _counts.reserve(4 * ArsenalCount); }

    int& operator[](int id) {
        for (auto& [known, count] : _counts) {
            if (known == id) return count;
        }
        return _counts.emplace_back(id, 0).second;
    }
    int Get(int id) const {
        for (const auto& [known, count] : _counts) {
            if (known == id) return count;
        }
        return 0;
    }
    auto begin() const { return _counts.begin(); }
    auto end() const { return _counts.end(); }

private:
    std::vector<std::pair<int, int>> _counts;
};

struct GameStatistics {
    struct PlayerStatistics {
        CountsById ActionsUsedById;
        CountsById BlocksByAction;
        CountsById HitsByAction;
        CountsById KillsByAction;
        int ActionsUsed = 0;
        int AbilitiesUsed = 0;
        int PowerupsUsed = 0;
        int SpecialsUsed = 0;
        int Blocks = 0;
        int Deaths = 0;
        int Hits = 0;
        int GotHits = 0;
        int Kills = 0;
        int Jumps = 0;
        int DoubleJumps = 0;
        int Slams = 0;
    };

    explicit GameStatistics(int playerCount) : PlayerStats(playerCount) {}
    PlayerStatistics& GetPlayerStats(int playerIndex) { return PlayerStats.at(playerIndex); }

    std::vector<PlayerStatistics> PlayerStats;  // by player index
};

}  // namespace Vantrell::Qelm
