/*
 * Hands a context to the components of a copy, and tells where an entity is drawn and whether it
 * must stay hidden. Both questions look for a Player by entity id; what has none is placed where
 * the simulation has it, and counts as seen.
 */
#include "race/powerups/actor_component.h"

#include "model/display/race_geometry.h"
#include "race/runner/player.h"

namespace Vantrell::Game {

void ActorComponent::Begin(SceneObject& copy, const ActorContext& context) {
    // The copy is still switched off, so the search must include inactive objects. Activation
    // comes last, so that no component is enabled by it before it has its context.
    for (ActorComponent* component : copy.GetComponentsInChildren<ActorComponent>(Inactive::Include)) {
        component->_context = &context;
        component->Refresh();
    }
    copy.SetActive(true);
}

Vector3 GetShownPosition(const Qelm::Entity& entity) {
    const Player* runner = Player::GetPlayer(entity.GetId());
    return runner ? runner->GetTransform().GetPosition() : Utils::MathUtil::ToVector3(entity.GetPosition(0));
}

bool IsUnseenRunner(const Qelm::Entity* entity) {
    const Player* runner = entity ? Player::GetPlayer(entity->GetId()) : nullptr;
    return runner && runner->IsStealth() && !runner->IsLocalPlayer();
}

}  // namespace Vantrell::Game
