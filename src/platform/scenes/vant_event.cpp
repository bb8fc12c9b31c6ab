/*
 * Passes a raised VantEvent on to the listeners that are enabled at that moment, which add and
 * remove themselves.
 */
#include "platform/scenes/vant_event.h"

#include <algorithm>

#include "platform/objects/object_fields.h"

namespace Vantrell::Core::Utils::Events {

const ObjectType<VantEvent> VantEvent::Type{"VantEvent", Operation<&VantEvent::Raise>()};

const ObjectType<VantEventListener> VantEventListener::Type{
    "VantEventListener",
    Required<&VantEventListener::_event>(),
    Field<&VantEventListener::_onEvent>(),
};

void VantEvent::Raise() {
    // A copy, since OnRaised may enable or disable listeners and so change _listeners during the
    // loop.
    const auto listeners = _listeners;
    for (size_t i = listeners.size(); i-- > 0;) {
        VantEventListener* listener = listeners[i];
        if (listener && std::ranges::count(_listeners, listener, &Ref<VantEventListener>::Get) > 0)
            listener->OnRaised();
    }
}

// Takes out one entry; an unknown listener changes nothing.
void VantEvent::RemoveListener(VantEventListener* listener) {
    const auto first = std::ranges::find(_listeners, listener, &Ref<VantEventListener>::Get);
    if (first != _listeners.end()) _listeners.erase(first);
}

}  // namespace Vantrell::Core::Utils::Events
