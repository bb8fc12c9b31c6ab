// What a knock-out leaves on the track: rays from its object find the ground and walls around, which get marks, and a
// few loose pieces fly off. All of it is left to chance, and may differ from device to device.
#pragma once

#include <optional>
#include <vector>

#include "platform/particles/particle_system.h"

namespace Vantrell::Game {

struct SplatRayDirectionData {
    Vector2 Dir;                                // its length scales the ray
    std::vector<Ref<Sprite>> Sprites;           // flat marks, which stay to the end of the race
    std::vector<Ref<ParticleSystem>> Emitters;  // without those: marks that lie along the surface and fade
    float EmitterChance = 1;
    float HeightVariation = 0.25f;

    static constexpr auto Fields();
};

class SplatEffect : public Component {
public:
    static const ObjectType<SplatEffect> Type;

    // Near marks come late in the range of seconds, far ones early.
    virtual void Activate(FloatRange delayRange);
    void ActivateBones(int most) const;  // none with low quality

protected:
    void OnFrame() override { ApplyHits(); }
    void ApplyHits();

private:
    struct SplatHitData {
        SceneHit Surface;
        const SplatRayDirectionData* Direction = nullptr;
        float Nearness = 0;  // 0 at the end of the ray, 1 at its start
        float Delay = 0;
        int ExtraSplats = 0;
    };

    std::optional<SplatHitData> CheckDirection(const SplatRayDirectionData& direction) const;
    void Mark(const SplatHitData& hit) const;

    std::vector<SplatRayDirectionData> _directionData;
    float _rayDistance = 3;
    FloatRange _extraSplats;  // for a hit at the end of its ray
    float _extraSplatVariation = 0.5f;
    float _minRandom = 0.25f;                // of a particle's size within its range
    std::vector<Ref<Sprite>> _splatSprites;  // for directions that have no mark of their own
    std::vector<Ref<SceneObject>> _boneTemplates;
    float _boneForce = 100;

    FloatRange _delayRange;
    std::vector<SplatHitData> _hits;  // that wait
};

// Leaves its marks at once.
class ScorchEffect final : public SplatEffect {
public:
    static const ObjectType<ScorchEffect> Type;

    void Activate(FloatRange delayRange) override;

private:
    void OnFrame() override {}
};

}  // namespace Vantrell::Game
