// Gives each entity that comes into the race its view, and takes it away again.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "race/actors/actor.h"
#include "race/actors/template_pool.h"
#include "race/powerups/actor_definition.h"
#include "simulation/session/race_events.h"

namespace Vantrell::Game {

// Which template shows which type of entity. It lies in the race's scene; a track waits for it before it opens.
class LoadingAssets final : public Component {
public:
    static const ObjectType<LoadingAssets> Type;
    static LoadingAssets* Instance();

    static SceneObject* GetActorTemplate(int entityType);  // the last entry for it; null when there is none
    static ActorDefinitions::Entry GetActorDefinition(int entityType);  // of a powerup
    static TemplatePool& GetPool();                                     // of powerups and their effects; needs Instance
    // Fills the pool for all that the runners may use, and what that brings forth.
    static void PrewarmLoadouts(const Qelm::QelmSession& session);

private:
    struct EntityTypeToActor {
        int EntityType = 0;
        Ref<SceneObject> ActorTemplate;
        static constexpr auto Fields();
    };

    void OnCreate() override;
    void OnLateFrame() override;

    std::vector<EntityTypeToActor> _entityTypesToActors;
    Ref<ActorDefinitions> _definitions;

    std::optional<TemplatePool> _pool;
};

class ActorFactory {
public:
    // False for a type of entity that has no view.
    static bool Create(const Qelm::QelmEvent& created, Qelm::QelmSession& session, SceneObject& parent);
    static void Delete(const Qelm::QelmEvent& deleted);

    // What a rollback removed and the frames after it made again keeps its view. Gives the events that are left.
    static std::vector<Qelm::QelmEvent> RelinkRecreated(std::span<const Qelm::QelmEvent> events);
    static void RelinkActorEntity(int entityId, Qelm::Entity& entity);

    static void Register(Actor& actor);    // for views that lie in the track's scene
    static Actor* GetActor(int entityId);  // null when there is none
    static std::vector<Actor*> GetActors();
    static void OnShutdown();
};

}  // namespace Vantrell::Game
