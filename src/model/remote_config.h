// Switches and thresholds that the operators can change without a new client. Each has its default here:
//   if (QelmRemoteConfig::CrossPromoEnabled()) ...
#pragma once

#include <optional>
#include <span>
#include <string_view>

#include "foundation/services/service.h"

namespace Vantrell::Game {

// Where changed values come from. Nothing stands for the default.
class RemoteConfigSource {
public:
    virtual ~RemoteConfigSource() = default;
    virtual std::optional<int> GetInt(std::string_view) { return {}; }
    virtual std::optional<bool> GetBool(std::string_view) { return {}; }

    static RemoteConfigSource& Default();
};

template <class T>
struct RemoteValue {
    T operator()() const;

    std::string_view Key;
    T Otherwise;
};
template <>
int RemoteValue<int>::operator()() const;
template <>
bool RemoteValue<bool>::operator()() const;

struct QelmRemoteConfig {
    static constexpr RemoteValue<int> HttpMatchmakingTimeout{"http_matchmaking_timeout", 10};
    static constexpr RemoteValue<int> RateAppGeneralLevelRequirement{"rate_app_general_level_requirement", 0};
    static constexpr RemoteValue<int> RateAppGeneralMinSessionGames{"rate_app_general_min_session_games", 3};
    static constexpr RemoteValue<int> RateAppGeneralMinTotalGamesFirst{"rate_app_general_min_total_games_first", 5};
    static constexpr RemoteValue<int> RateAppGeneralMinTotalGamesOther{"rate_app_general_min_total_games_other", 15};
    static constexpr RemoteValue<int> RateAppLaterSnoozeInDays{"rate_app_later_snooze_days", 2};
    static constexpr RemoteValue<int> ProtectAccountPopupMinGames{"protect-account-popup-min-games", 30};
    static constexpr RemoteValue<int> ProtectAccountPopupIntervalGames{"protect-account-popup-interval-games", 50};
    static constexpr RemoteValue<bool> AllowRTTPadding{"allow_rtt_padding", true};
    static constexpr RemoteValue<int> ShopAccessoriesDisplayCount{"shop_accessories_display_count", 4};
    static constexpr RemoteValue<int> NumberOfAccessoriesToShowInShop{"number_of_accessories_to_show_in_shop", 8};
    static constexpr RemoteValue<int> PerformancePopupNumFrames{"performance_popup_num_long_frames", 3};
    static constexpr RemoteValue<int> OnboardingEnabled{"onboarding", 1};
    static constexpr RemoteValue<bool> OnboardingSkipMapButton{"onboarding_skip_map_button", true};
    static constexpr RemoteValue<int> FriendReferralShareTextVersion{"referral_share_text_version", 0};
    static constexpr RemoteValue<bool> GetPawTokenScene{"paw_token_scene", false};
    static constexpr RemoteValue<int> ABRunnersRoadAccessory1{"ab_runners_road_accessory1", 0};
    static constexpr RemoteValue<bool> ShowRunnerPassTimeLeft{"pass_show_time_left", false};
    static constexpr RemoteValue<int> LogConnectionEventsGameLimit{"log_connection_events_game_limit", 10};
    static constexpr RemoteValue<bool> ShowRunnerPassInShop{"show_runner_pass_in_shop", true};
    static constexpr RemoteValue<bool> CrossPromoEnabled{"cross_promo_enabled", false};
    static constexpr RemoteValue<bool> ShowFlipControllerPopup{"show_flip_controller_popup", false};
    static constexpr RemoteValue<bool> ShowFlipControllerOXALimit{"show_flip_controller_oxa_limit", false};
    static constexpr RemoteValue<int> SceneLoggerLimit{"analytics_limit_scene_enter", 3};
    static constexpr RemoteValue<int> GetRefreshTimeElitesHUB{"refresh_time_HUB", 5};
    static constexpr RemoteValue<bool> ShowInGameNames{"show_ingame_names", true};

    static std::span<const RemoteValue<int>> IntValues();
    static std::span<const RemoteValue<bool>> BoolValues();

    // For a key that a configuration file names. Unknown ones are 0.
    static int GetValueInt(std::string_view key);
};

}  // namespace Vantrell::Game
