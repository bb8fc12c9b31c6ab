// The services of the device may be used only after their dependency check has passed, once in a run. Until then, and
// for good if it fails, analytics and crash reports drop what they are told and remote values keep their defaults.
#pragma once

#include <functional>

#include "app/services/base_remote_config.h"

namespace Vantrell::Game {

class BaseMobileServices {
public:
    using Callback = std::function<void()>;  // may be empty

    static bool IsMobileServicesAvailable();
    static bool IsMobileServicesUnavailable() { return !IsMobileServicesAvailable(); }

    // One of the two runs, in a later frame; neither where the services are available already.
    static void InitMobileServices(Callback onSuccess, Callback onFailure);
    // The same, once the remote configuration is ready as well, or known to be unavailable.
    static void InitMobileServices(RemoteDefaults remoteConfigKeys, Callback onSuccess, Callback onFailure);
};

}  // namespace Vantrell::Game
