/*
 * Gives a desktop its own versions of the phone's services, which log, read a file in the
 * persistent folder or answer from memory. Each class derives from OnDesktop, which puts it in
 * force as it is built and takes it back as it is destroyed. DesktopServices holds one of each in
 * All, so they come and go together. Their tasks are finished before they are returned, so nobody
 * waits for a thread or a network here.
 */
#include "platform/device/desktop_services.h"

#include <array>
#include <map>
#include <nlohmann/json.hpp>
#include <openssl/sha.h>
#include <random>

#include "foundation/log.h"
#include "foundation/services/device.h"
#include "foundation/text/base64.h"
#include "foundation/whole_file.h"
#include "platform/device/mobile_services.h"

namespace Vantrell {

namespace {

using Core::Log::Loggers;

template <class Service>
class OnDesktop : public Service {
public:
    bool IsAvailable() const override { return true; }

private:
    // This is part of the base, so it is built before the members of the derived class and
    // outlives them. Their constructors and destructors therefore must not lead to a call of the
    // service.
    Use<Service> _use{*this};
};

class NoDependencies final : public OnDesktop<ServiceDependencies> {
    Task<> CheckAndFix() override { return Done(); }
};

class LoggedAnalytics final : public OnDesktop<Analytics> {
    void LogEvent(std::string_view name, std::span<const Parameter> parameters) override {
        std::string line(name);
        for (const Parameter& parameter : parameters) {
            // The parameters are appended in their order, whatever type each holds: "start" with
            // level 3 and mode "easy" becomes "start level=3 mode=easy".
            std::visit([&](const auto& value) { line += Format(" {0}={1}", parameter.first, value); },
                       parameter.second);
        }
        Loggers::Analytics.Debug("Event {0}", line);
    }
    void SetUserId(std::string_view id) override { Loggers::Analytics.Debug("User {0}", id); }
    void SetUserProperty(std::string_view name, std::string_view value) override {
        Loggers::Analytics.Debug("Property {0}={1}", name, value);
    }
};

// What would be reported is in the log already.
class LoggedBreadcrumbs final : public OnDesktop<CrashReports> {
    void LogBreadcrumb(std::string_view text) override { Loggers::Analytics.Debug("Breadcrumb {0}", text); }
};

class LoggedNotifications final : public OnDesktop<DeviceNotifications> {
    int Schedule(const Notification& notification) override {
        Loggers::Notification.Debug("At {0}: {1}", notification.LocalTime, notification.Text);
        // Ids start at 1 and are not reused, so they can't be mistaken for the -1 of a device
        // without notifications.
        return ++_count;
    }

    int _count = 0;
};

class RemoteValuesFile final : public OnDesktop<RemoteConfiguration> {
    Task<> SetDefaults(const NamedTexts& defaults) override {
        // insert leaves keys alone that are there already, so a default never replaces a value
        // that Activate has put in force.
        _active.insert(defaults.begin(), defaults.end());
        return Done();
    }
    Task<> Fetch(std::chrono::seconds) override {
        const std::filesystem::path file = Current<Device>().PersistentFolder() / "remote_config.json";
        // A missing file counts as an empty object, and the fetch succeeds without values. The
        // last argument turns exceptions off: broken JSON gives a discarded value, which is no
        // object and so fails below, as an array does.
        const auto values = nlohmann::json::parse(ReadWholeFile(file).value_or("{}"), nullptr, false);
        if (!values.is_object()) {
            Loggers::Config.Warn("{0} holds no JSON object", file.string());
            return Unavailable();
        }
        for (const auto& [key, value] : values.items()) {
            // A text is kept without its quotes, anything else as its JSON: 0 becomes "0" and true
            // becomes "true".
            _fetched[key] = value.is_string() ? value.get<std::string>() : value.dump();
        }
        return Done();
    }
    Task<> Activate() override {
        // Until this runs, GetValue doesn't see what Fetch has read. Here fetched values do
        // replace defaults and older values.
        for (const auto& [key, value] : _fetched) _active[key] = value;
        return Done();
    }
    std::optional<std::string> GetValue(std::string_view key) override {
        const auto found = _active.find(key);
        return found == _active.end() ? std::nullopt : std::optional(found->second);
    }

    std::map<std::string, std::string, std::less<>> _fetched, _active;
};

class GivenLink final : public OnDesktop<Links> {
public:
    std::string Waiting;

private:
    Task<ShortLink> Shorten(const Request& request) override { return Done<ShortLink>({request.DeepLink, {}}); }
    void Start() override {
        // The link is taken out before the event is raised, so another Start, even one from inside
        // a handler, doesn't deliver it twice.
        if (!Waiting.empty()) OnReceived.Raise(std::exchange(Waiting, {}));
    }
};

// It outlasts the preferences, as an account with a phone's service outlasts the app. The local server has nobody to
// ask about a code, so the code is always the same secret, and the player's id is the hash that the server keeps of it.
class AccountOfMachine final : public OnDesktop<GameAccounts> {
    Task<Player> SignIn() override {
        const std::filesystem::path file = Current<Device>().PersistentFolder() / "game_account";
        _code = ReadWholeFile(file).value_or("");
        if (_code.empty()) {
            std::random_device chance;
            // Four draws of 32 bits, each padded to eight digits, make a code of 32 hexadecimal
            // digits.
            const std::string code = Format("{0:X8}{1:X8}{2:X8}{3:X8}", chance(), chance(), chance(), chance());
            // The code is stored before it is used. If that fails, _code stays empty and nobody is
            // signed in, rather than a player whose account would be gone at the next start.
            if (!ReplaceWholeFile(file, code)) return Unavailable<Player>();
            _code = code;
        }
        std::array<uint8_t, SHA256_DIGEST_LENGTH> hash;
        // The hash is taken of the digits as text, not of the bytes that they spell. Changing that
        // would give every existing account another id.
        SHA256(reinterpret_cast<const uint8_t*>(_code.data()), _code.size(), hash.data());
        return Done<Player>({ToBase64(hash), "Runner"});
    }
    bool IsSignedIn() override { return !_code.empty(); }
    // Only the memory is cleared. The file stays, so the next SignIn brings back the same player.
    void SignOut() override { _code.clear(); }
    Task<std::string> GetServerAuthCode() override { return Done<std::string>(_code); }

    std::string _code;  // empty while nobody is signed in
};

}  // namespace

struct DesktopServices::All {
    NoDependencies dependencies;
    LoggedAnalytics analytics;
    LoggedBreadcrumbs breadcrumbs;
    LoggedNotifications notifications;
    RemoteValuesFile remoteValues;
    GivenLink links;
    AccountOfMachine account;
};

DesktopServices::DesktopServices(std::string link) : _all(std::make_unique<All>()) {
    _all->links.Waiting = std::move(link);
}

// It stands here because the unique_ptr can delete All only where All is complete.
DesktopServices::~DesktopServices() = default;

}  // namespace Vantrell
