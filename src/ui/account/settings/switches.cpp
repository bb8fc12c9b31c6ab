// The switches of the settings. Each lies beside a QelmButton, shows how its setting stands, and changes it.
//   {"component": "NotificationSettingsSwitch", "_topic": "GameInviteOptOut", "_inverse": true}
#include "app/audio/music.h"
#include "app/audio/ui_sounds.h"
#include "app/online/authentication.h"
#include "app/online/social_server.h"
#include "app/screens/scene_manager.h"
#include "app/services/game_service.h"
#include "app/services/kv_analytics.h"
#include "model/account/device_settings.h"
#include "model/account/player_account.h"
#include "model/social/clans.h"
#include "model/social/party_state.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/account/settings/connect_game_service.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

// A new setting needs an enumerator, its name in DeclaredNames and a case in both ReadSetting and
// WriteSetting.
enum class DeviceSetting : int {
    None,
    SoundEnabled,
    MusicEnabled,
    AdOptIn,
    PerformanceQuality,
    FlipControls,
    NetworkInfo,
    ShowInGameNames
};
// Gives the names by which the scene's data can state a topic. The parameter's value is not used;
// its type picks the overload.
constexpr auto DeclaredNames(DeviceSetting) {
    using enum DeviceSetting;
    return std::array{std::pair{None, "None"},
                      std::pair{SoundEnabled, "SoundEnabled"},
                      std::pair{MusicEnabled, "MusicEnabled"},
                      std::pair{AdOptIn, "AdOptIn"},
                      std::pair{PerformanceQuality, "PerformanceQuality"},
                      std::pair{FlipControls, "FlipControls"},
                      std::pair{NetworkInfo, "NetworkInfo"},
                      std::pair{ShowInGameNames, "ShowInGameNames"}};
}

namespace {

// ReadSetting and WriteSetting have an overload for each of the three kinds of topic, so that
// SettingsSwitch can call them without knowing where a setting is kept.
bool ReadSetting(AccountSetting topic) { return Storage::Account->GetAccountSetting(topic); }
// The topic is not looked at here, so both notices go out for each account setting, also one that
// has nothing to do with chat.
void WriteSetting(AccountSetting topic, bool value) {
    Storage::Account->SetAccountSetting(topic, value);
    Storage::Clan->OnUnseenChatChange.Raise();  // without chat its badges count nothing
    Storage::Party->Chat.ForceNotifyChanged();
}
bool ReadSetting(NotificationSetting topic) { return Storage::Account->GetNotificationSetting(topic); }
void WriteSetting(NotificationSetting topic, bool value) { Storage::Account->SetNotificationSetting(topic, value); }

bool ReadSetting(DeviceSetting topic) {
    const DeviceSettings& device = *Storage::DeviceSettings;
    switch (topic) {
        case DeviceSetting::None:
            return false;
        case DeviceSetting::SoundEnabled:
            return device.Sound;
        case DeviceSetting::MusicEnabled:
            return device.Music;
        case DeviceSetting::AdOptIn:
            return device.AdsOptIn;
        case DeviceSetting::PerformanceQuality:
            return device.PerformanceQuality();
        case DeviceSetting::FlipControls:
            return device.FlipControls;
        case DeviceSetting::NetworkInfo:
            return device.NetworkInfo();
        case DeviceSetting::ShowInGameNames:
            return device.ShowInGameNames();
    }
    // Reached only by a value outside the enumeration, as each case above returns.
    return false;
}

void WriteSetting(DeviceSetting topic, bool value) {
    DeviceSettings& device = *Storage::DeviceSettings;
    switch (topic) {
        case DeviceSetting::None:
            return;
        case DeviceSetting::SoundEnabled:
            // Stored first, as the sound below would otherwise be silent too.
            device.Sound.Set(value);
            if (value) PlayUiSound("ButtonDown", true);  // that of the press fell silent
            return;
        case DeviceSetting::AdOptIn:
            return device.AdsOptIn.Set(value);
        case DeviceSetting::PerformanceQuality:
            return device.SetPerformanceQuality(value);
        case DeviceSetting::FlipControls:
            return device.FlipControls.Set(value);
        case DeviceSetting::NetworkInfo:
            return device.SetNetworkInfo(value);
        case DeviceSetting::ShowInGameNames:
            return device.SetShowInGameNames(value);
        case DeviceSetting::MusicEnabled:
            // The setting is stored before the theme is started or stopped, so the change is heard
            // at once and not just at the next start of the music.
            device.Music.Set(value);
            if (!value) return QelmMusicController::StopMainTheme(false);
            return QelmMusicController::PlayMainTheme(QelmMusicController::MainThemeStartContext::MainMenu, false);
    }
}

// One switch for all three kinds of topic. The scene's data fills in _topic and _inverse, and the
// type of the topic decides which overloads read and write it.
template <class Topic>
class SettingsSwitch final : public Component {
public:
    static const ObjectType<SettingsSwitch> Type;

    Topic _topic{};
    // With GameInviteOptOut stored as true and this set, the switch shows true != true, so off.
    // Turning it on writes true != true, so false, and the opt-out is lifted.
    bool _inverse = false;  // for an opt-out that is shown as an opt-in

private:
    void OnCreate() override {
        const Ref<QelmButton> button = GetComponent<QelmButton>();
        // Set before the subscription below, so that showing the present state cannot write it
        // back. It is read this once, so a later change made elsewhere does not move the switch.
        button->SetSwitch(ReadSetting(_topic) != _inverse);
        _flips =
            button->OnSwitchChangedCallback.Subscribe([this](bool isOn) { WriteSetting(_topic, isOn != _inverse); });
    }

    Subscription _flips;
};

// The name under which the scene's data finds each kind of switch. As above, the argument serves
// only to pick the overload.
constexpr const char* NameOfSwitch(AccountSetting) { return "AccountSettingsSwitch"; }
constexpr const char* NameOfSwitch(NotificationSetting) { return "NotificationSettingsSwitch"; }
constexpr const char* NameOfSwitch(DeviceSetting) { return "DeviceSettingsSwitch"; }

template <class Topic>
const ObjectType<SettingsSwitch<Topic>> SettingsSwitch<Topic>::Type{
    NameOfSwitch(Topic()),
    Field("_topic", &SettingsSwitch::_topic),
    Field("_inverse", &SettingsSwitch::_inverse),
};
// No code names these classes, so they are instantiated here by hand; this also creates their Type
// objects, without which the scene's data could not use the switches.
template class SettingsSwitch<AccountSetting>;
template class SettingsSwitch<NotificationSetting>;
template class SettingsSwitch<DeviceSetting>;

// On while the account is linked to the device's game service.
class GameServiceSwitch final : public Component {
public:
    static const ObjectType<GameServiceSwitch> Type;

    // What happens depends on the service and the account, not on the value, which is only logged.
    // Valid and linked: log out and unlink. Invalidated and linked: unlink, then connect anew. In
    // the other cases: connect.
    void OnValueChanged(bool value) {
        auto& log = Core::Log::Loggers::GameServices;
        GameService& service = GameService::Instance();
        log.Info("GameService switch pressed. New value: {0}. Valid: {1}, Invalidated: {2}", value, service.IsValid(),
                 service.IsInvalidated());
        // Read once, before RemoveGameServiceLink clears the flag.
        const bool isLinked = Storage::Account->HasLinkedGoogleId;
        if (service.IsValid() && isLinked) {
            log.Info("Already linked, logging out and removing link");
            service.Logout();
            return RemoveGameServiceLink();
        }
        log.Info(service.IsInvalidated() ? "Invalidated service. Removing link and attempting to connect again."
                                         : "Not connected or invalidated. Trying to connect.");
        // Unlinked before the new attempt, so that the flag is true afterwards only if that
        // attempt succeeds.
        if (service.IsInvalidated() && isLinked) RemoveGameServiceLink();
        KVAnalytics::TryToSecureAccount("settings");
        ConnectGameService::Load();
    }

private:
    void OnCreate() override {
        SetupButtonState();
        // The press has already flipped the button, but the attempt may fail. When the connecting
        // screen closes, the button is therefore set again from the account.
        _closedScreens = SceneManager::OnUnloadedScene.Subscribe([this](Scene closed) {
            if (closed == Scene::ConnectGameService) SetupButtonState();
        });
    }
    // Shows what the account says, not what was pressed.
    void SetupButtonState() { Ref(GetComponent<QelmButton>())->SetSwitch(Storage::Account->HasLinkedGoogleId); }

    // Clears the flag at once, without waiting for the server's answer.
    static void RemoveGameServiceLink() {
        SocialServer::Instance().PostSecureRequest(RemovePlayServicesRequest{StoredCredentials()});
        Storage::Account->HasLinkedGoogleId = false;
    }

    Subscription _closedScreens;
};
const ObjectType<GameServiceSwitch> GameServiceSwitch::Type{"GameServiceSwitch",
                                                            Operation<&GameServiceSwitch::OnValueChanged>()};

}  // namespace

}  // namespace Vantrell::Game
