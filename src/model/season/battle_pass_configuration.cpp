#include "model/season/battle_pass_configuration.h"

#include "foundation/json/write_json.h"
#include "model/account/experiments.h"
#include "model/config/config_source.h"
#include "model/storage.h"

namespace Vantrell::Game {

namespace {

struct BattlePassTrackExperimentParameters {
    std::optional<std::vector<Qelm::BpQuestPickerDefinition>> QuestPickers;
    static constexpr auto Fields() { return FieldList(Field<&BattlePassTrackExperimentParameters::QuestPickers>()); }
};

BattlePassTrackExperimentParameters ReadExperiment() {
    const ExperimentDTO* experiment =
        Storage::Abba->TryGetExperiment(Experiments::DifferentQuestCompletionRequirements);
    if (!experiment) return {};
    try {
        return ReadJson<BattlePassTrackExperimentParameters>(WriteJson(experiment->Group.Parameters), experiment->Id);
    } catch (const JsonError& error) {
        Core::Log::Loggers::Config.Warn("Failed to parse quest pickers from experiment {0}", error);
        return {};
    }
}

}  // namespace

BattlePassConfiguration::BattlePassConfiguration(const ConfigSource& source) {
    const BattlePassTrackExperimentParameters experiment = ReadExperiment();
    for (const std::string& filename : source.List(Path)) {
        auto pass = source.Read<BattlePass>(filename);
        if (experiment.QuestPickers) pass.QuestPickers = *experiment.QuestPickers;
        pass.Filename = filename.substr(Path.size() + 1);
        pass.Init();
        const int id = pass.id;
        if (!_battlePassModels.emplace(id, std::move(pass)).second) {
            throw std::runtime_error(Format("{0}: id: another season pass has {1} too", source.Describe(filename), id));
        }
    }
    for (const auto& [id, pass] : _battlePassModels) {
        if (pass.returnsAfterDays > 0) _returning.push_back(&pass);
    }
}

const BattlePass* BattlePassConfiguration::GetBattlePass(int battlePassId) const {
    const auto known = _battlePassModels.find(battlePassId);
    if (known != _battlePassModels.end()) return &known->second;
    for (const BattlePass* season : _returning) {
        if (auto pass = season->ReturnAs(battlePassId))
            return &_battlePassModels.emplace(battlePassId, std::move(*pass)).first->second;
    }
    return nullptr;
}

const BattlePass* BattlePassConfiguration::GetActiveBattlePass(int64_t now) const {
    for (const auto& [id, pass] : _battlePassModels) {
        if (pass.IsActive(now)) return &pass;
    }
    for (const BattlePass* season : _returning) {
        const BattlePass* pass = GetBattlePass(season->GetLastIdBefore(now));
        if (pass && pass->IsActive(now)) return pass;
    }
    return nullptr;
}

}  // namespace Vantrell::Game
