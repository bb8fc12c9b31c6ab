/*
 * Describes levers, teleporters and bot hints for the simulation, and plays what the first two
 * show and sound like in a race. Each Describe fills its own part of the TerrainChunk; links to
 * other objects become ids or plain positions there. The React methods read the flags and lists
 * that the simulation keeps, and remember just enough to avoid repeating a sound.
 */
#include "race/track/objects/sensors.h"

#include "app/audio/audio_pool.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<GameplayTrigger> GameplayTrigger::Type{
    "GameplayTrigger",
    GameplayActor::Type,
    Field<&GameplayTrigger::ToTrigger>(),
    Field<&GameplayTrigger::TriggerType>(),
    Field<&GameplayTrigger::SlamTrigger>(),
};

const ObjectType<GameplayTeleporter> GameplayTeleporter::Type{"GameplayTeleporter", GameplayActor::Type,
                                                              Field<&GameplayTeleporter::Teleport>(),
                                                              Field<&GameplayTeleporter::Looping>()};

const ObjectType<GameplayAI> GameplayAI::Type{
    "GameplayAI",
    GameplayActor::Type,
    Field<&GameplayAI::AllowJump>(),
    Field<&GameplayAI::AllowPowerup>(),
    Field<&GameplayAI::JumpPercentages>(),
    Field<&GameplayAI::SlamPercentages>(),
};

void GameplayTrigger::Describe(Qelm::TerrainChunk& record, Export& track) const {
    record.trigger = !SlamTrigger;
    record.triggerType = TriggerType;
    record.slam = SlamTrigger;
    for (const GameplayActor* target : ToTrigger) {
        // A target without an id in this export is left out, since a negative number can't refer
        // to a chunk.
        if (const int id = track.FindId(target); id >= 0) record.toTigger.push_back(id);
    }
}

void GameplayTrigger::React() {
    using enum Qelm::ETriggerType;
    if (!_anim) return;
    Qelm::GameplayEntityAnimationData& flags = *GetGameplay().GetAnimation();
    // Either flag sounds the lever. The two single types fall silent after the first time, while
    // the others sound whenever a flag is raised.
    if ((flags.TriggerTriggered.Value > 0 || flags.SlamTrigger.Value > 0) && !_isSilent) {
        PlaySound("LeverActivate");
        _isSilent = TriggerType == SINGLE_TOUCH || TriggerType == SINGLE_USE;
    }
    ApplyAnimationData(flags.SlamTrigger);
    ApplyAnimationData(flags.TriggerTriggered);
}

void GameplayTeleporter::Describe(Qelm::TerrainChunk& record, Export&) const {
    DescribeAsPassable(record);
    if (Teleport) record.teleport = {Teleport->GetPosition().X, Teleport->GetPosition().Y};
    record.looping = Looping;
}

// Once for each traveller, at both ends: a runner that has passed is far from where it went in.
void GameplayTeleporter::React() {
    const size_t travellers = GetState().Excluded.size();
    // Compares with the highest count heard so far, so a list that shrinks in a rollback and grows
    // back to the same size stays silent. Two travellers in one frame share one sound.
    if (!Looping && travellers > _heardTravellers) {
        _heardTravellers = travellers;
        PlaySound("Portal");
        if (Teleport) QelmAudioPooler::PlaySound(Teleport, "Portal", AudioSpatialMode::StayStereo, true);
    }
    ApplyAnimationData(GetGameplay().GetAnimation()->TriggerTriggered);
}

void GameplayAI::Describe(Qelm::TerrainChunk& record, Export&) const {
    const auto byDifficulty = [](const std::array<float, 4>& chances) {
        std::vector<Qelm::AIVolumePerDifficulty> settings;
        // The size before the push is the difficulty: the first chance gets 0, the fourth 3. The
        // arrays must therefore keep the order of BotDifficultySetting.
        for (const float chance : chances)
            settings.push_back(
                {static_cast<Qelm::BotDifficultySetting>(settings.size()), NOX::FixedMath::Create(chance)});
        return settings;
    };
    record.AI = true;
    record.AllowJump = AllowJump;
    record.AllowPowerup = AllowPowerup;
    record.JumpPercentages = byDifficulty(JumpPercentages);
    record.SlamPercentages = byDifficulty(SlamPercentages);
}

}  // namespace Vantrell::Game
