/*
 * Shows and hides the popup and raises an event for each. Show selects the popup's own object, and
 * OnLateFrame hides it once that selection has left.
 */
#include "ui/menu/invitations/invite_friend_popup.h"

#include "platform/objects/object_fields.h"
#include "widgets/popups/selection.h"

namespace Vantrell::Game {

const ObjectType<InviteFriendPopup> InviteFriendPopup::Type{
    "InviteFriendPopup",
    Field<&InviteFriendPopup::_hideOnFocusLost>(),
    Operation<&InviteFriendPopup::Show>(),
    Operation<&InviteFriendPopup::Hide>(),
};

void InviteFriendPopup::Show() {
    GetObject()->SetActive(true);
    TouchInput::Get().Select(GetObject());
    OnShowEvent.Raise();
}

void InviteFriendPopup::ShowAt(const Transform& place) {
    // Moved before it is shown, so that listeners to OnShowEvent find it in its place.
    GetTransform().SetPosition(place.GetPosition());
    Show();
}

void InviteFriendPopup::Hide() {
    GetObject()->SetActive(false);
    OnHideEvent.Raise();
}

void InviteFriendPopup::OnLateFrame() {
    if (_hideOnFocusLost && HasSelectionLeft(*GetObject())) Hide();
}

}  // namespace Vantrell::Game
