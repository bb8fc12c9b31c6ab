/*
 * Places and turns the visible part of an actor. On creation it looks up its actor and remembers
 * its starting rotation and hide delay, to which a view that is used again can return. The aim is
 * taken from the owning runner when the view starts or gets a new entity, and is used up by that;
 * the position is copied from the entity in each frame if asked for.
 */
#include "race/actors/actor_visual.h"

#include "model/display/race_geometry.h"
#include "platform/objects/object_fields.h"
#include "platform/particles/particle_system.h"
#include "platform/renderers/mesh_renderer.h"
#include "race/runner/player.h"

namespace Vantrell::Game {

const ObjectType<ActorVisual> ActorVisual::Type{
    "ActorVisual",
    Field<&ActorVisual::Renderer>(),
    Field<&ActorVisual::DiedHideDelay>(),
    Field<&ActorVisual::StopParticlesWhenDead>(),
    Field<&ActorVisual::RotateToAim>(),
    Field<&ActorVisual::FollowWhileAlive>(),
};

void ActorVisual::OnCreate() {
    constexpr int orderOfMeshes = 60;
    // Inactive parents count too, as copies from TemplatePool stay inactive until they are used.
    Actor = GetObject()->GetComponentInParent<Game::Actor>(Inactive::Include);
    LineRenderer = GetObject()->GetComponentInChildren<Vantrell::LineRenderer>();
    _originalRotation = GetTransform().GetLocalRotation();
    _defaultDiedHideDelay = DiedHideDelay;
    if (auto* mesh = dynamic_cast<MeshRenderer*>(Renderer.Get())) {
        mesh->SortingLayer = 0;
        mesh->SortingOrder = orderOfMeshes;
    }
}

void ActorVisual::ApplyRotateToAim() {
    constexpr float degreesPerAimStep = 5;
    const Qelm::Entity* entity = Actor ? Actor->GetEntity() : nullptr;
    const Qelm::Entity* owner = entity ? entity->GetOwner() : nullptr;
    // An entity that owns itself has no runner to take an aim from, so its rotation is left alone.
    Player* runner = owner && owner != entity ? Player::GetPlayer(owner->GetId()) : nullptr;
    if (!runner) return;
    if (!RotateToAim || runner->GetLastAim() == 0) return GetTransform().SetLocalRotation(_originalRotation);
    // Set in world space, so the parent's rotation does not add to it: an aim of 9 gives 45
    // degrees.
    GetTransform().SetRotation(Quaternion::FromEuler({0, 0, float(runner->GetLastAim()) * degreesPerAimStep}));
    runner->ClearLastAim();
}

void ActorVisual::OnFrame() {
    const Qelm::Entity* entity = FollowWhileAlive && Actor ? Actor->GetEntity() : nullptr;
    // Once the entity is removed, the view stays where it last was.
    if (entity && !entity->IsRemoved()) GetTransform().SetPosition(Utils::MathUtil::ToVector3(entity->GetPosition(0)));
}

void ActorVisual::StopParticles() const {
    if (!StopParticlesWhenDead) return;
    for (ParticleSystem* particles : GetObject()->GetComponentsInChildren<ParticleSystem>()) particles->Stop();
}

}  // namespace Vantrell::Game
