// Reminders that the device shows while the player is away, and push messages. A tap on either waits until the main
// menu can act on it, or until the next pause.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "model/social/party_state.h"
#include "platform/device/mobile_services.h"

namespace Vantrell::Game {

class Notifications {
public:
    static constexpr int PopupPriority = 950;  // in the main menu's queue

    static void Init();  // once the account is in the model; pauses and returns before it count for nothing
    static void OnPause();
    static void OnResume();

    static bool HasNotificationToActOn();
    static bool CheckClickedNotification();  // acts on it; true when that has opened a screen
    static void ClearAllClickedNotification();

private:
    static Notifications& Get();
    static void ScheduleLocalNotifications();
    void LogAppOpenedByLocalNotification();
    void OnMessageReceived(const PushMessages::Message& message);
    void OnTapped(const PushMessages::Message& message);
    void OnInviteTapped(const PartyInvite& invite);

    bool _hasStarted = false;
    Subscription _tokens, _messages;
    int _lastClickNotificationId = -1;
    std::string _clickedKind;  // of reminder
    std::optional<PartyInvite> _partyInviteFromPushNotification;
    std::vector<PartyInvite> _toIgnore;  // were tapped, and may still be delivered
};

}  // namespace Vantrell::Game
