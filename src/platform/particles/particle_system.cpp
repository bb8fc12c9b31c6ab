/*
 * Bears, moves and ends particles, one step per frame. ParticleSystems holds the enabled systems
 * and calls Simulate on each that works; this moves the living particles first, then runs the
 * emitter, so newborn ones stay where they appeared until the next step. Births, deaths and
 * collisions are gathered during the step and passed on by TellOthers afterwards, when no loop
 * over the particles is running. Start leads from Stopped to Emitting, and a system that does not
 * loop goes on to RunningOut until its last particle is gone.
 */
#include "platform/particles/particle_system.h"

#include <algorithm>

#include "foundation/services/chance.h"
#include "platform/frame/world.h"
#include "platform/objects/object_fields.h"

namespace Vantrell {

namespace {

// The least length of a round, which also keeps fmod in RunEmitter from dividing by zero.
constexpr float shortestRound = 0.01f;
constexpr float warmingStep = 0.05f;

class ParticleSystems final : public FrameSystem {
public:
    static const FrameSystemType<ParticleSystems> Type;
    std::vector<Ref<ParticleSystem>> Working;

    void Run(FrameStage) override {
        // OnEnable and OnDisable change Working, which would upset a loop over it. A system
        // enabled during this pass takes its first step in the next.
        _due = Working;  // one that is done may switch others off
        for (const Ref<ParticleSystem>& system : _due) {
            if (system && system->IsWorking()) system->Simulate(FrameTime::Now().Step);
        }
    }

private:
    std::vector<Ref<ParticleSystem>> _due;
};

const FrameSystemType<ParticleSystems> ParticleSystems::Type({FrameStage::LateFrame});

Vector2 Heading(float degrees) { return {std::cos(degrees * DegreesToRadians), std::sin(degrees * DegreesToRadians)}; }

std::vector<ParticleSystem*> WithThoseBelow(const ParticleSystem& system) {
    return system.GetObject()->GetComponentsInChildren<ParticleSystem>(Inactive::Include);
}

}  // namespace

const ObjectType<ParticleSystem> ParticleSystem::Type{
    "ParticleSystem",
    Renderer::Type,
    Field("_playsOnAwake", &ParticleSystem::PlaysOnAwake),
    Field("_duration", &ParticleSystem::Duration),
    Field("_loops", &ParticleSystem::Loops),
    Field("_isPrewarmed", &ParticleSystem::IsPrewarmed),
    Field("_delay", &ParticleSystem::Delay),
    Field("_isEmitting", &ParticleSystem::IsEmitting),
    Field("_burst", &ParticleSystem::Burst),
    Field("_rate", &ParticleSystem::Rate),
    Field("_rateOverDistance", &ParticleSystem::RateOverDistance),
    Field("_maxCount", &ParticleSystem::MaxCount),
    Field("_seed", &ParticleSystem::Seed),
    Field("_whenDone", &ParticleSystem::WhenDone),
    Field("_shape", &ParticleSystem::Shape),
    Field("_area", &ParticleSystem::Area),
    Field("_direction", &ParticleSystem::Direction),
    Field("_spread", &ParticleSystem::Spread),
    Field("_life", &ParticleSystem::Life),
    Field("_speed", &ParticleSystem::Speed),
    Field("_size", &ParticleSystem::Size),
    Field("_turn", &ParticleSystem::Turn),
    Field("_spin", &ParticleSystem::Spin),
    Field("_startColor", &ParticleSystem::StartColor),
    Field("_mixesColors", &ParticleSystem::MixesColors),
    Field("_isInWorld", &ParticleSystem::IsInWorld),
    Field("_gravity", &ParticleSystem::Gravity),
    Field("_drag", &ParticleSystem::Drag),
    Field("_sway", &ParticleSystem::Sway),
    Field("_collision", &ParticleSystem::Collision),
    Field("_subEmitters", &ParticleSystem::SubEmitters),
    Required("_sprites", &ParticleSystem::Sprites),
    Field("_sizeOverLife", &ParticleSystem::SizeOverLife),
    Field("_alphaOverLife", &ParticleSystem::AlphaOverLife),
    Field("_colorOverLife", &ParticleSystem::ColorOverLife),
    Field("_tumble", &ParticleSystem::Tumble),
    Field("_stretch", &ParticleSystem::Stretch),
    Operation<&ParticleSystem::Play>(),
    Operation<&ParticleSystem::Stop>(),
    Operation<&ParticleSystem::Clear>(),
    Operation("Emit", &ParticleSystem::EmitOnce),
    CheckedBy<&ParticleSystem::Check>(),
};

// These mistakes are merely reported. RunEmitter and Bear set their own limits for Duration, Life
// and Burst, so a system with wrong data still runs.
void ParticleSystem::Check(JsonMistakes& mistakes) const {
    if (Duration < shortestRound) mistakes.Add("_duration", "it must be 0.01 or more");
    if (Life.Lowest <= 0 || Life.Highest <= 0) mistakes.Add("_life", "it must be above 0");
    if (Burst > MaxCount) mistakes.Add("_burst", "it is more than _maxCount");
    for (const SubEmitter& sub : SubEmitters) {
        if (!sub.System || sub.System == this) mistakes.Add("_subEmitters", "each needs another system");
        if (sub.At == ParticleMoment::Collision && !Collision) mistakes.Add("_subEmitters", "there is no _collision");
    }
}

// Playing

void ParticleSystem::OnEnable() {
    Renderer::OnEnable();
    Current<World>().Get<ParticleSystems>().Working.emplace_back(this);
    // Seeded here as well as in Start, because Emit may bear particles in a system that was never
    // started.
    _numbers.seed(Seed.value_or(Current<Chance>().Next(INT32_MAX)));
    if (PlaysOnAwake) Start();
}

void ParticleSystem::OnDisable() {
    Renderer::OnDisable();
    std::erase(Current<World>().Get<ParticleSystems>().Working, this);
    _phase = Phase::Stopped;
    // No deaths are noted here, so switching a system off sets off no sub-emitters.
    _particles.clear();
    NoteNewLook();
}

void ParticleSystem::Start() {
    // Playing again while emitting changes nothing. From the other phases it starts afresh, and
    // particles still alive stay.
    if (_phase == Phase::Emitting || !IsWorking()) return;
    // With a Seed, each start begins the same sequence of numbers again.
    if (Seed) _numbers.seed(*Seed);
    _phase = Phase::Emitting;
    _time = _owed = 0;
    _wait = Delay;
    _isBurstDue = true;
    // Forgetting the last place keeps a move made between two plays from counting as distance.
    _lastPlace.reset();
    // Runs for as long as the longest life, so that a loop begins as if it had been going on: a
    // highest Life of 2 takes about 40 steps. A Delay uses up part of this time.
    for (float time = 0; IsPrewarmed && Loops && time < Life.Highest; time += warmingStep) {
        Move(warmingStep);
        RunEmitter(warmingStep);
    }
    // What happened while warming up is not told to anyone.
    _moments.clear();
    _hits.clear();
}

void ParticleSystem::Play() {
    for (ParticleSystem* system : WithThoseBelow(*this)) system->Start();
}

void ParticleSystem::Stop() {
    // Births from the emitter end, but living particles go on to their natural end.
    for (ParticleSystem* system : WithThoseBelow(*this)) system->_phase = Phase::Stopped;
}

void ParticleSystem::Clear() {
    for (ParticleSystem* system : WithThoseBelow(*this)) {
        system->_particles.clear();
        system->NoteNewLook();
    }
}

bool ParticleSystem::IsPlaying() const { return _phase != Phase::Stopped; }

bool ParticleSystem::IsAlive() const {
    return std::ranges::any_of(WithThoseBelow(*this), [](const ParticleSystem* system) {
        return system->_phase == Phase::Emitting || !system->_particles.empty();
    });
}

void ParticleSystem::Simulate(float seconds) {
    // A stopped, empty system has nothing to do, unless WhenDone asks for something that is still
    // to be carried out below.
    if (seconds <= 0 || (_phase == Phase::Stopped && _particles.empty() && WhenDone == WhenDone::Stay)) return;
    const bool hadParticles = !_particles.empty();
    Move(seconds);
    if (_phase == Phase::Emitting) RunEmitter(seconds);
    // The step in which the last particle vanishes counts too, or an image would keep showing it.
    if (hadParticles || !_particles.empty()) NoteNewLook();

    // A listener may destroy this system during TellOthers, so no member may be touched before
    // self is checked.
    const Ref<ParticleSystem> self = this;
    TellOthers();
    if (!self || _phase == Phase::Emitting || !_particles.empty()) return;
    // A system that was never started and just had particles from Emit has a _time of 0, and does
    // not switch its object off.
    const bool hasPlayed = _time > 0;
    if (WhenDone == WhenDone::Stay || !hasPlayed) {
        _phase = Phase::Stopped;
    } else if (!IsAlive()) {
        // Reset first, so that the end is acted on once and an object switched on again later is
        // not taken for one that has played.
        _time = 0;
        WhenDone == WhenDone::Destroy ? GetObject()->Destroy() : GetObject()->SetActive(false);
    }
}

// Births

void ParticleSystem::RunEmitter(float seconds) {
    // The delay takes its share of the step and the rest emits: a wait of 0.03 in a step of 0.05
    // leaves 0.02.
    const float waited = std::min(_wait, seconds);
    _wait -= waited;
    seconds -= waited;
    if (_wait > 0) return;

    const float round = std::max(Duration, shortestRound);
    // A single round ends exactly at its Duration: at 0.95 of 1, a step of 0.1 counts for 0.05.
    if (!Loops) seconds = std::clamp(round - _time, 0.0f, seconds);
    const Vector3 place = GetTransform().GetPosition(), way = place - _lastPlace.value_or(place);
    _lastPlace = place;
    // The burst is used up even while IsEmitting is false, so switching that on later does not
    // bring it back.
    if (std::exchange(_isBurstDue, false) && IsEmitting) {
        for (int i = 0; i < std::min(Burst, MaxCount); ++i) Bear({});
    }
    // Fractions are carried over between steps: a Rate of 10 in steps of 0.016 owes 0.16 each
    // time, and the seventh step bears one and keeps 0.12.
    if (IsEmitting) _owed += Rate * seconds + RateOverDistance * way.Length();
    // The small addition lets a sum that rounding left just below a whole number count as that
    // number.
    const int count = static_cast<int>(std::min(_owed + 1e-3f, float(MaxCount)));
    // What MaxCount cut off is dropped down to one particle, so a long step leaves no flood for
    // later ones.
    _owed = std::min(_owed - float(count), 1.0f);
    // Along the way that the object came, or a fast one would leave clumps.
    for (int i = count - 1; i >= 0; --i)
        Bear(IsInWorld ? EmitValues{place - way * (float(i) / float(count))} : EmitValues());

    _time += seconds;
    if (_time < round - 1e-5f) return;
    _isBurstDue = Loops;
    // A time of 0.999995 in a round of 1 passes the test above. Raised to 1 it leaves 0; otherwise
    // it would stay and end the round a second time. A time of 1.03 leaves 0.03.
    _time = Loops ? std::fmod(std::max(_time, round), round) : round;
    if (!Loops) _phase = Phase::RunningOut;
}

float ParticleSystem::Draw(FloatRange range) {
    // Each call takes one number from the sequence, even for a range without width. Changing the
    // order or count of draws therefore changes how a seeded system looks.
    return std::lerp(range.Lowest, range.Highest, float(_numbers() >> 7) / (1 << 24));
}

void ParticleSystem::Emit(int count, const EmitValues& values) {
    // A stopped system emits too, without being started; the count is limited here and by the room
    // that Bear finds.
    if (!IsWorking()) return;
    for (int i = 0; i < std::min(count, MaxCount); ++i) Bear(values);
    NoteNewLook();
}

void ParticleSystem::Bear(const EmitValues& values) {
    if (std::ssize(_particles) >= MaxCount) return;
    Particle& particle = _particles.emplace_back();
    // A Direction of 90 with a Spread of 30 gives headings from 75 to 105 degrees.
    const Vector2 heading = Heading(Direction + Draw({-Spread / 2, Spread / 2}));
    // Without a box or disc, particles start on the rim, on the side to which they fly.
    Vector2 within = heading * 0.5f;
    if (Shape == EmitterShape::Box) within = Vector2{Draw({-0.5f, 0.5f}), Draw({-0.5f, 0.5f})};
    if (Shape == EmitterShape::Disc) {
        // The root spreads them evenly over the disc: a draw of 0.25 gives half the radius, which
        // encloses a quarter of the surface.
        const float reach = std::sqrt(Draw({0, 1})) / 2;
        within = Heading(Draw({0, 360})) * reach;
    }
    particle.Position = Area * Vector3(within, Draw({-0.5f, 0.5f}));
    particle.Velocity = heading * Draw(Speed);
    // The argument of value_or is drawn even when a value is given, so given values do not shift
    // the numbers that follow.
    particle.Turn = values.Turn.value_or(Draw(Turn));
    particle.Spin = Draw(Spin);
    particle.Size = values.Size.value_or(Draw(Size)) * GetUnit();
    // GetProgress divides by Life, so it must not be 0.
    particle.Life = particle.RemainingLife = std::max(Draw(Life), 1e-3f);
    particle.Lot = Draw({0, 1});
    // Drawn without colors as well, which keeps the sequence the same. Unmixed, a lot of 0.6 among
    // four colors picks index 2.
    if (const float lot = Draw({0, 1}); !StartColor.IsEmpty()) {
        particle.Color =
            MixesColors ? StartColor.At(lot) : StartColor.Colors[size_t(lot * float(StartColor.Colors.size()))];
    }

    const Transform& transform = GetTransform();
    // A given Position is a place in the world in both cases. World particles add their turned and
    // scaled offset to it; the others bring it into the object's coordinates.
    if (IsInWorld) {
        particle.Position = transform.GetMatrix().ApplyToDirection(particle.Position) +
                            values.Position.value_or(transform.GetPosition());
        particle.Velocity = transform.GetMatrix().ApplyToDirection(particle.Velocity);
    } else if (values.Position) {
        particle.Position += transform.FromWorld(*values.Position);
    }
    Note(ParticleMoment::Birth, particle);
}

// Lives

float ParticleSystem::GetUnit() const {
    // The length of the object's own unit in the world, by which sizes, gravity and sway grow with
    // a scaled object.
    return IsInWorld ? GetTransform().GetMatrix().ApplyToDirection({0, 1, 0}).Length() : 1;
}

Matrix ParticleSystem::GetMatrix() const { return IsInWorld ? Matrix() : GetTransform().GetMatrix(); }

void ParticleSystem::Move(float seconds) {
    if (_particles.empty()) return;
    // Gravity points down in the world even when the object is turned.
    const Vector3 down = IsInWorld ? Vector3(0, -GetUnit()) : GetTransform().GetRotation().Inverse() * Vector3(0, -1);
    const Vector3 fall = down * (Gravity * seconds);
    // An exponential makes drag independent of the step: two half steps slow a particle as much as
    // a whole one.
    const float slowing = std::exp(-Drag * seconds);
    for (Particle& particle : _particles) {
        const Vector3 before = particle.Position, velocity = (particle.Velocity + fall) * slowing;
        // The mean of the old and new velocity is exact for plain falling: from rest, a Gravity of
        // 10 over 0.1 seconds gives a speed of 1 and a way of 0.05.
        particle.Position += (particle.Velocity + velocity) * (seconds / 2);
        particle.Velocity = velocity;
        particle.Turn += particle.Spin * seconds;
        particle.Age += seconds;
        particle.RemainingLife -= seconds;
        // This comes before the test for death, because a collision may take the rest of the life.
        if (Collision) Collide(particle, before);
        if (particle.RemainingLife <= 0) Note(ParticleMoment::Death, particle);
    }
    std::erase_if(_particles, [](const Particle& particle) { return particle.RemainingLife <= 0; });
}

void ParticleSystem::Collide(Particle& particle, Vector3 before) {
    constexpr float grip = 0.8f;  // what a touch leaves of the speed along the ground
    const Matrix toWorld = GetMatrix();
    const Vector3 way = toWorld.ApplyToDirection(particle.Position - before);
    const float radius = toWorld.ApplyToDirection({0, particle.Size / 2 * Collision->RadiusScale}).Length();
    const float length = way.XY().Length();
    // The ray reaches a radius further than the way, so that the edge touches and not the middle.
    const auto hit = CastRay(toWorld.Apply(before), way, length + radius, Collision->LayerMask);
    if (!hit) return;

    const Vector3 velocity = toWorld.ApplyToDirection(particle.Velocity);
    // The part of the velocity that goes into the surface; a particle already leaving has none.
    const Vector3 into = hit->Normal * std::min(Vector3::Dot(velocity, hit->Normal), 0.0f);
    // A velocity of (3, -4) on level ground with a Bounce of 0.5 becomes (2.4, 2): the grip
    // applies along the ground, the bounce away from it.
    particle.Velocity = toWorld.Inverse().ApplyToDirection((velocity - into) * grip - into * Collision->Bounce);
    // Back to where the edge touched: a hit at 1 with a radius of 0.2 on a way of 2 keeps 0.4 of
    // the way.
    particle.Position = before + (particle.Position - before) * (std::max(hit->Distance - radius, 0.0f) / length);
    particle.Spin *= grip;
    // LifeLoss is a fraction of the whole Life, so 0.25 of 4 seconds takes 1 second at each touch,
    // including those not reported below.
    particle.RemainingLife -= particle.Life * Collision->LifeLoss;
    // One that lies on the ground touches it in every step, which is no news.
    constexpr float gentlestHit = 0.1f;  // seconds of falling
    if (into.Length() < Gravity * gentlestHit * toWorld.ApplyToDirection({0, GetUnit()}).Length()) return;
    _hits.push_back(*hit);
    _moments.emplace_back(ParticleMoment::Collision, hit->Point);
}

void ParticleSystem::Note(ParticleMoment moment, const Particle& particle) {
    // Places are kept in world coordinates, as Emit expects them, since the other system may have
    // a different transform.
    if (!SubEmitters.empty()) _moments.emplace_back(moment, GetMatrix().Apply(particle.Position));
}

void ParticleSystem::TellOthers() {
    // The list is emptied before the loop, so moments noted meanwhile wait for the next step.
    for (const auto& [moment, place] : std::exchange(_moments, {})) {
        for (const SubEmitter& sub : SubEmitters) {
            if (sub.At == moment && sub.System) sub.System->Emit(sub.Count, {place});
        }
    }
    const Ref<ParticleSystem> self = this;
    for (const SceneHit& hit : std::exchange(_hits, {})) {
        // Each listener may destroy this system, so self is asked before every hit; the hits
        // themselves live in the loop's own list.
        if (self) OnCollision.Raise(hit);
    }
}

}  // namespace Vantrell
