// Coins, gems and their like that burst out of one element and then home in on another. Most callers want
// flying_reward.h, which also lets the counter count. The particles are the template Prefabs/UI/CurrencyJuice: its
// lifetimes decide when they turn towards the target, and its most particles stand for any larger amount.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "platform/particles/particle_system.h"
#include "platform/tweens/ease.h"

namespace Vantrell::Game {

class CurrencyJuice : public Component {
public:
    static const ObjectType<CurrencyJuice> Type;
    using JuiceTick = std::function<void(float arrivedShare)>;

    // Over the screen of `from`. It is complete when all have arrived, or early when one of the two elements is gone.
    // Null, and nobody is called, when `from` is in no active canvas or the template is of no use.
    static CurrencyJuice* Spawn(Transform& from, Transform& to, int count, int currencyProductId, JuiceTick onFill = {},
                                std::function<void()> onComplete = {},
                                const std::function<void(ParticleSystem&)>& onInit = {});
    static void PlaySplashSound(int productId);

    void Play();  // from the beginning

    Event<float> OnFillEvent;  // with each particle that arrives
    Event<> OnCompleteEvent;
    Event<> OnGoneEvent;  // in any case, also when its screen is closed before it is complete

protected:
    virtual void PrepParticle(ParticleSystem& particles, int count) = 0;

private:
    struct Homing {
        Vector2 start;
        float seconds = 0;
        bool hasArrived = false;
    };

    void OnLateFrame() override;
    void OnDisable() override;
    void Steer(Particle& particle, Homing& homing, Vector2 target);
    void Finish();

    float _gravityDuration = 1;  // seconds from the turn to the target
    Ease _gravityEase = Ease::InBack;

    Ref<Transform> _from, _to;
    Ref<ParticleSystem> _particle;
    std::vector<std::optional<Homing>> _homing;  // for each particle; none dies, so they keep their places
    int _completionCount = 0;
    bool _isFlying = false;
};

// All at once.
class CurrencyJuiceBurst final : public CurrencyJuice {
public:
    static const ObjectType<CurrencyJuiceBurst> Type;

private:
    void PrepParticle(ParticleSystem& particles, int count) override;
};

// One after another, over the duration of the particle system.
class CurrencyJuiceEmission final : public CurrencyJuice {
public:
    static const ObjectType<CurrencyJuiceEmission> Type;

private:
    void PrepParticle(ParticleSystem& particles, int count) override;
};

}  // namespace Vantrell::Game
