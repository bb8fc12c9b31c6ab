/*
 * Turns the simulation's create and delete events into views. LoadingAssets says by entity type
 * which template or powerup definition to use and owns the pool of copies; ActorFactory builds a
 * view, binds it to its entity and keeps it in a list in the world's state, where it is found
 * again by entity id. Powerups are looked up first, plain templates after them. After a rollback
 * RelinkRecreated takes the matching pairs out of the events, which leaves the rest for Create and
 * Delete.
 */
#include "race/actors/actor_factory.h"

#include <algorithm>

#include "foundation/log.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "race/powerups/powerup_actor.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Game {

using Qelm::QelmEvent;

namespace {

struct RegisteredActors {
    std::vector<Ref<Actor>> all;  // the oldest first
};

}  // namespace

constexpr auto LoadingAssets::EntityTypeToActor::Fields() {
    return FieldList(Field<&EntityTypeToActor::EntityType>(), Field<&EntityTypeToActor::ActorTemplate>());
}

const ObjectType<LoadingAssets> LoadingAssets::Type{
    "LoadingAssets",
    Field<&LoadingAssets::_entityTypesToActors>(),
    Required<&LoadingAssets::_definitions>(),
};

LoadingAssets* LoadingAssets::Instance() { return InWorld<Ref<LoadingAssets>>(); }

void LoadingAssets::OnCreate() {
    InWorld<Ref<LoadingAssets>>() = this;
    // The pool holds a reference to this object as the parent of its copies. GetPool dereferences
    // instance and pool unchecked, so it may be called only once this has run.
    _pool.emplace(*SceneObject::Create("Powerups", GetObject()));
}

// A view that is new in this frame gets no hooks of its own yet, and would miss what its powerup has done already.
void LoadingAssets::OnLateFrame() {
    for (Actor* actor : InWorld<RegisteredActors>().all) {
        if (auto* powerup = dynamic_cast<PowerupActor*>(actor)) powerup->ShowEvents();
    }
}

SceneObject* LoadingAssets::GetActorTemplate(int entityType) {
    if (!Instance()) return nullptr;
    const auto& table = Instance()->_entityTypesToActors;
    // Searched from the back, so that a later entry overrides an earlier one: of 5 with A and then
    // 5 with B, B is taken.
    const auto entry = std::find_if(table.rbegin(), table.rend(),
                                    [&](const EntityTypeToActor& one) { return one.EntityType == entityType; });
    return entry == table.rend() ? nullptr : entry->ActorTemplate.Get();
}

ActorDefinitions::Entry LoadingAssets::GetActorDefinition(int entityType) {
    return Instance() ? Instance()->_definitions->Find(entityType) : ActorDefinitions::Entry();
}

TemplatePool& LoadingAssets::GetPool() { return *Instance()->_pool; }

void LoadingAssets::PrewarmLoadouts(const Qelm::QelmSession& session) {
    for (const auto& [type, config] : session.GetConfig().GetPowerups()) {
        // A powerup with a parent counts as carried when that direct parent is: type 12 with
        // parent 7 is warmed if a runner has 7, as ability or in the loadout.
        const int carried = config->ParentEntityId ? config->ParentEntityId : type;
        const bool isUsed = std::ranges::any_of(session.GetAllPlayers(), [&](const Qelm::PlayerEntity* runner) {
            return runner->GetAbilityId() == carried || std::ranges::count(runner->Outfit.powerupLoadout, carried) > 0;
        });
        if (const auto entry = GetActorDefinition(type); entry && isUsed) entry.Definition->PreWarm(GetPool());
    }
}

bool ActorFactory::Create(const QelmEvent& created, Qelm::QelmSession& session, SceneObject& parent) {
    if (const auto entry = LoadingAssets::GetActorDefinition(created.ObjectType)) {
        Qelm::PowerupEntity& powerup = *created.Object->AsPowerup();
        // Without a config there is no view, even though a definition exists, and the templates
        // are not asked either.
        if (!powerup.GetPowerupConfig()) return false;
        Register(PowerupActor::Create(powerup, entry));
        return true;
    }
    const SceneObject* original = LoadingAssets::GetActorTemplate(created.ObjectType);
    if (!original) return false;
    SceneObject* object = original->Clone(&parent);
    Actor* actor = object->GetComponent<Actor>();
    if (!actor) {
        Core::Log::Loggers::Game.Warn("UNHANDLED Actor {0}", created.ObjectType);
        // Even a plain actor ties the copy to its entity, so that GetActor and Delete can find it.
        actor = object->AddComponent<Actor>();
    }
    Register(*actor);
    actor->SetEntity(created.Object);
    actor->SetSession(&session);
    return true;
}

void ActorFactory::Delete(const QelmEvent& deleted) {
    Actor* actor = GetActor(deleted.EntityId);
    if (!actor) return;
    // Off the list before it is told, so that GetActor no longer finds it during the call or
    // afterwards. Emptied references go along with it.
    std::erase_if(InWorld<RegisteredActors>().all, [&](const Ref<Actor>& one) { return !one || one == actor; });
    actor->OnEntityDeleted(deleted.Rewinded);
}

std::vector<QelmEvent> ActorFactory::RelinkRecreated(std::span<const QelmEvent> events) {
    std::vector<QelmEvent> left(events.begin(), events.end());
    // Runs from the back, so that erasing a pair leaves the places still to be visited untouched.
    // If 7 is removed, made, removed and made again, the second pair goes first and its new entity
    // is written into the first creation; the first pair then matches that, and the old view ends
    // up with the newest entity.
    for (size_t end = left.size(); end > 0; --end) {
        const QelmEvent deleted = left[end - 1];
        if (deleted.EventType != QelmEvent::Type::DestroyObject || !deleted.Rewinded) continue;
        const auto created = std::find_if(left.begin() + end, left.end(), [&](const QelmEvent& event) {
            return event.EventType == QelmEvent::Type::CreateObject && event.EntityId == deleted.EntityId &&
                   event.ObjectType == deleted.ObjectType;
        });
        if (created == left.end()) continue;
        RelinkActorEntity(deleted.EntityId, *created->Object);
        // Its first creation may be among these events too, and is still to get its view.
        for (QelmEvent& earlier : std::span(left).first(end - 1)) {
            if (earlier.EventType == created->EventType && earlier.Object == deleted.Object) earlier = *created;
        }
        // The creation lies behind the removal, so it goes first; the other way round its iterator
        // would no longer be valid.
        left.erase(created);
        left.erase(left.begin() + end - 1);
    }
    return left;
}

void ActorFactory::RelinkActorEntity(int entityId, Qelm::Entity& entity) {
    if (Actor* actor = GetActor(entityId)) actor->SetEntity(&entity);
}

void ActorFactory::Register(Actor& actor) {
    auto& all = InWorld<RegisteredActors>().all;
    if (std::ranges::find(all, &actor, &Ref<Actor>::Get) == all.end()) all.emplace_back(&actor);
}

Actor* ActorFactory::GetActor(int entityId) {
    for (Actor* actor : InWorld<RegisteredActors>().all) {
        // Views without an entity yet are passed over. Should two share an id, the older one is
        // found.
        if (actor && actor->GetEntity() && actor->GetEntityId() == entityId) return actor;
    }
    return nullptr;
}

std::vector<Actor*> ActorFactory::GetActors() {
    const auto& all = InWorld<RegisteredActors>().all;
    // A copy, so that the caller may create or delete actors while walking through it.
    std::vector<Actor*> live(all.begin(), all.end());
    std::erase(live, nullptr);
    return live;
}

void ActorFactory::OnShutdown() { InWorld<RegisteredActors>().all.clear(); }

}  // namespace Vantrell::Game
