// The operators' values, as the device's service gives them, with the built-in defaults behind them. The game reads
// them through QelmRemoteConfig (model/remote_config.h), which has the keys.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

namespace Vantrell::Game {

using RemoteDefaults = std::map<std::string, std::variant<int, double, bool, std::string>, std::less<>>;

class BaseRemoteConfig {
public:
    static BaseRemoteConfig& Instance();
    static RemoteDefaults GetDefaultsValues();  // of all keys of QelmRemoteConfig

    // Hands the defaults to the service and begins a fetch. readyToUse runs in any case, also without a service.
    void InitRemoteConfigAsync(RemoteDefaults defaults, std::function<void()> readyToUse);
    void FetchAsync();          // nothing before the start
    void ApplyFetchedConfig();  // nothing before the fetch has ended

    // A fetch or an activation that failed counts as done, so that nobody waits for it.
    bool RemoteConfigStarted() const { return _configStarted; }
    bool NewConfigReady() const { return _remoteConfigFetched; }
    bool NewConfigReadyAndActivated() const { return _remoteConfigFetched && _remoteConfigActivated; }

    // A value of the wrong form is logged, and its default answers. Defaults are typed: one of another type reads as
    // 0, false or empty, like a key that has none. Only a fraction also reads as a whole number.
    int GetValueInt(std::string_view key) const;
    double GetValueDouble(std::string_view key) const;
    float GetValueFloat(std::string_view key) const;
    std::string GetValueString(std::string_view key) const;
    bool GetValueBool(std::string_view key) const;

private:
    std::optional<std::string> FromService(std::string_view key) const;
    std::optional<double> NumberFromService(std::string_view key, std::string_view typeName) const;
    template <class T>
    std::optional<T> DefaultOf(std::string_view key) const;

    RemoteDefaults _remoteConfigKeys;
    bool _configStarted = false;
    bool _remoteConfigFetched = false;
    bool _remoteConfigActivated = false;
};

}  // namespace Vantrell::Game
