/*
 * Reads the JSON of a match and of finish times, and turns a match into what its players are told.
 * Parsing comes first, then the checks in the order written, so the first broken rule is the one
 * that is thrown. ToMatch checks nothing itself and copies what it finds.
 */
#include "standin/common/match_file.h"

#include <set>

#include "foundation/format.h"
#include "simulation/config/map_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/session/qelm_session.h"
#include "standin/common/written_file.h"

namespace Vantrell::StandIn {

MatchFile MatchFile::Load(const std::string& path, const Qelm::QelmConfig& config) {
    auto match = ReadWrittenFile<MatchFile>(path);
    CheckField(config.MapExists(match.MapId), path, "mapId", "there is no such map");
    // CanBeHosted is false for a missing map too, so the check above has to come first to name the
    // right problem.
    CheckField(CanBeHosted(match.MapId, config), path, "mapId",
               "its loop follows the local player, and a server has none");
    CheckField(match.Players.size() == Qelm::QelmSession::MaxNumberOfPlayers, path, "players", "four were expected");
    std::set<std::string> ids;
    for (const Player& player : match.Players) {
        // The set holds one id per player accepted so far, so its size is the index of this one:
        // with two ids in it, the third player is players[2].
        const std::string field = Format("players[{0}]", ids.size());
        CheckField(!player.Id.empty() && ids.insert(player.Id).second, path, field, "needs an id of its own");
        CheckField(player.Difficulty >= 0 && player.Difficulty <= static_cast<int>(Qelm::BotDifficultySetting::Expert),
                   path, field, "a difficulty from 0 to 3 was expected");
        CheckField(config.TryGetAvatarConfig(player.Animal.id), path, field, "there is no such animal");
    }
    CheckField(std::ranges::any_of(match.Players, &Player::IsHuman), path, "players", "nobody has a token");
    return match;
}

bool MatchFile::CanBeHosted(int mapId, const Qelm::QelmConfig& config) {
    return config.MapExists(mapId) &&
           std::ranges::none_of(config.GetMap(mapId).GameplayObjects, &Qelm::TerrainChunk::looping);
}

Game::Match MatchFile::ToMatch() const {
    Game::Match match{MatchId, {Address, Port}, {}, Mode};
    for (const Player& player : Players) {
        Game::MatchPlayer& entry = match.matchPlayers.emplace_back();
        entry.playerId = player.Id;
        entry.state = player.Animal;
        entry.bot = !player.IsHuman();
    }
    return match;
}

FinishTimes FinishTimes::Load(std::string_view path) {
    auto all = ReadWrittenFile<FinishTimes>(path);
    for (const auto& [map, times] : all) {
        // Compares the times, as the map itself sorts the percentiles. Equal neighbours pass:
        // 61000, 61000, 64000 is accepted, 64000, 61000 throws.
        CheckField(std::ranges::is_sorted(times, {}, &std::pair<const int, int>::second), path, ToText(map),
                   "must ascend");
    }
    return all;
}

}  // namespace Vantrell::StandIn
