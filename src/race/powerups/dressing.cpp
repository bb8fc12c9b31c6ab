// The components that give one template the looks of each type, and suit it to whom it is about.
#include "avatars/builder/animal_mesh.h"
#include "platform/objects/object_fields.h"
#include "platform/particles/particle_system.h"
#include "platform/renderers/line_renderer.h"
#include "platform/renderers/sprite_renderer.h"
#include "race/powerups/actor_component.h"
#include "race/runner/player.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Game {

namespace {

// The sprite renderer beside it shows the type's sprite.
class ActorPicture final : public ActorComponent {
public:
    static const ObjectType<ActorPicture> Type;

private:
    void Refresh() override {
        if (auto* renderer = GetComponent<SpriteRenderer>()) renderer->Sprite = Context().Look->Sprite;
    }
};

const ObjectType<ActorPicture> ActorPicture::Type{"ActorPicture"};

// The sprite, line or particles beside it have the type's colour.
class ActorTint final : public ActorComponent {
public:
    static const ObjectType<ActorTint> Type;

private:
    void Refresh() override {
        const Color color = Context().Look->Color;
        if (auto* sprite = GetComponent<SpriteRenderer>()) sprite->Color = color.WithAlpha(sprite->Color.A);
        if (auto* line = GetComponent<LineRenderer>()) line->Colors = color;
        if (auto* particles = GetComponent<ParticleSystem>()) particles->StartColor = color;
    }
};

const ObjectType<ActorTint> ActorTint::Type{"ActorTint"};

// Once the powerup has hit somebody, the sprite renderer beside it shows another sprite or colour.
class ReplaceMaterialsOnHit final : public ActorComponent {
public:
    static const ObjectType<ReplaceMaterialsOnHit> Type;

private:
    void OnCreate() override {
        _renderer = GetComponent<SpriteRenderer>();
        if (_renderer) _original = {_renderer->Sprite, _renderer->Color};
    }

    void Refresh() override { Show(_original.first, _original.second); }

    void OnFrameEvent(const Qelm::FrameEvent& event) override {
        using enum Qelm::FrameEvent::ReactionFlags;
        if (event.What != Qelm::FrameEvent::Kind::Hit || event.Reaction == Blocked) return;
        Show(_sprite ? _sprite : _original.first, _color.value_or(_original.second));
    }

    void Show(const Ref<Sprite>& sprite, Color color) {
        if (!_renderer) return;
        _renderer->Sprite = sprite;
        _renderer->Color = color;
    }

    Ref<Sprite> _sprite;          // none: as before
    std::optional<Color> _color;  // likewise

    Ref<SpriteRenderer> _renderer;
    std::pair<Ref<Sprite>, Color> _original;
};

const ObjectType<ReplaceMaterialsOnHit> ReplaceMaterialsOnHit::Type{
    "ReplaceMaterialsOnHit",
    Field<&ReplaceMaterialsOnHit::_sprite>(),
    Field<&ReplaceMaterialsOnHit::_color>(),
};

// Its object, made for an animal of middling build, is as large as whom the effect is about.
class ScaleWithPlayerBodyType final : public ActorComponent {
public:
    static const ObjectType<ScaleWithPlayerBodyType> Type;

private:
    void Refresh() override {
        constexpr float middlingHeight = 2.35f;
        const Qelm::Entity* whom = Context().Other ? Context().Other : Context().Source->GetOwner();
        const Player* runner = whom ? Player::GetPlayer(whom->GetId()) : nullptr;
        const AnimalMesh* animal = runner ? runner->GetPlayerMesh() : nullptr;
        const float size = animal ? animal->RenderingParams.Height / middlingHeight * runner->GetSize() : 1;
        GetTransform().SetLocalScale(Vector3(1, 1, 1) * size);
    }
};

const ObjectType<ScaleWithPlayerBodyType> ScaleWithPlayerBodyType::Type{"ScaleWithPlayerBodyType"};

// Mirrors its object for a hit to the left, so that what is thrown below it goes the way of the hit. What lies still
// hits away from itself.
class XScaleToHitDirection final : public ActorComponent {
public:
    static const ObjectType<XScaleToHitDirection> Type;

private:
    void Refresh() override {
        const Qelm::PowerupEntity& source = *Context().Source;
        NOX::Fixed way = source.GetVelocity(0).X;
        if (way.raw == 0 && Context().Other) way = Context().Other->GetPosition(0).X - source.GetPosition(0).X;
        GetTransform().SetLocalScale({way.raw < 0 ? -1.0f : 1.0f, 1, 1});
    }
};

const ObjectType<XScaleToHitDirection> XScaleToHitDirection::Type{"XScaleToHitDirection"};

// The renderer beside it is seen only where the powerup is a rival's, and so can hurt the player.
class ActorThreat final : public ActorComponent {
public:
    static const ObjectType<ActorThreat> Type;

private:
    void Refresh() override {
        Qelm::QelmSession& session = Context().Source->GetSession();
        const Qelm::PlayerEntity* player = session.GetPlayer(session.LocalPlayerId);
        const Qelm::Entity* owner = Context().Source->GetOwner();
        const bool isFriendly = player && (owner == player || owner == session.GetTeamMate(*player));
        if (auto* renderer = GetComponent<Renderer>()) renderer->SetEnabled(!isFriendly);
    }
};

const ObjectType<ActorThreat> ActorThreat::Type{"ActorThreat"};

}  // namespace

}  // namespace Vantrell::Game
