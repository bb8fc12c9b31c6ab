// Behaviours by name. What an entity is made of stands in tables of names: powerup_catalogue.h, the runner's list, the
// flags of level objects. A behaviour finds its configuration through the entity.
#pragma once

#include <memory>
#include <span>
#include <string_view>

namespace Vantrell::Qelm {

class Entity;
class EntityBehavior;
class QelmSession;
class SessionBehavior;

// Null when the configuration lacks what the behaviour needs; the factory has logged it.
using BehaviorFactory = std::unique_ptr<EntityBehavior> (*)(Entity& entity, QelmSession& session);
using SessionBehaviorFactory = std::unique_ptr<SessionBehavior> (*)(QelmSession& session);

// Null for a name without a behaviour.
BehaviorFactory FindBehavior(std::string_view name);
SessionBehaviorFactory FindSessionBehavior(std::string_view name);

// Builds the behaviours and appends them in this order. Names without a behaviour are left out.
void AddBehaviors(Entity& entity, std::span<const std::string_view> names);

// Puts another behaviour in the place of a name for as long as this lives, so that a test can try one out.
class UseBehavior {
public:
    UseBehavior(std::string_view name, BehaviorFactory factory);
    UseBehavior(std::string_view name, SessionBehaviorFactory factory);
    ~UseBehavior();
    UseBehavior(const UseBehavior&) = delete;
    UseBehavior& operator=(const UseBehavior&) = delete;

private:
    std::string_view _name;
};

}  // namespace Vantrell::Qelm
