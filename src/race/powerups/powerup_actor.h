// The view of a powerup, an ability or a passive. It plays its sounds, tells its animator how it fares, and starts the
// effects of its definition (actor_definition.h). It comes from the pool with its entity and returns when that leaves
// the race, a second after its death; until then a rollback can bring it back to life.
//
// Its animator may have the flags "Alive" and "AboutToExpire", and the triggers "Trigger" (it has hit) and "Block".
#pragma once

#include "race/actors/actor_visual.h"
#include "race/actors/animated_actor.h"
#include "race/powerups/actor_component.h"

namespace Vantrell::Game {

class PowerupActor final : public AnimatedActor {
public:
    static const ObjectType<PowerupActor> Type;

    static PowerupActor& Create(Qelm::PowerupEntity& entity, ActorDefinitions::Entry entry);
    static PowerupActor* GetPowerup(int entityId);  // null when there is none

    void SetEntity(Qelm::Entity* entity) override;
    void OnEntityDeleted(bool inRewind) override;

    void ShowEvents();  // its hits, blocks and targets, once all frames that were due are simulated
    void ShowUse();     // unless that is being shown

    const ActorVisual& GetVisual() const { return *_visual; }

private:
    void UpdateVisual() override;

    void Begin(Qelm::PowerupEntity& entity, ActorDefinitions::Entry entry);
    void ShowLife();
    void ShowEnd();
    void UpdateAnimator();
    void CheckTargets();
    bool IsGuarded(const Qelm::Entity& target) const;
    void ProcessFrameEvents();
    bool ShouldDelayFrameEvents() const;
    void ShowHit(const Qelm::FrameEvent& hit);
    void ShowBlock(const Qelm::FrameEvent& block);
    void Announce(const Qelm::FrameEvent& event, const char* trigger);

    ActorContext About(Occasion occasion, Qelm::Entity* other = nullptr) const;
    void Spawn(const ActorContext& context) const;
    int GetLifeEnd() const { return _context.Source->GetPowerupState(0).LifeState.LifeEnd; }
    bool IsOwn() const { return _entity->GetOwner() && _entity->GetOwner()->IsLocalPlayer; }

    Ref<ActorVisual> _visual;
    int _aboutToExpireFrames = 15;
    bool _hidesWithOwner = false;  // for what is on a runner, while that is dead or in stealth

    const ActorDefinitionObject* _definition = nullptr;
    ActorContext _context;
    int _expectedExpireFrame = 0;
    bool _isAlive = false;
    bool _hasShownEnd = false;  // no rollback takes that back
};

}  // namespace Vantrell::Game
