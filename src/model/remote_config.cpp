#include "model/remote_config.h"

namespace Vantrell::Game {

RemoteConfigSource& RemoteConfigSource::Default() {
    static RemoteConfigSource defaultsOnly;
    return defaultsOnly;
}

template <>
int RemoteValue<int>::operator()() const {
    return Current<RemoteConfigSource>().GetInt(Key).value_or(Otherwise);
}

template <>
bool RemoteValue<bool>::operator()() const {
    return Current<RemoteConfigSource>().GetBool(Key).value_or(Otherwise);
}

std::span<const RemoteValue<int>> QelmRemoteConfig::IntValues() {
    static constexpr RemoteValue<int> values[] = {HttpMatchmakingTimeout,           RateAppGeneralLevelRequirement,
                                                  RateAppGeneralMinSessionGames,    RateAppGeneralMinTotalGamesFirst,
                                                  RateAppGeneralMinTotalGamesOther, RateAppLaterSnoozeInDays,
                                                  ProtectAccountPopupMinGames,      ProtectAccountPopupIntervalGames,
                                                  ShopAccessoriesDisplayCount,      NumberOfAccessoriesToShowInShop,
                                                  PerformancePopupNumFrames,        OnboardingEnabled,
                                                  FriendReferralShareTextVersion,   ABRunnersRoadAccessory1,
                                                  LogConnectionEventsGameLimit,     SceneLoggerLimit,
                                                  GetRefreshTimeElitesHUB};
    return values;
}

std::span<const RemoteValue<bool>> QelmRemoteConfig::BoolValues() {
    static constexpr RemoteValue<bool> values[] = {
        AllowRTTPadding,         OnboardingSkipMapButton,    GetPawTokenScene,
        ShowRunnerPassTimeLeft,  ShowRunnerPassInShop,       CrossPromoEnabled,
        ShowFlipControllerPopup, ShowFlipControllerOXALimit, ShowInGameNames};
    return values;
}

int QelmRemoteConfig::GetValueInt(std::string_view key) {
    for (const RemoteValue<int>& value : IntValues()) {
        if (value.Key == key) return value();
    }
    return Current<RemoteConfigSource>().GetInt(key).value_or(0);
}

}  // namespace Vantrell::Game
