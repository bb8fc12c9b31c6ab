/*
 * Keeps the player's account data, stores much of it, and tells listeners, analytics and the
 * server of changes. Setters with an event store the value before raising it, so a listener that
 * reads the account finds the new state. Settings are sets of bits: a local change sends the whole
 * set to the server, while a set that replaces them is only stored in memory. The list of claimed
 * reward road steps is the source from which the unlock flags are worked out anew.
 */
#include "model/account/player_account.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "foundation/time/clock.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/hooks.h"
#include "model/items/inventory.h"
#include "model/social/clans.h"
#include "model/storage.h"

namespace Vantrell::Game {

using Core::Log::Loggers;

namespace {

template <class Setting>
void Change(Setting& set, Setting bits, bool value, SettingsType type) {
    // The server gets the resulting set, not the difference. With 5 set, switching on 2 sends 7,
    // and switching off 4 sends 1.
    set = value ? set | bits : Without(set, bits);
    Current<Hooks>().SendSettings(type, static_cast<int>(set));
}

}  // namespace

void PlayerAccount::SetPlayerId(std::string playerId) {
    _playerId.Set(std::move(playerId));
    Current<Preferences>().SaveAndWait();
    // The argument has been moved from, so the id is read back from the preference.
    Current<Hooks>().SetAnalyticsUser(_playerId.Value());
}

const std::string& PlayerAccount::AuthToken() const {
    // The token is read from the protected store at first use and then kept in memory. An empty
    // one doesn't count as read, so the store is asked again at each call until there is a token.
    if (_authToken.empty()) _authToken = Current<ProtectedStore>().Read(AuthTokenName).value_or("");
    return _authToken;
}

void PlayerAccount::SetAuthToken(std::string token) {
    _authToken = std::move(token);
    Current<ProtectedStore>().Write(AuthTokenName, _authToken);
}

void PlayerAccount::SetUsername(std::string username) {
    _username.Set(std::move(username));
    OnUsernameChangedEvent.Raise(_username);
}

void PlayerAccount::SetUsernameCode(int code) {
    _usernameCode.Set(code);
    OnUsernameCodeChangedEvent.Raise(code);
}

void PlayerAccount::SetLevel(int level) {
    // Must be read before Set overwrites it. A level that isn't in memory counts as 0 and logs
    // nothing, so the first one learned isn't taken for a rise. Going from 4 to 5 logs level 5,
    // while an equal or lower level only raises the event.
    const int known = _level.InMemory().value_or(0);
    if (known != 0 && known < level) Current<Hooks>().LogEvent("level_up", {{"level", int64_t{level}}});
    _level.Set(level);
    OnLevelChangedEvent.Raise(level);
}

void PlayerAccount::SetExperience(int experience) {
    _experience.Set(experience);
    OnExperienceChangedEvent.Raise(experience);
}

void PlayerAccount::SetCountry(int country) {
    _country = country;
    WritePreference("country", country);
}

std::string PlayerAccount::SupportCode() const {
    const auto& known = _supportCode.InMemory();
    if (known && !known->empty()) return *known;
    const bool isValid = Current<Clock>().UtcNow() < _supportCodeTimeValid.Value();
    return isValid ? _supportCode.Value() : "";
}

void PlayerAccount::SetSupportCode(std::string code) {
    _supportCode.Set(std::move(code));
    // What is stored is the end of the term, not its start, so each new code begins 14 days of its
    // own.
    _supportCodeTimeValid.Set(Current<Clock>().UtcNow() + TimeSpan::FromDays(14));
    // Set has just put the code in memory, which is why the optional can be dereferenced without a
    // check.
    OnSupportCodeChangedEvent.Raise(*_supportCode.InMemory());
}

void PlayerAccount::SetAccountSetting(AccountSetting setting, bool value) {
    Loggers::Config.Info("Setting Account setting {0} to {1}", setting, value);
    Change(_accountSettings, setting, value, SettingsType::Account);
}

void PlayerAccount::SetNotificationSetting(NotificationSetting setting, bool value) {
    Loggers::Config.Info("Setting Notification setting {0} to {1}", setting, value);
    Change(_notificationSettings, setting, value, SettingsType::Notifications);
}

void PlayerAccount::SetIsOnboardingStepCompleted(OnboardingSetting step, bool value) {
    // Only completing a step is logged; taking it back still reaches the server through Change.
    if (value) Current<Hooks>().LogOnboardingStep(step);
    Change(_onboardingSettings, step, value, SettingsType::Onboarding);
}

// Goes through the Replace methods, which send nothing, so values from the server aren't echoed
// back to it. A type other than these three changes nothing.
void PlayerAccount::ReplaceSettings(SettingsType type, int64_t bits) {
    if (type == SettingsType::Account) ReplaceAccountSettings(static_cast<AccountSetting>(bits));
    if (type == SettingsType::Notifications) ReplaceNotificationSettings(static_cast<NotificationSetting>(bits));
    if (type == SettingsType::Onboarding) ReplaceOnboardingSettings(static_cast<OnboardingSetting>(bits));
}

void PlayerAccount::SetClaimedRunnersRoadSteps(std::vector<std::string> steps) {
    // Has to come first, since the completion check and all the flags below read this list.
    _claimedInRunnersRoad = std::move(steps);
    const RunnersRoadConfig& road = Config::Awards().RunnersRoad;
    // A road without any steps counts as completed, because all_of holds for an empty range.
    CompletedRunnersRoad = std::all_of(road.Steps.begin(), road.Steps.end(),
                                       [&](const RunnersRoadStep& step) { return HasClaimedRunnersRoadStep(step.Id); });
    // The flags are assigned, not just switched on, so a list that lacks a step locks its feature
    // again.
    HasUnlocked2v2 = road.HasUnlocked2V2Step(_claimedInRunnersRoad);
    HasUnlockedClans = road.HasUnlockedClansStep(_claimedInRunnersRoad);
    HasUnlockedSlamAbility = road.HasUnlockedSlamAbilityStep(_claimedInRunnersRoad);
    HasUnlockedSpecial = road.HasUnlockedSpecialStep(_claimedInRunnersRoad);
    HasUnlockedFreeAnimalRotation = road.HasUnlockedFreeAnimalRotationStep(_claimedInRunnersRoad);
    HasUnlockedRunnerPass = road.HasUnlockedRunnerPassStep(_claimedInRunnersRoad);
    if (CompletedRunnersRoad) {
        OnCompletedRunnersRoadEvent.Raise();
    } else {
        // The next step has to be updated before the event, which passes CurrentRunnersRoadStep on
        // to the listeners.
        road.UpdateNextRunnersRoadStep(_claimedInRunnersRoad);
        OnCurrentRunnersRoadStepChangedEvent.Raise(CurrentRunnersRoadStep);
    }
}

bool PlayerAccount::HasClaimedRunnersRoadStep(std::string_view stepId) const {
    return RunnersRoadConfig::HasUnlockedStep(_claimedInRunnersRoad, stepId);
}

std::string PlayerAccount::GetCurrentRunnersRoadId() const {
    if (!CurrentRunnersRoadStep.empty()) return CurrentRunnersRoadStep;
    // The empty list stands for no claims, so the configuration answers as for a player at the
    // start of the road.
    return Config::Awards().RunnersRoad.GetNextRunnersRoadStep({});
}

// Builds a new entry from the current state at each call, so it doesn't follow later changes.
// Fields not set here keep the defaults of Friend.
Friend PlayerAccount::GetSelfAsFriend() const {
    Friend self;
    self.PlayerId = PlayerId();
    self.Username = Username();
    self.UsernameCode = UsernameCode();
    self.Picture = Storage::Inventory->Icons.ActiveIcon();
    self.ClanState = Storage::Clan->State;
    self.State = PlayerOnlineState::Online;
    return self;
}

std::optional<TimeSpan> PlayerAccount::TryGetAccountAge() const {
    // Without this check an empty id would pass as made just now and give an age of about zero.
    if (!HasPlayerId()) return {};
    try {
        return Current<Clock>().UtcNow() - ObjectIdToDateTime(PlayerId());
    } catch (const std::invalid_argument& error) {
        // A malformed id costs only the age: the error is logged and the caller gets no value.
        Loggers::Game.Info("Could not get account age {0}", error);
        return {};
    }
}

DateTime PlayerAccount::ObjectIdToDateTime(std::string_view objectId) {
    // Eight hex digits are exactly 32 bits, so the number can't overflow seconds. An id that
    // begins with "0000003c" gives 60 seconds after the Unix epoch, whatever follows.
    constexpr size_t digits = 8;
    if (objectId.size() < digits) return Current<Clock>().UtcNow();
    uint32_t seconds = 0;
    const char* end = objectId.data() + digits;
    // from_chars stops at the first character that is no hex digit, so only a stop at the end
    // proves all eight valid. "12xy5678" stops after two and throws.
    if (std::from_chars(objectId.data(), end, seconds, 16).ptr != end) {
        throw std::invalid_argument("This is no object id: " + std::string(objectId));
    }
    return DateTime::UnixEpoch + TimeSpan::FromSeconds(seconds);
}

}  // namespace Vantrell::Game
