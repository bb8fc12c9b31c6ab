// The one way to analytics and crash reports. It never fails its caller, and while the mobile services are unavailable
// it drops what it is told. Main thread only.
//   BaseAnalyticCall::LogEvent("enter_shop", LogOnce::Yes);
//   BaseAnalyticCall::LogEvent("game_started", {{"game_mode", "QuickPlay"}, {"first_game", true}});
// The events that take more than a line to build are in kv_analytics.h.
#pragma once

#include <exception>
#include <string_view>

#include "model/hooks.h"

namespace Vantrell::Game {

// Once in a run of the program, whatever its parameters; a dropped event counts too.
enum class LogOnce { No, Yes };

class BaseAnalyticCall {
public:
    static void LogEvent(std::string_view name) { LogEvent(name, AnalyticsParameters()); }
    static void LogEvent(std::string_view name, LogOnce once) { LogEvent(name, AnalyticsParameters(), once); }
    static void LogEvent(std::string_view name, std::string parameterName, AnalyticsValue value,
                         LogOnce once = LogOnce::No) {
        LogEvent(name, {{std::move(parameterName), std::move(value)}}, once);
    }
    // Beyond 25 parameters it goes out in parts: "name", "name-2" and so on.
    static void LogEvent(std::string_view name, const AnalyticsParameters& parameters, LogOnce once = LogOnce::No);

    static void LogCurrencyEarn(std::string_view currencyType, int amountEarned, std::string_view itemCategory,
                                std::string_view itemName);
    static void LogCurrencySpend(std::string_view currencyType, int amountSpent, std::string_view itemCategory,
                                 std::string_view itemName, int itemId = 0);
    static void SetServiceUserProperty(std::string_view name, std::string_view value);
    static void SetUserId(std::string_view id);

    // For crash reports.
    static void LogBreadcrumb(std::string_view info);
    static void LogException(const std::exception& exception);  // one that the game has survived
    static void SetCrashReportInfo(std::string_view playerId, std::string_view username);
    // From now on each warning and error that is logged, on whichever thread, as the exception that it was. Those that
    // were only a text are a Core::Log::LoggedMessage, which has their caller's stack trace.
    static void ReportLoggedProblems();
};

}  // namespace Vantrell::Game
