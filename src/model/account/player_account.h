// Who the player is: identity, level, what the reward road has unlocked, and the settings that the server keeps as
// well.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/event.h"
#include "model/account/synced_settings.h"
#include "model/preference.h"
#include "model/social/friend.h"

namespace Vantrell::Game {

class PlayerAccount {
public:
    static constexpr std::string_view AuthTokenName = "token";  // in the protected store, and nowhere else

    const std::string& PlayerId() const { return _playerId; }
    void SetPlayerId(std::string playerId);
    bool HasPlayerId() const { return _playerId.IsStored(); }

    const std::string& AuthToken() const;
    void SetAuthToken(std::string token);

    const std::string& Username() const { return _username; }
    void SetUsername(std::string username);
    int UsernameCode() const { return _usernameCode; }  // tells players of the same name apart
    void SetUsernameCode(int code);

    int Level() const { return _level; }
    void SetLevel(int level);
    int Experience() const { return _experience; }
    void SetExperience(int experience);

    int Country() const { return _country; }
    void SetCountry(int country);
    bool GdprConsent() const { return _gdprConsent; }
    void SetGdprConsent(bool consent) { _gdprConsent.Set(consent); }
    const std::string& PushToken() const { return _pushToken; }
    void SetPushToken(std::string token) { _pushToken.Set(std::move(token)); }
    bool HasPushToken() const { return _pushToken.IsStored(); }

    std::string SupportCode() const;  // empty once it is older than 14 days
    void SetSupportCode(std::string code);

    // Each change goes to the server as well; what the server sends replaces the whole set.
    bool GetAccountSetting(AccountSetting setting) const { return HasAll(_accountSettings, setting); }
    void SetAccountSetting(AccountSetting setting, bool value);
    void ReplaceAccountSettings(AccountSetting bits) { _accountSettings = bits; }
    bool GetNotificationSetting(NotificationSetting setting) const { return HasAll(_notificationSettings, setting); }
    void SetNotificationSetting(NotificationSetting setting, bool value);
    void ReplaceNotificationSettings(NotificationSetting bits) { _notificationSettings = bits; }
    bool IsOnboardingStepCompleted(OnboardingSetting step) const { return HasAll(_onboardingSettings, step); }
    void SetIsOnboardingStepCompleted(OnboardingSetting step, bool value);
    void ReplaceOnboardingSettings(OnboardingSetting bits) { _onboardingSettings = bits; }
    void ReplaceSettings(SettingsType type, int64_t bits);  // whichever these are

    Friend GetSelfAsFriend() const;

    std::optional<TimeSpan> TryGetAccountAge() const;
    // When the server made an object: its id begins with that second. Now for a shorter id; throws
    // std::invalid_argument where it is no number.
    static DateTime ObjectIdToDateTime(std::string_view objectId);

    // The steps of the reward road. They unlock the flags below.
    void SetClaimedRunnersRoadSteps(std::vector<std::string> steps);
    bool HasClaimedRunnersRoadStep(std::string_view stepId) const;
    std::string GetCurrentRunnersRoadId() const;  // the next one to claim

    // Each is raised by every change, also to the same value.
    Event<int> OnExperienceChangedEvent;
    Event<int> OnLevelChangedEvent;
    Event<int> OnUsernameCodeChangedEvent;
    Event<std::string> OnSupportCodeChangedEvent;
    Event<std::string> OnUsernameChangedEvent;
    Event<std::string> OnCurrentRunnersRoadStepChangedEvent;  // the next step's id
    Event<> OnCompletedRunnersRoadEvent;

    bool HasLinkedGoogleId = false;
    bool HasLinkedAppleId = false;
    int64_t FacebookId = 0;
    int RemainingReports = 0;

    std::string CurrentRunnersRoadStep;  // empty before the first login
    bool CompletedRunnersRoad = false;
    bool HasUnlocked2v2 = false;
    bool HasUnlockedClans = false;
    bool HasUnlockedSlamAbility = false;
    bool HasUnlockedSpecial = false;
    bool HasUnlockedFreeAnimalRotation = false;
    bool HasUnlockedRunnerPass = false;

private:
    Preference<std::string> _playerId{"playerId", "", Unread::Empty};
    mutable std::string _authToken;
    Preference<std::string> _username{"username", "Runner"};
    Preference<int> _usernameCode{"usernameCode", 0, Unread::BelowOne};
    Preference<int> _level{"level", 1, Unread::BelowOne};
    Preference<int> _experience{"experience", 0, Unread::BelowOne};
    int _country = 0;
    Preference<bool> _gdprConsent{"gdprConsent"};
    Preference<std::string> _pushToken{"pushToken", "", Unread::Empty};
    Preference<std::string> _supportCode{"supportCode", "", Unread::Empty};
    Preference<DateTime> _supportCodeTimeValid{"supportCodeTimeValid"};

    std::vector<std::string> _claimedInRunnersRoad;
    AccountSetting _accountSettings = AccountSetting::None;
    NotificationSetting _notificationSettings = NotificationSetting::None;
    OnboardingSetting _onboardingSettings = OnboardingSetting::None;
};

}  // namespace Vantrell::Game
