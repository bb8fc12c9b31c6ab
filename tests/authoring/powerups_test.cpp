/*
 * Feeds authored powerups and status effects through the generator and the checks, on files held
 * in memory. Two tests generate from tiny sources and look at the numbers or the exception that
 * comes out; the other two take copies of the real files, spoil them by replacing text and look
 * for the problems reported. Generate writes its results into the same MemoryFiles that it was
 * given, so authored text has to be spoiled before it runs, while spoiled generated text must not
 * be generated again.
 */
#include <gmock/gmock.h>

#include "authoring/powerups/powerup_source.h"
#include "simulation/config/powerups/powerup_config.h"
#include "support/memory_files.h"

namespace Vantrell::Authoring {

namespace {

using testing::Contains;
using testing::HasSubstr;
using Files = std::map<std::string, std::string, std::less<>>;

const std::string authoredPowerups = "Config/Authored/powerups.json";
const std::string authoredEffects = "Config/Authored/statusEffects.json";

void Generate(MemoryFiles& files) {
    AuthoredData data;
    for (auto& [path, text] : GeneratePowerupFiles(data)) files.Files[std::string(path)] = text;
}

Files ShippedFiles() {
    Files files;
    for (std::string_view path : {{authoredPowerups}, {authoredEffects}, powerupsFile, statusEffectsFile})
        files.emplace(path, DataFiles::Default().Read(path).value());
    return files;
}

// Makes all changes to the file at once, since a check of seventy powerups takes its time.
struct Change {
    // The text to look for, what replaces it, and a part of the problem that must then be
    // reported.
    std::string written, changed, problem;
};
void Apply(std::string& text, std::span<const Change> changes) {
    for (const auto& [written, changed, problem] : changes) {
        // Replaces the first match only, and in text that earlier changes have already altered, so
        // the text to look for must be specific enough to hit the intended entry first. A failed
        // assertion leaves Apply but not the test that called it.
        const size_t place = text.find(written);
        ASSERT_NE(place, text.npos) << written;
        text.replace(place, written.size(), changed);
    }
}
void ExpectProblems(std::span<const Change> changes) {
    AuthoredData data;
    CheckPowerups(data);
    // Looks for parts of messages in any order and ignores further problems, since one spoiled
    // field may upset others too.
    for (const Change& change : changes) EXPECT_THAT(data.Problems, Contains(HasSubstr(change.problem)));
}

TEST(PowerupSource, BecomesRawNumbersAndWholeCopies) {
    MemoryFiles files(
        Files{{authoredEffects,
               R"({"mud": {"Id": 9, "Duration": 60, "CancelOn": "Death|Jump", "Slow": {"SlowValue": 0.5}}})"},
              {authoredPowerups, R"({"HoverBomb": {
            "AimConfig": {"Mode": "Mirror", "A": {"Arc": 40, "Rotation": 200}},
            "TargetConfig": {"Mode": "Raycast"},
            "SpawnActionOnTargetConfig": {"EntityType": "HoverBomb_AoE", "Offset": [1, -0.25]},
            "ApplyStatusEffectOnHitConfig": {"StatusEffects": ["mud"]},
            "RemoveStatusEffectOnDestroyConfig": {"StatusEffects": ["mud"]}},
          "HoverBomb_AoE": {"ParentEntityId": "HoverBomb", "RespawnTime": 45}})"}});
    Generate(files);
    const Qelm::PowerupConfig bomb = Qelm::ReadPowerups(files.Files.find(powerupsFile)->second, "").at(7202);
    // Only A is written; Mirror supplies B. Its rotation is 540 - 200 = 340, which is 180 - 200
    // brought back into a full turn.
    EXPECT_EQ(bomb.TargetConfig->Direction.AimConfig->B.Rotation, 340);
    EXPECT_EQ(bomb.SpawnActionOnTargetConfig->EntityType, 7299);
    // Fixed-point numbers have 65536 raw steps to a unit, so -0.25 becomes -16384.
    EXPECT_EQ(bomb.SpawnActionOnTargetConfig->Offset.Y.raw, -16384);
    // The source doesn't mention DieOnTargetConfig, so the generator has to add it, but not the
    // other two.
    EXPECT_TRUE(bomb.DieOnTargetConfig && !bomb.DieWithOwnerConfig && !bomb.ThrowConfig);
    EXPECT_THAT(bomb.RemoveStatusEffectOnDestroyConfig->StatusEffects, testing::ElementsAre(9));
    // The only 45 in the source is the RespawnTime of HoverBomb_AoE, so the parent shows a figure
    // of the entity it spawns.
    EXPECT_EQ(bomb.UpgradeAttributes->TryGet("CUSTOMIZE/ATT_KNOCKOUT")->Value.json, "45");
    // Applying an effect embeds a whole copy of it, whereas removing one needs just its id, 9.
    const Qelm::StatusEffectConfig& mud = bomb.ApplyStatusEffectOnHitConfig->StatusEffects.Effects.at(0);
    EXPECT_EQ(mud.Type, Qelm::Effect::Slow);
    EXPECT_EQ(static_cast<int>(mud.CancelOn), 9);
    EXPECT_EQ(mud.Slow->ClimbPercentage.raw, 16384);
}

TEST(PowerupSource, NamesWhatItCannotRead) {
    const std::pair<std::string, std::string> cases[] = {
        {R"({"Saw": {}})", "Saw: there is no powerup Saw"},
        {R"({"Shield": {"AimConfig": {"A": {"Ark": 1}}}})", "Shield.AimConfig.A.Ark: there is no such field"},
        {R"({"Shield": {"FollowOwnerEntityConfig": {"Offset": 1}}})", "Offset: [x, y] was expected"},
        {R"({"Shield": {"TargetConfig": {"Filter": "Enemy|Foe"}}})", "Shield.TargetConfig.Filter: "},
        {R"({"Shield": {"ApplyStatusEffectOnHitConfig": {"StatusEffects": ["mud"]}}})", "there is no effect mud"}};
    for (const auto& [source, problem] : cases) {
        // The effects are empty here, which is what makes mud unknown in the last case.
        MemoryFiles files(Files{{authoredEffects, "{}"}, {authoredPowerups, source}});
        // Unreadable input ends the generation with an exception, while the checks gather their
        // problems in a list.
        EXPECT_THAT([&] { Generate(files); }, testing::ThrowsMessage<JsonError>(HasSubstr(problem)));
    }
}

TEST(PowerupCheck, FindsWhatWouldDoNothingOrTooMuch) {
    const Change powerups[] = {
        {R"("KillTargetsConfig": {})", R"("DieOnTargetConfig": {})", "7001.KillTargetsConfig: the type has this"},
        {R"("ColliderIndices": [1])", R"("ColliderIndices": [0])", "7001.TargetConfig.ColliderIndices"},
        {R"("Duration": 90)", R"("Duration": 0)", "7002.TargetConfig.Duration: 0 means never"},
        {R"("ParentEntityId": "ImpactGrenade", "RespawnTime": 45)", R"("CastTime": 0)", "7099.RespawnTime"},
        {R"("ParentEntityId": "SlowGrenade")", R"("CastTime": 0)", "7098 is spawned, but has no ParentEntityId"},
        {R"("ImpactGrenadeAoE", "Position")", R"("ElektroHammer_AoE", "Position")",
         "7095.SpawnActionOnTargetConfig: it spawns its own"},
        {R"("SpeedBurst": {)", R"("SpeedBurst": {"CastTime": 2,)", "7603.CastTime"},
        {R"("Arc": 120)", R"("Arc": 100)", "7603.AimConfig: the effect 24 allows other aims"}};
    const Change effects[] = {
        {R"("Id": 2,)", R"("Id": 256,)", "256.Id: ids go from 1 to 255"},
        {R"("Id": 3,)", R"("Id": 1,)", "statusEffects.json: 1: stands here twice"},
        {R"("Id": 4, "Delay": 1)", R"("Id": 4)", "4.Delay"},
        {R"("Duration": 40)", R"("Duration": 0)", "5.Duration: it never acts"},
        {R"("Stealth": {})", R"("Stealth": {}, "Freeze": {})", "21.Freeze: an effect has the field of its Type"},
        {R"("Duration": 10, "DuplicateHandling": "Extend")", R"("Duration": 10)",
         "the effect 60 is given again and again"},
        {R"("CancelOn": "None", )", "", "85.CancelOn"}};
    MemoryFiles files(ShippedFiles());
    Apply(files.Files[authoredPowerups], powerups);
    Apply(files.Files[authoredEffects], effects);
    // Carries the spoiled sources over into the generated files, which would otherwise still hold
    // the sound values.
    Generate(files);
    ExpectProblems(powerups);
    ExpectProblems(effects);
}

TEST(PowerupCheck, FindsGeneratedFilesThatWereEditedOrAreOutdated) {
    // The last change adds just a space, so the JSON means the same and only a comparison of the
    // whole text can notice it.
    const Change changes[] = {
        {R"("Duration":110)", R"("Duration":111)", "7100.ApplyStatusEffectOnSpawnConfig: the effect 1 differs"},
        {R"("TopSpeedMultiplier":11790)", R"("TopSpeedMultiplier":0)", "20.SpeedBoost: its fields don't follow"},
        {"{", " {", "statusEffects.json: the whole file: it doesn't follow from what people wrote"}};
    MemoryFiles files(ShippedFiles());
    // Only the effects are edited. The problem for 7100 arises because that powerup still holds
    // its own copy with a duration of 110, not 111.
    Apply(files.Files.find(statusEffectsFile)->second, changes);
    ExpectProblems(changes);
}

}  // namespace

}  // namespace Vantrell::Authoring
