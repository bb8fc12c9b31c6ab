// The catalogue of the analytics events that have rules or parameters of their own, and what is told of the player.
// Plain events go straight to BaseAnalyticCall.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "app/services/analytic_call.h"
#include "app/services/videos/video_type.h"
#include "foundation/time/date_time.h"

namespace Vantrell::Game {

class KVAnalytics {
public:
    static bool ShouldLogTechnicalEvent();  // during a player's first races

    static void LogPlayerAccountData();
    static void LogPlayerSessionData(int secondsDuration);
    static void LoadScene(std::string_view sceneName);  // only the first few times in a run for each name
    static void TryToSecureAccount(std::string_view scene);
    static void OpenAppBcNotification(std::string analyticId);
    static void OpenAppSceneFromDynamicLink(std::string sceneId);

    static void LogOnboardingStep(int step);
    static void LogOnboardingShowStep(OnboardingSetting setting);
    static void LogOnboardingCompleteStep(OnboardingSetting setting);

    static void LogAnimalRankUp(int newRank, int animalId);
    static void LogTeamRankUp(int newRank);
    static void LogAnimalLevelUp(int animalId, int targetLevel, int currencyIdUsed);
    static void LogAnimalEnoughXPToLevelUp(int animalId, int animalExperience);  // if it is enough; once in a run

    static void LogGemVideoClaimed(int accumulatedReward, int dayIndex);
    static void ViewCoins(int coinTier);
    static void BuyCoins(int coinTier);
    static void ClickedPreviewableItem(std::string itemType, int rarity, int productId, int gemCost);

    // Rewarded videos. Their events carry the metadata of the type's last request.
    static void PressStartToWatchRewardedVideo(VideoType videoType, double secondsSinceLast);
    static void StartedRewardedVideoNoFill(VideoType videoType);
    static void CancelledRewardedVideo(VideoType videoType);
    static void GotRewardedVideoReward(VideoType videoType);  // counts it
    static void CheckThenLogIfWatchedAllVideosRemaining();
    static int VideoWatchesThisDevice();
    static void SetLastWatchedVideoType(VideoType videoType, DateTime time);
    static std::optional<DateTime> TryGetLastWatchedVideoType(VideoType videoType);
};

}  // namespace Vantrell::Game
