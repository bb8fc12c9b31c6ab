// What the app is busy with on this device, and when it may ask the player for something.
#pragma once

#include <string>

#include "foundation/event.h"
#include "model/preference.h"

namespace Vantrell::Game {

// A set of bits: what the player has left the game for, meaning to come back.
enum class UserState : int {
    Unknown = 0,
    Recording = 2,
    SharingSocialMedia = 4,
    StartingFacebook = 8,
    ViewingAchievements = 16,
    WatchingVideo = 32
};

constexpr UserState operator|(UserState a, UserState b) {
    return static_cast<UserState>(static_cast<int>(a) | static_cast<int>(b));
}

class AppState {
public:
    void AddUserState(UserState bits);
    void RemoveUserState(UserState bits);
    bool IsUser(UserState bits) const { return (_currentUserState | bits) == _currentUserState; }  // all of them
    bool UserTemporaryPaused() const;  // a pause now doesn't mean that the player leaves

    bool ShouldShowRateApp() const;
    void RateAppDone(bool neverAgain);
    DateTime NextRateAppDate() const;
    const std::string& RateAppVersion() const { return _rateAppVersion; }  // in which the player last answered

    bool ShouldShowProtectAccount() const;
    bool ShouldShowFlippedControlModalDialogue() const;

    Event<UserState> OnUserStateChangedEvent;  // the whole set, also when it is the same

    Preference<bool> HasSeenFlippedControlPopup{"has_seen_flipped_control_popup"};
    Preference<bool> HasGottenCrossPromoReward{"has_gotten_cross_promo_reward"};
    Preference<int> LastExpandedInboxContainer{"last_expanded_inbox_container", -1};

private:
    UserState _currentUserState = UserState::Unknown;
    Preference<DateTime> _nextRateAppDate{"rate_app_date"};
    Preference<std::string> _rateAppVersion{"rate_app_version", "", Unread::Empty};
};

}  // namespace Vantrell::Game
