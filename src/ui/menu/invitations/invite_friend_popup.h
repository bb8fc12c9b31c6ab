// The small window in which the player picks a friend for the party: the template Invitations/Popup. It closes when a
// friend is picked, or when the player touches anything else.
#pragma once

#include "foundation/event.h"
#include "platform/objects/component.h"
#include "platform/touch/pointer_handlers.h"

namespace Vantrell::Game {

class InviteFriendPopup final : public Component, public Selectable {
public:
    static const ObjectType<InviteFriendPopup> Type;

    void Show();
    void ShowAt(const Transform& place);
    void Hide();

    Event<> OnShowEvent, OnHideEvent;

private:
    void OnLateFrame() override;

    bool _hideOnFocusLost = true;
};

}  // namespace Vantrell::Game
