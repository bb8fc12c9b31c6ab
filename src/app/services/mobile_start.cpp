/*
 * Starts the device's services and keeps, in the world state, whether their dependency check has
 * passed. An exception thrown on starting the check and one held in its result take the same
 * failure path. The overload with remote defaults wraps both callbacks, so that the remote
 * configuration is set up first whichever way the check ends.
 */
#include "app/services/mobile_start.h"

#include "foundation/log.h"
#include "platform/device/mobile_services.h"
#include "platform/frame/world_state.h"

namespace Vantrell::Game {

namespace {

struct DependencyStatus {
    bool isAvailable = false;
};

}  // namespace

bool BaseMobileServices::IsMobileServicesAvailable() { return InWorld<DependencyStatus>().isAvailable; }

void BaseMobileServices::InitMobileServices(Callback onSuccess, Callback onFailure) {
    if (IsMobileServicesAvailable()) return Core::Log::Loggers::System.Error("The mobile services were started twice.");
    const auto fail = [onFailure](const std::exception& status) {
        if (onFailure) onFailure();
        Core::Log::Loggers::System.Error("The mobile services lack their dependencies: {0}", status.what());
    };
    std::optional<Task<>> checking;
    try {
        checking = Current<ServiceDependencies>().CheckAndFix();
    } catch (const std::exception& status) {
        return fail(status);
    }
    checking->Then([onSuccess, fail](const Task<>& check) {
        try {
            check.Result();
        } catch (const std::exception& status) {
            return fail(status);
        }
        // Set before onSuccess runs, so that code called from there already finds the services
        // available.
        InWorld<DependencyStatus>().isAvailable = true;
        // A crash report key that cannot be set is logged and no more; onSuccess still runs.
        try {
            Current<CrashReports>().SetKey("started", "true");
        } catch (const std::exception& failure) {
            Core::Log::Loggers::System.Error("Setting the crash report info failed:", failure);
        }
        if (onSuccess) onSuccess();
    });
}

void BaseMobileServices::InitMobileServices(RemoteDefaults remoteConfigKeys, Callback onSuccess, Callback onFailure) {
    // The returned closure holds copies of the defaults and the callback, as it may run after this
    // call has returned.
    const auto afterRemoteConfig = [&](Callback then) {
        return [remoteConfigKeys, then] { BaseRemoteConfig::Instance().InitRemoteConfigAsync(remoteConfigKeys, then); };
    };
    InitMobileServices(afterRemoteConfig(std::move(onSuccess)), afterRemoteConfig(std::move(onFailure)));
}

}  // namespace Vantrell::Game
