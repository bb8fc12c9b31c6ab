/*
 * Turns the settings of pads, jellies and mushrooms into speeds for the simulation, and plays
 * their sounds and animations when it reports a hit. All three share Describe and React, which ask
 * the virtual GetKind for the chunk type and the sound. Pads alone also hum while the local player
 * is near, through a pooled voice that is held in _hum.
 */
#include "race/track/objects/speed_pads.h"

#include "app/audio/audio_pool.h"
#include "foundation/services/chance.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

// The innermost structs come first, because a deduced return type must be known before an
// enclosing list can use it.
constexpr auto GameplaySpeed::SpeedBoostData::AdditiveSettings::Fields() {
    using Self = AdditiveSettings;
    return FieldList(Field<&Self::SignHorizontalVelocity>(), Field<&Self::MinimumSpeedBoost>(),
                     Field<&Self::MaximumSpeedBoost>(), Field<&Self::AddedSpeedBoost>());
}

constexpr auto GameplaySpeed::SpeedBoostData::AbsoluteSettings::Fields() {
    return FieldList(Field<&AbsoluteSettings::SpeedBoost>());
}

constexpr auto GameplaySpeed::SpeedBoostData::Fields() {
    using Self = SpeedBoostData;
    return FieldList(Field<&Self::HorizontalForceType>(), Field<&Self::VerticalForceType>(), Field<&Self::Additive>(),
                     Field<&Self::Absolute>(), Field<&Self::SpeedBoostVector>(), Field<&Self::SpeedBoostSlam>(),
                     Field<&Self::UseOwnSlamVector>(), Field<&Self::SpeedBoostSlamVector>(),
                     Field<&Self::PitchVariance>(), Field<&Self::PitchVarianceSpeed>());
}

const ObjectType<GameplaySpeed> GameplaySpeed::Type{"GameplaySpeed", GameplayActor::Type,
                                                    Field<&GameplaySpeed::SpeedBoost>(),
                                                    Field<&GameplaySpeed::VelocityTakeOverInFrames>()};
// These two add no fields; what sets them apart from a pad is GetKind.
const ObjectType<BouncyJelly> BouncyJelly::Type{"BouncyJelly", GameplaySpeed::Type};
const ObjectType<Mushroom> Mushroom::Type{"Mushroom", GameplaySpeed::Type};

Vector3 GameplaySpeed::GetPitchVariance(bool max) const {
    if (SpeedBoost.SpeedBoostVector == Vector3()) return {};
    // Half of the variance goes to either side: 30 degrees give a turn of 15 for the minimum and
    // of -15 for the maximum.
    const Quaternion turn = Quaternion::FromEuler({0, 0, SpeedBoost.PitchVariance / (max ? -2 : 2)});
    return turn * (SpeedBoost.SpeedBoostVector - GetTransform().GetPosition());
}

void GameplaySpeed::Push(Debris& piece) const {
    piece.AddForce(SpeedBoost.SpeedBoostVector * static_cast<float>(10 + Current<Chance>().Next(90)));
}

void GameplaySpeed::Describe(Qelm::TerrainChunk& record, Export&) const {
    const SpeedBoostData& boost = SpeedBoost;
    const Quaternion turn = GetTransform().GetRotation();
    const auto exact = [](Vector3 vector) { return Qelm::Vector2D(vector.X, vector.Y); };
    // Drops the length of the direction and puts the speed in its place: (3, 4, 0) at speed 10
    // gives (6, 8) on an object that isn't turned. A direction of almost no length gives zero
    // instead of a division by it.
    const auto velocity = [&](Vector3 direction, float speed) {
        const Vector3 turned = turn * direction;
        const float length = turned.Length();
        if (length <= 1e-5f) return Qelm::Vector2D();
        return Qelm::Vector2D(turned.X / length, turned.Y / length) * NOX::FixedMath::Create(speed);
    };

    DescribeAsPassable(record);
    record.Type = GetKind().Type;
    record.TriggerHitAnimation = record.Type != Qelm::ChunkType::SpeedPad;
    record.VelocityTakeOverDuration = VelocityTakeOverInFrames;
    record.SpeedPadForceTypeHorizontal = boost.HorizontalForceType;
    record.SpeedPadForceTypeVertical = boost.VerticalForceType;
    record.speedBoost = velocity(boost.SpeedBoostVector, boost.Absolute.SpeedBoost);
    // Without its own vector a slam goes the ordinary way, but still at the slam's speed.
    record.speedBoostSlam =
        velocity(boost.UseOwnSlamVector ? boost.SpeedBoostSlamVector : boost.SpeedBoostVector, boost.SpeedBoostSlam);
    record.SignAdditiveHorizontalVelocity = boost.Additive.SignHorizontalVelocity;
    record.speedPadBoostMin = {boost.Additive.MinimumSpeedBoost, 0.0f};
    record.speedPadBoostMax = {boost.Additive.MaximumSpeedBoost, 0.0f};
    // Here the lengths do count, as X and Y hold two separate speeds. The defaults give (30, 1),
    // and (-1, 30) on an object turned by 90 degrees.
    record.speedPadBoostAdded =
        exact(turn * Vector3(boost.Additive.AddedSpeedBoost, boost.Absolute.SpeedBoost, boost.SpeedBoostVector.Z));
    record.speedBoostMin = exact(GetPitchVariance(false));
    record.speedBoostMax = exact(GetPitchVariance(true));
    record.speedBoostFreq = NOX::FixedMath::Create(boost.PitchVarianceSpeed);
}

void GameplaySpeed::React() {
    Qelm::GameplayEntityAnimationData& flags = *GetGameplay().GetAnimation();
    // Both flags are applied even at zero, but just a raised one sounds.
    for (Qelm::AnimationData::Data* flag : {&flags.SpeedPadSlammed, &flags.SpeedPadTriggered}) {
        if (flag->Value > 0) PlaySound(GetKind().Sound);
        ApplyAnimationData(*flag);
    }
    if (GetKind().Type == Qelm::ChunkType::SpeedPad) Hum();
}

// Only near the player, since a track has many pads and the pool few voices.
void GameplaySpeed::Hum() {
    // The gap between the two distances keeps the hum from flickering at the border: at 13 units a
    // playing hum goes on and a silent pad stays silent.
    constexpr float begin = 12, end = 15;
    const Transform* player = QelmAudioPooler::GetLocalPlayerView();
    // Without a local player the distance counts as the end, so the hum stops.
    const float distance = player ? (player->GetPosition() - GetTransform().GetPosition()).XY().Length() : end;
    if (!_hum && distance < begin) {
        // The sound isn't forced, so as long as _hum is empty the next call within range asks
        // again.
        _hum = QelmAudioPooler::PlaySound(&GetTransform(), "SpeedpadAmbient", AudioSpatialMode::FollowStereo,
                                          /*forcePlay=*/false, /*loop=*/true);
    } else if (distance >= end) {
        _hum.Stop(/*allowFadeOut=*/true);
    }
}

}  // namespace Vantrell::Game
