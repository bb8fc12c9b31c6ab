/*
 * Answers the game's questions for remote values from the service once it has started, and from
 * typed defaults otherwise. InitRemoteConfigAsync stores the defaults, then chains setting them,
 * activating and fetching through AfterStep, which goes on after failures too. What that fetch
 * brings is activated only by ApplyFetchedConfig, so the caller chooses the moment when values may
 * change. The getters share FromService and DefaultOf, and differ in how they read the text.
 */
#include "app/services/base_remote_config.h"

#include <algorithm>
#include <climits>

#include "app/services/mobile_start.h"
#include "foundation/log.h"
#include "foundation/text/numbers.h"
#include "foundation/text/unicode.h"
#include "model/remote_config.h"
#include "platform/device/mobile_services.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {

// Clamped first, because casting a double outside the range of int is undefined. 3e9 gives
// 2147483647, and -2.7 gives -2, as the cast cuts towards zero.
int WholePartOf(double number) { return static_cast<int>(std::clamp<double>(number, INT_MIN, INT_MAX)); }

void LogWrongFormat(std::string_view typeName, std::string_view key, std::string_view value) {
    Core::Log::Loggers::Config.Error("KVA remote config {0}: {1} wrong format {2}", typeName, key, value);
}

// Goes on when the service's step has ended, well or not, or when it couldn't even begin.
void AfterStep(auto begin, std::function<void(bool hasBegun)> then) {
    std::optional<Task<>> step;
    try {
        step = begin();
    } catch (const std::exception& failure) {
        Core::Log::Loggers::Config.Error("Remote config: Could not start {0}", failure);
        return then(false);
    }
    // Outside the try, so that an exception from here isn't taken for a failed start, which would
    // call then with false. True means only that the step began: its result isn't looked at.
    step->Then([then](const Task<>&) { then(true); });
}

void CheckRemoteSwitchName(const std::string& key) {
    if (std::ranges::count(QelmRemoteConfig::BoolValues(), key, &RemoteValue<bool>::Key) == 0)
        throw std::runtime_error("there is no remote switch named " + key);
}

// Tells a scene, when it is created, how one remote switch stands.
class QelmRemoteConfigTrigger final : public Component {
public:
    static const ObjectType<QelmRemoteConfigTrigger> Type;

private:
    void OnCreate() override {
        // Kept in a local, since found points into it.
        const auto switches = QelmRemoteConfig::BoolValues();
        const auto found = std::ranges::find(switches, _remoteConfigKey, &RemoteValue<bool>::Key);
        // An unknown key raises nothing, not even false, so the scene keeps what it was authored
        // with.
        if (found == switches.end()) return SetEnabled(false);
        _trigger.Raise((*found)());
    }

    CheckedName<CheckRemoteSwitchName> _remoteConfigKey;
    AuthoredEvent<bool> _trigger;
};
const ObjectType<QelmRemoteConfigTrigger> QelmRemoteConfigTrigger::Type{
    "QelmRemoteConfigTrigger",
    Field<&QelmRemoteConfigTrigger::_remoteConfigKey>(),
    Field<&QelmRemoteConfigTrigger::_trigger>(),
};

}  // namespace

BaseRemoteConfig& BaseRemoteConfig::Instance() { return InWorld<BaseRemoteConfig>(); }

RemoteDefaults BaseRemoteConfig::GetDefaultsValues() {
    RemoteDefaults defaults;
    // The emplace keeps the first entry, so a key in both lists would keep its int default.
    for (const auto& value : QelmRemoteConfig::IntValues()) defaults.emplace(value.Key, value.Otherwise);
    for (const auto& value : QelmRemoteConfig::BoolValues()) defaults.emplace(value.Key, value.Otherwise);
    return defaults;
}

void BaseRemoteConfig::InitRemoteConfigAsync(RemoteDefaults defaults, std::function<void()> readyToUse) {
    // Stored before the test for the services, so that the getters have defaults on a device
    // without them.
    _remoteConfigKeys = std::move(defaults);
    const auto ready = [readyToUse] {
        if (readyToUse) readyToUse();
    };
    if (BaseMobileServices::IsMobileServicesUnavailable()) return ready();

    NamedTexts texts;
    for (const auto& [key, value] : _remoteConfigKeys) {
        texts.emplace_back(key, std::visit([](const auto& typed) { return ToText(typed); }, value));
    }
    // Captured by value in the later steps, as they may end after this method has returned. The
    // flag must be set before FetchAsync, which does nothing without it. The caller is told at
    // once and doesn't wait for the fetch.
    const auto finish = [ready, this](bool isActive) {
        _configStarted = isActive;
        FetchAsync();
        ready();
    };
    AfterStep([&] { return Current<RemoteConfiguration>().SetDefaults(texts); },
              [finish](bool areKnown) {
                  // Without defaults in the service nothing is activated or fetched, and the
                  // getters stay with _remoteConfigKeys.
                  if (!areKnown) return finish(false);
                  AfterStep([] { return Current<RemoteConfiguration>().Activate(); }, finish);
              });
}

void BaseRemoteConfig::FetchAsync() {
    if (!_configStarted) return;
    AfterStep([] { return Current<RemoteConfiguration>().Fetch(std::chrono::hours(12)); },
              [this](bool) { _remoteConfigFetched = true; });
}

void BaseRemoteConfig::ApplyFetchedConfig() {
    if (!_remoteConfigFetched) return;
    AfterStep([] { return Current<RemoteConfiguration>().Activate(); },
              [this](bool) { _remoteConfigActivated = true; });
}

std::optional<std::string> BaseRemoteConfig::FromService(std::string_view key) const {
    return _configStarted ? Current<RemoteConfiguration>().GetValue(key) : std::nullopt;
}

std::optional<double> BaseRemoteConfig::NumberFromService(std::string_view key, std::string_view typeName) const {
    const std::optional<std::string> text = FromService(key);
    if (!text) return {};
    // Read as a double for whole numbers too, so "2.5" isn't a wrong format for GetValueInt, which
    // makes it 2.
    const auto number = ParseNumber<double>(*text);
    if (!number) LogWrongFormat(typeName, key, *text);
    return number;
}

template <class T>
std::optional<T> BaseRemoteConfig::DefaultOf(std::string_view key) const {
    const auto found = _remoteConfigKeys.find(key);
    // The type is tested first, since std::get throws for any other alternative.
    if (found == _remoteConfigKeys.end() || !std::holds_alternative<T>(found->second)) return {};
    return std::get<T>(found->second);
}

int BaseRemoteConfig::GetValueInt(std::string_view key) const {
    if (const auto number = NumberFromService(key, "int")) return WholePartOf(*number);
    // An int default comes before a fractional one, which is cut: 2.9 reads as 2. With neither it
    // is 0.
    return DefaultOf<int>(key).value_or(WholePartOf(DefaultOf<double>(key).value_or(0)));
}

double BaseRemoteConfig::GetValueDouble(std::string_view key) const {
    // DefaultOf<double> takes no int, so a default of 3 that was stored as an int reads as 0 here.
    return NumberFromService(key, "int").value_or(DefaultOf<double>(key).value_or(0));
}

float BaseRemoteConfig::GetValueFloat(std::string_view key) const {
    return static_cast<float>(NumberFromService(key, "float").value_or(DefaultOf<double>(key).value_or(0)));
}

std::string BaseRemoteConfig::GetValueString(std::string_view key) const {
    return FromService(key).value_or(DefaultOf<std::string>(key).value_or(""));
}

bool BaseRemoteConfig::GetValueBool(std::string_view key) const {
    if (const std::optional<std::string> text = FromService(key)) {
        // Case doesn't matter: "TRUE" is true. Another word, such as "yes", is logged and falls
        // through to the default.
        const std::string word = ToLowerAscii(*text);
        if (word == "true" || word == "1") return true;
        if (word == "false" || word == "0") return false;
        LogWrongFormat("string", key, *text);
    }
    return DefaultOf<bool>(key).value_or(false);
}

}  // namespace Vantrell::Game
