// The colliders and the debris that work, as bodies of Box2D. Without debris a frame costs nothing.
#pragma once

#include <memory>

#include "platform/frame/frame_system.h"
#include "platform/physics/debris.h"
#include "platform/physics/scene_collider.h"

class b2World;

namespace Vantrell {

class LooseWorld final : public FrameSystem {
public:
    static const FrameSystemType<LooseWorld> Type;
    static LooseWorld& Get();
    LooseWorld();
    ~LooseWorld() override;

    void Add(SceneCollider& collider);
    void Remove(SceneCollider& collider);
    void Add(Debris& piece) { _pieces.push_back(&piece); }
    void Remove(Debris& piece);
    // Makes the next step or Cast compare the transforms of the colliders again; those with an
    // unchanged version keep their bodies.
    void NoteChange() { _areCollidersPlaced = false; }

    std::optional<SceneHit> Cast(Vector3 origin, Vector2 direction, float length, int layerMask);
    void Run(FrameStage stage) override;

private:
    class Contacts;
    void PlaceColliders();
    void MakeBody(Debris& piece);
    void PrepareStep(Debris& piece);
    void FinishStep(Debris& piece, float seconds);

    // Declared before the world and so destroyed after it, as the world keeps a bare pointer to
    // this listener.
    std::unique_ptr<Contacts> _contacts;
    std::unique_ptr<b2World> _world;
    // Neither list owns its components. They enter when enabled and must leave when disabled, or
    // the pointers dangle.
    std::vector<SceneCollider*> _colliders;
    std::vector<Debris*> _pieces;
    bool _areCollidersPlaced = false;
};

}  // namespace Vantrell
