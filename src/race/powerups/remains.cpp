// What a powerup leaves on the track: pieces that bounce over it, stains and splashes.
#include "foundation/services/chance.h"
#include "model/account/device_settings.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "platform/particles/particle_system.h"
#include "platform/physics/debris.h"
#include "platform/physics/scene_collider.h"
#include "platform/renderers/sprite_renderer.h"
#include "race/powerups/actor_component.h"
#include "race/track/objects/speed_pads.h"

namespace Vantrell::Game {

namespace {

float TiltOf(const SceneHit& ground) { return std::atan2(-ground.Normal.X, ground.Normal.Y) / DegreesToRadians; }

// Throws the debris below it from its own place. With low quality there is none.
class PowerupActorGibs final : public ActorComponent {
public:
    static const ObjectType<PowerupActorGibs> Type;

private:
    void Refresh() override {
        for (Debris* piece : GetObject()->GetComponentsInChildren<Debris>(Inactive::Include)) {
            piece->GetObject()->SetActive(Storage::DeviceSettings->PerformanceQuality());
            piece->GetTransform().SetLocalPosition({});
        }
    }

    void OnEnable() override {
        const auto around = [](float most) { return Current<Chance>().Between(-most, most); };
        for (Debris* piece : GetObject()->GetComponentsInChildren<Debris>(Inactive::Include)) {
            piece->SetVelocity(_velocity + Vector2(around(_deviation), around(_deviation / 2)));
            piece->AddTorque({0, 0, around(_torqueStrength)});
        }
    }

    Vector2 _velocity;
    float _deviation = 1;
    float _torqueStrength = 0;
};

const ObjectType<PowerupActorGibs> PowerupActorGibs::Type{
    "PowerupActorGibs",
    Field<&PowerupActorGibs::_velocity>(),
    Field<&PowerupActorGibs::_deviation>(),
    Field<&PowerupActorGibs::_torqueStrength>(),
};

// On a piece: speed pads throw it, as they do runners.
class Gib final : public Component {
public:
    static const ObjectType<Gib> Type;

private:
    void OnStart() override {
        _contacts = _piece->OnContact.Subscribe([this](const SceneObject& other) {
            if (const auto* pad = other.GetComponentInParent<GameplaySpeed>()) pad->Push(*_piece);
        });
    }

    Ref<Debris> _piece;
    Subscription _contacts;
};

const ObjectType<Gib> Gib::Type{"Gib", Required<&Gib::_piece>()};

// Lays each of its children on the ground that a ray meets, and hides it where that is too far or too steep.
class ActorStains final : public ActorComponent {
public:
    static const ObjectType<ActorStains> Type;

private:
    void Refresh() override {
        for (int i = 0; i < GetObject()->GetChildCount() && i < std::ssize(_rays); ++i) {
            SceneObject& stain = *GetObject()->GetChild(i);
            const auto ground =
                CastRay(GetTransform().GetPosition(), _rays[i], _rays[i].Length(), MaskOf(TerrainLayer));
            const float tilt = ground ? TiltOf(*ground) : 0;
            stain.SetActive(ground && std::abs(tilt) <= _maxAngle);
            if (!ground) continue;
            stain.GetTransform().SetPosition(ground->Point);
            stain.GetTransform().SetRotation(Quaternion::FromEuler({0, 0, tilt}));
        }
    }

    std::vector<Vector2> _rays;  // one for each child, as long as it reaches
    float _maxAngle = 25;        // degrees
};

const ObjectType<ActorStains> ActorStains::Type{
    "ActorStains",
    Required<&ActorStains::_rays>(),
    Field<&ActorStains::_maxAngle>(),
};

// Of the sprite beside it, which is filled from its top, only what rises above the ground is seen.
class ActorAboveGround final : public ActorComponent {
public:
    static const ObjectType<ActorAboveGround> Type;

private:
    void Refresh() override {
        auto* sprite = GetComponent<SpriteRenderer>();
        if (!sprite || !sprite->Size) return;
        const float height = sprite->Size->Y * Context().Look->Size;
        const Vector3 top = GetTransform().GetPosition() + Vector3(0, height / 2);
        const auto ground = CastRay(top, {0, -1}, height, MaskOf(TerrainLayer));
        sprite->FillAmount = ground ? ground->Distance / height : 1;
    }
};

const ObjectType<ActorAboveGround> ActorAboveGround::Type{"ActorAboveGround"};

// Where a particle of the system beside it meets the ground, each of the others emits one that stands upright on it.
class ParticleEmitFacingCollisionNormal final : public Component {
public:
    static const ObjectType<ParticleEmitFacingCollisionNormal> Type;

private:
    void OnCreate() override {
        if (auto* particles = GetComponent<ParticleSystem>()) {
            _collisions = particles->OnCollision.Subscribe<&ParticleEmitFacingCollisionNormal::Emit>(this);
        }
    }

    void Emit(const SceneHit& hit) {
        for (ParticleSystem* system : _subEmitters) system->Emit(1, {.Position = hit.Point, .Turn = TiltOf(hit)});
    }

    std::vector<Ref<ParticleSystem>> _subEmitters;
    Subscription _collisions;
};

const ObjectType<ParticleEmitFacingCollisionNormal> ParticleEmitFacingCollisionNormal::Type{
    "ParticleEmitFacingCollisionNormal", Required<&ParticleEmitFacingCollisionNormal::_subEmitters>()};

}  // namespace

}  // namespace Vantrell::Game
