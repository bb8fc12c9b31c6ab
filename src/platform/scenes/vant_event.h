// A signal between scenes that don't know each other. The event is an asset, {"asset": "VantEvent"}, and so exists once
// however many scenes name it. One scene binds its operation "Raise"; others have listeners:
//   {"component": "VantEventListener", "_event": "Events/ShopOpened", "_onEvent": [{"target": "#hint", ...}]}
#pragma once

#include <vector>

#include "platform/objects/asset.h"
#include "platform/objects/authored_event.h"
#include "platform/objects/component.h"

namespace Vantrell::Core::Utils::Events {

class VantEventListener;

class VantEvent final : public Asset {
public:
    static const ObjectType<VantEvent> Type;

    // The last listener first. One that is removed before its turn is left out, and so is one that is added meanwhile.
    void Raise();
    void AddListener(VantEventListener* listener) { _listeners.emplace_back(listener); }
    void RemoveListener(VantEventListener* listener);

private:
    std::vector<Ref<VantEventListener>> _listeners;
};

// Listens while it is enabled.
class VantEventListener final : public Component {
public:
    static const ObjectType<VantEventListener> Type;
    void OnRaised() { _onEvent.Raise(); }

private:
    void OnEnable() override { _event->AddListener(this); }
    void OnDisable() override { _event->RemoveListener(this); }

    Ref<VantEvent> _event;
    AuthoredEvent<> _onEvent;
};

}  // namespace Vantrell::Core::Utils::Events
