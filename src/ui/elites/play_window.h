// What follows the Elites' daily play window and their season: the headline with its countdown, the time that is left,
// the play button's guard, and the badge that calls the player to the mode. Only the badge is known outside scene
// files.
#pragma once

#include "foundation/event.h"
#include "platform/objects/component.h"

namespace Vantrell::Game {

// Never shows while the Elites are locked or chosen.
class ElitesNotification final : public Component {
public:
    static const ObjectType<ElitesNotification> Type;

    static void TriggerRefreshElitesNotification() { RefreshElitesNotification.Raise(); }

private:
    static inline Event<> RefreshElitesNotification;

    void OnEnable() override;
    void OnDisable() override { _triggers.End(); }
    void RefreshNotification();

    Ref<SceneObject> _notification;
    bool _gameModeUnlockedNotification = false;  // it shows until the mode's card has been claimed
    bool _windowOpenNotification = false;        // and in an open window, until the mode has been chosen in it
    Subscription _triggers;
};

}  // namespace Vantrell::Game
