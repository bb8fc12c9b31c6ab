/*
 * Keeps the last bits sent for each type of settings in a preference until the server confirms
 * exactly those bits. What is still there after a login is put back into the account and sent
 * again.
 */
#include "model/account/unconfirmed_settings.h"

#include "model/account/player_account.h"
#include "model/hooks.h"
#include "model/storage.h"

namespace Vantrell::Game {

namespace {

using Sets = std::map<SettingsType, int>;

// With the player's id, so that accounts on the same device don't mix their changes.
std::string KeyOfSets() { return "unconfirmedSettings " + Storage::Account->PlayerId(); }

}  // namespace

void SendSettings(SettingsType type, int bits) {
    Sets sets = ReadPreference<Sets>(KeyOfSets());
    sets[type] = bits;
    // Stored before sending, so that a failure to send can't lose the change.
    WritePreference(KeyOfSets(), sets);
    Current<Hooks>().SendSettings(type, bits);
}

void ConfirmSettings(SettingsType type, int bits) {
    Sets sets = ReadPreference<Sets>(KeyOfSets());
    const auto own = sets.find(type);
    // After sending 2 and then 0, a late confirmation of 2 must leave the 0 waiting.
    if (own == sets.end() || own->second != bits) return;  // it has changed again since
    sets.erase(own);
    if (sets.empty()) return Current<Preferences>().DeleteKey(KeyOfSets());
    WritePreference(KeyOfSets(), sets);
}

void RepeatUnconfirmedSettings() {
    PlayerAccount& account = *Storage::Account;
    for (const auto& [type, bits] : ReadPreference<Sets>(KeyOfSets())) {
        if (type == SettingsType::Account) account.ReplaceAccountSettings(static_cast<AccountSetting>(bits));
        if (type == SettingsType::Notifications) {
            account.ReplaceNotificationSettings(static_cast<NotificationSetting>(bits));
        }
        if (type == SettingsType::Onboarding) account.ReplaceOnboardingSettings(static_cast<OnboardingSetting>(bits));
        Current<Hooks>().SendSettings(type, bits);
    }
}

}  // namespace Vantrell::Game
