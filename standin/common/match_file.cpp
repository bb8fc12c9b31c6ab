#include "standin/common/match_file.h"

#include <fstream>
#include <set>

#include "foundation/format.h"
#include "foundation/json/read_json.h"
#include "simulation/config/map_config.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::StandIn {

namespace {

template <class Record>
Record ReadFile(const std::string& path) {
    std::ifstream file(path);
    if (!file) throw std::runtime_error(path + ": there is no such file");
    return ReadJson<Record>(std::string(std::istreambuf_iterator<char>(file), {}), path);
}

void Require(bool holds, std::string_view path, std::string_view field, std::string_view problem) {
    if (!holds) throw std::runtime_error(Format("{0}: {1}: {2}", path, field, problem));
}

}  // namespace

MatchFile MatchFile::Load(const std::string& path, const Qelm::QelmConfig& config) {
    auto match = ReadFile<MatchFile>(path);
    Require(config.MapExists(match.MapId), path, "mapId", "there is no such map");
    Require(std::ranges::none_of(config.GetMap(match.MapId).GameplayObjects, &Qelm::TerrainChunk::looping), path,
            "mapId", "its loop follows the local player, and a server has none");
    Require(match.Players.size() == Qelm::QelmSession::MaxNumberOfPlayers, path, "players", "four were expected");
    std::set<std::string> ids;
    for (const Player& player : match.Players) {
        const std::string field = Format("players[{0}]", ids.size());
        Require(!player.Id.empty() && ids.insert(player.Id).second, path, field, "needs an id of its own");
        Require(player.Difficulty >= 0 && player.Difficulty <= static_cast<int>(Qelm::BotDifficultySetting::Expert),
                path, field, "a difficulty from 0 to 3 was expected");
        Require(config.TryGetAvatarConfig(player.Animal.id), path, field, "there is no such animal");
    }
    Require(std::ranges::any_of(match.Players, &Player::IsHuman), path, "players", "nobody has a token");
    return match;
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

Rewards Rewards::Load(const std::string& path, Qelm::GameMode mode) {
    auto rewards = ReadFile<Rewards>(path);
    const int least = std::min({std::ranges::min(rewards.Trophies), std::ranges::min(rewards.AnimalExperience),
                                std::ranges::min(rewards.PawTokens), rewards.PlayerExperience});
    Require(least >= 0 || mode != Qelm::GameMode::QuickPlay, path, "rewards", "quick play never takes anything away");
    for (const auto& [map, times] : rewards.FinishTimes) {
        Require(std::ranges::is_sorted(times), path, Format("finishTimes.{0}", map), "must ascend");
    }
    return rewards;
}

}  // namespace Vantrell::StandIn
