/*
 * Lets particles spill out of one element and then gathers them into another, telling listeners
 * how much has arrived. Spawn clones the template, has the subclass turn the count into a burst or
 * a rate, and starts the flight. OnLateFrame then holds particles at the end of their life until
 * emission is over and steers each to the target. _homing runs parallel to the particle list, so
 * no particle may die on the way. Finish ends the flight and destroys the object.
 */
#include "widgets/currency/currency_juice.h"

#include <algorithm>

#include "app/audio/ui_sounds.h"
#include "foundation/log.h"
#include "foundation/plain_log.h"
#include "model/items/item_kinds.h"
#include "platform/canvas/canvas.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

namespace {

using Core::Log::Severity;
using Core::Log::WriteLine;

constexpr float lifeLeftAtTurn = 0.1f;  // seconds

Vector2 MiddleOnScreen(const Transform& element) { return GetScreenRect(element).Center(); }

}  // namespace

const ObjectType<CurrencyJuice> CurrencyJuice::Type{
    "CurrencyJuice",
    Field<&CurrencyJuice::_gravityDuration>(),
    Field<&CurrencyJuice::_gravityEase>(),
};
const ObjectType<CurrencyJuiceBurst> CurrencyJuiceBurst::Type{"CurrencyJuiceBurst", CurrencyJuice::Type};
const ObjectType<CurrencyJuiceEmission> CurrencyJuiceEmission::Type{"CurrencyJuiceEmission", CurrencyJuice::Type};

// Returns null if the template, an active root canvas or the juice component is missing. Neither
// callback is attached then, so a caller that waits for onComplete has to check the result.
CurrencyJuice* CurrencyJuice::Spawn(Transform& from, Transform& to, int count, int currencyProductId, JuiceTick onFill,
                                    std::function<void()> onComplete,
                                    const std::function<void(ParticleSystem&)>& onInit) {
    const SceneObject* original = FindTemplate("Prefabs/UI/CurrencyJuice");
    if (!original || !original->GetComponent<ParticleSystem>()) {
        WriteLine(Severity::Error, "CurrencyJuice does not exist in Resources/Prefabs/UI/!");
        return nullptr;
    }
    const Canvas* screen = Canvas::FindRoot(from.GetObject());
    if (!screen || !screen->GetObject()->IsActive()) return nullptr;

    SceneObject* object = original->Clone(screen->GetObject());
    object->GetTransform().SetPosition(from.ToWorld({from.GetRect().Center(), 0}));
    ParticleSystem& particles = *object->GetComponent<ParticleSystem>();
    // Runs before the icon and the count are set, so a MaxCount changed here takes part in the
    // clamp below, while Sprites are replaced if the product has an icon.
    if (onInit) onInit(particles);
    auto* juice = object->GetComponent<CurrencyJuice>();
    if (!juice) {
        WriteLine(Severity::Warning, "CurrencyJuice has no CurrencyJuice component! Juice will not function properly.");
        particles.Play();
        return nullptr;
    }

    if (Sprite* icon = QelmSpriteMapper::Instance().GetProductIcon(currencyProductId)) particles.Sprites = {icon};
    // With a MaxCount of 50, a count of 80 becomes 50 and one of -3 becomes 0.
    juice->PrepParticle(particles, std::clamp(count, 0, particles.MaxCount));
    juice->_particle = &particles;
    juice->_from = &from;
    juice->_to = &to;
    if (onFill) juice->OnFillEvent.Add(std::move(onFill));
    if (onComplete) juice->OnCompleteEvent.Add(std::move(onComplete));
    juice->Play();
    PlaySplashSound(currencyProductId);
    return juice;
}

void CurrencyJuiceBurst::PrepParticle(ParticleSystem& particles, int count) {
    // A template without a burst keeps its own emission, and the count has no effect.
    if (particles.Burst == 0) {
        return WriteLine(Severity::Warning, "CurrencyJuice has no burst emission! Count will not function properly.");
    }
    particles.Burst = count;
}

void CurrencyJuiceEmission::PrepParticle(ParticleSystem& particles, int count) {
    if (!particles.IsEmitting) return WriteLine(Severity::Warning, "CurrencyJuice has no emission!");
    // Rounded up with a little extra, so that the count is reached within the duration: 10 over 2
    // seconds gives 5.1 and thus a rate of 6. Duration must be above 0.
    particles.Rate = std::ceil(static_cast<float>(count) / particles.Duration + 0.1f);
}

void CurrencyJuice::PlaySplashSound(int productId) {
    constexpr std::pair<int, std::string_view> sounds[] = {
        {Items::Coins, "CoinsSplash"},
        {Items::Gems, "GemsSplash"},
        {Items::PawTokens, "PawTokensSplash"},
        {Items::Trophies, "TrophiesSplash"},
        {Items::Sparks, "AnimalExperienceSplash"},
        {Items::AccountExperience, "AnimalExperienceSplash"},
        {Items::AnyAnimalsExperience, "AnimalExperienceSplash"},
    };
    const auto* sound = std::ranges::find(sounds, productId, &std::pair<int, std::string_view>::first);
    if (sound != std::end(sounds)) return PlayUiSound(sound->second);
    // Animal experience is recognised by a check and not by one id, so it can't stand in the
    // table. Other products are logged and stay silent.
    if (ItemKinds::IsAnimalExperience(productId)) return PlayUiSound("AnimalExperienceSplash");
    Core::Log::Loggers::Game.Info("Unhandled splash sound {0}", productId);
}

void CurrencyJuice::Play() {
    _homing.clear();
    _completionCount = 0;
    _isFlying = true;
    _particle->Stop();
    // Particles that came out before the count and the icon were set must not join this flight.
    _particle->Clear();
    _particle->Play();
}

// Just before the particles make their own step.
void CurrencyJuice::OnLateFrame() {
    if (!_isFlying) return;
    // Worked out anew in each frame, so a moving target is followed. If either element is gone or
    // the point can't be converted, the flight ends early, yet still counts as complete.
    const auto target = _from && _to ? ScreenToLocal(GetTransform(), MiddleOnScreen(*_to)) : std::nullopt;
    if (!target) return Finish();

    // Steering waits for the end of emission, so that the number of particles, by which progress
    // is divided, is final.
    const bool areAllOut = _particle->GetTime() >= _particle->Duration;
    // With a step of 0.02 the life is set to 0.12; the particles' own step leaves 0.10, and the
    // next frame tops it up again.
    const float lifeToOutlastStep = FrameTime::Now().Step + lifeLeftAtTurn;
    const std::span<Particle> particles = _particle->GetParticles();
    _homing.resize(particles.size());
    for (size_t i = 0; i < particles.size(); ++i) {
        Particle& particle = particles[i];
        // Particles with life to spare still fly by themselves; once steered, a particle stays
        // steered even if a shorter step lowers the limit.
        if (particle.RemainingLife > lifeToOutlastStep && !_homing[i]) continue;
        particle.RemainingLife = lifeToOutlastStep;
        if (!areAllOut) continue;
        if (!_homing[i]) _homing[i] = Homing{particle.Position.XY()};
        Steer(particle, *_homing[i], *target);
    }
    // With no particles at all both sides are 0, and the flight finishes once the duration is
    // over.
    if (areAllOut && _completionCount == std::ssize(_homing)) Finish();
}

void CurrencyJuice::Steer(Particle& particle, Homing& homing, Vector2 target) {
    if (homing.hasArrived) return;
    homing.seconds += FrameTime::Now().Step;
    // Otherwise the particles' own step would push it off the path set here.
    particle.Velocity = {};
    // A duration of 0 skips this branch, so the particle arrives at once and nothing is divided by
    // zero.
    if (homing.seconds < _gravityDuration) {
        const float way = Eased(_gravityEase, homing.seconds / _gravityDuration);
        // The start is fixed while the target may move: from 0 to 100, an eased way of 0.25 gives
        // 25.
        particle.Position = {homing.start + (target - homing.start) * way, 0};
        return;
    }
    homing.hasArrived = true;
    // Hidden, not removed, since removing it would shift the indices shared with _homing.
    particle.Size = 0;
    // Four particles report 0.25, 0.5, 0.75 and 1.
    OnFillEvent.Raise(static_cast<float>(++_completionCount) / static_cast<float>(_homing.size()));
}

void CurrencyJuice::Finish() {
    // Keeps a further late frame from finishing a second time.
    _isFlying = false;
    GetObject()->Destroy();
    OnCompleteEvent.Raise();
}

// A flight cut short by its screen being hidden ends here, with OnGoneEvent but without
// OnCompleteEvent. Whatever must happen in either case belongs on OnGoneEvent.
void CurrencyJuice::OnDisable() {
    GetObject()->Destroy();
    OnGoneEvent.Raise();
}

}  // namespace Vantrell::Game
