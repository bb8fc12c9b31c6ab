/*
 * Passes events, user data and crash reports to the device's services by way of CallMobileService,
 * which does nothing while they are unavailable and hands a thrown exception to the caller's
 * failure handler. Events go from LogEvent through SendInParts, which converts and splits the
 * parameters. What must be remembered between calls is in AnalyticsOfRun. Once
 * ReportLoggedProblems has tied the loggers to LogException, an error that a handler here logs is
 * reported as an exception too.
 */
#include "app/services/analytic_call.h"

#include <algorithm>
#include <cstdlib>
#include <set>

#include "app/services/mobile_start.h"
#include "foundation/log.h"
#include "foundation/plain_log.h"
#include "platform/device/mobile_services.h"
#include "platform/frame/world_state.h"

namespace Vantrell::Game {

namespace {

using Core::Log::Logger;
using Core::Log::Loggers;

struct AnalyticsOfRun {
    std::set<std::string> loggedOnce;
    bool hasReportedFailure = false;
    Subscription warnings, errors;
};

// Runs call before it returns, so the lambdas may capture the caller's arguments by reference.
// Only a std::exception is caught, and one thrown by onFailure itself goes on to the caller.
void CallMobileService(auto call, auto onFailure) {
    if (BaseMobileServices::IsMobileServicesUnavailable()) return;
    try {
        call();
    } catch (const std::exception& failure) {
        onFailure(failure);
    }
}

// Asking uses up the answer: the exchange sets the flag and returns its old value, so the first
// call gives true and later ones false. Events and user data share the flag, so a refused event
// also silences a later LogUserFailure.
bool IsFirstAnalyticsFailure() { return !std::exchange(InWorld<AnalyticsOfRun>().hasReportedFailure, true); }

void LogUserFailure(const std::exception& failure) {
    if (IsFirstAnalyticsFailure()) Loggers::Config.Error("Analytics refused what it was told of the user:", failure);
}

// The service knows no flags.
Analytics::Parameter ToServiceParameter(const std::string& name, const AnalyticsValue& value) {
    if (const bool* flag = std::get_if<bool>(&value)) return {name, int64_t{*flag}};
    return std::visit([&](const auto& other) { return Analytics::Parameter(name, other); }, value);
}

void SendInParts(std::string_view name, const AnalyticsParameters& parameters) {
    constexpr size_t partSize = 25;
    std::vector<Analytics::Parameter> all;
    for (const auto& [key, value] : parameters) all.push_back(ToServiceParameter(key, value));
    // The test for 0 lets an event without parameters go out once. With 60 parameters the parts
    // begin at 0, 25 and 50: 25 under the plain name, 25 under "-2" (25 / 25 + 1) and the last 10
    // under "-3".
    for (size_t first = 0; first == 0 || first < all.size(); first += partSize) {
        Current<Analytics>().LogEvent(first == 0 ? std::string(name) : Format("{0}-{1}", name, first / partSize + 1),
                                      std::span(all).subspan(first, std::min(partSize, all.size() - first)));
    }
}

AnalyticsParameters CurrencyParameters(std::string_view currency, int amount, std::string_view category,
                                       std::string_view item) {
    // Widened before abs, since the positive of INT_MIN doesn't fit an int. An amount of -50 goes
    // out as 50.
    return {{"value", std::abs(int64_t{amount})},
            {"item_name", std::string(item)},
            {"item_category", std::string(category)},
            {"virtual_currency_name", std::string(currency)}};
}

}  // namespace

void BaseAnalyticCall::LogEvent(std::string_view name, const AnalyticsParameters& parameters, LogOnce once) {
    // The emplace fails for a name that is already there. An event sent with LogOnce::No isn't
    // entered, so it doesn't use up its name.
    if (once == LogOnce::Yes && !InWorld<AnalyticsOfRun>().loggedOnce.emplace(name).second) return;
    CallMobileService([&] { SendInParts(name, parameters); },
                      [](const std::exception& failure) {
                          if (IsFirstAnalyticsFailure()) LogException(failure);
                      });
}

void BaseAnalyticCall::LogCurrencyEarn(std::string_view currencyType, int amountEarned, std::string_view itemCategory,
                                       std::string_view itemName) {
    LogEvent("earn_virtual_currency", CurrencyParameters(currencyType, amountEarned, itemCategory, itemName));
}

void BaseAnalyticCall::LogCurrencySpend(std::string_view currencyType, int amountSpent, std::string_view itemCategory,
                                        std::string_view itemName, int itemId) {
    AnalyticsParameters parameters = CurrencyParameters(currencyType, amountSpent, itemCategory, itemName);
    if (itemId > 0) parameters.emplace_back("item_id", itemId);
    LogEvent("spend_virtual_currency", parameters);
}

void BaseAnalyticCall::SetServiceUserProperty(std::string_view name, std::string_view value) {
    CallMobileService([&] { Current<Analytics>().SetUserProperty(name, value); }, LogUserFailure);
}

void BaseAnalyticCall::SetUserId(std::string_view id) {
    CallMobileService([&] { Current<Analytics>().SetUserId(id); }, LogUserFailure);
}

void BaseAnalyticCall::LogBreadcrumb(std::string_view info) {
    CallMobileService(
        [&] { Current<CrashReports>().LogBreadcrumb(info); },
        [](const std::exception& failure) { Loggers::System.Error("Logging a breadcrumb failed:", failure); });
}

void BaseAnalyticCall::LogException(const std::exception& exception) {
    // Not to a logger, whose errors come back here.
    CallMobileService(
        [&] { Current<CrashReports>().Report(exception); },
        [&](const std::exception&) { Core::Log::WriteLine(Core::Log::Severity::Error, exception.what()); });
}

void BaseAnalyticCall::SetCrashReportInfo(std::string_view playerId, std::string_view username) {
    CallMobileService(
        [&] {
            // If this throws, the username isn't set either, as both are in one call.
            Current<CrashReports>().SetUserId(playerId);
            Current<CrashReports>().SetKey("username", username);
        },
        [](const std::exception& failure) { Loggers::System.Error("Setting the crash report info failed:", failure); });
}

void BaseAnalyticCall::ReportLoggedProblems() {
    // Runs on the thread that logs, while toMainThread is taken from the thread that calls
    // ReportLoggedProblems, which must therefore be the main one. The problem is only a reference,
    // so KeepProblem takes hold of it before the hand-over.
    const auto report = [toMainThread = TaskContext::OfThisThread()](const std::exception& problem) {
        toMainThread([kept = Core::Log::KeepProblem(problem)] {
            try {
                std::rethrow_exception(kept);
            } catch (const std::exception& same) {
                LogException(same);
            }
        });
    };
    InWorld<AnalyticsOfRun>().warnings = Logger::OnWarning.Subscribe(report);
    InWorld<AnalyticsOfRun>().errors = Logger::OnException.Subscribe(report);
}

}  // namespace Vantrell::Game
