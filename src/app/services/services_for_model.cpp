/*
 * Connects the model to the application's sound, analytics and remote configuration, so that the
 * model itself needs to know only its hooks and a source of values. The constructor fills the
 * hooks once. The two getters are asked later, for one key at a time, and look up the
 * configuration afresh at each call.
 */
#include "app/services/services_for_model.h"

#include "app/audio/ui_sounds.h"
#include "app/diagnostics/testers_mode.h"
#include "app/services/base_remote_config.h"
#include "app/services/kv_analytics.h"

namespace Vantrell::Game {

ServicesForModel::ServicesForModel(Hooks& hooks) {
    hooks.IsForTester = TestersMode::IsOn;
    hooks.PlayUiSound = [](std::string_view tag) { PlayUiSound(tag); };

    hooks.LogEvent = [](std::string_view name, const AnalyticsParameters& parameters) {
        BaseAnalyticCall::LogEvent(name, parameters);
    };
    hooks.LogEventOnce = [](std::string_view name) { BaseAnalyticCall::LogEvent(name, LogOnce::Yes); };
    hooks.LogOnboardingStep = KVAnalytics::LogOnboardingCompleteStep;
    hooks.LogCurrencyEarn = BaseAnalyticCall::LogCurrencyEarn;
    hooks.LogAnimalRankUp = KVAnalytics::LogAnimalRankUp;
    hooks.LogTeamRankUp = KVAnalytics::LogTeamRankUp;
    hooks.LogAnimalEnoughXPToLevelUp = KVAnalytics::LogAnimalEnoughXPToLevelUp;
    hooks.SetAnalyticsUser = BaseAnalyticCall::SetUserId;
}

std::optional<int> ServicesForModel::GetInt(std::string_view key) {
    const BaseRemoteConfig& remote = BaseRemoteConfig::Instance();
    // An empty result keeps "not started yet" apart from a remote value of 0, so the asker can
    // tell that there is nothing to go by.
    return remote.RemoteConfigStarted() ? std::optional(remote.GetValueInt(key)) : std::nullopt;
}

std::optional<bool> ServicesForModel::GetBool(std::string_view key) {
    const BaseRemoteConfig& remote = BaseRemoteConfig::Instance();
    // As with the numbers, a remote false differs from no answer at all.
    return remote.RemoteConfigStarted() ? std::optional(remote.GetValueBool(key)) : std::nullopt;
}

}  // namespace Vantrell::Game
