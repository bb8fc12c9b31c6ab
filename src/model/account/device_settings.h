// Switches that belong to this device: sound, graphics, controls. Those with a plain default are preferences to read
// and set:
//   if (Storage::DeviceSettings->Music) ...
#pragma once

#include <string>

#include "model/preference.h"

namespace Vantrell::Game {

class DeviceSettings {
public:
    bool IsAdsOptIn() const { return AdsOptIn; }

    // True stands for high quality. Until the player chooses, the device's memory decides.
    bool PerformanceQuality() const;
    void SetPerformanceQuality(bool isHigh) { _performanceQuality.Set(isHigh); }
    static bool DeviceRecommendedQualitySetting();

    bool NetworkInfo() const;  // only where an experiment allows it
    void SetNetworkInfo(bool isShown) { _networkInfo.Set(isShown); }

    bool ShowInGameNames() const;  // until the player chooses, the operators decide
    void SetShowInGameNames(bool areShown) { _inGameNames.Set(areShown); }

    static bool AllowRegionSelection();
    static bool AllowRegionSelectionUi();

    Preference<bool, TrueOrFalse> Music{"musicEnabled", true};
    Preference<bool, TrueOrFalse> Sound{"soundEnabled", true};
    Preference<bool, TrueOrFalse> AdsOptIn{"adsOptIn", true};
    Preference<bool, TrueOrFalse> FlipControls{"flipControls"};
    Preference<std::string> PreferredRegion{"preferredRegion"};  // the player's choice; empty for none

private:
    Preference<bool, TrueOrFalse> _performanceQuality{"qualityEnabled"};
    Preference<bool, OneOrZero> _networkInfo{"NETWORK_INFO"};
    Preference<bool, OneOrZero> _inGameNames{"show_ingame_names"};
};

}  // namespace Vantrell::Game
