/*
 * Passes a component's requests on to the current World: enabling and destruction go to its
 * ObjectLife, routines to its routine list, both told which component asks. These calls therefore
 * need a current World.
 */
#include "platform/objects/component.h"

#include "platform/frame/routine_list.h"
#include "platform/frame/world.h"
#include "platform/objects/object_life.h"

namespace Vantrell {

Transform& Component::GetTransform() const { return _object->GetTransform(); }

void Component::SetEnabled(bool isEnabled) {
    // Set before the call, so that UpdateWorking finds the new value.
    _isEnabled = isEnabled;
    Current<World>().GetObjectLife().UpdateWorking(*this);
}

void Component::Destroy() { Current<World>().GetObjectLife().DestroyLater(*this); }
void Component::DestroyNow() { Current<World>().GetObjectLife().DestroyNow(*this); }

RoutineHandle Component::StartRoutine(Routine routine) {
    return Current<World>().GetRoutines().Start(*this, std::move(routine));
}

void Component::StopAllRoutines() { Current<World>().GetRoutines().StopAllOf(*this); }

}  // namespace Vantrell
