// Maps and the other files of the race's configuration, each through the loader that the game uses.
#include "foundation/json/read_json.h"
#include "fuzz/target.h"
#include "simulation/config/config_paths.h"
#include "support/memory_files.h"
#include "support/test_race.h"

namespace Vantrell::Fuzz {

namespace {

using namespace Qelm;
using namespace Qelm::ConfigPaths;

const std::string SeasonPass = std::string(BattlePasses) + "/pass.json";
const std::vector<std::string_view> Paths = {MapHeaders, MapScenes, Avatars,   Powerups,   StatusEffects,
                                             Effects,    Race,      CatchUp,   DropTables, ConfigPaths::Game,
                                             Store,      Awards,    SeasonPass};

std::string Shipped(std::string_view path) {
    DataFiles& files = DataFiles::Default();
    return files.Read(path == SeasonPass ? files.List(BattlePasses).at(0) : path).value();
}

// All other files are as small as they can be. Nothing for what the loader refuses.
std::optional<QelmConfig> LoadWith(std::map<std::string, std::string, std::less<>> given) try {
    static const std::string game = Shipped(ConfigPaths::Game);
    MemoryFiles files(std::move(given));
    files.Files.emplace(ConfigPaths::Game, game);
    files.Files.emplace(Map(1), "{}");
    for (const std::string_view path : Paths) files.Files.emplace(path, "{}");
    return QelmConfig::QelmConfigFactory::CreateConfig(files);
} catch (const JsonError&) {
    return std::nullopt;
}

// A letter for the file, then its content.
std::vector<Bytes> ConfigurationSamples() {
    std::vector<Bytes> samples;
    for (const std::string_view path : Paths)
        samples.push_back(BytesOf(static_cast<char>('a' + samples.size()) + Shipped(path)));
    return samples;
}

void LoadAFile(ByteView input) {
    const size_t index = input.empty() ? Paths.size() : input[0] - 'a';
    if (index < Paths.size()) LoadWith({{std::string(Paths[index]), TextOf(input.subspan(1))}});
}

// The tutorial, and the track with one object of each kind.
std::vector<Bytes> MapSamples() { return {BytesOf(Shipped(Map(100))), BytesOf(Shipped(Map(101)))}; }

// A map that is accepted must also hold a race.
void RaceOnAMap(ByteView input) {
    const auto loaded = LoadWith({{std::string(MapHeaders), R"({"1": {}})"}, {Map(1), TextOf(input)}});
    if (!loaded) return;
    QelmConfig config = ShippedRaceConfig();
    config.SetMap(1, loaded->GetMap(1));
    QelmSession session({.mapId = 1, .isServer = true}, config);
    const BotSetup bot{true, BotDifficultySetting::Expert};
    session.CreatePlayer(session.GetPlayerSpawnPos(0), {}, false, &bot);
    while (session.GetFrameCounter() < session.GetCountdownFrames() + 60) session.FixedUpdate();
}

const bool configuration = Register("configuration", {ConfigurationSamples, LoadAFile, true});
const bool maps = Register("maps", {MapSamples, RaceOnAMap, true});

}  // namespace

}  // namespace Vantrell::Fuzz
