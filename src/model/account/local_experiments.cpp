/*
 * Reads experiments from JSON data files, finds the player's group in each, and hands the
 * assignments over in one list. The group follows from a hash of salt and player id, unless a
 * tester has stored an override. The player id must therefore be in place before the experiments
 * are loaded.
 */
#include "model/account/local_experiments.h"

#include <algorithm>
#include <openssl/evp.h>

#include "foundation/services/data_files.h"
#include "model/account/player_account.h"
#include "model/hooks.h"
#include "model/storage.h"

namespace Vantrell::Game {

namespace {

std::string OverrideKey(std::string_view experimentName) { return Format("abba_override_{0}-group", experimentName); }

}  // namespace

// Reads the first eight bytes of the digest as a signed big-endian number and takes its magnitude
// modulo 100. Eight bytes of 0xff are -1, which gives index 1. Any change to the byte order or the
// sign handling would move players to other groups.
int Experiment::GetGroupIndex(std::string_view experimentSalt, std::string_view playerId) {
    const std::string salted = std::string(experimentSalt).append(playerId);
    unsigned char digest[EVP_MAX_MD_SIZE];
    if (!EVP_Digest(salted.data(), salted.size(), digest, nullptr, EVP_md5(), nullptr)) {
        throw std::runtime_error("This device can't compute MD5");
    }
    uint64_t bits = 0;
    for (size_t i = 0; i < sizeof bits; ++i) bits = bits << 8 | digest[i];
    // The negation is unsigned, so even the smallest 64-bit value, which has no positive signed
    // counterpart, gets its magnitude without overflow.
    const uint64_t magnitude = static_cast<int64_t>(bits) < 0 ? -bits : bits;
    return static_cast<int>(magnitude % 100);
}

const Group& Experiment::GetGroup(std::string_view playerId) const {
    const int index = GetGroupIndex(Salt(), playerId);
    for (const Group& group : Groups) {
        // The upper bound is exclusive: with ranges 0 to 50 and 50 to 100, index 50 falls into the
        // second group. Where ranges overlap the first group wins.
        if (group.RangeMin <= index && index < group.RangeMax) return group;
    }
    throw std::runtime_error(Format("Group not found: {0}, index {1}", Id, index));
}

std::optional<int> ExperimentOverrides::TryGetGroup(std::string_view experimentName) {
    // In storage -1 stands for no override, so it can't serve as a group.
    const int group = ReadPreference(OverrideKey(experimentName), -1);
    return group == -1 ? std::nullopt : std::optional(group);
}

void ExperimentOverrides::SetGroupOverride(std::string_view experimentName, int groupIndex) {
    WritePreference(OverrideKey(experimentName), groupIndex);
}

void ExperimentOverrides::WipeGroupOverride(std::string_view experimentName) {
    Current<Preferences>().DeleteKey(OverrideKey(experimentName));
}

std::optional<std::vector<ExperimentDTO>> Abba::GetLocalExperiments(std::string_view path) {
    const std::string file = std::string(path) + ".json";
    const auto text = Current<DataFiles>().Read(file);
    // A missing file gives no list at all, which the caller can tell from a file without
    // experiments.
    if (!text) return {};
    std::vector<ExperimentDTO> assignments;
    for (const Experiment& experiment : ReadJson<std::vector<Experiment>>(*text, file)) {
        const auto forced =
            Current<Hooks>().IsForTester() ? ExperimentOverrides::TryGetGroup(experiment.Id) : std::nullopt;
        // A forced group is a position in Groups, and at() throws std::out_of_range when there is
        // none.
        const Group& group = forced ? experiment.Groups.at(*forced) : experiment.GetGroup(Storage::Account->PlayerId());
        assignments.push_back({experiment.Id, group, experiment.HasConfigChanges});
    }
    return assignments;
}

void Abba::LoadLocalExperiments() {
    const auto forAll = GetLocalExperiments("Config/Dynamic/experiments");
    // Without the general file nothing is replaced, even if the development file exists.
    if (!forAll) return;
    auto assignments = GetLocalExperiments("Config/Dynamic/experiments-dev").value_or(std::vector<ExperimentDTO>());
    for (const ExperimentDTO& assignment : *forAll) {
        const auto hasSameId = [&](const ExperimentDTO& other) { return other.Id == assignment.Id; };
        // An experiment of the development file wins over a general one with the same id. The
        // search also covers entries just added, so a repeated general id goes in once.
        if (std::none_of(assignments.begin(), assignments.end(), hasSameId)) assignments.push_back(assignment);
    }
    SetExperiments(std::move(assignments));
}

}  // namespace Vantrell::Game
