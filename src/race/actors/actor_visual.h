// The seen part of the view above it, mostly of a powerup's: it can follow the entity, and point where its owner aimed.
#pragma once

#include "platform/renderers/line_renderer.h"
#include "race/actors/actor.h"

namespace Vantrell::Game {

class ActorVisual final : public Component {
public:
    static const ObjectType<ActorVisual> Type;

    void OnSetEntity() { ApplyRotateToAim(); }  // for a view that is used again
    void ApplyRotateToAim();
    void StopParticles() const;
    void ShutdownPowerup() { DiedHideDelay = _defaultDiedHideDelay; }

    Ref<Game::Actor> Actor;
    Ref<Vantrell::Renderer> Renderer;          // the main one; may be none
    Ref<Vantrell::LineRenderer> LineRenderer;  // the first one below; may be none
    float DiedHideDelay = 0;                   // seconds, which the view counts down
    bool StopParticlesWhenDead = true;
    bool RotateToAim = false;
    bool FollowWhileAlive = false;

private:
    void OnCreate() override;
    void OnStart() override { ApplyRotateToAim(); }
    void OnFrame() override;

    float _defaultDiedHideDelay = 0;
    Quaternion _originalRotation;
};

}  // namespace Vantrell::Game
