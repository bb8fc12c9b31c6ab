// What gives a runner speed: pads that push along the ground, mushrooms that throw up, jellies that throw forwards.
#pragma once

#include "app/audio/pooled_source.h"
#include "platform/physics/debris.h"
#include "race/track/objects/gameplay_actor.h"

namespace Vantrell::Qelm {

constexpr auto DeclaredNames(PadForce) {
    return std::array{std::pair{PadForce::Additive, "Additive"}, std::pair{PadForce::Absolute, "Absolute"}};
}

}  // namespace Vantrell::Qelm

namespace Vantrell::Game {

class GameplaySpeed : public GameplayActor {
public:
    static const ObjectType<GameplaySpeed> Type;

    // Speeds are units a second. Directions turn with the object, and their lengths don't count.
    struct SpeedBoostData {
        struct AdditiveSettings {
            bool SignHorizontalVelocity = false;
            float MinimumSpeedBoost = 15, MaximumSpeedBoost = 15, AddedSpeedBoost = 30;
            static constexpr auto Fields();
        };
        struct AbsoluteSettings {
            float SpeedBoost = 1;  // an additive vertical force adds it
            static constexpr auto Fields();
        };

        Qelm::PadForce HorizontalForceType{}, VerticalForceType{};
        AdditiveSettings Additive;
        AbsoluteSettings Absolute;
        Vector3 SpeedBoostVector{1, 0, 0};
        float SpeedBoostSlam = 0;
        bool UseOwnSlamVector = false;
        Vector3 SpeedBoostSlamVector{0, 1, 0};
        float PitchVariance = 0;  // degrees
        float PitchVarianceSpeed = 0;
        static constexpr auto Fields();
    };

    SpeedBoostData SpeedBoost;
    int VelocityTakeOverInFrames = 0;  // for so long nothing changes the speed that it has given

    Vector3 GetPitchVariance(bool max) const;
    void Push(Debris& piece) const;  // for what tells that it has touched the pad
    void Describe(Qelm::TerrainChunk& record, Export& track) const final;

private:
    struct Kind {
        Qelm::ChunkType Type;
        std::string_view Sound;
    };
    friend class BouncyJelly;
    friend class Mushroom;

    virtual Kind GetKind() const { return {Qelm::ChunkType::SpeedPad, "speedpad_activate"}; }
    void OnDisable() override { _hum.Stop(); }
    void React() final;
    void Hum();

    PlayingSound _hum;
};

class BouncyJelly final : public GameplaySpeed {
public:
    static const ObjectType<BouncyJelly> Type;

private:
    Kind GetKind() const override { return {Qelm::ChunkType::Jelly, "BouncyJelly"}; }
};

class Mushroom final : public GameplaySpeed {
public:
    static const ObjectType<Mushroom> Type;

private:
    Kind GetKind() const override { return {Qelm::ChunkType::Mushroom, "Mushroom"}; }
};

}  // namespace Vantrell::Game
