/*
 * Packs the active battle pass into a zip named by its hash, and keeps earlier zips so that Find
 * still serves them.
 */
#include "standin/backend/state/published_season.h"

#include "economy/calendar.h"
#include "foundation/json/write_json.h"
#include "model/config/config_bundle.h"
#include "model/config/network_config.h"

namespace Vantrell::Game::Backend {

const std::string& PublishedSeason::Hash() {
    const BattlePass* pass = Economy::ActivePass();
    if (!pass) {
        // _passId stays as it is, so only the empty hash makes the same pass be packed again after
        // a gap.
        _hash.clear();
    } else if (_hash.empty() || pass->id != _passId) {
        const std::string text = WriteJson<Qelm::BattlePassConfig::BattlePass>(*pass, Omit::Defaults);
        auto [hash, archive] = PackConfigBundle({{Format("BattlePass/{0}.json", pass->Filename), text}});
        _passId = pass->id;
        _hash = std::move(hash);
        _archives[Format("{0}{1}.zip", NetworkConfig::BundleFolder, _hash)] = std::move(archive);
    }
    return _hash;
}

// The pointer outlasts later calls of Hash, since nothing is erased.
const std::string* PublishedSeason::Find(std::string_view path) const {
    const auto archive = _archives.find(path);
    return archive == _archives.end() ? nullptr : &archive->second;
}

}  // namespace Vantrell::Game::Backend
