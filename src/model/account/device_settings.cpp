/*
 * Works out the switches whose value isn't simply a stored one with a fixed default. The player's
 * own choice comes first for quality and names, then the device's memory or the remote
 * configuration. Experiments decide about regions, and can hold back the network information.
 */
#include "model/account/device_settings.h"

#include "foundation/services/device.h"
#include "model/account/experiments.h"
#include "model/hooks.h"
#include "model/remote_config.h"

namespace Vantrell::Game {

bool DeviceSettings::PerformanceQuality() const {
    if (_performanceQuality.InMemory()) return _performanceQuality;
    const bool recommended = DeviceRecommendedQualitySetting();
    // The event reports an automatic pick, so a choice that is already stored must not cause it.
    if (!_performanceQuality.IsStored())
        Current<Hooks>().LogEvent(recommended ? "AutoSetQuality" : "AutoSetPerformance", {});
    return _performanceQuality.ValueOr(recommended);
}

bool DeviceSettings::DeviceRecommendedQualitySetting() {
    constexpr int megabytesForHighQuality = 2253;
    return Current<Device>().SystemMemoryInMegabytes() >= megabytesForHighQuality;
}

// While the experiment forbids it, the player's choice stays stored, and counts again once it is
// allowed.
bool DeviceSettings::NetworkInfo() const { return Experiments::AllowNetworkInfo() && _networkInfo.Value(); }

bool DeviceSettings::ShowInGameNames() const { return _inGameNames.ValueOr(QelmRemoteConfig::ShowInGameNames()); }

bool DeviceSettings::AllowRegionSelection() { return Experiments::AllowRegionSelection(); }

bool DeviceSettings::AllowRegionSelectionUi() { return Experiments::AllowRegionSelectionUi(); }

}  // namespace Vantrell::Game
