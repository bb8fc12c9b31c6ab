// Something that is shown about a powerup for a while: a hit, a block, a mark on its target, its end. It may outlive
// the powerup. While it lasts, the same is not shown again between the same two, although the session lists an event
// for several frames and a rollback may repeat it. So all but a mark should last the second that a rollback can reach.
#pragma once

#include <vector>

#include "app/audio/pooled_source.h"
#include "platform/animation/animator.h"
#include "race/powerups/actor_component.h"

namespace Vantrell::Game {

class ActorEffect final : public Component {
public:
    static const ObjectType<ActorEffect> Type;

    static void Spawn(SceneObject& original, const ActorContext& context);
    static const std::vector<ActorEffect*>& GetAll();  // that are shown now
    // The three occasions of a hit count as one. Entities are told by their ids, which a rollback keeps.
    static bool Exists(const ActorContext& context);

    static bool Retarget(const Qelm::Entity& source, Qelm::Entity& target);  // false when it has no marks to move
    static void Relink(Qelm::PowerupEntity& source);
    static void ShutdownAllOf(const Qelm::Entity& source);

    const ActorContext& GetContext() const { return _context; }

private:
    void OnFrame() override;
    void OnDisable() override;
    void Begin(const ActorContext& context);
    void PlayTargetSounds();
    void StopSounds();
    bool IsStillTargeted() const;
    void Shutdown();

    float _duration = 1.2f;                  // seconds; a mark counts them from when it loses its target
    bool _ignorePerformanceSetting = false;  // else a hit has no particles with low quality
    Ref<Animator> _animator;                 // its "Alive" turns off shortly before the end

    ActorContext _context;
    float _activeTime = 0;
    std::vector<PlayingSound> _sounds;
};

}  // namespace Vantrell::Game
