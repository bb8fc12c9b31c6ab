#include "race/actors/actor.h"

#include "model/display/race_geometry.h"
#include "platform/objects/object_fields.h"
#include "simulation/entities/entity.h"

namespace Vantrell::Game {

const ObjectType<Actor> Actor::Type{"Actor"};

void Actor::SetSession(Qelm::QelmSession* session) {
    _session = session;
    if (session) OnSessionSet();
}

int Actor::GetEntityId() const { return _entity ? _entity->GetId() : -1; }

Vector3 Actor::GetVelocity() const { return _entity ? Utils::MathUtil::ToVector3(_entity->GetVelocity(0)) : Vector3(); }

}  // namespace Vantrell::Game
