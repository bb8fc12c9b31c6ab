// What a powerup leaves on the track: pieces that bounce over it, stains and splashes.
#include "foundation/services/chance.h"
#include "model/account/device_settings.h"
#include "model/storage.h"
#include "platform/frame/frame_time.h"
#include "platform/frame/world_state.h"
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

// Nothing where the ground is out of the ray's reach, or steeper.
std::optional<SceneHit> FindFlatGround(const Component& from, Vector2 ray, float maxAngle) {
    const auto ground = CastRay(from.GetTransform().GetPosition(), ray, ray.Length(), MaskOf(TerrainLayer));
    return ground && std::abs(TiltOf(*ground)) <= maxAngle ? ground : std::nullopt;
}

void LayOn(const SceneHit& ground, Transform& flatThing) {
    flatThing.SetPosition(ground.Point);
    flatThing.SetRotation(Quaternion::FromEuler({0, 0, TiltOf(ground)}));
}

struct GibForce {
    Vector2 Velocity;
    float Deviation = 1;  // of the velocity, half as much upwards

    static constexpr auto Fields() { return FieldList(Field<&GibForce::Velocity>(), Field<&GibForce::Deviation>()); }
};

// Throws the debris below it from its own place, each piece by any of the forces. With low quality there is none.
class PowerupActorGibs final : public ActorComponent {
public:
    static const ObjectType<PowerupActorGibs> Type;

private:
    void Refresh() override {
        _delayTimer = _spawnGibsDelay;
        _forcesApplied = false;
        for (Debris* piece : GetPieces()) {
            piece->GetObject()->SetActive(false);
            piece->GetTransform().SetLocalPosition({});
        }
    }

    void OnFrame() override {
        if (_delayTimer <= 0 && !std::exchange(_forcesApplied, true)) Launch();
        _delayTimer -= FrameTime::Now().Step;
    }

    void Launch() const {
        if (!Storage::DeviceSettings->PerformanceQuality() || _forces.empty()) return;
        const auto around = [](float most) { return Current<Chance>().Between(-most, most); };
        for (Debris* piece : GetPieces()) {
            const GibForce& force = _forces[Current<Chance>().Next(static_cast<int>(_forces.size()))];
            piece->GetObject()->SetActive(true);
            piece->SetVelocity(force.Velocity + Vector2(around(force.Deviation), around(force.Deviation / 2)));
            piece->AddTorque({0, 0, around(_torqueStrength)});
        }
    }

    std::vector<Debris*> GetPieces() const { return GetObject()->GetComponentsInChildren<Debris>(Inactive::Include); }

    std::vector<GibForce> _forces;
    float _spawnGibsDelay = 0;  // seconds
    float _torqueStrength = 0;

    float _delayTimer = 0;
    bool _forcesApplied = false;
};

const ObjectType<PowerupActorGibs> PowerupActorGibs::Type{
    "PowerupActorGibs",
    Required<&PowerupActorGibs::_forces>(),
    Field<&PowerupActorGibs::_spawnGibsDelay>(),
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
            const auto ground = FindFlatGround(*this, _rays[i], _maxAngle);
            stain.SetActive(ground.has_value());
            if (ground) LayOn(*ground, stain.GetTransform());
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

// The newest marks on the ground of a race. One more takes the place of the oldest.
struct GroundMarks {
    std::array<Ref<SceneObject>, 24> Marks;
    size_t Next = 0;

    SpriteRenderer& Take() {
        Ref<SceneObject>& mark = Marks[Next++ % Marks.size()];
        if (!mark) (mark = SceneObject::Create("Mark"))->AddComponent<SpriteRenderer>();
        return *mark->GetComponent<SpriteRenderer>();
    }
};

// Leaves a mark wherever a ray meets ground that is flat enough. They outlast the effect.
class ActorMarks final : public ActorComponent {
public:
    static const ObjectType<ActorMarks> Type;

private:
    void Refresh() override { _delayTimer = _delay; }

    void OnFrame() override {
        if (_delayTimer < 0) return;
        _delayTimer -= FrameTime::Now().Step;
        if (_delayTimer >= 0 || _sprites.empty() || !Storage::DeviceSettings->PerformanceQuality()) return;
        for (const Vector2 ray : _rays) {
            if (const auto ground = FindFlatGround(*this, ray, _maxAngle)) Leave(*ground);
        }
    }

    void Leave(const SceneHit& ground) const {
        constexpr int aboveTheGround = 8;
        Chance& chance = Current<Chance>();
        SpriteRenderer& mark = InWorld<GroundMarks>().Take();
        mark.GetObject()->SetParent(ground.Object);  // which may move
        mark.Sprite = _sprites[chance.Next(static_cast<int>(_sprites.size()))];
        mark.Size = _size * chance.Between(0.8f, 1.2f);
        mark.FlipsX = chance.Next(2) == 0;
        mark.Color = _color.value_or(Context().Look->Color);
        mark.SortingOrder = aboveTheGround;
        LayOn(ground, mark.GetTransform());
    }

    std::vector<Ref<Sprite>> _sprites;  // each mark takes one
    Vector2 _size{1, 1};
    std::optional<Color> _color;  // none: that of the powerup's type
    std::vector<Vector2> _rays{{0, -3}};
    float _maxAngle = 25;  // degrees
    float _delay = 0;      // seconds

    float _delayTimer = -1;
};

const ObjectType<ActorMarks> ActorMarks::Type{
    "ActorMarks",
    Required<&ActorMarks::_sprites>(),
    Field<&ActorMarks::_size>(),
    Field<&ActorMarks::_color>(),
    Field<&ActorMarks::_rays>(),
    Field<&ActorMarks::_maxAngle>(),
    Field<&ActorMarks::_delay>(),
};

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
