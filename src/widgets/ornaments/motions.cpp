// Small components that keep an object moving, or tie its life to something, without any code of a screen.
#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

#include "foundation/event.h"
#include "foundation/plain_log.h"
#include "foundation/services/chance.h"
#include "platform/canvas/graphic.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "platform/particles/particle_system.h"
#include "platform/physics/debris.h"
#include "platform/renderers/sprite_renderer.h"
#include "widgets/sequencer/sequencer.h"

namespace Vantrell::Game {

namespace {

float SineOfHalfTurns(float halfTurns) { return std::sin(halfTurns * std::numbers::pi_v<float>); }

class Rotate final : public Component {
public:
    static const ObjectType<Rotate> Type;

private:
    void OnFrame() override {
        if (_axis == Vector3()) return;
        const float half = _speed * FrameTime::Now().Step * DegreesToRadians / 2;
        const Vector3 part = _axis * (std::sin(half) / _axis.Length());
        GetTransform().SetLocalRotation(GetTransform().GetLocalRotation() *
                                        Quaternion{part.X, part.Y, part.Z, std::cos(half)});
    }

    float _speed = 360;  // degrees a second
    Vector3 _axis{0, 0, 1};
};

const ObjectType<Rotate> Rotate::Type{"Rotate", Field<&Rotate::_speed>(), Field<&Rotate::_axis>()};

class SineScale final : public Component {
public:
    static const ObjectType<SineScale> Type;

private:
    void OnCreate() override { _startScale = GetTransform().GetLocalScale(); }

    void OnFrame() override {
        _activeTime += FrameTime::Now().Step * _timeScale;
        GetTransform().SetLocalScale(_startScale + _additiveScale * SineOfHalfTurns(_activeTime));
    }

    float _timeScale = 1;  // at 1 it swings there and back in two seconds
    Vector3 _additiveScale{0.25f, 0.25f, 0.25f};

    float _activeTime = 0;
    Vector3 _startScale;
};

const ObjectType<SineScale> SineScale::Type{"SineScale", Field<&SineScale::_timeScale>(),
                                            Field<&SineScale::_additiveScale>()};

// These two keep their turn in the world, whatever their parents do.
class SteadyTurn : public Component {
public:
    Vector3 Euler;  // degrees

private:
    void OnLateFrame() override { GetTransform().SetRotation(Quaternion::FromEuler(Euler)); }
};

struct Billboard final : SteadyTurn {
    static const ObjectType<Billboard> Type;
};
const ObjectType<Billboard> Billboard::Type{"Billboard", Field("_targetEuler", &Billboard::Euler)};

struct RemoveParentRotation final : SteadyTurn {
    static const ObjectType<RemoveParentRotation> Type;
};
const ObjectType<RemoveParentRotation> RemoveParentRotation::Type{"RemoveParentRotation",
                                                                  Field("_eulerOffset", &RemoveParentRotation::Euler)};

// For the pieces into which powerups break: one wobbles when it bumps into something, once a second at most. Its Debris
// lies beside this.
class Jelly final : public Component {
public:
    static const ObjectType<Jelly> Type;

private:
    void OnStart() override {
        _rest = GetTransform().GetLocalScale();
        auto* piece = GetComponent<Debris>();
        if (!piece) return;
        _contacts = piece->OnContact.Subscribe([this](SceneObject&) {
            if (_timeout > 0) return;
            _timeout = 1;
            Boing(0.5f);
        });
    }

    void OnFrame() override {
        const float step = FrameTime::Now().Step;
        _timeout -= step;
        if (_timer <= 0) return;
        _timer = std::max(_timer - step * _speed, 0.0f);
        const float angle = std::numbers::pi_v<float> * (1 - _timer / _maxTimer);
        const Vector3 wobble = Vector3(std::sin(angle), std::cos(angle)) * (_maxScale * _timer);
        GetTransform().SetLocalScale(_rest * (Vector3(1, 1, 1) + wobble));
    }

    void Boing(float duration) { _maxTimer = _timer = _speed * duration; }

    float _maxScale = 0.1f;  // of the wobble, for each unit of the timer
    float _speed = 10;       // such units a second

    float _maxTimer = 0, _timer = 0;
    float _timeout = 0;  // seconds
    Vector3 _rest;       // its scale
    Subscription _contacts;
};

const ObjectType<Jelly> Jelly::Type{"Jelly", Field<&Jelly::_maxScale>(), Field<&Jelly::_speed>()};

// Swings the look or sprite beside it between two colours, beginning half-way.
class ColorOverSine final : public Component {
public:
    static const ObjectType<ColorOverSine> Type;

private:
    void OnFrame() override {
        _activeTime += FrameTime::Now().Step;
        const Color color = Color::Mix(_a, _b, _duration > 0 ? (SineOfHalfTurns(_activeTime / _duration) + 1) / 2 : 1);
        if (auto* graphic = GetComponent<Graphic>()) return graphic->SetColor(color);
        auto* sprite = GetComponent<SpriteRenderer>();
        if (!sprite) return Destroy();
        sprite->Color = color;
    }

    Color _a = Color::White, _b = Color::Black;
    float _duration = 1;  // seconds from the one to the other

    float _activeTime = 0;
};

const ObjectType<ColorOverSine> ColorOverSine::Type{"ColorOverSine", Field<&ColorOverSine::_a>(),
                                                    Field<&ColorOverSine::_b>(), Field<&ColorOverSine::_duration>()};

// After a first wait, sweeps a shine over something again and again.
class ShineEffect final : public Component {
public:
    static const ObjectType<ShineEffect> Type;

private:
    void OnCreate() override { _startPosition = _shineImage->GetAnchoredPosition(); }
    void OnEnable() override { _shineImage->SetAnchoredPosition(_startPosition); }

    void OnDisable() override {
        if (_sequencer) _sequencer->CompleteCurrentSequence();
    }

    void OnFrame() override {
        if (_initialDelay <= 0 && !_sequencer->IsPlaying()) _sequencer->Play();
        _initialDelay -= FrameTime::Now().Step;
    }

    Ref<Core::Sequencer> _sequencer;
    Ref<Transform> _shineImage;
    float _initialDelay = 0;

    Vector3 _startPosition;
};

const ObjectType<ShineEffect> ShineEffect::Type{"ShineEffect", Required<&ShineEffect::_sequencer>(),
                                                Required<&ShineEffect::_shineImage>(),
                                                Field<&ShineEffect::_initialDelay>()};

// Gives several particle systems one seed whenever it is enabled, so that they throw alike: a star and its glow.
class SyncParticleRandomSeeds final : public Component {
public:
    static const ObjectType<SyncParticleRandomSeeds> Type;

private:
    void OnEnable() override {
        const int seed = Current<Chance>().Next(std::numeric_limits<int>::max());
        for (ParticleSystem* system : SyncRandomizeParticleSystems) {
            if (!system) {
                Core::Log::WriteLine(Core::Log::Severity::Warning,
                                     "SyncRandomizeParticleSystems is null in " + GetObject()->Name);
                continue;
            }
            system->Stop();
            system->Clear();
            system->Seed = seed;
            if (system->PlaysOnAwake) system->Play();
        }
    }

    std::vector<Ref<ParticleSystem>> SyncRandomizeParticleSystems;
};

const ObjectType<SyncParticleRandomSeeds> SyncParticleRandomSeeds::Type{
    "SyncParticleRandomSeeds", Field<&SyncParticleRandomSeeds::SyncRandomizeParticleSystems>()};

// Once its object is inactive it can't look any more, so it should hide a child if that is to come back.
class MirrorIsActive final : public Component {
public:
    static const ObjectType<MirrorIsActive> Type;

private:
    void OnFrame() override {
        SceneObject* target = _target ? _target.Get() : GetObject();
        if (_toMirrorIsActive) target->SetActive(_toMirrorIsActive->IsActiveSelf() != _invert);
    }

    Ref<SceneObject> _toMirrorIsActive;
    Ref<SceneObject> _target;  // none: its own object
    bool _invert = false;
};

const ObjectType<MirrorIsActive> MirrorIsActive::Type{"MirrorIsActive", Field<&MirrorIsActive::_toMirrorIsActive>(),
                                                      Field<&MirrorIsActive::_target>(),
                                                      Field<&MirrorIsActive::_invert>()};

class DestroyAfterSeconds final : public Component {
public:
    static const ObjectType<DestroyAfterSeconds> Type;

private:
    void OnFrame() override {
        _timer -= FrameTime::Now().Step;
        if (_timer <= 0) GetObject()->Destroy();
    }

    float _timer = 1;
};

const ObjectType<DestroyAfterSeconds> DestroyAfterSeconds::Type{"DestroyAfterSeconds",
                                                                Field<&DestroyAfterSeconds::_timer>()};

}  // namespace

}  // namespace Vantrell::Game
