/*
 * Ties a placed box to its simulated entity and hands that entity's animation flags to the
 * animator.
 */
#include "race/track/objects/powerup_box.h"

#include "platform/objects/object_fields.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Game {

const ObjectType<PowerupBox> PowerupBox::Type{"PowerupBox", PlacedActor::Type};

Qelm::Entity* PowerupBox::FindEntity(const Qelm::QelmSession& session, Qelm::Vector2D place) const {
    return Qelm::PowerupBoxEntity::FindAtPos(session, place, NOX::Fixed::FromRaw(2));
}

void PowerupBox::React() {
    Qelm::PowerupAnimationData& flags = static_cast<Qelm::PowerupBoxEntity&>(*_entity).Animation;
    const Qelm::PlayerEntity* runner = _session->GetPlayer(_session->LocalPlayerId);
    // A local runner that rejects boxes sees this one as opened and depleted. The flags must be
    // set before the loop below applies them.
    if (runner && runner->GetPlayerState(0).InventoryState.RejectPowerupBoxes) {
        flags.Trigger.Set(1);
        flags.IsDepleted.Set(1);
    }
    for (Qelm::AnimationData::Data* flag : {&flags.Trigger, &flags.IsDepleted, &flags.Active})
        ApplyAnimationData(*flag);
}

}  // namespace Vantrell::Game
