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
        pass.Init();
        const int id = pass.id;
        if (!_battlePassModels.emplace(id, std::move(pass)).second) {
            throw std::runtime_error(Format("{0}: id: another season pass has {1} too", source.Describe(filename), id));
        }
    }
}

const BattlePass* BattlePassConfiguration::GetBattlePass(int battlePassId) const {
    const auto pass = _battlePassModels.find(battlePassId);
    return pass == _battlePassModels.end() ? nullptr : &pass->second;
}

const BattlePass* BattlePassConfiguration::GetActiveBattlePass(int64_t now) const {
    for (const auto& [id, pass] : _battlePassModels) {
        if (pass.IsActive(now)) return &pass;
    }
    return nullptr;
}

}  // namespace Vantrell::Game
