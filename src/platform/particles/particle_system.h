// Many small sprites that are thrown, drift and fade, all in one draw call. Cameras see them; with a ParticleImage as
// the object's look they are drawn in its canvas instead.
//   {"component": "ParticleSystem", "_sprites": ["Particles/Star"], "_burst": 12, "_life": [0.4, 0.7],
//    "_speed": [4, 9], "_size": 0.6, "_drag": 3, "_sizeOverLife": [1, 1, 0], "_whenDone": "Destroy"}
// In data each public field is written like _maxCount. All lengths, gravity included, grow with the object's scale.
// Particles move after OnLateFrame, and are gone when the component stops working.
#pragma once

#include <optional>
#include <random>

#include "foundation/event.h"
#include "platform/art/gradient.h"
#include "platform/art/sprite.h"
#include "platform/particles/particle.h"
#include "platform/physics/scene_collider.h"
#include "platform/renderers/renderer.h"

namespace Vantrell {

class ParticleSystem;

enum class EmitterShape : uint8_t { Disc, Box, Ring };  // on a ring they begin where their direction points to
constexpr auto DeclaredNames(EmitterShape) {
    using enum EmitterShape;
    return std::array{std::pair{Disc, "Disc"}, std::pair{Box, "Box"}, std::pair{Ring, "Ring"}};
}

// What becomes of the object when the last particle of the system, and of those below it, is gone.
enum class WhenDone : uint8_t { Stay, Deactivate, Destroy };
constexpr auto DeclaredNames(WhenDone) {
    using enum WhenDone;
    return std::array{std::pair{Stay, "Stay"}, std::pair{Deactivate, "Deactivate"}, std::pair{Destroy, "Destroy"}};
}

enum class ParticleMoment : uint8_t { Birth, Collision, Death };
constexpr auto DeclaredNames(ParticleMoment) {
    using enum ParticleMoment;
    return std::array{std::pair{Birth, "Birth"}, std::pair{Collision, "Collision"}, std::pair{Death, "Death"}};
}

// Another system, as a rule without a rate or burst of its own, that emits where something happens to a particle.
struct SubEmitter {
    Ref<ParticleSystem> System;
    ParticleMoment At = ParticleMoment::Death;
    int Count = 1;

    static constexpr auto Fields() {
        return FieldList(Field("system", &SubEmitter::System), Field("at", &SubEmitter::At),
                         Field("count", &SubEmitter::Count));
    }
};

struct ParticleCollision {
    int LayerMask = MaskOf(TerrainLayer);
    float Bounce = 0.4f;
    float LifeLoss = 0;     // a share of its whole life
    float RadiusScale = 1;  // of half its size

    static constexpr auto Fields() {
        return FieldList(Field("layerMask", &ParticleCollision::LayerMask), Field("bounce", &ParticleCollision::Bounce),
                         Field("lifeLoss", &ParticleCollision::LifeLoss),
                         Field("radiusScale", &ParticleCollision::RadiusScale));
    }
};

// What a single emission has instead of what the system would draw.
struct EmitValues {
    std::optional<Vector3> Position{};  // in the world: where the emitter's shape lies
    std::optional<float> Turn{}, Size{};
};

class ParticleSystem final : public Renderer {
public:
    static const ObjectType<ParticleSystem> Type;

    // When they come
    bool PlaysOnAwake = true;  // whenever it begins to work
    float Duration = 1;
    bool Loops = false;
    bool IsPrewarmed = false;  // it begins as if it had long been playing
    float Delay = 0;
    bool IsEmitting = true;  // else the time passes without new particles
    int Burst = 0;           // at the beginning of each round
    float Rate = 0;          // in a second
    float RateOverDistance = 0;
    int MaxCount = 500;
    std::optional<uint32_t> Seed;  // with one, each play is the same
    Vantrell::WhenDone WhenDone = WhenDone::Stay;

    // How they begin
    EmitterShape Shape = EmitterShape::Disc;
    Vector3 Area;          // the size of the shape
    float Direction = 90;  // degrees counter-clockwise from the object's X
    float Spread = 360;    // the whole fan
    FloatRange Life = 1, Speed = 0, Size = 1, Turn = 0, Spin = 0;
    Gradient StartColor = Color::White;  // each takes one of the colours,
    bool MixesColors = false;            // or any between them

    // How they move
    bool IsInWorld = false;  // they stay behind when the object moves
    float Gravity = 0;       // down in the world, in units a second squared
    float Drag = 0;          // 1 leaves about a third of the speed after a second
    float Sway = 0;          // how far they swing to each side
    std::optional<ParticleCollision> Collision;
    std::vector<SubEmitter> SubEmitters;
    Event<const SceneHit&> OnCollision;

    // How they look. Values over life are factors, spread evenly from birth to death.
    std::vector<Ref<Sprite>> Sprites;  // each takes one
    std::vector<float> SizeOverLife, AlphaOverLife;
    Gradient ColorOverLife = Color::White;
    float Tumble = 0;              // turns a second around its own upright axis, as of a coin
    std::optional<float> Stretch;  // it points its X where it flies, and is longer by the way of so many seconds

    // These four include the systems below the object. Play does nothing to a system that emits.
    void Play();
    void Stop();  // the living particles live on
    void Clear();
    bool IsAlive() const;  // it emits or has particles

    bool IsPlaying() const;                  // it emits, or it ran out by itself and has particles left
    float GetTime() const { return _time; }  // within the round; it stays at Duration when that is over

    void Emit(int count, const EmitValues& values = {});
    int GetParticleCount() const { return static_cast<int>(_particles.size()); }
    // The oldest first, and free to be changed. One without remaining life goes in the next step.
    std::span<Particle> GetParticles() { return _particles; }
    // One step at once, of this system alone.
    void Simulate(float seconds);

    // The quads as seen along a direction, in the coordinates of the particles.
    void Build(Mesh& mesh, Vector3 forward, float pixelsPerUnit, Color tint = Color::White) const;
    bool IsSeenBy(const Camera* camera) const override;
    void Paint(Painter& painter) override;

private:
    enum class Phase : uint8_t { Stopped, Emitting, RunningOut };

    void OnEnable() override;
    void OnDisable() override;
    void Check(JsonMistakes& mistakes) const;
    void EmitOnce(int count) { Emit(count); }

    void Start();
    void RunEmitter(float seconds);
    void Bear(const EmitValues& values);
    void Move(float seconds);
    void Collide(Particle& particle, Vector3 before);
    void Note(ParticleMoment moment, const Particle& particle);
    void TellOthers();
    float Draw(FloatRange range);
    float GetUnit() const;     // a length of 1, in the coordinates of the particles
    Matrix GetMatrix() const;  // from those to the world
    void NoteNewLook() const;

    std::vector<Particle> _particles;
    Phase _phase = Phase::Stopped;
    float _time = 0, _wait = 0;
    float _owed = 0;  // of the next particle
    bool _isBurstDue = false;
    std::optional<Vector3> _lastPlace;
    std::minstd_rand _numbers;
    std::vector<std::pair<ParticleMoment, Vector3>> _moments;  // that the sub-emitters are still to hear of
    std::vector<SceneHit> _hits;
    Mesh _mesh;
};

}  // namespace Vantrell
